/*
 * Sends framed server messages through a NetDataProcesser into a real GameCore and checks what
 * comes out. The constructor links processer, network and core; Receive builds a message with Wire
 * and hands the frame to the processer, whose handlers change the core and raise events. Record
 * turns those events into lines in _events, so a test can compare content and order together. The
 * events and ServerHandle.MayEnterScene are static, so Dispose has to undo what a test registered.
 */
using System.Linq;
using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;
using static Orrin.Framework.Net.Messages.GlobalServerMsg;

namespace Orrin.Framework.Tests.Net;

public sealed class ServerHandleTests : IDisposable
{
    /// <summary>
    /// An id prints as its first part times 2^32 plus the second: (1, 1) gives 4294967297 and (1,
    /// 2) gives 4294967298, the numbers in the expected lines.
    /// </summary>
    private static readonly ObjectID s_player = new(1, 1);
    private static readonly ObjectID s_other = new(1, 2);

    private readonly List<string> _events = [];
    /// <summary>
    /// Filled by Record and run by Dispose, because a static event would otherwise keep calling the
    /// listeners of a finished test.
    /// </summary>
    private readonly List<Action> _cleanups = [];
    private readonly GameCore _core = new();
    private readonly GameNetwork _net = new(128, 1024);
    private readonly NetDataProcesser _processer;

    public ServerHandleTests()
    {
        // Messages name properties and records by index only, so the tables must be filled before
        // the first message is read.
        ServerMessages.DescribeTables();
        _processer = new NetDataProcesser(4096, new ServerMsgFactory()) { Dispatcher = _core };
        _net.SetProcesser(_processer);
        _core.SetMainNet(_net);
    }

    public void Dispose()
    {
        // Cleared here too, in case a test ends between setting the refusal and removing it.
        ServerHandle.MayEnterScene = null;
        _cleanups.ForEach(cleanup => cleanup());
    }

    [Fact]
    public void AppliesMessagesAndRaisesTheirEvents()
    {
        Record<SysEventServerEntryScene>(news => $"enter {news.PlayerID}");
        Record<SysEventServerAddObject>(news => $"add {news.ObjID} {NameOf(news.ObjID)}");
        // Raised while the object can still be looked up, so its name is found; the event after it
        // prints "nobody" for the same object.
        Record<SysEventServerRemoveObjectBefore>(news => $"remove {NameOf(news.ObjID)}");
        Record<SysEventServerRemoveObject>(news => $"removed {news.ObjID} {NameOf(news.ObjID)}");
        Record<SysEventServerLocationGrid>(news => $"grid {news.GridIndex} {news.Orient} {news.IsMoving}");
        Record<SysEventServerDelView>(_ => $"delete view of {_core.GetViewCount()}");
        _core.SetMainCustomListener(7, (id, args, _) => _events.Add($"custom {id} {args.GetInt32(0)}"));

        // The first scene message is refused, which leaves no scene and no event; "enter"
        // therefore stands only once in the expected lines.
        ServerHandle.MayEnterScene = () => false;
        Receive(SERVER_ENTRY_SCENE, WriteScene);
        Assert.Null(_core.GetCurrentScene());
        ServerHandle.MayEnterScene = null;
        Receive(SERVER_ENTRY_SCENE, WriteScene);

        // Property 99 is in no table, so the size of its value is unknown and reading stops there.
        // The third object is intact but must not be added.
        Receive(SERVER_ADD_MORE_OBJECT, ar =>
        {
            ar.WriteInt16(3);
            WriteObject(ar, s_other, "Lin", property: 1);
            WriteObject(ar, s_player, "damaged", property: 99);
            WriteObject(ar, s_player, "never read", property: 1);
        });
        // 3201 is 3 * 1024 + 129, which arrives as grid index 3 and orientation 1.29.
        Receive(SERVER_LOCATION_GRID, ar => { ar.WriteObject(s_other); ar.WriteInt32(3201); });
        Receive(SERVER_REMOVE_MORE_OBJECT, ar => { ar.WriteInt16(1); ar.WriteObject(s_other); });
        Receive(SERVER_CREATE_VIEW, ar => { ar.WriteInt16(2); ar.WriteInt16(30); ar.WriteInt16(0); });
        // The event comes before the view is dropped: the listener still counts 1 view, and the
        // count is 0 at the end of the test.
        Receive(SERVER_DELETE_VIEW, ar => ar.WriteInt16(2));
        byte[] custom = Wire.Frame(Wire.Custom(7, 5));
        _processer.OnReciveData(custom, 0, custom.Length);

        Assert.Equal(
            [
                "enter 4294967297",
                "add 4294967298 Lin",
                "grid 3 1.29 False",
                "remove Lin",
                "removed 4294967298 nobody",
                "delete view of 1",
                "custom 7 5",
            ], _events);
        Assert.Equal(0, _core.GetViewCount());
    }

    [Fact]
    public void AKnownObjectOnlyStopsTheOthersIfItsPropertiesAreDamaged()
    {
        // Lin enters the scene before Record is called, so her own add event is not in the list.
        Receive(SERVER_ENTRY_SCENE, WriteScene);
        Receive(SERVER_ADD_OBJECT, ar => WriteObject(ar, s_other, "Lin", property: 1));
        Record<SysEventServerAddObject>(news => $"add {news.ObjID} {NameOf(news.ObjID)}");
        Receive(SERVER_ADD_MORE_OBJECT, ar =>
        {
            // The count promises one object more than is written, so a reader that went on past
            // the damage would still look for a fourth.
            ar.WriteInt16(4);
            WriteObject(ar, s_other, "known", property: 1);
            WriteObject(ar, new(1, 3), "Mo", property: 1);

            // If reading went on after the damaged property, this text would look like an object without properties.
            WriteObject(ar, s_other, new string('\0', 28), property: 99);
        });
        Assert.Equal(["add 4294967299 Mo"], _events);
    }

