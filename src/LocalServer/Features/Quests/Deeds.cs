/*
 * Turns game events and client messages into calls of Quests.Advance, which keeps the progress.
 * Events such as kills or talks add steps directly, while goals in s_counters are compared with a
 * total, and only the difference to the progress so far is added. Where a client message names a
 * quest by its ID, Find accepts it only if the player is on it and its goal is of the expected
 * kind. StartCounting has to run for a new quest, so that an old start value is dropped. Position
 * checks also start convoys.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fame;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.TASK_CLIENT_SECOND;
using static Orrin.Data.Tables.TaskType.SubType;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>Counts the progress of quests: kills, gathered items, visited places and so on.</summary>
internal sealed class Deeds : IFeature
{
    private const float GatherDistance = 9;
    /// <summary>
    /// Used only for goals of the kind CRITERIA_TYPE_FIND_PATH; the other checks of a place use the
    /// default distance of Quests.IsAt or their own.
    /// </summary>
    private const float ArrivalDistance = 6;
    private const int SlotColumn = 0, LevelColumn = 1;

    private static readonly TimeSpan s_respawnDelay = TimeSpan.FromSeconds(20);

    /// <summary>
    /// Goals that are measured by a counter of <see cref="Achievements.CountOf"/>. What the player has done before the quest counts, too,
    /// unless its rule says otherwise.
    /// </summary>
    private static readonly Dictionary<TaskType.SubType, string> s_counters = new()
    {
        [CRITERIA_TYPE_LEVEL_UPGRADE] = "level",
        [CRITERIA_TYPE_SELECT_CAMP] = "nation",
        [CRITERIA_TYPE_JOIN_GUILD] = "guild",
        [CRITERIA_TYPE_ENHANCE] = "strengthened",
        [CRITERIA_TYPE_UPGRADE_MERIDIAN] = "meridian",
        [CRITERIA_TYPE_PET_RISE_LVL] = "partner level",
        [CRITERIA_TYPE_TOWER_SUCCESS] = "tower",
        [CRITERIA_TYPE_SKILL_UPGRADE] = Activity(ActivityKind.DAILY_ACTIVITY_TYPE_UPGRADE_SKILL),
        [CRITERIA_TYPE_RIDE_FEED] = Activity(ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE),
        [CRITERIA_TYPE_ARENA_JOIN] = Activity(ActivityKind.DAILY_ACTIVITY_TYPE_ARENA),
        [CRITERIA_TYPE_FINISH_ESCORT] = Activity(ActivityKind.DAILY_ACTIVITY_TYPE_ESCORT),
        [CRITERIA_TYPE_FINISH_SPY] = Activity(ActivityKind.DAILY_ACTIVITY_TYPE_CAMP_TASK),
        [CRITERIA_TYPE_INTIMACYOFFER] = Activity(ActivityKind.DAILY_ACTIVITY_TYPE_TEAM_OFFER),
        [CRITERIA_TYPE_PASS_ANY_SECRET] = Teams.Zones.Won,
    };

    /// <summary>The counters at the start of each quest that ignores what the player did before.</summary>
    private sealed class Starts
    {
        /// <summary>
        /// The start by quest ID. Only quests whose rule has CountsAnew get an entry, when StartOf
        /// first needs it.
        /// </summary>
        public Dictionary<int, int> Counts { get; set; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnMonsterKilled(
            static (player, monster) => Count(player, CRITERIA_TYPE_KILL_NPC, monster.Get(ObjPropDefine.PropConfig, "")),
            includesHelpers: true);
        // The number of items gained becomes the number of steps.
        features.OnItemGained(static (player, item, count) => Count(player, CRITERIA_TYPE_ITEM_COLLECT, item, count));
        features.OnMoved(CheckPositions);
        features.OnSceneLoaded(CheckPositions);
        features.OnSceneLoaded(SpawnLeftObjects);
        // Changes to these properties and records lead to a new comparison of the totals. A
        // counter added to s_counters moves its quests only if a change of its source reaches
        // UpdateCounters, either here or by a direct call.
        foreach (string name in (string[])[ObjPropDefine.PropLevel, ObjPropDefine.PropGuildName, ObjPropDefine.PropHighestFloor,
            ObjPropDefine.PropMeridianLevel,
            DataViewRecordNameDefine.EquStrengthenRecordId, DataViewRecordNameDefine.TeamSecretClearRecordName,
            DataViewRecordNameDefine.CloneSceneRecordID])
            features.OnChanged(name, UpdateCounters);
        On(CLIENT_QUEST_SUB_DIALOGEND, HandleTalk);
        On(CLIENT_QUEST_SUB_GATHERITEM, static (player, request) => Gather(player, request.Text()));
        On(CLIENT_QUEST_SUB_USEITEM, UseItem);
        // One message serves two kinds of goals, and the quest's own kind decides whether it
        // counts.
        On(CLIENT_QUEST_SUB_DESTORY, static (player, request) =>
            Advance(player, request.Int(), CRITERIA_TYPE_DESTORY, CRITERIA_TYPE_RISE_FLAG));
        On(CLIENT_QUEST_SUB_CG_DONE, static (player, request) =>
        {
            // Happens before the quest is looked up, so the cutscene also ends for players without
            // a matching quest.
            player.WatchesCutscene = false;
            Advance(player, request.Int(), CRITERIA_TYPE_PLAY_CG);
        });
        On(CLIENT_QUEST_SUB_STEAL_INFO, static (player, request) => StealInfo(player, request.Int(), request.Text()));
        On(CLIENT_QUEST_SUB_START_ANSWER, AskQuestion);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ANSWER, HandleAnswer);

        void On(TASK_CLIENT_SECOND message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, message, handler);
    }

    /// <summary>Starts counting for a new quest, whose goal may be reached already.</summary>
    public static void StartCounting(Player player, Task quest)
    {
        if (quest.TaskTip.Length > 0)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, TASK_SERVER_SECOND.SERVER_QUEST_SUB_SHOW_TASKTIP, quest.ID);
        // Without this, a quest that is taken again would count from its earlier start. It has to
        // come before UpdateCounters, which stores the new one.
        player.Notes<Starts>().Counts.Remove(quest.ID);
        // A player without a scene has no position to check. CheckPositions runs anyway once a
        // scene is loaded.
        if (player.Scene is null)
            return;
        UpdateCounters(player);
        CheckPositions(player);
    }

    /// <summary>Updates the quests whose goals are measured by counters, and those whose goal is to pass a certain dungeon.</summary>
    public static void UpdateCounters(Player player)
    {
        foreach (Task quest in Quests.Running(player))
        {
            // Advance takes steps, not a total, so the start and the progress so far are
            // subtracted. With a total of 9, a start of 4 and a progress of 3, the quest advances
            // by 2, and a second call adds 0.
            if (s_counters.TryGetValue(quest.CriteriaType, out string? counter))
                Quests.Advance(player, quest, Achievements.CountOf(player, counter) - StartOf(player, quest, counter)
                    - Quests.ProgressOf(player, quest.ID));
            else if (quest.CriteriaType == CRITERIA_TYPE_PASS_SECRET && int.TryParse(quest.QuestItem, out int dungeon)
                && (Dungeons.Dungeons.HasPassed(player, dungeon)
                    || player.Record(DataViewRecordNameDefine.TeamSecretClearRecordName).Find(0, dungeon) >= 0))
                Quests.Advance(player, quest);
        }
    }

    /// <summary>
    /// The counter at the start of the quest; 0 if earlier deeds count, too. If it isn't stored yet, it follows from the current progress.
    /// </summary>
    private static int StartOf(Player player, Task quest, string counter)
    {
        // Quests without a rule end here, too, so earlier deeds count for them.
        if (RuleOf(player, quest) is not { CountsAnew: true })
            return 0;
        Dictionary<int, int> starts = player.Notes<Starts>().Counts;
        // Subtracting the progress keeps steps already made. With a total of 9 and a progress of
        // 2, the start becomes 7, so the caller gets 9 - 7 - 2 = 0 new steps.
        if (!starts.TryGetValue(quest.ID, out int start))
            starts[quest.ID] = start = Achievements.CountOf(player, counter) - Quests.ProgressOf(player, quest.ID);
        return start;
    }

    /// <summary>
    /// Builds the name under which Achievements.CountOf is asked, for example "activity 3" for the
    /// kind with the number 3.
    /// </summary>
    private static string Activity(ActivityKind kind) => $"activity {(int)kind}";

    /// <summary>
    /// Null for a quest without a special rule; callers have to expect that.
    /// </summary>
    internal static QuestRule? RuleOf(Player player, Task quest) => player.World.Rules.Get<QuestRules>().Find(quest.ID);

    /// <summary>
    /// Advances each running quest of this kind that names the target, so one kill can count for
    /// several.
    /// </summary>
    private static void Count(Player player, TaskType.SubType kind, string target, int steps = 1)
    {
        foreach (Task quest in Quests.Running(player).Where(quest => quest.CriteriaType == kind))
        {
            // Kills are matched with NpcList, everything else with QuestItem. Both are lists with
            // commas, and whole entries are compared, so "12" doesn't match "112".
            if ((kind == CRITERIA_TYPE_KILL_NPC ? quest.NpcList : quest.QuestItem).Split(',').Contains(target))
                Quests.Advance(player, quest, steps);
        }
    }

    /// <summary>
    /// Null if the player isn't on the quest or its goal is of another kind, so that a message
    /// can't advance a quest it isn't meant for.
    /// </summary>
    private static Task? Find(Player player, int id, params TaskType.SubType[] kinds)
        => Quests.Running(player).FirstOrDefault(quest => quest.ID == id && kinds.Contains(quest.CriteriaType));

    private static void Advance(Player player, int id, params TaskType.SubType[] kinds)
    {
        if (Find(player, id, kinds) is { } quest)
            Quests.Advance(player, quest);
    }

    private static void HandleTalk(Player player, Request request)
    {
        // The ID has to be read before the NPC, as the request is read in order. The pattern with
        // var always matches and only gives the text a name. The NPC must belong to the quest and
        // be near the player.
        if (Find(player, request.Int(), CRITERIA_TYPE_TALK) is { } quest && request.Text() is var npc
            && quest.NpcList.Split(',').Contains(npc)
            && Quests.IsAt(player, npc))
            Quests.Advance(player, quest);
    }

    /// <summary>A quest with several places goes through them in order.</summary>
    private static void StealInfo(Player player, int id, string positionId)
    {
        // The progress is the index of the next place: with "a,b,c" and a progress of 1, only "b"
        // counts. Past the end, ElementAtOrDefault gives null instead of failing.
        if (Find(player, id, CRITERIA_TYPE_STEAL_INFO) is { } quest
            && quest.NpcList.Split(',').ElementAtOrDefault(Quests.ProgressOf(player, id)) == positionId && Quests.IsAt(player, positionId))
            Quests.Advance(player, quest);
    }

    /// <summary>Gathered objects disappear for a while.</summary>
    private static void Gather(Player player, string item)
    {
        // Only the first matching quest advances, unlike in Count, as one object is used up for
        // it.
        if (Quests.Running(player).FirstOrDefault(
            quest => quest.CriteriaType == CRITERIA_TYPE_GATHER && quest.QuestItem.Split(',').Contains(item)) is not { } quest)
            return;
        Scene scene = player.Scene!;
        // Takes the nearest object of this configuration within reach; if there is none, nothing
        // advances.
        if (scene.Entities.Where(entity => entity.Get(ObjPropDefine.PropConfig, "") == item
            && entity.Position.DistanceTo(player.Position) <= GatherDistance)
                .MinBy(entity => entity.Position.DistanceTo(player.Position)) is not { } found)
            return;
        // Kept before the removal, so that the same object returns to its place after 20 seconds.
        // The scene is kept as well, because the player may be elsewhere by then.
        Position position = found.Position;
        scene.Remove(found);
        player.World.After(s_respawnDelay, () => scene.Add(found, position));
        Quests.Advance(player, quest);
    }

    private static void UseItem(Player player, Request request)
    {
        // In this message the item comes before the quest ID, so it must be read first.
        string item = request.Text();
        if (Find(player, request.Int(), CRITERIA_TYPE_DESTORY_REPAIR_BUILDING) is not { } quest || quest.QuestItem != item
            || !Quests.IsAt(player, quest.NpcList))
            return;
        // A rule with a slot above 0 also strengthens the equipment in that slot; without a rule
        // or with 0, the quest only advances.
        if (RuleOf(player, quest) is { Strengthens: > 0 and var slot })
            Strengthen(player, slot);
        Quests.Advance(player, quest);
        // Must follow Advance, since objects appear only once the goal is reached.
        SpawnLeftObjects(player);
    }

    /// <summary>Spawns the objects that the player's quests have left in the scene.</summary>
    private static void SpawnLeftObjects(Player player)
    {
        foreach (QuestRule rule in player.World.Rules.Get<QuestRules>().GetAll().Where(rule => rule.Leaves.Length > 0))
        {
            // This runs at every scene load, so an object that is already there prevents a second
            // one.
            if (Quests.IsGoalReached(player, rule.Id) && player.Scene is { } scene
                && !scene.Entities.Any(entity => entity.Get(ObjPropDefine.PropConfig, "") == rule.Leaves))
                player.World.Spawn(rule.Leaves, scene, new Position(rule.LeavesAt[0], 0, rule.LeavesAt[1], 0));
        }
    }

    private static void Strengthen(Player player, int slot)
    {
        Record levels = player.Record(DataViewRecordNameDefine.EquStrengthenRecordId);
        int row = levels.Find(SlotColumn, slot);
        // A slot without a row stays as it is; no row is added.
        if (row < 0)
            return;
        // This record is among those watched in Register, so the new level can also advance quests
        // that count strengthening.
        levels.Set(row, LevelColumn, levels.Get<int>(row, LevelColumn) + 1);
    }

    /// <summary>
    /// Runs with each movement, so it must be harmless to repeat. Convoy.TryStart does nothing if
    /// the player is on an escort or too far from its start. A convoy without a rule can't start,
    /// as the rule holds its path.
    /// </summary>
    internal static void CheckPositions(Player player)
    {
        foreach (Task quest in Quests.Running(player))
        {
            if (quest.CriteriaType == CRITERIA_TYPE_FIND_PATH && Quests.IsAt(player, quest.NpcList, ArrivalDistance))
                Quests.Advance(player, quest);
            else if (quest.CriteriaType == CRITERIA_TYPE_CONVOY && RuleOf(player, quest) is { } rule)
                Convoy.TryStart(player, quest, rule);
        }
    }

    private static void AskQuestion(Player player, Request request)
    {
        // The client gets the game from the quest's rule and sends it back with the answer, where
        // HandleAnswer finds the quest by it.
        if (Find(player, request.Int(), CRITERIA_TYPE_ANSWER) is { } quest && RuleOf(player, quest) is { } rule)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_ANSWER, Answer_C2S_SubMsg.ANSWER_S2C_SUBMSG_RESOPND,
                Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_TASK, rule.Game);
    }

    private static void HandleAnswer(Player player, Request request)
    {
        // The message is read in order: its kind, the function, the game and perhaps an answer.
        // Answers for other functions aren't handled here.
        if (request.Int() != (int)Answer_S2C_SubMsg.ANSWER_C2S_SUBMSG_START
            || request.Int() != (int)Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_TASK)
            return;
        int game = request.Int();
        if (Quests.Running(player)
            .FirstOrDefault(quest => quest.CriteriaType == CRITERIA_TYPE_ANSWER && RuleOf(player, quest)?.Game == game) is not { } running)
            return;
        // A missing answer is checked as an empty text. After a wrong one the quest stays
        // unchanged, so the player can answer again.
        if (!Escorts.QuizRules.IsRight(player.World, game, request.RemainingCount > 0 ? request.Text() : ""))
        {
            Notices.Show(player, "quiz_wrong");
            return;
        }
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ANSWER, Answer_C2S_SubMsg.ANSWER_S2C_SUBMSG_STOP);
        Quests.Advance(player, running);
    }
}
