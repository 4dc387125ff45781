using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.TASK_CLIENT_SECOND;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>
/// A player's quests, which are defined by the game's tables. Main quests follow one another, many others are taken from NPCs. Features
/// such as <see cref="Deeds"/> count their progress.
/// </summary>
internal sealed class Quests : IFeature
{
    private const int Doing = 1;
    private const int Done = 2;
    private const string NoNpc = "N";

    /// <summary>
    /// The daily limit for spying quests, for night hunts, and for each guild quest. All guild quests together are limited by
    /// <see cref="DailyActivityData"/>.
    /// </summary>
    internal const int MaxPerDay = 5;

    /// <summary>Generous, as clients only send the position of their role now and then.</summary>
    private const float NpcDistance = 15;

    private const int StatusColumn = 1, ProgressColumn = 2, TotalColumn = 3, StageColumn = 4, PartnerColumn = 6;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(OfferMainQuest);

        // The tables may have changed.
        features.OnEntering(UpdateToTables);
        features.OnNewDay(ResetRepeated);
        features.OnChanged(TaskRecordId, static player =>
            player.Set(ObjPropDefine.MainStepID,
                Running(player).FirstOrDefault(static quest => quest.Type == TaskType.Type.QUEST_TYPE_MAIN)?.ID ?? 0));
        On(CLIENT_QUEST_SUB_ACTIVE, (player, request) => Take(player, request.Int()));
        On(CLIENT_QUEST_ACCEPT_BYNPC, (player, request) => TakeFrom(player, request.Text()));
        On(CLIENT_QUEST_SUB_ACCEPT_FIXED_TASK, (player, request) => TakeChallenge(player, request.Int()));
        On(CLIENT_QUEST_SUB_ACCEPT, (player, request) => TakeAny(player, (TaskType.Type)request.Int()));
        On(CLIENT_QUEST_SUB_SUBMIT, (player, request) => HandIn(player, request.Int()));
        On(CLIENT_QUEST_SUB_GIVEUP, (player, request) => GiveUp(player, request.Int()));
        On(CLIENT_QUEST_SUB_DETAIL_INFO_REQ, SendCount);

        // These need no answer.
        On(CLIENT_QUEST_SUB_AUTO_WALK, static (_, _) => { });
        On(CLIENT_QUEST_SUB_SWITCH_GROUP, static (_, _) => { });
        On(CLIENT_QUEST_SUB_SWITCH_SCENE, static (_, _) => { });

