using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>
/// The queue for everything that is shown without the player's request, such as rewards, questions and tutorials. Features only request a
/// turn. What the player is busy with (<see cref="Attention"/>) and the rules for the kind of speech (<see cref="SpeechRules"/>) decide
/// when it is shown. A turn that has to be hidden is shown again later.
/// </summary>
public sealed partial class Interruptions : RoleFeature
{
    private const double UpdatePeriod = 0.1;

    /// <summary>What was visible this long counts as seen.</summary>
    private const double SeenSeconds = 1.5;

    /// <summary>While the player is busy with these, moments may be delayed for long. Nothing else waits for them then.</summary>
    private const Busy DelaysMoments = Busy.TimeLimit | Busy.AutoCombat | Busy.Menu | Busy.Window;

    private const string Timer = nameof(Interruptions);

    private static readonly List<Turn> s_turns = [];

    /// <summary>The earliest time for the next turn of a kind.</summary>
    private static readonly Dictionary<Speech, double> s_nextStart = [];

    /// <summary>When the last turn ended.</summary>
    private static double s_lastEnd = double.NegativeInfinity;

    static Interruptions()
    {
        UIManager.Cleared += Clear;

        // A scene change also drops windows that are still loading. Questions are then shown again.
        UIManager.PanelMissed += static (window, isDropped) =>
            s_turns.FindAll(turn => isDropped && turn.Key != null && turn.Window?.Name == window).ForEach(static turn => turn.GiveWay());
    }

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>Requests a turn. Requests are kept across scene changes.</summary>
    /// <param name="isStillTrue">Called all the time. The turn ends when it returns false.</param>
    /// <param name="show">Shows it. May be called several times.</param>
    /// <param name="hide">
    /// Hides it, because the player is busy or the turn is over. Without this, the turn ends as soon as it is shown, and a window stays
    /// until it is closed.
    /// </param>
    /// <param name="own">The window that shows it.</param>
    /// <param name="isResumed">Whether it continues something that was already shown, so that it needs no pause.</param>
    public static Turn Ask(
        Speech kind, Action show, Action? hide = null, Func<bool>? isStillTrue = null, PanelLogic? own = null, bool isResumed = false)
    {
        var turn = new Turn(kind, show, hide, isStillTrue, own, isResumed);
        s_turns.Add(turn);
        TimerManager.AddTimerRepeat(Timer, UpdatePeriod, static _ => Update());
        if (hide == null)
            TryShow(turn);
        return turn;
    }

    /// <summary>
    /// Shows a question of another player, or an invitation to an event. If it has to be hidden, it is shown again until the player has
    /// answered or its time is over.
    /// </summary>
    /// <param name="kind">A <see cref="Speech.Question"/>, a <see cref="Speech.Notice"/>, or one that can't wait.</param>
    /// <param name="key">Identifies the question by its subject and the player who asks, for <see cref="Withdraw"/>.</param>
    /// <param name="deadline">When the question expires, in the world's real time. Then <paramref name="onExpired"/> is called.</param>
    /// <param name="show">Opens the window, which ends the turn with the answer.</param>
    /// <param name="seconds">For how long it is shown; null for the default of its kind.</param>
    internal static void AskFor<T>(
        Speech kind, string key, double deadline, Action<Turn> show, Action hide, Action onExpired, Func<bool>? isStillTrue = null,
        double? seconds = null)
        where T : PanelLogic
    {
        Turn turn = null!;
        turn = Ask(kind, () => show(turn), hide, isStillTrue);
        (turn.Window, turn.Key, turn.Until, turn.Expired, turn.RemainingSeconds) =
            (typeof(T), key, deadline, onExpired, seconds ?? turn.RemainingSeconds);
        TryShow(turn);
    }

    /// <summary>
    /// Opens a window that the player hasn't requested. A fight hides it, and it is shown again until the player closes it.
    /// </summary>
    /// <param name="call">Fills the window each time it opens.</param>
    public static Turn Open<T>(Speech kind, Action<T>? call = null, Func<bool>? isStillTrue = null) where T : PanelLogic
    {
        Turn turn = null!;
        turn = Ask(kind, Show, UIManager.HidePanel<T>, IsWanted);
        turn.Window = typeof(T);
        TryShow(turn);
        return turn;

        void Show() => UIManager.CreatePanel<T>(window => call?.Invoke(window));

        bool IsWanted() => isStillTrue?.Invoke() != false && (!turn.IsShown || UIManager.HasPanel<T>() || UIManager.IsAwaited<T>());
    }

    /// <summary>Whether another player waits for an answer.</summary>
    internal static bool IsAsked(string key) => s_turns.Exists(turn => turn.Key == key);

    /// <summary>Whether a window was opened without the player's request.</summary>
    internal static bool IsSpeaking(PanelLogic window) => s_turns.Exists(turn => turn.IsShown && turn.Panel == window);

    /// <summary>Removes a question that needs no answer any more.</summary>
    internal static void Withdraw(string key)
    {
        if (s_turns.Find(turn => turn.Key == key) is { } asked)
            Close(asked);
    }

    /// <summary>
    /// Called before a scene change, which closes all windows. Those for an <see cref="Speech.Award"/> are shown again in the next scene.
    /// The others aren't, since they may themselves have led to the scene change.
    /// </summary>
    internal static void StepBack() => s_turns.FindAll(static turn => turn is { Window: not null, Kind: Speech.Award })
        .ForEach(static turn => turn.GiveWay());

