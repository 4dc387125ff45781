using Orrin.Client.App;
using Orrin.Client.Features.Battles;
using Orrin.Framework.Events;
using Orrin.Framework.Objects;

namespace Orrin.Client.Login;

/// <summary>The current phase of the connection.</summary>
public enum EmGameState
{
    EM_GAME_STATE_NONE = 0,

    /// <summary>Asks the list server for a game server.</summary>
    EM_GAME_STATE_LISTING = 1,
    EM_GAME_STATE_CONNECTING = 2,
    EM_GAME_STATE_LOGINING = 3,
    EM_GAME_STATE_GAMING = 4,
}

/// <summary>
/// The network side of the game: the object model with its connection, the login, and the messages of both to the player. There is one
/// instance, created on first use. The latency check is in Game.Ping.cs, messages are in Game.Prompts.cs.
/// </summary>
public sealed partial class Game
{
    private readonly GameCore _gameCore = new();
    private readonly List<IUpdater> _curUpdater = [];
    private readonly List<IUpdater> _removesUpdater = [];
    private readonly Dictionary<EmLogicType, LogicBase> _dictLogics = [];
    private long _nLaststamp = SteadyClock.Milliseconds;

    public Game()
    {
        ReadPingSettings();
        Events<SysEventLog>.AddListener(args => TraceLog((EmLogType)args.LogType, "[OnEventLog] {0}", args.LogString));
        Events<SysEventUnHandleMsg>.AddListener(args =>
            TraceLog(EmLogType.EM_LOG_WARNING, "[OnEventUhandleMsg] Net:{0} MsgId:{1}", args.NetId, args.MsgId));
        Events<SysEventNetErrMessage>.AddListener(args => TraceLog(EmLogType.EM_LOG_DEBUG, "[OnEventNetTip] {0}", args.Msg));
        Events<SysEventServerMsgTracert>.AddListener(OnTraceAnswered);
        Events<SysEventServerEntryScene>.AddListener(_ => EnbalePing(true));
        Events<SysEventServerExitScene>.AddListener(_ => EnbalePing(false));
        Events<GameEventTerminate>.AddListener(OnTerminate);

        var login = new LogicLogin();
        AddLogic(login);
        login.Initilize(this);
        Events<SysEventServerTerinate>.AddListener(_ =>
        {
            if (!FightServer.IsLeaving && !FightServer.GiveUp(login))
                GameEndTip(PropmtTipText.PROPMT_TIP_UI_TITLE, PropmtTipText.PROPMT_TIP_SERVER_TERMINATE, true);
        });
    }

    public EmGameState GameState { get; set; }

    /// <summary>Counters that tick with the game's frames.</summary>
    public TimerCounter PerTimerCounter { get; } = new();

    public IGameCore GetCore() => _gameCore;

    /// <summary>Handles the servers' messages, and runs the updaters and counters. Called on the main thread once per frame.</summary>
    /// <param name="nTick">Milliseconds since the last frame.</param>
    public void Step(int nTick)
    {
        EventAsyncHelper.OnUpdate();
        _gameCore.Update();
        foreach (var updater in _removesUpdater)
            _curUpdater.Remove(updater);
        _removesUpdater.Clear();
        for (int i = 0; i < _curUpdater.Count; i++)
            _curUpdater[i].Update(nTick);
        _nLaststamp = SteadyClock.Milliseconds;
        PerTimerCounter.Tick(nTick);
    }

    public void AddUpdater(IUpdater updater) => _curUpdater.Add(updater);

    /// <summary>Removes it at the next step.</summary>
    public void RemoveUpdater(IUpdater updater) => _removesUpdater.Add(updater);

    /// <summary>False when there is a module of that type already.</summary>
    public bool AddLogic(LogicBase logic) => _dictLogics.TryAdd(logic.GetLogicType(), logic);

    public LogicBase? RemoveLogic(EmLogicType eLogic)
    {
        _dictLogics.Remove(eLogic, out var logic);
        return logic;
    }

    public LogicBase? GetLogic(EmLogicType eLogic) => _dictLogics.GetValueOrDefault(eLogic);

    public T? GetLogic<T>(EmLogicType eLogic) where T : LogicBase => (T?)GetLogic(eLogic);

    public void OnReleaseLogic()
    {
        foreach (var logic in _dictLogics.Values)
            logic.Release();
        _dictLogics.Clear();
    }

    /// <summary>Ends the current game and returns to the login.</summary>
    public void TerminateGame() => LoginEvents.Fire<GameEventTerminate>();

    public string GetDeviceUID() => Config.GetMacAddress();

    public int GetPlatform() => PlatformInfo.GetCurPlatform();

    public int GetLocalNumberVersion() => Config.packageInfo.versionCode;

    private void OnTerminate(GameEventTerminate args)
    {
        GameState = EmGameState.EM_GAME_STATE_NONE;
        _gameCore.ResetGame();
    }
}
