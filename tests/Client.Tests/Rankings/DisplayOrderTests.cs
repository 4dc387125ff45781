/*
 * Checks rules of order and display by calling the methods behind the windows directly, with no
 * window or role. Small made-up lists and lookups go in, and the resulting ids, flag or stars are
 * compared. A lookup returns null for what the player doesn't have, which the sorting must cope
 * with. Only the test that reads an item needs tables, and it registers them first.
 */
using System.Linq;
using Orrin.Client.Features;
using Orrin.Client.Features.Achievements;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Rankings;
using Orrin.Client.Tests.Tables;
using Orrin.Data.Tables;
using State = Orrin.Data.Protocol.MessageDefine.ACHIEVEMENT_STATE_TYPE;

namespace Orrin.Client.Tests.Rankings;

/// <summary>In which order windows show achievements, titles and awards. Also the red dot and the items of the auction house.</summary>
public sealed class DisplayOrderTests
{
    /// <summary>
    /// Two of nine are picked. Those ready to claim come first, then finished ones, then begun
    /// ones, whatever their numbers: 7 done at 300 precedes 3 begun at 900. Within a state the
    /// higher number wins, and at an equal 100, 6 precedes 5. Without records the first two ids are
    /// taken.
    /// </summary>
    [Theory]
    [InlineData("5 ready 100, 6 ready 100, 7 done 300", "6,5")]
    [InlineData("5 ready 100, 7 done 300, 8 done 200", "5,7")]
    [InlineData("7 done 300, 3 begun 900", "7,3")]
    [InlineData("4 begun 10, 3 begun 900", "3,4")]
    [InlineData("", "1,2")]
    public void AchievementsWithAwardsToClaimComeFirst(string records, string expected)
    {
        // "5 ready 100" becomes key 5 with the claimable state and 100; any word but "ready" and
        // "done" means unfinished. Removing empty entries turns the empty text into no records,
        // where int.Parse would otherwise throw.
        var states = records.Split(", ", StringSplitOptions.RemoveEmptyEntries).Select(static record => record.Split(' ')).ToDictionary(
            static record => int.Parse(record[0]),
            static record => (record[1] switch
            {
                "ready" => State.ACHIEVEMENT_STATE_TYPE_CANGETREWARD,
                "done" => State.ACHIEVEMENT_STATE_TYPE_FINISHED,
                _ => State.ACHIEVEMENT_STATE_TYPE_UNFINISHED
            }, int.Parse(record[2])));
        IEnumerable<AchieveList> achievements = Enumerable.Range(1, 9).Select(static id => new AchieveList { ID = id });
        Assert.Equal(expected, string.Join(',',
            AchievePage.PickFeatured(achievements, id => states.TryGetValue(id, out var record) ? record : null)
                .Select(static achievement => achievement.ID)));
    }

    [Fact]
    public void NewTitlesComeFirstAndMissingOnesLast()
    {
        // Title 3 comes first because of its 1. The others owned follow by their second value, 20
        // before 50, so 4 precedes 2. Titles 1 and 5 are missing here and end the list in order of
        // id.
        Dictionary<int, (int, long)> ownTitles = new() { [2] = (0, 50), [3] = (1, 80), [4] = (0, 20) };
        var order = TitlePage.InDisplayOrder(Enumerable.Range(1, 5).Select(static id => new TitleList { ID = id }),
            id => ownTitles.TryGetValue(id, out var title) ? title : null);
        Assert.Equal([3, 4, 2, 1, 5], order.Select(static title => title.ID));
    }

    /// <summary>
    /// Rank 15 lies within 11 to 50, so award 3 moves to the front and the others keep their order.
    /// 0 and 99 lie in no range and change nothing.
    /// </summary>
    [Theory]
    [InlineData(15, 3, 1, 2)]
    [InlineData(0, 1, 2, 3)]
    [InlineData(99, 1, 2, 3)]
    public void TheAwardForTheOwnRankComesFirst(int rank, params int[] expected)
    {
        RankRewardTpl[] rewards = [new() { ID = 1, LowerRank = 1, UpperRank = 1 }, new() { ID = 2, LowerRank = 2, UpperRank = 10 },
            new() { ID = 3, LowerRank = 11, UpperRank = 50 }];
        Assert.Equal(expected, RankRewardPanel.SortOwnFirst(rewards, rank).Select(static reward => reward.ID));
    }

    /// <summary>
    /// The hours are 12 and 20. After a visit at 13:05 nothing is due at 19:59, but it is at 20:00
    /// sharp. In the last case no hour has passed between 21:05 and 03:00, yet the new day alone is
    /// enough.
    /// </summary>
    [Theory]
    [InlineData("2026-03-05 13:05", "2026-03-05 19:59", false)]
    [InlineData("2026-03-05 13:05", "2026-03-05 20:00", true)]
    [InlineData("2026-03-04 21:05", "2026-03-05 03:00", true)]
    public void TheRedDotAppearsIfADayOrAnAuctionHourHasBegunSinceTheLastVisit(string lastVisit, string now, bool expected) =>
        Assert.Equal(expected, AuctionClickRedPointTipper.IsVisitDue(DateTime.Parse(lastVisit), DateTime.Parse(now), [12, 20]));

    /// <summary>
    /// A value that isn't a number, broken JSON and an empty text all still give an item, with 0
    /// stars and no exception.
    /// </summary>
    [Theory]
    [InlineData("{\"props\":{\"ColorLevel\":4,\"EquipStarLevel\":3,\"SpecialPackage\":\"7\"}}", 3)]
    [InlineData("{\"props\":{\"EquipStarLevel\":\"many\"}}", 0)]
    [InlineData("[1, 2", 0)]
    [InlineData("", 0)]
    public void ReadsAnItemWithItsStarsOrWithoutIfInvalid(string package, int stars)
    {
        AuthoredTables.Register();
        var item = ItemParcel.HandlePropJson(package, "Equip1120001");
        // IsType accepts exactly EquipItemInfo. With an empty package only the id is left to tell
        // that the item is equipment.
        Assert.Equal(stars, Assert.IsType<EquipItemInfo>(item.itemInfo).StarLevel);
    }
}