    /// <summary>Hides the turns that use a window which the game itself needs.</summary>
    internal static void ClearFor(Type window) => s_turns.FindAll(turn => turn.Window == window).ForEach(static turn => turn.GiveWay());

    public override void OnReady()
    {
        Attention.Follow(Role, this);
        if (s_turns.Count > 0)
            TimerManager.AddTimerRepeat(Timer, UpdatePeriod, static _ => Update());
    }

    private static void Clear()
    {
        // Features that hold a turn would otherwise still wait for it after the next login.
        foreach (var turn in s_turns)
            (turn.IsShown, turn.IsOver) = (false, true);
        s_turns.Clear();
        s_nextStart.Clear();
        s_lastEnd = double.NegativeInfinity;
        Attention.Reset();
    }

    private static void Update()
    {
        if (s_turns.Count == 0)
        {
            TimerManager.Destroy(Timer);
            return;
        }

        if (ObjectManager.mRole == null)
            return;
        foreach (var turn in s_turns.ToArray())
            Run(turn, UpdateTurn);
        if (s_turns.Where(static turn => !turn.IsShown && CanShow(turn))
            .MinBy(static turn => (turn.Kind, turn.HasPriority?.Invoke() != true)) is { } next)
            StartShowing(next);
    }

    /// <summary>An exception ends its turn, so that the others can go on.</summary>
    private static void Run(Turn turn, Action<Turn> step)
    {
        try
        {
            step(turn);
        }
        catch (Exception error)
        {
            turn.End();
            Faults.Report(error, $"{turn.Kind} {turn.Key}");
        }
    }

    private static void UpdateTurn(Turn turn)
    {
        // An earlier turn may have ended it.
        if (turn.IsOver)
            return;
        if (turn.IsStillTrue?.Invoke() == false)
        {
            Close(turn);
        }
        else if (Now >= (turn.IsShown ? turn.EndsAt : turn.Until))
        {
            Close(turn);
            turn.Expired?.Invoke();
        }
        else if (turn.IsShown && !CanStay(turn, BusyFor(turn)))
        {
            Postpone(turn);
        }
    }

    private static bool CanStay(Turn turn, Busy busy) =>
        (busy & turn.Rules.HiddenBy) == 0 && !HasLaterDeadline(turn) && !IsWindowTaken(turn);

    private static bool CanShow(Turn turn)
    {
        var (rules, busy) = (turn.Rules, BusyFor(turn));
        return CanStay(turn, busy) && (busy & rules.WaitsFor) == 0
            && (turn.IsResumed || ((busy & rules.FirstWaitsFor) == 0
                && Now >= s_lastEnd + rules.QuietSeconds && Now >= s_nextStart.GetValueOrDefault(turn.Kind)));
    }

    /// <summary>What the player is busy with apart from this turn, including the other turns.</summary>
    private static Busy BusyFor(Turn turn)
    {
        var busy = Attention.FindBusy(turn.Panel);
        bool letsMomentsFirst = (busy & DelaysMoments) == 0 && Now < turn.RequestedAt + turn.Rules.MomentWaitSeconds;
        foreach (var other in s_turns)
            if (other != turn)
                busy |= other.IsShown ? other.Rules.CountsAs
                    : letsMomentsFirst && other.Kind == Speech.Moment ? Busy.NextMoment : Busy.None;
        return busy;
    }

    /// <summary>
    /// A question with a late deadline, such as an invitation to a battle, yields to a waiting one with an earlier deadline.
    /// </summary>
    private static bool HasLaterDeadline(Turn turn) => turn.Key != null && turn.Until > Now + SystemPrompt.Patience
        && s_turns.Exists(other => other is { Key: not null, IsShown: false } && other.Until < turn.Until);

    /// <summary>
    /// Whether its window shows something more urgent, such as a request of the team's leader, or another turn of its kind.
    /// </summary>
    private static bool IsWindowTaken(Turn turn) => turn.Window != null && s_turns.Exists(other =>
        other.IsShown && other.Window == turn.Window && (other.Kind < turn.Kind || (other.Kind == turn.Kind && !turn.IsShown)));

    private static void TryShow(Turn turn)
    {
        if (CanShow(turn))
            StartShowing(turn);
    }

    private static void StartShowing(Turn turn)
    {
        (turn.IsShown, turn.ShownAt) = (true, Now);
        if (!turn.IsResumed)
            s_nextStart[turn.Kind] = Now + turn.Rules.CooldownSeconds;
        if (turn.Hide == null)
            turn.End();
        Run(turn, static turn => turn.Show());
    }

    private static void Close(Turn turn)
    {
        bool wasShown = turn.IsShown;
        turn.End();
        if (wasShown)
            turn.Hide?.Invoke();
    }

    private static void Postpone(Turn turn)
    {
        var rules = turn.Rules;
        if (Now >= turn.ShownAt + SeenSeconds && (BusyFor(turn) & rules.DismissedBy) != 0)
        {
            Close(turn);
            return;
        }

        (turn.IsShown, turn.IsResumed) = (false, rules.Resumes);
        turn.RemainingSeconds = rules.Resumes ? turn.RemainingSeconds - (Now - turn.ShownAt) : rules.MaxSeconds;
        turn.Hide?.Invoke();
    }
}
