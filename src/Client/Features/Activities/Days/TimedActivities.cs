using Orrin.Client.Features.GuildWar;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Activities;

/// <summary>Follows the activities that have their hours through the day, and tells which one to announce.</summary>
public sealed class TimedActivities : RoleFeature
{
    private const string TimedActivityCountDown = nameof(TimedActivityCountDown);
    private const double Period = 30;

    /// <summary>Whoever calls outside of the activity's hours waits so many seconds.</summary>
    private const double LeastCall = 60;

    /// <summary>What features have told of an activity before the day's list was there.</summary>
    private readonly Dictionary<ActivityKind, TimedActivityUnit> _timedActivitiesCache = [];

    private int _dayOfWeek = -1;
    private DateTime _looked;

    /// <summary>An activity of a day.</summary>
    public sealed class TimedActivityUnit
    {
        public ActivityKind type { get; init; }

        /// <summary>Seconds until it begins, while it is about to.</summary>
        public long leftTime { get; set; }
        public TAState state { get; set; }
        public long startTime { get; set; }
        public long endTime { get; set; }

        /// <summary>Its row; null only for one that a feature has told of too early.</summary>
        public ActivityUnit? data { get; init; }

        /// <summary>What happens when its time has run out.</summary>
        public Action? timerEnd { get; set; }

        /// <summary>What its button does; null leads where the activity's row says.</summary>
        public Action? Onclick { get; set; }

        /// <summary>The key of another title than its row has: something else has opened its entry.</summary>
        public string? otherTitle { get; set; }

        public string Title =>
            TextManager.GetUIString(otherTitle ?? TemplateManager.GetTemplateData<ActivityData>()?.Find((int)type)?.ActivityTitle) ?? "";

        /// <summary>A feature knows its state better than the calendar.</summary>
        public bool isLock { get; set; }
    }

    /// <summary>
    /// Tells which activity is to be announced, and whether it is today's: one against the world, and one against players. Null when there
    /// is none, today or tomorrow.
    /// </summary>
    public Listeners<(TimedActivityUnit? Unit, bool IsToday)> RefreshTimedActivities { get; } = new();

    /// <inheritdoc cref="RefreshTimedActivities"/>
    public Listeners<(TimedActivityUnit? Unit, bool IsToday)> RefreshTimedActivitiesForPVP { get; } = new();

    public List<TimedActivityUnit> TimedActivitiesForToday { get; private set; } = [];

    public List<TimedActivityUnit> TimedActivitiesForTomorrow { get; private set; } = [];

    public TimedActivityUnit? curTimedActivity { get; private set; }

    public TimedActivityUnit? curTimedActivityForPVP { get; private set; }

    /// <summary>The calendar means the server's time, which can leap.</summary>
    public override void OnReady() => UtilTools.CorrectionTime.Add(this, SetTimedActivites);

    public override void OnLeave()
    {
        UtilTools.CorrectionTime.Remove(SetTimedActivites);
        TimerManager.Destroy(TimedActivityCountDown);
    }

    /// <summary>Tells once more what is to be announced, for who has come later.</summary>
    public void Tell()
    {
        if (_dayOfWeek >= 0)
            UpdateTimedActivities();
    }

    /// <summary>Looks at the clock now, since a time has run out.</summary>
    public void ForceUpdateTimedActivities() => UpdateTimedActivities();

    /// <summary>Whether an activity goes on: features know better than the calendar.</summary>
    public bool IsOn(ActivityKind type)
    {
        var told = TimedActivitiesForToday.FindAll(unit => unit.type == type && unit.isLock);
        return told.Count > 0 ? told.Exists(static unit => unit.state == TAState.Open) : UtilTools.ActivityIsOpen((int)type);
    }

