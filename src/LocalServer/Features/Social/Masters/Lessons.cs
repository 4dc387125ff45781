using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>
/// Lessons: an apprentice does an errand, which his master may guide; then the two sit together, and both have something of it. The
/// apprentice asks for one, or the master pays for it. A master who isn't here keeps nobody from learning.
/// </summary>
internal sealed class Lessons : IFeature
{
    private const int StageColumn = 4;
    private const int Gold = 1;
    private const int Film = 41;
    private const int AsApprentice = 1;
    private const int AsMaster = 2;
    private const float Near = 40;

    // As the player reads it beside his master.
    private const int ExperienceALevel = 96;
    private const int FirstExperience = 1584;

    /// <summary>A client must know somebody before it can show him in a film.</summary>
    private static readonly TimeSpan s_greeting = TimeSpan.FromSeconds(1.5);

    /// <summary>So long a traveller is busy with one.</summary>
    private static readonly TimeSpan s_errand = TimeSpan.FromSeconds(40);

    private static readonly TimeSpan s_filmLasts = TimeSpan.FromSeconds(10);

    /// <summary>What an apprentice is doing; 0 for none.</summary>
    private sealed class Lesson
    {
        public int Errand { get; set; }

        public int Guide { get; set; }
    }

    /// <summary>Which errands apprentices have asked of a master.</summary>
    private sealed class Asked
    {
        public Dictionary<string, int> Errands { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        void On(CSMasterAprtcMsg about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, about, answer);

        features.OnNewRole(static player => player.Set(ObjPropDefine.MasterAprtcFinishTaskTimes, 0));
        features.OnNewDay(static player => player.Set(ObjPropDefine.MasterAprtcFinishTaskTimes, 0), isForAll: true);
        features.OnReady(static player =>
        {
            if (player.Notes<Asked>().Errands.Count > 0)
                Masters.Tell(player, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLYTASK_SHOW, 0);
        });
        features.OnChange(DataViewRecordNameDefine.TaskRecordId, Follow);
        features.OnStart(static world =>
        {
            // The server may have stopped while travellers were at their errands: they have done them since.
            foreach (Player apprentice in world.Roles
                .Where(static role => role.Traveller is not null && Masters.TeacherOf(role) is not null).ToArray())
            {
                if (apprentice.Notes<Lesson>().Errand is > 0 and var errand)
                    Finish(apprentice, errand);
            }
        });

        On(CSMasterAprtcMsg.CS_MASTERAPRTC_APPLY_TASK, static (player, request) => AskFor(player, request.Int()));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_APPLYTASK, ShowAsked);
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_GET_APPLYTASK, static (player, request) => Agree(player, request.Text()));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_RELEASE_TASK,
            static (player, request) => Pay(player, [.. Masters.ApprenticesOf(player).Where(IsNamed(request.Text()))], request.Int()));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_ONE_KEY_RELEASE_TASK,
            static (player, request) => Pay(player, Masters.ApprenticesOf(player), request.Int()));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_APPLAY_RELEASE_TASK, static (player, _) => AskMaster(player));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_RELIEVE_TASK, static (player, request) =>
        {
            int errand = request.Int();
            foreach (Player one in Masters.ApprenticesOf(player).Prepend(player))
                if (errand != 0 && one.Notes<Lesson>() is var lesson && (one == player ? lesson.Errand : lesson.Guide) == errand)
                    GiveUp(player, one);
        });

        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLYTASK_SHOW,
            static (traveller, _) =>
            {
                foreach (string uid in traveller.Notes<Asked>().Errands.Keys.ToArray())
                    traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, CSMasterAprtcMsg.CS_MASTERAPRTC_GET_APPLYTASK, uid);
            });
        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLAY_RELEASE_TASK,
            static (traveller, request) =>
            {
                request.Text();
                Purse.Change(traveller, Currency.Copper, traveller.World.Constant("MACopperTask"));
                traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE,
                    CSMasterAprtcMsg.CS_MASTERAPRTC_RELEASE_TASK, request.Text(), 0);
            });
    }

    /// <summary>Ends the lesson of an apprentice, if there is one. Nobody gets anything for it.</summary>
    public static void Break(Player apprentice)
    {
        Lesson lesson = apprentice.Notes<Lesson>();
        if (lesson.Errand == 0)
            return;
        (int errand, int guide) = (lesson.Errand, lesson.Guide);
        (lesson.Errand, lesson.Guide) = (0, 0);
        Quests.Quests.Withdraw(apprentice, errand);
        if (Masters.TeacherOf(apprentice) is not { } master)
            return;
        Quests.Quests.Withdraw(master, guide);
        Masters.Write(master, apprentice, Masters.ReleaseColumn, 0);
    }

    /// <summary>One of the two has had enough of it, and the other hears so.</summary>
    private static void GiveUp(Player player, Player apprentice)
    {
        Break(apprentice);
        Notices.Tell(player, "lesson_ended");
        if ((player == apprentice ? Masters.TeacherOf(player) : apprentice) is { } other)
            Notices.Tell(other, "lesson_ended_there", new WideStr(player.Name));
    }

    private static Func<Player, bool> IsNamed(string uid) => one => $"{one.Uid}" == uid;

    private static MasterarptcTaskData Errands(Player player) => player.World.Tables.Get<MasterarptcTaskData>();

    /// <summary>Why an apprentice can't have a lesson now, by the key of a text; null if he can.</summary>
    private static string? Hindrance(Player apprentice)
        => apprentice.Notes<Lesson>().Errand != 0 ? "lesson_running"
            : apprentice.Get(ObjPropDefine.MasterAprtcFinishTaskTimes, 0) >= apprentice.World.Constant("TotalRequestKongFuCount")
                ? "lesson_enough"
            : null;

    private static string? Hindrance(Player apprentice, MasterarptcTaskTpl errand)
        => Hindrance(apprentice)
            ?? (errand.NeedItemID.Length > 0 && Bag.CountOf(apprentice, errand.NeedItemID) == 0 ? "lesson_item" : null);

    private static void AskFor(Player player, int id)
    {
        if (Errands(player).Find($"{id}") is not { } errand)
            return;
        Player? master = Masters.TeacherOf(player);
        string? hindrance = master is null ? "lesson_no_master" : Hindrance(player, errand);
        if (hindrance is not null)
        {
            Notices.Tell(player, hindrance);
            return;
        }
        if (!master!.IsHere)
        {
            Begin(master!, player, errand, isPaid: false);
            return;
        }
        master!.Notes<Asked>().Errands[$"{player.Uid}"] = id;
        Notices.Tell(player, "lesson_asked", new WideStr(master.Name));
        Masters.Tell(master, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLYTASK_SHOW, 0);
    }

    private static void ShowAsked(Player player, Request request)
    {
        Dictionary<string, int> asked = player.Notes<Asked>().Errands;
        Player[] apprentices = [.. Masters.ApprenticesOf(player).Where(one => asked.ContainsKey($"{one.Uid}"))];
        foreach (string gone in asked.Keys.Except(apprentices.Select(static one => $"{one.Uid}")).ToArray())
            asked.Remove(gone);
        Masters.Tell(player, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLYTASK_SHOW,
            [1, .. apprentices.SelectMany(one => (object[])[$"{one.Uid}", new WideStr(one.Name), asked[$"{one.Uid}"]])]);
    }

    private static void Agree(Player player, string uid)
    {
        Dictionary<string, int> asked = player.Notes<Asked>().Errands;
        if (asked.Remove(uid, out int id) && Masters.ApprenticesOf(player).FirstOrDefault(IsNamed(uid)) is { } apprentice
            && Errands(player).Find($"{id}") is { } errand)
        {
            if (Hindrance(apprentice, errand) is { } hindrance)
                Notices.Tell(apprentice, hindrance);
            else
                Begin(player, apprentice, errand, isPaid: false);
        }
        Masters.Tell(player, SCMasterAprtcMsg.SC_MASTERAPRTC_GET_APPLYTASK_REFUSE, asked.Count == 0, 0, uid);
    }

    /// <summary>One price for all who can learn now.</summary>
    private static void Pay(Player master, Player[] apprentices, int currency)
    {
        Player[] free = [.. apprentices.Where(static one => Hindrance(one) is null)];
        if (free.Length == 0)
        {
            Notices.Tell(master, apprentices.Length == 1 ? $"{Hindrance(apprentices[0])}_there" : "lesson_nobody");
            return;
        }
        if (!(currency == Gold
            ? Purse.PayGold(master, master.World.Constant("MAGoldTask"))
            : Purse.Change(master, Currency.Copper, -master.World.Constant("MACopperTask"))))
        {
            Notices.Tell(master, "lesson_poor");
            return;
        }
        Days.Done(master, ActivityKind.DAILY_ACTIVITY_TYPE_PUB_MASTER_TASK);
        IReadOnlyList<MasterarptcTaskTpl> errands = Errands(master).GetAll();
        foreach (Player apprentice in free)
            Begin(master, apprentice, errands[Random.Shared.Next(errands.Count)], isPaid: true);
    }

    private static void AskMaster(Player player)
    {
        Player? master = Masters.TeacherOf(player);
        string? hindrance = master is null ? "lesson_no_master"
            : !master.IsHere ? "lesson_master_away"
            : player.Level >= WorldLevels.LevelOf(player.World) ? "lesson_too_high"
            : Hindrance(player);
        if (hindrance is not null)
        {
            Notices.Tell(player, hindrance);
            return;
        }
        Notices.Tell(player, "lesson_asked", new WideStr(master!.Name));
        Masters.Tell(master, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLAY_RELEASE_TASK, new WideStr(player.Name), $"{player.Uid}");
    }

    private static void Begin(Player master, Player apprentice, MasterarptcTaskTpl errand, bool isPaid)
    {
        if (!isPaid && errand.NeedItemID.Length > 0)
            Bag.TakeKind(apprentice, errand.NeedItemID, 1);
        master.Notes<Asked>().Errands.Remove($"{apprentice.Uid}");
        int id = int.Parse(errand.AcceptTaskID, CultureInfo.InvariantCulture);
        int guide = master.Traveller is not null ? 0
            : master.World.Tables.Get<TaskData>().GetAll()
                .Where(static quest => quest.Type == TaskType.Type.QUEST_TYPE_MASTER)
                .Select(static quest => quest.ID)
                .FirstOrDefault(one => master.Record(DataViewRecordNameDefine.TaskRecordId).Find(0, one) < 0);
        Quests.Quests.Give(apprentice, id);
        if (guide != 0)
        {
            Quests.Quests.Give(master, guide, apprentice.Name);
            Notices.Tell(master, "lesson_begins");
        }
        Lesson lesson = apprentice.Notes<Lesson>();
        (lesson.Errand, lesson.Guide) = (id, guide);
        Masters.Write(master, apprentice, Masters.ReleaseColumn, 1);
        Notices.Tell(apprentice, "lesson_begins");
        if (apprentice.IsPlayed && apprentice.Scene is not null)
            Quests.Deeds.CheckPlaces(apprentice);
        else if (apprentice.Traveller is not null)
            apprentice.World.After(s_errand, () =>
            {
                if (lesson.Errand == id)
                    Finish(apprentice, id);
            });
    }

    /// <summary>The errand is done, or the player has given it up.</summary>
    private static void Follow(Player apprentice)
    {
        if (apprentice.Notes<Lesson>().Errand is not (> 0 and var errand))
            return;
        Record quests = apprentice.Record(DataViewRecordNameDefine.TaskRecordId);
        int row = quests.Find(0, errand);
        if (row < 0)
            GiveUp(apprentice, apprentice);
        else if (quests.Get<int>(row, StageColumn) == (int)TaskStages.TASK_STAGE_FREE_SUBMIT)
            Finish(apprentice, errand);
    }

    private static void Finish(Player apprentice, int errand)
    {
        Break(apprentice);
        if (Masters.TeacherOf(apprentice) is not { } master || Errands(apprentice).Find($"{errand}") is not { } row)
            return;
        apprentice.Set(ObjPropDefine.MasterAprtcFinishTaskTimes, apprentice.Get(ObjPropDefine.MasterAprtcFinishTaskTimes, 0) + 1);
        Days.Done(apprentice, ActivityKind.DAILY_ACTIVITY_TYPE_PUB_MASTER_TASK);
        Plans.Count(apprentice, static plan => plan.Lessons++);
        if (apprentice.Traveller is not null)
            Train(apprentice);

        // Who goes together has more of it.
        bool areTogether = Teams.Teams.Of(apprentice)?.Players.Contains(master) == true;
        string award = areTogether ? $"{row.ApprenticeAward},{row.ApprenticeEAward}" : row.ApprenticeAward;
        Awards.Give(apprentice, award, "letter_lesson");
        Experience.Gain(apprentice, (ExperienceALevel * apprentice.Level) + FirstExperience);
        string thanks = areTogether ? $"{row.MasterAward},{row.MasterEAward}" : row.MasterAward;
        if (master.Traveller is null)
            Awards.Give(master, thanks, "letter_lesson");
        ShowFilm(master, apprentice);
        apprentice.World.After(s_greeting + s_filmLasts, () =>
        {
            Masters.Tell(apprentice, SCMasterAprtcMsg.SC_MASTERAPRTC_FIGHT_AWARD_SHOW, award);
            Masters.Tell(master, SCMasterAprtcMsg.SC_MASTERAPRTC_FIGHT_AWARD_SHOW, thanks);
        });
    }

    /// <summary>A traveller does for himself what else stands in his plan, and grows with each lesson.</summary>
    private static void Train(Player apprentice)
    {
        Plans.Count(apprentice, static plan => (plan.Zones, plan.Errands) = (plan.Zones + 1, plan.Errands + 1));
        apprentice.Set(ObjPropDefine.PropLevel,
            Math.Max(apprentice.Level, Math.Min(apprentice.Level + 2, apprentice.World.Constant("GraduationMinLevel"))));
        apprentice.Set(ObjPropDefine.PropBattleAbility, apprentice.Power + 300);
    }

    /// <summary>A traveller comes for it; a player sees it if he is near.</summary>
    private static void ShowFilm(Player master, Player apprentice)
    {
        (Player guest, Player host) = master.Traveller is not null ? (master, apprentice) : (apprentice, master);
        if (guest.Traveller is not null && guest.Mind is not Warrior && host.Scene is { Run: null })
        {
            guest.Follow(host);
            guest.World.After(s_greeting + s_filmLasts, () =>
            {
                if (guest.Mind is not Warrior)
                    guest.Wander();
            });
        }
        apprentice.World.After(s_greeting, () =>
        {
            Show(apprentice, master, AsApprentice);
            if (master.IsPlayed && master.Scene == apprentice.Scene && master.Place.DistanceTo(apprentice.Place) < Near)
                Show(master, apprentice, AsMaster);
        });
    }

    private static void Show(Player player, Player partner, int role)
    {
        if (player.Scene is null || player.IsDead)
            return;
        player.WatchesFilm = true;
        player.World.After(s_filmLasts, () => player.WatchesFilm = false);
        Masters.Tell(player, SCMasterAprtcMsg.SC_MASTERAPRTC_PLAYER_CG, $"{Film}", new WideStr(partner.Name), role);
    }
}
