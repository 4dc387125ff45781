/*
 * Checks the message tables from both sides. Server messages are written by Wire, read by
 * NetDataProcesser and compared through the lines of PacketLog. Client messages are stored in a
 * StoreArchive and compared as hexadecimal digits. Both tables are then compared with the tested
 * ids, so a message added without a test fails. PacketLog is static, so the constructor redirects
 * it and Dispose switches it off again.
 */
using System.Linq;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Values;
using static Orrin.Framework.Net.Messages.GlobalServerMsg;

namespace Orrin.Framework.Tests.Net;

/// <summary>How messages are read, written and logged.</summary>
public sealed class MessageTableTests : IDisposable
{
    private readonly List<string> _lines = [];

    public MessageTableTests()
    {
        ServerMessages.DescribeTables();
        PacketLog.Output = _lines.Add;
        PacketLog.IsOn = true;
        // Only id 7 is known to the game here. For other ids null makes the log hide the
        // arguments.
        PacketLog.ServerCustom = id => id == 7 ? new CustomMessageInfo("Level_Up", false) : null;
    }

    public void Dispose()
    {
        PacketLog.IsOn = false;
        PacketLog.ServerCustom = null;
    }

    [Fact]
    public void ReadsEveryServerMessage()
    {
        var processer = new NetDataProcesser(100, new ServerMsgFactory());
        foreach ((GlobalServerMsg id, Action<StoreArchive> write, string text) in ServerMessages.All)
        {
            // Twice, because the second message is read into the same object.
            byte[] frame = Wire.Frame(Wire.Message(id, write));
            processer.OnReciveData([.. frame, .. frame], 0, 2 * frame.Length);
            string line = $"<- {id} {text}".TrimEnd();
            // Both lines must be equal, so a value left over from the first reading, such as a
            // list that wasn't emptied, shows up in the second.
            Assert.Equal([line, line], _lines);
            _lines.Clear();

            // An incomplete message is dropped or shown as damaged.
            if (frame.Length > 3)
                processer.OnReciveData([.. frame[..^3], 0xEE, 0xEE], 0, frame.Length - 1);
            // A frame of 3 bytes is only the id and the end mark, so there is nothing to cut. From
            // longer ones the last byte before the end mark is removed: a frame of 10 becomes 7
            // bytes plus a new end mark, 9 in all.
            Assert.DoesNotContain(line, _lines);
            _lines.Clear();
        }

        GlobalServerMsg[] testedElsewhere = [SERVER_IDLE, SERVER_CUSTOM, SERVER_MSG_TRACERT];
        // Neither side removes duplicates, so an id that is missing or listed twice on one side
        // also fails.
        Assert.Equal(MessageTable.Server.Select(entry => entry.Id).Order(),
            ServerMessages.All.Select(row => row.Id).Concat(testedElsewhere).Select(id => (int)id).Order());
    }

    [Fact]
    public void ShowsOnlyTheCustomMessagesThatTheGameKnows()
    {
        var processer = new NetDataProcesser(100, new ServerMsgFactory());
        foreach (int id in new[] { 7, 8 })
        {
            byte[] frame = Wire.Frame(Wire.Custom(id, 500));
            processer.OnReciveData(frame, 0, frame.Length);
        }
        Assert.Equal(["<- Level_Up (7) [500]", "<- custom message (8) ***"], _lines);
    }

    [Fact]
    public void ShowsTheLengthOfMessagesWithoutAClass()
    {
        // This id is in the table without a class, so the log can only give the size of the
        // content, here one Int32.
        byte[] frame = Wire.Frame(Wire.Message(SERVER_MSG_BEAT, ar => ar.WriteInt32(7)));
        new NetDataProcesser(100, new ServerMsgFactory()).OnReciveData(frame, 0, frame.Length);
        Assert.Equal(["<- SERVER_MSG_BEAT 4 bytes"], _lines);
        Assert.Equal("Unregistered has no id in MessageTable",
            Assert.Throws<MessageException>(() => new Unregistered().MsgId()).ToString());
    }

    [Fact]
    public void MeasuresTheRoundTripWhenTheClockWraps()
    {
        var trace = new MessageServerMsgTraceRT();
        var ar = new StoreArchive(32);
        // The subtraction comes before the mask, so a clock of 400 gives a timestamp 600 before
        // the wrap. The cost must still come out as about 1000.
        ar.WriteUInt32(MessageClientTracert.Clock - 1000 & MessageClientTracert.ClockMask);
        ar.WriteUInt8(0);
        ar.WriteInt32(7);
        // The 1 promises an entry, but only a single byte follows. Load must still succeed and
        // leave the list empty.
        ar.WriteInt16(1);
        ar.WriteUInt8(3);
        Assert.True(trace.Load(new LoadArchive(ar.GetData(), ar.GetOffset())));
        // The upper bound leaves time for a slow machine between writing and loading.
        Assert.InRange(trace.CostTime, 1000, 5000);
        Assert.Empty(trace.TraceList);

        var future = new StoreArchive(32);
        // This timestamp lies 1000 ahead of the clock. The result must still be positive, not the
        // negative difference.
        future.WriteUInt32(MessageClientTracert.Clock + 1000 & MessageClientTracert.ClockMask);
        future.WriteUInt8(0);
        future.WriteInt32(7);
        future.WriteInt16(0);
        Assert.True(trace.Load(new LoadArchive(future.GetData(), future.GetOffset())));
        Assert.True(trace.CostTime > 0);
    }

