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

// What the guild does together: when, and how it goes.
public sealed partial class GuildLife
{
    private const int SecondsOfDay = 24 * 60 * 60;
    private const int DaysOfWeek = 7;
    private const float NearEnough = 2;
    private const float Beside = 2;
    private const float TransferSeconds = 2;
    private const string FeastQuestion = "guild feast";

    /// <summary>Where the player wants to go as soon as he is in the hall. It outlasts the role of the scene before.</summary>
    private static Action<GuildLife>? s_errand;

    // The feast: the identity of the one who pours, how merry it is, and how many drink.
    public string curDrinkNpcUid = "";
    public int curDrinkLevel;
    public int curDrinkPlayerCount;

    /// <summary>How the evening's activities stand.</summary>
    public Dictionary<GuildActivityMode, GuildActivitysState> dicGuildActivityState { get; } = new()
    {
        [GuildActivityMode.Boss] = GuildActivitysState.NonOpen,
        [GuildActivityMode.Dinner] = GuildActivitysState.DancesNoOpen,
        [GuildActivityMode.Break] = GuildActivitysState.End,
    };

    /// <summary>An activity has begun or ended.</summary>
    public readonly Listeners<(GuildActivityMode Mode, bool IsOpen)> guildActivityStateCallBack = new();

    /// <summary>The dancers have been rewarded in this way; −1 when nobody can reward them any more.</summary>
    public readonly Listeners<int> DancersRewarded = new();

    /// <summary>How much health the beast in the hall has left, in percent.</summary>
    public readonly Listeners<int> BeastStruck = new();

    /// <summary>To which step the guild has worn its boss down, how far it is in it in percent, and the next step.</summary>
    public readonly Listeners<(int Step, int Percent, int Next)> BossWorn = new();

    /// <summary>What the player has done to the boss, and how many seconds are left.</summary>
    public readonly Listeners<(long Damage, int Seconds)> BossStruck = new();

    public readonly Listeners<(long Damage, int Grade, string Awards)> BossFightOver = new();

    // No window shows these. They come as they were sent, from the second value on.
    public readonly Listeners<int> guildDestineCallBack = new();
    public readonly Listeners<bool> GuildActivityOpenPromptCallBack = new();
    public readonly Listeners<ValueList> towerPanelDataCallBack = new();
    public readonly Listeners<ValueList> towerDefenseFinishCallBack = new();
    public readonly Listeners<ValueList> towerPlayerGoldCallBack = new();
    public readonly Listeners<ValueList> GuildActivityDiffCallBack = new();
    public readonly Listeners<ValueList> TrapCoolTimeCallBack = new();
    public readonly Listeners<ValueList> towerPromptCallBack = new();

    /// <summary>From the calendar, the evening leads to the page about it.</summary>
    public static readonly LinkTarget Feast = new("Activity8", static _ => GuildPanel.Show(GuildPanel.SubUIType.ActivityAndWelfare));
    public static readonly LinkTarget Thieves = new("Activity27", static _ => GuildPanel.Show(GuildPanel.SubUIType.ActivityAndWelfare));

    private static GuildLocalActivityData? Timetable => TemplateManager.GetTemplateData<GuildLocalActivityData>();

    public int GetSurplusDrinkTimes() => GameConfigManager.GetIntVal("GuildDineMaxStep") - Role.IntOf(ObjPropDefine.DailyDrinkTimes, 0);

    /// <summary>Whether an activity goes on now, by the timetable.</summary>
    /// <param name="unLockLv">Smaller guilds don't have it yet.</param>
    public GuildActivityState GetActivityState(GuildActivityMode mode, int unLockLv)
    {
        DateTime now = UtilTools.GetLocalDataTime();
        int second = (int)now.TimeOfDay.TotalSeconds;
        return guildInfo.level < unLockLv ? GuildActivityState.NonMeet
            : GetActivityUnit(mode, (int)now.DayOfWeek) is not { } day || second < day.start ? GuildActivityState.NonOpen
            : second >= day.end ? GuildActivityState.End
            : GuildActivityState.Open;
    }

