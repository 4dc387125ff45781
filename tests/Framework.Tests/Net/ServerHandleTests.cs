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
    private static readonly ObjectID Player = new(1, 1);
    private static readonly ObjectID Someone = new(1, 2);

    private readonly List<string> m_news = [];
    private readonly List<Action> m_leave = [];
    private readonly GameCore m_core = new();
    private readonly GameNetwork m_net = new(128, 1024);
    private readonly NetDataProcesser m_processer;

    public ServerHandleTests()
    {
        ServerMessages.DescribeTables();
        m_processer = new NetDataProcesser(4096, new ServerMsgFactory()) { Dispatcher = m_core };
        m_net.SetProcesser(m_processer);
        m_core.SetMainNet(m_net);
    }

    public void Dispose()
    {
        ServerHandle.MayEnterScene = null;
        m_leave.ForEach(leave => leave());
    }

    [Fact]
    public void AppliesAConversationAndAnnouncesIt()
    {
        Listen<SysEventServerEntryScene>(news => $"enter {news.PlayerID}");
        Listen<SysEventServerAddObject>(news => $"add {news.ObjID} {NameOf(news.ObjID)}");
        Listen<SysEventServerRemoveObjectBefore>(news => $"remove {NameOf(news.ObjID)}");
        Listen<SysEventServerRemoveObject>(news => $"removed {news.ObjID} {NameOf(news.ObjID)}");
        Listen<SysEventServerLocationGrid>(news => $"grid {news.GridIndex} {news.Orient} {news.IsMoving}");
        Listen<SysEventServerDelView>(_ => $"delete view of {m_core.GetViewCount()}");
        m_core.SetMainCustomListener(7, (id, args, _) => m_news.Add($"custom {id} {args.GetInt32(0)}"));

        ServerHandle.MayEnterScene = () => false;
        Hear(SERVER_ENTRY_SCENE, WriteScene);
        Assert.Null(m_core.GetCurrentScene());
        ServerHandle.MayEnterScene = null;
        Hear(SERVER_ENTRY_SCENE, WriteScene);

        Hear(SERVER_ADD_MORE_OBJECT, ar =>
        {
            ar.WriteInt16(3);
            WriteObject(ar, Someone, "Lin", property: 1);
            WriteObject(ar, Player, "damaged", property: 99);
            WriteObject(ar, Player, "never read", property: 1);
        });
        Hear(SERVER_LOCATION_GRID, ar => { ar.WriteObject(Someone); ar.WriteInt32(3201); });
        Hear(SERVER_REMOVE_MORE_OBJECT, ar => { ar.WriteInt16(1); ar.WriteObject(Someone); });
        Hear(SERVER_CREATE_VIEW, ar => { ar.WriteInt16(2); ar.WriteInt16(30); ar.WriteInt16(0); });
        Hear(SERVER_DELETE_VIEW, ar => ar.WriteInt16(2));
        byte[] custom = Wire.Frame(Wire.Custom(7, 5));
        m_processer.OnReciveData(custom, 0, custom.Length);

        Assert.Equal(
            [
                "enter 4294967297",
                "add 4294967298 Lin",
                "grid 3 1.29 False",
                "remove Lin",
                "removed 4294967298 nobody",
                "delete view of 1",
                "custom 7 5",
            ], m_news);
        Assert.Equal(0, m_core.GetViewCount());
    }

    [Theory]
    [InlineData(10, 0, 15, 15)]
    [InlineData(10, 10, 15, 15)]
    [InlineData(10, 60, 60, 40)]
    [InlineData(5, 30, 30, 20)]
    public void TheServerSetsHowTheConnectionIsKept(int beat, int check, uint announced, uint silence)
    {
        Listen<SysEventServerMsgVersion>(news => $"{news.CheckInterval}");
        Hear(SERVER_MSG_VERSION, ar => new[] { 1, beat, check, 0, 1 }.ToList().ForEach(value => ar.WriteInt8(value)));
        Assert.Equal([$"{announced}"], m_news);
        Assert.Equal(((uint)beat, 1u, silence), (m_net.GetBeatIntval(), m_net.GetBeatType(), m_net.GetCheckVal()));
        Assert.True(m_processer.IsUseSimpleProtocol());
    }

    [Fact]
    public void CompactFormsReadLikeTheirNormalOnes()
    {
        m_processer.SetSimpleProtocol(true);
        Hear(SERVER_ENTRY_SCENE, WriteScene);
        Hear(SERVER_ADD_OBJECT, ar => WriteObject(ar, Someone, "Lin", property: 1));

        Hear(SERVER_LOCATION, ar => { ar.WriteObject(Someone); Shorts(ar, -150, 0, 250, 314); });
        IGameSceneObject someone = m_core.GetSceneObject("4294967298")!;
        Assert.Equal((-1.5f, 2.5f, 3.14f), (someone.GetPosiX(), someone.GetPosiZ(), someone.GetOrient()));

        Hear(SERVER_ALL_DEST, ar =>
        {
            ar.WriteInt16(300);
            for (int i = 0; i < 300; i++)
            {
                ar.WriteObject(Someone);
                Shorts(ar, i, 0, 0, 0, 800, 0, 0, 0);
                ar.WriteInt32(1);
            }
        });
        Assert.Equal((2.99f, 8f), (someone.GetDestX(), someone.GetMoveSpeed()));

        // Cut short, it must not send anybody to the origin.
        Hear(SERVER_MOVING, ar => { ar.WriteObject(Someone); Shorts(ar, 1, 2, 3); });
        Assert.Equal(2.99f, someone.GetDestX());

        Hear(SERVER_OBJECT_PROPERTY, ar => { ar.WriteObject(Someone); ar.WriteUInt16(0x0001); Shorts(ar, 0); ar.WriteInt32(77); });
        Assert.True(someone.QueryPropInt("HP", out int hp));
        Assert.Equal(77, hp);

        Hear(SERVER_RECORD_ADDROW,
            ar => { ar.WriteObject(Someone); ar.WriteUInt16(0); Shorts(ar, 0, 1); ar.WriteInt8(5); ar.WriteString("axe"); });
        Hear(SERVER_RECORD_GRID,
            ar => { ar.WriteObject(Someone); ar.WriteUInt16(0x0001); Shorts(ar, 0); ar.WriteInt8(0); ar.WriteInt8(6); });
        Assert.True(someone.QueryTableInt("Bag", 0, 0, out int cell));
        Assert.Equal(6, cell);
    }

    private static void WriteScene(StoreArchive ar)
    {
        ar.WriteInt32(0);
        ar.WriteObject(Player);
        ar.WriteInt16(0);
    }

    private static void WriteObject(StoreArchive ar, ObjectID id, string name, int property)
    {
        ar.WriteObject(id);
        for (int i = 0; i < 13; i++)
            ar.WriteInt32(0);
        Shorts(ar, 1, property);
        ar.WriteWideStr(name);
    }

    private static void Shorts(StoreArchive ar, params int[] values) => Array.ForEach(values, value => ar.WriteInt16(value));

    private string NameOf(ObjectID id) =>
        m_core.GetSceneObject(id.ToString())?.QueryPropWideStr("Name", out string name) == true ? name : "nobody";

    private void Hear(GlobalServerMsg id, Action<StoreArchive> write)
    {
        byte[] frame = Wire.Frame(Wire.Message(id, write));
        m_processer.OnReciveData(frame, 0, frame.Length);
    }

    private void Listen<T>(Func<T, string> describe) where T : BaseEvent
    {
        void Note(T news) => m_news.Add(describe(news));
        Events<T>.AddListener(Note);
        m_leave.Add(() => Events<T>.RemoveListener(Note));
    }
}
