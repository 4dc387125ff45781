/*
 * Checks what individual record views make of their rows: sums, lookups, states of buttons and
 * callbacks of their own. Each test takes a view from a feature of a new role, connects a
 * ServerTable to it and adds rows by hand, so no server is involved. Listeners write to _events,
 * and TakeEvents hands out and empties that list between the steps. The values of a row are
 * matched by position, so their order and number matter.
 */
using System.Linq;
using Orrin.Client.Features;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Books;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.LevelGifts;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Partners;
using Orrin.Client.Features.Team;
using Orrin.Client.Objects;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Util;
using Orrin.Data.Tables;

namespace Orrin.Client.Tests.Records;

/// <summary>What single views read from their rows.</summary>
public sealed class RecordViewTests : IDisposable
{
    /// <summary>
    /// Also sets the global role, for code that looks it up there. Dispose clears it again, so that
    /// the next test does not meet this one.
    /// </summary>
    private readonly CRoleObject _role = ObjectManager.mRole = new CRoleObject();
    private readonly List<string> _events = [];

    public void Dispose() => ObjectManager.mRole = null;

    [Fact]
    public void EveryViewOfTheRoleFollowsItsTable()
    {
        foreach (RoleFeature feature in _role.Features)
            feature.OnEnter();
        // Collects the views by reflection from the public fields of the features. A view kept in
        // a private field or a property would escape this check.
        var fields = _role.Features
            .SelectMany(feature => feature.GetType().GetFields().Select(field => field.GetValue(feature))).OfType<IRecordView>();
        var events = _role.Get<OpActivities>();
        // These two are the views that the role itself does not list. A new view missing from
        // RecordViews would appear here and fail the test.
        Assert.Equal([events.opActivityCompleteRecordData, events.opActivityDoingRecordData], fields.Except(_role.RecordViews));
        // Two views of one table are usually a mistake in a table name, so the one table that is
        // shared is named here.
        Assert.Equal(["drop_limit_rec"],
            _role.RecordViews.GroupBy(view => view.TableName).Where(views => views.Count() > 1).Select(views => views.Key));
    }

    [Fact]
    public void ATeamRaisesEventsForItsMembers()
    {
        TeamMemberRecord team = _role.Get<Teams>().teamMemberRecordData;
        team.MemberAddCallBack.Add(member => AddEvent("add", member));
        // Looks Lan up during the callback, to show that a member can still be found while the
        // removal is announced.
        team.MemberRemoveCallBack.Add(member => AddEvent($"remove {team.QueryMemByName("Lan") != null}", member));
        team.MemberAdd_RemoveCallBack.Add(_ => _events.Add("members"));
        team.MemberHpChangeCallBack.Add(member => AddEvent("health", member));
        team.MemberPosChanged.Add(member => AddEvent("place", member));
        team.teamLeaderFightState.Add(member => AddEvent("fight", member));
        team.teamRecordClear.Add(_ => _events.Add("over"));
        var table = new ServerTable(team);

        table.Add(Member("Wei", duty: 1, power: 300));
        table.Add(Member("Lan", duty: 0, power: 200));
        Assert.Equal(["members", "add Wei", "members", "add Lan"], TakeEvents());
        // The leader is the member with duty 1, and the power is the sum of 300 and 200.
        Assert.Equal(("Wei", 500), (team.GetTeamLeader()!.memName, team.GetTeamTotalPower()));

        table.Set(0, 19, 5f);
        table.Set(1, 19, 5f);
        table.Set(0, 22, 1);
        // Each edit of a row raises "health", whichever column it touches. Column 19 adds "place"
        // for Wei, who leads, but not for Lan, and column 22 adds "fight".
        Assert.Equal(["health Wei", "place Wei", "health Lan", "health Wei", "fight Wei"], TakeEvents());

        table.Remove(1);
        table.Clear();
        // Clearing the table ends the team: it raises "over" and no removal for Wei, who was still
        // in it.
        Assert.Equal(["remove True Lan", "members", "over", "members"], TakeEvents());

        void AddEvent(string name, TeamMemeberRecordItem member) => _events.Add($"{name} {member.memName}");

        // The 23 values stand in the order of the columns. Inserting one would shift the columns
        // 19 and 22 that the test edits.
        static object[] Member(string name, int duty, int power) =>
        [
            "7", name, 30, 1, 1, 1, power, 0L, duty, "", 1001, "", 900L, "", 1000L, 0, 0, 0, 1, 3f, 4f, 0, 0,
        ];
    }

