namespace Orrin.Client.MainView;

public partial class PlayerMainPanel
{
    /// <summary>Shows what can be done with a hostage in place of the skills.</summary>
    public void SetBtnStateForKidnap(bool hasHostage) => Unbuilt.Here();
}
