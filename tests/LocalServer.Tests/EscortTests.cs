/*
 * Drives escort trips through a local server with one player, partly by client messages and partly
 * by changing the world directly. The constructor prepares the player at the yard and starts
 * collecting escort answers before the scene is entered. A trip begins with StartTrip, and
 * PlaceCart then jumps to a named position, so it needs a running trip. The wait methods look in
 * the collected messages, while Read compares the state on the server. The last test leaves the
 * carts and follows a spy quest from acceptance to its pay.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Escorts;
using Orrin.LocalServer.Features.Nations;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Carts from Willow Ford to Herongate, with one player and the travellers. Also the quest of spies.</summary>
public sealed class EscortTests : ServerFixture
{
    private const string SealItem = "Item2080003";

    /// <summary>
    /// Keeps the escort messages of the whole test, so waiting for a kind that has already come
    /// ends at once.
    /// </summary>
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

    /// <summary>
    /// Needs a trip, since Trip.Of gives null without one. The player moves first because the cart
    /// follows its driver. The entity is then set to the very same position, so that events there
    /// don't depend on how far the cart has come.
    /// </summary>
    private static void PlaceCart(Player player, string positionName)
    {
        Position position = player.World.PositionOf(positionName);
        player.SetPosition(position);
        Trip.Of(player)!.Cart.FollowDriver();
        Trip.Of(player)!.Cart.Entity.SetPosition(position);
    }

    private void SendEscort(C2S_Escort_Sub_Msg message, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, [(int)message, .. values]);

    private void WaitFor(S2C_Escort_Sub_Msg message) => WaitUntil(() => _messages.Has(message), $"{message}");

    private T WaitForAnswer<T>(S2C_Escort_Sub_Msg message)
    {
        WaitFor(message);
        return _messages.Last<T>(message);
    }

    private (EscortStates Outcome, float Share, string Reward, int Coins, int ContractsLeft) WaitForResult() =>
        WaitForAnswer<(EscortStates, float, string, int, int)>(S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SHOW_REWARD);

    /// <summary>
    /// The order counts: confirming creates the trip whose cart the second message gets on. If the
    /// server refuses, the result is null in spite of the exclamation mark, and the test fails at
    /// its first use.
    /// </summary>
    private Trip StartTrip(int cart)
    {
        SendEscort(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, cart);
        SendEscort(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON);
        return Read(Trip.Of)!;
    }

    /// <summary>
    /// Cart 2 takes a deposit of 300: 5000 becomes 4700. A successful end brings 1800, the deposit
    /// and 1500 on top, which makes 6500.
    /// </summary>
    [Fact]
    public void AnEscortCostsASealAndReturnsTheDeposit()
    {
        // Without the seal nothing is taken.
        Change(static player => Purse.Change(player, Currency.Copper, 5000 - Purse.BalanceOf(player, Currency.Copper)));
        SendEscort(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, 2);
        // Trip and copper are read together: a refusal must neither start a trip nor touch the
        // 5000.
        Assert.Equal((null, 5000), Read(static player => (Trip.Of(player), (int)Purse.BalanceOf(player, Currency.Copper))));

        Change(static player => Bag.Add(player, SealItem, 1));
        Trip trip = StartTrip(2);
        Assert.Equal((4700, 0, true),
            Read(player => ((int)Purse.BalanceOf(player, Currency.Copper), Bag.CountOf(player, SealItem), trip.Cart.Carries(player))));

        // The cart follows its driver through the gate.
        Change(static player => PlaceCart(player, "escort_gate"));
        Change(static player => player.GoTo(player.World.Scene(12)!, player.World.PositionOf("escort_goal") with { X = -180 }));
        WaitUntil(() => Read(player => trip.Cart.Entity.Scene == player.Scene));
        Change(static player => PlaceCart(player, "escort_goal"));
        var end = WaitForResult();
        Assert.Equal((EscortStates.ESCORT_STATE_SUCCESS, "escort_1_1", 2), (end.Outcome, end.Reward, end.ContractsLeft));
        Assert.Equal((6500, null), Read(static player => ((int)Purse.BalanceOf(player, Currency.Copper), Trip.Of(player))));

        // After the trip, nobody can get on the cart any more. A traveller who drove it tries again.
        Change(trip.GetOn);
        Assert.False(Read(trip.Cart.Carries));
    }

    [Fact]
    public void RobbersStopTheCartUntilTheyAreDefeated()
    {
        Trip trip = StartTrip(1);
        Change(static player => PlaceCart(player, "escort_bridge"));
        WaitFor(S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_EVENT_START);
        SendEscort(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON);
        // The attack has put the player off the cart, and getting on again is refused while it
        // lasts. The default of -1 makes a missing property fail the comparison.
        Assert.Equal((true, false, true),
            Read(player => (trip.IsAttacked, trip.Cart.Carries(player), player.Get(ObjPropDefine.PropGroupID, -1) > 0)));

        Change(static player =>
        {
            // ToArray ends the search before the first robber dies, so that a death can't change
            // the scene's entities while they are being enumerated. The distance of 30 leaves out
            // bandits elsewhere in the scene.
            foreach (Monster robber in player.Scene!.Entities.OfType<Monster>()
                .Where(monster => monster.Get(ObjPropDefine.PropConfig, "") == "bandit"
                    && monster.Position.DistanceTo(player.Position) < 30).ToArray())
                robber.TakeDamage(robber.HP, player);
        });
        WaitFor(S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_EVENT_END);
        SendEscort(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON);
        Assert.True(Read(trip.Cart.Carries));

        // A traveller robs the cart and wins: half of the award is left.
        List<string[]> deathPositions = [];
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_DEAD_MANAGER_POSI, values => deathPositions.Add(values[1..]));
        Send(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, (int)WantedC2SMsg.OFFER_REWARD_CS_ACCEPT_TASK, "1");
        // The robber must not be the hunted traveller, or the checks of the name below would prove
        // nothing: if Odo Marsh is hunted, Quill robs, and otherwise Odo Marsh.
        string hunted = Read(static player => player.Get(ObjPropDefine.PropChaseName, "")),
            robberName = hunted == "Odo Marsh" ? "Quill" : "Odo Marsh";
        Assert.NotEmpty(hunted);
        Change(player => trip.StartRobbery(player.World.Role(robberName)!));

        // Clients allow attacks on the player with this name. During a robbery this is the robber.
        Wait(1.5);
        // After 1.5 seconds the robber's name must still stand, so no update in between may put
        // the hunted name back.
        Assert.Equal(robberName, Read(static player => player.Get(ObjPropDefine.PropChaseName, "")));
        Change(player => player.TakeDamage(player.HP, player.World.Role(robberName)));
        var end = WaitForResult();
        Assert.Equal((EscortStates.ESCORT_STATE_ROB, 0.5f, 2), (end.Outcome, end.Share, end.ContractsLeft));
        Assert.True(Read(player => player.Record(DataViewRecordNameDefine.EnemyRecordID).Find(1, robberName)) >= 0);
        Assert.Equal(hunted, Read(static player => player.Get(ObjPropDefine.PropChaseName, "")));

        // The map marks where the player died.
        WaitUntil(() => deathPositions.Count == 1);
        Assert.Equal(
            Read(static player => new[] { $"{player.Position.X}", $"{player.Position.Y}", $"{player.Position.Z}" }), deathPositions[0]);
    }

    [Fact]
    public void ALostCartIsReportedByLetter()
    {
        ServerMessages letters = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        Trip trip = StartTrip(1);
        Change(player =>
        {
            // Ends because a piece of equipment fills a slot, so the free slots run out. The trip
            // is then lost with a full bag, and the letter must arrive in this case too.
            while (Bag.FreeSlotCount(player) > 0)
                Bag.Give(player, "Equip1120001", 1);
            trip.End(EscortStates.ESCORT_STATE_ROB);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_RETRIEVE);
        WaitUntil(() => letters.All<string[]>(MailMsg.MAIL_SUB_MSG_RETRIEVE).Any(static list => list.Contains("letter_escort_lost")));
    }

    /// <summary>As when a leader takes the team into a dungeon: the cart stays on the road.</summary>
    [Fact]
    public void TheCartDoesNotMoveGuardsInOtherScenes()
    {
        var dungeonPosition = new Position(5, 0, 60, 0);
        Assert.Equal((dungeonPosition.X, dungeonPosition.Z), Read(player =>
        {
            var cart = new Cart(player.World, "escort_cart", player.Scene!, player.Position);
            Player guard = player.World.Role("Quill")!;
            cart.SeatRider(player, 1, Cart.Driving);
            cart.SeatRider(guard, 2, Cart.Guarding);
            foreach (Player passenger in (Player[])[player, guard])
                passenger.GoTo(player.World.Scene(13)!, dungeonPosition);
            // If guards were moved without a look at their scene, Quill would land beside the cart
            // on the road, and the position (5, 60) would be lost.
            cart.FollowDriver();
            return (guard.Position.X, guard.Position.Z);
        }));
    }

    [Fact]
    public void ARightAnswerUpgradesTheCartButNotItsDeposit()
    {
        Trip trip = StartTrip(1);
        Change(static player => PlaceCart(player, "escort_riddle"));
        WaitUntil(() => Read(_ => trip.Riddle) != 0);
        int riddle = Read(_ => trip.Riddle);
        string right = Read(player => player.World.Rules.Get<QuizRules>().Find(riddle)!.Right);

        // The second answer to the same question has no effect.
        Send(CustomHeader.CLIENT_CUSTOMMSG_ANSWER, 1, (int)Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_ESCORT, riddle, right);
        // The message counts carts from 0 and the rows count from 1, so (0, 1) is the step from
        // cart 1 to cart 2, the ID checked below.
        Assert.Equal((0, 1), WaitForAnswer<(int Before, int After)>(S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_COLOR_IMPROVE));
        Send(CustomHeader.CLIENT_CUSTOMMSG_ANSWER, 1, (int)Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_ESCORT, riddle, right);
        Assert.Equal(2, Read(_ => trip.Row.ID));

        // The prisoner hasn't begged for freedom yet, so the player can't free anyone.
        SendEscort(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_EVENT_RESPOND, 0, (int)EscortActivity.ESCORT_EVENT_TYPE_RELEASE);
        Assert.False(Read(_ => trip.IsOver));

        // No deposit was paid for the upgraded cart, so none comes back.
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        Change(_ => trip.End(EscortStates.ESCORT_STATE_FREE));
        Assert.Equal(copper, Read(static player => Purse.BalanceOf(player, Currency.Copper)));
    }

    [Fact]
    public void ATeamOfSufficientLevelCanTakeTheBestCart()
    {
        Change(static player => Bag.Add(player, "Item2080005", 1));
        Change(static player => Purse.Change(player, Currency.Copper, 9000));
        // The invitations go one at a time, and column 1 of the team record shows when a name has
        // joined.
        foreach (string name in (string[])["Odo Marsh", "Quill"])
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, new Framework.Values.WideStr(name));
            WaitUntil(() => Read(player => player.Record(DataViewRecordNameDefine.TeamRecordName).Find(1, name) >= 0));
        }
        SendEscort(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_START, 5);

        // Quill's level is too low.
        Assert.Equal("Quill", WaitForAnswer<string>(S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_TEAM_KICK));
        Assert.Null(Read(Trip.Of));
        Send(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Kick, new Framework.Values.WideStr("Quill"));
        SendEscort(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_START, 5);
        WaitUntil(() => Read(Trip.Of) is not null);
        SendEscort(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON);
        Trip trip = Read(Trip.Of)!;
        Assert.True(Read(player => trip.Cart.Carries(player) && trip.Cart.Carries(player.World.Role("Odo Marsh")!)));

        Change(player => trip.End(EscortStates.ESCORT_STATE_SUCCESS));
        Assert.Equal((5, 2), WaitForAnswer<(int Cart, int Members)>(S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SHOW_SUBMIT_ESCORT));
        // Read after the end of the trip, so the difference holds what the claim pays and nothing
        // that End did.
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        SendEscort(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_SUBMIT, 1);
        // The repeated claim must pay nothing: 6600 in total, not 13,200.
        SendEscort(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_SUBMIT, 1);
        Assert.Equal(6600, Read(static player => Purse.BalanceOf(player, Currency.Copper)) - copper);

        // An unclaimed award comes by letter when the next trip ends.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_PICK_ALL);
        // Both trips end unclaimed. The end of the second turns the first award into a letter, and
        // the second award waits for the claim below, so claim and letters together make 12,000.
        // Letters from before are emptied first, or their copper might count too.
        for (int i = 0; i < 2; i++)
            Change(player => new Trip(player, trip.Row, []).End(EscortStates.ESCORT_STATE_SUCCESS));
        copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        SendEscort(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_SUBMIT, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_PICK_ALL);
        Assert.Equal(12_000, Read(static player => Purse.BalanceOf(player, Currency.Copper)) - copper);
    }

    [Fact]
    public void SpiesVisitTheirPlacesInOrder()
    {
        long silver = Read(static player => Purse.BalanceOf(player, Currency.TradeSilver));
        Execute("day 1");
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG,
            (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_REFRESH, (int)TaskType.Type.QUEST_TYPE_SPY, 2, 0, 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_ACCEPT, (int)TaskType.Type.QUEST_TYPE_SPY);
        // Column 0 holds the number of the quest itself, so 615 says that its row exists; without
        // the row the default 0 would come back. Refreshing and accepting together cost 60 silver.
        Assert.Equal((60, 615), Read(player =>
            (silver - Purse.BalanceOf(player, Currency.TradeSilver),
                player.Record(DataViewRecordNameDefine.TaskRecordId).ValueOf(615, 0, 0))));
        // The activity is stored as its end in Unix seconds, here ten minutes ahead. It must be
        // running before the quest pays.
        Change(static player => Nation.Of(player).Activities[(int)Right.OpenSpying] = player.World.UnixTime + 600);
        // The player stands at the NPC before reporting it. npc_noodles is visited twice, with
        // npc_potter in between.
        foreach (string npc in (string[])["npc_noodles", "npc_potter", "npc_noodles", "npc_fishwife"])
        {
            Change(player => player.GoTo(player.World.Scene(12)!, player.World.PositionOf(npc)));
            Send(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, (int)TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_STEAL_INFO, 615, npc);
        }
        // A finished quest leaves the record, and Find gives -1 for a missing row.
        Assert.Equal(-1, Read(static player => player.Record(DataViewRecordNameDefine.TaskRecordId).Find(0, 615)));

        // Open spying brings half as much again.
        Assert.Equal(75, Read(static player => Purse.BalanceOf(player, Currency.Camp)));
    }
}
