using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>
/// The one queue of all that speaks up by itself. Who wants to be seen asks here and has no rules of his own: what the player is busy with
/// (<see cref="Attention"/>) is compared with what the kind of speech minds (<see cref="Manners"/>). Whatever has to go comes again.
/// </summary>
public sealed partial class Interruptions : RoleFeature
{
    private const double Period = 0.1;

    /// <summary>Whoever had something before him for so many seconds has seen it.</summary>
    private const double Seen = 1.5;

    /// <summary>While he is busy with these, a moment may be long in coming, and keeps nobody waiting.</summary>
    private const Busy HoldsMoments = Busy.Clock | Busy.Hunt | Busy.Menu | Busy.Window;

    private const string Timer = nameof(Interruptions);

    private static readonly List<Turn> s_turns = [];

    /// <summary>When the next of a kind may begin.</summary>
    private static readonly Dictionary<Speech, double> s_next = [];

    /// <summary>Since when the player has been left alone.</summary>
    private static double s_spoken = double.NegativeInfinity;

    static Interruptions()
    {
        UIManager.Cleared += Clear;

        // A door takes away what is still on its way, too, and whoever asks there waits for an answer.
        UIManager.PanelMissed += static (window, isDropped) =>
            s_turns.FindAll(turn => isDropped && turn.Matter != null && turn.Window?.Name == window).ForEach(static turn => turn.GiveWay());
    }

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>Waits for a turn, also across scenes.</summary>
    /// <param name="isStillTrue">Asked all the time: what isn't true any more goes.</param>
    /// <param name="show">Comes, perhaps several times.</param>
    /// <param name="hide">Goes, because the player is busy or the turn is over. Without it, the turn ends as it comes: a window then stays
    /// until it is closed.</param>
    /// <param name="own">The window in which it shows.</param>
    /// <param name="goesOn">It has been there before, and needs no pause.</param>
    public static Turn Ask(
        Speech kind, Action show, Action? hide = null, Func<bool>? isStillTrue = null, PanelLogic? own = null, bool goesOn = false)
    {
        var turn = new Turn(kind, show, hide, isStillTrue, own, goesOn);
        s_turns.Add(turn);
        TimerManager.AddTimerRepeat(Timer, Period, static _ => Advance());
        if (hide == null)
            Try(turn);
        return turn;
    }

    /// <summary>
    /// Asks what another player wants to know, or whether the player comes along to what goes on elsewhere. Whatever takes that away from
    /// him brings it back, until he has answered or nobody waits any more.
    /// </summary>
    /// <param name="kind">A <see cref="Speech.Question"/>, a <see cref="Speech.Notice"/>, or one that can't wait.</param>
    /// <param name="matter">What it is about and who asks. By this it can be withdrawn.</param>
    /// <param name="until">So long somebody waits, by the world's real time; then <paramref name="miss"/> tells him.</param>
    /// <param name="show">Opens the window, which ends the turn with the answer.</param>
    /// <param name="seconds">For how long it shows, if its kind doesn't say that.</param>
    internal static void AskFor<T>(
        Speech kind, string matter, double until, Action<Turn> show, Action hide, Action miss, Func<bool>? isStillTrue = null,
        double? seconds = null)
        where T : PanelLogic
    {
        Turn turn = null!;
        turn = Ask(kind, () => show(turn), hide, isStillTrue);
        (turn.Window, turn.Matter, turn.Until, turn.Miss, turn.Left) = (typeof(T), matter, until, miss, seconds ?? turn.Left);
        Try(turn);
    }

    /// <summary>
    /// Opens a window for which the player hasn't asked. A fight takes it away, and it comes again; whoever closes it
    /// himself has done with it.
    /// </summary>
    /// <param name="call">What the window shall show, each time it comes.</param>
    public static Turn Open<T>(Speech kind, Action<T>? call = null, Func<bool>? isStillTrue = null) where T : PanelLogic
    {
        Turn turn = null!;
        turn = Ask(kind, Show, UIManager.HidePanel<T>, IsWanted);
        turn.Window = typeof(T);
        Try(turn);
        return turn;

        void Show() => UIManager.CreatePanel<T>(window => call?.Invoke(window));

        bool IsWanted() => isStillTrue?.Invoke() != false && (!turn.IsShown || UIManager.HasPanel<T>() || UIManager.IsAwaited<T>());
    }

    /// <summary>Whether another player waits for an answer.</summary>
    internal static bool IsAsked(string matter) => s_turns.Exists(turn => turn.Matter == matter);

    /// <summary>Whether a window has come by itself.</summary>
    internal static bool IsSpeaking(PanelLogic window) => s_turns.Exists(turn => turn.IsShown && turn.Own == window);

    /// <summary>What another player has asked needs no answer any more.</summary>
    internal static void Withdraw(string matter)
    {
        if (s_turns.Find(turn => turn.Matter == matter) is { } asked)
            Retire(asked);
    }

    /// <summary>
    /// A door takes all windows away. What he has won comes again behind it: the player hasn't closed it. A window for more than that may
    /// have led him through the door itself.
    /// </summary>
    internal static void StepBack() => s_turns.FindAll(static turn => turn is { Window: not null, Kind: Speech.Award })
        .ForEach(static turn => turn.GiveWay());