    /// <summary>
    /// Asks whether the player comes along. He hears it as soon as he has time, until the activity's hours are over; a door doesn't matter,
    /// but from a dungeon, another battle or jail he can't set out.
    /// </summary>
    public void CallTo(ActivityKind type, string words, Action join, string yes = "", string no = "")
    {
        DateTime now = UtilTools.GetLocalDataTime();
        double left = Math.Max(LeastCall, (CardOf(type)?.data!.activityEnd ?? 0) - now.TimeOfDay.TotalSeconds);
        SystemPrompt.AskFor(MatterOf(type), words, join, sureText: yes, cancelText: no, patience: left,
            isNeeded: () => CanStartWalk && UtilTools.GetLocalDataTime() <= now.AddSeconds(left));
    }

    /// <summary>It is over before its hours are.</summary>
    public static void CallOff(ActivityKind type) => SystemPrompt.Withdraw(MatterOf(type));

    private static string MatterOf(ActivityKind type) => $"activity {type}";

    private static bool CanStartWalk =>
        GameSceneManager.GetSceneMode() is SceneMode.Normal or SceneMode.GuildStation
        && ObjectManager.mRole?.Get<Prison.Jail>().inJailTime is null or 0;

    /// <summary>Leads the player to an activity.</summary>
    public void Go(TimedActivityUnit unit)
    {
        if (unit.Onclick is { } go)
            go();
        else
            Role.Get<DailyActivities>().OnClickActivity(TemplateManager.GetTemplateData<ActivityData>()?.Find((int)unit.type));
    }

    /// <summary>Looks at the clock, and tells what is to be announced.</summary>
    private void UpdateTimedActivities()
    {
        _looked = UtilTools.GetLocalDataTime();
        UpdateTimedActivitiesDic();
        TimedActivitiesForToday.RemoveAll(unit => !Role.Get<GuildWars>().IsPushActivityOpen(unit.type, _looked));
        TimedActivitiesForTomorrow.RemoveAll(unit => !Role.Get<GuildWars>().IsPushActivityOpen(unit.type, _looked.AddDays(1)));
        var running = TimedActivitiesForToday.FindAll(unit => UpdateTimedActivity(unit) != TAState.Close);
        curTimedActivity = Announce(running, pvp: false, RefreshTimedActivities);
        curTimedActivityForPVP = Announce(running, pvp: true, RefreshTimedActivitiesForPVP);
    }

    /// <summary>Changes an activity of today against the calendar.</summary>
    public void ForceUpdateTimedActivity(
        ActivityKind type, long leftTime, TAState state, Action? timerEnd = null, Action? onClick = null,
        long startTime = 0, long endTime = 0, string? otherTitle = null)
    {
        bool isEarly = TimedActivitiesForToday.Count == 0;
        var unit = isEarly ? _timedActivitiesCache[type] = new() { type = type } : CardOf(type);
        if (unit != null)
        {
            (unit.leftTime, unit.state, unit.isLock) = (leftTime, state, !IsStillToCome(unit, state));
            (unit.timerEnd, unit.Onclick, unit.startTime, unit.endTime) = (timerEnd, onClick, startTime, endTime);
            unit.otherTitle = otherTitle;
        }
        if (!isEarly)
            UpdateTimedActivities();
    }

    /// <summary>Leaves an activity to the calendar again: another battle may follow in its hours.</summary>
    public void Release(ActivityKind type)
    {
        _timedActivitiesCache.Remove(type);
        foreach (var unit in TimedActivitiesForToday.FindAll(unit => unit.type == type))
            (unit.isLock, unit.Onclick, unit.otherTitle) = (false, null, null);
        if (TimedActivitiesForToday.Count > 0)
            UpdateTimedActivities();
    }

    private TimedActivityUnit? Announce(List<TimedActivityUnit> running, bool pvp, Listeners<(TimedActivityUnit?, bool)> listeners)
    {
        // What a feature has opened, such as a battle of each half hour, doesn't wait behind what begins in the evening.
        var all = running.FindAll(unit => unit.data?.PVP > 0 == pvp);
        var today = all.Find(static unit => unit is { isLock: true, state: TAState.Open }) ?? all.FirstOrDefault();
        var unit = today ?? TimedActivitiesForTomorrow.Find(unit => unit.data?.PVP > 0 == pvp);
        listeners.Raise((unit, today != null));
        return unit;
    }

