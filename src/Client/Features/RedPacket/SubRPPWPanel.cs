namespace Orrin.Client.Features.RedPacket;

/// <summary>Shows the phrase of a red packet, and lets the player say it to take a share.</summary>
[Layout("RedPacketPanel/Root/PasswordPanel")]
public sealed class SubRPPWPanel : SubPanelLogic
{
    private RedPacketInfo? _packet;

    public void Show(RedPacketInfo packet)
    {
        Open();
        _packet = packet;
        Need<Text>("BG/Password").Content = RedPacketWords.MessageOf(packet.playerName, packet.messageStr, packet.passwordStr);
    }

    protected override void OnInit()
    {
        BindButton(Node.GetComponent<Button>(), Hide, ButtonAniType.none);
        BindButton(Need<Button>("BG/ConfirmBtn"), () =>
        {
            if (_packet is { } packet)
                RedPackets.OnLogicTakeRedPacket(packet.type, packet.uid, packet.passwordStr);
            Hide();
        });
    }
}
