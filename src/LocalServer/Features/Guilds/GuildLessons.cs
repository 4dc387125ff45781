/*
 * Leads two guild members through a lesson. Ask checks and records a request, Answer checks again
 * and calls PrepareLesson, and StartWhenReady counts and rewards the lesson once both have
 * reported. An open request sits in the asker's Plan, while an agreed Lesson is one object in the
 * Plans of both until it starts or is cancelled. Timers rely on this: CancelLesson touches only
 * players whose Plan still holds that very lesson. Travellers use the same requests as players,
 * but get no awards.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.EmTeachResult;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>
/// Lessons between members of a guild. One member asks, the other one agrees, and when both are ready, clients play the lesson as a
/// cutscene.
/// </summary>
internal sealed class GuildLessons : IFeature
{
    private const int CutsceneId = 28;
    private const int MaxListed = 20;

    /// <summary>
    /// Limits both the time to answer a request and the time to get ready after agreeing.
    /// </summary>
    private static readonly TimeSpan s_answerTimeout = TimeSpan.FromSeconds(60);

    /// <summary>
    /// Read this through Today, which zeroes both numbers when Day is no longer the current day.
    /// Read directly, it may still hold the numbers of an earlier day.
    /// </summary>
    private sealed class Count
    {
        public int Day { get; set; }
        public int Given { get; set; }
        public int Got { get; set; }
    }

    /// <summary>The player's open requests and when they expire, and the lesson that is about to begin.</summary>
    private sealed class Plan
    {
        /// <summary>
        /// The kind is part of the key, so a player can have two open requests to the same target,
        /// one to teach and one to learn. Repeating a request renews its time.
        /// </summary>
        public Dictionary<(Player Target, GuildBeTeachType Kind), DateTimeOffset> Asked { get; } = [];
        public Lesson? Lesson { get; set; }
    }

    /// <summary>
    /// Record equality includes the set in Ready, and sets compare by reference. Two lessons of the
    /// same pair are therefore unequal, which keeps the timer of an earlier lesson from cancelling
    /// a later one.
    /// </summary>
    private sealed record Lesson(Player Teacher, Player Learner)
    {
        /// <summary>
        /// As a set, it doesn't count a player twice who reports ready twice.
        /// </summary>
        public HashSet<Player> Ready { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        On(features, CSGuildMsg.CS_GUILD_TEACH_LIST, static (player, guild, _) =>
        {
            Player[] others = [.. guild.Roles(player.World).Where(other => other != player && IsOnline(other))];
            // Possible teachers come first, then possible learners, each list with its own count
            // and limit. A member of the same level can be in both.
            Send(player, SCGuildMsg.SC_GUILD_TEACH_LIST,
                [.. ListRows([.. others.Where(other => other.Level >= player.Level && CanTeach(other)).Take(MaxListed)]),
                    .. ListRows([.. others.Where(other => other.Level <= player.Level && CanLearn(other)).Take(MaxListed)])]);
            TellCount(player);
        });
        On(features, CSGuildMsg.CS_GUILD_TEACH_REQ, Ask);
        On(features, CSGuildMsg.CS_GUILD_TEACH_ACK, Answer);
        On(features, CSGuildMsg.CS_GUILD_TEACH_READY, static (player, _, _) => StartWhenReady(player));
        features.OnSceneLoaded(static player =>
        {
            if (player.Guild.Length > 0)
                TellCount(player);
        });
        features.OnLeaving(static player =>
        {
            if (player.State<Plan>().Lesson is not { } lesson)
                return;
            // Cleared first, so that CancelLesson skips the leaving player and notifies only the
            // partner.
            player.State<Plan>().Lesson = null;
            CancelLesson(lesson);
        });

        // Travellers accept every lesson.
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_GUILD, SCGuildMsg.SC_GUILD_TEACH_TARGET_REQ, static (traveller, request) =>
        {
            // The kind must be read before the name, as Ask sends them in that order. The
            // acknowledgement wants them the other way round.
            int kind = request.Int();
            traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_TEACH_ACK, new WideStr(request.Text()), kind,
                EmTeachAckResult.EM_TEACH_ACK_ACCEPT);
        });
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_GUILD, SCGuildMsg.SC_GUILD_TEACH_PREPARE_PUSH, static (traveller, _) =>
            traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_TEACH_READY));
        features.Travellers.Add("lesson", static (traveller, player) =>
        {
            // A traveller of level 40 facing a player of level 30 sends EM_TEACH_RECIVER, which
            // Ask turns into BeGet, so the traveller teaches. At equal levels the traveller sends
            // EM_TEACH_SENDER and learns.
            if (player.Guild.Length > 0 && player.Guild == traveller.Guild)
                traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_TEACH_REQ, new WideStr(player.Name),
                    traveller.Level > player.Level ? EmTeachType.EM_TEACH_RECIVER : EmTeachType.EM_TEACH_SENDER);
        });
    }

    private static Count Today(Player player)
    {
        Count count = player.Notes<Count>();
        // The reset happens on the first read of a new day, so it needs no event and also works
        // for roles that were away at midnight.
        if (count.Day != player.World.Today)
            (count.Day, count.Given, count.Got) = (player.World.Today, 0, 0);
        return count;
    }

    private static bool CanTeach(Player player) => Today(player).Given < player.World.Constant("GuildTeachSendCount");

    private static bool CanLearn(Player player) => Today(player).Got < player.World.Constant("GuildTeachGetCount");

    private static object[] ListRows(Player[] others) =>
        [others.Length,
            .. others.SelectMany(static other =>
                (object[])[$"{other.Uid}", new WideStr(other.Name), other.Sex, other.Career, other.Level, other.Power])];

    private static void TellCount(Player player) => Send(player, SCGuildMsg.SC_GUILD_TEACH_COUNT, Today(player).Given, Today(player).Got);

    private static void TellResult(Player player, SCGuildMsg message, EmTeachResult result, string name) =>
        Send(player, message, result, 0, new WideStr(name));

    /// <summary>
    /// The kind is seen from the asked player: with BeSend the asked one teaches, otherwise the
    /// asker does.
    /// </summary>
    private static (Player Teacher, Player Learner) RolesOf(Player asker, Player asked, GuildBeTeachType kind) =>
        kind == GuildBeTeachType.BeSend ? (asked, asker) : (asker, asked);

    /// <summary>Why the two can't have a lesson, or null.</summary>
    private static EmTeachResult? LessonRefusal(Player asker, Player? asked, GuildBeTeachType kind)
    {
        if (asked is null || asked == asker || asked.Guild != asker.Guild)
            return EM_TEACH_RESULT_NO_PLAYER;
        if (!IsOnline(asked))
            return EM_TEACH_RESULT_OFFLINE;
        (Player teacher, Player learner) = RolesOf(asker, asked, kind);
        // Equal levels are allowed. A teacher of level 29 can't teach a learner of level 30.
        if (teacher.Level < learner.Level)
            return EM_TEACH_RESULT_LEVEL_LOWER;
        // If the asker's own count is used up, the result is the one for the asker, even when the
        // other's is used up too.
        if (!CanTeach(teacher) || !CanLearn(learner))
            return (teacher == asker ? !CanTeach(teacher) : !CanLearn(learner))
                ? EM_TEACH_RESULT_NUM_LIMIT_SELF
                : EM_TEACH_RESULT_NUM_LIMIT;
        if (IsBusy(asker))
            return EM_TEACH_RESULT_IN_ACTIVITY_SELF;
        return IsBusy(asked) ? EM_TEACH_RESULT_IN_ACTIVITY : null;
    }

    /// <summary>
    /// A hall is the only run in which a player is free for a lesson. Players outside of any run
    /// are free as well.
    /// </summary>
    private static bool IsBusy(Player player) =>
        player.IsDead || player.State<Plan>().Lesson is not null || player.Scene?.Run is not (null or Hall);

    /// <summary>The request says whether the other player should teach or learn.</summary>
    private static void Ask(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        GuildBeTeachType kind = (EmTeachType)request.Int() == EmTeachType.EM_TEACH_SENDER
            ? GuildBeTeachType.BeSend
            : GuildBeTeachType.BeGet;
        Player? other = player.World.Role(name);
        EmTeachResult result = LessonRefusal(player, other, kind) ?? EM_TEACH_RESULT_SUCCEED;
        // The asker learns the result in either case. The other player hears of the request only
        // if it succeeds.
        TellResult(player, SCGuildMsg.SC_GUILD_TEACH_RSP_REQUEST, result, name);
        if (result != EM_TEACH_RESULT_SUCCEED)
            return;
        // Answer accepts only requests that it finds here, so this is stored before the other
        // player is told.
        player.State<Plan>().Asked[(other!, kind)] = player.World.Now + s_answerTimeout;
        Send(other!, SCGuildMsg.SC_GUILD_TEACH_TARGET_REQ, kind, new WideStr(player.Name));
    }

    private static void Answer(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        var kind = (GuildBeTeachType)request.Int();
        bool agrees = (EmTeachAckResult)request.Int() == EmTeachAckResult.EM_TEACH_ACK_ACCEPT;
        // Remove takes the request out whatever the answer is, so a second answer finds nothing.
        // Refusing a request that no longer exists needs no message, but agreeing to one does.
        if (player.World.Asker(name) is not { } asker || !asker.State<Plan>().Asked.Remove((player, kind), out DateTimeOffset until))
        {
            if (agrees)
                TellResult(player, SCGuildMsg.SC_GUILD_TEACH_RSP_PASSIVE, EM_TEACH_RESULT_REQ_TIMEOUT, name);
            return;
        }
        // The refusal check runs again because levels, counts and activities may have changed
        // since the request. It now treats the answering player as the asker, so the kind is
        // flipped to keep the same teacher: if A asked B with BeSend, B teaches, and checking B
        // against A with BeGet again makes B the teacher.
        if (until < player.World.Now)
            TellResult(player, SCGuildMsg.SC_GUILD_TEACH_RSP_PASSIVE, EM_TEACH_RESULT_REQ_TIMEOUT, name);
        else if (!agrees)
            TellResult(asker, SCGuildMsg.SC_GUILD_TEACH_RSP_REQUEST, EM_TEACH_RESULT_PLAYER_REFUSE, player.Name);
        else if (LessonRefusal(player, asker,
                kind == GuildBeTeachType.BeSend ? GuildBeTeachType.BeGet : GuildBeTeachType.BeSend) is { } refusal)
            TellResult(player, SCGuildMsg.SC_GUILD_TEACH_RSP_PASSIVE, refusal, name);
        else
        {
            (Player teacher, Player learner) = RolesOf(asker, player, kind);
            PrepareLesson(new Lesson(teacher, learner));
        }
    }

    private static void PrepareLesson(Lesson lesson)
    {
        (Player teacher, Player learner) = lesson;
        // Both plans hold the same object, and from here on IsBusy reports both players as busy.
        teacher.State<Plan>().Lesson = learner.State<Plan>().Lesson = lesson;
        Send(teacher, SCGuildMsg.SC_GUILD_TEACH_PREPARE_PUSH, new WideStr(learner.Name), learner.Sex, learner.Career, learner.Level, false);
        Send(learner, SCGuildMsg.SC_GUILD_TEACH_PREPARE_PUSH, new WideStr(teacher.Name), teacher.Sex, teacher.Career, teacher.Level, true);
        // The timer isn't stopped when the lesson starts. By then the plans no longer hold this
        // lesson, so CancelLesson does nothing.
        teacher.World.After(s_answerTimeout, () => CancelLesson(lesson));
    }

    /// <summary>Cancels a lesson that hasn't begun, and notifies those who wait for it.</summary>
    private static void CancelLesson(Lesson lesson)
    {
        (Player teacher, Player learner) = lesson;
        foreach (Player player in (Player[])[teacher, learner])
        {
            // Skips a player who has left, or whose plan is empty or holds another lesson by now.
            if (player.State<Plan>().Lesson != lesson)
                continue;
            player.State<Plan>().Lesson = null;
            TellResult(player, SCGuildMsg.SC_GUILD_TEACH_RSP_PASSIVE, EM_TEACH_RESULT_ENT_FAILED,
                player == teacher ? learner.Name : teacher.Name);
        }
    }

    private static void StartWhenReady(Player player)
    {
        // Ready.Add both records the player and detects a repeated report. The first of the two
        // players stops at the count, and the second one goes on.
        if (player.State<Plan>().Lesson is not { } lesson || !lesson.Ready.Add(player) || lesson.Ready.Count < 2)
            return;
        (Player teacher, Player learner) = lesson;
        // Counted only now, so a lesson that was cancelled uses up nobody's daily number.
        Today(teacher).Given++;
        Today(learner).Got++;
        GiveAwards(teacher, static row => row.SendReward, ActivityKind.DAILY_ACTIVITY_TYPE_GUILDTEACH);
        GiveAwards(learner, static row => row.GetReward, ActivityKind.DAILY_ACTIVITY_TYPE_BEGUILDTEACH);
        foreach (Player participant in (Player[])[teacher, learner])
        {
            // Frees the player for another lesson, and turns the pending timer into a no-op.
            participant.State<Plan>().Lesson = null;
            TellCount(participant);
            Send(participant, SCGuildMsg.SC_GUILD_TEACH_PLAY_CG, CutsceneId, new WideStr(teacher.Name), new WideStr(learner.Name));
        }
    }

    private static void GiveAwards(Player player, Func<GuildTeachRewardTpl, string> part, ActivityKind activity)
    {
        // Travellers get neither the award nor the activity, though StartWhenReady has already
        // counted the lesson for them.
        if (player.Traveller is not null)
            return;
        // Without a row for the level there is no award, but the activity still counts.
        if (player.World.Tables.Get<GuildTeachRewardData>().GetTpl(player.Level) is { } row)
            Awards.Give(player, part(row), "guild_letter_lesson");
        DailyProgress.CountActivity(player, activity);
    }
}
