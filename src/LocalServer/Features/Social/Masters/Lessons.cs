/*
 * Runs a lesson from its request to its award. Begin starts it, after an apprentice's request
 * (RequestLesson, then Approve if the master can answer) or after a master's payment (BuyLessons).
 * The running lesson is a Lesson in the apprentice's notes, where an Errand other than 0 means
 * that it runs. Changes of the apprentice's task record lead to CheckQuest, which calls Finish or
 * GiveUp; travellers reach Finish by a timer. Both ways pass through Cancel, which clears the
 * state and removes the quests of apprentice and master. Open requests wait in the Asked notes of
 * the master.
 */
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
/// Lessons: an apprentice does a quest, guided by the master. Afterwards there is a cutscene, and players get awards. The apprentice asks
/// for a lesson, or the master pays for it.
/// </summary>
internal sealed class Lessons : IFeature
{
    /// <summary>
    /// The column of the task record that CheckQuest compares with the stages of TaskStages.
    /// </summary>
    private const int StageColumn = 4;
    /// <summary>
    /// The client's choice to pay with gold. BuyLessons takes copper for every other number.
    /// </summary>
    private const int GoldCurrency = 1;
    private const int CutsceneId = 41;
    private const int ApprenticeInCutscene = 1;
    private const int MasterInCutscene = 2;
    private const float MaxDistanceToCutscene = 40;

    // Clients show the amount, so SubMasterPanel has the same numbers.
    private const int ExperiencePerLevel = 96;
    /// <summary>
    /// With 96 per level, an apprentice of level 10 gets 96 * 10 + 1584 = 2544.
    /// </summary>
    private const int BaseExperience = 1584;

    /// <summary>Clients must have received a role before they can show it in a cutscene.</summary>
    private static readonly TimeSpan s_cutsceneDelay = TimeSpan.FromSeconds(1.5);

    /// <summary>
    /// Travellers don't play the quest; their lesson is finished when this time is over.
    /// </summary>
    private static readonly TimeSpan s_travellerQuestDuration = TimeSpan.FromSeconds(40);

    private static readonly TimeSpan s_cutsceneDuration = TimeSpan.FromSeconds(10);

    /// <summary>The apprentice's quest, and that of the master; 0 for none.</summary>
    private sealed class Lesson
    {
        /// <summary>
        /// Begin stores the quest's id from AcceptTaskID here, and Finish looks up the row of the
        /// lesson by the same number. So the key of a row must equal its AcceptTaskID, or the
        /// lesson ends without awards.
        /// </summary>
        public int Errand { get; set; }

        /// <summary>
        /// Also 0 during a lesson, if the master is a traveller or already has all the quests of
        /// this type.
        /// </summary>
        public int Guide { get; set; }
    }

