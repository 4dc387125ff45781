using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Escorts;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Carts from Willow Ford to Herongate, with one player and the travellers.</summary>
public sealed class EscortTests : ServerFixture
{
    private const string Seal = "Item2080003";

    private readonly ServerMessages _messages;

    public EscortTests()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 30);
            player.GoTo(player.Scene!, player.World.PositionOf(Trip.Yard));
        });
        _messages = Receive(CallbackDefine.SERVER_CUSTOMMSG_ESCORT);
        EnterScene();
    }

    private static void Stand(Player player, string place)
    {
        Position there = player.World.PositionOf(place);
        player.SetPosition(there);
        Trip.Of(player)!.Cart.FollowDriver();
        Trip.Of(player)!.Cart.Body.SetPosition(there);
    }

    private void Say(C2S_Escort_Sub_Msg about, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, [(int)about, .. values]);

    private void Await(S2C_Escort_Sub_Msg about) => WaitUntil(() => _messages.Has(about), $"{about}");

    private T Answer<T>(S2C_Escort_Sub_Msg about)
    {
        Await(about);
        return _messages.Last<T>(about);
    }

    private (EscortStates Outcome, float Share, string Reward, int Coins, int ContractsLeft) AwaitEnd() =>
        Answer<(EscortStates, float, string, int, int)>(S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SHOW_REWARD);

    private Trip SetOut(int van)
    {
        Say(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, van);
        Say(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON);
        return Read(Trip.Of)!;
    }

    [Fact]
    public void ACartCostsItsSealAndBringsTheDepositBack()
    {
        // Without the seal nothing is taken.
        Change(static player => Purse.Change(player, Currency.Copper, 5000 - Purse.BalanceOf(player, Currency.Copper)));
        Say(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, 2);
        Assert.Equal((null, 5000), Read(static player => (Trip.Of(player), (int)Purse.BalanceOf(player, Currency.Copper))));

        Change(static player => Bag.Add(player, Seal, 1));
        Trip trip = SetOut(2);
        Assert.Equal((4700, 0, true),
            Read(player => ((int)Purse.BalanceOf(player, Currency.Copper), Bag.CountOf(player, Seal), trip.Cart.Carries(player))));

        // The cart goes through the door with its driver.
        Change(static player => Stand(player, "escort_gate"));
        Change(static player => player.GoTo(player.World.Scene(12)!, player.World.PositionOf("escort_goal") with { X = -180 }));
        WaitUntil(() => Read(player => trip.Cart.Body.Scene == player.Scene));
        Change(static player => Stand(player, "escort_goal"));
        var end = AwaitEnd();
        Assert.Equal((EscortStates.ESCORT_STATE_SUCCESS, "escort_1_1", 2), (end.Outcome, end.Reward, end.ContractsLeft));
        Assert.Equal((6500, null), Read(static player => ((int)Purse.BalanceOf(player, Currency.Copper), Trip.Of(player))));
    }

    [Fact]
    public void RobbersMustBeDrivenOff()
    {
        Trip trip = SetOut(1);
        Change(static player => Stand(player, "escort_bridge"));
        Await(S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_EVENT_START);
        Say(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON);
        Assert.Equal((true, false, true),
            Read(player => (trip.IsAttacked, trip.Cart.Carries(player), player.Get(ObjPropDefine.PropGroupID, -1) > 0)));

        Change(static player =>
        {
            foreach (Monster robber in player.Scene!.Entities.OfType<Monster>()
                .Where(one => one.Get(ObjPropDefine.PropConfig, "") == "bandit" && one.Position.DistanceTo(player.Position) < 30).ToArray())
                robber.TakeDamage(robber.HP, player);
        });
        Await(S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_EVENT_END);
        Say(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON);
        Assert.True(Read(trip.Cart.Carries));

        // Another one comes, and is too strong: half of the award is left.
        List<string[]> kills = [];
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER_POSI, kills.Add);
        Change(player => trip.StartRobbery(player.World.Role("Odo Marsh")!));
        Change(static player => player.TakeDamage(player.HP, player.World.Role("Odo Marsh")));
        var end = AwaitEnd();
        Assert.Equal((EscortStates.ESCORT_STATE_ROB, 0.5f, 2), (end.Outcome, end.Share, end.ContractsLeft));
        Assert.True(Read(static player => player.Record(DataViewRecordNameDefine.EnemyRecordID).Find(1, "Odo Marsh")) >= 0);

        // The map marks where he fell.
        WaitUntil(() => kills.Count == 1);
        Assert.Equal(["432", .. Read(static player => new[] { player.Position.X, player.Position.Y, player.Position.Z })
            .Select(static at => $"{at}")], kills[0]);
    }

    [Fact]
    public void WhoHasntSeenHisCartLostReadsOfIt()
    {
        List<string[]> letters = [];
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL, letters.Add);
        Trip trip = SetOut(1);
        Change(player =>
        {
            while (Bag.FreeSlotCount(player) > 0)
                Bag.Give(player, "Equip1120001", 1);
            trip.End(EscortStates.ESCORT_STATE_ROB);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_RETRIEVE);
        WaitUntil(() => letters.Exists(static values => values.Contains("letter_escort_lost")));
    }

    /// <summary>The leader of a team takes it along into a dungeon, and the cart stays on the road.</summary>
    [Fact]
    public void WhoeverHasLeftTheCartWithItsDriverStaysWhereHeIs()
    {
        var inside = new Position(5, 0, 60, 0);
        Assert.Equal((inside.X, inside.Z), Read(player =>
        {
            var cart = new Cart(player.World, "escort_cart", player.Scene!, player.Position);
            Player guard = player.World.Role("Quill")!;
            cart.SeatRider(player, 1, Cart.Driving);
            cart.SeatRider(guard, 2, Cart.Guarding);
            foreach (Player one in (Player[])[player, guard])
                one.GoTo(player.World.Scene(13)!, inside);
            cart.FollowDriver();
            return (guard.Position.X, guard.Position.Z);
        }));
    }

    [Fact]
    public void TheRightAnswerBringsABetterCartAndPityAnEmptyOne()
    {
        Trip trip = SetOut(1);
        Change(static player => Stand(player, "escort_riddle"));
        WaitUntil(() => Read(_ => trip.Riddle) != 0);
        int riddle = Read(_ => trip.Riddle);
        string right = Read(player => player.World.Rules.Get<QuizRules>().Find(riddle)!.Right);

        // Another question's answer is none.
        Send(CustomHeader.CLIENT_CUSTOMMSG_ANSWER, 1, (int)Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_ESCORT, riddle, right);
        Assert.Equal((0, 1), Answer<(int Before, int After)>(S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_COLOR_IMPROVE));
        Send(CustomHeader.CLIENT_CUSTOMMSG_ANSWER, 1, (int)Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_ESCORT, riddle, right);
        Assert.Equal(2, Read(_ => trip.Row.ID));

        // Nobody is freed who hasn't asked.
        Say(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_EVENT_RESPOND, 0, (int)EscortActivity.ESCORT_EVENT_TYPE_RELEASE);
        Assert.False(Read(_ => trip.IsOver));

        // For the better cart he has left no deposit.
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        Change(_ => trip.End(EscortStates.ESCORT_STATE_FREE));
        Assert.Equal(copper, Read(static player => Purse.BalanceOf(player, Currency.Copper)));
    }

    [Fact]
    public void ATeamTakesTheBestCart()
    {
        Change(static player => Bag.Add(player, "Item2080005", 1));
        Change(static player => Purse.Change(player, Currency.Copper, 9000));
        foreach (string name in (string[])["Odo Marsh", "Quill"])
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, 2, new Framework.Values.WideStr(name));
            WaitUntil(() => Read(player => player.Record(DataViewRecordNameDefine.TeamRecordName).Find(1, name) >= 0));
        }
        Say(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_START, 5);

        // Quill is too young for that.
        Assert.Equal("Quill", Answer<string>(S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_TEAM_KICK));
        Assert.Null(Read(Trip.Of));
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, 2, new Framework.Values.WideStr("Quill"));
        Say(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_START, 5);
        WaitUntil(() => Read(Trip.Of) is not null);
        Say(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON);
        Trip trip = Read(Trip.Of)!;
        Assert.True(Read(player => trip.Cart.Carries(player) && trip.Cart.Carries(player.World.Role("Odo Marsh")!)));

        Change(player => trip.End(EscortStates.ESCORT_STATE_SUCCESS));
        Assert.Equal((5, 2), Answer<(int Cart, int Members)>(S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SHOW_SUBMIT_ESCORT));
        long before = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        Say(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_SUBMIT, 1);
        Say(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_SUBMIT, 1);
        Assert.Equal(6600, Read(static player => Purse.BalanceOf(player, Currency.Copper)) - before);

        // Who hasn't taken the award of one cart when the next one is home finds it in his letters.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_PICK_ALL);
        for (int i = 0; i < 2; i++)
            Change(player => new Trip(player, trip.Row, []).End(EscortStates.ESCORT_STATE_SUCCESS));
        before = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        Say(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_SUBMIT, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_PICK_ALL);
        Assert.Equal(12_000, Read(static player => Purse.BalanceOf(player, Currency.Copper)) - before);
    }

    [Fact]
    public void SpiesListenAtOnePlaceAfterTheOther()
    {
        long silver = Read(static player => Purse.BalanceOf(player, Currency.TradeSilver));
        Execute("day 1");
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG,
            (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_REFRESH, (int)TaskType.Type.QUEST_TYPE_SPY, 2, 0, 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACCEPT, (int)TaskType.Type.QUEST_TYPE_SPY);
        Assert.Equal((60, 615), Read(player =>
            (silver - Purse.BalanceOf(player, Currency.TradeSilver),
                player.Record(DataViewRecordNameDefine.TaskRecordId).ValueOf(615, 0, 0))));
        foreach (string place in (string[])["npc_noodles", "npc_potter", "npc_noodles", "npc_fishwife"])
        {
            Change(player => player.GoTo(player.World.Scene(12)!, player.World.PositionOf(place)));
            Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_STEAL_INFO, 615, place);
        }
        Assert.Equal(-1, Read(static player => player.Record(DataViewRecordNameDefine.TaskRecordId).Find(0, 615)));
    }
}
