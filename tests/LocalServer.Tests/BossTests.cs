using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Bosses against whom many fight, and the floors of the tower.</summary>
public sealed class BossTests : ServerFixture
{
    [Fact]
    public void WhoHasStruckTheBossOfTheWorldIsRankedAndPaidOnce()
    {
        Execute("time 10:00");
        Execute("level 22");
        Execute("close 33");
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, (int)CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT);
        Assert.Equal(11, Read(player => player.Scene!.Number));
        Execute("open 33");
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, (int)CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT);
        WaitUntil(() => Read(player => player.Scene!.Number) == 3005);
        EnterScene();

        ServerMessages told = Receive(CallbackDefine.SERVER_CUSTOMMSG_WORLD_BOSS_ACTIVE);

        // Whoever lies there when it is won has won, too.
        Execute("hurt 99999");
        Execute("dungeon next");
        WaitUntil(() => told.Has(SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_ACTOR_AWARD));
        Assert.Equal([1], told.All<int>(SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_ACTOR_AWARD));
        Assert.False(Read(static player => player.IsDead));

        // He is gone until his next hour.
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, (int)CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_BACK_TO_LAST_SCENE);
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, (int)CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT);
        Assert.Equal(11, Read(player => player.Scene!.Number));

        // Nor does anybody lie there once that hour is over, whether he was beaten or not.
        Execute("close 33");
        Execute("open 33");
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, (int)CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT);
        WaitUntil(() => Read(player => player.Scene!.Number) == 3005);
        EnterScene();
        Execute("hurt 99999");
        Execute("close 33");
        WaitUntil(() => Read(static player => player.Scene!.Run!.IsOver));
        Assert.False(Read(static player => player.IsDead));
    }

    [Fact]
    public void ABossIsChallengedAsOftenAsHeComesBack()
    {
        const int Challenge = 208;
        Change(static player => player.SetPosition(player.Position with { X = 38, Z = 63 }));
        Assert.False(Accept());
        Execute("level 5");
        for (int time = 0; time < 2; time++)
        {
            Assert.True(Accept());
            Change(static player => ((Monster)player.World.Spawn("old_boar", player.Scene!, player.Position)).TakeDamage(100_000, player));
            Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_SUBMIT, Challenge);
            Assert.False(Runs());
        }
        Assert.True(Accept());

        bool Accept()
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACCEPT_FIXED_TASK, Challenge);
            return Runs();
        }

        bool Runs() => Read(static player => player.Record(DataViewRecordNameDefine.TaskRecordId).Find(0, Challenge) >= 0);
    }

    /// <summary>Travellers were there before, and leave something to players.</summary>
    [Fact]
    public void ThereIsAPlaceAmongTheFirstClimbers()
    {
        const int Floor = 5, Waits = 1;
        Execute("level 15");

        // Nor do the doubles whom others fight take the places.
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropHighestFloor, Floor);
            for (int i = 0; i < 10; i++)
                player.CreateCopy();
            player.Set(ObjPropDefine.PropHighestFloor, Floor - 1);
        });
        Climb(Floor);
        WaitUntil(() => Read(player => player.Scene!.Number) == 3002);
        EnterScene();
        Execute("dungeon next");
        Assert.Equal(Waits, Read(static player => player.Record(DataViewRecordNameDefine.TowerPassRecord).ValueOf(Floor, 1, 0)));
    }

    [Fact]
    public void FloorsAreClimbedInTurn()
    {
        Execute("level 15");
        Climb(2);
        Climb(99);
        Assert.Equal(11, Read(player => player.Scene!.Number));
        Climb(1);
        WaitUntil(() => Read(player => player.Scene!.Number) == 3002);
        EnterScene();
        for (int floor = 1; floor <= 2; floor++)
        {
            WaitUntil(() => Read(player => player.Scene!.Entities.OfType<Monster>().Any(static one => !one.IsDead)));
            Execute("dungeon next");
            Assert.Equal(floor, Read(player => player.Get(ObjPropDefine.PropHighestFloor, 0)));
            Climb(floor + 1);
        }

        // The third guardian outlasts him. He may try again at once.
        List<string> heard = [];
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_WORLD_TOWER, values => heard.Add(values[0]));
        WaitUntil(() => Read(player => player.Scene!.Entities.OfType<Monster>().Any(static one => !one.IsDead)));
        Execute("time 12:00");
        WaitUntil(() => heard.Contains($"{(int)S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_FAILUER}"));
        Assert.Equal((2, 0), Read(player =>
            (player.Get(ObjPropDefine.PropHighestFloor, 0), player.Scene!.Entities.OfType<Monster>().Count(static one => !one.IsDead))));
        Climb(3);
        WaitUntil(() => Read(player => player.Scene!.Entities.OfType<Monster>().Count(static one => !one.IsDead)) == 1);

        // Whoever comes back after his defeat still reads of it. Nor need he wait until he rises by himself.
        Change(static player => player.TakeDamage(1_000_000, player));
        heard.Clear();
        EnterScene();
        WaitUntil(() => heard.Contains($"{(int)S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_FAILUER}"));
        Assert.True(Read(static player => player.IsDead));
        Climb(3);
        WaitUntil(() => Read(player => !player.IsDead && player.Scene!.Entities.OfType<Monster>().Count(static one => !one.IsDead) == 1));

        // He shuts his laptop, and the guardian waits for him.
        bool hasWoken = false;
        Change(player => player.World.At(player.World.Now.AddHours(1),
            () => player.World.After(TimeSpan.FromSeconds(2), () => hasWoken = true)));
        WithClockAhead(TimeSpan.FromHours(8), () => WaitUntil(() => hasWoken));
        Assert.Single(Read(player => player.Scene!.Entities.OfType<Monster>().ToArray()), static one => !one.IsDead);
    }

    private void Climb(int floor) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_WORLD_TOWER, (int)C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_START_CHALLENGE, floor);
}
