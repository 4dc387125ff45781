namespace Orrin.Client.MainView;

// What the player can buy or fetch.
public partial class PlayerMainPanel
{
    public void SetFirstPayBtn(bool show) => Unbuilt.Here();

    /// <summary>Shows for how many seconds the gift after a defeat is on sale; hides it at 0.</summary>
    public void SetDeathGiftBtnState(int time) => Unbuilt.Here();

    /// <summary>How long gifts are still sold.</summary>
    public void SetLimitGiftBtnState(int time) => Unbuilt.Here();

    private void ShowChargeGos() => Unbuilt.Here();

    private void SetGiftReceiveBtnState() => Unbuilt.Here();
}
