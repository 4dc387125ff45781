using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>What speaks up by itself, by when it may. Those above come first.</summary>
public enum Speech
{
    /// <summary>At once, whatever the player does.</summary>
    Must,

    /// <summary>What he has won, and what others ask who can't wait long: as soon as he doesn't fight.</summary>
    Award,

    /// <summary>
    /// What others ask him, who don't wait for long: as soon as he neither fights himself nor has just opened a window. One at a time.
    /// </summary>
    Question,

    /// <summary>Windows that open for him: as soon as he neither fights nor looks at something else.</summary>
    Window,

    /// <summary>What he has reached: likewise, and never lost. Several follow one another.</summary>
    Moment,

    /// <summary>How something is done: after a pause, and while he leads his role himself.</summary>
    Lesson,

    /// <summary>What he could do with his things: after a pause, and not as he arrives somewhere.</summary>
    Offer,
}

/// <summary>
/// The one queue of all that speaks up by itself. Who wants to be seen asks here and has no rules of his own: one comes at a time, in
/// peace, and with pauses in which the player is left alone. A fight, a talk or a window sends what is there back into the queue.
/// </summary>
public sealed class Interruptions : RoleFeature
{
    private const double Period = 0.1;
    private const double Pause = 12;
    private const double BetweenMoments = 0.5;
    private const double BetweenLessons = 60;
    private const double AfterFight = 4;
    private const float Near = 12;
    private const double Arrival = 8;
    private const double OfferLasts = 20;

    /// <summary>So long whoever asks lets the player see what he has reached. Of a longer row, the rest comes after him.</summary>
    private const double Courtesy = 8;

    /// <summary>Longer than any: its window may have been lost on its way.</summary>
    private const double MomentLasts = 15;

    /// <summary>A moment that was seen for so long doesn't come again, and neither does a window that the player has passed over.</summary>
    private const double Seen = 1.5;

    private const string Timer = nameof(Interruptions);

    private static readonly List<Turn> s_turns = [];
    private static double s_quietUntil;
    private static double s_nextMoment;
    private static double s_peaceFrom;
    private static double s_nextLesson;
    private static double s_arrivedUntil;

    /// <summary>The place of one of them in the queue.</summary>
    public sealed class Turn
    {
        private readonly PanelLogic? _own;

        internal Turn(Speech kind, Action show, Action? hide, Func<bool>? isStillTrue, PanelLogic? own, bool goesOn) =>
            (Kind, Show, Hide, IsStillTrue, _own, GoesOn) = (kind, show, hide, isStillTrue, own, goesOn);

        internal Speech Kind { get; }
        internal Action Show { get; }
        internal Action? Hide { get; }
        internal Func<bool>? IsStillTrue { get; }

        /// <summary>What kind of window it opens, if it does.</summary>
        internal Type? Window { get; set; }

        /// <summary>The window in which it shows.</summary>
        [LiveResult]
        internal PanelLogic? Own => _own.OrNull() ?? (Window == null ? null : UIManager.GetPanelScript(Window.Name));

        /// <summary>Whether it comes before its like.</summary>
        internal Func<bool>? IsFirst { get; set; }

        /// <summary>What another player asks about, and who he is, or what the game offers in the same box; others have none.</summary>
        internal string? Matter { get; set; }

        /// <summary>So long he waits; then he is told that there is no answer.</summary>
        internal double Until { get; set; } = double.PositiveInfinity;
        internal Action? Miss { get; set; }
        internal bool GoesOn { get; set; }
        internal double Since { get; set; }
        internal double Asked { get; } = Now;

        public bool IsShown { get; internal set; }
        public bool IsOver { get; internal set; }

        /// <summary>There is something new in it: it may stay as long as at its beginning.</summary>
        public void Renew() => Since = Now;

        /// <summary>Something else has taken its place, and it comes again.</summary>
        internal void GiveWay()
        {
            if (IsShown)
                SendBack(this);
        }

        /// <summary>It has gone, or isn't wanted any more.</summary>
        public void End()
        {
            if (IsOver)
                return;
            IsOver = true;
            s_turns.Remove(this);
            if (IsShown)
                KeepQuiet(this);
            IsShown = false;
        }
    }

    static Interruptions()
    {
        UIManager.Cleared += Clear;

        // A door takes away what is still on its way, too, and whoever asks there waits for an answer.
        UIManager.PanelMissed += static (window, isDropped) =>
            s_turns.FindAll(turn => isDropped && turn.Matter != null && turn.Window?.Name == window).ForEach(static turn => turn.GiveWay());
    }

