using Orrin.Client.Features.GuildWar;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Activities;

/// <summary>The scheduled activities of today and tomorrow, and those to announce.</summary>
public sealed class TimedActivities : RoleFeature
{
    private const string TimedActivityUpdateTimer = nameof(TimedActivityUpdateTimer);
    private const double UpdateIntervalSeconds = 30;

    /// <summary>An invitation may wait this long, even outside the activity's hours.</summary>
    private const double MinInvitationSeconds = 60;

    /// <summary>States that features have set, to be copied into the next list of the day's activities.</summary>
    private readonly Dictionary<ActivityKind, TimedActivityUnit> _timedActivitiesCache = [];

    private int _dayOfWeek = -1;
    private DateTime _lastUpdate;

    /// <summary>A scheduled activity. One that takes place several times a day has a unit for each.</summary>
    public sealed class TimedActivityUnit
    {
        public ActivityKind type { get; init; }

        /// <summary>Seconds from the last update to the start. Only valid in the state <see cref="TAState.PreOpen"/>.</summary>
        public long leftTime { get; set; }
        public TAState state { get; set; }
        public long startTime { get; set; }
        public long endTime { get; set; }

        /// <summary>The table row; null for a state that was set before the day's list exists.</summary>
        public ActivityUnit? data { get; init; }

        /// <summary>Not used.</summary>
        public Action? timerEnd { get; set; }

        /// <summary>Leads the player to the activity; null follows its table row.</summary>
        public Action? Onclick { get; set; }

        /// <summary>The key of a title that replaces the activity's own.</summary>
        public string? otherTitle { get; set; }

        public string Title =>
            TextManager.GetUIString(otherTitle ?? TemplateManager.GetTemplateData<ActivityData>()?.Find((int)type)?.ActivityTitle) ?? "";

        /// <summary>The state was set by a feature and doesn't follow the calendar.</summary>
        public bool isLock { get; set; }
    }

    /// <summary>
    /// Raised with the activity to announce, and whether it is today's. Null if none is left today or tomorrow. PvP activities have an
    /// event of their own.
    /// </summary>
    public Listeners<(TimedActivityUnit? Unit, bool IsToday)> RefreshTimedActivities { get; } = new();

    /// <summary>The same for PvP activities.</summary>
    public Listeners<(TimedActivityUnit? Unit, bool IsToday)> RefreshTimedActivitiesForPVP { get; } = new();

    public List<TimedActivityUnit> TimedActivitiesForToday { get; private set; } = [];

    public List<TimedActivityUnit> TimedActivitiesForTomorrow { get; private set; } = [];

    public TimedActivityUnit? curTimedActivity { get; private set; }

    public TimedActivityUnit? curTimedActivityForPVP { get; private set; }

    /// <summary>The calendar uses the server's time, which can jump.</summary>
    public override void OnReady() => UtilTools.CorrectionTime.Add(this, SetTimedActivites);

    public override void OnLeave()
    {
        UtilTools.CorrectionTime.Remove(SetTimedActivites);
        TimerManager.Destroy(TimedActivityUpdateTimer);
    }

    /// <summary>Repeats the announcements for listeners that were added later.</summary>
    public void AnnounceAgain()
    {
        if (_dayOfWeek >= 0)
            UpdateTimedActivities();
    }

    /// <summary>Updates the states now, not only at the next interval.</summary>
    public void ForceUpdateTimedActivities() => UpdateTimedActivities();

    /// <summary>Whether an activity is running. States set by features take precedence over the calendar.</summary>
    public bool IsOn(ActivityKind type)
    {
        var fixedUnits = TimedActivitiesForToday.FindAll(unit => unit.type == type && unit.isLock);
        return fixedUnits.Count > 0 ? fixedUnits.Exists(static unit => unit.state == TAState.Open) : UtilTools.ActivityIsOpen((int)type);
    }