    /// <summary>The lessons that apprentices have asked this master for, by the ids of the apprentices.</summary>
    private sealed class Asked
    {
        /// <summary>
        /// The value is the id of the wanted lesson. There is one entry per apprentice, so a new
        /// request replaces the earlier one.
        /// </summary>
        public Dictionary<string, int> Errands { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        void On(CSMasterAprtcMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, message, handler);

        features.OnNewRole(ResetCount);
        features.OnNewDay(ResetCount);

        // Also for apprentices who are offline, since their master can pay for a lesson.
        features.OnStart(static world => world.EveryDay(TimeOnly.MinValue, () =>
        {
            foreach (Player role in world.Roles)
                ResetCount(role);
        }));
        features.OnEntering(RemoveLostGuides);
        features.OnSceneLoaded(static player =>
        {
            // Tells a master again about open requests after a scene has loaded, since the first
            // message came when the request was made.
            if (player.Notes<Asked>().Errands.Count > 0)
                Masters.Send(player, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLYTASK_SHOW, 0);
        });
        features.OnChanged(DataViewRecordNameDefine.TaskRecordId, CheckQuest);
        // The master's quest was given with the apprentice's name, so it must follow when the name
        // changes.
        features.OnChanged(ObjPropDefine.PropName, static apprentice =>
        {
            if (Masters.MasterOf(apprentice) is { } master)
                Quests.Quests.SetPartner(master, apprentice.Notes<Lesson>().Guide, apprentice.Name);
        });
        // The timer from Begin exists only in memory. Without this step Errand would stay set, and
        // Refusal would turn down further lessons as "lesson_running".
        features.OnStart(static world =>
        {
            // Finishes the lessons of travellers that were running when the server stopped.
            foreach (Player apprentice in world.Roles
                .Where(static role => role.Traveller is not null && Masters.MasterOf(role) is not null).ToArray())
            {
                if (apprentice.Notes<Lesson>().Errand is > 0 and var errand)
                    Finish(apprentice, errand);
            }
        });

        On(CSMasterAprtcMsg.CS_MASTERAPRTC_APPLY_TASK, static (player, request) => RequestLesson(player, request.Int()));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_APPLYTASK, ShowRequests);
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_GET_APPLYTASK, static (player, request) => Approve(player, request.Text()));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_RELEASE_TASK,
            static (player, request) => BuyLessons(player, [.. Masters.ApprenticesOf(player).Where(HasUid(request.Text()))],
                request.Int()));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_ONE_KEY_RELEASE_TASK,
            static (player, request) => BuyLessons(player, Masters.ApprenticesOf(player), request.Int()));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_APPLAY_RELEASE_TASK, static (player, _) => RequestPaidLesson(player));
        On(CSMasterAprtcMsg.CS_MASTERAPRTC_RELIEVE_TASK, static (player, request) =>
        {
            int errand = request.Int();
            // The client sends only a quest id. It is an Errand if the player is the apprentice,
            // and a Guide if the player is the master, so the player's own lesson is compared by
            // one and those of the apprentices by the other. Without the test for 0, an id of 0
            // would match everyone who has no lesson.
            foreach (Player apprentice in Masters.ApprenticesOf(player).Prepend(player))
                if (errand != 0 && apprentice.Notes<Lesson>() is var lesson
                    && (apprentice == player ? lesson.Errand : lesson.Guide) == errand)
                    GiveUp(player, apprentice);
        });

        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLYTASK_SHOW,
            static (traveller, _) =>
            {
                // Approves every open request. The keys are copied first because Approve removes
                // entries from the dictionary.
                foreach (string uid in traveller.Notes<Asked>().Errands.Keys.ToArray())
                    traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, CSMasterAprtcMsg.CS_MASTERAPRTC_GET_APPLYTASK, uid);
            });
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_MASTER_APRTC, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLAY_RELEASE_TASK,
            static (traveller, request) =>
            {
                // Skips the apprentice's name, which RequestPaidLesson sends before the uid. The
                // next call of Text then reads the uid.
                request.Text();
                // Gives the traveller the exact price that BuyLessons takes for the request below,
                // where currency 0 means copper.
                Purse.Change(traveller, Currency.Copper, traveller.World.Constant("MACopperTask"));
                traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE,
                    CSMasterAprtcMsg.CS_MASTERAPRTC_RELEASE_TASK, request.Text(), 0);
            });
    }

    /// <summary>Ends an apprentice's lesson, if there is one, without any award.</summary>
    public static void Cancel(Player apprentice)
    {
        // Callers needn't check whether a lesson is running. Without a master, only the
        // apprentice's side is cleared.
        Lesson lesson = apprentice.Notes<Lesson>();
        if (lesson.Errand == 0)
            return;
        (int errand, int guide) = (lesson.Errand, lesson.Guide);
        (lesson.Errand, lesson.Guide) = (0, 0);
        // The fields are set to 0 before this because removing the quest changes the task record,
        // which CheckQuest listens to. With Errand still set, it would find the quest missing and
        // treat the lesson as given up.
        Quests.Quests.Remove(apprentice, errand);
        if (Masters.MasterOf(apprentice) is not { } master)
            return;
        Quests.Quests.Remove(master, guide);
        Masters.SetForBoth(master, apprentice, Masters.LessonColumn, 0);
    }

    /// <summary>Ends the lesson because the master or the apprentice has given up, and tells the other.</summary>
    private static void GiveUp(Player player, Player apprentice)
    {
        Cancel(apprentice);
        Notices.Show(player, "lesson_ended");
        // The other one is the master if the apprentice gives up, otherwise the apprentice. No
        // second notice is shown if the apprentice has no master.
        if ((player == apprentice ? Masters.MasterOf(player) : apprentice) is { } other)
            Notices.Show(other, "lesson_ended_there", new WideStr(player.Name));
    }

    /// <summary>
    /// The number of lessons finished since the last reset, which Refusal compares with the daily
    /// limit.
    /// </summary>
    private static void ResetCount(Player apprentice) => apprentice.Set(ObjPropDefine.MasterAprtcFinishTaskTimes, 0);

    /// <summary>Removes the master's quests for apprentices who have deleted their role during a lesson.</summary>
    private static void RemoveLostGuides(Player master)
    {
        // The guides still in use. Quests of this type that no present apprentice's lesson refers
        // to are removed: if the type has quests 1, 2 and 3 and one apprentice has Guide 2, then 1
        // and 3 go.
        int[] guides = [.. Masters.ApprenticesOf(master).Select(static apprentice => apprentice.Notes<Lesson>().Guide)];
        foreach (Task quest in GuideQuests(master.World).Where(quest => !guides.Contains(quest.ID)))
            Quests.Quests.Remove(master, quest.ID);
    }

    /// <summary>
    /// All quests of the master type. Begin picks a free one from them, and RemoveLostGuides clears
    /// those without a lesson.
    /// </summary>
    private static IEnumerable<Task> GuideQuests(GameWorld world) =>
        world.Tables.Get<TaskData>().GetAll().Where(static quest => quest.Type == TaskType.Type.QUEST_TYPE_MASTER);

    /// <summary>
    /// Compares uids as text, in the form in which they are sent to clients. A text that isn't a
    /// uid matches nobody, so it needs no parsing.
    /// </summary>
    private static Func<Player, bool> HasUid(string uid) => role => $"{role.Uid}" == uid;

    private static MasterarptcTaskData LessonTable(Player player) => player.World.Tables.Get<MasterarptcTaskData>();

    /// <summary>The text key of the reason why the apprentice can't have a lesson now; null if there is none.</summary>
    private static string? Refusal(Player apprentice)
        => apprentice.Notes<Lesson>().Errand != 0 ? "lesson_running"
            : apprentice.Get(ObjPropDefine.MasterAprtcFinishTaskTimes, 0) >= apprentice.World.Constant("TotalRequestKongFuCount")
                ? "lesson_enough"
            : null;

    /// <summary>
    /// For lessons that the apprentice asks for, which may cost an item. Paid lessons use the other
    /// overload, as Begin takes no item for them.
    /// </summary>
    private static string? Refusal(Player apprentice, MasterarptcTaskTpl errand)
        => Refusal(apprentice)
            ?? (errand.NeedItemID.Length > 0 && Bag.CountOf(apprentice, errand.NeedItemID) == 0 ? "lesson_item" : null);

    private static void RequestLesson(Player player, int id)
    {
        if (LessonTable(player).Find($"{id}") is not { } lesson)
            return;
        Player? master = Masters.MasterOf(player);
        string? refusal = master is null ? "lesson_no_master" : Refusal(player, lesson);
        if (refusal is not null)
        {
            Notices.Show(player, refusal);
            return;
        }
        // A master who can't answer doesn't hold up the apprentice: the lesson begins without
        // approval.
        if (!master!.CanAnswer)
        {
            Begin(master!, player, lesson, isPaid: false);
            return;
        }
        // Only notes the wish. The item is taken in Begin, so the apprentice may have lost it by
        // the time the master approves, and Approve checks again.
        master!.Notes<Asked>().Errands[$"{player.Uid}"] = id;
        Notices.Show(player, "lesson_asked", new WideStr(master.Name));
        Masters.Send(master, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLYTASK_SHOW, 0);
    }

    private static void ShowRequests(Player player, Request request)
    {
        Dictionary<string, int> requests = player.Notes<Asked>().Errands;
        Player[] apprentices = [.. Masters.ApprenticesOf(player).Where(apprentice => requests.ContainsKey($"{apprentice.Uid}"))];
        // Drops requests of those who are no longer apprentices of this master, so that they don't
        // count as open in Approve's reply.
        foreach (string uid in requests.Keys.Except(apprentices.Select(static apprentice => $"{apprentice.Uid}")).ToArray())
            requests.Remove(uid);
        // The leading 1 marks a message with the list, in contrast to the 0 that only announces
        // requests. Three values follow for each apprentice: uid, name and lesson id.
        Masters.Send(player, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLYTASK_SHOW,
            [1, .. apprentices.SelectMany(apprentice =>
                (object[])[$"{apprentice.Uid}", new WideStr(apprentice.Name), requests[$"{apprentice.Uid}"]])]);
    }

    private static void Approve(Player player, string uid)
    {
        Dictionary<string, int> requests = player.Notes<Asked>().Errands;
        // The request is used up even if the lesson is then refused; the apprentice has to ask
        // again.
        if (requests.Remove(uid, out int id) && Masters.ApprenticesOf(player).FirstOrDefault(HasUid(uid)) is { } apprentice
            && LessonTable(player).Find($"{id}") is { } lesson)
        {
            if (Refusal(apprentice, lesson) is { } refusal)
                Notices.Show(apprentice, refusal);
            else
                Begin(player, apprentice, lesson, isPaid: false);
        }
        // Sent whatever the outcome, also for an unknown uid. The first value tells whether no
        // requests are left.
        Masters.Send(player, SCMasterAprtcMsg.SC_MASTERAPRTC_GET_APPLYTASK_REFUSE, requests.Count == 0, 0, uid);
    }

    /// <summary>Starts a lesson for each apprentice who can have one. The price is the same for any number.</summary>
    private static void BuyLessons(Player master, Player[] apprentices, int currency)
    {
        Player[] available = [.. apprentices.Where(static apprentice => Refusal(apprentice) is null)];
        if (available.Length == 0)
        {
            // A single apprentice gives the exact reason, such as "lesson_running_there" from
            // "lesson_running". With none or several, the reasons may differ or be missing, so the
            // notice is general.
            Notices.Show(master, apprentices.Length == 1 ? $"{Refusal(apprentices[0])}_there" : "lesson_nobody");
            return;
        }
        // Paid once, before any lesson begins, so a master who is too poor starts none of them.
        if (!(currency == GoldCurrency
            ? Purse.PayGold(master, master.World.Constant("MAGoldTask"))
            : Purse.Change(master, Currency.Copper, -master.World.Constant("MACopperTask"))))
        {
            Notices.Show(master, "lesson_poor");
            return;
        }
        // Counts once per purchase, not per apprentice.
        DailyProgress.CountActivity(master, ActivityKind.DAILY_ACTIVITY_TYPE_PUB_MASTER_TASK);
        IReadOnlyList<MasterarptcTaskTpl> lessons = LessonTable(master).GetAll();
        // Draws separately for each apprentice, so two may get the same lesson. The table must
        // have at least one row.
        foreach (Player apprentice in available)
            Begin(master, apprentice, lessons[Random.Shared.Next(lessons.Count)], isPaid: true);
    }

    private static void RequestPaidLesson(Player player)
    {
        Player? master = Masters.MasterOf(player);
        // The order matters: the master must be known to exist before CanAnswer is read. An
        // apprentice at or above the world level is refused as well.
        string? refusal = master is null ? "lesson_no_master"
            : !master.CanAnswer ? "lesson_master_away"
            : player.Level >= WorldLevels.LevelOf(player.World) ? "lesson_too_high"
            : Refusal(player);
        if (refusal is not null)
        {
            Notices.Show(player, refusal);
            return;
        }
        Notices.Show(player, "lesson_asked", new WideStr(master!.Name));
        // Nothing is stored for this request. The uid goes along so that the master's client can
        // send it back with the message that buys the lesson.
        Masters.Send(master, SCMasterAprtcMsg.SC_MASTERAPRTC_APPLAY_RELEASE_TASK, new WideStr(player.Name), $"{player.Uid}");
    }

    private static void Begin(Player master, Player apprentice, MasterarptcTaskTpl row, bool isPaid)
    {
        if (!isPaid && row.NeedItemID.Length > 0)
            Bag.TakeItems(apprentice, row.NeedItemID, 1);
        // A paid lesson also settles an open request of the same apprentice.
        master.Notes<Asked>().Errands.Remove($"{apprentice.Uid}");
        int id = int.Parse(row.AcceptTaskID, CultureInfo.InvariantCulture);
        // Takes the first quest that the master doesn't have yet, since a negative row means it
        // isn't in the record. This way lessons with several apprentices have different quests.
        // With quests 1 and 2, of which the master has 1, the result is 2; if the master has both,
        // it is 0 and the master gets neither quest nor notice.
        int guide = master.Traveller is not null ? 0
            : GuideQuests(master.World)
                .Select(static quest => quest.ID)
                .FirstOrDefault(questId => master.Record(DataViewRecordNameDefine.TaskRecordId).Find(0, questId) < 0);
        // Given while Errand is still 0, so a CheckQuest caused by this change returns at once.
        Quests.Quests.Give(apprentice, id);
        if (guide != 0)
        {
            Quests.Quests.Give(master, guide, apprentice.Name);
            Notices.Show(master, "lesson_begins");
        }
        Lesson lesson = apprentice.Notes<Lesson>();
        (lesson.Errand, lesson.Guide) = (id, guide);
        Masters.SetForBoth(master, apprentice, Masters.LessonColumn, 1);
        Notices.Show(apprentice, "lesson_begins");
        if (apprentice.IsOnline && apprentice.Scene is not null)
            Quests.Deeds.CheckPositions(apprentice);
        else if (apprentice.Traveller is not null)
            apprentice.World.After(s_travellerQuestDuration, () =>
            {
                // The lesson may have been cancelled in the meantime, or another one begun. Errand
                // then no longer equals the id, and the timer does nothing.
                if (lesson.Errand == id)
                    Finish(apprentice, id);
            });
    }

    /// <summary>Ends the lesson when its quest is done or was given up.</summary>
    private static void CheckQuest(Player apprentice)
    {
        // Runs at every change of the task record, also for players without a lesson and for other
        // quests.
        if (apprentice.Notes<Lesson>().Errand is not (> 0 and var questId))
            return;
        Record quests = apprentice.Record(DataViewRecordNameDefine.TaskRecordId);
        int row = quests.Find(0, questId);
        if (row < 0)
            GiveUp(apprentice, apprentice);
        else if (quests.Get<int>(row, StageColumn) == (int)TaskStages.TASK_STAGE_FREE_SUBMIT)
            Finish(apprentice, questId);
    }

    private static void Finish(Player apprentice, int questId)
    {
        // Comes first so that later changes of the record can't finish the same lesson again. If
        // the master or the row is missing, the lesson still ends, but without count or award.
        Cancel(apprentice);
        if (Masters.MasterOf(apprentice) is not { } master || LessonTable(apprentice).Find($"{questId}") is not { } row)
            return;
        apprentice.Set(ObjPropDefine.MasterAprtcFinishTaskTimes, apprentice.Get(ObjPropDefine.MasterAprtcFinishTaskTimes, 0) + 1);
        DailyProgress.CountActivity(apprentice, ActivityKind.DAILY_ACTIVITY_TYPE_PUB_MASTER_TASK);
        Plans.Count(apprentice, static plan => plan.Lessons++);
        if (apprentice.Traveller is not null)
            AdvanceTraveller(apprentice);

        // Both get more if they are in the same team.
        bool areTogether = Teams.Teams.Of(apprentice)?.Players.Contains(master) == true;
        // Award texts are lists separated by commas, so joining them with a comma adds the extra
        // award to the normal one.
        string award = areTogether ? $"{row.ApprenticeAward},{row.ApprenticeEAward}" : row.ApprenticeAward;
        Awards.Give(apprentice, award, "letter_lesson");
        // Reads the level after AdvanceTraveller, so a traveller's gain follows from the raised
        // level.
        Experience.Gain(apprentice, (ExperiencePerLevel * apprentice.Level) + BaseExperience);
        string masterAward = areTogether ? $"{row.MasterAward},{row.MasterEAward}" : row.MasterAward;
        if (master.Traveller is null)
            Awards.Give(master, masterAward, "letter_lesson");
        PlayCutscene(master, apprentice);
        // The awards are in the bag or a letter by now. Only their display waits for 1.5 + 10 =
        // 11.5 seconds, until the cutscene is over.
        apprentice.World.After(s_cutsceneDelay + s_cutsceneDuration, () =>
        {
            Masters.Send(apprentice, SCMasterAprtcMsg.SC_MASTERAPRTC_FIGHT_AWARD_SHOW, award);
            Masters.Send(master, SCMasterAprtcMsg.SC_MASTERAPRTC_FIGHT_AWARD_SHOW, masterAward);
        });
    }

    /// <summary>Also counts the other tasks in the plan of a traveller, and raises the traveller's level and power.</summary>
    private static void AdvanceTraveller(Player apprentice)
    {
        Plans.Count(apprentice, static plan => (plan.Zones, plan.Errands) = (plan.Zones + 1, plan.Errands + 1));
        // Adds up to two levels without passing the graduation level, and never lowers one. If
        // that were 30, level 27 would become 29, level 29 would become 30, and level 33 would
        // stay.
        apprentice.Set(ObjPropDefine.PropLevel,
            Math.Max(apprentice.Level, Math.Min(apprentice.Level + 2, apprentice.World.Constant("GraduationMinLevel"))));
        apprentice.Set(ObjPropDefine.PropBattleAbility, apprentice.Power + 300);
    }

    /// <summary>A traveller joins the player for the cutscene. A master who is a player only sees it from nearby.</summary>
    private static void PlayCutscene(Player master, Player apprentice)
    {
        (Player guest, Player host) = master.Traveller is not null ? (master, apprentice) : (apprentice, master);
        // The guest is the master if that is a traveller, otherwise the apprentice. Between two
        // players nobody is moved, since the guest must be a traveller.
        if (guest.Traveller is not null && guest.Controller is not CombatController && host.Scene is { Run: null })
        {
            guest.GoToPlayer(host);
            guest.World.After(s_cutsceneDelay + s_cutsceneDuration, () =>
            {
                // A fight may have begun during the cutscene, and the traveller must not be pulled
                // out of it.
                if (guest.Controller is not CombatController)
                    guest.ReturnToRoute();
            });
        }
        apprentice.World.After(s_cutsceneDelay, () =>
        {
            SendCutscene(apprentice, master, ApprenticeInCutscene);
            // Checked after the delay, when a traveller has joined the host, so the positions are
            // those at the start of the cutscene. Exactly 40 is already too far.
            if (master.IsOnline && master.Scene == apprentice.Scene
                && master.Position.DistanceTo(apprentice.Position) < MaxDistanceToCutscene)
                SendCutscene(master, apprentice, MasterInCutscene);
        });
    }

    private static void SendCutscene(Player player, Player partner, int role)
    {
        // Leaves the flag below untouched for players who get no cutscene.
        if (player.Scene is null || player.IsDead)
            return;
        player.WatchesCutscene = true;
        // The server ends the state by its own clock and doesn't wait for a message from the
        // client.
        player.World.After(s_cutsceneDuration, () => player.WatchesCutscene = false);
        Masters.Send(player, SCMasterAprtcMsg.SC_MASTERAPRTC_PLAYER_CG, $"{CutsceneId}", new WideStr(partner.Name), role);
    }
}
