/*
 * Checks the timed rewards and draws of the local server, both through its messages and through
 * the state of the player. A test sets the scene with Change or with a command such as "time
 * 00:30", sends requests as a client would, and compares purses, properties, records or collected
 * answers. The collectors from Receive are created ahead of the requests or clock changes whose
 * messages the test reads. Where the server acts by its clock, the test moves that clock forward
 * and polls with WaitUntil until the effect shows.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fame;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Welfare;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.EmRouletteResult;
using static Orrin.Data.Protocol.SevenDayMsg;
using static Orrin.Data.Protocol.SevenDayMsg.EmSevenGiftResult;

namespace Orrin.LocalServer.Tests;

/// <summary>The wheel, wishes, blessings, events, and the goals and gifts of the first week.</summary>
public sealed class DrawTests : ServerFixture
{
    [Fact]
    public void TheWheelGivesEachPrizeOnceAndSpinsGetMoreExpensive()
    {
        Spin(isFree: true);
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.RouletteNum, 0)));
        Change(static player =>
        {
            // No free spin is added during the test.
            player.Set(ObjPropDefine.RouletteLastTime, player.World.UnixTime);
            player.Set(ObjPropDefine.PropLevel, 10);
            // Exactly one free spin is in stock, so the first of the two free spins below uses it
            // up and the second is refused.
            player.Set(ObjPropDefine.RouletteNum, 1);
        });
        ServerMessages wheel = Receive(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE);
        Spin(isFree: true);
        Spin(isFree: true);
        Assert.Equal(EM_ROULETTE_RESULT_NO_FREE, LastResult());

        // Adding the difference to 180 makes the balance exactly 180, whatever the player had
        // before. That pays for two spins, which RouletteCount confirms.
        Change(static player => Purse.Change(player, Currency.TradeSilver, 180 - Purse.BalanceOf(player, Currency.TradeSilver)));
        Spin(isFree: false);
        Spin(isFree: false);
        Assert.Equal(2, Read(static player => player.Get(ObjPropDefine.RouletteCount, 0)));
        // Takes away whatever the two spins left, so that the next paid spin must be refused.
        Change(static player => Purse.Change(player, Currency.TradeSilver, -Purse.BalanceOf(player, Currency.TradeSilver)));
        Spin(isFree: false);
        Assert.Equal(EM_ROULETTE_RESULT_NO_GOLD, LastResult());

        Change(static player => Purse.Change(player, Currency.TradeSilver, 240));
        Change(static player => Purse.Change(player, Currency.Gold, 1000));
        // One free and two paid spins have given prizes so far, so these nine make 1 + 2 + 9 = 12.
        // The message that disables the reset must be absent before each of them and present after
        // the last.
        for (int spin = 0; spin < 9; spin++)
        {
            Assert.False(wheel.Has(EmMsgRouletteSC.EM_MSG_SC_ROULETTE_DISABLE_RESET));
            Spin(isFree: false);
        }
        // Of the 14 answers, two are refusals without a second value. The length filter drops
        // them, which leaves the slots of the 12 prizes.
        string[] slots =
        [
            .. wheel.All<string[]>(EmMsgRouletteSC.EM_MSG_SC_ROULETTE_PICK)
                .Where(static answer => answer.Length > 1).Select(static answer => answer[1])
        ];
        Assert.Equal((12, 12), (slots.Length, slots.Distinct().Count()));
        Assert.True(wheel.Has(EmMsgRouletteSC.EM_MSG_SC_ROULETTE_DISABLE_RESET));

        EmRouletteResult LastResult() => wheel.Last<EmRouletteResult>(EmMsgRouletteSC.EM_MSG_SC_ROULETTE_PICK);

        void Spin(bool isFree)
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_ROULETTE, (int)EmMsgRouletteCS.EM_MSG_CS_ROULETTE_PICK, isFree ? 0 : 1);
            // The level is thrown away. The read matters because it comes between the request and
            // the caller's checks, which look at the answers without waiting for them.
            Read(static player => player.Level);
        }
    }

    [Fact]
    public void AFreeSpinComesEachHourUpToADailyLimit()
    {
        Execute("time 00:30");
        Change(static player => player.Set(ObjPropDefine.PropLevel, 10));
        WaitUntil(() => FreeSpins() == 1);
        // This is 61 minutes after 00:30, just past the hour that a free spin takes.
        Execute("time 01:31");
        WaitUntil(() => FreeSpins() == 2);
        // More than 18 hours have passed, yet only one more spin is added, because the third
        // reaches the daily limit. WaitUntil stops at the first match, so the day's counter is
        // compared as well.
        Execute("time 20:00");
        WaitUntil(() => FreeSpins() == 3);
        Assert.Equal(3, Read(static player => player.Get(ObjPropDefine.RouletteDayMax, 0)));

        int FreeSpins() => Read(static player => player.Get(ObjPropDefine.RouletteNum, 0));
    }

    [Fact]
    public void WishesCanOnlyBeBoughtDuringTheirEvent()
    {
        Execute("event 16 off");
        long gold = Read(Gold);
        Wish(0);
        Assert.Equal((gold, 0), Read(static player => (Gold(player), Purse.BalanceOf(player, Currency.Wish))));

        Execute("event 16 on");
        // The first wish during the event is free: it adds 10 wishes and leaves the gold as it
        // was.
        Wish(0);
        Assert.Equal((gold, 10), Read(static player => (Gold(player), Purse.BalanceOf(player, Currency.Wish))));
        // Now both kinds cost gold. Together they take 220 and add 110 wishes, from 10 to 120.
        Wish(0);
        Wish(1);
        Assert.Equal((gold - 220, 120), Read(static player => (Gold(player), Purse.BalanceOf(player, Currency.Wish))));
        // Leaves exactly 19 gold, which is too little for the cheaper request, so neither balance
        // may change.
        Change(static player => Purse.Change(player, Currency.Gold, 19 - Gold(player)));
        Wish(0);
        Assert.Equal((19, 120), Read(static player => (Gold(player), Purse.BalanceOf(player, Currency.Wish))));

        void Wish(int kind) => Send(CustomHeader.CLIENT_CUSTOMMSG_ACT_WISH, (int)WishC2SMsg.WP_C2S_BUY_WISH, kind);
    }

    [Fact]
    public void ABlessingIsCollectedOnceOrComesByLetter()
    {
        const int CycleSeconds = 30 * 60, AwardSecond = 21 * 60;
        Execute("event 20 on");
        Change(static player => Purse.Change(player, Currency.Gold, 1000));
        MoveTo(0);
        long gold = Read(AllGold);
        // The total price of 50 gold fits 5 blessings at 10 each. A count of 21 is refused by
        // itself, and 16 on top of the 5 would come to 21 again.
        foreach (int count in (int[])[-1, 100_000, 21, 5, 16])
            Send(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS, (int)PrincessBlessCustomC2S.PBS_C2S_APPLY_BLESS, count);
        Assert.Equal(gold - 50, Read(AllGold));
        Collect();
        long copper = Read(Copper);
        MoveTo(AwardSecond);
        Collect();
        long collected = Read(Copper);
        // A second collection in the same period must not add any copper.
        Collect();
        Assert.InRange(collected, copper, copper + 2000);
        Assert.Equal(collected, Read(Copper));

        MoveTo(0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS, (int)PrincessBlessCustomC2S.PBS_C2S_APPLY_BLESS, 1);
        ServerMessages letters = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        // The blessing bought above is never collected, so its reward has to arrive as a letter
        // once time has moved on.
        MoveTo(0);
        WaitUntil(() => letters.Has(MailMsg.MAIL_SUB_MSG_NEW_MAIL));

        void Collect() => Send(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS, (int)PrincessBlessCustomC2S.PBS_C2S_GET_REWARDS);
        // Goes to the next start of a cycle and then on by the given seconds, so it never stays in
        // the current cycle. At 600 seconds into a cycle, MoveTo(1260) advances by 1800 - 600 +
        // 1260 = 2460 seconds.
        void MoveTo(int second) =>
            Change(player => player.World.AdvanceTo(player.World.Now.AddSeconds(CycleSeconds - (player.World.UnixTime % CycleSeconds)
                + second)));
        // Counts both kinds of gold, so the check of the price holds whichever of them pays.
        static long AllGold(Player player) => Gold(player) + Purse.BalanceOf(player, Currency.BindGold);
    }

    [Fact]
    public void GoalsOpenDayByDayAndGiftsEndWithTheWeek()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 10);
            SevenDays.UpdateAims(player);
        });
        // These four claims may bring only one star in total: a goal of the second day is still
        // closed, and a repeated claim pays nothing.
        ClaimGoal(2, 1);
        ClaimGoal(1, 2);
        ClaimGoal(1, 1);
        ClaimGoal(1, 1);
        Assert.Equal(1, Read(Stars));
        // One star isn't enough for the first star award, so the property stays 0.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, (int)C2SMsgDefine.C2S_SEVEN_DAY_OBJ_GET_STAR_AWARD, 1);
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.SevenDayObjStarAward, 0)));

        ServerMessages answers = Receive(CallbackDefine.SERVER_CUSTOMMSG_SEVEN_DAY_OBJ);
        foreach (int gift in (int[])[1, 1, 2, 99])
            BuyGift(gift);
        Assert.Equal(1, Read(static player => player.Get(ObjPropDefine.SevenDayGiftAward, 0)));
        Assert.Equal([EM_SEVEN_GIFT_SUCCEED, EM_SEVEN_GIFT_PURCHASED, EM_SEVEN_GIFT_NO_TIME, EM_SEVEN_GIFT_NO_INDEX],
            answers.All<EmSevenGiftResult>(S2CMsgDefine.S2C_SERVEN_DAY_BUY_GIFT_RSP));

        // After the week, the goal of the second day can still be claimed and brings the second
        // star, but gifts are no longer sold.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(7)));
        ClaimGoal(2, 1);
        BuyGift(2);
        Assert.Equal((2, EM_SEVEN_GIFT_OVER_TIME),
            (Read(Stars), answers.Last<EmSevenGiftResult>(S2CMsgDefine.S2C_SERVEN_DAY_BUY_GIFT_RSP)));

        void ClaimGoal(int day, int type) =>
            Send(CustomHeader.CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, (int)C2SMsgDefine.C2S_SEVEN_DAY_OBJ_GET_OBJ_AWARD, day, type);
        void BuyGift(int gift) =>
            Send(CustomHeader.CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, (int)C2SMsgDefine.C2S_SERVEN_DAY_BUY_GIFT_REQ, gift);
        static int Stars(Player player) => player.Get(ObjPropDefine.SevenDayObjStarNum, 0);
    }

    [Fact]
    public void AnEventCountsFromItsStartAndEndsWithALetter()
    {
        const int HuntEvent = 1001;
        // These kills come before the event starts. They must not count towards its goals, so no
        // goal is complete when it opens.
        Change(static player => Achievements.Add(player, "kill", 500));
        Change(static player =>
        {
            OperatingRule rule = player.World.Rules.Get<OperatingRules>().Find(HuntEvent)!;
            DateTimeOffset day = player.World.Now.AddDays(1);
            // Steps forward from tomorrow to the first day on which the event takes place. The
            // temporary EventRule only lends its calendar check to the rule's When value.
            while (!new EventRule { When = rule.When }.IsOn(DateOnly.FromDateTime(day.DateTime)))
                day = day.AddDays(1);
            player.World.AdvanceTo(day);
        });
        WaitUntil(() => Read(static player => player.Record($"event_{HuntEvent}_ongoing").Count) == 3);
        Assert.Equal(0, Read(CompletedGoals));
        Change(static player => Achievements.Add(player, "kill", 50));
        WaitUntil(() => Read(CompletedGoals) == 1);

        ServerMessages letters = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(8)));
        // Waits for both effects of the end, the letter and the emptied record of completed goals,
        // since either may show first.
        WaitUntil(() => letters.Has(MailMsg.MAIL_SUB_MSG_NEW_MAIL) && Read(CompletedGoals) == 0);

        static int CompletedGoals(Player player) => player.Record($"event_{HuntEvent}_completed").Count;
    }

    private static long Gold(Player player) => Purse.BalanceOf(player, Currency.Gold);

    private static long Copper(Player player) => Purse.BalanceOf(player, Currency.Copper);
}
