using System.Numerics;
using Orrin.Client.Features.Activities;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Quests.Links;
using Orrin.Client.Scene;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.SC_GUILD_DINE;

namespace Orrin.Client.Features.Guild;

// The guild's activities: their timetable, their state, and the ways to them.
public sealed partial class GuildLife
{
    private const int SecondsPerDay = 24 * 60 * 60;
    private const int DaysPerWeek = 7;
    private const float ArrivalDistance = 2;
    private const float SpotRadius = 2;
    private const float TransferSeconds = 2;
    private const string FeastQuestion = "guild feast";

    /// <summary>Runs as soon as the player is in the hall. Static, since entering a scene creates a new role.</summary>
    private static Action<GuildLife>? s_hallAction;

    // The feast: the id of its host, how many guests its current or next level needs, and how many have drunk.
    public string curDrinkNpcUid = "";
    public int curDrinkLevel;
    public int curDrinkPlayerCount;

    /// <summary>The state of the evening's activities.</summary>
    public Dictionary<GuildActivityMode, GuildActivitysState> dicGuildActivityState { get; } = new()
    {
        [GuildActivityMode.Boss] = GuildActivitysState.NonOpen,
        [GuildActivityMode.Dinner] = GuildActivitysState.DancesNoOpen,
        [GuildActivityMode.Break] = GuildActivitysState.End,
    };

    /// <summary>Raised for each state of an activity that the server sends.</summary>
    public readonly Listeners<(GuildActivityMode Mode, bool IsOpen)> guildActivityStateCallBack = new();

    /// <summary>The id of the player's reward for the dancers, 0 for none yet, or −1 when the feast is over.</summary>
    public readonly Listeners<int> DancersRewarded = new();

    /// <summary>The remaining health of the beast in the hall, in percent.</summary>
    public readonly Listeners<int> BeastHealthChanged = new();

    /// <summary>The boss's current step, the progress in it in percent, and the next step.</summary>
    public readonly Listeners<(int Step, int Percent, int Next)> BossProgressChanged = new();

    /// <summary>The player's damage to the boss, and the remaining seconds of the fight.</summary>
    public readonly Listeners<(long Damage, int Seconds)> BossDamageChanged = new();

    public readonly Listeners<(long Damage, int Grade, string Awards)> BossFightOver = new();

    // No window uses these. The lists carry all values of the message, of which the first is its type.
    public readonly Listeners<int> guildDestineCallBack = new();
    public readonly Listeners<bool> GuildActivityOpenPromptCallBack = new();
    public readonly Listeners<ValueList> towerPanelDataCallBack = new();
    public readonly Listeners<ValueList> towerDefenseFinishCallBack = new();
    public readonly Listeners<ValueList> towerPlayerGoldCallBack = new();
    public readonly Listeners<ValueList> GuildActivityDiffCallBack = new();
    public readonly Listeners<ValueList> TrapCoolTimeCallBack = new();
    public readonly Listeners<ValueList> towerPromptCallBack = new();

    /// <summary>The calendar's links to the guild's evening open the page about activities.</summary>
    public static readonly LinkTarget Feast = new("Activity8", static _ => GuildPanel.Show(GuildPanel.SubUIType.ActivityAndWelfare));
    public static readonly LinkTarget Thieves = new("Activity27", static _ => GuildPanel.Show(GuildPanel.SubUIType.ActivityAndWelfare));

    private static GuildLocalActivityData? Timetable => TemplateManager.GetTemplateData<GuildLocalActivityData>();

    public int GetSurplusDrinkTimes() => GameConfigManager.GetIntVal("GuildDineMaxStep") - Role.IntOf(ObjPropDefine.DailyDrinkTimes, 0);

    /// <summary>The state of an activity by the timetable.</summary>
    /// <param name="unLockLv">The guild level that the activity needs.</param>
    public GuildActivityState GetActivityState(GuildActivityMode mode, int unLockLv)
    {
        DateTime now = UtilTools.GetLocalDataTime();
        int second = (int)now.TimeOfDay.TotalSeconds;
        return guildInfo.level < unLockLv ? GuildActivityState.NonMeet
            : GetActivityUnit(mode, (int)now.DayOfWeek) is not { } day || second < day.start ? GuildActivityState.NonOpen
            : second >= day.end ? GuildActivityState.End
            : GuildActivityState.Open;
    }

