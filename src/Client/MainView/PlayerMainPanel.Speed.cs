namespace Orrin.Client.MainView;

public partial class PlayerMainPanel
{
    /// <summary>Shows or hides the offer of a simpler picture; a forced one comes whatever the speed.</summary>
    public void RefreshDownFrameObj(bool show, bool force) => Unbuilt.Here();
}