    [Fact]
    public void PassiveSkillsFollowTheirRows()
    {
        _role.currentData =
            new SkillBaseTemplate { passiveSkills = [new PassiveSkill { id = 7, type = 1 }, new PassiveSkill { id = 8, type = 1 }] };
        // The id joins the skill's id with a level of three digits: "7002" is level 2 of skill 7.
        using var levels = new TestTable<PassiveSkillLvUpData>(
            new PassiveSkillLvUpTemplate { id = "7001", costSkillPoint = 2 },
            new PassiveSkillLvUpTemplate { id = "7002", costSkillPoint = 3, attrNames = ["HPAdd"], attrValues = [40] },
            new PassiveSkillLvUpTemplate { id = "8001", costSkillPoint = 5, attrNames = ["HPAdd"], attrValues = [60] });
        PassiveSkillRecordData skills = _role.Get<Skills>().passiveSkillRecordData;
        skills.passivitySkillUnLock.Add(learned => _events.Add($"new {learned.passiveSkill.id}"));
        skills.passivitySkillModify.Add(id => _events.Add($"changed {id}"));
        skills.mountSkillUpgrade.Add(id => _events.Add($"mount {id}"));
        skills.guildSkillUpgrade.Add(id => _events.Add($"guild {id}"));
        var table = new ServerTable(skills);

        // A row holds the id, the level and the kind of skill: 2 for a mount, 3 for a guild and 4
        // for the role's passives.
        table.Add(7, 1, 4);
        table.Add(8, 1, 4);
        table.Add(501, 2, 2);
        table.Add(901, 3, 3);
        table.Add(999, 1, 4);
        table.Set(0, 1, 2);

        // Skill 999 is not among the role's passive skills and raises nothing.
        Assert.Equal(["new 7", "new 8", "mount 501", "guild 901", "changed 7"], TakeEvents());
        // The mount lookup returns the level, here 2, and gives 0 for 901 since that is a guild
        // skill.
        Assert.Equal((2, 3, 0), (skills.IsActiveMountSkill("501"), skills.GetGuildSkillLevel(), skills.IsActiveMountSkill("901")));
        // The points add up all levels reached: 2 and 3 for skill 7 plus 5 for skill 8 make 10.
        Assert.Equal((10, 1), (skills.GetMeridianPoint(1), skills.GetMaxMerdianPoint()));
        // Each skill counts with its current level only: 40 from "7002" and 60 from "8001".
        Assert.Equal(100, skills.GetProp(1)["HPAdd"]);

        // The later row goes first, as removing row 0 would shift the mount skill to row 1.
        table.Remove(2);
        table.Remove(0);
        Assert.Equal((0, null), (skills.IsActiveMountSkill("501"), skills.GetPassiveSkillInfoByID(7)));
    }

    [Theory]
    [InlineData(9, false)] // too low for any
    [InlineData(10, true)] // never bought
    [InlineData(20, false)] // sold out
    [InlineData(30, false)] // not offered
    [InlineData(40, true)] // offered
    public void LevelGiftsAreSoldWhileAvailable(int level, bool isOnSale)
    {
        // Each range ends where the next begins, and level 20 has to count for "bought" and not
        // for "new". Gifts of type 0 are sold without a row until the limit of 2 is reached, while
        // those of type 1 need a row that offers them.
        using var gifts = new TestTable<LevelGiftData>(
            Gift("new", from: 10, type: 0), Gift("bought", from: 20, type: 0), Gift("hidden", from: 30, type: 1),
            Gift("offered", from: 40, type: 1));
        var table = new ServerTable(_role.Get<GiftOffers>().levelGiftRecordData);
        table.Add("bought", 2);
        table.Add("offered", 1);
        Assert.Equal(isOnSale, _role.Get<GiftOffers>().levelGiftRecordData.CanBuyLevelGift(level));

        static LevelGiftTpl Gift(string id, int from, int type)
            => new() { ID = from, GiftId = id, MinLevel = from, MaxLevel = from + 10, LimitCount = 2, Type = type };
    }