    /// <summary>
    /// Invites the player to an activity. The question waits until the player is free, at most to the end of the activity's hours or for a
    /// minute, whichever is later. It is dropped when the player is in a dungeon, another battle or jail.
    /// </summary>
    public void Invite(ActivityKind type, string question, Action join, string yes = "", string no = "")
    {
        DateTime now = UtilTools.GetLocalDataTime();
        double secondsLeft = Math.Max(MinInvitationSeconds, (CurrentUnit(type)?.data!.activityEnd ?? 0) - now.TimeOfDay.TotalSeconds);
        SystemPrompt.ShowPlayerQuestion(QuestionId(type), question, join, sureText: yes, cancelText: no, answerSeconds: secondsLeft,
            isNeeded: () => CanJoin && UtilTools.GetLocalDataTime() <= now.AddSeconds(secondsLeft));
    }

    /// <summary>Withdraws an invitation that isn't answered yet.</summary>
    public static void CancelInvitation(ActivityKind type) => SystemPrompt.Withdraw(QuestionId(type));

    private static string QuestionId(ActivityKind type) => $"activity {type}";

    private static bool CanJoin =>
        GameSceneManager.GetSceneMode() is SceneMode.Normal or SceneMode.GuildStation
        && ObjectManager.mRole?.Get<Prison.Jail>().inJailTime is null or 0;

    /// <summary>Leads the player to an activity.</summary>
    public void Go(TimedActivityUnit unit)
    {
        if (unit.Onclick is { } onClick)
            onClick();
        else
            Role.Get<DailyActivities>().OnClickActivity(TemplateManager.GetTemplateData<ActivityData>()?.Find((int)unit.type));
    }

    private void UpdateTimedActivities()
    {
        _lastUpdate = UtilTools.GetLocalDataTime();
        UpdateTimedActivitiesDic();
        TimedActivitiesForToday.RemoveAll(unit => !Role.Get<GuildWars>().IsPushActivityOpen(unit.type, _lastUpdate));
        TimedActivitiesForTomorrow.RemoveAll(unit => !Role.Get<GuildWars>().IsPushActivityOpen(unit.type, _lastUpdate.AddDays(1)));
        var remaining = TimedActivitiesForToday.FindAll(unit => UpdateTimedActivity(unit) != TAState.Close);
        curTimedActivity = Announce(remaining, pvp: false, RefreshTimedActivities);
        curTimedActivityForPVP = Announce(remaining, pvp: true, RefreshTimedActivitiesForPVP);
    }

    /// <summary>
    /// Sets the state of one of today's activities, which then ignores the calendar. If it closes before its scheduled start, the calendar
    /// still applies.
    /// </summary>
    public void ForceUpdateTimedActivity(
        ActivityKind type, long leftTime, TAState state, Action? timerEnd = null, Action? onClick = null,
        long startTime = 0, long endTime = 0, string? otherTitle = null)
    {
        bool isEarly = TimedActivitiesForToday.Count == 0;
        var unit = isEarly ? _timedActivitiesCache[type] = new() { type = type } : CurrentUnit(type);
        if (unit != null)
        {
            (unit.leftTime, unit.state, unit.isLock) = (leftTime, state, !IsYetToStart(unit, state));
            (unit.timerEnd, unit.Onclick, unit.startTime, unit.endTime) = (timerEnd, onClick, startTime, endTime);
            unit.otherTitle = otherTitle;
        }
        if (!isEarly)
            UpdateTimedActivities();
    }

    /// <summary>Lets an activity follow the calendar again.</summary>
    public void Release(ActivityKind type)
    {
        _timedActivitiesCache.Remove(type);
        foreach (var unit in TimedActivitiesForToday.FindAll(unit => unit.type == type))
            (unit.isLock, unit.Onclick, unit.otherTitle) = (false, null, null);
        if (TimedActivitiesForToday.Count > 0)
            UpdateTimedActivities();
    }

