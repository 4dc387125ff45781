/*
 * Plays quests against a real server and checks what its rules accept, refuse and pay. Some tests
 * go through the client: StandAt places the role and waits until the server knows it, and
 * SendQuest sends a request and then uses StandAt to wait until it has been handled. Others work
 * inside a callback of _server.Change or _server.Read, where they write quest rows directly, call
 * player.Request and see the result at once. Main and MainOf read row 0 of the task record, which
 * is why tests clear that record before they add a quest of their own.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fame;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Quests;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine.TASK_CLIENT_SECOND;
using Record = Orrin.LocalServer.World.Record;

namespace Orrin.LocalServer.Tests;

/// <summary>The server checks what the client reports about quests.</summary>
public sealed class QuestTests : IDisposable
{
    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    private readonly GameClient _client = new();
    /// <summary>
    /// The place of the last StandAt, from which SendQuest takes its small step. Both start at 0,
    /// so a request sent before any StandAt would move the role to the scene's origin.
    /// </summary>
    private float _x;
    private float _z;

    public QuestTests()
    {
        _client.Connect(_server.ListAddress);
        _client.Play("Wei");
    }

    /// <summary>
    /// Reads the server's own record, not the client's copy, so it can be checked right after
    /// SendQuest without waiting for an update to arrive.
    /// </summary>
    private (int Quest, TaskStages Stage, string Progress) Main => _server.Read(static world => MainOf(world.Players.Single()));

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    /// <summary>Clients pause the role in its sprint and in the air until the player has read which key to press.</summary>
    [Fact]
    public void AQuestThatStartsWithAFlightCostsNoEnergy()
    {
        const int sprintStage = 5, leapStage = 6;
        const int flightQuest = 202;
        _server.Change(world =>
        {
            Player player = world.Players.Single();
            player.Set(ObjPropDefine.PropFlyEnergy, 10);
            // A row holds the quest in column 0, its progress in 2, the total in 3 and the stage
            // in 4. Writing it directly starts the quest without its NPC and without the quests
            // before it.
            player.Record(TaskRecordId).Add(flightQuest, 1, "0", "1", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", "");
            foreach (int stage in (int[])[sprintStage, leapStage])
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, stage, 0, 0, 0f);
        });
        Assert.True(_server.Read(static world => world.Players.Single() is var player
            && player.Get(ObjPropDefine.PropFlyEnergy, 0) == player.Get(ObjPropDefine.PropMaxFlyEnergy, 0)));
    }

    [Fact]
    public void InvalidQuestRequestsHaveNoEffect()
    {
        // Requests from too far away, about another NPC or before the quest is accepted change nothing. Distant players are led to the NPC.
        var quests = new ServerMessages(_client, CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG);
        StandAt(20, 100);
        SendQuest(CLIENT_QUEST_SUB_ACTIVE, 101);
        _client.WaitUntil(() => quests.All<int>(MessageDefine.TASK_SERVER_SECOND.SERVER_QUEST_SUB_FINDPATH).Contains(101));
        SendQuest(CLIENT_QUEST_SUB_SUBMIT, 101);
        Assert.Equal((101, TaskStages.TASK_STAGE_LOCK, "0"), Main);

        // Here the role is near enough to accept the quest. The conversation is reported with
        // npc_wei, though the quest wants npc_hua, so the progress stays at 0 and the submission
        // fails too.
        StandAt(125, 91);
        SendQuest(CLIENT_QUEST_SUB_ACTIVE, 101);
        SendQuest(CLIENT_QUEST_SUB_DIALOGEND, 101, "npc_wei");
        SendQuest(CLIENT_QUEST_SUB_SUBMIT, 101);
        Assert.Equal((101, TaskStages.TASK_STAGE_ACTIVE, "0"), Main);

        StandAt(113, 90);
        SendQuest(CLIENT_QUEST_SUB_DIALOGEND, 101, "npc_hua");
        Assert.Equal((101, TaskStages.TASK_STAGE_SUBMIT, "1"), Main);
    }

    [Fact]
    public void AQuestCannotBeSubmittedWithAFullBag()
    {
        StandAt(125, 91);
        SendQuest(CLIENT_QUEST_SUB_ACTIVE, 101);
        StandAt(113, 90);
        SendQuest(CLIENT_QUEST_SUB_DIALOGEND, 101, "npc_hua");
        _server.Change(world => FillBags(world.Players.Single()));
        SendQuest(CLIENT_QUEST_SUB_SUBMIT, 101);
        Assert.Equal(101, Main.Quest);

        // Free slots in the temporary container alone are enough for the submission, although the
        // bag itself is still full.
        _server.Change(world => world.Players.Single().Container(VIEWPORT_ITEM_TEMPBOX).Clear());
        long copper = Copper;
        SendQuest(CLIENT_QUEST_SUB_SUBMIT, 101);
        // The repeated request must not pay again: copper rises by 50 once, and the next quest,
        // 102, stays locked.
        SendQuest(CLIENT_QUEST_SUB_SUBMIT, 101);
        Assert.Equal((102, TaskStages.TASK_STAGE_LOCK, "0"), Main);
        Assert.Equal(copper + 50, Copper);
    }

    private long Copper => _server.Read(static world => Purse.BalanceOf(world.Players.Single(), Currency.Copper));

    [Fact]
    public void ItemsOfAQuestAreTakenBackWithIt()
    {
        _server.Change(static world => world.Players.Single().Record(TaskCompleteRecordId).Add(105));
        StandAt(125, 91);
        SendQuest(CLIENT_QUEST_ACCEPT_BYNPC, "npc_wei");
        Assert.Equal(1, CountLetters());
        SendQuest(CLIENT_QUEST_SUB_GIVEUP, 205);
        Assert.Equal(0, CountLetters());
        // With no slot for the letter, the quest itself must be refused; otherwise the player
        // would have it without the item that belongs to it.
        _server.Change(world => FillBags(world.Players.Single()));
        SendQuest(CLIENT_QUEST_ACCEPT_BYNPC, "npc_wei");
        Assert.False(_server.Read(static world => world.Players.Single().Record(TaskRecordId).Find(0, 205)) >= 0);

        int CountLetters() => _server.Read(static world => Bag.CountOf(world.Players.Single(), "Item8090002"));
    }

    /// <summary>
    /// Each day has one quest, not the same as the day before. All can be completed, and give more experience at higher levels.
    /// </summary>
    [Fact]
    public void EachDayHasAnotherDailyQuest()
    {
        const int daily = (int)TaskType.Type.QUEST_TYPE_DAILY;
        // The whole test runs in one callback, so requests take effect at once and the calendar
        // can be moved by days without waiting.
        _server.Change(static world =>
        {
            Player player = world.Players.Single();
            Task[] quests = [.. world.Tables.Get<TaskData>().GetAll()];
            player.Record(TaskRecordId).Clear();
            foreach (Task quest in quests.Where(static quest => (int)quest.Type != daily))
                player.Record(TaskCompleteRecordId).Add(quest.ID);

            Task[] dailyQuests = [.. quests.Where(static quest => (int)quest.Type == daily)];
            // Select is lazy, but the spread runs it once, in order, so each pass is one day. The
            // index also sets the level: 10 on the first day, 20 on the second.
            long[] experience = [.. dailyQuests.Select((quest, day) =>
            {
                Assert.Equal([quest.ID], TakeQuests());
                Complete(player, quest);
                GoTo(player, quest.SubmitTaskNpc);
                player.Set(ObjPropDefine.PropLevel, 10 * (day + 1));
                // From 0, the experience read at the end of the pass is what this quest gave.
                player.Set(ObjPropDefine.PropPlayerExp, 0L);
                SendQuest(CLIENT_QUEST_SUB_SUBMIT, quest.ID);
                Assert.Empty(TakeQuests());
                world.AdvanceTo(world.Now.AddDays(1));
                return player.Get(ObjPropDefine.PropPlayerExp, 0L);
            })];
            Assert.All(experience, static amount => Assert.True(amount > 0));
            Assert.True(experience[^1] > experience[0]);
            // After as many days as there are daily quests, the first comes round again, even
            // though it has been completed.
            Assert.Equal([dailyQuests[0].ID], TakeQuests());

            // While the player still has the quest of an earlier day, there is no other one.
            world.AdvanceTo(world.Now.AddDays(7));
            Assert.Equal([dailyQuests[0].ID], TakeQuests());

            // Returns the quests in all active rows, not just the new one, so that a surplus quest
            // would fail the comparison.
            int[] TakeQuests()
            {
                SendQuest(CLIENT_QUEST_SUB_ACCEPT, daily);
                Record activeQuests = player.Record(TaskRecordId);
                return [.. Enumerable.Range(0, activeQuests.Count).Select(row => activeQuests.Get<int>(row, 0))];
            }

            void SendQuest(MessageDefine.TASK_CLIENT_SECOND message, params object[] values) =>
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, [message, .. values]);
        });
    }

    /// <summary>
    /// Meets the goal of a quest that the player already has, according to its criteria type. A
    /// type with no case here does nothing, and the caller would then still find the quest active
    /// after submitting it.
    /// </summary>
    private static void Complete(Player player, Task quest)
    {
        GameWorld world = player.World;
        switch (quest.CriteriaType)
        {
            case TaskType.SubType.CRITERIA_TYPE_GATHER:
                Scene scene = world.Scene(int.Parse(quest.Scene))!;
                for (int count = 0; count < quest.Count; count++)
                {
                    // Looks the item up again in each pass, since a gathered one may be gone, and
                    // puts the player right on it to be within reach. First throws if too few are
                    // left.
                    player.GoTo(scene, scene.Entities.First(entity => entity.Get(ObjPropDefine.PropConfig, "") == quest.QuestItem)
                        .Position);
                    SendQuest(CLIENT_QUEST_SUB_GATHERITEM, quest.QuestItem);
                }
                break;
            case TaskType.SubType.CRITERIA_TYPE_KILL_NPC:
                for (int count = 0; count < quest.Count; count++)
                {
                    // The monster appears at the player's own position with 1 HP, so it is within
                    // reach and nearly dead. The hits repeat until it dies, in case one does no
                    // harm.
                    var monster = (Monster)world.Spawn(quest.NpcList, player.Scene!, player.Position);
                    monster.Set(ObjPropDefine.PropHP, 1L);
                    while (monster.HP > 0)
                        CombatActions.Hit(player, monster, new SkillRule(), 0, 0);
                }
                break;
            case TaskType.SubType.CRITERIA_TYPE_TALK:
                GoTo(player, quest.NpcList);
                SendQuest(CLIENT_QUEST_SUB_DIALOGEND, quest.ID, quest.NpcList);
                break;
            case TaskType.SubType.CRITERIA_TYPE_FIND_PATH:
                // A player who gives the quest up gets the same one again. At its destination it is done at once.
                GoTo(player, quest.NpcList);
                // Giving up comes first, because a player who still has a daily quest gets no
                // other.
                SendQuest(CLIENT_QUEST_SUB_GIVEUP, quest.ID);
                SendQuest(CLIENT_QUEST_SUB_ACCEPT, (int)quest.Type);
                break;
            case TaskType.SubType.CRITERIA_TYPE_ANSWER:
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_ANSWER, 1, (int)Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_TASK,
                    world.Rules.Get<QuestRules>().Find(quest.ID)!.Game, ",,,");
                break;
            case TaskType.SubType.CRITERIA_TYPE_DESTORY_REPAIR_BUILDING:
                GoTo(player, quest.NpcList);
                SendQuest(CLIENT_QUEST_SUB_USEITEM, quest.QuestItem, quest.ID);
                break;
        }

        void SendQuest(MessageDefine.TASK_CLIENT_SECOND message, params object[] values) =>
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, [message, .. values]);
    }

    /// <summary>
    /// Finds the scene through the position's table row and the coordinates through its name. A
    /// name that isn't in the table ends in an exception.
    /// </summary>
    private static void GoTo(Player player, string positionName) => player.GoTo(
        player.World.Scene(int.Parse(player.World.Tables.Get<TargetPositionData>().Find(positionName)!.SceneID))!,
        player.World.PositionOf(positionName));

    [Fact]
    public void EachMinigameIsPartOfAnAvailableQuest()
    {
        // Duplicates aren't removed, so the sorted list is 1, 2, 3 only if each type of game is
        // won in exactly one entry.
        Assert.Equal([1, 2, 3], _server.Read(static world =>
        {
            Record quests = world.Players.Single().Record(TaskRecordId);
            return world.Tables.Get<AnswerData>().GetAll().Where(static game => game.gameType > 0).Where(Wins)
                .Select(static game => game.gameType).Order().ToArray();

            // Tells whether a game belongs to a quest that players can get and whether the answer
            // finishes that quest. The quest must be a main one or be offered in TaskAcceptData; a
            // game without a rule doesn't count.
            bool Wins(Answer game)
            {
                if (world.Rules.Get<QuestRules>().GetAll().FirstOrDefault(rule => rule.Game == game.answerId) is not { } rule
                    || (world.Tables.Get<TaskData>().Find(rule.Id)!.Type != TaskType.Type.QUEST_TYPE_MAIN
                        && !world.Tables.Get<TaskAcceptData>().GetAll().Any(offer => offer.TaskId == rule.Id)))
                    return false;
                quests.Clear();
                quests.Add(rule.Id, 1, "0", "1", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", "");
                world.Players.Single().Request(CustomHeader.CLIENT_CUSTOMMSG_ANSWER, 1,
                    (int)Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_TASK, game.answerId, ",,,");
                return quests.Get<int>(0, 4) == (int)TaskStages.TASK_STAGE_SUBMIT;
            }
        }));
    }

    [Fact]
    public void TheQuestForAZoneIsDoneWhenItIsCleared()
    {
        _server.Change(static world =>
        {
            Player player = world.Players.Single();
            player.Record(TaskRecordId).Clear();
            player.Record(TaskRecordId).Add(112, 1, "0", "1", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", "");
            // Zone 502 isn't the one that quest 112 asks for, so this changes nothing; 501 below
            // completes it.
            player.Record(TeamSecretClearRecordName).Put(502, 1);
        });
        Assert.Equal((112, TaskStages.TASK_STAGE_ACTIVE, "0"), Main);
        _server.Change(static world => world.Players.Single().Record(TeamSecretClearRecordName).Put(501, 1));
        Assert.Equal((112, TaskStages.TASK_STAGE_SUBMIT, "1"), Main);
    }

    /// <summary>Players may already be waiting where the boy with the tea starts.</summary>
    [Fact]
    public void TheEscortedNpcAppearsAtTheStart()
    {
        _server.Change(static world =>
        {
            Player player = world.Players.Single();
            player.Record(TaskRecordId).Clear();
            player.Record(TaskRecordId).Add(106, 1, "0", "1", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", "");
            player.GoTo(world.Scene(11)!, world.PositionOf("place_tea_road"));
        });
        _client.Requester.OnReady();
        _client.WaitUntil(() => _server.Read(static world =>
            world.Players.Single().Scene!.Entities.Any(static entity => entity.Get(ObjPropDefine.PropConfig, "") == "npc_dou")));
    }

    [Fact]
    public void TheStoryContinuesAfterTheTablesHaveChanged()
    {
        // The numbers don't give the order of the story: 132 comes between 121 and 122.
        const int firstQuest = 121, addedQuest = 132, nextQuest = 122, countedQuest = 126, changedQuest = 128;

        // New quests before a completed one count as done. A quest that has another goal now starts again.
        Assert.Equal((123, TaskStages.TASK_STAGE_LOCK, "0"), MainQuestAfter([firstQuest, nextQuest]));
        Assert.Equal((changedQuest, TaskStages.TASK_STAGE_LOCK, "0"),
            MainQuestAfter([firstQuest, nextQuest, 123, 124, 125, 126, 127], (changedQuest, "5", "8")));

        // Other new quests come next, even if a later quest has already been offered.
        Assert.Equal(addedQuest, MainQuestAfter([firstQuest]).Quest);
        Assert.Equal(addedQuest, MainQuestAfter([firstQuest], (nextQuest, "0", "1"), TaskStages.TASK_STAGE_LOCK).Quest);

        // The quest's progress of two victories still counts, although the player's own counter of victories is at 0.
        Assert.Equal((countedQuest, TaskStages.TASK_STAGE_SUBMIT, "3"),
            MainQuestAfter([firstQuest, nextQuest, 123, 124, 125], (countedQuest, "2", "3")));

        (int Quest, TaskStages Stage, string Progress) MainQuestAfter(int[] completed,
            (int Id, string Progress, string Total)? running = null,
            TaskStages stage = TaskStages.TASK_STAGE_ACTIVE) => _server.Read(world =>
        {
            Player player = world.Players.Single();
            player.Record(TaskRecordId).Clear();
            player.Record(TaskCompleteRecordId).Clear();
            Array.ForEach(completed, id => player.Record(TaskCompleteRecordId).Add(id));
            if (running is { } quest)
                player.Record(TaskRecordId).Add(quest.Id, 1, quest.Progress, quest.Total, (int)stage, 0, "", "");

            // Saves and loads the player, who then wins a zone.
            player = player.CreateCopy();
            // For quest 126 this is the missing victory: 2 and 1 make 3 of 3.
            Achievements.Add(player, "zone");
            return MainOf(player);
        });
    }

    /// <summary>
    /// Takes row 0, so the record needs at least one row, and the quest in question must be the
    /// first.
    /// </summary>
    private static (int Quest, TaskStages Stage, string Progress) MainOf(Player player)
    {
        Record rows = player.Record(TaskRecordId);
        return (rows.Get<int>(0, 0), (TaskStages)rows.Get<int>(0, 4), rows.Get<string>(0, 2));
    }

    private static void FillBags(Player player)
    {
        // FreeSlot is asked again after each item; once it isn't above 0, the container is full
        // and the loop ends.
        foreach (int view in (int[])[VIEWPORT_ITEM_BOX, VIEWPORT_ITEM_TEMPBOX])
            while (player.Container(view).FreeSlot() is > 0 and int slot)
                player.Container(view).Put(slot, Bag.NewItemProperties("Item1010002", 1, 0));
    }

    /// <summary>
    /// Waits until the server has exactly this X, which works because the float is passed on
    /// unchanged. Z isn't compared, so X must differ from the last one, or the wait ends at once.
    /// </summary>
    private void StandAt(float x, float z)
    {
        (_x, _z) = (x, z);
        _client.Requester.OnStopMove(x, 0, z, 1);
        _client.WaitUntil(() => _server.Read(world => world.Players.Single().Position.X == x));
    }

    /// <summary>Sends a request, then moves the role a little: a server that knows the new position has handled the request.</summary>
    private void SendQuest(MessageDefine.TASK_CLIENT_SECOND message, params object[] values)
    {
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, [(int)message, .. values]);
        // The step changes X each time, for example from 125 to 125.01 and then 125.02, which is
        // enough for the wait in StandAt and too little to leave the NPC's reach.
        StandAt(_x + 0.01f, _z);
    }
}
