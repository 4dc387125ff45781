/*
 * Drives GameCore directly, without sockets: the tests call the methods that incoming messages
 * lead to and look at events, listeners and stored state. SilentNetwork takes the place of a
 * connection and reports fixed times of the last traffic, so heartbeat and timeout can be checked
 * without waiting. Events and the property and record tables are static, so listeners are removed
 * again and tables are filled before use.
 */
using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Tests.Objects;

public class GameCoreTests
{
    private readonly GameCore _core = new();

    /// <summary>
    /// A heartbeat needs silence in both directions: 11 seconds without receiving but only 3
    /// without sending raises nothing. Closing depends on receiving alone, as 20 and 3 show. With a
    /// check value of 23 below the beat of 30, 31 seconds still bring a heartbeat and 35 close the
    /// connection. A beat of 0 turns both off.
    /// </summary>
    [Theory]
    [InlineData(10, 20, 8, 8, "")]
    [InlineData(10, 20, 11, 3, "")]
    [InlineData(10, 20, 11, 11, "beat 7")]
    [InlineData(10, 20, 20, 3, "closed")]
    [InlineData(30, 23, 31, 31, "beat 7")]
    [InlineData(30, 23, 35, 1, "closed")]
    [InlineData(0, 20, 99, 99, "")]
    public void ASilentConnectionSendsHeartbeatsAndIsThenClosed(uint beat, uint check, int received, int sent, string expected)
    {
        var events = new List<string>();
        var net = new SilentNetwork(received, sent, events);
        net.SetBeatIntval(beat);
        net.SetBeatType(7);
        net.SetCheckIntval(check);
        void Add(SysEventNetHeartbeat news) => events.Add($"beat {news.HeartType}");
        Events<SysEventNetHeartbeat>.AddListener(Add);

        _core.SetMainNet(net);
        // A single update has to decide, so at most one event is expected per case.
        _core.Update();

        // Removed before the assertion, so that a failing case leaves no listener behind for the
        // next.
        Events<SysEventNetHeartbeat>.RemoveListener(Add);
        Assert.Equal(expected, string.Join(", ", events));
    }

    [Fact]
    public void MessagesReachTheirListeners()
    {
        var events = new List<string>();
        void Unhandled(SysEventUnHandleMsg news) => events.Add($"nobody for {news.MsgId}");
        void Listen(int id, IMessage msg, object? context) => events.Add($"{context} {id}");
        Events<SysEventUnHandleMsg>.AddListener(Unhandled);

        _core.OnMessage(0, 200, new EmptyMessage());
        // The context object given here is handed back with the message, which puts "window" into
        // the event text.
        _core.SetMainListener(200, Listen, "window");
        _core.OnMessage(0, 200, new EmptyMessage());
        _core.RemoveMainListener(200, Listen);
        // Adds nothing to the list: the listener is gone, and the event for unhandled messages is
        // not raised either.
        _core.OnMessage(0, 200, new EmptyMessage());

        Events<SysEventUnHandleMsg>.RemoveListener(Unhandled);
        Assert.Equal(["nobody for 200", "window 200"], events);
        // No main connection has been set, so there is nothing to send with.
        Assert.False(_core.SendMainMessage(new EmptyMessage()));
    }

    [Theory]
    [InlineData(0, "main")]
    [InlineData(1, "fight 7")]
    [InlineData(2, "")]
    public void EachConnectionHasItsOwnListeners(int netId, string expected)
    {
        var events = new List<string>();
        _core.SetMainCustomListener(7, (_, _, _) => events.Add("main"));
        // Uses the same command number 7 as the main listener, so only the connection id can tell
        // the two apart.
        _core.SetExtraCustomListener((int)EmNetId.EM_NET_FIGHT, 7, (id, _, name) => events.Add($"{name} {id}"), "fight");

        _core.OnMessage(netId, (int)GlobalServerMsg.SERVER_CUSTOM, new MessageServerCustom { Cmd = 7 });

        Assert.Equal(expected, string.Join(", ", events));
        _core.SetExtraNet(netId, new SilentNetwork(0, 0, events));
        // An extra connection with id 0 is still not the main one, so sending over the main
        // connection fails in all three cases.
        Assert.Equal((true, false), (_core.SendExtraMessage(netId, new EmptyMessage()), _core.SendMainMessage(new EmptyMessage())));
    }

    [Fact]
    public void AResetRemovesEverything()
    {
        _core.OnServerRoleList([new RoleData { Name = "Mei" }]);
        _core.OnServerMenuist([new MenuData()]);
        // With 0 properties the empty archive is never read from.
        _core.OnEntryScene(new ObjectID(1, 2), 0, new LoadArchive([], 0));
        _core.OnCreateView(1, 1, 0, new LoadArchive([], 0));
        Assert.Equal("Mei", _core.GetRole(0)?.Name);
        // Indices outside the list give null instead of an exception, on both sides.
        Assert.Null(_core.GetRole(1));
        Assert.Null(_core.GetRole(-1));

        Assert.True(_core.ResetGame());

        Assert.Null(_core.GetCurrentScene());
        Assert.Equal((0, 0, 0), (_core.GetRoleCount(), _core.GetMenuCount(), _core.GetViewCount()));
    }

