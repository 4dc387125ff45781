namespace Orrin.Client.MainView;

// Carts and prisoners that the role leads.
public partial class PlayerMainPanel
{
    private void InitEscoetBtns() => Unbuilt.Here();

    private void InitKidnapBtn() => Unbuilt.Here();
}