    /// <summary>
    /// A slot is written as the partner's id, a space, and 1 if it is open. With "a 1" and " 1" the
    /// first slot is taken and the second is free, which gives one free slot with number 2. The
    /// number is -1 if none is free.
    /// </summary>
    [Theory]
    [InlineData(-1, 0, "a 0", "b 0")]
    [InlineData(-1, 0, "a 1", "b 1")]
    [InlineData(2, 1, "a 1", " 1")]
    [InlineData(1, 2, " 1", " 1", "b 0")]
    public void PartnersHelpInOpenSlots(int firstFree, int free, params string[] slots)
    {
        PartnerHelpRecordData view = _role.Get<Companions>().partnerHelpRecordData;
        var table = new ServerTable(view);
        // Slots are numbered from 1 in their first column, unlike the rows.
        foreach ((int index, string slot) in slots.Index())
            table.Add(index + 1, slot.Split(' ')[0], int.Parse(slot.Split(' ')[1]), 10);

        Assert.Equal(free > 0, view.GetPartnerCanHelp(out int count));
        Assert.Equal((free, firstFree), (count, view.CheckHaveEmptySlot()));
        // Just the partners in open slots are listed, so "a 0" is left out although it names one.
        Assert.Equal(
            slots.Where(slot => slot.EndsWith(" 1") && slot[0] != ' ').Select(slot => slot[..1]),
            view.GetPartnerHelpList().Select(slot => slot.id));
    }

    [Theory]
    [InlineData(1, 0, 1)] // not earned
    [InlineData(2, 0, 0)] // claimed
    [InlineData(3, 1, 1)] // can be claimed
    public void TheButtonOfAnActivityShowsAwardsToClaim(int state, int claimable, int isLeft)
    {
        DynamicActivityRecordData view = _role.Get<Welfare>().dynamicActivityRecordData;
        var table = new ServerTable(view);
        table.Add(1, 5, state, 0L);
        // This second activity can always be claimed. The claimed case still expects 0, so its
        // state must not leak into the button of activity 1.
        table.Add(11, 2, 3, 0L);
        Assert.Equal((claimable, isLeft), (view.GetBtnState(1), view.GetLeftState(1)));
    }

    [Fact]
    public void ListenersSeeTheCurrentStateOfAFriend()
    {
        FriendRecordData friends = _role.Get<Friendships>().friendRecord;
        friends.Changed.Add(change => _events.Add($"{change.Mode} {change.Key} {change.Item.online}"));
        friends.OnlineChange.Add(friend => _events.Add($"online {friend.online}"));
        var table = new ServerTable(friends);
        // Column 2 holds the level and column 8 tells whether the friend is online. The test edits
        // both.
        object[] lan = ["7", "Lan", 30, 1, 1, 2, 900, "", 0, 0L, 3, 0, 0, 0, 0, 0, 0, 1, "", 0L, 0];
        table.Add(lan);

        table.Set(0, 8, 1);
        table.Set(0, 2, 31);

        // The general change comes before the special one, and both already read the new value.
        // The edit of the level raises no second "online".
        Assert.Equal(["ADD Lan 0", "UPDATE Lan 1", "online 1", "UPDATE Lan 1"], TakeEvents());
        Assert.Equal((31, true, 3), (friends.GetValue("Lan")!.level, friends.IsRelationShip("Lan"), friends.GetMaxIntimacyLevel()));
    }

    [Fact]
    public void BlessingsAreIdentifiedByTheirRow()
    {
        GetBlessingRecordData view = _role.Get<Gifts>().getbeBlessingRecordData;
        var table = new ServerTable(view);
        table.Add("abc2", 1, 1, 1, 0);
        table.Add("abc", 1, 1, 2, 10);
        BlessingRecordItem last = view.GetAllData().GetAt(1).Value;
        // The same item is looked up after each insertion below, so its row has to be worked out
        // anew and not remembered.
        Assert.Equal(1, view.GetDataIndex(last));
        table.Insert(0, "new", 1, 1, 2, 10);
        Assert.Equal(2, view.GetDataIndex(last));

        // The server counts the second of two equal rows, which the view ignores.
        table.Insert(1, "new", 1, 1, 2, 10);
        // The view holds three items but the table has four rows, and the index must be that of
        // the table.
        Assert.Equal(3, view.GetDataIndex(last));
    }

