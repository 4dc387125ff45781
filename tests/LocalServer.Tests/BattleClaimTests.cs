/*
 * Drives one player through battles with console commands, sends what a client could send, and
 * checks on the server what came of it. A test enters a battle with Execute, often calls Arrive,
 * and may move the stage on with "battle next". Ask runs a function with the player and hands back
 * its result. Messages from the server come through callbacks given to Hear, which are registered
 * before the step that causes the message; Until then waits for them.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>What battles refuse, whatever a client says.</summary>
public sealed class BattleClaimTests : PlayedRole
{
    private readonly List<string> _news = [];

    public BattleClaimTests()
    {
        Execute("level 30");
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, values => _news.Add(string.Join(' ', values.Skip(1))));
    }

    [Fact]
    public void NobodyGetsPastAShutGate()
    {
        Execute("battle border");
        Arrive();
        // A shut gate cuts the walk short somewhere between -146 and -113, but a goal of -120 on
        // the near side is still reached exactly.
        Assert.InRange(Walk(-146, -90), -146, -113);
        Assert.Equal(-120, Walk(-146, -120));
        Execute("battle next");
        Assert.Equal(-90, Walk(-120, -90));

        float Walk(float from, float to)
        {
            Move(0, from, 0, to);
            // Answers the goal that the server has kept, which can differ from the one that was
            // sent.
            return Ask(static player => player.Destination.Z);
        }
    }

    [Fact]
    public void NobodyRisesBeforeHisTime()
    {
        Execute("battle border");
        Arrive();
        Execute("battle next");
        string enemy = Fall();
        Until(() => _news.Contains($"DeadPrompt_killed2 {enemy}"));
        Send(CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, 0);
        Assert.True(Ask(static player => player.IsDead));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void InTheMeleeOneRisesWhereOneLiesForAPriceOrAtTheStart(int choice)
    {
        Change(static player => player.Set(ObjPropDefine.PropGuildName, GuildBook.All(player.World)[0].Name));
        Execute("battle melee");
        Arrive();
        Change(static player => player.World.MoveOn(player.World.Now.Date.AddHours(20).AddMinutes(5).AddSeconds(1)));
        // Moves him 9 away from where he arrived, so that rising on the spot and rising at the
        // start can be told apart by distance.
        Change(static player => player.Stand(player.Place with { X = player.Place.X + 9 }));
        (Place place, long gold) = Ask(static player => (player.Place, Gold(player)));
        string asked = "";
        Hear(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER, values => asked = values[^2]);
        Fall();
        Until(() => asked.Length > 0);
        Send(CustomHeader.CH_CLIENT_CUSTOMMSG_REQUEST_RELIVE, choice);
        Assert.Equal((false, choice == 0), Ask(player => (player.IsDead, player.Place.DistanceTo(place) < 1)));
        // Only choice 0 costs the price that the server has named: with 500 gold and a price of
        // 20, 480 must be left, but after choice 1 still 500.
        Assert.Equal(choice == 0 ? gold - long.Parse(asked) : gold, Ask(Gold));

        static long Gold(Player player) => Purse.Of(player, Currency.Gold) + Purse.Of(player, Currency.BindGold);
    }

    [Fact]
    public void ItGoesOnWhoeverLeaves()
    {
        Execute("battle border");
        (Run? battle, DateTimeOffset left) = Ask(static player =>
        {
            Run? run = player.Scene!.Run;
            player.GoBack();
            return (run, player.World.Now);
        });
        Until(() => Ask(player => player.World.Now > left.AddSeconds(1.5)));
        Execute("battle border");
        Assert.Same(battle, Ask(static player => player.Scene!.Run));
    }

    [Fact]
    public void OnlyTheBattleOfWhichHeHasHeardLetsHimIn()
    {
        Execute("battle area");
        // He must go back first, as Join answers true for anyone who is still in a battle. The
        // wrong number 7 comes before 1, so its refusal can't be hidden by an earlier success.
        Assert.Equal([false, true], Ask(static player =>
        {
            player.GoBack();
            return ((int[])[7, 1]).Select(number => Join(player, number)).ToArray();
        }));
        Execute("battle end 1");
        Assert.False(Ask(static player =>
        {
            player.GoBack();
            return Join(player, 1);
        }));

        static bool Join(Player player, int number)
        {
            player.Ask(CustomHeader.CLIENT_CUSTOMMSG_POWER, C2S_Power_SubMsg.C2S_POWER_SUBMSG_JOIN, number);
            return player.Scene!.Run is Battle;
        }
    }

    [Fact]
    public void OnlyAMasterOrdersAndOnlyToWhatCanBeReached()
    {
        const int gate = 5, store = 4;
        Ask(static player =>
        {
            player.Set(ObjPropDefine.PropGuildName, GuildBook.All(player.World)[0].Name);
            return true;
        });
        Execute("battle plunder");
        Execute("battle next");
        Arrive();
        List<string> orders = [];
        Hear(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC, values =>
        {
            if (values[0] == $"{(int)S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_ORDER}")
                orders.Add(values[1]);
        });
        // Of these four orders just the last gets through: position 3 may not order at all, and
        // position 0 may not yet order an attack on the store.
        foreach (int position in (int[])[3, 0])
        {
            Ask(player =>
            {
                player.Set(ObjPropDefine.PropGuildPosition, position);
                return true;
            });
            Order(store);
            Order(gate);
        }
        Ask(static player =>
        {
            Building tower = player.Scene!.Bodies.OfType<Building>().Single(static one => one.CanBeStruck);
            // A blow of all its HP brings down the one building that can be struck. From then on
            // the gate is refused and the store allowed.
            tower.Hurt(tower.HP, player);
            return true;
        });
        Order(gate);
        Order(store);
        // The store's order is the last one expected, so a wrongly accepted earlier one would be
        // in the list by now.
        Until(() => orders.Contains($"{store}"));
        Assert.Equal([$"{gate}", $"{store}"], orders);

        void Order(int building)
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC, C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_SEND_ORDER, building, 1);
            Ask(static _ => true);
        }
    }

    [Fact]
    public void WhoeverRisesAtTheCampNeedntWait()
    {
        Execute("battle plunder");
        Execute("battle next");
        Arrive();
        Fall();
        Assert.Equal((false, 0f), Ask(static player =>
        {
            player.Ask(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC, C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_SATF_REVIVE);
            return (player.IsDead, player.Place.DistanceTo(player.Scene!.Run!.StartOf(player)));
        }));
    }

    /// <summary>An enemy strikes the player down. Answers his name.</summary>
    private string Fall() => Ask(static player =>
    {
        // Any player of another camp will do. First throws if the battle has no enemy yet.
        Player enemy = player.Scene!.Bodies.OfType<Player>()
            .First(one => one.Get(ObjPropDefine.PropCamp, 0) != player.Get(ObjPropDefine.PropCamp, 0));
        player.Hurt(player.HP, enemy);
        return enemy.Name;
    });
}
