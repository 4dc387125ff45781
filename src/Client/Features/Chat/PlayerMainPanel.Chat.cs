namespace Orrin.Client.MainView;

// The last lines of the chat.
public partial class PlayerMainPanel
{
    private void InitChat() => Unbuilt.Here();

    private void ShowChatLines() => Unbuilt.Here();

    private void ClearChatPart() => Unbuilt.Here();
}
