/*
 * Checks fights against bosses from the player's side: entering the world boss, repeating a boss
 * quest, and climbing the tower floor by floor. The tests send the client's requests and use
 * console commands to open activities, set the time or finish a fight ("dungeon next"). Success is
 * mostly seen in the number of the player's scene, the living monsters or a received message.
 * Changes of scene take time, so entering is awaited with WaitUntil and followed by EnterScene,
 * while a refusal shows as the player still being in scene 11.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>The world boss, quest bosses, and the floors of the tower.</summary>
public sealed class BossTests : ServerFixture
{
    [Fact]
    public void TheWorldBossRewardsPlayersOnceAndRevivesThemAtTheEnd()
    {
        Execute("time 10:00");
        Execute("level 22");
        Execute("close 33");
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, (int)CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT);
        // While the activity is closed, the request is refused and the player stays in scene 11.
        Assert.Equal(11, Read(player => player.Scene!.Number));
        Execute("open 33");
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, (int)CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT);
        WaitUntil(() => Read(player => player.Scene!.Number) == 3005);
        EnterScene();

        ServerMessages boss = Receive(CallbackDefine.SERVER_CUSTOMMSG_WORLD_BOSS_ACTIVE);

        // A player who is dead when the boss dies gets the award, too.
        Execute("hurt 99999");
        Execute("dungeon next");
        WaitUntil(() => boss.Has(SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_ACTOR_AWARD));
        // Exactly one award message may arrive, with the value 1. Has alone would also accept a
        // second award.
        Assert.Equal([1], boss.All<int>(SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_ACTOR_AWARD));
        Assert.False(Read(static player => player.IsDead));

        // The boss can't be fought again before its next time.
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, (int)CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_BACK_TO_LAST_SCENE);
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, (int)CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT);
        // The activity is still open here, so it is the finished fight that keeps the player out.
        Assert.Equal(11, Read(player => player.Scene!.Number));

        // Dead players are also revived when the time ends without a victory.
        Execute("close 33");
        // Closing and opening again starts a new time for the boss, which lifts the refusal just
        // checked.
        Execute("open 33");
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, (int)CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT);
        WaitUntil(() => Read(player => player.Scene!.Number) == 3005);
        EnterScene();
        Execute("hurt 99999");
        Execute("close 33");
        // The revival belongs to the end of the run, so the test waits for that before looking at
        // the player.
        WaitUntil(() => Read(static player => player.Scene!.Run!.IsOver));
        Assert.False(Read(static player => player.IsDead));
    }

    [Fact]
    public void ABossCanBeChallengedAgain()
    {
        const int questId = 208;
        Change(static player => player.SetPosition(player.Position with { X = 38, Z = 63 }));
        // Only the level differs between this refusal and the acceptance in the loop, so the place
        // is right and the level is too low.
        Assert.False(Accept());
        Execute("level 5");
        for (int attempt = 0; attempt < 2; attempt++)
        {
            Assert.True(Accept());
            // The boar is spawned where the player stands and killed in one blow, with the player
            // as the attacker so that the quest counts it.
            Change(static player => ((Monster)player.World.Spawn("old_boar", player.Scene!, player.Position)).TakeDamage(100_000, player));
            Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_SUBMIT, questId);
            // The quest must leave the record after each submission. It could otherwise look
            // accepted in the next round without having been accepted again.
            Assert.False(IsActive());
        }
        Assert.True(Accept());

        bool Accept()
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACCEPT_FIXED_TASK, questId);
            return IsActive();
        }

        // Find gives the row whose first column holds the quest's id, and a negative number if
        // there is none.
        bool IsActive() => Read(static player => player.Record(DataViewRecordNameDefine.TaskRecordId).Find(0, questId) >= 0);
    }

    /// <summary>Travellers have climbed the tower before, but leave places to players.</summary>
    [Fact]
    public void PlayersCanBeAmongTheFirstOnAFloor()
    {
        const int Floor = 5, AwardReady = 1;
        Execute("level 15");

        // Copies of players, as in the arena, take no places.
        Change(static player =>
        {
            // The copies are made while the player's highest floor is 5, so they would fill the
            // places on that floor if they counted. Setting it back to 4 makes floor 5 the
            // player's next one.
            player.Set(ObjPropDefine.PropHighestFloor, Floor);
            for (int i = 0; i < 10; i++)
                player.CreateCopy();
            player.Set(ObjPropDefine.PropHighestFloor, Floor - 1);
        });
        Climb(Floor);
        WaitUntil(() => Read(player => player.Scene!.Number) == 3002);
        EnterScene();
        Execute("dungeon next");
        Assert.Equal(AwardReady, Read(static player => player.Record(DataViewRecordNameDefine.TowerPassRecord).ValueOf(Floor, 1, 0)));
    }

    [Fact]
    public void FloorsAreClimbedInOrder()
    {
        Execute("level 15");
        // Both are refused for a new climber: floor 2 because floor 1 comes first, and floor 99 as
        // well.
        Climb(2);
        Climb(99);
        Assert.Equal(11, Read(player => player.Scene!.Number));
        Climb(1);
        WaitUntil(() => Read(player => player.Scene!.Number) == 3002);
        EnterScene();
        for (int floor = 1; floor <= 2; floor++)
        {
            // The next floor starts in the same scene, so its number can't show when it is ready.
            // A living monster does.
            WaitUntil(() => Read(player => player.Scene!.Entities.OfType<Monster>().Any(static monster => !monster.IsDead)));
            Execute("dungeon next");
            Assert.Equal(floor, Read(player => player.Get(ObjPropDefine.PropHighestFloor, 0)));
            // The last round already starts floor 3, which the steps after the loop rely on.
            Climb(floor + 1);
        }

        // The time on the third floor runs out. The player can try again at once.
        ServerMessages tower = Receive(CallbackDefine.SERVER_CUSTOMMSG_WORLD_TOWER);
        WaitUntil(() => Read(player => player.Scene!.Entities.OfType<Monster>().Any(static monster => !monster.IsDead)));
        Execute("time 12:00");
        WaitUntil(() => tower.Has(S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_FAILUER));
        // The failed floor doesn't count, so the highest stays 2, and its monsters are gone.
        Assert.Equal((2, 0), Read(player =>
            (player.Get(ObjPropDefine.PropHighestFloor, 0),
                player.Scene!.Entities.OfType<Monster>().Count(static monster => !monster.IsDead))));
        Climb(3);
        WaitUntil(() => Read(player => player.Scene!.Entities.OfType<Monster>().Count(static monster => !monster.IsDead)) == 1);

        // After a defeat, a dead player can start again without waiting for the revival.
        tower.Clear();
        // Clear comes first, because the failure from the timeout would otherwise satisfy the next
        // wait at once.
        Change(static player => player.TakeDamage(1_000_000, player));
        WaitUntil(() => tower.Has(S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_FAILUER));
        Assert.True(Read(static player => player.IsDead));
        Climb(3);
        WaitUntil(() => Read(player => !player.IsDead
            && player.Scene!.Entities.OfType<Monster>().Count(static monster => !monster.IsDead) == 1));

        // The time on a floor doesn't run while the computer sleeps.
        bool hasWoken = false;
        // The first timer is due within the eight hours slept. The second starts only then and
        // leaves the server two more seconds in which a wrongly expired floor would be ended.
        Change(player => player.World.At(player.World.Now.AddHours(1),
            () => player.World.After(TimeSpan.FromSeconds(2), () => hasWoken = true)));
        WithClockAhead(TimeSpan.FromHours(8), () => WaitUntil(() => hasWoken));
        // A floor that ends in failure has no living monsters, as seen above, so one living
        // monster means that the floor is still running.
        Assert.Single(Read(player => player.Scene!.Entities.OfType<Monster>().ToArray()), static monster => !monster.IsDead);
    }

    /// <summary>
    /// Only sends the request. Callers have to check or wait for the outcome themselves, since a
    /// refusal isn't reported here.
    /// </summary>
    private void Climb(int floor) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_TOWER, (int)C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_START_CHALLENGE, floor);
}