    private static double Now => World.Current.Clock.RealTime;

    /// <summary>The player fights, watches or reads something: nobody should come between.</summary>
    /// <param name="beside">A window that doesn't count.</param>
    private static bool IsBusy(PanelLogic? beside) => IsMenuOpen || IsOccupied(beside);

    /// <summary>
    /// Whether there is room for what others ask, or for a whole window: it lies where offers do, and gives way to moments. Whoever stands
    /// in the ring couldn't follow them, and it would lie over the clock. Who has fallen first chooses where to rise. A moment that can
    /// only come when the player has closed his chat, or when his role has fought enough, keeps nobody waiting, and a row of them not for
    /// long.
    /// </summary>
    private static bool MayAsk(Turn turn)
    {
        // Until its turn has come, another question may lie in its window.
        var own = turn.IsShown ? turn.Own : null;
        bool isAtWindow = UIManager.IsWorldCoveredBeside(own);
        return !IsElsewhereFor(turn.Kind) && PlayerMainPanel.Get<PhotoMode>() is not { IsOn: true }
            && ObjectManager.mRole is not { Dead: true } && GameSceneManager.mode != SceneMode.Arena
            && !UIManager.IsWorldCoveredBeside(own, turn.Kind) && (isAtWindow || !IsMenuInHand(turn.Kind))
            && !s_turns.Exists(other => other.Kind == Speech.Moment
                && (other.IsShown || !(WayOut.IsOn || FightsOn || IsMenuOpen || isAtWindow || Now >= turn.Asked + Courtesy)));
    }

    /// <summary>He works in a window or in the menu, or closes it: he would answer what comes up, and mean what was there.</summary>
    private static bool IsHandAtWork =>
        UIManager.IsAnswering || (World.Current.Pointers.IsBusy && (IsMenuOpen || UIManager.IsWorldCovered));

    /// <summary>Whether a window has come by itself.</summary>
    internal static bool IsSpeaking(PanelLogic window) => s_turns.Exists(turn => turn.IsShown && turn.Own == window);

    private static bool IsOccupied(PanelLogic? beside) =>
        IsElsewhere || PhotoMode.bStartPhotoing || GameSceneManager.bInBattleGuideScene() || IsThreatened
        || UIManager.IsWorldCoveredBeside(beside);

    /// <summary>He fights, or is still on his way into a scene: there, a window would have nothing behind it.</summary>
    private static bool IsElsewhere => UIManager.IsPlayerFighting || IsLoading;

    private static bool IsLoading => UIManager.GetPanelScript<LoadingPanel>()?.IsShow() == true;

    /// <summary>In the open, a role that fights by itself goes from foe to foe, and its player has time for others.</summary>
    private static bool FightsOn => HangUpManager.Hangup && MainModes.Current == MainMode.Ordinary;

    private static bool IsElsewhereFor(Speech kind) =>
        kind == Speech.Question && FightsOn ? UIManager.IsInBattle || IsLoading : IsElsewhere;

