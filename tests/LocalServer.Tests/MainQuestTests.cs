/*
 * Plays the chain of main quests on a test server and checks that each one can be finished, pays
 * its award and is followed by the next. The chain test reads the current quest from the player's
 * task record, activates it at its NPC if it's locked, lets Complete fulfil its criterion and
 * submits it. Complete chooses the steps by criterion type: some use the client's messages, others
 * change the world directly to skip long play. A second test runs a single dungeon quest at level
 * 14. The quest's stage lives on the server and is read again after each step.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Escorts;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.TASK_CLIENT_SECOND;
using static Orrin.Data.Tables.TaskType.SubType;
using Record = Orrin.LocalServer.World.Record;

namespace Orrin.LocalServer.Tests;

/// <summary>The main quests after the first hour. Many of them introduce a function that has just been unlocked.</summary>
public sealed class MainQuestTests : ServerFixture
{
    private const int FirstQuest = 113;
    /// <summary>
    /// Up to this quest, a level criterion may ask for more experience than the quests gave.
    /// Complete asserts that limit.
    /// </summary>
    private const int WhiteTigerQuest = 121;
    private const int LastQuest = 138;

    /// <summary>
    /// Asks the server at each use, so it shows the effect of the latest step. Without a main
    /// quest, the ID is 0.
    /// </summary>
    private (int Quest, TaskStages Stage) Main => Read(static player => QuestOf(player, TaskType.Type.QUEST_TYPE_MAIN));

    [Fact]
    public void EachMainQuestCanBeDoneAndLeadsToTheNext()
    {
        Execute($"quest {FirstQuest}");
        Execute("exp 11000");
        int last = 0;
        // Submitting a quest makes the next one current, so Main.Quest then gives the next ID.
        // It's 0 after the last quest, which ends the loop.
        for (int id = FirstQuest; id != 0; id = Main.Quest)
        {
            last = id;
            Task quest = Read(player => Find(player, id));
            if (Main.Stage == TaskStages.TASK_STAGE_LOCK)
                SendAt(quest.ActiveTaskNpc, CLIENT_QUEST_SUB_ACTIVE, id);
            Assert.NotEqual(TaskStages.TASK_STAGE_LOCK, Main.Stage);
            // A quest whose criterion is already met may be ready to submit at once. Complete must
            // not run then: its level case, for example, asserts that a level is still missing.
            if (Main.Stage == TaskStages.TASK_STAGE_ACTIVE)
                Complete(quest);
            WaitUntil(() => Main == (id, TaskStages.TASK_STAGE_SUBMIT), $"quest {id} is done");

            (long copper, int stones) = Read(static player =>
                (Purse.BalanceOf(player, Currency.Copper), Bag.CountOf(player, "Item2010001")));
            // The balances are read just before this, so that only the award lies between the two
            // readings.
            SendAt(quest.SubmitTaskNpc, CLIENT_QUEST_SUB_SUBMIT, id);
            Award award = Read(player => player.World.Tables.Get<AwardData>().Find(quest.AwardID)!);
            // The item list is split at commas and colons, and counts as 0 stones if it lacks the
            // item. With 500 copper and 2 stones before, an award of 300 copper and
            // "Item2010001:3" must leave 800 and 5.
            Assert.Equal((copper + award.CapitalCopper,
                stones + TemplateUtilTools.FormatKeyNumber(award.ItemList, [','], [':']).GetValueOrDefault("Item2010001")),
                Read(static player => (Purse.BalanceOf(player, Currency.Copper), Bag.CountOf(player, "Item2010001"))));
        }
        Assert.Equal(LastQuest, last);
    }

    /// <summary>Also for players who haven't cleared the earlier dungeons.</summary>
    [Fact]
    public void AQuestUnlocksItsDungeon()
    {
        const int id = 137;
        Execute("level 14");
        Execute($"quest {id}");
        Task quest = Read(static player => Find(player, id));
        SendAt(quest.ActiveTaskNpc, CLIENT_QUEST_SUB_ACTIVE, id);
        Complete(quest);
        // Checked without waiting, so Complete must leave the quest ready to submit when it
        // returns.
        Assert.Equal((id, TaskStages.TASK_STAGE_SUBMIT), Main);
    }

    /// <summary>
    /// Column 0 of the task record holds the quest's ID and column 4 its stage. The type isn't in
    /// the record, so it's looked up in the quest table.
    /// </summary>
    private static (int Quest, TaskStages Stage) QuestOf(Player player, TaskType.Type type)
    {
        Record rows = player.Record(TaskRecordId);
        // The fallback is -1 because row 0 is a valid match, which the usual default of 0 couldn't
        // be told apart from.
        int row = Enumerable.Range(0, rows.Count).FirstOrDefault(row => Find(player, rows.Get<int>(row, 0)).Type == type, -1);
        return row < 0 ? default : (rows.Get<int>(row, 0), (TaskStages)rows.Get<int>(row, 4));
    }

    private static Task Find(Player player, int id) => player.World.Tables.Get<TaskData>().Find(id)!;

    /// <summary>
    /// Puts the player where the NPC stands, then sends the message from there. The NPC needs a row
    /// in the target position table with a numeric SceneID. Extra values follow the quest's ID.
    /// </summary>
    private void SendAt(string npc, TASK_CLIENT_SECOND message, int quest, params object[] values)
    {
        Change(player =>
        {
            TargetPosition target = player.World.Tables.Get<TargetPositionData>().Find(npc)!;
            player.GoTo(player.World.Scene(int.Parse(target.SceneID, null))!, player.World.PositionOf(npc));
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, [(int)message, quest, .. values]);
    }

    /// <summary>
    /// Does what the criterion asks for, and may leave the player in another place or scene. The
    /// quest must be active in the player's record. A type without a case fails at once, instead of
    /// letting the caller's wait run out.
    /// </summary>
    private void Complete(Task quest)
    {
        switch (quest.CriteriaType)
        {
            case CRITERIA_TYPE_RIDE_FEED:
                const string hay = "Item3110001";
                Change(static player => Bag.Give(player, hay, 3));
                // One message per meal. It names the hay by its iColorLevel, not by its ID.
                for (int meal = 0; meal < quest.Count; meal++)
                    Send(CustomHeader.CLIENT_CUSTOMMSG_RIDE, (int)C2S_Mount_Sub_Msg.CS_MOUNT_SINGLE_FEED,
                        Read(static player => player.World.Tables.Get<ItemClientData>().Find(hay)!.iColorLevel));
                break;
            case CRITERIA_TYPE_PET_RISE_LVL:
                const string partner = "Pet001";
                Change(static player => Features.Partners.Partners.GivePartner(player, partner));
                // Counts from level 1, so a goal of 5 sends four messages.
                for (int level = 1; level < quest.Count; level++)
                    Send(CustomHeader.CLIENT_CUSTOMMSG_PET, (int)CSPartnerMsg.PET_RISE_LEVEL, partner);
                break;
            case CRITERIA_TYPE_JOIN_GUILD:
                Change(static player => Purse.Change(player, Currency.Gold, 1_000));
                Send(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)CSGuildMsg.CS_GUILD_CREATE, new WideStr("Ten Bowls"), 0, new WideStr("龍"));
                break;
            case CRITERIA_TYPE_LEVEL_UPGRADE:
                // Up to the white tiger, a few daily activities are needed, too. Later on, the main quests give enough experience.
                Assert.InRange(quest.ID, FirstQuest, WhiteTigerQuest);
                // For a goal of 20, the player must be at level 18 or 19 here. A lower level would
                // mean that the quests give too little experience.
                Assert.InRange(quest.Count - Read(static player => player.Level), 1, 2);
                ReachLevel(quest.Count);
                break;
            case CRITERIA_TYPE_ARENA_JOIN:
                // Must be set up before the request below, or the answer could be missed.
                ServerMessages arena = Receive(CallbackDefine.SERVER_CUSTOMMSG_ARENA_MSG);
                Send(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, (int)ArenaC2SMsg.ARENA_C2S_GET_CANDIDATE);
                WaitUntil(() => arena.Has(ArenaS2CMsg.ARENA_S2C_REV_CANDIDATE_INFO));
                string opponent = arena.Last<(int Count, int, int Rank, string Uid, int, string Name)>(
                    ArenaS2CMsg.ARENA_S2C_REV_CANDIDATE_INFO).Name;
                Send(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, (int)ArenaC2SMsg.ARENA_C2S_CHALLENGE_SOMEONE, new WideStr(opponent));
                Change(static player => ((Battle)player.Scene!.Run!).Win(1));
                break;
            case CRITERIA_TYPE_FINISH_ESCORT:
                // Ends a newly made trip with success, so the route itself isn't played.
                Change(static player =>
                    new Trip(player, player.World.Tables.Get<EscortData>().GetAll()[0], []).End(EscortStates.ESCORT_STATE_SUCCESS));
                break;
            case CRITERIA_TYPE_TOWER_SUCCESS:
                // Pretends that the floors below are cleared. For floor 5, the property goes from
                // 4 to 5 with the victory, which is what KillAll waits for.
                Change(player => player.Set(ObjPropDefine.PropHighestFloor, quest.Count - 1));
                Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_TOWER, (int)C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_START_CHALLENGE, quest.Count);
                KillAll(player => player.Get(ObjPropDefine.PropHighestFloor, 0) == quest.Count);
                Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_TOWER, (int)C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_LEAVE);
                break;
            case CRITERIA_TYPE_TALK:
                SendAt(quest.NpcList, CLIENT_QUEST_SUB_DIALOGEND, quest.ID, quest.NpcList);
                break;
            case CRITERIA_TYPE_CONVOY:
                // Skips the walk, which takes too long for a test.
                Change(player =>
                {
                    Record rows = player.Record(TaskRecordId);
                    int row = rows.Find(0, quest.ID);
                    rows.Set(row, 1, 2);
                    // The same column that QuestOf reads, so the caller's wait sees the quest as
                    // done.
                    rows.Set(row, 4, (int)TaskStages.TASK_STAGE_SUBMIT);
                });
                break;
            case CRITERIA_TYPE_KILL_NPC:
                Execute($"summon {quest.NpcList} {quest.Count}");
                KillAll(static player => QuestOf(player, TaskType.Type.QUEST_TYPE_MAIN).Stage == TaskStages.TASK_STAGE_SUBMIT);
                break;
            // Here, QuestItem holds the dungeon's number. Quests of this type that name a scene go
            // on to the next case with this type, which wins a zone instead.
            case CRITERIA_TYPE_PASS_SECRET when quest.Scene.Length == 0:
                int dungeon = int.Parse(quest.QuestItem, null);
                Send(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, (int)SecretSecondMsg.SECRET_SCENE_IN, dungeon);
                // The player must have arrived in the dungeon before EnterScene and before its run
                // can be ended.
                WaitUntil(() => Read(static player => player.Scene!.Number) == dungeon, $"dungeon {dungeon} is open");
                EnterScene();
                Change(static player => player.Scene!.Run!.End(isWon: true));
                Send(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, (int)SecretSecondMsg.SECRET_SCENE_OUT);
                break;
            case CRITERIA_TYPE_PASS_SECRET or CRITERIA_TYPE_PASS_ANY_SECRET:
                // The victory for an earlier quest doesn't count.
                Assert.Equal("0", Read(player => player.Record(TaskRecordId).ValueOf(quest.ID, 2, "")));
                // A count of 0 still takes one victory.
                for (int time = 0; time < Math.Max(quest.Count, 1); time++)
                    WinZone();
                break;
            case CRITERIA_TYPE_SELECT_CAMP:
                // The nation can't be chosen below this level.
                ReachLevel(Read(static player => player.World.Constant("CampLevel")));
                Send(CustomHeader.CLIENT_CUSTOMMSG_SELECT_CAMP, 1);
                break;
            case CRITERIA_TYPE_FINISH_SPY:
                Change(static player => player.Record(QuestRepeatRecord).Clear());
                Execute("day 1");
                Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)CLIENT_QUEST_SUB_ACCEPT, (int)TaskType.Type.QUEST_TYPE_SPY);
                // The request names only the type, and the server picks the quest, so its ID is
                // read back from the record.
                int spyQuest = Read(static player => QuestOf(player, TaskType.Type.QUEST_TYPE_SPY).Quest);
                foreach (string stall in Read(player => Find(player, spyQuest)).NpcList.Split(','))
                {
                    Change(player => player.GoTo(player.World.Scene(12)!, player.World.PositionOf(stall)));
                    Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)CLIENT_QUEST_SUB_STEAL_INFO, spyQuest, stall);
                }
                break;
            case CRITERIA_TYPE_UPGRADE_MERIDIAN:
                for (int use = 0; use < 8; use++)
                    Send(CustomHeader.CLIENT_CUSTOMMSG_MERIDIAN, (int)MeridianC2SMsg.MERIDIAN_C2S_SINGLE_ADD_EXP, "Item2090002");
                break;
            default:
                Assert.Fail($"This test can't complete quests of the type {quest.CriteriaType}.");
                break;
        }
    }

    /// <summary>
    /// Gives experience in portions, so the player may end above the level. Does nothing if the
    /// level is already reached.
    /// </summary>
    private void ReachLevel(int level)
    {
        while (Read(static player => player.Level) < level)
            Execute("exp 5000");
    }

    private void WinZone()
    {
        const int tigerHunt = 12;
        Send(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, tigerHunt, 1);
        // The counter includes earlier victories, so only a rise counts: with 2 before, the wait
        // ends at 3.
        int victories = Read(Victories);
        KillAll(player => Victories(player) > victories);
        Send(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_OUT);

        static int Victories(Player player) => player.Record(TeamSecretTime).ValueOf(1, 1, 0);
    }

    /// <summary>
    /// Each poll kills the monsters present and then asks isWon, so monsters that appear later die
    /// in a later poll. It uses Read, although it changes the world, because the wait needs the
    /// result.
    /// </summary>
    private void KillAll(Func<Player, bool> isWon) => WaitUntil(() => Read(player =>
    {
        // Copied first, because a death may change the scene's entities during the loop.
        foreach (Monster monster in player.Scene!.Entities.OfType<Monster>().ToArray())
            monster.TakeDamage(monster.HP, player);
        return isWon(player);
    }));
}
