using System.Linq;
using System.Runtime.CompilerServices;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Records;
using Orrin.Client.Reddot;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Client.Scene;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Framework.Events;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Objects;
using Orrin.Framework.Tests;
using Orrin.Framework.Tools;
using Orrin.LocalServer;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.Tests;
using Orrin.LocalServer.World;

namespace Orrin.Client.Tests.Role;

/// <summary>
/// For tests of the client's features. The game is connected to a local server, with a new role. Data and windows work, but there is no
/// scene, and the role has no model.
/// </summary>
public abstract class RoleFixture : PanelFixture
{
    private const string ChangeCounter = "Serial";
    private const string RoleName = "Wei";

    private readonly Action<string> _packetOutput = PacketLog.Output;
    private readonly GameServer _server;
    private readonly GameClient _client;
    private int _changeCount;

    /// <param name="options">Options for the server, for tests in which the time of day matters.</param>
    protected RoleFixture(ServerOptions? options = null)
    {
        _server = new(options ?? new() { StartsInFirstBattle = false });
        AuthoredTables.Register();
        SampleRole.Leave();
        Instance.Clean<Game>();
        _client = new GameClient((GameCore)Instance.Get<Game>()!.GetCore());
        (PacketLog.Output, PacketLog.IsOn) = (Packets.Add, true);
        Instance.Get<ViewSystem>()!.Initialize();
        Events<SysEventServerAddObject>.AddListener(OnAddObject);

        // All tests share the game's clock, and an earlier test may have moved it.
        UtilTools.CorrectLocalTime(DateTimeOffset.UtcNow.ToUnixTimeSeconds(), 0);
        _client.Connect(_server.ListAddress);
        _client.Play(RoleName);
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_GET_SERVERTIME);
        WaitForServer();
    }

    protected static CRoleObject Role => ObjectManager.mRole!;

    /// <summary>The lines of the packet log.</summary>
    protected List<string> Packets { get; } = [];

    private protected LogCapture Log { get; } = new();

    public override void Dispose()
    {
        DataViewListener[] mirrors = [.. Instance.Get<ViewSystem>()!.Mirrors];
        SampleRole.Leave();
        Session.End();
        Events<SysEventServerAddObject>.RemoveListener(OnAddObject);
        _client.Dispose();
        _server.Dispose();
        _client.Core.ResetGame();
        foreach (DataViewListener mirror in mirrors)
            mirror.on_delete_view();
        Instance.Get<ViewSystem>()!.Release();
        Instance.Clean<Game>();
        (PacketLog.Output, PacketLog.IsOn) = (_packetOutput, false);
        GameSceneManager.mbSceneLoaded = false;
        DeadEffect.Clear();
        CRoleObject.OnRoleReadyCallBack.Clear();
        Log.Dispose();
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>The player's bag on the server.</summary>
    protected static Container BagOf(Player player) => player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX);

    /// <summary>The equipment that the player wears, on the server.</summary>
    protected static Container EquipmentOf(Player player) => player.Container(DataViewRecordNameDefine.RoleEquipDataViewId);

    protected static T View<T>() where T : DataViewListener, new() => Instance.Get<T>()!;

    /// <summary>Updates all red dots that are marked for it. The game itself only updates a few in each frame.</summary>
    protected static void UpdateRedDots()
    {
        for (int i = 0; i < 400; i++)
            RedPointTiperManager.MineUpdate();
    }

    /// <summary>
    /// Changes the player on the server, after it has handled all requests of the game. Then waits until the game has received everything.
    /// </summary>
    protected void ChangePlayer(Action<Player> change)
    {
        _client.WaitForServer();
        int count = ++_changeCount;
        _server.Change(world =>
        {
            Player player = world.Players.First(candidate => candidate.Name == RoleName);
            change(player);
            player.Set(ChangeCounter, count);
        });
        _client.WaitUntil(() => _client.Player?.QueryPropInt(ChangeCounter, out int received) == true && received == count);
    }

    /// <summary>Waits until the server has handled all requests, and the game has received everything.</summary>
    protected void WaitForServer() => ChangePlayer(static _ => { });

    /// <summary>Connects another player, whose client speaks the protocol and has no windows.</summary>
    private protected GameClient ConnectPlayer(string role)
    {
        var client = new GameClient();
        client.Connect(_server.ListAddress);
        client.Play(role);
        return client;
    }

    protected T ReadPlayer<T>(Func<Player, T> read) =>
        _server.Read(world => read(world.Players.First(candidate => candidate.Name == RoleName)));

    protected string Execute(string line) => new DeveloperConsole(_server).Execute(line);

    /// <summary>Moves the server's clock forward to an hour, such as "19:30", and waits until the game has it, too.</summary>
    protected void SetTime(string time)
    {
        Execute($"time {time}");
        WaitUntil(() => $"{UtilTools.GetLocalDataTime():HH:mm}" == time);
    }

    protected void WaitUntil(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string? what = null) =>
        _client.WaitUntil(condition, what);

    /// <summary>Loads the game's texts. Most tests don't need them.</summary>
    protected void LoadTexts()
    {
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        TextManager.Init(null);
        FinishLoading();
    }

    /// <summary>Makes the role ready, as if its model and its scene had loaded.</summary>
    protected void MakeRoleReady()
    {
        (GameSceneManager.mbSceneLoaded, Role.bRoleResReady) = (true, true);
        Role.CheckClientIsReady();
        FinishLoading();
    }

    /// <summary>Replaces the role by a new one for the same object of the server, as each change of the scene does.</summary>
    protected void ReplaceRole()
    {
        SampleRole.Leave();
        IGameSceneObject data = _client.Player!;
        CRoleObject role = ObjectManager.mRole = new CRoleObject { mDataObject = data, mstrIdent = data.GetIdent(), job = 1, sex = 2 };
        data.SetDataListener(role);
        role.on_add_object();
        foreach (var (property, value) in data.GetGameProps())
            role.OnPropValueChanged(data, property, value);
    }

    private void OnAddObject(SysEventServerAddObject added)
    {
        if (_client.Core.IsPlayer(added.ObjID.ToString()))
            ReplaceRole();
    }
}