    [Fact]
    public void WritesEveryClientMessage()
    {
        const string LinInHex = "4C0069006E00";
        // Names fill a fixed field of 66 bytes, 32 UTF-16 characters and a terminator: 6 bytes for
        // Lin and 60 zero bytes. The row with 40 letters shows that longer names are cut to 32.
        string name = LinInHex + new string('0', 120);
        byte[] proof = [0xAA, 0xBB];
        (IMessage Message, string Bytes)[] table =
        [
            (new MessageClientGetVerify(), ""),
            (new MessageClientRetEncode { Info = proof, Address = 1, Verify = proof }, "AABB 01000000 AABB"),
            (new MessageClientLogin { Version = 768, Verify = proof, Account = "a", Password = "p",
                Device = "d", RoleName = "Lin", Platform = 3 },
                $"00030000 AABB 020000006100 020000007000 020000003000 01000000 00 020000006400 0100000000 0100000000 "
                    + $"08000000{LinInHex}0000 0100000000 03000000"),
            (new MessageClientGetWorldInfo { InfoType = 2 }, "02000000"),
            (new MessageClientGetWorldInfo { InfoType = 2, Content = "a" }, "02000000 04000000 61000000"),
            (new MessageClientChooseRole { RoleName = "Lin", Verify = proof }, $"{name} AABB 00"),
            (new MessageClientCreateRole { Index = 1, RoleName = "Lin", Job = 2, Sex = 3 }, $"01000000 {name} 0200 0202000000 0203000000"),
            (new MessageClientCreateRobotRole { Index = 1, RoleName = "Lin", Job = 2, Sex = 3, Camp = 4 },
                $"01000000 {name} 0400 0202000000 0203000000 0201000000 0204000000"),
            (new MessageClientDeleteRole { RoleName = "Lin" }, name),
            (new MessageClientReliveRole { RoleName = new string('L', 40) }, string.Concat(Enumerable.Repeat("4C00", 32)) + "0000"),
            (new MessageClientSelectTarget { Verify = proof, Index = 5, Target = new ObjectID(1, 2), FuncID = 6 },
                "AABB 05000000 0100000002000000 06000000"),
            (new MessageClientSpeech { Content = "Lin" }, $"{LinInHex}0000"),
            (new MessageClientReady(), ""),
            (new MessageClientRequestMove { IsStop = true, SrcX = 1, SrcZ = 2, DestX = 3, DestZ = 0.5f, Speed = 9 },
                "00 0400 0000803F 00000040 00004040 0000003F"),
            (new MessageClientRequestMove { Model = 1, Height = 1 }, "01 0500 00000000 00000000 00000000 00000000 0000803F"),
            (new MessageClientRequestMove { Speed = 1, fastType = 2 },
                "00 0700 00000000 00000000 00000000 00000000 00000000 0000803F 00000040"),
            (new MessageClientHeartbeat(), ""),
            (new MessageClientTracert { Timestamp = 1, TraceType = 2, Serial = 3 }, "01000000 02 03000000 0000"),
        ];

        // In the rows of MessageClientRequestMove the number after the first byte counts the
        // floats that follow. It is 4 for a stop, where Speed is left out although it is 9. Height
        // adds a fifth, and Speed with fastType makes 7, with the unset height sent as 0.
        foreach ((IMessage message, string bytes) in table)
        {
            // Most messages need more than these 4 bytes, so the archive also has to grow without
            // losing what it holds.
            var ar = new StoreArchive(4);
            Assert.True(message.Store(ar));
            // The buffer can be longer than the message, so only the bytes up to the offset count.
            // The spaces in the table just separate the fields.
            Assert.Equal(bytes.Replace(" ", ""), Convert.ToHexString(ar.GetData(), 0, ar.GetOffset()));
        }
        // Some messages have several rows, hence Distinct. The client table isn't sorted here, so
        // its ids must already be in ascending order.
        Assert.Equal(MessageTable.Client.Select(entry => entry.Id), table.Select(row => row.Message.MsgId()).Distinct().Order());
    }

    private sealed class Unregistered : TMessageBase<Unregistered>;
}
