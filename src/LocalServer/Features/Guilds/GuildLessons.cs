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
/// Members of a guild teach one another. One asks, the other agrees, both wait for one another, and then it is played for them.
/// </summary>
internal sealed class GuildLessons : IFeature
{
    private const int Film = 28;
    private const int Listed = 20;

    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(60);

    private sealed class Count
    {
        public int Day { get; set; }
        public int Given { get; set; }
        public int Got { get; set; }
    }

    /// <summary>Whom he has asked for what, until when, and with whom he waits for the lesson.</summary>
    private sealed class Plan
    {
        public Dictionary<(Player Whom, GuildBeTeachType Kind), DateTimeOffset> Asked { get; } = [];
        public Lesson? Lesson { get; set; }
    }

    private sealed record Lesson(Player Teacher, Player Learner)
    {
        public HashSet<Player> Ready { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        On(features, CSGuildMsg.CS_GUILD_TEACH_LIST, static (player, guild, _) =>
        {
            Player[] others = [.. guild.Roles(player.World).Where(other => other != player && IsHere(other)).Take(Listed)];
            Tell(player, SCGuildMsg.SC_GUILD_TEACH_LIST,
                [.. Describe([.. others.Where(other => other.Level >= player.Level && MayTeach(other))]),
                    .. Describe([.. others.Where(other => other.Level <= player.Level && MayLearn(other))])]);
            TellCount(player);
        });
        On(features, CSGuildMsg.CS_GUILD_TEACH_REQ, Ask);
        On(features, CSGuildMsg.CS_GUILD_TEACH_ACK, Answer);
        On(features, CSGuildMsg.CS_GUILD_TEACH_READY, static (player, _, _) => Begin(player));
        features.OnReady(static player =>
        {
            if (player.Guild.Length > 0)
                TellCount(player);
        });
        features.OnLeaving(static player =>
        {
            if (player.State<Plan>().Lesson is not { } lesson)
                return;
            player.State<Plan>().Lesson = null;
            CallOff(lesson);
        });

        // Travellers are always ready for a lesson.
        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_GUILD, SCGuildMsg.SC_GUILD_TEACH_TARGET_REQ, static (traveller, request) =>
        {
            int kind = request.Int();
            traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_TEACH_ACK, new WideStr(request.Text()), kind,
                EmTeachAckResult.EM_TEACH_ACK_ACCEPT);
        });
        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_GUILD, SCGuildMsg.SC_GUILD_TEACH_PREPARE_PUSH, static (traveller, _) =>
            traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_TEACH_READY));
        features.Habits.Add("lesson", static (traveller, player) =>
        {
            if (player.Guild.Length > 0 && player.Guild == traveller.Guild)
                traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_TEACH_REQ, new WideStr(player.Name),
                    traveller.Level > player.Level ? EmTeachType.EM_TEACH_RECIVER : EmTeachType.EM_TEACH_SENDER);
        });
    }

    private static Count Today(Player player)
    {
        Count count = player.Notes<Count>();
        if (count.Day != player.World.Today)
            (count.Day, count.Given, count.Got) = (player.World.Today, 0, 0);
        return count;
    }

    private static bool MayTeach(Player player) => Today(player).Given < player.World.Constant("GuildTeachSendCount");

    private static bool MayLearn(Player player) => Today(player).Got < player.World.Constant("GuildTeachGetCount");

    private static object[] Describe(Player[] others) =>
        [others.Length,
            .. others.SelectMany(static one => (object[])[$"{one.Uid}", new WideStr(one.Name), one.Sex, one.Job, one.Level, one.Power])];

    private static void TellCount(Player player) => Tell(player, SCGuildMsg.SC_GUILD_TEACH_COUNT, Today(player).Given, Today(player).Got);

    private static void TellResult(Player player, SCGuildMsg about, EmTeachResult result, string name) =>
        Tell(player, about, result, 0, new WideStr(name));

    private static (Player Teacher, Player Learner) Roles(Player asker, Player asked, GuildBeTeachType kind) =>
        kind == GuildBeTeachType.BeSend ? (asked, asker) : (asker, asked);

    /// <summary>Why the two can't have a lesson; null when they can.</summary>
    private static EmTeachResult? Refusal(Player asker, Player? asked, GuildBeTeachType kind)
    {
        if (asked is null || asked == asker || asked.Guild != asker.Guild)
            return EM_TEACH_RESULT_NO_PLAYER;
        if (!IsHere(asked))
            return EM_TEACH_RESULT_OFFLINE;
        (Player teacher, Player learner) = Roles(asker, asked, kind);
        if (teacher.Level < learner.Level)
            return EM_TEACH_RESULT_LEVEL_LOWER;
        if (!MayTeach(teacher) || !MayLearn(learner))
            return (teacher == asker ? !MayTeach(teacher) : !MayLearn(learner))
                ? EM_TEACH_RESULT_NUM_LIMIT_SELF
                : EM_TEACH_RESULT_NUM_LIMIT;
        if (IsBusy(asker))
            return EM_TEACH_RESULT_IN_ACTIVITY_SELF;
        return IsBusy(asked) ? EM_TEACH_RESULT_IN_ACTIVITY : null;
    }

    private static bool IsBusy(Player player) =>
        player.IsDead || player.State<Plan>().Lesson is not null || player.Scene?.Run is not (null or Hall);

    /// <summary>What the other one is asked for is what he shall do.</summary>
    private static void Ask(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        GuildBeTeachType kind = (EmTeachType)request.Int() == EmTeachType.EM_TEACH_SENDER
            ? GuildBeTeachType.BeSend
            : GuildBeTeachType.BeGet;
        Player? other = player.World.Role(name);
        EmTeachResult result = Refusal(player, other, kind) ?? EM_TEACH_RESULT_SUCCEED;
        TellResult(player, SCGuildMsg.SC_GUILD_TEACH_RSP_REQUEST, result, name);
        if (result != EM_TEACH_RESULT_SUCCEED)
            return;
        player.State<Plan>().Asked[(other!, kind)] = player.World.Now + s_patience;
        Tell(other!, SCGuildMsg.SC_GUILD_TEACH_TARGET_REQ, kind, new WideStr(player.Name));
    }

    private static void Answer(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        var kind = (GuildBeTeachType)request.Int();
        bool agrees = (EmTeachAckResult)request.Int() == EmTeachAckResult.EM_TEACH_ACK_ACCEPT;
        if (player.World.Role(name) is not { } asker || !asker.State<Plan>().Asked.Remove((player, kind), out DateTimeOffset until))
        {
            if (agrees)
                TellResult(player, SCGuildMsg.SC_GUILD_TEACH_RSP_PASSIVE, EM_TEACH_RESULT_REQ_TIMEOUT, name);
            return;
        }
        if (until < player.World.Now)
            TellResult(player, SCGuildMsg.SC_GUILD_TEACH_RSP_PASSIVE, EM_TEACH_RESULT_REQ_TIMEOUT, name);
        else if (!agrees)
            TellResult(asker, SCGuildMsg.SC_GUILD_TEACH_RSP_REQUEST, EM_TEACH_RESULT_PLAYER_REFUSE, player.Name);
        else if (Refusal(player, asker, kind == GuildBeTeachType.BeSend ? GuildBeTeachType.BeGet : GuildBeTeachType.BeSend) is { } refusal)
            TellResult(player, SCGuildMsg.SC_GUILD_TEACH_RSP_PASSIVE, refusal, name);
        else
        {
            (Player teacher, Player learner) = Roles(asker, player, kind);
            Prepare(new Lesson(teacher, learner));
        }
    }

    private static void Prepare(Lesson lesson)
    {
        (Player teacher, Player learner) = lesson;
        teacher.State<Plan>().Lesson = learner.State<Plan>().Lesson = lesson;
        Tell(teacher, SCGuildMsg.SC_GUILD_TEACH_PREPARE_PUSH, new WideStr(learner.Name), learner.Sex, learner.Job, learner.Level, false);
        Tell(learner, SCGuildMsg.SC_GUILD_TEACH_PREPARE_PUSH, new WideStr(teacher.Name), teacher.Sex, teacher.Job, teacher.Level, true);
        teacher.World.After(s_patience, () => CallOff(lesson));
    }

    /// <summary>Whoever still waits for it is free again, and hears so.</summary>
    private static void CallOff(Lesson lesson)
    {
        (Player teacher, Player learner) = lesson;
        foreach (Player one in (Player[])[teacher, learner])
        {
            if (one.State<Plan>().Lesson != lesson)
                continue;
            one.State<Plan>().Lesson = null;
            TellResult(one, SCGuildMsg.SC_GUILD_TEACH_RSP_PASSIVE, EM_TEACH_RESULT_ENT_FAILED,
                one == teacher ? learner.Name : teacher.Name);
        }
    }

    private static void Begin(Player player)
    {
        if (player.State<Plan>().Lesson is not { } lesson || !lesson.Ready.Add(player) || lesson.Ready.Count < 2)
            return;
        (Player teacher, Player learner) = lesson;
        Today(teacher).Given++;
        Today(learner).Got++;
        Reward(teacher, static row => row.SendReward, ActivityKind.DAILY_ACTIVITY_TYPE_GUILDTEACH);
        Reward(learner, static row => row.GetReward, ActivityKind.DAILY_ACTIVITY_TYPE_BEGUILDTEACH);
        foreach (Player one in (Player[])[teacher, learner])
        {
            one.State<Plan>().Lesson = null;
            TellCount(one);
            Tell(one, SCGuildMsg.SC_GUILD_TEACH_PLAY_CG, Film, new WideStr(teacher.Name), new WideStr(learner.Name));
        }
    }

    private static void Reward(Player player, Func<GuildTeachRewardTpl, string> part, ActivityKind activity)
    {
        if (player.Traveller is not null)
            return;
        if (player.World.Tables.Get<GuildTeachRewardData>().GetTpl(player.Level) is { } row)
            Awards.Give(player, part(row), "guild_letter_lesson");
        Days.Done(player, activity);
    }
}