    private TimedActivityUnit? Announce(List<TimedActivityUnit> remaining, bool pvp, Listeners<(TimedActivityUnit?, bool)> listeners)
    {
        // An activity that a feature has opened, such as a half-hourly battle, precedes one that starts in the evening.
        var all = remaining.FindAll(unit => unit.data?.PVP > 0 == pvp);
        var today = all.Find(static unit => unit is { isLock: true, state: TAState.Open }) ?? all.FirstOrDefault();
        var unit = today ?? TimedActivitiesForTomorrow.Find(unit => unit.data?.PVP > 0 == pvp);
        listeners.Raise((unit, today != null));
        return unit;
    }

    /// <summary>
    /// Rebuilds the list after a large jump of the clock, even on the same day of the week. The states of the old list aren't kept.
    /// </summary>
    private void SetTimedActivites(long now)
    {
        if ((UtilTools.GetLocalDataTime() - _lastUpdate).Duration().TotalSeconds > 2 * UpdateIntervalSeconds)
            _dayOfWeek = -1;
        UpdateTimedActivities();
        TimerManager.AddTimerRepeat(TimedActivityUpdateTimer, UpdateIntervalSeconds, _ => UpdateTimedActivities());
    }

    private void UpdateTimedActivitiesDic()
    {
        int today = (int)UtilTools.GetLocalDataTime().DayOfWeek;
        if (today == _dayOfWeek)
            return;

        // Activities that features have opened may continue after midnight.
        foreach (var unit in _dayOfWeek < 0 ? []
            : TimedActivitiesForToday.FindAll(static unit => unit is { isLock: true, state: TAState.Open }))
            _timedActivitiesCache.TryAdd(unit.type, unit);
        _dayOfWeek = today;
        TimedActivitiesForToday = UnitsOf(today);
        TimedActivitiesForTomorrow = UnitsOf((today + 1) % 7);
        foreach (var early in _timedActivitiesCache.Values.ToArray())
        {
            if (CurrentUnit(early.type) is not { } unit)
                continue;
            _timedActivitiesCache.Remove(early.type);
            (unit.leftTime, unit.state, unit.isLock) = (early.leftTime, early.state, early.isLock && !IsYetToStart(unit, early.state));
            (unit.timerEnd, unit.Onclick, unit.startTime, unit.endTime) = (early.timerEnd, early.Onclick, early.startTime, early.endTime);
            unit.otherTitle = early.otherTitle;
        }
    }

    /// <summary>The activity's current or next time today, or else the last one.</summary>
    private TimedActivityUnit? CurrentUnit(ActivityKind type) =>
        TimedActivitiesForToday.Find(unit => unit.type == type && unit.data!.activityEnd >= UtilTools.GetLocalTotleSecond())
        ?? TimedActivitiesForToday.FindLast(unit => unit.type == type);

    /// <summary>Whether an activity has closed before its scheduled start.</summary>
    private static bool IsYetToStart(TimedActivityUnit unit, TAState state) =>
        state == TAState.Close && UtilTools.GetLocalTotleSecond() < unit.data?.activityStart;

    /// <summary>Leaves out activities without a row in the table "Activity".</summary>
    private static List<TimedActivityUnit> UnitsOf(int day) =>
    [
        .. (TemplateManager.GetTemplateData<ActivityTimeDownData>()?.GetActivityUnits(day)?.Units ?? [])
            .Where(static row => TemplateManager.GetTemplateData<ActivityData>()?.Find(row.ActivityID) is not null)
            .OrderBy(static row => row.activityStart)
            .Select(static row => new TimedActivityUnit { type = (ActivityKind)row.ActivityID, data = row }),
    ];

    /// <summary>
    /// Unless a feature has set the state, an activity that the role can't join returns Close, so that it isn't announced.
    /// </summary>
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

    /// <summary>The exact seconds of the start and the end still belong to the previous state.</summary>
    public static (TAState State, long Left) StateAt(ActivityUnit row, long now) =>
        now < row.activityPrepare ? (TAState.NotOpen, 0)
        : now <= row.activityStart ? (TAState.PreOpen, row.activityStart - now)
        : now <= row.activityEnd ? (TAState.Open, 0)
        : (TAState.Close, 0);
}
