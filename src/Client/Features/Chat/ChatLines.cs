using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Chat;

/// <summary>The last lines of the chat.</summary>
public sealed class ChatLines : MainBlock
{
    protected override void OnEnabled() => ShowChatLines();

    protected internal override void OnInit() => InitChat();

    protected internal override void OnReady(CRoleObject role) => RefreshAllChatItems();

    public void RefreshAllChatItems() => Unbuilt.Here();

    public void SetRedPacketTip(bool show) => Unbuilt.Here();

    private void InitChat() => Unbuilt.Here(hiding: [Need("ChatContainer")]);

    private void ShowChatLines() => Unbuilt.Here();
}
