/*
 * Gives the main panel its chat methods, which call Unbuilt.Here(); InitChat also hands over two
 * nodes as hiding.
 */
namespace Orrin.Client.MainView;

// The last lines of the chat.
public partial class PlayerMainPanel
{
    public void RefreshAllChatItems() => Unbuilt.Here();

    public void SetRedPacketTip(bool show) => Unbuilt.Here();

    private void InitChat() => Unbuilt.Here(hiding: [Need("ChatContainer"), Need("BtnLayout")]);

    private void ShowChatLines() => Unbuilt.Here();

    private void ClearChatPart() => Unbuilt.Here();
}
