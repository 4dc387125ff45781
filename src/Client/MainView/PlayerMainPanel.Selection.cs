namespace Orrin.Client.MainView;

// Whom the player has chosen.
public partial class PlayerMainPanel
{
    private void InitSelectPlayerUI() => Unbuilt.Here();
}
