namespace Orrin.Client.MainView;

// The war at the border.
public partial class PlayerMainPanel
{
    private void InitBorderPanel() => Unbuilt.Here();

    private void CloseBorderBattle() => Unbuilt.Here();

    private void BindBorderButtons() => Unbuilt.Here();
}
