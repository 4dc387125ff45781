using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fame;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Welfare;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>What players draw, buy by chance, and earn in their first week: never more than they have a right to.</summary>
public sealed class DrawTests : ServerFixture
{
    [Fact]
    public void TheWheelGivesEachPrizeOnceAndATurnCostsMoreEachTime()
    {
        Turn(isFree: true);
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.RouletteNum, 0)));
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 10);
            player.Set(ObjPropDefine.RouletteNum, 1);
        });
        var won = new List<string>();
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, values => won.Add(string.Join(' ', values)));
        Turn(isFree: true);
        Turn(isFree: true);
        Assert.Equal("1 1", won[^1]);

        Change(static player => Purse.Change(player, Currency.TradeSilver, 180 - Purse.BalanceOf(player, Currency.TradeSilver)));
        Turn(isFree: false);
        Turn(isFree: false);
        Assert.Equal(2, Read(static player => player.Get(ObjPropDefine.RouletteCount, 0)));
        Change(static player => Purse.Change(player, Currency.TradeSilver, -Purse.BalanceOf(player, Currency.TradeSilver)));
        Turn(isFree: false);
        Assert.Equal("1 3", won[^1]);

        Change(static player => Purse.Change(player, Currency.TradeSilver, 240));
        Change(static player => Purse.Change(player, Currency.Gold, 1000));
        for (int turn = 0; turn < 9; turn++)
            Turn(isFree: false);
        string[] places = [.. won.Where(static answer => answer.StartsWith("1 0 ", StringComparison.Ordinal))];
        Assert.Equal((12, 12), (places.Length, places.Distinct().Count()));
        Assert.Equal("3", won[^1]);

        void Turn(bool isFree)
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_ROULETTE, (int)EmMsgRouletteCS.EM_MSG_CS_ROULETTE_PICK, isFree ? 0 : 1);
            Read(static player => player.Level);
        }
    }

    [Fact]
    public void AnHourBringsAFreeTurnAndADayFive()
    {
        Execute("time 00:30");
        Change(static player => player.Set(ObjPropDefine.PropLevel, 10));
        WaitUntil(() => Free() == 1);
        Execute("time 01:31");
        WaitUntil(() => Free() == 2);
        Execute("time 20:00");
        WaitUntil(() => Free() == 3);
        Assert.Equal(3, Read(static player => player.Get(ObjPropDefine.RouletteDayMax, 0)));

        int Free() => Read(static player => player.Get(ObjPropDefine.RouletteNum, 0));
    }

    [Fact]
    public void WishesComeOnlyWhileTheirEventIsOn()
    {
        Execute("event 16 off");
        long gold = Read(Gold);
        Wish(0);
        Assert.Equal((gold, 0), Read(static player => (Gold(player), Purse.BalanceOf(player, Currency.Wish))));

        Execute("event 16 on");
        Wish(0);
        Assert.Equal((gold, 10), Read(static player => (Gold(player), Purse.BalanceOf(player, Currency.Wish))));
        Wish(0);
        Wish(1);
        Assert.Equal((gold - 220, 120), Read(static player => (Gold(player), Purse.BalanceOf(player, Currency.Wish))));
        Change(static player => Purse.Change(player, Currency.Gold, 19 - Gold(player)));
        Wish(0);
        Assert.Equal((19, 120), Read(static player => (Gold(player), Purse.BalanceOf(player, Currency.Wish))));

        void Wish(int kind) => Send(CustomHeader.CLIENT_CUSTOMMSG_ACT_WISH, (int)WishC2SMsg.WP_C2S_BUY_WISH, kind);
    }

    [Fact]
    public void ABlessingIsBoughtThenCollectedOnceAndOtherwiseComesByLetter()
    {
        const int Cycle = 30 * 60, Awarding = 21 * 60;
        Execute("event 20 on");
        Change(static player => Purse.Change(player, Currency.Gold, 1000));
        MoveTo(0);
        long gold = Read(AllGold);
        foreach (int count in (int[])[-1, 100_000, 21, 5, 16])
            Send(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS, (int)PrincessBlessCustomC2S.PBS_C2S_APPLY_BLESS, count);
        Assert.Equal(gold - 50, Read(AllGold));
        Collect();
        long copper = Read(Copper);
        MoveTo(Awarding);
        Collect();
        long collected = Read(Copper);
        Collect();
        Assert.InRange(collected, copper, copper + 2000);
        Assert.Equal(collected, Read(Copper));

        MoveTo(0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS, (int)PrincessBlessCustomC2S.PBS_C2S_APPLY_BLESS, 1);
        List<string> letters = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        MoveTo(0);
        WaitUntil(() => letters.Count > 0);

        void Collect() => Send(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS, (int)PrincessBlessCustomC2S.PBS_C2S_GET_REWARDS);
        void MoveTo(int second) =>
            Change(player => player.World.AdvanceTo(player.World.Now.AddSeconds(Cycle - (player.World.UnixTime % Cycle) + second)));
        static long AllGold(Player player) => Gold(player) + Purse.BalanceOf(player, Currency.BindGold);
    }

    [Fact]
    public void AnAimOfALaterDayWaitsAndGiftsEndWithTheWeek()
    {
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 10);
            SevenDays.UpdateAims(player);
        });
        Take(2, 1);
        Take(1, 2);
        Take(1, 1);
        Take(1, 1);
        Assert.Equal(1, Read(Stars));
        Send(CustomHeader.CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, 1, 1);
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.SevenDayObjStarAward, 0)));

        List<string> bought = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_SEVEN_DAY_OBJ);
        foreach (int gift in (int[])[1, 1, 2, 99])
            Send(CustomHeader.CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, 2, gift);
        Assert.Equal(1, Read(static player => player.Get(ObjPropDefine.SevenDayGiftAward, 0)));
        Assert.Equal(["1", "2", "3", "4"], bought);

        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(7)));
        Take(2, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, 2, 2);
        Assert.Equal((2, "5"), (Read(Stars), bought[^1]));

        void Take(int day, int type) => Send(CustomHeader.CLIENT_CUSTOMMSG_SEVEN_DAY_OBJ, 0, day, type);
        static int Stars(Player player) => player.Get(ObjPropDefine.SevenDayObjStarNum, 0);
    }

    [Fact]
    public void AnEventInWordsOfItsOwnCountsFromItsBeginningAndEndsWithALetter()
    {
        const int Hunt = 1001;
        Change(static player => Achievements.Add(player, "kill", 500));
        Change(static player =>
        {
            OperatingRule rule = player.World.Rules.Get<OperatingRules>().Find(Hunt)!;
            DateTimeOffset day = player.World.Now.AddDays(1);
            while (!new EventRule { When = rule.When }.IsOn(DateOnly.FromDateTime(day.DateTime)))
                day = day.AddDays(1);
            player.World.AdvanceTo(day);
        });
        WaitUntil(() => Read(static player => player.Record($"event_{Hunt}_ongoing").Count) == 3);
        Assert.Equal(0, Read(Finished));
        Change(static player => Achievements.Add(player, "kill", 50));
        WaitUntil(() => Read(Finished) == 1);

        List<string> letters = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(8)));
        WaitUntil(() => letters.Count > 0 && Read(Finished) == 0);

        static int Finished(Player player) => player.Record($"event_{Hunt}_completed").Count;
    }

    private static long Gold(Player player) => Purse.BalanceOf(player, Currency.Gold);

    private static long Copper(Player player) => Purse.BalanceOf(player, Currency.Copper);
}
