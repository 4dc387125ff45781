/*
 * Requests the list of red packets with a custom message that carries only its code.
 */
namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    public static void OnLogicRequstRedPacketList() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, (int)MessageDefine.RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_LIST);
}
