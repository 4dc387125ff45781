using Orrin.Client.Features.Chat;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.RedPacket;

/// <summary>Red packets that other players share.</summary>
public sealed class RedPackets : RoleFeature
{
    public const string SYSTEMREDPACKET = "system_red_packet";
    public const string SYSTEMREDPACKET0 = "system_red_packet_0";
    public const string SYSTEMREDPACKET1 = "system_red_packet_1";
    public const string SYSTEMREDPACKET2 = "system_red_packet_2";
    public const string SYSTEMREDPACKET3 = "system_red_packet_3";
    public const string SYSTEMREDPACKET4 = "system_red_packet_4";

    public readonly TakeRedPacketRecord takeRedPacketRecord = new();

    /// <summary>The window of red packets opens as soon as their list is there.</summary>
    public bool bOpenRedPacket;

    /// <summary>Where the search for a packet to take goes on.</summary>
    public int rpSearchIndex;

    public override void OnEnter()
    {
        Mirror(takeRedPacketRecord);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_RED_PACKET_MODULE, OnMsgRedPacket);
    }

    public override void OnReady() => RequestRedPacket(false);

    public void RequestRedPacket(bool bOpenUI)
    {
        bOpenRedPacket = bOpenUI;
        rpSearchIndex = 0;
        PlayerMainPanel.Get<ChatLines>()?.SetRedPacketTip(false);
        OnLogicRequstRedPacketList();
    }

    public static void OnLogicRequstRedPacketList() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, MessageDefine.RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_LIST);

    private void OnMsgRedPacket(MessageValues read) => Unbuilt.Here();
}
