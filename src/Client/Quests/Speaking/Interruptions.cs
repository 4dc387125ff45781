using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>
/// A queue for what is shown without the player's request, such as awards, questions and guides. Features add requests. What the player
/// is busy with (<see cref="Attention"/>) and the rules for its kind (<see cref="SpeechRules"/>) decide when a request is shown. If it has
/// to be hidden, it may be shown again later.
/// </summary>
public sealed partial class Interruptions : RoleFeature
{
    private const double UpdateIntervalSeconds = 0.1;

    /// <summary>A request that was visible this long counts as seen.</summary>
    private const double SeenSeconds = 1.5;

    /// <summary>While the player is busy with these, a moment may be delayed for long. Other requests then don't wait for it.</summary>
    private const Busy DelaysMoments = Busy.TimeLimit | Busy.AutoCombat | Busy.Menu | Busy.Window;

    private const string Timer = nameof(Interruptions);

    private static readonly List<Request> s_requests = [];

    /// <summary>The earliest time at which the next request of a kind may be shown.</summary>
    private static readonly Dictionary<Speech, double> s_nextStart = [];

    /// <summary>
    /// When a visible request last ended. Those that can't be hidden, or have no <see cref="SpeechRules.QuietSeconds"/>, don't count.
    /// </summary>
    private static double s_lastEnd = double.NegativeInfinity;

    static Interruptions()
    {
        UIManager.Cleared += Clear;

        // A scene change also drops windows that are still loading. Questions are then shown again.
        UIManager.PanelNotOpened += static (window, isDropped) =>
            s_requests.FindAll(request => isDropped && request.Key != null && request.Window?.Name == window)
                .ForEach(static request => request.Suspend());
    }

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>Adds a request to the queue. While it waits, a scene change doesn't end it.</summary>
    /// <param name="isStillTrue">Called at each update. The request ends when it returns false.</param>
    /// <param name="show">Shows it. May be called several times.</param>
    /// <param name="hide">
    /// Hides it. Without this, the request ends as soon as it is shown, and a window stays until it is closed.
    /// </param>
    /// <param name="own">The window that shows it.</param>
    /// <param name="isResumed">Whether it continues something that was already shown, so that it needs no pause.</param>
    public static Request Ask(
        Speech kind, Action show, Action? hide = null, Func<bool>? isStillTrue = null, PanelLogic? own = null, bool isResumed = false)
    {
        var request = new Request(kind, show, hide, isStillTrue, own, isResumed);
        s_requests.Add(request);
        TimerManager.AddTimerRepeat(Timer, UpdateIntervalSeconds, static _ => Update());
        if (hide == null)
            TryShow(request);
        return request;
    }

    /// <summary>
    /// Shows a question or message that the player hasn't requested, such as a question of another player. If it has to be hidden, it is
    /// shown again until the player has answered or its time is over.
    /// </summary>
    /// <param name="kind">A <see cref="Speech.Question"/>, a <see cref="Speech.Notice"/>, or one that can't wait.</param>
    /// <param name="key">Identifies the question, for <see cref="Withdraw"/>.</param>
    /// <param name="deadline">When the question expires at the latest, in the world's real time. <paramref name="onExpired"/> is called
    /// when it expires.</param>
    /// <param name="show">Opens the window, which ends the request with the answer.</param>
    /// <param name="seconds">For how long it is shown; null for the default of its kind.</param>
    internal static void AskFor<T>(
        Speech kind, string key, double deadline, Action<Request> show, Action hide, Action onExpired, Func<bool>? isStillTrue = null,
        double? seconds = null)
        where T : PanelLogic
    {
        Request request = null!;
        request = Ask(kind, () => show(request), hide, isStillTrue);
        (request.Window, request.Key, request.Until, request.Expired, request.RemainingSeconds) =
            (typeof(T), key, deadline, onExpired, seconds ?? request.RemainingSeconds);
        TryShow(request);
    }

    /// <summary>
    /// Opens a window that the player hasn't requested. The rules of its kind may hide it and show it again, until the player closes it.
    /// </summary>
    /// <param name="call">Fills the window each time it opens.</param>
    public static Request Open<T>(Speech kind, Action<T>? call = null, Func<bool>? isStillTrue = null) where T : PanelLogic
    {
        Request request = null!;
        request = Ask(kind, Show, UIManager.HidePanel<T>, IsWanted);
        request.Window = typeof(T);
        TryShow(request);
        return request;

        void Show() => UIManager.CreatePanel<T>(window => call?.Invoke(window));

        bool IsWanted() => isStillTrue?.Invoke() != false && (!request.IsShown || UIManager.HasPanel<T>() || UIManager.IsPending<T>());
    }

    /// <summary>Whether a question with this key is in the queue.</summary>
    internal static bool IsAsked(string key) => s_requests.Exists(request => request.Key == key);

    /// <summary>Whether a window shows a request of this queue.</summary>
    internal static bool IsSpeaking(PanelLogic window) => s_requests.Exists(request => request.IsShown && request.Panel == window);

    /// <summary>Removes a question that needs no answer any more.</summary>
    internal static void Withdraw(string key)
    {
        if (s_requests.Find(request => request.Key == key) is { } asked)
            Close(asked);
    }

    /// <summary>
    /// Called before a scene change, which closes windows. Suspends awards and moments, so that they can be shown again in the next scene.
    /// It doesn't suspend other windows, since those may themselves have led to the scene change.
    /// </summary>
    internal static void StepBack() =>
        s_requests.FindAll(static request => request is { Window: not null, Kind: Speech.Award } or { Kind: Speech.Moment })
            .ForEach(static request => request.Suspend());

