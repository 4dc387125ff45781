/*
 * Sets up sample scenes of the red packet window without a real server. The base stage enters a
 * sample role, adds table rows, registers fixed answers to three requests and then requests the
 * list, which opens the window. The derived stages run that first, finish loading, and then open
 * the form or request the shares of a packet.
 */
using Orrin.Client.Messages;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.RedPacket;

/// <summary>Red packets of all sorts: with a greeting, with a phrase, with gold from the market, taken, and empty.</summary>
public class RedPacketPanelStage : PanelStage
{
    protected override void Open()
    {
        var role = SampleRole.Enter();
        foreach (var (currency, amount) in (ReadOnlySpan<(int, long)>)[(0, 40_000), (1, 320)])
            SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, $"{currency}", currency, amount);
        // Marks packet 3 as taken through the server's table. With packet 4, which has 0 shares,
        // the list covers sealed, taken and empty rows.
        SampleServer.AddRow(DataViewRecordNameDefine.TakeRedPacketRec, "3");
        // The 6 is the number of packets that follow and must match the calls of Packet.
        Answer(RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_LIST, static _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_RED_PACKET_MODULE,
        [
            RedPacketS2CMsg.RPSC_REV_RED_PACKET_LIST, 6,
            .. Packet("1", 0, "system_red_packet_4", 12, "300,red_packet_market", ""),
            .. Packet("2", 0, "Mei Lan", 7, "", "The river knows no hurry"), .. Packet("3", 0, "Tamsin Vale", 4,
                "For whoever mended the bridge", ""),
            .. Packet("4", 0, "Old <b>Qiu</b> {0}", 0, "Drink <i>tea</i>, {1}!", ""),
            .. Packet("5", 0, "Captain Bo", 31, "Good hunting", ""), .. Packet("6", 1, "Sera Wren", 3, "For the Rivers", ""),
        ]));
        // The request holds the kind and then the uid, so Skip passes over the kind. The gold
        // sender makes the success panel show its gold image.
        Answer(RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, static request =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_RED_PACKET_MODULE, RedPacketS2CMsg.RPSC_TAKE_RED_PACKET_SUC,
                request.Skip().Text(), "system_red_packet_4", 17));
        // The values follow the order in ReadDetails: 10 and 4 are maxNum and curNum, the next 4
        // counts the pairs of name and amount, and the 2 counts those of the last list.
        Answer(RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_MEM_LIST,
            static _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_RED_PACKET_MODULE, RedPacketS2CMsg.RPSC_REV_RED_PACKET_MEM_LIST,
                WideStr.Make("Tamsin Vale"), 12_000, WideStr.Make("For whoever mended the bridge"), WideStr.Make(""), 10, 4, 4,
                WideStr.Make("Wei Lan"), 1_940, WideStr.Make("Quill"), 216, WideStr.Make("Mei Lan"), 3_410, WideStr.Make("Lio"), 8, 2,
                WideStr.Make("Lio"), 8, WideStr.Make("Mei Lan"), 3_410));
        // Comes last because the answers must be registered before the request goes out.
        role.Get<RedPackets>().RequestRedPacket(true);
    }

    /// <summary>
    /// Raises the button's event directly, so the window must already exist.
    /// </summary>
    private protected static void Click(string name)
    {
        Node button = UIManager.GetPanelScript<RedPacketPanel>()!.Node.FindChild(name)!;
        button.GetComponent<Button>()!.Clicked.Raise(button);
    }

    private static void Answer(RedPacketC2SMsg message, Action<MessageValues> answer) =>
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, message, answer);

    /// <summary>
    /// The order must match the reads in RedPackets.ReadPacket.
    /// </summary>
    private static object[] Packet(string uid, int kind, string sender, int shares, string greeting, string phrase) =>
        [uid, kind, WideStr.Make(sender), shares, WideStr.Make(greeting), WideStr.Make(phrase)];
}

/// <summary>The form for a new red packet.</summary>
public sealed class SendRedPacketStage : RedPacketPanelStage
{
    protected override void Open()
    {
        base.Open();
        FinishLoading();
        Click("SendWorldRPBtn");
        Click("PasswordToggle");
    }
}

/// <summary>The shares that players have taken from a packet.</summary>
public sealed class RedPacketSharesStage : RedPacketPanelStage
{
    protected override void Open()
    {
        base.Open();
        FinishLoading();
        // The window must be loaded by now, since details that arrive without one are dropped.
        RedPackets.OnLogicRequstRedPacketInfo(SendRPType.WORLD_RED_PACKET, "3", "");
    }
}
