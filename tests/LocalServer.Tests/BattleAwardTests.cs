/*
 * Checks what players gain, pay and see in battles between nations and in the treasury auction.
 * Text commands given to Execute start a battle or auction, move it on and end it, while Change
 * and Read work on the player and the scene directly. Where the messages to the client matter, a
 * test calls Receive before the action that causes them, and then waits until they have arrived.
 * Win and SendTreasury bundle the steps that several tests share.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.EmMsgFrontierTreasuryC2S;

namespace Orrin.LocalServer.Tests;

public sealed class BattleAwardTests : ServerFixture
{
    /// <summary>
    /// Runs before each test. A test that needs another level sets it again itself.
    /// </summary>
    public BattleAwardTests() => Execute("level 30");

    [Fact]
    public void ABuffIsPaidOnceAndOnlyWithEnoughSilver()
    {
        const Currency tradeSilver = (Currency)7;
        Execute("battle asura");
        // Empties the purse by subtracting its own balance, so that the amounts below start from
        // zero.
        Read(static player => Purse.Change(player, tradeSilver, -Purse.BalanceOf(player, tradeSilver)));
        // The amounts add up: 299 is one too few for the price of 300, 299 + 101 = 400 pays for
        // the buff and leaves 100, and 100 + 300 = 400 stays untouched because the buff is already
        // owned.
        Assert.Equal([299, 100, 400], Read(static player => ((int[])[299, 101, 300]).Select(amount =>
        {
            Purse.Change(player, tradeSilver, amount);
            Buy(player);
            return (int)Purse.BalanceOf(player, tradeSilver);
        }).ToArray()));

        // After the battle nobody pays for a buff that ends with it.
        Execute("battle end 1");
        Assert.True(Read(static player =>
        {
            // Without the buff and with at least 300 silver, neither reason for the earlier
            // refusals applies. Only the end of the battle can still prevent the purchase.
            Buffs.Remove(player, "asura_blade");
            long owned = Purse.BalanceOf(player, tradeSilver);
            Buy(player);
            return owned >= 300 && Purse.BalanceOf(player, tradeSilver) == owned;
        }));

        // Calls the request on the player directly instead of sending it, so the balance can be
        // read right after it within the same callback.
        static void Buy(Player player) =>
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_ASURA_BATTLE, CSAsuraBattle.CS_ASURA_BATTLE_BUY_BUFF, "asura_blade");
    }

    [Fact]
    public void BuffsOutlastADeathAndAlsoReachDeadPlayers()
    {
        const string boughtBuff = "asura_blade", suppliedBuff = "Buff_ShuraPVP_001";
        Execute("battle asura");
        Change(static player =>
        {
            // One buff is given before the death and one after it. Both must still be there after
            // the wait, in this order.
            Buffs.Give(player, boughtBuff, player);
            player.TakeDamage(player.HP, null);
            Buffs.Give(player, suppliedBuff, player);
        });
        Wait(1.5);
        Assert.Equal([boughtBuff, suppliedBuff], Read(static player => player.Container(DataViewRecordNameDefine.VIEWPORT_BUFFER).Items
            .Select(static buff => buff.Get(ObjPropDefine.PropConfig, "")).ToArray()));
    }

    [Fact]
    public void PlayersSeeTheirPointsForAnAssist()
    {
        ServerMessages area = Receive(CallbackDefine.SERVER_CUSTOMMSG_POWER_LOGIC);
        Help("area");
        // The points arrive through different channels: here as a message, and for the other
        // battle as the single row of a record.
        WaitUntil(() => area.All<int>(S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_PERSONAL_POWER_VALUE).Contains(1));
        Help("asura");
        WaitUntil(() => Read(static player => player.Record(DataViewRecordNameDefine.AsuraFightRec) is { Count: 1 } own
            && (own.Get<int>(0, 0), own.Get<int>(0, 3)) == (2, 1)));

        void Help(string name)
        {
            Execute($"battle {name}");
            Execute("battle next");
            Change(static player =>
            {
                // The player is left out, so that the fighter who finishes the enemy below is
                // somebody else of the same side.
                BattleScore[] all = [.. ((Battle)player.Scene!.Run!).Ranking.Where(score => score.Player != player)];
                int side = player.Get(ObjPropDefine.PropCamp, 0);
                Player enemy = all.First(score => score.Side != side).Player;
                // One point of damage makes the player a helper. The teammate then deals exactly
                // the health that is left, so the kill isn't the player's.
                enemy.TakeDamage(1, player);
                enemy.TakeDamage(enemy.HP, all.First(score => score.Side == side).Player);
            });
        }
    }

    [Theory]
    [InlineData("border", ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND)]
    [InlineData("area", ActivityKind.DAILY_ACTIVITY_TYPE_AREA_BATTLE)]
    public void ABattleGivesTheReputationThatTheNationPageShows(string battle, ActivityKind activity)
    {
        Win(battle);
        // Compares the whole balance and not a difference, so it relies on a player who starts
        // without reputation.
        Assert.Equal(Read(player => player.World.Tables.Get<HonerLinkData>().GetAll().First(link => link.ActivityId == (int)activity).Num),
            Read(static player => Purse.BalanceOf(player, Currency.Camp)));
    }

    [Fact]
    public void TheBestOfTheBorderAreRewardedOnMondayAndStartAgainAtZero()
    {
        ServerMessages letters = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        Win("border");
        // 14 days include two Mondays. Just one letter_border may arrive, since the points of the
        // first week must not count again in the second. Other letters don't disturb the check.
        Execute("days 14");
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_RETRIEVE);
        WaitForServer();
        Assert.Single(letters.Last<string[]>(MailMsg.MAIL_SUB_MSG_RETRIEVE), "letter_border");
    }

    [Fact]
    public void ACapturedFlagIsFriendlyForBothNationsOfTheSide()
    {
        Execute("battle cross");
        // Set before the flag is captured, because the expected values below depend on the
        // player's nation.
        Change(static player => player.Set(ObjPropDefine.PropNation, 2));
        ServerMessages war = Receive(CallbackDefine.SERVER_CUSTOMMSG_PVP_WAR);
        Change(static player =>
        {
            var battle = (Battle)player.Scene!.Run!;
            // Side 1 takes the flag first and side 2 takes the same one back. Its health is read
            // anew for each capture, and other players strike, so the player only watches.
            Building flag = battle.Scene.Entities.OfType<Building>().First();
            foreach (int side in (int[])[1, 2])
                flag.TakeDamage(flag.HP, battle.Ranking.First(score => score.Side == side && score.Player != player).Player);
        });
        WaitUntil(() => war.Count(S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_CAPTURE_BUILDING) == 2);
        // The lower 16 bits are compared with the player's nation, 2. They match for the capture
        // by side 1 and differ for the one by side 2.
        Assert.Equal([true, false], war.All<int>(S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_CAPTURE_BUILDING)
            .Select(static capture => (capture & 0xFFFF) == 2));
    }

    [Fact]
    public void AuctionedItemsWaitForRoomInTheBag()
    {
        ServerMessages treasury = Receive(CallbackDefine.SERVER_CUSTOMMSG_FRONTIER_TREASURY);
        Execute("money Gold 100000");
        Execute("treasury");
        SendTreasury(EM_MSG_FRONTIER_TREASURY_CS_ENTRY_SCENE_REQ);
        Execute("treasury next");
        SendTreasury(EM_MSG_FRONTIER_TREASURY_CS_AUCTION_OUTBID_REQ, 0, 50000);
        Execute("treasury next");
        Change(static player =>
        {
            // Fills the bag to the last slot, so that the first pickup has no room for the item
            // that was won.
            while (Bag.FreeSlotCount(player) > 0)
                Bag.Give(player, "Equip1120001", 1);
        });
        SendTreasury(EM_MSG_FRONTIER_TREASURY_CS_AUCTION_PICKUP_ITEM_REQ, -1);
        Change(static player =>
        {
            // Frees exactly one slot by removing one of the pieces from the loop above, and the
            // second pickup can succeed.
            Bag.TakeFromStack(player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX).Items
                .First(static item => Bag.IdOf(item) == "Equip1120001"), 1);
        });
        SendTreasury(EM_MSG_FRONTIER_TREASURY_CS_AUCTION_PICKUP_ITEM_REQ, -1);
        SendTreasury(EM_MSG_FRONTIER_TREASURY_CS_AUCTION_MY_LIST_REQ);
        WaitUntil(() => treasury.Count(EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_MY_LIST_RSP) > 2);
        // The item is still listed twice and gone in the third list, so the failed pickup didn't
        // lose it.
        Assert.Equal([1, 1, 0], treasury.All<int>(EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_MY_LIST_RSP));
    }

    [Fact]
    public void APlayerWhoEqualsTheBestBidSeesItAsTheOwnOne()
    {
        ServerMessages treasury = Receive(CallbackDefine.SERVER_CUSTOMMSG_FRONTIER_TREASURY);
        Execute("money Gold 100000");
        Execute("treasury");
        SendTreasury(EM_MSG_FRONTIER_TREASURY_CS_ENTRY_SCENE_REQ);
        Execute("treasury next");
        Change(static player =>
        {
            // The other player bids first and the player then bids the same 50000. Both happen in
            // one callback, so nothing can come between them.
            foreach (Player bidder in (Player[])[player.Scene!.Entities.OfType<Player>().First(other => other != player), player])
                bidder.Request(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY, EM_MSG_FRONTIER_TREASURY_CS_AUCTION_OUTBID_REQ, 0, 50000);
        });
        WaitForServer();
        Assert.Equal(Read(static player => player.Name),
            treasury.Last<string[]>(EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_INFO_PSH)[1]);
    }

    [Fact]
    public void TheAuctionWaitsForItsFirstVisitorForALimitedTime()
    {
        Execute("treasury");
        Change(static player =>
        {
            // Seven minutes pass without a visitor. The auction must still be running then, with
            // just under eight minutes left, which is 480 seconds.
            player.World.AdvanceTo(player.World.Now.AddMinutes(7));
        });
        SendTreasury(EM_MSG_FRONTIER_TREASURY_CS_ENTRY_SCENE_REQ);
        Assert.InRange(Read(static player => player.Scene!.Run!.RemainingSeconds), 470, 480);

        Change(static player =>
        {
            // Nine minutes are 540 seconds, more than what was left.
            player.World.AdvanceTo(player.World.Now.AddMinutes(9));
        });
        // Holds both if the run is over and if the scene no longer has one.
        Assert.True(Read(static player => player.Scene!.Run is not { IsOver: false }));
    }

    [Fact]
    public void AnInvitationAdmitsAPlayerOfTheOtherNation()
    {
        const string invitation = "Item8020004";
        Execute("treasury");
        Change(static player =>
        {
            // Turns nation 1 into 2 and 2 into 1. It happens after the treasury has opened, so the
            // player no longer belongs to the nation it was opened with.
            player.Set(ObjPropDefine.PropNation, 3 - player.Nation);
        });
        SendTreasury(EM_MSG_FRONTIER_TREASURY_CS_ENTRY_SCENE_REQ);
        Assert.Null(Read(static player => player.Scene!.Run));
        Read(static player => Bag.Add(player, invitation, 1));
        SendTreasury(EM_MSG_FRONTIER_TREASURY_CS_ENTRY_SCENE_REQ);
        // Admission uses up the invitation, while the refused attempt before it left the player
        // outside.
        Assert.Equal((true, 0), Read(static player => (player.Scene!.Run is not null, Bag.CountOf(player, invitation))));
    }

    /// <summary>It would ask them to leave their first quests.</summary>
    [Fact]
    public void TheTreasuryInvitesNoNewcomers()
    {
        // Replaces the level 30 of the constructor. The message about the opening still reaches
        // the player, and its Admission value is what the test checks.
        Execute("level 1");
        ServerMessages treasury = Receive(CallbackDefine.SERVER_CUSTOMMSG_FRONTIER_TREASURY);
        Execute("treasury");
        WaitForServer();
        Assert.Equal((EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_OPENED, 1),
            treasury.Last<(EmFrontierTreasuryState State, int Admission)>(EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_STATE_PSH));
    }

    /// <summary>Wins a battle with the player as the best of all.</summary>
    private void Win(string battle)
    {
        // The points are written straight into the player's score, and the battle then ends with
        // the player's own side as the winner. The side has to be read while the battle is still
        // the run of the scene.
        Execute($"battle {battle}");
        int side = Read(static player =>
        {
            BattleScore own = ((Battle)player.Scene!.Run!).Ranking.First(score => score.Player == player);
            own.Points = 1000;
            return own.Side;
        });
        Execute($"battle end {side}");
    }

    /// <summary>
    /// Puts the message number in front of its values and waits for the server, so that the next
    /// step of a test finds the request handled.
    /// </summary>
    private void SendTreasury(EmMsgFrontierTreasuryC2S message, params object[] values)
    {
        Send(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY, [message, .. values]);
        WaitForServer();
    }
}
