/*
 * Keeps the client's picture of the guild melee up to date from two sources: scene properties give
 * the phase, and custom messages give health, ranks and results. OnEnter registers the message
 * handler. OnReady hooks the clock and, inside the scene, three properties; both ways lead to
 * OnFightStateCallBack, which works out the phase, hands a state with its seconds to SetState and
 * redraws the map marks. OnMsgMeleeCallBack reads a message field by field, stores the values and
 * then tells the listeners, so that windows redraw from stored data.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Quests.Links;
using Orrin.Client.Scene;
using Orrin.Framework.Objects;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// A battle of several guilds for points. First each fights a guard of its own, then they fight each other. Later the weakest guild is
/// eliminated, and a lord appears in the middle. The phase is in the scene's properties.
/// </summary>
public sealed class Melee : BattleFeature
{
    /// <summary>The link in the list of activities.</summary>
    public static readonly LinkTarget Links = new("Activity37", static _ => Send(MeleeBattleClient.CS_GUILD_CF_ENTER));

    /// <summary>The type of its barriers and buildings in the tables.</summary>
    private const int MeleeType = 4;

    /// <summary>
    /// These kinds tell apart rows that share MeleeType: kind 0 holds the lord and the later goal
    /// of walks, kind 2 the guards.
    /// </summary>
    private const int BossBuildingType = 0;
    private const int GuardBuildingType = 2;

    public readonly MeleeRecordData meleeRecordData = new();

    /// <summary>
    /// Null until the first SC_GUILD_CF_SYNC_INFO. OwnRank gives 0 until then.
    /// </summary>
    public MeleeSelfInfo? meleeSelfInfo { get; private set; }

    /// <summary>The guilds by their damage to the lord.</summary>
    public List<BossRankInfo> meleeBossRank { get; private set; } = [];

    /// <summary>
    /// Replaced as a whole with each damage ranking. Check maxHp before dividing by it, because no
    /// health may have arrived yet.
    /// </summary>
    public MeleeBossInfo meleeBossInfo { get; private set; } = new();

    /// <summary>
    /// Replaced as a whole with each guard message. A guard that isn't listed hasn't been reported:
    /// Goals leaves it out, while the panel shows it with full health.
    /// </summary>
    public List<MeleeBossInfo> meleeGuardList { get; private set; } = [];

    /// <summary>
    /// Only OnFightStateCallBack sets it. Goals, SetDoors and the panel compare it with &lt;=
    /// FirstState, so the numeric order of the enum's values matters.
    /// </summary>
    public MeleeFightState CurMeleeFightState { get; private set; }

    /// <summary>Raised when the rank and the points of the player's guild have arrived.</summary>
    public Listeners<Melee> meleeInfoCallBack { get; } = new();
    /// <summary>
    /// Raised after both the lord's health and the guilds' damage have been replaced, so a listener
    /// can read the two together.
    /// </summary>
    public Listeners<Melee> meleeBossRankCallBack { get; } = new();
    public Listeners<Melee> meleeGuardInfoCallBack { get; } = new();

    /// <summary>0 before the lord appears, 1 while the lord is alive, 2 after that.</summary>
    public static int BossState => PropertyOf(ObjPropDefine.PropChaosFightBossState);

    public static IEnumerable<BattleBuilding> Guards => RowsOf(GuardBuildingType);

    /// <summary>
    /// Null if the table isn't loaded or has no such row.
    /// </summary>
    public static BattleBuilding? Lord => RowsOf(BossBuildingType).FirstOrDefault();

    public override Action? RequestRanking => static () => Send(MeleeBattleClient.CS_GUILD_REQUEST_PLAYER_RANK);

    public override Action? RequestGroups => static () => Send(MeleeBattleClient.CS_GUILD_REQUEST_GUILD_RANK);

    public override int OwnRank => meleeSelfInfo?.selfRank ?? 0;

    protected override SceneMode Scene => SceneMode.MeleeBattle;

    protected override ActivityKind Activity => ActivityKind.DAILY_ACTIVITY_TYPE_MELEE;

    protected override bool ComesOnce => true;

    protected override int Doors => MeleeType;

    /// <summary>The guards at first, then the ring in the middle, where the lord appears.</summary>
    protected override IEnumerable<Vector3> Goals =>
        (CurMeleeFightState <= MeleeFightState.FirstState
            ? Guards.Where(row => meleeGuardList.Exists(guard => guard.bossId == row.NpcID && guard.curHp > 0))
            : RowsOf(BossBuildingType)).Select(PositionOf);

    /// <summary>
    /// One row holds the times of day. While it is missing, SecondsUntil gets null and returns 0.
    /// </summary>
    private static MeleeBattleTimeTpl? Times => TemplateManager.GetTemplateData<MeleeBattleTimeData>()?.Find(1);

    public override void OnEnter()
    {
        Mirror(meleeRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD_CHAOS_FIGHT, OnMsgMeleeCallBack);
    }

    public override void OnReady()
    {
        // Added before the check of the scene, because OnTime also has work to do for players who
        // are elsewhere.
        UtilTools.CorrectionTime.Add(this, _ => OnTime());
        if (!IsInside)
            return;
        // Whichever property changes, the phase is worked out from the current values again, so it
        // doesn't matter in which order they arrive.
        foreach (string state in (string[])[ObjPropDefine.PropChaosGuardState, ObjPropDefine.PropChaosFightState,
            ObjPropDefine.PropChaosFightBossState])
            (GameSceneManager.mScene?.GetDataListener() as GameSceneListener)?.RegistPropChange(state, _ => OnFightStateCallBack());
        // The properties may have had their values before the listeners were registered, so they
        // are read once right away.
        OnFightStateCallBack();
    }

    public override void Join() => Send(MeleeBattleClient.CS_GUILD_CF_ENTER);

    public override void Leave() => Send(MeleeBattleClient.CS_GUILD_CF_EXIT);

    /// <summary>The seconds until a time of today, such as "20:30"; 0 after that time.</summary>
    public static int SecondsUntil(string? hour) =>
        hour?.Split(':') is [var hours, var minutes, ..]
            ? Math.Max(0, (UtilTools.IntParse(hours) * 3600) + (UtilTools.IntParse(minutes) * 60) - UtilTools.GetLocalTotleSecond())
            : 0;

    /// <summary>The seconds until the lord appears.</summary>
    public static int SecondsUntilBoss => SecondsUntil(Times?.BossRefreshTime);

    /// <summary>The forts stay closed until the guards are dead, or have left after a while.</summary>
    protected override void SetDoors(BattleState state)
    {
        // Goes by the phase and not by the parameter, because BATTLE_STATE_START covers the fight
        // against the guards as well as the later phases, and the doors differ between them.
        if (CurMeleeFightState <= MeleeFightState.FirstState)
            Role.Get<BattleDoors>().StartDoor(Doors);
        else
            Role.Get<BattleDoors>().OverDoor();
    }

    private static void Send(MeleeBattleClient message) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_CHAOS_FIGHT, message);

    /// <summary>
    /// A missing scene and a missing property both count as 0, which the callers then cast to their
    /// enums.
    /// </summary>
    private static int PropertyOf(string name) =>
        GameSceneManager.mScene is { } scene && scene.QueryPropInt(name, out int value) ? value : 0;

    private static IEnumerable<BattleBuilding> RowsOf(int kind) =>
        TemplateManager.GetTemplateData<BattleBuildingData>()?.GetBuildsByType(MeleeType).Where(row => row.BuildingType == kind) ?? [];

    /// <summary>
    /// Inside the scene the phase and its countdown are worked out again. Elsewhere the clock has
    /// to end the preparation.
    /// </summary>
    private void OnTime()
    {
        if (IsInside)
            OnFightStateCallBack();

        // Players who are elsewhere are only told about the beginning.
        else if (battleState == BattleState.BATTLE_STATE_PREPARE && SecondsUntil(Times?.EndTime) == 0)
            SetState(BattleState.BATTLE_STATE_END, 0);
    }

    internal void OnFightStateCallBack()
    {
        // Without the row of times there is no end to count down to, so phase and state stay as
        // they were.
        if (Times is not { } times)
            return;
        var (guards, fight) = ((MeleeGuardState)PropertyOf(ObjPropDefine.PropChaosGuardState),
            (GuildChaosFightState)PropertyOf(ObjPropDefine.PropChaosFightState));
        // The guards decide first. While they live, the phase is FirstState whatever the fight's
        // state; once they are dead, the fight's state picks the phase, and a value not named here
        // means the end. The arms with a named state must therefore stay above the general one for
        // DEAD_STATE. A pair that fits nowhere, such as NONE_STATE without
        // GUILD_CHAOS_FIGHT_READY, keeps the last phase.
        CurMeleeFightState = (guards, fight) switch
        {
            (MeleeGuardState.DEAD_STATE, GuildChaosFightState.GUILD_CHAOS_FIGHT_START or GuildChaosFightState.GUILD_CHAOS_FIGHT_FINAL) =>
                MeleeFightState.SndState,
            (MeleeGuardState.DEAD_STATE, GuildChaosFightState.GUILD_CHAOS_FIGHT_BOSS_BORN) => MeleeFightState.ThirdState,
            (MeleeGuardState.DEAD_STATE, _) => MeleeFightState.EndState,
            (MeleeGuardState.BORN_STATE, _) => MeleeFightState.FirstState,
            (MeleeGuardState.NONE_STATE, GuildChaosFightState.GUILD_CHAOS_FIGHT_READY) => MeleeFightState.Prepare,
            _ => CurMeleeFightState,
        };
        // FirstState, SndState and ThirdState all become BATTLE_STATE_START and run until EndTime.
        // At 20:10 with an EndTime of "20:30", SetState gets 73,800 - 72,600 = 1,200 seconds.
        var (state, end) = CurMeleeFightState switch
        {
            MeleeFightState.Prepare => (BattleState.BATTLE_STATE_PREPARE, times.PrepareEndTime),
            MeleeFightState.EndState => (BattleState.BATTLE_STATE_END, ""),
            _ => (BattleState.BATTLE_STATE_START, times.EndTime),
        };
        // CurMeleeFightState must be set by now: SetDoors reads it, and so does the panel when
        // StateChanged reaches it.
        SetState(state, SecondsUntil(end));
        ShowOnMaps();
    }

    /// <summary>
    /// The initializers run in the order in which they are written, so the current health is read
    /// before the maximum. The id comes from the caller because only the guards' message has one.
    /// </summary>
    private static MeleeBossInfo ReadHealth(MessageValues message, string id) =>
        new() { bossId = id, curHp = message.Long(), maxHp = message.Long() };

    /// <summary>
    /// The order of the initializers is the order of the fields in the message. Sorting them
    /// differently would put values into the wrong members.
    /// </summary>
    private static CampBattleRank ReadGuild(MessageValues message) =>
        new() { rank = message.Int(), name = message.WideText(), nation = message.Int(), point = message.Int() };

    private static CampBattleRank ReadFighter(MessageValues message) => new()
    {
        rank = message.Int(), name = message.WideText(), orgName = message.WideText(), nation = message.Int(), point = message.Int(),
        killNum = message.Int(),
        dieNum = message.Int(), helpNum = message.Int(),
    };

    /// <summary>
    /// Handles the server's messages about the melee.
    /// </summary>
    private void OnMsgMeleeCallBack(MessageValues message)
    {
        // The first number selects the kind, and each case reads the rest itself. A kind without a
        // case, or one whose condition fails, is dropped. The condition of
        // SC_GUILD_CF_CHANGE_STATE reads the new state only if the player is outside, since inside
        // the properties tell the phase.
        switch ((MeleeBattleServer)message.Int())
        {
            case MeleeBattleServer.SC_GUILD_CF_SYNC_INFO:
                meleeSelfInfo = new() { guildRank = message.Int(), guildPoint = message.Int(), selfRank = message.Int() };
                meleeInfoCallBack.Raise(this);
                break;
            case MeleeBattleServer.SC_GUILD_CF_GUILD_RANK_INFO:
                // Here a state follows the fields of each guild. The final result has no such
                // field, so ReadGuild leaves it to this case.
                SetGuilds(message.List(() =>
                {
                    var guild = ReadGuild(message);
                    guild.state = message.Int();
                    return guild;
                }));
                // The message has no text for orgName, so it is put together from the nation and
                // the state; state 2 uses the key MeleeBattle_OrgState2. This has to happen before
                // Ranked is raised.
                foreach (var guild in Groups)
                    guild.orgName = UtilTools.FormatWith("{0}, {1}",
                        Camps.GetNationNameByIndex(guild.nation), TextManager.GetUIString($"MeleeBattle_OrgState{guild.state}"));
                Ranked.Raise(this);
                break;
            case MeleeBattleServer.SC_GUILD_CF_PLAYER_RANK_INFO:
                SetFighters(message.List(() => ReadFighter(message)));
                break;
            case MeleeBattleServer.SC_GUILD_CF_BOSS_DAMAGE_RANK_INFO:
                // The lord's health stands before the list of guilds and has no id.
                meleeBossInfo = ReadHealth(message, "");
                meleeBossRank = message.List(
                    () => new BossRankInfo { rank = message.Int(), name = message.WideText(), nation = message.Int(),
                        hitNum = message.Int() });
                meleeBossRankCallBack.Raise(this);
                break;
            case MeleeBattleServer.SC_GUILD_CF_ELIMINATE_SETTLE:
                // The tuple is evaluated from left to right, which matches the order of the
                // fields. The time comes in milliseconds, and the division cuts it to whole
                // seconds: 20,000 gives 20.
                var (rank, awards, milliseconds) = (message.Int(), AwardManager.ConvertToList(message.Text()), message.Int());
                UIManager.CreatePanel<MeleeOverPanel>(window => window.Show(rank, awards, milliseconds / 1000));
                break;
            // The final result opens its window only for players who are in the scene.
            case MeleeBattleServer.SC_GUILD_CF_FINAL_SETTLE when IsInside:
                OnMsgMeleeWinResult(message);
                break;
            case MeleeBattleServer.SC_GUILD_CF_CHANGE_STATE when !IsInside
                && (GuildChaosFightState)message.Int() == GuildChaosFightState.GUILD_CHAOS_FIGHT_READY:
                SetState(BattleState.BATTLE_STATE_PREPARE, SecondsUntil(Times?.EndTime), "MeleeBattle_CampStartTip");
                break;
            case MeleeBattleServer.SC_GUILD_CF_GUARD_NPC_INFO:
                // The argument is evaluated before ReadHealth runs, so each entry is read as id,
                // current health, maximum health.
                meleeGuardList = message.List(() => ReadHealth(message, message.Text()));
                meleeGuardInfoCallBack.Raise(this);
                break;
        }
    }

    private void SetGuilds(List<CampBattleRank> guilds)
    {
        // Refills the list instead of replacing it, so holders of Groups see the new guilds. It
        // raises nothing; that is left to the caller.
        Groups.Clear();
        Groups.AddRange(guilds);
    }

    private void OnMsgMeleeWinResult(MessageValues message)
    {
        int rank = message.Int();
        // The message has the result's awards before those for the score, while the window below
        // takes the score first.
        var (result, score) = (AwardManager.ConvertToList(message.Text()), AwardManager.ConvertToList(message.Text()));
        // These guilds have no state, so no orgName is put together for them.
        SetGuilds(message.List(() => ReadGuild(message)));
        SetRanks(message.List(() => ReadFighter(message)));
        string text = UtilTools.FormatWith(TextManager.GetUIString("MeleeBattle_OverStr"), rank);
        UIManager.CreatePanel<CampBattleOverPanel>(
            window => window.Show(this, new(CampBattleResult.BATTLE_RESULT_NONE, score, result, text)));
    }

    /// <summary>
    /// Marks the buildings of kinds 0 and 1 and leaves out the guards. An unloaded table gives no
    /// marks.
    /// </summary>
    private void ShowOnMaps() =>
        Role.Get<MapMarks>().Show("melee", (TemplateManager.GetTemplateData<BattleBuildingData>()?.GetBuildsByType(MeleeType) ?? [])
            .Where(static row => row.BuildingType is BossBuildingType or 1)
            .Select(static row => new MapMark(PositionOf(row), row.SpriteName, TextManager.GetNameString(row.Name) ?? "")));
}
