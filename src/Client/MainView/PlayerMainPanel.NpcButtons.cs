namespace Orrin.Client.MainView;

// The buttons that come and go.
public partial class PlayerMainPanel
{
    /// <summary>The buttons that come and go, such as those of NPCs, by their keys.</summary>
    public readonly Dictionary<string, Node> npcBtns = [];

    public void SetFastBtnState(string key, bool isShown) => Unbuilt.Here();

    private void InitNPCBtns() => Unbuilt.Here();
}