    /// <summary>A clock that has leapt may have leapt by whole weeks, and over what features have told.</summary>
    private void SetTimedActivites(long now)
    {
        if ((UtilTools.GetLocalDataTime() - _looked).Duration().TotalSeconds > 2 * Period)
            _dayOfWeek = -1;
        UpdateTimedActivities();
        TimerManager.AddTimerRepeat(TimedActivityCountDown, Period, _ => UpdateTimedActivities());
    }

    private void UpdateTimedActivitiesDic()
    {
        int today = (int)UtilTools.GetLocalDataTime().DayOfWeek;
        if (today == _dayOfWeek)
            return;

        // What features have opened goes on over midnight.
        foreach (var unit in _dayOfWeek < 0 ? []
            : TimedActivitiesForToday.FindAll(static unit => unit is { isLock: true, state: TAState.Open }))
            _timedActivitiesCache.TryAdd(unit.type, unit);
        _dayOfWeek = today;
        TimedActivitiesForToday = UnitsOf(today);
        TimedActivitiesForTomorrow = UnitsOf((today + 1) % 7);
        foreach (var told in _timedActivitiesCache.Values.ToArray())
        {
            if (CardOf(told.type) is not { } unit)
                continue;
            _timedActivitiesCache.Remove(told.type);
            (unit.leftTime, unit.state, unit.isLock) = (told.leftTime, told.state, told.isLock && !IsStillToCome(unit, told.state));
            (unit.timerEnd, unit.Onclick, unit.startTime, unit.endTime) = (told.timerEnd, told.Onclick, told.startTime, told.endTime);
            unit.otherTitle = told.otherTitle;
        }
    }

    /// <summary>Of the times that an activity has today, the one that goes on or comes next; else the last.</summary>
    private TimedActivityUnit? CardOf(ActivityKind type) =>
        TimedActivitiesForToday.Find(unit => unit.type == type && unit.data!.activityEnd >= UtilTools.GetLocalTotleSecond())
        ?? TimedActivitiesForToday.FindLast(unit => unit.type == type);

    /// <summary>Something of its kind is over, such as a battle of each half hour, but not what the calendar promises.</summary>
    private static bool IsStillToCome(TimedActivityUnit unit, TAState state) =>
        state == TAState.Close && UtilTools.GetLocalTotleSecond() < unit.data?.activityStart;

    /// <summary>What has no row of its own isn't in the game yet.</summary>
    private static List<TimedActivityUnit> UnitsOf(int day) =>
    [
        .. (TemplateManager.GetTemplateData<ActivityTimeDownData>()?.GetActivityUnits(day)?.Units ?? [])
            .Where(static row => TemplateManager.GetTemplateData<ActivityData>()?.Find(row.ActivityID) is not null)
            .OrderBy(static row => row.activityStart)
            .Select(static row => new TimedActivityUnit { type = (ActivityKind)row.ActivityID, data = row }),
    ];

    /// <summary>What the role may not join counts as over when one is to be announced.</summary>
    private TAState UpdateTimedActivity(TimedActivityUnit unit)
    {
        if (unit.isLock || unit.data is not { } row)
            return unit.state;
        (unit.state, unit.leftTime) = (TAState.NotOpen, 0);
        if (!Role.Get<DailyActivities>().ActivityIsOpen(row.ActivityID))
            return TAState.Close;
        (unit.state, unit.leftTime) = StateAt(row, UtilTools.GetLocalTotleSecond());
        return DailyActivities.LacksGuild(TemplateManager.GetTemplateData<ActivityData>()?.Find(row.ActivityID))
            ? TAState.Close
            : unit.state;
    }

    /// <summary>The seconds at which it begins and ends belong to what was before.</summary>
    public static (TAState State, long Left) StateAt(ActivityUnit row, long now) =>
        now < row.activityPrepare ? (TAState.NotOpen, 0)
        : now <= row.activityStart ? (TAState.PreOpen, row.activityStart - now)
        : now <= row.activityEnd ? (TAState.Open, 0)
        : (TAState.Close, 0);
}
