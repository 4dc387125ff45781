namespace Orrin.Client.MainView;

// Whom the player has chosen.
public partial class PlayerMainPanel
{
    /// <summary>Offers those whom the player may have clicked; places may be empty.</summary>
    public void ShowSelectUI(CGameObject?[] objs) => Unbuilt.Here();

    public void HideSelectUI() => Unbuilt.Here();

    private void InitSelectPlayerUI() => Unbuilt.Here();
}
