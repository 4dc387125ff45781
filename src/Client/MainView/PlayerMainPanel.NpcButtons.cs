namespace Orrin.Client.MainView;

// The buttons that come and go.
public partial class PlayerMainPanel
{
    private void InitNPCBtns() => Unbuilt.Here();
}