    /// <summary>An enemy nearby is after somebody. Who has just risen doesn't fight yet, but will at once.</summary>
    private static bool IsThreatened =>
        ObjectManager.mRole is { } role && ObjectManager.CanBeAttackObjects.Exists(one => one is CNpcObject { Dead: false }
            && one.IntOf(ObjPropDefine.PropFightState, 0) != 0 && GameScene.FlatDistance(one.Position, role.Position) < Near);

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
        if (hide == null && MayCome(turn))
            Let(turn);
        return turn;
    }

    /// <summary>
    /// Asks what another player wants to know, or whether the player comes along to what goes on elsewhere. Whatever takes that away from
    /// him brings it back, until he has answered or nobody waits any more.
    /// </summary>
    /// <param name="matter">What it is about and who asks. By this it can be withdrawn.</param>
    /// <param name="until">So long somebody waits, by the world's real time; then <paramref name="miss"/> tells him.</param>
    /// <param name="show">Opens the window, which ends the turn with the answer.</param>
    /// <param name="isUrgent">It comes also into a fight or over a window.</param>
    internal static void AskFor<T>(
        string matter, double until, Action<Turn> show, Action hide, Action miss, Func<bool>? isStillTrue = null, bool isUrgent = false)
        where T : PanelLogic
    {
        Turn turn = null!;
        turn = Ask(isUrgent ? Speech.Must : Speech.Question, () => show(turn), hide, isStillTrue);
        (turn.Window, turn.Matter, turn.Until, turn.Miss) = (typeof(T), matter, until, miss);
        if (MayCome(turn))
            Let(turn);
    }

    /// <summary>Whether another player waits for an answer.</summary>
    internal static bool IsAsked(string matter) => s_turns.Exists(turn => turn.Matter == matter);

    /// <summary>What another player has asked needs no answer any more.</summary>
    internal static void Withdraw(string matter)
    {
        if (s_turns.Find(turn => turn.Matter == matter) is { } asked)
            Retire(asked);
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
        if (MayCome(turn))
            Let(turn);
        return turn;

        void Show() => UIManager.CreatePanel<T>(window => call?.Invoke(window));

        bool IsWanted() => isStillTrue?.Invoke() != false && (!turn.IsShown || UIManager.HasPanel<T>() || UIManager.IsAwaited<T>());
    }

    public override void OnReady()
    {
        Role.Changes(ObjPropDefine.PropFightState).Add(this, static _ => s_peaceFrom = Now + AfterFight);
        Role.Changes(ObjPropDefine.PropDead).Add(this, static _ => s_peaceFrom = Now + AfterFight);
        s_arrivedUntil = Now + Arrival;
        if (s_turns.Count > 0)
            TimerManager.AddTimerRepeat(Timer, Period, static _ => Advance());
    }

    private static void Clear()
    {
        // Whoever holds a turn would wait for it in the next account, too.
        foreach (var turn in s_turns)
            (turn.IsShown, turn.IsOver) = (false, true);
        s_turns.Clear();
        s_quietUntil = s_nextMoment = s_peaceFrom = s_nextLesson = 0;
        // Until the role is ready.
        s_arrivedUntil = double.PositiveInfinity;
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
        if (FindRoadTool.IsArriving(Arrival))
            s_arrivedUntil = Math.Max(s_arrivedUntil, Now + Arrival);
        foreach (var turn in s_turns.ToArray())
            Run(turn, Follow);

        if (s_turns
            .Where(static turn => !turn.IsShown && MayCome(turn) && !IsWindowTaken(turn))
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
        if (turn.IsStillTrue?.Invoke() == false || (turn.IsShown && Now >= turn.Since + LongestOf(turn.Kind)))
        {
            Retire(turn);
        }
        else if (Now >= turn.Until)
        {
            Retire(turn);
            turn.Miss?.Invoke();
        }
        else if (turn.IsShown && !MayStay(turn))
        {
            SendBack(turn);
        }
    }

    private static double LongestOf(Speech kind) => kind switch
    {
        Speech.Offer => OfferLasts,
        Speech.Moment => MomentLasts,
        _ => double.PositiveInfinity,
    };

    private static void Let(Turn turn)
    {
        (turn.IsShown, turn.Since) = (true, Now);
        if (turn.Kind == Speech.Lesson && !turn.GoesOn)
            s_nextLesson = Now + BetweenLessons;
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
        if ((turn.Kind == Speech.Moment || IsDeclined(turn)) && Now >= turn.Since + Seen)
        {
            Retire(turn);
            return;
        }

        (turn.IsShown, turn.GoesOn) = (false, turn.Kind != Speech.Offer);
        turn.Hide?.Invoke();
    }

    /// <summary>
    /// A door takes all windows away. What he has won comes again behind it: the player hasn't closed it. A window for more than that may
    /// have led him through the door itself.
    /// </summary>
    internal static void StepBack() => s_turns.FindAll(static turn => turn is { Window: not null, Kind: Speech.Award })
        .ForEach(static turn => turn.GiveWay());

    /// <summary>The game itself needs a window in which somebody else asks.</summary>
    internal static void ClearFor(Type window) => s_turns.FindAll(turn => turn.Window == window).ForEach(static turn => turn.GiveWay());

    private static void KeepQuiet(Turn turn)
    {
        // What ends as it comes, such as a card, keeps the others waiting as long as its window is there.
        if (turn.Kind < Speech.Moment || turn.Hide == null)
            return;
        s_quietUntil = Now + Pause;
        s_nextMoment = Now + BetweenMoments;
    }

    /// <summary>Whoever opens something else over an offer doesn't want it.</summary>
    private static bool IsDeclined(Turn turn) =>
        turn is { Kind: Speech.Offer, Window: not null } && UIManager.IsWorldCoveredBeside(turn.Own);

    private static bool MayStay(Turn turn) => turn.Kind switch
    {
        Speech.Must => true,
        // What the player opens there himself lies above it.
        Speech.Award or Speech.Window => !IsElsewhere,
        Speech.Question => MayAsk(turn) && !IsOutwaited(turn) && !IsWindowTaken(turn),
        Speech.Lesson => HasPeace(turn) && MayLearn && !IsDisplaced,
        // A card lies beside the world. A window would lie over the next wave of a dungeon.
        Speech.Offer => HasPeace(turn) && !IsDisplaced && (turn.Window == null || MainModes.Current == MainMode.Ordinary),
        _ => HasPeace(turn),
    };

    private static bool MayCome(Turn turn) => turn.Kind switch
    {
        Speech.Must => true,
        // Who has fallen first chooses where to rise.
        Speech.Award => !IsElsewhere && ObjectManager.mRole is not { Dead: true } && !IsWindowTaken(turn),
        Speech.Question => MayStay(turn) && !IsHandAtWork && !UIManager.IsOpening
            && !s_turns.Exists(static other => other is { IsShown: true, Kind: Speech.Question }),
        Speech.Window => MayAsk(turn) && !IsHandAtWork && !UIManager.IsOpening,
        _ => MayStay(turn) && IsAlone(turn) && Now >= s_peaceFrom && (turn.GoesOn || IsTime(turn.Kind)),
    };

    /// <summary>What can still be answered later, such as the call to a battle, gives way to whoever doesn't wait that long.</summary>
    private static bool IsOutwaited(Turn turn) => turn.Until > Now + SystemPrompt.Patience
        && s_turns.Exists(other => other is { Kind: Speech.Question, IsShown: false } && other.Until < turn.Until);

    /// <summary>Another one shows there, such as the first of two awards, or wants to at once, such as the leader of the team.</summary>
    private static bool IsWindowTaken(Turn turn) =>
        turn.Window != null && s_turns.Exists(other => other != turn && other.IsShown && other.Window == turn.Window);

    /// <summary>Nothing more important is there. A lesson that leads through the menu goes on in it.</summary>
    private static bool HasPeace(Turn turn) => !(turn.Kind == Speech.Lesson ? IsOccupied(turn.Own) : IsBusy(turn.Own))
        && !s_turns.Exists(static other => other is { IsShown: true, Kind: Speech.Must });

    /// <summary>
    /// A moment has the stage, and waits for nothing that lies there until the player takes notice of it. The questions of others lie where
    /// offers do, and the same key accepts them.
    /// </summary>
    private static bool IsDisplaced => s_turns.Exists(static other => other is { IsShown: true, Kind: Speech.Moment or Speech.Question });

    /// <summary>One speaks at a time. A moment displaces offers and questions, and they wait for the next one.</summary>
    private static bool IsAlone(Turn turn) => turn.Kind == Speech.Moment
        ? !s_turns.Exists(static other => other is { IsShown: true, Kind: <= Speech.Moment })
        : !s_turns.Exists(static other => other.IsShown || (other.Kind == Speech.Moment && !IsMenuOpen && !WayOut.IsOn));

    /// <summary>Lessons are about the open world, where the player leads his role himself.</summary>
    private static bool MayLearn =>
        MainModes.Current == MainMode.Ordinary && !FindRoadTool.isAutoMoving && !HangUpManager.Hangup && !WayOut.IsOn;

    /// <summary>Whoever is about to choose something there would press on what comes up.</summary>
    private static bool IsMenuOpen => UIManager.GetPanelScript<PlayerMainPanel>() is { showingFunction: true };

    /// <summary>It may stay open for long. Only those who don't wait for long come up beside it then, as over windows.</summary>
    private static bool IsMenuInHand(Speech kind) =>
        kind == Speech.Question ? UIManager.GetPanelScript<PlayerMainPanel>() is { IsChoosing: true } : IsMenuOpen;

    /// <summary>The player looks at his hands, or at what he has just found.</summary>
    private static bool IsWatching =>
        PlayerMainPanel.Get<GatherBlock>()?.IsBusy == true || UIManager.GetPanelScript<ItemPickPanel>() is { IsTelling: true };

    private static bool IsTime(Speech kind) => kind switch
    {
        // Where the player's time runs out, it would lie over the clock.
        Speech.Moment => Now >= s_nextMoment && !WayOut.IsOn && !IsWatching,
        Speech.Lesson => Now >= s_quietUntil && Now >= s_nextLesson && !IsMenuOpen,
        _ => Now >= s_quietUntil && Now >= s_arrivedUntil,
    };
}