    /// <summary>The state that the server has sent. Wars for cities follow the timetable.</summary>
    public GuildActivitysState GetGuildActivityState(GuildActivityMode mode) =>
        dicGuildActivityState.TryGetValue(mode, out var state) ? state
            : mode is GuildActivityMode.Occupy or GuildActivityMode.Plunder ? GetGuildSpecialActivityState(mode)
            : GuildActivitysState.UnKnow;

    public static WeekDayUnit? GetActivityUnit(GuildActivityMode mode, int week) =>
        Timetable?.Find((int)mode)?.Units.Find(day => day.Week == week);

    /// <summary>Whether members of this position may take part.</summary>
    public static bool EnterActivity(int position, GuildActivityMode mode) => Timetable?.Find((int)mode)?.EnterPosition >= position;

    public static bool AllDay(WeekDayUnit data) => data.end - data.start >= SecondsPerDay - 1;

    /// <summary>The hours of an activity today, or those of its next day with the name of that day.</summary>
    public static string GetActivityList(GuildActivityMode mode)
    {
        if (Timetable?.GetActivitys((int)mode) is not { Count: > 0 } days)
            return "";
        int today = (int)UtilTools.GetLocalDataTime().DayOfWeek;
        int next = Enumerable.Range(today, DaysPerWeek).Select(static day => day % DaysPerWeek).First(days.ContainsKey);
        string hours = UtilTools.FormatWith(TextManager.GetUIString("GuildActivity_Tips3"), GetActivityDetailTime(mode, next));
        return (next == today ? hours
            : UtilTools.FormatWith(TextManager.GetUIString("GuildActivity_Tips1"), NameOfDay(next)) + hours).TrimEnd('\n');
    }

    public static string GetActivityDetailTime(GuildActivityMode mode, int day) => GetActivityUnit(mode, day) is not { } hours ? ""
        : AllDay(hours) ? TextManager.GetUIString("GuildActivity_Tips4")
        : $"({UtilTools.ConvertSecsToMinute((long)hours.start)}-{UtilTools.ConvertSecsToMinute((long)hours.end)})";

    public void GoToTask() => GoToHall(static life => life.FindRoadGuildTask());

    public void GoToKidnapper() => GoToHall(static life => life.FindRoadGuildKidnapper());

    public void FindRoadGuildTask() => WalkTo("GuildTaskPosition");

    /// <summary>Walks to the NPC who gives the kidnapping quests.</summary>
    public void FindRoadGuildKidnapper() => WalkTo("GuildKidnapperPosition");

    public void FindRoadWine() => WalkTo("GuildWinePosition");

    /// <summary>Starts the transfer to the hall. If the role is already there, a notice says so and the result is false.</summary>
    public bool OnClickEnterStationBtn() => EnterHall(null);

    /// <param name="action">Runs when the role arrives in the hall. Ignored if it is already there.</param>
    private static bool EnterHall(Action<GuildLife>? action)
    {
        if (GameSceneManager.bStationScene)
        {
            ShowNotice("GuildInfoPanel_HasInStation");
            return false;
        }
        if (PlayerMainPanel.Get<TransferBar>() is { } bar)
            bar.ShowTransferSlider(Enter, PlayerMainPanel.TransformIconType.TRANSFORM, TransferSeconds);
        else
            Enter();
        return true;

        void Enter()
        {
            OnLogicEnterGuildStation();
            s_hallAction = action;
        }
    }

    /// <summary>Runs the action for which the role has entered the hall.</summary>
    internal void RunHallAction()
    {
        (var action, s_hallAction) = (s_hallAction, null);
        action?.Invoke(this);
    }

    private static string NameOfDay(int day) => TextManager.GetString($"Day{day}") ?? "";

    /// <summary>Walks to a random spot around a position, so that the members don't all stand on the same one.</summary>
    /// <param name="positionKey">The configuration key of the position.</param>
    internal static void WalkTo(string positionKey, Action? onArrival = null)
    {
        if (GameConfigManager.GetStrVal(positionKey) is not { Length: > 0 } point)
            return;
        (float x, float z) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
        FindRoadTool.FindPath($"{GameSceneManager.sceneID}", UtilTools.ParseVector3(point) + new Vector3(x, 0, z) * SpotRadius,
            ArrivalDistance, onArrival, null, 0, bTransfer: true);
    }

