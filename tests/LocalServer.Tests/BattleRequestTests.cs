/*
 * Sends requests from inside battles and checks that the server carries out the permitted ones and
 * ignores the others. Each test opens a battle with a console command, and most then move it on
 * with "battle next" or by setting the clock. Read and Change run a function with the player on
 * the server. Receive and OnMessage collect what the client is sent, so they are set up before the
 * step that causes the message, and WaitUntil waits for the effect.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Requests of clients in battles, allowed and forbidden ones.</summary>
public sealed class BattleRequestTests : ServerFixture
{
    public BattleRequestTests() => Execute("level 30");

    [Fact]
    public void ClosedGatesStopPlayers()
    {
        Execute("battle border");
        EnterScene();
        // The closed gate ends this walk between -146 and -113. The next one shows that the near
        // side stays open: its goal of -120 is reached exactly.
        Assert.InRange(Walk(-146, -90), -146, -113);
        Assert.Equal(-120, Walk(-146, -120));
        Execute("battle next");
        Assert.Equal(-90, Walk(-120, -90));

        float Walk(float from, float to)
        {
            Move(0, from, 0, to);
            return Read(static player => player.Destination.Z);
        }
    }

    [Fact]
    public void PlayersCannotReviveEarly()
    {
        Execute("battle border");
        EnterScene();
        Execute("battle next");
        ServerMessages notices = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO);
        string enemy = KillPlayer();
        // Waits until the client has been told of its death and its killer, so the request below
        // surely comes from a dead player. In the melee, the same choice 0 revives at once.
        WaitUntil(() => notices.All<string[]>(TIPSTYPE.TIPSTYPE_SYSFUNCTION_PROMPT_MESSAGE)
            .Any(notice => notice is ["DeadPrompt_killed2", var killer] && killer == enemy));
        Send(CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, 0);
        Assert.True(Read(static player => player.IsDead));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void InTheMeleePlayersReviveOnTheSpotForGoldOrAtTheStart(int choice)
    {
        Change(static player => player.Set(ObjPropDefine.PropGuildName, GuildBook.All(player.World)[0].Name));
        Execute("battle melee");
        EnterScene();
        Change(static player => player.World.AdvanceTo(player.World.Now.Date.AddHours(20).AddMinutes(5).AddSeconds(1)));
        // The player must die away from the starting place. Otherwise the distance check below
        // would hold for both choices.
        Change(static player => player.SetPosition(player.Position with { X = player.Position.X + 9 }));
        (Position position, long gold) = Read(static player => (player.Position, Gold(player)));
        // Null means that no message has come yet, which a price of 0 could not express.
        long? price = null;
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER, values => price = long.Parse(values[^2]));
        KillPlayer();
        WaitUntil(() => price is not null);
        Send(CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, choice);
        // Choice 0 revives within 1 of the place of death and takes the price; choice 1 revives
        // elsewhere and takes nothing. With 500 gold and a price of 20, the balances are 480 and
        // 500.
        Assert.Equal((false, choice == 0), Read(player => (player.IsDead, player.Position.DistanceTo(position) < 1)));
        Assert.Equal(choice == 0 ? gold - price : gold, Read(Gold));

        // Adds up both currencies, so the check holds whichever of them pays.
        static long Gold(Player player) => Purse.BalanceOf(player, Currency.Gold) + Purse.BalanceOf(player, Currency.BindGold);
    }

    [Fact]
    public void ABattleContinuesWithoutItsOnlyPlayer()
    {
        Execute("battle border");
        (Run? battle, DateTimeOffset leaveTime) = Read(static player =>
        {
            Run? run = player.Scene!.Run;
            player.ReturnFromRun();
            return (run, player.World.Now);
        });
        // Gives the battle more than a second of the world's time without its player, in which it
        // could end. If it did, the second command would lead to another Run and Same would fail.
        WaitUntil(() => Read(player => player.World.Now > leaveTime.AddSeconds(1.5)));
        Execute("battle border");
        Assert.Same(battle, Read(static player => player.Scene!.Run));
    }

    [Fact]
    public void OnlyTheCurrentBattleCanBeJoined()
    {
        Execute("battle area");
        // The player leaves first, because Join judges by the scene and would return true for
        // someone still in the battle. Trying 7 before 1 keeps the refused request from profiting
        // from a successful one.
        Assert.Equal([false, true], Read(static player =>
        {
            player.ReturnFromRun();
            return ((int[])[7, 1]).Select(number => Join(player, number)).ToArray();
        }));
        Execute("battle end 1");
        Assert.False(Read(static player =>
        {
            player.ReturnFromRun();
            return Join(player, 1);
        }));

        static bool Join(Player player, int number)
        {
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_POWER, C2S_Power_SubMsg.C2S_POWER_SUBMSG_JOIN, number);
            return player.Scene!.Run is Battle;
        }
    }

    [Fact]
    public void AnOrderWithoutABeastIsIgnored()
    {
        Execute("battle area");
        Change(static player => player.Set(ObjPropDefine.PropGuildName, GuildBook.All(player.World)[0].Name));
        Change(static player => player.Set(ObjPropDefine.PropGuildPosition, 0));
        // The order and the soldier's position belong to one step on the server, so the soldier
        // can't have walked on before his start is noted.
        Position start = Read(static player =>
        {
            ((Battle)player.Scene!.Run!).BeginFight();
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_POWER_LOGIC, C2S_Power_Logic_SubMsg.C2S_POWER_LOGIC_SUBMSG_ORDER,
                PowerOrderTypes.POWER_ORDER_TYPE_BOSS, "");
            return SoldierOf(player).Position;
        });
        // The soldier must still move more than 5 away: an order that can't be followed may not
        // hold him up.
        WaitUntil(() => Read(player => SoldierOf(player).Position.DistanceTo(start) > 5));

        // A Traveller marks a role without a client, here a soldier. Both reads need the same
        // soldier, so this relies on Entities keeping its order.
        static Player SoldierOf(Player player) => player.Scene!.Entities.OfType<Player>().First(role =>
            role.Traveller is not null && role.Get(ObjPropDefine.PropCamp, 0) == player.Get(ObjPropDefine.PropCamp, 0));
    }

    /// <summary>The killer is a soldier whose place a player has taken.</summary>
    [Fact]
    public void ABeastThatNobodyInTheBattleHasKilledComesBackToo()
    {
        Execute("battle area");
        Execute("battle next");
        WaitUntil(() => Read(static player => player.Scene!.Entities.OfType<Monster>().Any()));
        string beast = Read(static player =>
        {
            var battle = (Battle)player.Scene!.Run!;
            Player[] before = [.. battle.Ranking.Select(static score => score.Player)];
            Player newcomer = player.World.Role("Quill")!;
            // With the player's level the newcomer is strong enough to take a soldier's place. A
            // weaker one would replace nobody, and Single below would throw.
            newcomer.Set(ObjPropDefine.PropLevel, player.Level);
            battle.Join(newcomer, player.Get(ObjPropDefine.PropCamp, 0));
            Monster killed = player.Scene.Entities.OfType<Monster>().First(static beast => !beast.IsDead);
            // The killer is whoever was ranked before the newcomer joined and no longer is: from
            // A, B, C and then A, B, Quill follows C.
            killed.TakeDamage(killed.HP, before.Except(battle.Ranking.Select(static score => score.Player)).Single());
            return killed.Get(ObjPropDefine.PropConfig, "");
        });
        Assert.False(IsAlive());
        // Sets the clock ahead by 91 seconds instead of waiting for them. The beast returns in a
        // later step of the server, hence the wait.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddSeconds(91)));
        WaitUntil(IsAlive);

        // Compares the configuration and not the object, so a new Monster of the same kind counts
        // as the beast's return.
        bool IsAlive() => Read(player => player.Scene!.Entities.OfType<Monster>()
            .Any(monster => !monster.IsDead && monster.Get(ObjPropDefine.PropConfig, "") == beast));
    }

    [Fact]
    public void OnlyMastersOfTheTwoGuildsCanOrderAttacksAndOnlyOnVulnerableBuildings()
    {
        const int towerIndex = 5, storeIndex = 4;
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropGuildName, GuildBook.All(player.World)[0].Name);
        });
        Execute("battle plunder");
        Execute("battle next");
        EnterScene();
        ServerMessages battle = Receive(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC);
        // The player becomes a member of the other guild too, so his orders there can't be refused
        // merely for lack of membership.
        string guild = Read(static player => player.Guild), uninvolvedGuild = Read(static player =>
        {
            Guild other = GuildBook.All(player.World)[^1];
            other.Members.Add(new GuildMember { Uid = player.Uid });
            return other.Name;
        });
        // Five of these six orders must be ignored: both for the uninvolved guild, both with
        // position 3, and the master's first one, as the store isn't vulnerable yet.
        foreach ((string name, int position) in ((string, int)[])[(uninvolvedGuild, 0), (guild, 3), (guild, 0)])
        {
            Change(player =>
            {
                player.Set(ObjPropDefine.PropGuildName, name);
                player.Set(ObjPropDefine.PropGuildPosition, position);
            });
            SendOrder(storeIndex);
            SendOrder(towerIndex);
        }
        Change(static player =>
        {
            Building tower = player.Scene!.Entities.OfType<Building>().Single(static building => building.CanBeAttacked);
            tower.TakeDamage(tower.HP, player);
        });
        SendOrder(towerIndex);
        SendOrder(storeIndex);
        WaitUntil(() => Orders().Contains(storeIndex));
        // After the tower's fall the roles are swapped: the tower is refused and the store
        // accepted, which gives 5, 4 over the whole test.
        Assert.Equal([towerIndex, storeIndex], Orders());

        IEnumerable<int> Orders() => battle.All<int>(S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_ORDER);

        void SendOrder(int building)
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC, C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_SEND_ORDER, building, 1);
            // The order has to be handled before the loop changes guild or position, or it would
            // be judged by the next round's values.
            WaitForServer();
        }
    }

    [Fact]
    public void RevivingAtTheCampIsImmediate()
    {
        Execute("battle plunder");
        Execute("battle next");
        EnterScene();
        KillPlayer();
        Assert.Equal((false, 0f), Read(static player =>
        {
            // Request and result share one step on the server, so any waiting time would show as a
            // player who is still dead.
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC, C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_SATF_REVIVE);
            return (player.IsDead, player.Position.DistanceTo(player.Scene!.Run!.StartPositionOf(player)));
        }));
    }

    /// <summary>Lets an enemy kill the player. Returns the enemy's name.</summary>
    private string KillPlayer() => Read(static player =>
    {
        Player enemy = player.Scene!.Entities.OfType<Player>()
            .First(other => other.Get(ObjPropDefine.PropCamp, 0) != player.Get(ObjPropDefine.PropCamp, 0));
        // Damage of exactly the remaining HP kills at any level, and passing the enemy makes him
        // the killer who is named in the notice.
        player.TakeDamage(player.HP, enemy);
        return enemy.Name;
    });
}
