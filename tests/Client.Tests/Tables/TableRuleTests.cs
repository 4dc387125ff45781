/*
 * Tests rules that are particular to one table, on rows written out in the tests. TestRows.Built
 * calls a row's Init, which fills the derived columns, and TestRows.Table then makes the rows into
 * a table ready for look-ups. Rows whose derived columns matter must therefore go through Built
 * first. The expected values include incomplete and malformed cells, which give defaults or are
 * left out instead of throwing.
 */
using System.Linq;
using Orrin.Data.Tables;
using static Orrin.Client.Tests.Tables.TestRows;

namespace Orrin.Client.Tests.Tables;

/// <summary>Derived columns, and look-ups with special rules.</summary>
public class TableRuleTests
{
    [Fact]
    public void RandomNamesDifferFromTheLastOneIfPossible()
    {
        var names = Table<RandomNameData>(Syllables("A"), Syllables("m,n"), Syllables("w"), Syllables(""), Syllables(""));

        // The first name can be "Am" or "An", so only "An" is left after "Am". The second can only
        // be "Aw", which is then repeated rather than searched for without end. A table with too
        // few rows gives an empty name.
        Assert.Equal("An", names.RandomNameU(1, "Am"));
        Assert.Equal("Aw", names.RandomNameU(2, "Aw"));
        Assert.Equal("", Table<RandomNameData>(Syllables("A")).RandomNameU(1, ""));

        static RandomNameTpl Syllables(string text) => Built(new RandomNameTpl { Text = text });
    }

    [Fact]
    public void ALoopOfCutscenesEnds()
    {
        // Steps 2 and 3 lead to each other. The list has to stop at a step it already holds: 1, 2,
        // 3, then 2 again ends it.
        var steps = Table<CGData>(new TplCG { ID = 1, NextCGID = 2 }, new TplCG { ID = 2, NextCGID = 3 },
            new TplCG { ID = 3, NextCGID = 2 });

        Assert.Equal([1, 2, 3], steps.GetCGList(1, []).Select(step => step.ID));
        Assert.Empty(steps.GetCGList(9, []));
    }

    [Fact]
    public void FindsTheDoorsBetweenScenes()
    {
        var scenes = Table<CrossSceneInfoData>(
            Built(new CrossSceneInfo { ID = "20", Doors = [new() { ToSceneID = "5" }] }),
            Built(new CrossSceneInfo { ID = "3", Doors = [new() { ToSceneID = "7" }, new() { ToSceneID = "5", PosX = 1, PosZ = 2 }] }));

        // Ids are texts in the rows but the result is in order of number; as texts, "20" would
        // come before "3".
        Assert.Equal([3, 20], scenes.GetWorldBossScene(5));
        // The door is chosen by its target, here the second one, and its height is 0. A scene
        // without a row gives the default position.
        Assert.Equal(new(1, 0, 2), scenes.GetScenePos("3", "5"));
        Assert.Equal(default, scenes.GetScenePos("5", "3"));
    }

    [Fact]
    public void BossBarriersHaveAPositionForEachNation()
    {
        // Semicolons separate the nations, first jianghu, then chaoting. "7,8" lacks a number, so
        // the second position is the default, while the second rotation is still read.
        // EffectXScale alone leaves the scale at 0.
        var boss = Built(new BossClient { BossPos = "1,2,3", EffectPos = "4,5,6;7,8", EffectRot = "90;-45.5", EffectXScale = "2" });

        Assert.Equal((new(1, 2, 3), new(4, 5, 6), default), (boss.bossPos, boss.jianghuEffectPos, boss.chaotingEffectPos));
        Assert.Equal((90, -45.5f, 0), (boss.jinghuEffectRot, boss.chaotingEffectRot, boss.jianghuEffectScale));
    }

    [Fact]
    public void ParsesWagesAndAwards()
    {
        // Two names are split at the comma, whereas a single icon serves for both. The award ends
        // with a comma.
        var office = Built(new RankClient { Name = "Guest,Envoy", Icon = "seal", Capital = "CapitalCopper:5" });
        Assert.Equal(("Guest", "Envoy", "seal", "seal", "CapitalCopper:5,"),
            (office.Name1, office.Name2, office.Icon1, office.Icon2, office.awardItem));

        // The capital comes before the items, and both lists run in step, so that entry i of one
        // belongs to entry i of the other.
        var reward = Built(new RankRewardTpl { CapitalReward = "CapitalCopper:5", ItemReward = "Item1:2,Item2:1" });
        Assert.Equal([("CapitalCopper", 5), ("Item1", 2), ("Item2", 1)], reward.itemIDs.Zip(reward.itemCnt));

        // A day with Copper gives that instead of its Item. Only days of the requested month
        // count, and a month without any gives null.
        var days = Table<SignInData>(Built(new TplSignUp { ID = "2026/12/1", Item = "Item1:3" }),
            Built(new TplSignUp { ID = "2026/12/2", Copper = 7, Item = "Item1:3" }));
        Assert.Equal([("Item1", 3), ("CapitalCopper", 7)], days.GetCurMonthSignData(2026, 12)!.Select(day => (day.ItemId, day.itemCnt)));
        Assert.Null(days.GetCurMonthSignData(2026, 11));

        // The wages follow the order of the columns, not that of the initializer. "wrong" has no
        // items and is left out; "51;Item3" has no full range, so both limits are 0 but its item
        // is kept.
        var wages = Table<GuildHealthDegreeData>(
            new GuildHealthDegreeTpl { gift1 = "0,50;Item1,Item2", gift3 = "wrong", gift2 = "51;Item3" }).GetRewardConfigs()[0];
        Assert.Equal([(0, 50, 2), (0, 0, 1)], wages.Select(wage => (wage.min, wage.max, wage.ItemList.Count)));
    }

