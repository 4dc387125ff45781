/*
 * Fills one row of the red packet list from a packet's data. The panel's row callback calls Show
 * with the packet at the row's index and supplies the click handler.
 */
namespace Orrin.Client.Features.RedPacket;

/// <summary>A red packet, sealed or open.</summary>
[Layout("RedPacketPanel/Root/BG/Middle/Scroll View/RedPacketItem")]
public sealed class RedPacketItem : SubPanelLogic
{
    public void Show(RedPacketInfo packet, bool isTaken, Action<RedPacketInfo> clicked)
    {
        Open();
        // A packet without shares counts as open even if the player took nothing from it, and its
        // state text then takes precedence over the one for a taken share.
        bool isEmpty = packet.residualCount < 1, isOpen = isTaken || isEmpty;
        Need<Text>("Name").Content = RedPacketWords.SenderOf(packet.playerName);
        Need("Sealed").Active = !isOpen;
        Need("Image").Active = Need("InputStr").Active = Need("State").Active = isOpen;
        Need("PasswordGo").Active = !isOpen && packet.passwordStr.Length > 0;
        Need<Text>("InputStr").Content = RedPacketWords.MessageOf(packet.playerName, packet.messageStr, packet.passwordStr);
        BindText("State", isEmpty ? "RedPacketPanel_NoneRP" : "RedPacketPanel_HasTaked");
        BindText("ViewDetails", isOpen ? "RedPacketPanel_ViewDetails" : "RedPacketPanel_ClickToOpen");
        BindButton(Node.GetComponent<Button>(), () => clicked(packet));
    }
}