    /// <summary>Hides the requests that use a window which the game itself needs.</summary>
    internal static void ClearFor(Type window) => s_requests.FindAll(request => request.Window == window)
        .ForEach(static request => request.Suspend());

    public override void OnReady()
    {
        Attention.Follow(Role, this);
        if (s_requests.Count > 0)
            TimerManager.AddTimerRepeat(Timer, UpdateIntervalSeconds, static _ => Update());
    }

    private static void Clear()
    {
        // Features that hold a request would otherwise still wait for it after the next login.
        foreach (var request in s_requests)
            (request.IsShown, request.IsOver) = (false, true);
        s_requests.Clear();
        s_nextStart.Clear();
        s_lastEnd = double.NegativeInfinity;
        Attention.Reset();
    }

    private static void Update()
    {
        if (s_requests.Count == 0)
        {
            TimerManager.Destroy(Timer);
            return;
        }

        if (ObjectManager.mRole == null)
            return;
        foreach (var request in s_requests.ToArray())
            Run(request, Update);
        if (s_requests.Where(static request => !request.IsShown && CanShow(request))
            .MinBy(static request => (request.Kind, request.HasPriority?.Invoke() != true, request.Until)) is { } next)
            StartShowing(next);
    }

    /// <summary>An exception ends its request, so that the others can go on.</summary>
    private static void Run(Request request, Action<Request> step)
    {
        try
        {
            step(request);
        }
        catch (Exception error)
        {
            request.End();
            Faults.Report(error, $"{request.Kind} {request.Key}");
        }
    }

    private static void Update(Request request)
    {
        // An earlier request may have ended it.
        if (request.IsOver)
            return;
        if (request.IsStillTrue?.Invoke() == false)
        {
            Close(request);
        }
        else if (Now >= (request.IsShown ? request.EndsAt : request.Until - SpeechRules.MinAnswerSeconds))
        {
            Close(request);
            request.Expired?.Invoke();
        }
        else if (request.IsShown && !CanStay(request, BusyFor(request)))
        {
            Postpone(request);
        }
    }

    private static bool CanStay(Request request, Busy busy) =>
        (busy & request.Rules.HiddenBy) == 0 && !YieldsToQuestion(request) && !IsWindowTaken(request);

    private static bool CanShow(Request request)
    {
        var (rules, busy) = (request.Rules, BusyFor(request));
        return CanStay(request, busy) && (busy & rules.WaitsFor) == 0
            && (request.IsResumed || ((busy & rules.FirstWaitsFor) == 0
                && Now >= s_lastEnd + rules.QuietSeconds && Now >= s_nextStart.GetValueOrDefault(request.Kind)));
    }

    /// <summary>What the player is busy with apart from this request, including the other requests.</summary>
    private static Busy BusyFor(Request request)
    {
        var busy = Attention.FindBusy(request.Panel);
        bool letsMomentsFirst = (busy & DelaysMoments) == 0 && Now < request.RequestedAt + request.Rules.MomentWaitSeconds;
        foreach (var other in s_requests)
            if (other != request)
                busy |= other.IsShown ? other.Rules.CountsAs
                    : letsMomentsFirst && other.Kind == Speech.Moment ? Busy.NextMoment : Busy.None;
        return busy;
    }

    /// <summary>
    /// Whether a waiting question is shown before this one. A question with a late deadline, such as an invitation to a battle, yields to
    /// those with an earlier deadline. Any other question yields after its turn, but only to one that would otherwise have too little
    /// time for its own turn.
    /// </summary>
    private static bool YieldsToQuestion(Request request)
    {
        return request.Key != null && s_requests.Exists(other => other is { Key: not null, IsShown: false }
            && (HasLateDeadline(request) ? other.Until < request.Until
                : HadTurn(request) && !HadTurn(other) && !HasLateDeadline(other)
                    && other.Until < request.Until + other.Rules.TurnSeconds));

        static bool HasLateDeadline(Request question) => question.Until > Now + SystemPrompt.AnswerSeconds;

        static bool HadTurn(Request question) => question.ShownSeconds >= question.Rules.TurnSeconds;
    }

    /// <summary>
    /// Whether its window shows something more urgent, such as a request of the team's leader, or another request of its kind.
    /// </summary>
    private static bool IsWindowTaken(Request request) => request.Window != null && s_requests.Exists(other =>
        other.IsShown && other.Window == request.Window && (other.Kind < request.Kind || (other.Kind == request.Kind && !request.IsShown)));

    private static void TryShow(Request request)
    {
        if (CanShow(request))
            StartShowing(request);
    }

    private static void StartShowing(Request request)
    {
        (request.IsShown, request.ShownAt) = (true, Now);
        if (!request.IsResumed)
            s_nextStart[request.Kind] = Now + request.Rules.CooldownSeconds;
        if (request.Hide == null)
            request.End();
        Run(request, static request => request.Show());
    }

    private static void Close(Request request)
    {
        bool wasShown = request.IsShown;
        request.End();
        if (wasShown)
            request.Hide?.Invoke();
    }

    private static void Postpone(Request request)
    {
        var rules = request.Rules;
        if (Now >= request.ShownAt + SeenSeconds && (BusyFor(request) & rules.DismissedBy) != 0)
        {
            Close(request);
            return;
        }

        request.ShownBefore = request.ShownSeconds;
        (request.IsShown, request.IsResumed) = (false, rules.Resumes);
        request.RemainingSeconds = rules.Resumes
            ? Math.Max(request.RemainingSeconds - (Now - request.ShownAt), SpeechRules.MinAnswerSeconds) : rules.MaxSeconds;
        request.Hide?.Invoke();
    }
}
