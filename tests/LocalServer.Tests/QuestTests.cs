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

/// <summary>What a client says of its quests is a claim.</summary>
public sealed class QuestTests : IDisposable
{
    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    private readonly GameClient _client = new();
    private float _x;
    private float _z;

    public QuestTests()
    {
        _client.Connect(_server.ListAddress);
        _client.Play("Wei");
    }

    private (int Quest, TaskStages Stage, string Progress) Main => _server.Read(static world => MainOf(world.Players.Single()));

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    /// <summary>A client holds the role in its sprint, and in the air, until the player has read what to press.</summary>
    [Fact]
    public void AQuestThatBeginsWithAFlightTakesNoStrengthForIt()
    {
        const int sprint = 5, leap = 6;
        const int flight = 202;
        _server.Change(world =>
        {
            Player player = world.Players.Single();
            player.Set(ObjPropDefine.PropFlyEnergy, 10);
            player.Record(TaskRecordId).Add(flight, 1, "0", "1", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", "");
            foreach (int stage in (int[])[sprint, leap])
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_USE_FLYING_SKILL, stage, 0, 0, 0f);
        });
        Assert.True(_server.Read(static world => world.Players.Single() is var player
            && player.Get(ObjPropDefine.PropFlyEnergy, 0) == player.Get(ObjPropDefine.PropMaxFlyEnergy, 0)));
    }

    [Fact]
    public void OnlyWhatIsTrueCounts()
    {
        // From afar, to somebody else, before it is taken: nothing. Who answers from afar is led back.
        var quests = new ServerMessages(_client, CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG);
        StandAt(20, 100);
        Say(CLIENT_QUEST_SUB_ACTIVE, 101);
        _client.WaitUntil(() => quests.All<int>(MessageDefine.TASK_SERVER_SECOND.SERVER_QUEST_SUB_FINDPATH).Contains(101));
        Say(CLIENT_QUEST_SUB_SUBMIT, 101);
        Assert.Equal((101, TaskStages.TASK_STAGE_LOCK, "0"), Main);

        StandAt(125, 91);
        Say(CLIENT_QUEST_SUB_ACTIVE, 101);
        Say(CLIENT_QUEST_SUB_DIALOGEND, 101, "npc_wei");
        Say(CLIENT_QUEST_SUB_SUBMIT, 101);
        Assert.Equal((101, TaskStages.TASK_STAGE_ACTIVE, "0"), Main);

        StandAt(113, 90);
        Say(CLIENT_QUEST_SUB_DIALOGEND, 101, "npc_hua");
        Assert.Equal((101, TaskStages.TASK_STAGE_SUBMIT, "1"), Main);
    }

    [Fact]
    public void AFullBagKeepsTheQuest()
    {
        StandAt(125, 91);
        Say(CLIENT_QUEST_SUB_ACTIVE, 101);
        StandAt(113, 90);
        Say(CLIENT_QUEST_SUB_DIALOGEND, 101, "npc_hua");
        _server.Change(world => FillBags(world.Players.Single()));
        Say(CLIENT_QUEST_SUB_SUBMIT, 101);
        Assert.Equal(101, Main.Quest);

        _server.Change(world => world.Players.Single().Container(VIEWPORT_ITEM_TEMPBOX).Clear());
        long copper = Copper;
        Say(CLIENT_QUEST_SUB_SUBMIT, 101);
        Say(CLIENT_QUEST_SUB_SUBMIT, 101);
        Assert.Equal((102, TaskStages.TASK_STAGE_LOCK, "0"), Main);
        Assert.Equal(copper + 50, Copper);
    }

    private long Copper => _server.Read(static world => Purse.BalanceOf(world.Players.Single(), Currency.Copper));

    [Fact]
    public void WhatAGiverHandsOverGoesWithTheQuest()
    {
        _server.Change(static world => world.Players.Single().Record(TaskCompleteRecordId).Add(105));
        StandAt(125, 91);
        Say(CLIENT_QUEST_ACCEPT_BYNPC, "npc_wei");
        Assert.Equal(1, Letters());
        Say(CLIENT_QUEST_SUB_GIVEUP, 205);
        Assert.Equal(0, Letters());
        _server.Change(world => FillBags(world.Players.Single()));
        Say(CLIENT_QUEST_ACCEPT_BYNPC, "npc_wei");
        Assert.False(_server.Read(static world => world.Players.Single().Record(TaskRecordId).Find(0, 205)) >= 0);

        int Letters() => _server.Read(static world => Bag.CountOf(world.Players.Single(), "Item8090002"));
    }