    /// <summary>The game itself needs a window in which somebody else asks.</summary>
    internal static void ClearFor(Type window) => s_turns.FindAll(turn => turn.Window == window).ForEach(static turn => turn.GiveWay());

    public override void OnReady()
    {
        Attention.Follow(Role, this);
        if (s_turns.Count > 0)
            TimerManager.AddTimerRepeat(Timer, Period, static _ => Advance());
    }

    private static void Clear()
    {
        // Whoever holds a turn would wait for it in the next account, too.
        foreach (var turn in s_turns)
            (turn.IsShown, turn.IsOver) = (false, true);
        s_turns.Clear();
        s_next.Clear();
        s_spoken = double.NegativeInfinity;
        Attention.Forget();
    }

    private static void Advance()
    {
        if (s_turns.Count == 0)
        {
            TimerManager.Destroy(Timer);
            return;
        }

        if (ObjectManager.mRole == null)
            return;
        foreach (var turn in s_turns.ToArray())
            Run(turn, Follow);
        if (s_turns.Where(static turn => !turn.IsShown && MayCome(turn))
            .MinBy(static turn => (turn.Kind, turn.IsFirst?.Invoke() != true)) is { } next)
            Let(next);
    }

    /// <summary>An error ends the turn that has it: all others wait in the same queue.</summary>
    private static void Run(Turn turn, Action<Turn> step)
    {
        try
        {
            step(turn);
        }
        catch (Exception error)
        {
            turn.End();
            Faults.Report(error, $"{turn.Kind} {turn.Matter}");
        }
    }

    private static void Follow(Turn turn)
    {
        // One of those before may have ended it.
        if (turn.IsOver)
            return;
        if (turn.IsStillTrue?.Invoke() == false)
        {
            Retire(turn);
        }
        else if (Now >= (turn.IsShown ? turn.Ends : turn.Until))
        {
            Retire(turn);
            turn.Miss?.Invoke();
        }
        else if (turn.IsShown && !MayStay(turn, BusyBeside(turn)))
        {
            SendBack(turn);
        }
    }

    private static bool MayStay(Turn turn, Busy busy) => (busy & turn.Manners.GivesWayTo) == 0 && !IsOutwaited(turn) && !IsOusted(turn);

    private static bool MayCome(Turn turn)
    {
        var (manners, busy) = (turn.Manners, BusyBeside(turn));
        return MayStay(turn, busy) && (busy & manners.WaitsFor) == 0
            && (turn.GoesOn || ((busy & manners.BeginsAfter) == 0
                && Now >= s_spoken + manners.Pause && Now >= s_next.GetValueOrDefault(turn.Kind)));
    }

    /// <summary>All that keeps the player from a turn: what he does, and what else speaks.</summary>
    private static Busy BusyBeside(Turn turn)
    {
        var busy = Attention.Beside(turn.Own);
        bool isNext = (busy & HoldsMoments) == 0 && Now < turn.Asked + turn.Manners.Courtesy;
        foreach (var other in s_turns)
            if (other != turn)
                busy |= other.IsShown ? other.Manners.Is : isNext && other.Kind == Speech.Moment ? Busy.NextMoment : Busy.None;
        return busy;
    }

    /// <summary>What can still be answered later, such as the call to a battle, gives way to whoever doesn't wait that long.</summary>
    private static bool IsOutwaited(Turn turn) => turn.Matter != null && turn.Until > Now + SystemPrompt.Patience
        && s_turns.Exists(other => other is { Matter: not null, IsShown: false } && other.Until < turn.Until);

    /// <summary>In its window there is something more urgent, such as the call of the team's leader, or another one of its kind.</summary>
    private static bool IsOusted(Turn turn) => turn.Window != null && s_turns.Exists(other =>
        other.IsShown && other.Window == turn.Window && (other.Kind < turn.Kind || (other.Kind == turn.Kind && !turn.IsShown)));

    private static void Try(Turn turn)
    {
        if (MayCome(turn))
            Let(turn);
    }

    private static void Let(Turn turn)
    {
        (turn.IsShown, turn.Since) = (true, Now);
        if (!turn.GoesOn)
            s_next[turn.Kind] = Now + turn.Manners.Rest;
        if (turn.Hide == null)
            turn.End();
        Run(turn, static turn => turn.Show());
    }

    private static void Retire(Turn turn)
    {
        bool wasShown = turn.IsShown;
        turn.End();
        if (wasShown)
            turn.Hide?.Invoke();
    }

    private static void SendBack(Turn turn)
    {
        var manners = turn.Manners;
        if (Now >= turn.Since + Seen && (BusyBeside(turn) & manners.EndsWith) != 0)
        {
            Retire(turn);
            return;
        }

        (turn.IsShown, turn.GoesOn) = (false, manners.GoesOn);
        turn.Left = manners.GoesOn ? turn.Left - (Now - turn.Since) : manners.Lasts;
        turn.Hide?.Invoke();
    }
}