    /// <summary>
    /// Without a text, the number becomes the progress of part 0. Quoted numbers are accepted, a
    /// text that cannot be read gives no parts, and a key that is not a number drops that part
    /// alone.
    /// </summary>
    [Theory]
    [InlineData("", 7, "0:7")]
    [InlineData("""{"1":3,"2":"5"}""", 0, "1:3,2:5")]
    [InlineData("nonsense", 0, "")]
    [InlineData("""{"a":1,"2":4}""", 0, "2:4")]
    public void TheProgressOfAnActivityIsReadOrLogged(string text, int number, string progress)
    {
        // The first two columns form the key, so this row is found as "3_12".
        new ServerTable(_role.Get<OpActivities>().opActivityDoingRecordData).Add(3, 12, number, text);
        Assert.Equal(progress, string.Join(',', _role.Get<OpActivities>().opActivityDoingRecordData.GetValue("3_12").GetCurProgress()
            .Select(part => $"{part.Key}:{part.Value}")));
    }

    [Fact]
    public void ClearingAnActivityDoesNotAffectOthers()
    {
        OpActivityCompleteRecordData view = _role.Get<OpActivities>().opActivityCompleteRecordData;
        // Both tables feed the same view, and the first column keeps their keys apart: "1_1" and
        // "2_1".
        ServerTable spring = new(view), autumn = new(view);
        spring.Add(1, 1, 0);
        autumn.Add(2, 1, 1);
        spring.Clear();
        // The state of an activity without a row is -1, so the first one is gone while the second
        // keeps its 1.
        Assert.Equal((-1, 1), (view.GetValue("1_1").GetState(), view.GetValue("2_1").GetState()));
    }

    [Fact]
    public void ListsOfPlayersReadTheirOwnColumnsAndShortRows()
    {
        // This row stops after the level. Columns that are missing must read as zero, not throw.
        new ServerTable(_role.Get<Friendships>().friendRecord).Add("7", "Lan", 30);
        var enemies = new ServerTable(_role.Get<Friendships>().enemyRecord);
        // Enemies have their online state in column 9, not in 8 as friends do. Column 8 holds
        // another number here, so its edit below must not raise the callback.
        enemies.Add("8", "Gao", 31, 1, 2, 1, 900, "Cranes", 55, 0, 12, 77L, 3);
        var blocked = new ServerTable(_role.Get<Friendships>().blackListRecord);
        blocked.Add("9", "Su", 2, 3, 1, 99);
        new ServerTable(_role.Get<Friendships>().applyRecord).Add("10", "Hua", 32, 1, 2, 1, 900, "", 55, 4);
        _role.Get<Friendships>().enemyRecord.OnlineChange.Add(enemy => _events.Add($"online {enemy.online}"));

        enemies.Set(0, 8, 56);
        enemies.Set(0, 9, 1);
        blocked.Set(0, 5, 98);

        Assert.True(_role.Get<Friendships>().friendRecord.GetValue("Lan") is { id: "7", level: 30, online: 0 });
        Assert.True(_role.Get<Friendships>().enemyRecord.GetEnemyData("Gao")
            is { level: 31, guildname: "Cranes", hatred: 12, time: 77, _vipLevel: 3 });
        // A blocked player's row has no level, so it reads 0, and the 2 in the third column is the
        // country.
        Assert.True(_role.Get<Friendships>().blackListRecord.GetValue("Su") is { level: 0, country: 2, job: 3, sex: 1 });
        // Applicants are found by id and not by name. The 55 in column 8 must not be taken for the
        // online state.
        Assert.True(_role.Get<Friendships>().applyRecord.GetValue("10") is { name: "Hua", online: 0, _vipLevel: 4 });
        Assert.Equal(["online 1"], TakeEvents());
    }