    /// <summary>
    /// Each day brings one errand, which isn't yesterday's. All of them can be done, and they teach more the higher one's level is.
    /// </summary>
    [Fact]
    public void EachDayHasAnErrandOfItsOwn()
    {
        const int daily = (int)TaskType.Type.QUEST_TYPE_DAILY;
        _server.Change(static world =>
        {
            Player player = world.Players.Single();
            Task[] quests = [.. world.Tables.Get<TaskData>().GetAll()];
            player.Record(TaskRecordId).Clear();
            foreach (Task quest in quests.Where(static quest => (int)quest.Type != daily))
                player.Record(TaskCompleteRecordId).Add(quest.ID);

            Task[] errands = [.. quests.Where(static quest => (int)quest.Type == daily)];
            long[] taught = [.. errands.Select((errand, day) =>
            {
                Assert.Equal([errand.ID], Take());
                Do(player, errand);
                GoTo(player, errand.SubmitTaskNpc);
                player.Set(ObjPropDefine.PropLevel, 10 * (day + 1));
                player.Set(ObjPropDefine.PropPlayerExp, 0L);
                Say(CLIENT_QUEST_SUB_SUBMIT, errand.ID);
                Assert.Empty(Take());
                world.AdvanceTo(world.Now.AddDays(1));
                return player.Get(ObjPropDefine.PropPlayerExp, 0L);
            })];
            Assert.All(taught, static amount => Assert.True(amount > 0));
            Assert.True(taught[^1] > taught[0]);
            Assert.Equal([errands[0].ID], Take());

            // What isn't done by midnight can still be done. Until then there is no other.
            world.AdvanceTo(world.Now.AddDays(7));
            Assert.Equal([errands[0].ID], Take());

            int[] Take()
            {
                Say(CLIENT_QUEST_SUB_ACCEPT, daily);
                Record running = player.Record(TaskRecordId);
                return [.. Enumerable.Range(0, running.Count).Select(row => running.Get<int>(row, 0))];
            }

            void Say(MessageDefine.TASK_CLIENT_SECOND what, params object[] values) =>
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, [what, .. values]);
        });
    }

    private static void Do(Player player, Task quest)
    {
        GameWorld world = player.World;
        switch (quest.CriteriaType)
        {
            case TaskType.SubType.CRITERIA_TYPE_GATHER:
                Scene scene = world.Scene(int.Parse(quest.Scene))!;
                for (int time = 0; time < quest.Count; time++)
                {
                    player.GoTo(scene, scene.Entities.First(entity => entity.Get(ObjPropDefine.PropConfig, "") == quest.QuestItem)
                        .Position);
                    Say(CLIENT_QUEST_SUB_GATHERITEM, quest.QuestItem);
                }
                break;
            case TaskType.SubType.CRITERIA_TYPE_KILL_NPC:
                for (int time = 0; time < quest.Count; time++)
                {
                    var monster = (Monster)world.Spawn(quest.NpcList, player.Scene!, player.Position);
                    monster.Set(ObjPropDefine.PropHP, 1L);
                    while (monster.HP > 0)
                        CombatActions.Hit(player, monster, new SkillRule(), 0, 0);
                }
                break;
            case TaskType.SubType.CRITERIA_TYPE_TALK:
                GoTo(player, quest.NpcList);
                Say(CLIENT_QUEST_SUB_DIALOGEND, quest.ID, quest.NpcList);
                break;
            case TaskType.SubType.CRITERIA_TYPE_FIND_PATH:
                // Whoever takes it there is there already. It is the same when it is taken anew.
                GoTo(player, quest.NpcList);
                Say(CLIENT_QUEST_SUB_GIVEUP, quest.ID);
                Say(CLIENT_QUEST_SUB_ACCEPT, (int)quest.Type);
                break;
            case TaskType.SubType.CRITERIA_TYPE_ANSWER:
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_ANSWER, 1, (int)Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_TASK,
                    world.Rules.Get<QuestRules>().Find(quest.ID)!.Game, ",,,");
                break;
            case TaskType.SubType.CRITERIA_TYPE_DESTORY_REPAIR_BUILDING:
                GoTo(player, quest.NpcList);
                Say(CLIENT_QUEST_SUB_USEITEM, quest.QuestItem, quest.ID);
                break;
        }

        void Say(MessageDefine.TASK_CLIENT_SECOND what, params object[] values) =>
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, [what, .. values]);
    }

    private static void GoTo(Player player, string place) => player.GoTo(
        player.World.Scene(int.Parse(player.World.Tables.Get<TargetPositionData>().Find(place)!.SceneID))!, player.World.PositionOf(place));

    [Fact]
    public void EachSmallGameIsPlayedInAQuestThatSomebodyGives()
    {
        Assert.Equal([1, 2, 3], _server.Read(static world =>
        {
            Record quests = world.Players.Single().Record(TaskRecordId);
            return world.Tables.Get<AnswerData>().GetAll().Where(static game => game.gameType > 0).Where(Wins)
                .Select(static game => game.gameType).Order().ToArray();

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
    public void AZoneCountsOnceItIsCleared()
    {
        _server.Change(static world =>
        {
            Player player = world.Players.Single();
            player.Record(TaskRecordId).Clear();
            player.Record(TaskRecordId).Add(112, 1, "0", "1", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", "");
            player.Record(TeamSecretClearRecordName).Put(502, 1);
        });
        Assert.Equal((112, TaskStages.TASK_STAGE_ACTIVE, "0"), Main);
        _server.Change(static world => world.Players.Single().Record(TeamSecretClearRecordName).Put(501, 1));
        Assert.Equal((112, TaskStages.TASK_STAGE_SUBMIT, "1"), Main);
    }

    /// <summary>The valley's entrance is where the boy with the tea sets out: who arrives there may stand until he comes.</summary>
    [Fact]
    public void ACompanionComesToWhoeverWaitsAtTheStart()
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
    public void TheStoryGoesOnWhereItWasThoughTheTablesHaveChanged()
    {
        const int first = 121, added = 132, next = 122, counted = 126, changed = 128;

        // New quests have come before one that he has done. The one that he does asked for something else.
        Assert.Equal((123, TaskStages.TASK_STAGE_LOCK, "0"), AfterComingBack([first, next]));
        Assert.Equal((changed, TaskStages.TASK_STAGE_LOCK, "0"),
            AfterComingBack([first, next, 123, 124, 125, 126, 127], (changed, "5", "8")));
        Assert.Equal(added, AfterComingBack([first]).Quest);
        Assert.Equal(added, AfterComingBack([first], (next, "0", "1"), TaskStages.TASK_STAGE_LOCK).Quest);

        // What he had won before it counted anew still counts.
        Assert.Equal((counted, TaskStages.TASK_STAGE_SUBMIT, "3"), AfterComingBack([first, next, 123, 124, 125], (counted, "2", "3")));

        (int Quest, TaskStages Stage, string Progress) AfterComingBack(int[] done, (int Id, string Progress, string Total)? running = null,
            TaskStages stage = TaskStages.TASK_STAGE_ACTIVE) => _server.Read(world =>
        {
            Player player = world.Players.Single();
            player.Record(TaskRecordId).Clear();
            player.Record(TaskCompleteRecordId).Clear();
            Array.ForEach(done, id => player.Record(TaskCompleteRecordId).Add(id));
            if (running is { } one)
                player.Record(TaskRecordId).Add(one.Id, 1, one.Progress, one.Total, (int)stage, 0, "", "");

            // What is saved of him, and read again. Then he wins a dungeon with others.
            player = player.CreateCopy();
            Achievements.Add(player, "zone");
            return MainOf(player);
        });
    }

    private static (int Quest, TaskStages Stage, string Progress) MainOf(Player player)
    {
        Record rows = player.Record(TaskRecordId);
        return (rows.Get<int>(0, 0), (TaskStages)rows.Get<int>(0, 4), rows.Get<string>(0, 2));
    }

    private static void FillBags(Player player)
    {
        foreach (int view in (int[])[VIEWPORT_ITEM_BOX, VIEWPORT_ITEM_TEMPBOX])
            while (player.Container(view).FreeSlot() is > 0 and int slot)
                player.Container(view).Put(slot, Bag.NewItemProperties("Item1010002", 1, 0));
    }

    private void StandAt(float x, float z)
    {
        (_x, _z) = (x, z);
        _client.Requester.OnStopMove(x, 0, z, 1);
        _client.WaitUntil(() => _server.Read(world => world.Players.Single().Position.X == x));
    }

    /// <summary>A small step afterwards shows when the server has heard it.</summary>
    private void Say(MessageDefine.TASK_CLIENT_SECOND what, params object[] values)
    {
        _client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, [(int)what, .. values]);
        StandAt(_x + 0.01f, _z);
    }
}