    /// <summary>
    /// The cases expect the highest step that the number reaches: 4 friends get the step of 3, and
    /// 20 get that of 9. With 0 friends no step is reached, and the last one is the result.
    /// </summary>
    [Theory]
    [InlineData(0, 9)]
    [InlineData(1, 1)]
    [InlineData(4, 3)]
    [InlineData(20, 9)]
    public void FindsTheNextStepForANumberOfFriends(int friends, int step)
    {
        var gains = Table<TeamFriendGainData>(new TeamFriendGainTpl { FriendNum = 1 }, new TeamFriendGainTpl { FriendNum = 3 },
            new TeamFriendGainTpl { FriendNum = 9 });
        Assert.Equal(step, gains.GetCeilTpl(friends)!.FriendNum);
    }

    [Fact]
    public void PassiveSkillsListTheAttributesThatTheyAdd()
    {
        // The "x" is no level, so the required level is 1. Of the four properties only HPAdd is
        // kept: the others are a PS_Buff entry, a SkillAdd and one without a value.
        var level = Built(new PassiveSkillLvUpTemplate
        {
            id = "1201012",
            skillNeedTerm = "1201,x",
            costItem = "Item1,5",
            propList = "PlayerPropAdd,HPAdd,120;PlayerPropAdd,PS_Buff_Fire,1;SkillAdd,3,4;PlayerPropAdd,AttackAdd",
        });

        Assert.Equal((1201, 1, "Item1", 5), (level.preSkillId, level.preSkillLv, level.costItemId, level.costItemCount));
        Assert.Equal(("HPAdd", 120), (Assert.Single(level.attrNames), Assert.Single(level.attrValues)));
        // Skill 1201 at level 12 is found under id "1201012", with the level padded to three
        // digits.
        Assert.Same(level, Table<PassiveSkillLvUpData>(level).GetPassivitySkillGradeInfo(1201, 12));
    }

    /// <summary>
    /// Kind 0 is the item in activeItemID; 1 and 2 are the places in AwakenItems. Partners are
    /// searched in the order of the rows, so "both" belongs to "a" although "b" has it as
    /// activeItemID.
    /// </summary>
    [Theory]
    [InlineData("bring", "a", 0)]
    [InlineData("second", "b", 2)]
    [InlineData("both", "a", 1)] // awakens the first, is the token of the second
    [InlineData("none", "", 7)]
    public void ItemsAreForTheFirstPartnerWhoUsesThem(string item, string partner, int kind)
    {
        var partners = Table<PartnerMainData>(
            Built(new PartnerMainTpl { partnerID = "a", activeItemID = "bring", AwakenItems = "both:1" }),
            Built(new PartnerMainTpl { partnerID = "b", activeItemID = "both", AwakenItems = "first:1,second:2" }));
        // No item has kind 7, so it shows that a failed search leaves the argument as it was.
        int found = 7;

        Assert.Equal(partner, partners.FilterData(item, ref found));
        Assert.Equal(kind, found);
    }

    [Fact]
    public void BooksTeachBothGradesOfATalent()
    {
        var gifts = Table<PartnerGiftData>(
            new PartnerGiftTpl { GiftID = "a", Book = "plain" }, new PartnerGiftTpl { GiftID = "a+", Grade = 1 },
            new PartnerGiftTpl { GiftID = "b" }, new PartnerGiftTpl { GiftID = "b+", Grade = 1, Book = "fine" });

        // Only one of the two grades names the book, and the other is found by its id with or
        // without the "+". The one that names the book comes first.
        Assert.Equal(["a", "a+"], gifts.GetGiftsByBookID("plain")!);
        Assert.Equal(["b+", "b"], gifts.GetGiftsByBookID("fine")!);
        Assert.Null(gifts.GetGiftsByBookID("blank"));
    }

    [Fact]
    public void FindsTheFriendshipStepAndTheNextOne()
    {
        var steps = Table<PartnerFriendshipData>(
            new PartnerFriendshipTpl { PartnerID = "a", UpperLimit = 99, MasterPackage = 1 },
            new PartnerFriendshipTpl { PartnerID = "a", LowerLimit = 100, UpperLimit = -1, MasterPackage = 2 });
        int next = 0;

        // The look-up also sets next to the MasterPackage of the following step, or to -1 after
        // the last.
        Assert.Equal((1, 2), (steps.GetInfo("a", 0, ref next)!.MasterPackage, next));
        Assert.Equal((2, -1), (steps.GetInfo("a", 100, ref next)!.MasterPackage, next));
        // The number has to be the start of a step: 50 lies between 0 and 99 but finds nothing.
        Assert.Null(steps.GetInfo("a", 50, ref next));
    }
}
