namespace Orrin.Client.Quests;

/// <summary>What speaks up by itself. Those above come first. When each may show stands in <see cref="Manners"/>.</summary>
public enum Speech
{
    /// <summary>What can't wait.</summary>
    Must,

    /// <summary>What he has won, and what others ask who can't wait long.</summary>
    Award,

    /// <summary>What others ask him, or the game in the same box.</summary>
    Question,

    /// <summary>What the game tells him there, with nothing to decide.</summary>
    Notice,

    /// <summary>Windows that open for him.</summary>
    Window,

    /// <summary>What he has reached. It is never lost, and several follow one another.</summary>
    Moment,

    /// <summary>How something is done, in the open world, where the player leads his role himself.</summary>
    Lesson,

    /// <summary>What he could do with his things: a card beside the world.</summary>
    Offer,

    /// <summary>Whom he could befriend: a window, which would lie over the next wave of a dungeon.</summary>
    Company,
}

/// <summary>How each kind of speech behaves. The queue has no other rules than these.</summary>
internal sealed record Manners
{
    private const Busy
        Elsewhere = Busy.Fight | Busy.Loading,
        Absent = Busy.Death | Busy.Ring | Busy.Photo,
        NoPeace = Elsewhere | Busy.Danger | Busy.Photo | Busy.Window | Busy.Urgent,
        Spoken = Busy.Urgent | Busy.Question | Busy.Notice | Busy.Moment;

    private static readonly Manners s_question = new()
    {
        GivesWayTo = Busy.OwnFight | Busy.Loading | Absent | Busy.Glance | Busy.Moment | Busy.NextMoment,
        WaitsFor = Busy.Hand | Busy.Question | Busy.Notice,
        Courtesy = 8, Lasts = SystemPrompt.Patience, GoesOn = true, Is = Busy.Question,
    };

    private static readonly Manners s_offer = new()
    {
        GivesWayTo = NoPeace | Busy.Menu | Busy.Question | Busy.Notice | Busy.Moment,
        WaitsFor = Busy.Breath | Busy.Hunt | Busy.NextMoment | Busy.Hint,
        BeginsAfter = Busy.Arrival,
        Pause = 12, Lasts = 20, Is = Busy.Hint,
    };

    private static readonly Dictionary<Speech, Manners> s_all = new()
    {
        [Speech.Must] = new() { Is = Busy.Urgent },
        [Speech.Award] = new() { GivesWayTo = Busy.OwnFight | Busy.Loading | Busy.Death, Is = Busy.Urgent },
        [Speech.Question] = s_question,
        [Speech.Notice] = s_question with { Is = Busy.Notice },
        [Speech.Window] = new()
        {
            GivesWayTo = Elsewhere,
            WaitsFor = Absent | Busy.Work | Busy.Moment | Busy.NextMoment | Busy.Hand,
            Courtesy = 8, Is = Busy.Urgent,
        },
        [Speech.Moment] = new()
        {
            GivesWayTo = NoPeace | Busy.Menu,
            WaitsFor = Busy.Breath | Busy.Hunt | Spoken,
            BeginsAfter = Busy.Clock | Busy.Find,
            EndsWith = Busy.Any, Pause = 0.5, Lasts = 15, GoesOn = true, Is = Busy.Moment,
        },
        [Speech.Lesson] = new()
        {
            GivesWayTo = NoPeace | Busy.Abroad | Busy.Led | Busy.Clock | Busy.Question | Busy.Moment,
            WaitsFor = Busy.Breath | Busy.NextMoment | Busy.Hint,
            BeginsAfter = Busy.Menu,
            Pause = 12, Rest = 60, GoesOn = true, Is = Busy.Hint,
        },
        [Speech.Offer] = s_offer,
        [Speech.Company] = s_offer with { GivesWayTo = s_offer.GivesWayTo | Busy.Abroad, EndsWith = Busy.Window },
    };

    /// <summary>What sends it back, and keeps it from coming.</summary>
    public Busy GivesWayTo { get; private init; }

    /// <summary>For what else it waits before it comes. Once there, it stays.</summary>
    public Busy WaitsFor { get; private init; }

    /// <summary>For what it waits only before its first time.</summary>
    public Busy BeginsAfter { get; private init; }

    /// <summary>Whoever has seen it and then does this has done with it. Otherwise it comes again.</summary>
    public Busy EndsWith { get; private init; }

    /// <summary>So many seconds it lets moments go first. Of a longer row, the rest comes after it.</summary>
    public double Courtesy { get; private init; } = double.PositiveInfinity;

    /// <summary>So many seconds the player has been left alone before it begins.</summary>
    public double Pause { get; private init; }

    /// <summary>So many seconds lie between two of its kind.</summary>
    public double Rest { get; private init; }

    /// <summary>So many seconds it shows at most.</summary>
    public double Lasts { get; private init; } = double.PositiveInfinity;

    /// <summary>It comes again without a pause, for the time that it had left. Others begin anew.</summary>
    public bool GoesOn { get; private init; }

    /// <summary>What it is to the others while it shows.</summary>
    public Busy Is { get; private init; }

    public static Manners Of(Speech kind) => s_all[kind];
}