    [Theory]
    [InlineData(7, 8)]
    [InlineData("7", "8")]
    public void TeamsNearbyCanHaveNumbersOrTextsAsIds(object first, object second)
    {
        var table = new ServerTable(_role.Get<Teams>().teamNearByRecordData);
        table.Add(first, "Lan", 30, 1, 1, 1, 900, 0, 2);
        table.Add(second, "Gao", 30, 1, 1, 1, 900, 0, 3);
        // Despite its name, the method finds a team by its id as text, whether the server sent a
        // number or a text. The item's teamID is a number in both cases.
        Assert.True(_role.Get<Teams>().teamNearByRecordData.QueryMemByName("8") is { teamID: 8, name: "Gao", memNum: 3 });
    }

    [Fact]
    public void UsesTheNewestScoreOfABattle()
    {
        AsuraFightRecordData view = _role.Get<AsuraBattle>().asuraFightRecordData;
        view.OnRecordValueChange.Add(change => _events.Add($"{change.Item.score} {change.HasChanged}"));
        var table = new ServerTable(view);
        table.Add(10, 1, 0, 0);
        table.Set(0, 0, 5);
        table.Add(20, 2, 0, 0);
        table.Remove(0);
        // HasChanged is false for a row that has just arrived and true for an edited one. Removing
        // the older row raises nothing.
        Assert.Equal(["10 False", "5 True", "20 False"], TakeEvents());
        Assert.Equal(20, view.GetCurItem().score);
    }

    /// <summary>
    /// State 3 marks a passed floor. After floors 1 and 2 with state 3 the next is 3, but with
    /// state 2 the last floor itself is still to be done. Without rows the tower starts at floor 1.
    /// </summary>
    [Theory]
    [InlineData(1, 0)]
    [InlineData(3, 3, 1, 2)]
    [InlineData(2, 2, 1, 2)]
    [InlineData(4, 2, 1, 2, 4)]
    public void TheTowerContinuesAfterTheLastPassedFloor(int next, int state, params int[] floors)
    {
        var table = new ServerTable(_role.Get<Tower>().towerRecordData);
        // All floors of a case share one state, so a case cannot mix passed and open floors.
        Array.ForEach(floors, floor => table.Add(floor, 0, state, 0L, 0L, 0));
        Assert.Equal(next, _role.Get<Tower>().towerRecordData.GetCurFloor());
    }

    [Fact]
    public void SumsTheAttributesOfRefinedBooks()
    {
        // The values of the attributes come from these tables, so they must be registered before
        // the sums are read.
        AuthoredTables.Register();
        MysticalBookBaptiseRecordData view = _role.Get<MysticalBooks>().mysticalBookBaptiseData;
        var table = new ServerTable(view);
        table.Add(1, 1100005);
        table.Add(1, 1100005);
        table.Add(2, 1100007);
        table.Add(99, 1100100);
        // Equal rows count separately. Removing one of the twins below takes 5 away, so the 17 is
        // made up of 5 for each twin and 7 from the other rows.
        Assert.Equal(17, view.GetMysticalBookAttr()["Str"]);
        table.Remove(0);
        Assert.Equal(12, view.GetMysticalBookAttr()["Str"]);
    }

    [Fact]
    public void ThePurseNotifiesListenersOfACurrency()
    {
        MoneyRecordData money = _role.Get<Purse>().moneyData;
        // Listens to a single currency, which is number 7 in the rows below. The 9 of currency 0
        // must not reach this listener.
        money.Amounts(MoneyRecordData.CapitalType.CAPITAL_TRADE_SILVER).Add(amount => _events.Add($"{amount}"));
        var table = new ServerTable(money);
        table.Add("", 0, 9L);
        table.Add("", 7, 500L);
        table.Set(1, 2, 400L);
        table.Remove(1);
        // The removal changes the amount to 0 without telling the listener.
        Assert.Equal(["500", "400"], TakeEvents());
        // An item that is not a currency gives -1, which keeps it apart from an empty purse.
        Assert.Equal((9, 0, -1), (money.MCopper, money.MCTradeSilver, money.GetMoneyValueByItemId("Item1010001")));
    }

    /// <summary>
    /// Returns a copy, since clearing the shared list would also empty what the caller got. Each
    /// check thus sees just the events since the previous one.
    /// </summary>
    private List<string> TakeEvents()
    {
        List<string> events = [.. _events];
        _events.Clear();
        return events;
    }
}