    /// <summary>Walks to the beast's place. If the beast is there already, the role fights it automatically until it is gone.</summary>
    internal void WalkToBeast()
    {
        WalkTo("GuildBossPosition", IsBeastThere() ? () => HangUpManager.SetHangUp(() => !IsBeastThere()) : null);

        bool IsBeastThere() => GetGuildActivityState(GuildActivityMode.Boss) == GuildActivitysState.Open;
    }

    private static GuildActivitysState GetGuildSpecialActivityState(GuildActivityMode mode)
    {
        int second = UtilTools.GetLocalTotleSecond();
        return GetActivityUnit(mode, (int)UtilTools.GetLocalDataTime().DayOfWeek) is not { } day ? GuildActivitysState.UnKnow
            : second < day.start ? GuildActivitysState.NonOpen
            : second > day.end ? GuildActivitysState.End
            : GuildActivitysState.Open;
    }

    /// <param name="action">Runs as soon as the role is in the hall.</param>
    internal void GoToHall(Action<GuildLife> action)
    {
        if (GameSceneManager.bStationScene)
            action(this);
        else
            EnterHall(action);
    }

    private void HandleActivityMessages()
    {
        HandleEveningMessages();
        HandleBossMessages();
        HandleDefenceMessages();
    }

    private void HandleEveningMessages()
    {
        void On(SC_GUILD_DINE message, Action<MessageValues> read) => Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD_DINE, message, read);
        void OnState(SC_GUILD_DINE message, GuildActivityMode mode, GuildActivitysState state) =>
            On(message, _ => SetGuildActivityState(mode, state));

