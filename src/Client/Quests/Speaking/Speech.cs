namespace Orrin.Client.Quests;

/// <summary>
/// Kinds of things that are shown without the player's request, the most important first. <see cref="SpeechRules"/> says when each may be
/// shown.
/// </summary>
public enum Speech
{
    /// <summary>Can't wait.</summary>
    Must,

    /// <summary>Awards, and questions of other players with a short deadline.</summary>
    Award,

    /// <summary>Questions of other players or of the game.</summary>
    Question,

    /// <summary>Messages with nothing to decide.</summary>
    Notice,

    /// <summary>Windows that open by themselves.</summary>
    Window,

    /// <summary>Milestones, such as a new level. They are shown one after the other.</summary>
    Moment,

    /// <summary>Guides, and news that can wait. They are only shown in the open world, while the player controls the role.</summary>
    Lesson,

    /// <summary>Suggestions for the player's items, on a small card.</summary>
    Offer,

    /// <summary>Suggestions of players as friends. Their window would cover the next wave of a dungeon.</summary>
    Company,
}

/// <summary>
/// When each kind of speech may be shown. The queue itself decides between questions, and between requests for one window.
/// </summary>
internal sealed record SpeechRules
{
    /// <summary>
    /// The minimum time to read and answer a question. A hidden one expires this long before its deadline, and one that returns is shown
    /// for at least this long.
    /// </summary>
    public const double MinAnswerSeconds = 4;

    private const Busy
        FightOrLoading = Busy.Fight | Busy.Loading,
        Unavailable = Busy.Death | Busy.Arena | Busy.Photo,
        Occupied = FightOrLoading | Busy.Danger | Busy.Photo | Busy.Window | Busy.Urgent,
        OtherSpeech = Busy.Urgent | Busy.Question | Busy.Notice | Busy.Moment;

    private static readonly SpeechRules s_question = new()
    {
        HiddenBy = Busy.ManualFight | Busy.Loading | Unavailable | Busy.JustOpened | Busy.Moment | Busy.NextMoment,
        WaitsFor = Busy.Input | Busy.Question | Busy.Notice,
        MomentWaitSeconds = 8, MaxSeconds = SystemPrompt.AnswerSeconds, TurnSeconds = 12, Resumes = true,
        CountsAs = Busy.Question,
    };

    private static readonly SpeechRules s_offer = new()
    {
        HiddenBy = Occupied | Busy.Menu | Busy.Question | Busy.Notice | Busy.Moment,
        WaitsFor = Busy.AfterFight | Busy.AutoCombat | Busy.NextMoment | Busy.Hint,
        FirstWaitsFor = Busy.Arrival,
        QuietSeconds = 12, MaxSeconds = 20, CountsAs = Busy.Hint,
    };

    private static readonly Dictionary<Speech, SpeechRules> s_all = new()
    {
        [Speech.Must] = new() { CountsAs = Busy.Urgent },
        [Speech.Award] = new() { HiddenBy = Busy.ManualFight | Busy.Loading | Busy.Death, CountsAs = Busy.Urgent },
        [Speech.Question] = s_question,
        [Speech.Notice] = s_question with { CountsAs = Busy.Notice },
        [Speech.Window] = new()
        {
            HiddenBy = FightOrLoading,
            WaitsFor = Unavailable | Busy.Browsing | Busy.Moment | Busy.NextMoment | Busy.Input,
            MomentWaitSeconds = 8, CountsAs = Busy.Urgent,
        },
        [Speech.Moment] = new()
        {
            HiddenBy = Occupied | Busy.Menu,
            WaitsFor = Busy.AfterFight | Busy.AutoCombat | OtherSpeech,
            FirstWaitsFor = Busy.TimeLimit | Busy.Loot,
            DismissedBy = Busy.Any, QuietSeconds = 0.5, MaxSeconds = 15, Resumes = true, CountsAs = Busy.Moment,
        },
        [Speech.Lesson] = new()
        {
            HiddenBy = Occupied | Busy.Instance | Busy.AutoPlay | Busy.TimeLimit | Busy.Question | Busy.Moment,
            WaitsFor = Busy.AfterFight | Busy.NextMoment | Busy.Hint,
            FirstWaitsFor = Busy.Menu,
            QuietSeconds = 12, CooldownSeconds = 60, Resumes = true, CountsAs = Busy.Hint,
        },
        [Speech.Offer] = s_offer,
        [Speech.Company] = s_offer with { HiddenBy = s_offer.HiddenBy | Busy.Instance, DismissedBy = Busy.Window },
    };

    /// <summary>It isn't shown while the player is busy with these.</summary>
    public Busy HiddenBy { get; private init; }

    /// <summary>It also waits for these before it is shown, but isn't hidden by them.</summary>
    public Busy WaitsFor { get; private init; }

    /// <summary>It waits for these before it starts, but not before it resumes.</summary>
    public Busy FirstWaitsFor { get; private init; }

    /// <summary>If it is hidden after the player has seen it, while one of these is true, it isn't shown again.</summary>
    public Busy DismissedBy { get; private init; }

    /// <summary>How long it lets moments go first. If there are more of them, it is shown in between.</summary>
    public double MomentWaitSeconds { get; private init; } = double.PositiveInfinity;

    /// <summary>The minimum pause after another request whose kind has one, too. Requests that can't be hidden don't count.</summary>
    public double QuietSeconds { get; private init; }

    /// <summary>The minimum time between the starts of two of its kind.</summary>
    public double CooldownSeconds { get; private init; }

    /// <summary>The longest time for which it is shown at a stretch, unless the request names another one.</summary>
    public double MaxSeconds { get; private init; } = double.PositiveInfinity;

    /// <summary>How long a question may keep others waiting that expire soon. After them, it is shown again.</summary>
    public double TurnSeconds { get; private init; } = double.PositiveInfinity;

    /// <summary>Whether it is shown again without a pause and for its remaining time. Others start from the beginning.</summary>
    public bool Resumes { get; private init; }

    /// <summary>What the player is busy with while it is shown.</summary>
    public Busy CountsAs { get; private init; }

    public static SpeechRules Of(Speech kind) => s_all[kind];
}