        void On(TASK_CLIENT_SECOND message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, message, handler);
    }

    /// <summary>The first quest of this type in the player's list, or null.</summary>
    public static Task? TakenOf(Player player, TaskType.Type type) =>
        player.Record(TaskRecordId).Rows.Select(row => Find(player, (int)row[0])).FirstOrDefault(quest => quest?.Type == type);

    /// <summary>The quests that the player is doing.</summary>
    public static Task[] Running(Player player)
    {
        Record rows = player.Record(TaskRecordId);
        return [.. Enumerable.Range(0, rows.Count).Where(row => rows.Get<int>(row, StageColumn) == (int)TaskStages.TASK_STAGE_ACTIVE)
            .Select(row => Find(player, rows.Get<int>(row, 0))).OfType<Task>()];
    }

    internal static int ProgressOf(Player player, int id) =>
        int.Parse(player.Record(TaskRecordId).ValueOf(id, ProgressColumn, "0"), CultureInfo.InvariantCulture);

    /// <summary>Adds progress to a quest, which may complete it.</summary>
    public static void Advance(Player player, Task quest, int steps = 1)
    {
        Record rows = player.Record(TaskRecordId);
        int row = rows.Find(0, quest.ID);
        if (row < 0 || steps <= 0 || rows.Get<int>(row, StageColumn) != (int)TaskStages.TASK_STAGE_ACTIVE)
            return;
        int total = Math.Max(quest.Count, 1);
        int done = Math.Min(int.Parse(rows.Get<string>(row, ProgressColumn), CultureInfo.InvariantCulture) + steps, total);
        rows.Set(row, ProgressColumn, $"{done}");
        if (done < total)
            return;
        rows.Set(row, StatusColumn, Done);
        if (quest.CG > 0 && quest.CriteriaType != TaskType.SubType.CRITERIA_TYPE_PLAY_CG)
            QuestCutscenes.Show(player, quest.ID);
        rows.Set(row, StageColumn, (int)(quest.SubmitTaskNpc.Length > 0 ? TaskStages.TASK_STAGE_SUBMIT
            : TaskStages.TASK_STAGE_FREE_SUBMIT));
        if (quest.AutoSubmit == 1)
            HandIn(player, quest.ID);
    }

    /// <summary>Gives the player a quest, and starts the pathfinder.</summary>
    public static void GiveAndLead(Player player, int id)
    {
        Give(player, id);
        Lead(player, id);
    }

    /// <summary>Gives the player a quest. One that is running already starts again.</summary>
    /// <param name="partner">The apprentice's name, for the quest of a master.</param>
    public static void Give(Player player, int id, string partner = "")
    {
        Remove(player, id);
        Add(player, Find(player, id)!, TaskStages.TASK_STAGE_ACTIVE, partner);
    }

    /// <summary>Changes the apprentice's name in the quest of a master.</summary>
    public static void SetPartner(Player player, int id, string partner)
    {
        Record rows = player.Record(TaskRecordId);
        if (rows.Find(0, id) is >= 0 and var row)
            rows.Set(row, PartnerColumn, partner);
    }

    /// <summary>Removes a quest without counting it as done.</summary>
    public static void Remove(Player player, int id)
    {
        Record rows = player.Record(TaskRecordId);
        if (rows.Find(0, id) is >= 0 and var row)
            rows.RemoveAt(row);
    }

    /// <summary>Gives up all quests of these types.</summary>
    public static void GiveUp(Player player, params TaskType.Type[] kinds)
    {
        foreach (object[] row in player.Record(TaskRecordId).Rows.ToArray())
            if (Find(player, (int)row[0]) is { } quest && kinds.Contains(quest.Type))
                GiveUp(player, quest.ID);
    }

    /// <summary>Removes a quest, and counts it as done.</summary>
    public static void Finish(Player player, int id)
    {
        Remove(player, id);
        if (!HasDone(player, id))
            player.Record(TaskCompleteRecordId).Add(id);
    }

    /// <summary>Continues the main story at a quest, as if all before it were done. The player loses all other quests.</summary>
    public static void JumpTo(Player player, int id)
    {
        foreach (string record in (string[])[TaskRecordId, TaskCompleteRecordId, TaskAcceptRecordName])
            player.Record(record).Clear();
        CompleteAllBefore(player, id);
        OfferMainQuest(player);
    }

    /// <summary>Whether the player is within this distance of a target position, in its scene.</summary>
    public static bool IsAt(Player player, string positionId, float distance = NpcDistance) =>
        player.World.Tables.Get<TargetPositionData>().Find(positionId) is { } target
            && player.Scene?.Number == int.Parse(target.SceneID, CultureInfo.InvariantCulture)
            && player.Position.DistanceTo(new Position(target.position.X, 0, target.position.Z, 0)) <= distance;

    /// <summary>Whether the player has reached the goal of a quest in the current scene.</summary>
    public static bool IsGoalReached(Player player, int id)
    {
        Record rows = player.Record(TaskRecordId);
        return Find(player, id)?.Scene == $"{player.Scene?.Number}"
            && (HasDone(player, id) || (rows.Find(0, id) is >= 0 and int row && rows.Get<int>(row, StatusColumn) == Done));
    }

    private static Task? Find(Player player, int id) => player.World.Tables.Get<TaskData>().Find(id);

    private static bool HasDone(Player player, int quest) =>
        quest == Task.NoPreviousTask || player.Record(TaskCompleteRecordId).Find(0, quest) >= 0;

    /// <summary>
    /// Adapts the player's quests to the current tables. Counts everything as done that now comes before a quest which the player has
    /// taken. Removes quests and offers that no longer fit.
    /// </summary>
    private static void UpdateToTables(Player player)
    {
        Record rows = player.Record(TaskRecordId);
        foreach (int id in rows.Rows
            .Where(static row => !IsOffered(row))
            .Concat(player.Record(TaskCompleteRecordId).Rows)
            .Select(static row => (int)row[0]).ToArray())
            CompleteAllBefore(player, id);
        for (int row = rows.Count - 1; row >= 0; row--)
        {
            if (Find(player, rows.Get<int>(row, 0)) is not { } quest
                || (rows.Get<int>(row, StatusColumn) == Doing && rows.Get<string>(row, TotalColumn) != TotalOf(quest))
                || (IsOffered(rows.Rows[row]) && !HasDone(player, quest.PreQuestList)))
                Drop(player, row);
        }
        OfferMainQuest(player);
        Deeds.UpdateCounters(player);
    }

    /// <summary>Whether a quest waits at its NPC, and the player hasn't taken it yet.</summary>
    private static bool IsOffered(object[] row) => (int)row[StageColumn] == (int)TaskStages.TASK_STAGE_LOCK;

    /// <summary>Counts all quests before this one as done.</summary>
    private static void CompleteAllBefore(Player player, int id)
    {
        while (Find(player, id) is { PreQuestList: > Task.NoPreviousTask and var previous } && !HasDone(player, previous))
        {
            player.Record(TaskCompleteRecordId).Add(previous);
            id = previous;
        }
    }

    private static int LimitOf(TaskType.Type type) => type == TaskType.Type.QUEST_TYPE_DAILY ? 1 : MaxPerDay;

    private static void ResetRepeated(Player player)
    {
        Record repeated = player.Record(QuestRepeatRecord);
        foreach (object[] quest in repeated.Rows.Where(row =>
            (int)row[2] >= LimitOf((TaskType.Type)row[1]) && player.Record(TaskRecordId).Find(0, row[0]) < 0))
            MakeAvailable(player.Record(TaskAcceptRecordName), (int)quest[0]);
        repeated.Clear();
    }

    private static void MakeAvailable(Record taken, int quest)
    {
        if (taken.Find(1, $"{quest}") is >= 0 and int row)
            taken.RemoveAt(row);
    }

    /// <summary>Offers the next main quest at its NPC. A quest without one starts at once.</summary>
    private static void OfferMainQuest(Player player)
    {
        if (TakenOf(player, TaskType.Type.QUEST_TYPE_MAIN) is not null)
            return;
        if (player.World.Tables.Get<TaskData>().GetAll().FirstOrDefault(quest => quest.Type == TaskType.Type.QUEST_TYPE_MAIN
            && !HasDone(player, quest.ID) && HasDone(player, quest.PreQuestList)) is { } next)
        {
            Add(player, next, next.ActiveTaskNpc == NoNpc ? TaskStages.TASK_STAGE_ACTIVE : TaskStages.TASK_STAGE_LOCK);
            if (next.ActiveTaskNpc == NoNpc)
                Deeds.StartCounting(player, next);
        }
    }

    private static void Add(Player player, Task quest, TaskStages stage, string partner = "")
        => player.Record(TaskRecordId).Add(quest.ID, Doing, "0", TotalOf(quest), (int)stage, 0, partner, "");

    private static string TotalOf(Task quest) => $"{Math.Max(quest.Count, 1)}";

    private static void Take(Player player, int id)
    {
        Record rows = player.Record(TaskRecordId);
        int row = rows.Find(0, id);
        if (row < 0 || rows.Get<int>(row, StageColumn) != (int)TaskStages.TASK_STAGE_LOCK || Find(player, id) is not { } quest
            || !IsAtNpc(player, quest, quest.ActiveTaskNpc))
            return;
        rows.Set(row, StageColumn, (int)TaskStages.TASK_STAGE_ACTIVE);
        Deeds.StartCounting(player, quest);
    }

    /// <summary>Whether the player is near the NPC of a quest, if one is needed. If not, the pathfinder leads there.</summary>
    private static bool IsAtNpc(Player player, Task quest, string npc)
    {
        if (npc is NoNpc or "" || IsAt(player, npc))
            return true;
        Lead(player, quest.ID);
        return false;
    }

    private static void Lead(Player player, int quest) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, TASK_SERVER_SECOND.SERVER_QUEST_SUB_FINDPATH, quest);

    /// <summary>Takes the quest that an NPC offers.</summary>
    private static void TakeFrom(Player player, string npc)
    {
        if (player.World.Tables.Get<TaskAcceptData>().Find(npc) is not { } offer || !IsAt(player, npc))
            return;
        if (IsAvailable(player, offer))
            Take(player, offer);
        else if (Find(player, offer.TaskId)?.Type == TaskType.Type.QUEST_TYPE_GUILD && Guilds.GuildWork.Refusal(player) is { } refusal)
            Notices.Show(player, refusal);
    }

    /// <summary>Takes the quest about a boss at the quest's NPC. Such quests can be repeated without a limit.</summary>
    private static void TakeChallenge(Player player, int id)
    {
        if (Find(player, id) is not { } quest || !IsAt(player, quest.ActiveTaskNpc)
            || player.World.Tables.Get<BossClientData>().GetAll().FirstOrDefault(boss => boss.TaskID == id) is not { } boss
            || !Refusals.HasLevel(player, boss.LimitLevel))
            return;
        if (player.Record(TaskRecordId).Find(0, id) < 0)
            Give(player, id);
        Lead(player, id);
    }

    /// <summary>Takes a spying quest or the daily quest from anywhere. If the daily quest was taken already, leads to it.</summary>
    private static void TakeAny(Player player, TaskType.Type type)
    {
        if (type == TaskType.Type.QUEST_TYPE_SPY)
            Spying.Take(player);
        else if (type == TaskType.Type.QUEST_TYPE_DAILY
            && player.World.Tables.Get<TaskAcceptData>().GetAll()
                .FirstOrDefault(offer => Find(player, offer.TaskId)?.Type == type && IsAvailable(player, offer)) is { } offer)
        {
            if (Take(player, offer) is { } quest)
                Lead(player, quest.ID);
        }
        else if (TakenOf(player, type) is { } taken)
            Lead(player, taken.ID);
        else
            Notices.Show(player, "sys_quest_none");
    }

    private static bool IsAvailable(Player player, TaskAcceptTpl offer)
        => player.Record(TaskAcceptRecordName).Find(0, offer.NpcId) < 0
            && Find(player, offer.TaskId) is { } quest && IsOpen(player, quest);

    private static bool IsOpen(Player player, Task quest) =>
        quest.IsOpen(done => HasDone(player, done), () => Guilds.GuildWork.CanTakeQuest(player));

    /// <returns>The quest, or null if there is no room for its item.</returns>
    private static Task? Take(Player player, TaskAcceptTpl offer)
    {
        Task quest = Find(player, offer.TaskId)!;
        if (quest.Type == TaskType.Type.QUEST_TYPE_DAILY)
            quest = Errands.Choose(player, [.. player.World.Tables.Get<TaskData>().GetAll()
                .Where(candidate => candidate.Type == TaskType.Type.QUEST_TYPE_DAILY && IsOpen(player, candidate))]);
        if (CarriedItem(player, quest.ID) is { } item && !Bag.Add(player, item, 1))
        {
            Notices.Show(player, Bag.FullText);
            return null;
        }
        Add(player, quest, TaskStages.TASK_STAGE_ACTIVE);

        // Clients read from this record which NPCs still have quests, so it must change after the quests themselves.
        player.Record(TaskAcceptRecordName).Add(offer.NpcId, $"{quest.ID}");
        Deeds.StartCounting(player, quest);
        return quest;
    }

    private static void HandIn(Player player, int id)
    {
        Record rows = player.Record(TaskRecordId);
        int row = rows.Find(0, id);
        if (row < 0 || rows.Get<int>(row, StatusColumn) != Done || Find(player, id) is not { } quest
            || !IsAtNpc(player, quest, quest.SubmitTaskNpc))
            return;
        if (!Bag.CanGive(player, AwardOf(player, quest)?.ItemList ?? "", notice: "sys_quest_bag_full"))
            return;
        rows.RemoveAt(row);
        TakeCarriedItem(player, id);
        if (quest.Type is TaskType.Type.QUEST_TYPE_DAILY or TaskType.Type.QUEST_TYPE_SPY or TaskType.Type.QUEST_TYPE_RECOVER)
        {
            CountRepeated(player, quest);
            DailyProgress.CountActivity(player, quest.Type switch
            {
                TaskType.Type.QUEST_TYPE_SPY => ActivityKind.DAILY_ACTIVITY_TYPE_CAMP_TASK,
                TaskType.Type.QUEST_TYPE_RECOVER => ActivityKind.DAILY_ACTIVITY_TYPE_NIGHTCITYRUN,
                _ => ActivityKind.DAILY_ACTIVITY_TYPE_ERRAND,
            });
        }
        else if (quest.Type == TaskType.Type.QUEST_TYPE_GUILD)
        {
            CountRepeated(player, quest);
            Guilds.GuildWork.Finish(player, quest);
        }
        else if (quest.Type == TaskType.Type.QUEST_TYPE_KIDNAP)
            Guilds.GuildErrands.Finish(player);
        else if (!HasDone(player, id))
            player.Record(TaskCompleteRecordId).Add(id);
        GiveAwards(player, quest);
        OfferMainQuest(player);
        if (player.World.Tables.Get<TaskData>().GetAll()
            .FirstOrDefault(next => next.PreQuestList == id && next.AutoFindPath == 1) is { } following
            && rows.Find(0, following.ID) >= 0)
            Lead(player, following.ID);
    }

    private static void CountRepeated(Player player, Task quest)
    {
        Record repeated = player.Record(QuestRepeatRecord);
        int done = repeated.ValueOf(quest.ID, 2, 0) + 1, limit = LimitOf(quest.Type);
        repeated.Put(quest.ID, (int)quest.Type, done, limit, (long)player.World.Today);
        if (done < limit)
            MakeAvailable(player.Record(TaskAcceptRecordName), quest.ID);
    }

    private static void GiveAwards(Player player, Task quest)
    {
        if (AwardOf(player, quest) is not { } award)
            return;
        Awards.TryGive(player, award);
        if (quest.Type == TaskType.Type.QUEST_TYPE_DAILY)
            Errands.GiveExperience(player);
        if (quest.Type != TaskType.Type.QUEST_TYPE_SPY)
            return;

        // Spying brings more money and experience while an official has opened it for the nation.
        float bonus = Nations.Officials.RateOf(player, Nations.Right.OpenSpying) - 1;
        foreach ((string currency, int amount) in Awards.Split(Awards.ToList(award)).Money)
            Purse.Gain(player, (long)(amount * bonus), Purse.CurrencyNamed(currency)!.Value);
        Experience.Gain(player, (long)(award.Exp * bonus));
    }

    private static Award? AwardOf(Player player, Task quest) => player.World.Tables.Get<AwardData>().Find(quest.AwardID);

    private static void GiveUp(Player player, int id)
    {
        Record rows = player.Record(TaskRecordId);
        if (rows.Find(0, id) is not (>= 0 and int row) || Find(player, id)?.Type == TaskType.Type.QUEST_TYPE_MAIN)
            return;
        Drop(player, row);
    }

    private static void Drop(Player player, int row)
    {
        Record rows = player.Record(TaskRecordId);
        int id = rows.Get<int>(row, 0);
        rows.RemoveAt(row);
        TakeCarriedItem(player, id);
        MakeAvailable(player.Record(TaskAcceptRecordName), id);
    }

    /// <summary>The item that the player carries for a quest, or null.</summary>
    private static string? CarriedItem(Player player, int id) =>
        player.World.Rules.Get<QuestRules>().Find(id)?.Carries is { Length: > 0 } item ? item : null;

    private static void TakeCarriedItem(Player player, int id)
    {
        if (CarriedItem(player, id) is { } item)
            Bag.TakeItems(player, item, 1);
    }

    /// <summary>Sends how many quests of a type were done today, and the limit, except for <see cref="Nations.WeekQuests"/>.</summary>
    private static void SendCount(Player player, Request request)
    {
        int kind = request.Int();
        if (kind == (int)TaskType.Type.QUEST_TYPE_WEEK_CAMP)
            return;
        int limit = player.World.Tables.Get<TaskData>().GetAll().Any(quest => (int)quest.Type == kind) ? LimitOf((TaskType.Type)kind) : 0;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG,
            [TASK_SERVER_SECOND.SERVER_QUEST_SUB_DETAIL_INFO, kind, DoneOf(player, (TaskType.Type)kind), limit,
                .. kind == (int)TaskType.Type.QUEST_TYPE_SPY ? Spying.Describe(player) : []]);
    }

    internal static int DoneOf(Player player, TaskType.Type kind) =>
        player.Record(QuestRepeatRecord).Rows.Where(row => (int)row[1] == (int)kind).Sum(static row => (int)row[2]);
}