    /// <summary>Otherwise, a busy scene would cause many garbage collections.</summary>
    [Fact]
    public void UpdatesOfKnownObjectsAllocateNothing()
    {
        PropertyTables.Instance.Initilize("", [new PropData("HP", OuterDataType.OUTER_TYPE_DWORD, 0)]);
        var record = new RecData { strName = "Buffs", nCols = 1 };
        record.AddRecColType(0, OuterDataType.OUTER_TYPE_QWORD);
        RecordTables.Instance.Initilize("", [record]);
        // Object id (1, 2) in little-endian order, one property, index 0, value 7.
        byte[] property = Convert.FromHexString("0100000002000000" + "0100" + "0000" + "07000000");
        byte[] row = Convert.FromHexString("0100000002000000" + "0700000000000000");
        // After the id come row 0 as 16 bits, column 0 as 8 bits and the 64-bit value. Count and
        // record index are passed as arguments instead.
        byte[] cell = Convert.FromHexString("0100000002000000" + "0000" + "00" + "0700000000000000");
        // 8 bytes of object id and 36 of destination, which are eight floats and an integer.
        byte[] move = new byte[44];
        property.AsSpan(0, 8).CopyTo(move);
        var dest = new OuterDest();
        // Leaves LoadArchive.ar just behind the id. The next two calls read no properties, so the
        // row's cell is still unread when OnRecordAddRow needs it.
        LoadArchive.Load(row, row.Length).ReadObject(out ObjectID playerId);
        _core.OnEntryScene(playerId, 0, LoadArchive.ar);
        _core.OnAddObject(playerId, new OuterPost(), dest, 0, LoadArchive.ar);
        _core.GetCurrentPlayer()!.SetDataListener(new GameSceneListener());
        // Play only overwrites a cell, so row 0 must exist beforehand.
        _core.OnRecordAddRow(EmObjectFlag.EM_FLAG_OBJECT, playerId, 0, 0, 1, LoadArchive.ar);

        Assert.Equal(0, Allocations.MinPerRound(() => Play(500)));

        // Repeats three kinds of update on an object that is already known. The byte arrays and
        // dest are created outside, so that only allocations of the code under test are counted.
        void Play(int frames)
        {
            for (int i = 0; i < frames; i++)
            {
                LoadArchive ar = LoadArchive.Load(property, property.Length);
                ar.ReadObject(out ObjectID id);
                _core.OnObjectProperty(EmObjectFlag.EM_FLAG_OBJECT, id, ar);

                ar = LoadArchive.Load(move, move.Length);
                ar.ReadObject(out id);
                // Refills the same object in each frame; a new one would count as an allocation.
                dest.initOuterDest(ar);
                _core.OnMoving(id, dest);

                ar = LoadArchive.Load(cell, cell.Length);
                ar.ReadObject(out id);
                _core.OnRecordGrid(EmObjectFlag.EM_FLAG_OBJECT, id, 0, 1, ar);
            }
        }
    }

    private sealed class EmptyMessage : IMessage
    {
        public bool Load(LoadArchive loadAr) => true;
        public bool Store(StoreArchive storeAr) => true;
        /// <summary>
        /// The same number under which the tests register their listener.
        /// </summary>
        public int MsgId() => 200;
    }

    /// <summary>A connection without traffic for the given numbers of seconds.</summary>
    private sealed class SilentNetwork(int received, int sent, List<string> events) : IClientNetwork
    {
        /// <summary>
        /// Turns an age in seconds into a point on the steady clock, so that 11 means that the last
        /// data came 11 seconds ago.
        /// </summary>
        private readonly long _received = SteadyClock.Seconds - received;
        private readonly long _sent = SteadyClock.Seconds - sent;
        private uint _interval;
        private uint _type;
        private uint _check;

        public bool IsNetworkAvailable() => true;
        public bool Connect(string host, int port, int nTimeout) => false;
        /// <summary>
        /// Only notes the call, which is how the timeout cases see that the core gave up.
        /// </summary>
        public void Close(EmSocketReason reason, bool bForceClear) => events.Add("closed");
        public bool IsConnected() => true;
        public bool Send(byte[] data, int offset, int size) => true;
        public bool Send(IMessage msg) => true;
        public void SetProcesser(INetDataProcesser? processer) { }
        public INetDataProcesser? GetProcesser() => null;
        public void SetCallee(IClientNetCallee? callee) { }
        public IClientNetCallee? GetCallee() => null;
        public string GetHost() => "";
        public int GetPort() => 0;
        public int GetMaxRecvMsgSize() => 0;
        public int GetMaxSendMsgSize() => 0;
        public void Process() { }
        public void SetBeatIntval(uint nIntval) => _interval = nIntval;
        public void SetBeatType(uint nType) => _type = nType;
        public uint GetBeatIntval() => _interval;
        public uint GetBeatType() => _type;
        public void SetCheckIntval(uint nCheckVal) => _check = nCheckVal;
        public uint GetCheckVal() => _check;
        public long GetLastSendTime() => _sent;
        public long GetLastRecvTime() => _received;
    }
}