    /// <summary>As the server has told, or for wars by the timetable.</summary>
    public GuildActivitysState GetGuildActivityState(GuildActivityMode mode) =>
        dicGuildActivityState.TryGetValue(mode, out var state) ? state
            : mode is GuildActivityMode.Occupy or GuildActivityMode.Plunder ? GetGuildSpecialActivityState(mode)
            : GuildActivitysState.UnKnow;

    public static WeekDayUnit? GetActivityUnit(GuildActivityMode mode, int week) =>
        Timetable?.Find((int)mode)?.Units.Find(day => day.Week == week);

    /// <summary>Whether somebody with that post may take part.</summary>
    public static bool EnterActivity(int position, GuildActivityMode mode) => Timetable?.Find((int)mode)?.EnterPosition >= position;

    public static bool AllDay(WeekDayUnit data) => data.end - data.start >= SecondsOfDay - 1;

    /// <summary>When an activity goes on next: its hours, and before them the day if that isn't today.</summary>
    public static string GetActivityList(GuildActivityMode mode)
    {
        if (Timetable?.GetActivitys((int)mode) is not { Count: > 0 } days)
            return "";
        int today = (int)UtilTools.GetLocalDataTime().DayOfWeek;
        int next = Enumerable.Range(today, DaysOfWeek).Select(static day => day % DaysOfWeek).First(days.ContainsKey);
        string hours = UtilTools.FormatWith(TextManager.GetUIString("GuildActivity_Tips3"), GetActivityDetailTime(mode, next));
        return (next == today ? hours
            : UtilTools.FormatWith(TextManager.GetUIString("GuildActivity_Tips1"), NameOfDay(next)) + hours).TrimEnd('\n');
    }

    public static string GetActivityDetailTime(GuildActivityMode mode, int day) => GetActivityUnit(mode, day) is not { } hours ? ""
        : AllDay(hours) ? TextManager.GetUIString("GuildActivity_Tips4")
        : $"({UtilTools.ConvertSecsToMinute((long)hours.start)}-{UtilTools.ConvertSecsToMinute((long)hours.end)})";

    /// <summary>Goes to the hall, and there to the guild's work.</summary>
    public void GoToTask() => GoToHall(static life => life.FindRoadGuildTask());

    /// <summary>Goes to the hall, and there to the one who wants somebody caught.</summary>
    public void GoToKidnapper() => GoToHall(static life => life.FindRoadGuildKidnapper());

    public void FindRoadGuildTask() => WalkTo("GuildTaskPosition");

    /// <summary>Walks to the one who wants somebody caught.</summary>
    public void FindRoadGuildKidnapper() => WalkTo("GuildKidnapperPosition");

    /// <summary>Walks to the table where the wine stands.</summary>
    public void FindRoadWine() => WalkTo("GuildWinePosition");

    /// <summary>Lets the role be carried to the hall; false when it is there already, which the player is told.</summary>
    public bool OnClickEnterStationBtn()
    {
        if (GameSceneManager.bStationScene)
        {
            Tell("GuildInfoPanel_HasInStation");
            return false;
        }
        s_errand = null;
        if (PlayerMainPanel.Get<TransferBar>() is { } bar)
            bar.ShowTransferSlider(OnLogicEnterGuildStation, PlayerMainPanel.TransformIconType.TRANSFORM,
                TransferSeconds, static () => s_errand = null);
        else
            OnLogicEnterGuildStation();
        return true;
    }

    /// <summary>The role is in the hall, and does there what it has come for.</summary>
    internal void DoErrand()
    {
        (var errand, s_errand) = (s_errand, null);
        errand?.Invoke(this);
    }

    private static string NameOfDay(int day) => TextManager.GetString($"Day{day}") ?? "";

    /// <summary>Members meet there, so each walks to a spot of his own beside it.</summary>
    /// <param name="place">The constant that names it.</param>
    internal static void WalkTo(string place, Action? whenThere = null)
    {
        if (GameConfigManager.GetStrVal(place) is not { Length: > 0 } point)
            return;
        (float x, float z) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
        FindRoadTool.FindPath($"{GameSceneManager.sceneID}", UtilTools.ParseVector3(point) + new Vector3(x, 0, z) * Beside,
            NearEnough, whenThere, null, 0, bTransfer: true);
    }