    [Theory]
    [InlineData(10, 0, 15, 15)]
    [InlineData(10, 10, 15, 15)]
    [InlineData(10, 60, 60, 40)]
    [InlineData(5, 30, 30, 20)]
    public void TheServerSetsTheHeartbeatOfTheConnection(int beat, int check, uint announced, uint timeout)
    {
        Record<SysEventServerMsgVersion>(news => $"{news.CheckInterval}");
        // Five single bytes: the switch for the compact protocol, beat interval, check interval,
        // encoder and beat type. The event announces one interval while the connection may get a
        // shorter one: 10 and 60 announce 60 but set 40.
        Receive(SERVER_MSG_VERSION, ar => new[] { 1, beat, check, 0, 1 }.ToList().ForEach(value => ar.WriteInt8(value)));
        Assert.Equal([$"{announced}"], _events);
        Assert.Equal(((uint)beat, 1u, timeout), (_net.GetBeatIntval(), _net.GetBeatType(), _net.GetCheckVal()));
        Assert.True(_processer.IsUseSimpleProtocol());
    }

    [Fact]
    public void ReadsCompactMessagesLikeNormalOnes()
    {
        _processer.SetSimpleProtocol(true);
        Receive(SERVER_ENTRY_SCENE, WriteScene);
        Receive(SERVER_ADD_OBJECT, ar => WriteObject(ar, s_other, "Lin", property: 1));

        // Compact positions are 16-bit hundredths instead of floats: -150 becomes -1.5 and 314
        // becomes 3.14.
        Receive(SERVER_LOCATION, ar => { ar.WriteObject(s_other); WriteShorts(ar, -150, 0, 250, 314); });
        IGameSceneObject other = _core.GetSceneObject("4294967298")!;
        Assert.Equal((-1.5f, 2.5f, 3.14f), (other.GetPosiX(), other.GetPosiZ(), other.GetOrient()));

        Receive(SERVER_ALL_DEST, ar =>
        {
            // 300 does not fit into one byte, and the entries of 28 bytes add up to 8400. They all
            // move the same object, so the last one wins: i = 299 gives 2.99, and 800 gives speed
            // 8.
            ar.WriteInt16(300);
            for (int i = 0; i < 300; i++)
            {
                ar.WriteObject(s_other);
                WriteShorts(ar, i, 0, 0, 0, 800, 0, 0, 0);
                ar.WriteInt32(1);
            }
        });
        Assert.Equal((2.99f, 8f), (other.GetDestX(), other.GetMoveSpeed()));

        // An incomplete message must not move anybody to the origin.
        Receive(SERVER_MOVING, ar => { ar.WriteObject(s_other); WriteShorts(ar, 1, 2, 3); });
        // The value is still that of the previous message; had the cut-off one been applied, X
        // would be 0.01 or 0.
        Assert.Equal(2.99f, other.GetDestX());

        // Compact property and record messages start with the object id, without the flag byte
        // that the normal form puts first.
        Receive(SERVER_OBJECT_PROPERTY, ar => { ar.WriteObject(s_other); ar.WriteUInt16(0x0001); WriteShorts(ar, 0); ar.WriteInt32(77); });
        Assert.True(other.QueryPropInt("HP", out int hp));
        Assert.Equal(77, hp);

        Receive(SERVER_RECORD_ADDROW,
            ar => { ar.WriteObject(s_other); ar.WriteUInt16(0); WriteShorts(ar, 0, 1); ar.WriteInt8(5); ar.WriteString("axe"); });
        Receive(SERVER_RECORD_GRID,
            ar => { ar.WriteObject(s_other); ar.WriteUInt16(0x0001); WriteShorts(ar, 0); ar.WriteInt8(0); ar.WriteInt8(6); });
        // The new row held 5 in this cell, so 6 proves that the grid message was applied after it.
        Assert.True(other.QueryTableInt("Bag", 0, 0, out int cell));
        Assert.Equal(6, cell);
    }

    private static void WriteScene(StoreArchive ar)
    {
        ar.WriteInt32(0);
        ar.WriteObject(s_player);
        ar.WriteInt16(0);
    }

    private static void WriteObject(StoreArchive ar, ObjectID id, string name, int property)
    {
        ar.WriteObject(id);
        // Position (4 floats) and destination (8 floats and an integer) make 13 fields of four
        // bytes; zero has the same bytes in both types.
        for (int i = 0; i < 13; i++)
            ar.WriteInt32(0);
        // One property follows. Index 1 is Name and fits the wide string written next, while 99
        // makes the object unreadable.
        WriteShorts(ar, 1, property);
        ar.WriteWideStr(name);
    }

    private static void WriteShorts(StoreArchive ar, params int[] values) => Array.ForEach(values, value => ar.WriteInt16(value));

    private string NameOf(ObjectID id) =>
        _core.GetSceneObject(id.ToString())?.QueryPropWideStr("Name", out string name) == true ? name : "nobody";

    private void Receive(GlobalServerMsg id, Action<StoreArchive> write)
    {
        byte[] frame = Wire.Frame(Wire.Message(id, write));
        _processer.OnReciveData(frame, 0, frame.Length);
    }

    private void Record<T>(Func<T, string> describe) where T : BaseEvent
    {
        // Both lambdas refer to this same local function, so the delegate given to RemoveListener
        // equals the one that was added.
        void Add(T news) => _events.Add(describe(news));
        Events<T>.AddListener(Add);
        _cleanups.Add(() => Events<T>.RemoveListener(Add));
    }
}
