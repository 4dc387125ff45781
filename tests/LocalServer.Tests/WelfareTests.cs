/*
 * Checks the gifts a single player can get, from the day rules of events to the awards for signing
 * in, the fund and the weekly points. A test prepares the player with Change or console commands,
 * asks for an award by a client message, and compares the player's properties and purse or the
 * collected answers. Most awards depend on the calendar, so the clock is moved past midnight, a
 * week or a month to see what is renewed, lost or sent by letter. A listener made with Receive has
 * to exist before the step whose messages it counts.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.Features.Welfare;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Events, awards, the sign-in calendar, and other gifts of the game.</summary>
public sealed class WelfareTests : ServerFixture
{
    private const int OnlineTimeEvent = (int)DynamicActType.DYNAMIC_ACT_TYPE_ON_LINE_TIME;
    /// <summary>
    /// These three are the states in column 2 of the player's event record. An award goes from
    /// NotEarned to Claimable and then to Claimed, so the numbers don't follow that order.
    /// </summary>
    private const int NotEarned = 1;
    private const int Claimed = 2;
    private const int Claimable = 3;

    /// <summary>
    /// December 27, 2026 is a Sunday, which is day 0, so "days 0,6" includes it and "days 1" does
    /// not. Months may be listed across the turn of the year.
    /// </summary>
    [Theory]
    [InlineData("always", "2026-12-27", true)]
    [InlineData("never", "2026-12-27", false)]
    [InlineData("days 0,6", "2026-12-27", true)]
    [InlineData("days 1", "2026-12-27", false)]
    [InlineData("months 12,1", "2027-01-31", true)]
    [InlineData("months 12,1", "2027-02-01", false)]
    public void EventsRunOnTheirDays(string when, string day, bool isOn) =>
        Assert.Equal(isOn, new EventRule { When = when }.IsOn(DateOnly.Parse(day)));

    [Fact]
    public void EventsTakeTurnsByTheWeek()
    {
        var monday = new DateOnly(2026, 12, 28);
        // Day number 0 of DateOnly is a Monday, so dividing by 7 gives weeks that begin on
        // Mondays. This Monday has the number 739977, which is week 105711 and the remainder 0, so
        // the rule reads "weeks 0/3".
        var rule = new EventRule { When = $"weeks {monday.DayNumber / 7 % 3}/3" };
        // Asked about the Thursday, the rule must return the whole week from Monday to Sunday.
        Assert.Equal((monday, monday.AddDays(6)), rule.PeriodAround(monday.AddDays(3)));
        Assert.False(rule.IsOn(monday.AddDays(7)) || rule.IsOn(monday.AddDays(14)));
        Assert.True(rule.IsOn(monday.AddDays(21)));
    }

    [Fact]
    public void AnAwardIsGivenOnceAndUnclaimedOnesComeByLetter()
    {
        long copper = Read(Copper);
        // Nothing is earned yet, so this claim must not pay.
        Claim(1);
        Assert.Equal(copper, Read(Copper));

        // 45 is enough for the first two awards. Only the first is claimed, and the second is left
        // for the letter.
        Change(static player => Events.Count(player, DynamicActType.DYNAMIC_ACT_TYPE_ON_LINE_TIME, 45));
        Claim(1);
        // Neither the repeated claim nor the one for an unknown award may add anything to the 200
        // copper of the first.
        Claim(1);
        Claim(99);
        Assert.Equal((copper + 200, Claimed, Claimable), Read(static player => (Copper(player), State(player, 1), State(player, 2))));

        // Created just before midnight passes, so it counts only the letter for the unclaimed
        // award. The claimed one brings none.
        ServerMessages letters = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        Execute("time 00:01");
        Assert.Equal((NotEarned, NotEarned), Read(static player => (State(player, 1), State(player, 2))));
        Assert.Equal(1, letters.Count(MailMsg.MAIL_SUB_MSG_NEW_MAIL));
    }

    [Fact]
    public void TheConsoleEndsAnEvent()
    {
        Assert.Contains("off", Execute($"event {OnlineTimeEvent} off"), StringComparison.Ordinal);
        // The 20 would earn the first award if the event were on. Here there isn't even a row for
        // it, hence -1. When the event is back, the award is not earned, so what was counted in
        // between is lost.
        Change(static player => Events.Count(player, DynamicActType.DYNAMIC_ACT_TYPE_ON_LINE_TIME, 20));
        Assert.Equal(-1, Read(static player => State(player, 1)));
        Assert.Contains("on", Execute($"event {OnlineTimeEvent} auto"), StringComparison.Ordinal);
        Assert.Equal(NotEarned, Read(static player => State(player, 1)));
    }

    [Fact]
    public void TheConsoleBeginsAndEndsAHunt()
    {
        const int HuntEvent = 1001;
        Execute($"event {HuntEvent} on");
        // The three rows come some time after the command, so they are waited for, as is their
        // removal.
        WaitUntil(() => Read(Aims) == 3);
        Execute($"event {HuntEvent} off");
        WaitUntil(() => Read(Aims) == 0);

        static int Aims(Player player) => player.Record($"event_{HuntEvent}_ongoing").Count;
    }

    [Fact]
    public void ARepeatedEventRenewsItsLimitedAwards()
    {
        long copper = Read(Copper);
        // Only one award of this kind is left for the whole event. The player takes it on the
        // first day, so the second day pays only if the event has renewed its stock.
        Change(static player => player.World.Rules.Get<EventRules>().Find(OnlineTimeEvent)!.Awards[0].Total = 1);
        for (int day = 1; day <= 2; day++)
        {
            Change(static player => Events.Count(player, DynamicActType.DYNAMIC_ACT_TYPE_ON_LINE_TIME, 20));
            Claim(1);
            // The sum grows from day to day: 200 more than at the start after the first, and 400
            // after the second.
            Assert.Equal(copper + (day * 200), Read(Copper));
            // Goes on to the next 00:01, which is on the following day even if it is 00:01
            // already.
            Execute("time 00:01");
        }
    }

    [Fact]
    public void ARunningEventCanGetMoreAwards()
    {
        // The award is added to the rule while the event runs, and "auto" makes the event take it
        // up. Without a row for award 9, State would return -1.
        Change(static player => player.World.Rules.Get<EventRules>().Find(OnlineTimeEvent)!.Awards.Add(new() { Id = 9, Need = 50 }));
        Execute($"event {OnlineTimeEvent} auto");
        Assert.Equal(NotEarned, Read(static player => State(player, 9)));
    }

    [Fact]
    public void TheWeeklyCompetitionEndsWithItsEvent()
    {
        // The level is set before the switch is read, as the competition has to be open to the
        // player before its event can close it.
        Change(static player => player.Set(ObjPropDefine.PropLevel, 20));
        Assert.Equal(1, Read(Switch));
        Execute("event 26 off");
        Assert.Equal(0, Read(Switch));
        Execute("event 26 auto");
        Assert.Equal(1, Read(Switch));

        static int Switch(Player player) => player.Get(ObjPropDefine.PropWeeklyScoreSwitch, 0);
    }

    [Fact]
    public void UnclaimedAwardsLeaveRoomForOtherLetters()
    {
        ServerMessages letters = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        Change(static player =>
        {
            // 100 letters with an award and 101 without make 201, of which 200 are kept.
            for (int i = 0; i < 100; i++)
                Letters.Send(player, "award", awards: "CapitalCopper:1");
            for (int i = 0; i < 101; i++)
                Letters.Send(player, "news");
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MessageDefine.MailMsg.MAIL_SUB_MSG_UNREAD_MAIL);
        WaitUntil(() => letters.Has(MailMsg.MAIL_SUB_MSG_UNREAD_MAIL));
        Assert.Equal(200, letters.Last<(int Unread, int All)>(MailMsg.MAIL_SUB_MSG_UNREAD_MAIL).All);
    }

    [Fact]
    public void TheBestOfARankingGetALetterWhenItsEventEnds()
    {
        const int BattleRankEvent = (int)DynamicActType.DYNAMIC_ACT_TYPE_BATTLE_RANK;
        const int AskRank = (int)CustomToServer.CS_DYNAMIC_ACT_GET_MYSELF_RANK;
        Execute($"event {BattleRankEvent} on");
        // Without any other roles, the player is certain to be first. ToArray fixes the list
        // before roles are marked as deleted.
        Change(static player =>
        {
            foreach (Player other in player.World.Roles.Where(other => other != player).ToArray())
                other.IsDeleted = true;
        });
        ServerMessages events = Receive(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY);
        Send(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, AskRank, BattleRankEvent);
        WaitForServer();
        Assert.Equal([(BattleRankEvent, 1)], events.All<(int Event, int Rank)>(ServerToCustom.SC_DYNAMIC_ACT_GET_MYSELF_RANK));

        // Created after the ranking was asked for and before the event ends, so that the one
        // letter can only come from its end.
        ServerMessages letters = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        Execute($"event {BattleRankEvent} off");
        WaitForServer();
        Assert.Equal(1, letters.Count(MailMsg.MAIL_SUB_MSG_NEW_MAIL));
    }

    /// <summary>Only in the scenes for beginners, such as the one in which new players start.</summary>
    [Fact]
    public void AutomaticWalksAreFasterWithoutAMount()
    {
        float usual = Read(Speed);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SPEED_UP, 1, 1);
        // Sent twice on purpose: the speed must be 1.4 times the usual one and not 1.4 * 1.4, and
        // a single 0 must bring back the usual speed.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SPEED_UP, 1, 1);
        Assert.Equal(usual * 1.4f, Read(Speed));
        Send(CustomHeader.CLIENT_CUSTOMMSG_SPEED_UP, 1, 0);
        Assert.Equal(usual, Read(Speed));

        static float Speed(Player player) => player.Speed;
    }

    /// <summary>
    /// The clock goes to the end of the next month: from any day in March, two months after March 1
    /// is May 1, and the day before that is April 30.
    /// </summary>
    [Fact]
    public void SigningInCountsOnceADayAndMissedDaysCostSilver()
    {
        // The last day of some month, so that earlier ones are missed.
        Change(
            static player => player.World.AdvanceTo(new DateTime(player.World.Now.Year, player.World.Now.Month, 1).AddMonths(2)
                .AddDays(-1)));
        ServerMessages calendar = Receive(CallbackDefine.SERVER_CUSTOMMSG_SIGN_IN);
        long silver = Read(Silver);
        // A missed day can't be made up before today is signed, so there is no success yet.
        Sign(isMissed: 1);
        Assert.Empty(SignedDays());
        Sign(isMissed: 0);
        Sign(isMissed: 0);
        // Now that today is signed, this makes up one missed day for 20 silver.
        Sign(isMissed: 1);
        Assert.Equal((silver - 20, 1), Read(static player => (Silver(player), player.Get(ObjPropDefine.PropFillCheckTimes, 0))));
        // Takes all the silver away, so the next attempt has to fail, and the successes stay at
        // today's and the one that was paid for.
        Change(player => Purse.Change(player, Currency.TradeSilver, -Silver(player)));
        Sign(isMissed: 1);
        Assert.Equal([1, 2], SignedDays());
        Assert.Equal([3, 2], calendar.All<int>(STCSignInMsg.STC_SING_IN_REPLY_FILL_SIGNIN_TIMES));

        // This is the first day of a new month, so the signed days start again at 1, and the paid
        // ones at 0.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(1)));
        Sign(isMissed: 0);
        Assert.Equal([1, 2, 1], SignedDays());
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.PropFillCheckTimes, 0)));

        IEnumerable<int> SignedDays() =>
            calendar.All<(int, int Signed)>(STCSignInMsg.STC_SIGN_IN_SUCCESS).Select(static answer => answer.Signed);
    }

    [Fact]
    public void TheUnclaimedAwardOfAMonthComesByLetter()
    {
        // Starts on the first of a month, so that the twenty days signed below all lie within it.
        Change(static player => player.World.AdvanceTo(new DateTime(player.World.Now.Year, player.World.Now.Month, 1).AddMonths(1)));
        for (int day = 0; day < 20; day++)
        {
            Sign(isMissed: 0);
            Execute("days 1");
        }
        Assert.Equal(0, Read(Tokens));
        // Twenty days after the first it is the 21st, so fifteen more go past the end of any
        // month. Only then may the award arrive.
        Execute("days 15");
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MessageDefine.MailMsg.MAIL_SUB_MSG_PICK_ALL);
        Assert.Equal(1, Read(Tokens));

        static int Tokens(Player player) => Bag.CountOf(player, "Item9020001") + Bag.CountOf(player, "Item9020002");
    }

    [Fact]
    public void TheFundPaysBackOnceForEachLevel()
    {
        Change(static player =>
        {
            // Brings the balance to exactly 1000, whatever it was before.
            Purse.Change(player, Currency.Gold, 1000 - Purse.BalanceOf(player, Currency.Gold));
            player.Set(ObjPropDefine.PropLevel, 15);
        });
        // Neither drawing before the purchase nor buying without the VIP level may change the
        // gold.
        Draw(1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_FUND, 1);
        Assert.Equal(1000, Read(Gold));
        Change(static player => player.Set(ObjPropDefine.PropVipLevel, 2));
        Send(CustomHeader.CLIENT_CUSTOMMSG_FUND, 1);
        // The second purchase must be free of charge and without effect: the price of 980 is taken
        // once, which leaves 20.
        Send(CustomHeader.CLIENT_CUSTOMMSG_FUND, 1);
        Assert.Equal(20, Read(Gold));
        // The five draws add 120 gold in all. Row 1 is drawn twice, so that a second payment for
        // it would show in the sum, and -1 is no row at all.
        foreach (int row in (int[])[1, 1, 3, 64, -1])
            Draw(row);
        Assert.Equal(140, Read(Gold));

        void Draw(int row) => Send(CustomHeader.CLIENT_CUSTOMMSG_FUND, 2, row);
        static long Gold(Player player) => Purse.BalanceOf(player, Currency.Gold);
    }

    [Fact]
    public void ThreeMissedActivitiesCanBeMadeUpForTheNextDay()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 20);
            DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE);
        });
        Execute("time 00:01");
        // Bit n stands for the activity with the number n. Feeding the mount, number 6, was done
        // and is missing here. The 1L is needed: an int shifted by 61 would be shifted by 29 only.
        Assert.Equal((1L << 9) | (1L << 13) | (1L << 17) | (1L << 61), Read(Missed));
        // 6 wasn't missed, and the second 9 is a repetition, so neither counts. 9, 13 and 17 use
        // up the three chances, which leaves 61 as it was.
        foreach (int kind in (int[])[6, 9, 9, 13, 17, 61])
            Send(CustomHeader.CLIENT_CUSTOMMSG_COMPENSATE_REWARD, 1, kind);
        Assert.Equal((1L << 61, 3), Read(static player => (Missed(player), player.Get(ObjPropDefine.PropRedemptionsNum, 0))));

        // Nothing was done today, so feeding the mount was missed, too.
        Execute("time 00:01");
        Assert.NotEqual(0, Read(Missed) & (1L << 6));

        static long Missed(Player player) => player.Get(ObjPropDefine.PropRedemptionsFlags, 0L);
    }

    [Fact]
    public void WeeklyPointsGiveEachAwardOnceAndALetterToTheBest()
    {
        Change(static player => player.Set(ObjPropDefine.PropLevel, 20));
        // The third day of the week leaves enough days to earn points before it ends.
        Execute("day 3");
        Execute("time 12:00");
        Change(static player => DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE, 3));
        Change(static player => DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_TEAM_SECRET, 2));
        long copper = Read(Copper);
        // One step is asked for twice, and "x" has no number in it. Neither may pay anything
        // beyond the 1000 copper expected in all.
        foreach (string step in (string[])["2_1", "2_1", "2_2", "1_1", "x"])
            Send(CustomHeader.CLIENT_CUSTOMMSG_WEEKLY_SCORE, 1, step);
        Assert.Equal((copper + 1000, 60f), Read(static player => (Copper(player), player.Get(ObjPropDefine.PropTotalWeeklyScore, 0f))));

        // Travellers earn points in the meantime.
        Execute("day 6");
        // The player has been overtaken, so the letter that follows is not the one for the first
        // place.
        Assert.NotEqual(1, Read(static player => player.World.Features.Rankings.RankOf(player, RankDefine.WEEKLY_SCORE_RANK)));
        ServerMessages letters = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        // A new week begins, which sets the points back to 0 and sends the letters for the old
        // one.
        Execute("day 1");
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_RETRIEVE);
        Assert.Equal(0f, Read(static player => player.Get(ObjPropDefine.PropTotalWeeklyScore, 0f)));
        // With an expected value, Single asks that this letter is there exactly once. Other
        // letters may be there as well.
        Assert.Single(letters.Last<string[]>(MailMsg.MAIL_SUB_MSG_RETRIEVE), "letter_week_Players");
    }

    /// <summary>
    /// A player whose skills have the highest level gets the points for them each day without doing anything, also on Mondays.
    /// </summary>
    [Fact]
    public void AMondaysPointsCountForItsWeek()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 20);
            foreach (Item skill in player.Container(DataViewRecordNameDefine.SKILLVIEWID).Items)
                skill.Set("Level", 999);
        });
        // Goes to Monday and then to Tuesday. Each day brings 15 points. If the new week wiped out
        // Monday's after they were given, the result would be 0 and 15.
        float[] points = [.. new[] { 1, 2 }.Select(day =>
        {
            Execute($"day {day}");
            return Read(static player => player.Get(ObjPropDefine.PropTotalWeeklyScore, 0f));
        })];
        Assert.Equal([15f, 30f], points);
    }

    private static long Copper(Player player) => Purse.BalanceOf(player, Currency.Copper);

    private static long Silver(Player player) => Purse.BalanceOf(player, Currency.TradeSilver);

    /// <summary>
    /// Looks for the row with the event in column 0 and the award in column 1, and returns its
    /// state from column 2. -1 means there is no such row, for instance while the event is off.
    /// </summary>
    private static int State(Player player, int award)
    {
        World.Record record = player.Record(DataViewRecordNameDefine.DynamicActivityRecordName);
        for (int row = 0; row < record.Count; row++)
        {
            if (record.Get<int>(row, 0) == OnlineTimeEvent && record.Get<int>(row, 1) == award)
                return record.Get<int>(row, 2);
        }
        return -1;
    }

    /// <summary>
    /// Sends the award's number unchecked, so tests can also claim what isn't earned or doesn't
    /// exist.
    /// </summary>
    private void Claim(int award) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, (int)CustomToServer.CS_DYNAMIC_ACT_GET_AWARD, OnlineTimeEvent, award);

    /// <summary>
    /// 0 signs for today, and 1 makes up a missed day. It waits for the server, so the collected
    /// answers are complete when it returns.
    /// </summary>
    private void Sign(int isMissed)
    {
        Send(CustomHeader.CLIENT_CUSTOMMSG_SIGN_IN, 1, isMissed);
        WaitForServer();
    }
}