    /// <summary>Walks to where the beast is let loose, and fights it while it is there: it doesn't last long.</summary>
    internal void WalkToBeast()
    {
        WalkTo("GuildBossPosition", IsLoose() ? () => HangUpManager.SetHangUp(() => !IsLoose()) : null);

        bool IsLoose() => GetGuildActivityState(GuildActivityMode.Boss) == GuildActivitysState.Open;
    }

    private static GuildActivitysState GetGuildSpecialActivityState(GuildActivityMode mode)
    {
        int second = UtilTools.GetLocalTotleSecond();
        return GetActivityUnit(mode, (int)UtilTools.GetLocalDataTime().DayOfWeek) is not { } day ? GuildActivitysState.UnKnow
            : second < day.start ? GuildActivitysState.NonOpen
            : second > day.end ? GuildActivitysState.End
            : GuildActivitysState.Open;
    }

    /// <param name="errand">What the role does there.</param>
    internal void GoToHall(Action<GuildLife> errand)
    {
        if (GameSceneManager.bStationScene)
            errand(this);
        else if (OnClickEnterStationBtn())
            s_errand = errand;
    }

    private void HearActivities()
    {
        HearEvening();
        HearBoss();
        HearDefence();
    }

    private void HearEvening()
    {
        void On(SC_GUILD_DINE about, Action<MessageValues> read) => Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_DINE, about, read);
        void OnState(SC_GUILD_DINE about, GuildActivityMode mode, GuildActivitysState state) =>
            On(about, _ => SetGuildActivityState(mode, state));