        OnState(SC_GUILD_BOSS_NO_START, GuildActivityMode.Boss, GuildActivitysState.NonOpen);
        OnState(SC_GUILD_BOSS_OPENING, GuildActivityMode.Boss, GuildActivitysState.Open);
        OnState(SC_GUILD_DANCING_GIRL_NO_START, GuildActivityMode.Dinner, GuildActivitysState.DancesNoOpen);
        OnState(SC_GUILD_DANCING_GIRL_OPENING, GuildActivityMode.Dinner, GuildActivitysState.DancesOpen);
        OnState(SC_GUILD_DANCING_GIRL_END, GuildActivityMode.Dinner, GuildActivitysState.DancesEnd);
        OnState(SC_GUILD_DANCING_GIRL_WILL, GuildActivityMode.Dinner, GuildActivitysState.DancesWillOpen);
        OnState(SC_GUILD_DANCING_GIRL_WILL_BEING, GuildActivityMode.Dinner, GuildActivitysState.DancesWillBegin);
        On(SC_GUILD_DANCING_GIRL_END_TIME, message => BeginFeast(message.Long()));
        On(SC_GUILD_DANCING_GIRL_ACTIVITY_END, _ => EndFeast());
        On(SC_GUILD_DINE_MAX_NUM, message => SetCurDrinkPlayerCount(message.Int(), $"{message.Identity()}"));
        On(SC_GUILD_AWARD_DANCING_GIRL, message => DancersRewarded.Raise(message.Int()));
        On(SC_GUILD_DANCING_INBREAK_BEGIN, _ => SetBreakInState(GuildActivitysState.Open, TAState.Open));
        On(SC_GUILD_DANCING_INBREAK_END, _ => SetBreakInState(GuildActivitysState.End, TAState.Close));
        On(SC_GUILD_DANCING_INBREAK_AWARD, static message => ShowAward($"{message.Text()},{message.Text()}"));
        On(SC_GUILD_BOSS_HP_PERCENT, message => BeastHealthChanged.Raise(message.Int()));
        On(SC_GUILD_AUTO_BEGIN_DANCING, message => guildDestineCallBack.Raise(message.Int()));
    }

    private void HandleBossMessages()
    {
        void On(SC_GUILD_BOSS message, Action<MessageValues> read) => Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BOSS, message, read);

        On(SC_GUILD_BOSS.SC_GUILD_BOSS_STATE, message => BossProgressChanged.Raise((message.Int(), message.Int(), message.Int())));
        On(SC_GUILD_BOSS.SC_GUILD_BOSS_BATTLE_DAMAGE, message => BossDamageChanged.Raise((message.Long(), message.Int())));
        On(SC_GUILD_BOSS.SC_GUILD_BOSS_BATTLE_RESULT, message => BossFightOver.Raise((message.Long(), message.Int(), message.Text())));
    }

    private void HandleDefenceMessages()
    {
        void On(SC_GUILD_DEFEND message, Listeners<ValueList> listeners) =>
            Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD_ACTIVITY, message, message => listeners.Raise(message.All));

        On(SC_GUILD_DEFEND.SC_GUILD_DEFEND_PLANE_DATA, towerPanelDataCallBack);
        On(SC_GUILD_DEFEND.SC_GUILD_DEFEND_PLANE_DATA_END, towerDefenseFinishCallBack);
        On(SC_GUILD_DEFEND.SC_GUILD_DEFEND_PLAYER_GOLD, towerPlayerGoldCallBack);
        On(SC_GUILD_DEFEND.SC_GUILD_DEFEND_DIFFICULT, GuildActivityDiffCallBack);
        On(SC_GUILD_DEFEND.SC_GUILD_DEFEND_TRAP_CD, TrapCoolTimeCallBack);
        On(SC_GUILD_DEFEND.SC_GUILD_DEFEND_WARNING, towerPromptCallBack);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_GUILD_ACTIVITY, SC_GUILD_DEFEND.SC_GUILD_DEFEND_RUNNING,
            message => GuildActivityOpenPromptCallBack.Raise(message.Int() == 1));
    }

    private void SetGuildActivityState(GuildActivityMode mode, GuildActivitysState state)
    {
        dicGuildActivityState[mode] = state;
        guildActivityStateCallBack.Raise((mode, state is GuildActivitysState.Open or GuildActivitysState.DancesOpen));
    }

    private void BeginFeast(long seconds)
    {
        SetGuildActivityState(GuildActivityMode.Dinner, GuildActivitysState.DancesOpen);
        ShowInCalendar(ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_DRINK, TAState.Open, seconds);
        if (GameSceneManager.bStationScene)
            SystemPrompt.Withdraw(FeastQuestion);
        else
            SystemPrompt.ShowPlayerQuestion(FeastQuestion, TextManager.GetUIString("Guild9_1"), () => OnClickEnterStationBtn(),
                title: "GuildInfoPanel_OpenDancerTip", answerSeconds: seconds, isNeeded: static () => !GameSceneManager.bStationScene);
    }

    private void EndFeast()
    {
        SystemPrompt.Withdraw(FeastQuestion);
        (curDrinkPlayerCount, curDrinkLevel) = (0, 0);
        Role.mPlayerHeadPanel?.SetGuildDrinkBuff(Role.mstrIdent, -1, 0);
        SetGuildActivityState(GuildActivityMode.Dinner, GuildActivitysState.DancesEnd);
        ShowInCalendar(ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_DRINK, TAState.Close);
        DancersRewarded.Raise(-1);
    }

    private void SetBreakInState(GuildActivitysState state, TAState shown)
    {
        SetGuildActivityState(GuildActivityMode.Break, state);
        ShowInCalendar(ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_BREAK, shown);
    }

    private void ShowInCalendar(ActivityKind kind, TAState state, long seconds = 0) =>
        Role.Get<TimedActivities>().ForceUpdateTimedActivity(kind, seconds, state,
            onClick: state == TAState.Open ? () => OnClickEnterStationBtn() : null);

    /// <summary>The feast's level grows with the number of guests who have drunk. A lower number is ignored.</summary>
    private void SetCurDrinkPlayerCount(int count, string uid)
    {
        if (count <= curDrinkPlayerCount || TemplateManager.GetTemplateData<GuildDineLevelData>()?.GetAll() is not { Length: > 0 } levels)
            return;
        (curDrinkNpcUid, curDrinkPlayerCount) = (uid, count);
        curDrinkLevel = (levels.FirstOrDefault(level => level.NeedNumber >= count) ?? levels[^1]).NeedNumber;
        (ObjectManager.FindObject(uid) as CNpcObject)?.SetDrinkNpcState(uid, curDrinkLevel);
    }
}
