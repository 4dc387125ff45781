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
/// A player's quests, run out of the game's tables: main quests follow one another, others are taken at the people who have them. What a
/// quest counts is in <see cref="Deeds"/>.
/// </summary>
internal sealed class Quests : IFeature
{
    private const int Doing = 1;
    private const int Done = 2;
    private const string Nobody = "N";

    /// <summary>How often a quest that comes again can be done in a day. Of the day's errands there is but one.</summary>
    internal const int Daily = 5;

    /// <summary>A client says where its role is only now and then.</summary>
    private const float Reach = 15;

    private const int Status = 1, Progress = 2, Total = 3, Stage = 4;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Offer);

        // The tables may have changed.
        features.OnArriving(Renew);
        features.OnNewDay(LetAllComeAgain);
        features.OnChange(TaskRecordId, static player =>
            player.Set(ObjPropDefine.MainStepID,
                Running(player).FirstOrDefault(static quest => quest.Type == TaskType.Type.QUEST_TYPE_MAIN)?.ID ?? 0));
        On(CLIENT_QUEST_SUB_ACTIVE, (player, request) => Take(player, request.Int()));
        On(CLIENT_QUEST_ACCEPT_BYNPC, (player, request) => TakeFrom(player, request.Text()));
        On(CLIENT_QUEST_SUB_ACCEPT_FIXED_TASK, (player, request) => TakeChallenge(player, request.Int()));
        On(CLIENT_QUEST_SUB_ACCEPT, (player, request) => TakeAny(player, (TaskType.Type)request.Int()));
        On(CLIENT_QUEST_SUB_SUBMIT, (player, request) => HandIn(player, request.Int()));
        On(CLIENT_QUEST_SUB_GIVEUP, (player, request) => GiveUp(player, request.Int()));
        On(CLIENT_QUEST_SUB_DETAIL_INFO_REQ, TellCount);

        // Nothing follows from these.
        On(CLIENT_QUEST_SUB_AUTO_WALK, static (_, _) => { });
        On(CLIENT_QUEST_SUB_SWITCH_GROUP, static (_, _) => { });
        On(CLIENT_QUEST_SUB_SWITCH_SCENE, static (_, _) => { });

        void On(TASK_CLIENT_SECOND what, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, what, answer);
    }

    /// <summary>The quests that the player is doing.</summary>
    public static Task[] Running(Player player)
    {
        Record rows = player.Record(TaskRecordId);
        return [.. Enumerable.Range(0, rows.Count).Where(row => rows.Get<int>(row, Stage) == (int)TaskStages.TASK_STAGE_ACTIVE)
            .Select(row => Find(player, rows.Get<int>(row, 0))).OfType<Task>()];
    }

    /// <summary>How much of a quest he has done.</summary>
    internal static int ProgressOf(Player player, int id) =>
        int.Parse(player.Record(TaskRecordId).Of(id, Progress, "0"), CultureInfo.InvariantCulture);

    /// <summary>The player has done a part of a quest, or all of it.</summary>
    public static void Advance(Player player, Task quest, int steps = 1)
    {
        Record rows = player.Record(TaskRecordId);
        int row = rows.Find(0, quest.ID);
        if (row < 0 || steps <= 0 || rows.Get<int>(row, Stage) != (int)TaskStages.TASK_STAGE_ACTIVE)
            return;
        int total = Math.Max(quest.Count, 1);
        int done = Math.Min(int.Parse(rows.Get<string>(row, Progress), CultureInfo.InvariantCulture) + steps, total);
        rows.Set(row, Progress, $"{done}");
        if (done < total)
            return;
        rows.Set(row, Status, Done);
        if (quest.CG > 0 && quest.CriteriaType != TaskType.SubType.CRITERIA_TYPE_PLAY_CG)
            QuestFilms.Show(player, quest.ID);
        rows.Set(row, Stage, (int)(quest.SubmitTaskNpc.Length > 0 ? TaskStages.TASK_STAGE_SUBMIT : TaskStages.TASK_STAGE_FREE_SUBMIT));
        if (quest.AutoSubmit == 1)
            HandIn(player, quest.ID);
    }

    /// <summary>Gives the player a quest that no one else offers, and sends him off.</summary>
    public static void Entrust(Player player, int id)
    {
        Give(player, id);
        Lead(player, id);
    }

    /// <summary>Gives him such a quest, and lets him set out when he likes.</summary>
    /// <param name="partner">With whom he does it.</param>
    public static void Give(Player player, int id, string partner = "")
    {
        Withdraw(player, id);
        Add(player, Find(player, id)!, TaskStages.TASK_STAGE_ACTIVE, partner);
    }

    /// <summary>Takes such a quest back.</summary>
    public static void Withdraw(Player player, int id)
    {
        Record rows = player.Record(TaskRecordId);
        if (rows.Find(0, id) is >= 0 and var row)
            rows.RemoveAt(row);
    }

    /// <summary>He does nothing more of these kinds.</summary>
    public static void GiveUp(Player player, params TaskType.Type[] kinds)
    {
        foreach (object[] row in player.Record(TaskRecordId).Rows.ToArray())
            if (Find(player, (int)row[0]) is { } quest && kinds.Contains(quest.Type))
                GiveUp(player, quest.ID);
    }

    /// <summary>Takes a quest back that has been done.</summary>
    public static void Finish(Player player, int id)
    {
        Withdraw(player, id);
        if (!HasDone(player, id))
            player.Record(TaskCompleteRecordId).Add(id);
    }

    /// <summary>Lets the main story go on at a quest, as if all before it were done.</summary>
    public static void Jump(Player player, int id)
    {
        foreach (string record in (string[])[TaskRecordId, TaskCompleteRecordId, TaskAcceptRecordName])
            player.Record(record).Clear();
        PassUntil(player, id);
        Offer(player);
    }

    /// <summary>Whether the player is where the place of a quest is.</summary>
    public static bool IsAt(Player player, string place, float reach = Reach) =>
        player.World.Tables.Get<TargetPositionData>().Find(place) is { } target
            && player.Scene?.Number == int.Parse(target.SceneID, CultureInfo.InvariantCulture)
            && player.Place.DistanceTo(new Place(target.position.X, 0, target.position.Z, 0)) <= reach;

    /// <summary>Whether the deed of a quest of this scene is done.</summary>
    public static bool HasLeft(Player player, int id)
    {
        Record rows = player.Record(TaskRecordId);
        return Find(player, id)?.Scene == $"{player.Scene?.Number}"
            && (HasDone(player, id) || (rows.Find(0, id) is >= 0 and int row && rows.Get<int>(row, Status) == Done));
    }

    private static Task? Find(Player player, int id) => player.World.Tables.Get<TaskData>().Find(id);

    private static bool HasDone(Player player, int quest) =>
        quest == Task.NoPreviousTask || player.Record(TaskCompleteRecordId).Find(0, quest) >= 0;

    /// <summary>
    /// What there isn't any more is gone, what asks for something else now begins anew, and no new quest leads back from one
    /// that he has taken.
    /// </summary>
    private static void Renew(Player player)
    {
        Record rows = player.Record(TaskRecordId);
        foreach (int id in rows.Rows
            .Where(static row => !IsOffered(row))
            .Concat(player.Record(TaskCompleteRecordId).Rows)
            .Select(static row => (int)row[0]).ToArray())
            PassUntil(player, id);
        for (int row = rows.Count - 1; row >= 0; row--)
        {
            if (Find(player, rows.Get<int>(row, 0)) is not { } quest
                || (rows.Get<int>(row, Status) == Doing && rows.Get<string>(row, Total) != TotalOf(quest))
                || (IsOffered(rows.Rows[row]) && !HasDone(player, quest.PreQuestList)))
                Drop(player, row);
        }
        Offer(player);
        Deeds.Measure(player);
    }

    /// <summary>Whether a quest still waits at the one who gives it.</summary>
    private static bool IsOffered(object[] row) => (int)row[Stage] == (int)TaskStages.TASK_STAGE_LOCK;

    /// <summary>All that comes before a quest counts as done.</summary>
    private static void PassUntil(Player player, int id)
    {
        while (Find(player, id) is { PreQuestList: > Task.NoPreviousTask and var before } && !HasDone(player, before))
        {
            player.Record(TaskCompleteRecordId).Add(before);
            id = before;
        }
    }

    private static int MostOf(TaskType.Type type) => type == TaskType.Type.QUEST_TYPE_DAILY ? 1 : Daily;

    private static void LetAllComeAgain(Player player)
    {
        Record repeated = player.Record(QuestRepeatRecord);
        foreach (object[] quest in repeated.Rows.Where(row =>
            (int)row[2] >= MostOf((TaskType.Type)row[1]) && player.Record(TaskRecordId).Find(0, row[0]) < 0))
            Free(player.Record(TaskAcceptRecordName), (int)quest[0]);
        repeated.Clear();
    }

    private static void Free(Record taken, int quest)
    {
        if (taken.Find(1, $"{quest}") is >= 0 and int row)
            taken.RemoveAt(row);
    }

    /// <summary>Lets the next main quest wait at the one who gives it.</summary>
    private static void Offer(Player player)
    {
        if (Running(player, TaskType.Type.QUEST_TYPE_MAIN) > 0)
            return;
        if (player.World.Tables.Get<TaskData>().GetAll().FirstOrDefault(quest => quest.Type == TaskType.Type.QUEST_TYPE_MAIN
            && !HasDone(player, quest.ID) && HasDone(player, quest.PreQuestList)) is { } next)
        {
            Add(player, next, next.ActiveTaskNpc == Nobody ? TaskStages.TASK_STAGE_ACTIVE : TaskStages.TASK_STAGE_LOCK);
            if (next.ActiveTaskNpc == Nobody)
                Deeds.Begin(player, next);
        }
    }

    private static int Running(Player player, TaskType.Type type)
        => player.Record(TaskRecordId).Rows.Count(row => Find(player, (int)row[0])?.Type == type);

    private static void Add(Player player, Task quest, TaskStages stage, string partner = "")
        => player.Record(TaskRecordId).Add(quest.ID, Doing, "0", TotalOf(quest), (int)stage, 0, partner, "");

    private static string TotalOf(Task quest) => $"{Math.Max(quest.Count, 1)}";

    private static void Take(Player player, int id)
    {
        Record rows = player.Record(TaskRecordId);
        int row = rows.Find(0, id);
        if (row < 0 || rows.Get<int>(row, Stage) != (int)TaskStages.TASK_STAGE_LOCK || Find(player, id) is not { } quest
            || !IsHeard(player, quest, quest.ActiveTaskNpc))
            return;
        rows.Set(row, Stage, (int)TaskStages.TASK_STAGE_ACTIVE);
        Deeds.Begin(player, quest);
    }

    /// <summary>
    /// Whether the player is with whom he takes a quest or hands it in. Who has run on meanwhile is led back, and asked again.
    /// </summary>
    private static bool IsHeard(Player player, Task quest, string npc)
    {
        if (npc is Nobody or "" || IsAt(player, npc))
            return true;
        Lead(player, quest.ID);
        return false;
    }

    private static void Lead(Player player, int quest) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, TASK_SERVER_SECOND.SERVER_QUEST_SUB_FINDPATH, quest);

    /// <summary>People beside the road have quests of their own.</summary>
    private static void TakeFrom(Player player, string npc)
    {
        if (player.World.Tables.Get<TaskAcceptData>().Find(npc) is not { } offer || !IsAt(player, npc))
            return;
        if (IsFree(player, offer))
            Take(player, offer);
        else if (Find(player, offer.TaskId)?.Type == TaskType.Type.QUEST_TYPE_GUILD && Guilds.GuildWork.Refusal(player) is { } why)
            Notices.Tell(player, why);
    }

    /// <summary>Who shows a boss to the player has a quest about him, as often as he comes back.</summary>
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

    /// <summary>Those that come again can be asked for from anywhere. Who has all of them already goes on with one.</summary>
    private static void TakeAny(Player player, TaskType.Type type)
    {
        if (type == TaskType.Type.QUEST_TYPE_SPY)
            Spying.Take(player);
        else if (type == TaskType.Type.QUEST_TYPE_DAILY
            && player.World.Tables.Get<TaskAcceptData>().GetAll()
                .FirstOrDefault(offer => Find(player, offer.TaskId)?.Type == type && IsFree(player, offer)) is { } offer)
        {
            if (Take(player, offer) is { } quest)
                Lead(player, quest.ID);
        }
        else if (player.Record(TaskRecordId).Rows
            .Select(row => Find(player, (int)row[0]))
            .FirstOrDefault(quest => quest?.Type == type) is { } begun)
            Lead(player, begun.ID);
        else
            Notices.Tell(player, "sys_quest_none");
    }

    private static bool IsFree(Player player, TaskAcceptTpl offer)
        => player.Record(TaskAcceptRecordName).Find(0, offer.NpcId) < 0
            && Find(player, offer.TaskId) is { } quest && IsOpen(player, quest);

    private static bool IsOpen(Player player, Task quest) =>
        quest.IsOpen(done => HasDone(player, done), () => Guilds.GuildWork.CanTakeQuest(player));

    /// <returns>What he does now, or null if he has no room for what belongs to it.</returns>
    private static Task? Take(Player player, TaskAcceptTpl offer)
    {
        Task quest = Find(player, offer.TaskId)!;
        if (quest.Type == TaskType.Type.QUEST_TYPE_DAILY)
            quest = Errands.Choose(player, [.. player.World.Tables.Get<TaskData>().GetAll()
                .Where(one => one.Type == TaskType.Type.QUEST_TYPE_DAILY && IsOpen(player, one))]);
        if (BurdenOf(player, quest.ID) is { } thing && !Bag.Add(player, thing, 1))
        {
            Notices.Tell(player, Bag.Full);
            return null;
        }
        Add(player, quest, TaskStages.TASK_STAGE_ACTIVE);

        // Clients see by it who still has something for him, and by then must know what he does.
        player.Record(TaskAcceptRecordName).Add(offer.NpcId, $"{quest.ID}");
        Deeds.Begin(player, quest);
        return quest;
    }

    private static void HandIn(Player player, int id)
    {
        Record rows = player.Record(TaskRecordId);
        int row = rows.Find(0, id);
        if (row < 0 || rows.Get<int>(row, Status) != Done || Find(player, id) is not { } quest
            || !IsHeard(player, quest, quest.SubmitTaskNpc))
            return;
        if (!Bag.CanGive(player, AwardOf(player, quest)?.ItemList ?? "", notice: "sys_quest_bag_full"))
            return;
        rows.RemoveAt(row);
        Unburden(player, id);
        if (quest.Type is TaskType.Type.QUEST_TYPE_DAILY or TaskType.Type.QUEST_TYPE_SPY or TaskType.Type.QUEST_TYPE_RECOVER)
        {
            LetComeAgain(player, quest);
            Days.Done(player, quest.Type switch
            {
                TaskType.Type.QUEST_TYPE_SPY => ActivityKind.DAILY_ACTIVITY_TYPE_CAMP_TASK,
                TaskType.Type.QUEST_TYPE_RECOVER => ActivityKind.DAILY_ACTIVITY_TYPE_NIGHTCITYRUN,
                _ => ActivityKind.DAILY_ACTIVITY_TYPE_ERRAND,
            });
        }
        else if (quest.Type == TaskType.Type.QUEST_TYPE_GUILD)
        {
            LetComeAgain(player, quest);
            Guilds.GuildWork.Finish(player, quest);
        }
        else if (quest.Type == TaskType.Type.QUEST_TYPE_KIDNAP)
            Guilds.GuildErrands.Finish(player);
        else if (!HasDone(player, id))
            player.Record(TaskCompleteRecordId).Add(id);
        Reward(player, quest);
        Offer(player);
        if (player.World.Tables.Get<TaskData>().GetAll()
            .FirstOrDefault(next => next.PreQuestList == id && next.AutoFindPath == 1) is { } following
            && rows.Find(0, following.ID) >= 0)
            Lead(player, following.ID);
    }

    private static void LetComeAgain(Player player, Task quest)
    {
        Record repeated = player.Record(QuestRepeatRecord);
        int done = repeated.Of(quest.ID, 2, 0) + 1, most = MostOf(quest.Type);
        repeated.Put(quest.ID, (int)quest.Type, done, most, (long)player.World.Today);
        if (done < most)
            Free(player.Record(TaskAcceptRecordName), quest.ID);
    }

    private static void Reward(Player player, Task quest)
    {
        if (AwardOf(player, quest) is not { } award)
            return;
        Awards.TryGive(player, award);
        if (quest.Type == TaskType.Type.QUEST_TYPE_DAILY)
            Errands.Teach(player);
        if (quest.Type != TaskType.Type.QUEST_TYPE_SPY)
            return;

        // Officials may have seen to it that secrets pay better now.
        float more = Nations.Officials.RateOf(player, Nations.Right.OpenSpying) - 1;
        Purse.Gain(player, (long)(award.CapitalCopper * more));
        Experience.Gain(player, (long)(award.Exp * more));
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
        Unburden(player, id);
        Free(player.Record(TaskAcceptRecordName), id);
    }

    /// <summary>What he carries about for a quest, or null.</summary>
    private static string? BurdenOf(Player player, int id) =>
        player.World.Rules.Get<QuestRules>().Find(id)?.Carries is { Length: > 0 } thing ? thing : null;

    private static void Unburden(Player player, int id)
    {
        if (BurdenOf(player, id) is { } thing)
            Bag.TakeKind(player, thing, 1);
    }

    /// <summary>How many quests of a kind the player has done today, and how many there are for him.</summary>
    private static void TellCount(Player player, Request request)
    {
        int kind = request.Int();
        if (kind == (int)TaskType.Type.QUEST_TYPE_WEEK_CAMP)
            return;
        int most = player.World.Tables.Get<TaskData>().GetAll().Any(quest => (int)quest.Type == kind) ? MostOf((TaskType.Type)kind) : 0;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG,
            [TASK_SERVER_SECOND.SERVER_QUEST_SUB_DETAIL_INFO, kind, DoneOf(player, (TaskType.Type)kind), most,
                .. kind == (int)TaskType.Type.QUEST_TYPE_SPY ? Spying.Describe(player) : []]);
    }

    internal static int DoneOf(Player player, TaskType.Type kind) =>
        player.Record(QuestRepeatRecord).Rows.Where(row => (int)row[1] == (int)kind).Sum(static row => (int)row[2]);
}
