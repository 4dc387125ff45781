namespace Orrin.Client.MainView;

// The partner at the role's side, and what would add to its power.
public partial class PlayerMainPanel
{
    private void InitFollowPanel() => Unbuilt.Here();

    private void InitPowerTip() => Unbuilt.Here();
}