        OnState(SC_GUILD_BOSS_NO_START, GuildActivityMode.Boss, GuildActivitysState.NonOpen);
        OnState(SC_GUILD_BOSS_OPENING, GuildActivityMode.Boss, GuildActivitysState.Open);
        OnState(SC_GUILD_DANCING_GIRL_NO_START, GuildActivityMode.Dinner, GuildActivitysState.DancesNoOpen);
        OnState(SC_GUILD_DANCING_GIRL_OPENING, GuildActivityMode.Dinner, GuildActivitysState.DancesOpen);
        OnState(SC_GUILD_DANCING_GIRL_END, GuildActivityMode.Dinner, GuildActivitysState.DancesEnd);
        OnState(SC_GUILD_DANCING_GIRL_WILL, GuildActivityMode.Dinner, GuildActivitysState.DancesWillOpen);
        OnState(SC_GUILD_DANCING_GIRL_WILL_BEING, GuildActivityMode.Dinner, GuildActivitysState.DancesWillBegin);
        On(SC_GUILD_DANCING_GIRL_END_TIME, read => BeginFeast(read.Long()));
        On(SC_GUILD_DANCING_GIRL_ACTIVITY_END, _ => EndFeast());
        On(SC_GUILD_DINE_MAX_NUM, read => SetCurDrinkPlayerCount(read.Int(), $"{read.Identity()}"));
        On(SC_GUILD_AWARD_DANCING_GIRL, read => DancersRewarded.Raise(read.Int()));
        On(SC_GUILD_DANCING_INBREAK_BEGIN, _ => SetBreakIn(GuildActivitysState.Open, TAState.Open));
        On(SC_GUILD_DANCING_INBREAK_END, _ => SetBreakIn(GuildActivitysState.End, TAState.Close));
        On(SC_GUILD_DANCING_INBREAK_AWARD, static read => ShowAward($"{read.Text()},{read.Text()}"));
        On(SC_GUILD_BOSS_HP_PERCENT, read => BeastStruck.Raise(read.Int()));
        On(SC_GUILD_AUTO_BEGIN_DANCING, read => guildDestineCallBack.Raise(read.Int()));
    }

    private void HearBoss()
    {
        void On(SC_GUILD_BOSS about, Action<MessageValues> read) => Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BOSS, about, read);

        On(SC_GUILD_BOSS.SC_GUILD_BOSS_STATE, read => BossWorn.Raise((read.Int(), read.Int(), read.Int())));
        On(SC_GUILD_BOSS.SC_GUILD_BOSS_BATTLE_DAMAGE, read => BossStruck.Raise((read.Long(), read.Int())));
        On(SC_GUILD_BOSS.SC_GUILD_BOSS_BATTLE_RESULT, read => BossFightOver.Raise((read.Long(), read.Int(), read.Text())));
    }

    private void HearDefence()
    {
        void On(SC_GUILD_DEFEND about, Listeners<ValueList> listeners) =>
            Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_ACTIVITY, about, read => listeners.Raise(read.All));

        On(SC_GUILD_DEFEND.SC_GUILD_DEFEND_PLANE_DATA, towerPanelDataCallBack);
        On(SC_GUILD_DEFEND.SC_GUILD_DEFEND_PLANE_DATA_END, towerDefenseFinishCallBack);
        On(SC_GUILD_DEFEND.SC_GUILD_DEFEND_PLAYER_GOLD, towerPlayerGoldCallBack);
        On(SC_GUILD_DEFEND.SC_GUILD_DEFEND_DIFFICULT, GuildActivityDiffCallBack);
        On(SC_GUILD_DEFEND.SC_GUILD_DEFEND_TRAP_CD, TrapCoolTimeCallBack);
        On(SC_GUILD_DEFEND.SC_GUILD_DEFEND_WARNING, towerPromptCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_ACTIVITY, SC_GUILD_DEFEND.SC_GUILD_DEFEND_RUNNING,
            read => GuildActivityOpenPromptCallBack.Raise(read.Int() == 1));
    }

    private void SetGuildActivityState(GuildActivityMode mode, GuildActivitysState state)
    {
        dicGuildActivityState[mode] = state;
        guildActivityStateCallBack.Raise((mode, state is GuildActivitysState.Open or GuildActivitysState.DancesOpen));
    }

    private void BeginFeast(long seconds)
    {
        SetGuildActivityState(GuildActivityMode.Dinner, GuildActivitysState.DancesOpen);
        Announce(ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_DRINK, TAState.Open, seconds);
        if (GameSceneManager.bStationScene)
            SystemPrompt.Withdraw(FeastQuestion);
        else
            SystemPrompt.AskFor(FeastQuestion, TextManager.GetUIString("Guild9_1"), () => OnClickEnterStationBtn(),
                title: "GuildInfoPanel_OpenDancerTip", patience: seconds, isNeeded: static () => !GameSceneManager.bStationScene);
    }

    private void EndFeast()
    {
        SystemPrompt.Withdraw(FeastQuestion);
        (curDrinkPlayerCount, curDrinkLevel) = (0, 0);
        Role.mPlayerHeadPanel?.SetGuildDrinkBuff(Role.mstrIdent, -1, 0);
        SetGuildActivityState(GuildActivityMode.Dinner, GuildActivitysState.DancesEnd);
        Announce(ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_DRINK, TAState.Close);
        DancersRewarded.Raise(-1);
    }

    private void SetBreakIn(GuildActivitysState state, TAState shown)
    {
        SetGuildActivityState(GuildActivityMode.Break, state);
        Announce(ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_BREAK, shown);
    }

    private void Announce(ActivityKind kind, TAState state, long seconds = 0) =>
        Role.Get<TimedActivities>().ForceUpdateTimedActivity(kind, seconds, state,
            onClick: state == TAState.Open ? () => OnClickEnterStationBtn() : null);

    /// <summary>The more drink together, the merrier the feast. Within an evening, it never grows quieter.</summary>
    private void SetCurDrinkPlayerCount(int count, string uid)
    {
        if (count <= curDrinkPlayerCount || TemplateManager.GetTemplateData<GuildDineLevelData>()?.GetAll() is not { Length: > 0 } levels)
            return;
        (curDrinkNpcUid, curDrinkPlayerCount) = (uid, count);
        curDrinkLevel = (levels.FirstOrDefault(level => level.NeedNumber >= count) ?? levels[^1]).NeedNumber;
        (ObjectManager.FindObject(uid) as CNpcObject)?.SetDrinkNpcState(uid, curDrinkLevel);
    }
}
