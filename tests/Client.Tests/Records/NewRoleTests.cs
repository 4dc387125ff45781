/*
 * Checks what the client knows of a role after it enters, changes scene, or is replaced by
 * another. Most tests change the server's player through ChangePlayer and then read the result
 * from the role's features with Role.Get or from the container views with View. The first tests
 * cover complete data, the order of messages, leftovers of a previous role and changes that arrive
 * early. The later ones check answers worked out from several records, such as whether a partner
 * can help or a button shows a dot.
 */
using System.Linq;
using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Partners;
using Orrin.Client.Login;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tests.Role;
using Orrin.Data.Tables;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Records;

/// <summary>The client's views of a new role's data on the local server, and that nothing of it is left for the next role.</summary>
public sealed class NewRoleTests : RoleFixture
{
    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void ARoleHasAllItsDataInEveryScene(int sceneChanges)
    {
        ChangePlayer(static player => player.Set("Level", 8)); // unlocks the mark
        // With 0 the data of the first entry is checked. With 2 the player goes to scene 12 and
        // then to 13, and the data has to be complete again after the second change.
        for (int change = 0; change < sceneChanges; change++)
            ChangePlayer(player => player.GoTo(player.World.Scene(12 + change)!));

        Assert.Empty(Log.Errors);
        // Matches parts of the warnings about rows or containers that were skipped, read twice or
        // received too early. Other warnings do not fail the test.
        Assert.DoesNotContain(Log.Warnings,
            warning => warning.Contains("left out") || warning.Contains("is read again") || warning.Contains("before their"));
        // A view whose table the role does not have must be empty, hence the 0 for a missing
        // table.
        Assert.All(Role.RecordViews, view => Assert.Equal(Role.mDataObject!.GetTable(view.TableName)?.GetRowCount() ?? 0, view.Count));
        Assert.True(Role.Get<Purse>().moneyData.MCopper > 0);
        Assert.True(Role.Get<QuestLog>().taskRecordData.GetMainTask().isRuning);
        Assert.Equal(8, Role.Get<Forge>().equipRecordData.Count);
        Assert.NotEmpty(Role.Get<Skills>().passiveSkillRecordData.GetPassiveSkillInfoList());
        Assert.True(RoleEquipmentInfo.GetEquipDataByIndex(1)!.battleAbility > 0);
        Assert.NotEmpty(View<PackageDataView>().GetCertainKindOfItems(ItemInfoType.Equip));
        Assert.NotNull(View<SkillDataView>().GetSkillByIndex(1));
        Assert.Equal([0], View<MeridianDataView>().meridianPosItemDic[1].packageDic.Keys);
        Assert.NotEmpty(Marks.GetMarkList());
        // Buffs can arrive after the scene change has finished, so they are waited for and not
        // read at once.
        WaitUntil(() => View<BufferDataView>().buffDataViewObjectItems.Count == 1);
    }

    [Fact]
    public void TheServerSendsTheRoleThenItsRecordsThenItsContainers()
    {
        // Drops the messages of the first entry, so that just those of the scene change are
        // examined.
        Packets.Clear();
        ChangePlayer(player => player.GoTo(player.World.Scene(12)!));

        string[] order = ["SERVER_EXIT_SCENE", "SERVER_ENTRY_SCENE", "SERVER_ADD_OBJECT", "SERVER_RECORD_ADDROW",
            "SERVER_CREATE_VIEW", "SERVER_VIEW_ADD"];
        List<string> sent = [.. Packets.SkipWhile(line => !line.Contains(order[0]))];
        // The second word of a line is the name of its message. Distinct keeps the first
        // occurrence of each name, so this compares the order in which the kinds of message begin.
        Assert.Equal(order, sent.Select(line => line.Split(' ')[1]).Where(order.Contains).Distinct());
        // Distinct would hide a late row, so rows with ObjectFlag=0 are also ruled out after the
        // first container has been created.
        Assert.DoesNotContain(sent.SkipWhile(line => !line.Contains("CREATE_VIEW")), line => line.Contains("ADDROW ObjectFlag=0"));
    }

    [Fact]
    public void TheNextRoleStartsWithEmptyViews()
    {
        // Makes sure that there is a buff to clear. Otherwise the check for an empty buff view
        // could pass by chance.
        WaitUntil(() => View<BufferDataView>().buffDataViewObjectItems.Count == 1);

        // A login removes the containers without a message, and the next role may never get some of them.
        SampleRole.Leave();
        Instance.Get<Game>()!.GetCore().ResetGame();
        CRoleObject next = SampleRole.Enter();

        // Anything found from here on would have been left by the previous role.
        Assert.All(next.RecordViews, view => Assert.Equal(0, view.Count));
        Assert.Empty(View<PackageDataView>().mPackItems);
        Assert.Empty(View<TempPackageDataView>().mPackItems);
        Assert.Empty(View<RoleEquipDataView>().m_EquipDatas);
        Assert.Empty(View<BufferDataView>().buffDataViewObjectItems);
        Assert.Empty(View<MountDataView>().GetRemoteMountList());
        Assert.Empty(View<MeridianDataView>().meridianPosItemDic);
        Assert.Empty(View<PartnerDataView>().dicPartnerDataViewObject);
        // The list may name marks that the role does not own, so ownership is checked and not the
        // length.
        Assert.DoesNotContain(Marks.GetMarkList(), mark => mark.isHave);
    }

    [Fact]
    public void EarlyChangesAreLoggedOnceAndContainersCatchUp()
    {
        // The following changes reach the client while no role is there to take them.
        SampleRole.Leave();
        ChangePlayer(player =>
        {
            BagOf(player).Remove(1);
            BagOf(player).Put(30, ("Config", "Item1010003"), ("Amount", 4));
            Orrin.LocalServer.Features.Mounts.GiveHorse(player);
        });
        // The role comes back only after the changes, so its views must pick up what they missed.
        // The next change then shows that they follow the server again: the amount is 5 and not
        // the earlier 4.
        ReplaceRole();
        ChangePlayer(player => BagOf(player)[30]!.Set("Amount", 5));

        Assert.Null(Role.Get<Bag>().GetItemByIndex(1));
        Assert.Equal(5, Role.Get<Bag>().GetItemCountByItemId("Item1010003"));
        Assert.NotNull(View<MountDataView>().GetActiveRemoteMount());
        // Single with a condition fails for no match as well as for two, so several early changes
        // may leave just one such warning.
        Assert.Single(Log.Warnings, warning => warning.StartsWith("Container 17 changed"));
        Assert.Single(Log.Warnings, warning => warning.Contains("capital_rec arrived before"));
    }

    [Fact]
    public void OnlyRestingPartnersOutsideTheBattleArrayCanHelp()
    {
        PartnerRecordDate partners = Role.Get<Companions>().partnerRecordDate;
        Assert.Equal(("Pet002", 1, 3), (
            partners.GetPartnerDatabyItemID("Item9020002")?.id,
            partners.GetPartnerRecordIndex("Item9020002"), partners.GetPartnerRecordIndex("Item1010001")));
        Assert.Equal(BondState.BOND_STATE_NONE, Role.Get<Companions>().partnerBondRecordData.GetPartnerBondItem("Bond001")!.BondState);
        Assert.False(CanHelp());

        // Meets all conditions at once. Each block below breaks one of them, expects a refusal
        // and, except for the last, restores it, so that the next refusal has a single cause.
        // Items.Single throws unless the container holds exactly one partner.
        ChangePlayer(player =>
        {
            LocalServer.Features.Partners.Partners.GivePartner(player, "Pet002");
            player.Record("pet_array_rec").Clear();
            player.Record("pet_help_rec").Set(0, 2, 1); // open
            player.Container(12).Items.Single().Set("Work", 0);
        });
        Assert.True(CanHelp());

        ChangePlayer(player => player.Container(12).Items.Single().Set("Work", 1));
        Assert.False(CanHelp());
        ChangePlayer(player => player.Container(12).Items.Single().Set("Work", 0));
        Assert.True(CanHelp());

        ChangePlayer(player => player.Record("pet_array_rec").Add("Pet002"));
        Assert.False(CanHelp());
        ChangePlayer(player => player.Record("pet_array_rec").Clear());

        // Occupies the slot opened above. The partner still rests and the battle array is empty,
        // so the refusal comes from the missing free slot.
        ChangePlayer(player => player.Record("pet_help_rec").Set(0, 1, "Pet001"));
        Assert.False(CanHelp());
        Assert.Equal(1, Role.Get<Companions>().partnerHelpRecordData.GetPartnerItemByID("Pet001").index);

        // The partners are asked only if a slot is free, and they receive the number of free slots
        // found by the first call.
        bool CanHelp() => Role.Get<Companions>().partnerHelpRecordData.GetPartnerCanHelp(out int free) && partners.GetCanHelpPartner(free);
    }

    /// <summary>
    /// The cases come in pairs on either side of a condition: level 24 and 25 for activity 11,
    /// MasterAprtc 0 and 1 for activity 15, and bit 13 of FunctionState for activity 6.
    /// </summary>
    [Theory]
    [InlineData("Level", 24, 11, false)]
    [InlineData("Level", 25, 11, true)]
    [InlineData("MasterAprtc", 0, 15, false)]
    [InlineData("MasterAprtc", 1, 15, true)]
    [InlineData("FunctionState", 0L, 6, false)]
    [InlineData("FunctionState", 1L << 13, 6, true)]
    public void ActivitiesAreListedOnceUnlocked(string property, object value, int activity, bool isListed)
    {
        ChangePlayer(player =>
        {
            player.Set("Level", property == "Level" ? value : 10);

            // The new level has unlocked functions, which would list further activities.
            player.Set("FunctionState", 0L);
            // Has to come last, as the reset above would wipe the bit under test. For the last
            // case the player gets level 10, then FunctionState 0, then 8192.
            player.Set(property, value);
        });
        // Joins the lists of types 0, 1 and 2, so a case does not need to know the type of its
        // activity.
        var lists = Enumerable.Range(0, 3).SelectMany(Role.Get<DailyActivities>().activityRecordData.GetActivityListByType);
        Assert.Equal(isListed, lists.Any(item => item.id == activity));
    }

    /// <summary>
    /// Bits 1 to 4 of opened stand for chests already taken. With 34 stars, 0b01110 leaves the
    /// chest of bit 4, so the dot shows. 0b11110 leaves none, and the icon disappears as well.
    /// </summary>
    [Theory]
    [InlineData(-1, 0, 0, false, true)] // nothing reached
    [InlineData(0, 1, 0, true, true)] // a goal of today
    [InlineData(4, 1, 0, false, true)] // a goal of tomorrow
    [InlineData(-1, 5, 0, true, true)] // a chest
    [InlineData(-1, 34, 0b01110, true, true)] // the last chest
    [InlineData(-1, 34, 0b11110, false, false)] // all done
    public void TheFirstWeeksButtonShowsAwardsToClaim(int reachedRow, int stars, int opened, bool hasDot, bool hasIcon)
    {
        ChangePlayer(player =>
        {
            // A row of -1 means that no goal is marked as reached.
            if (reachedRow >= 0)
                player.Record("seven_day_obj_award").Set(reachedRow, 3, 1);
            player.Set("SevenDayObjStarNum", stars);
            player.Set("SevenDayObjStarAward", opened);
        });
        Assert.Equal((hasDot, hasIcon),
            (Role.Get<SevenDays>().sevenDayRecordData.SevenDayRedPoint(), Role.Get<SevenDays>().sevenDayRecordData.ShowSevenDayIcon()));
    }

    [Fact]
    public void ActivityChestsReportWhenTheyCanBeOpened()
    {
        ActivityDegreeRecordData chests = Role.Get<DailyActivities>().activityDegreeRecordData;
        var awards = new List<string?>();
        chests.boxStateChangeCallBack.Add(chest => awards.Add(chest.activityDegree?.Award));
        // This first call also sets the starting point: nothing can be opened yet, and no listener
        // may be called.
        Assert.Equal((100, false), (chests.GetMaxValue(), chests.OnActivityDegreeChange()));

        ChangePlayer(player => player.Record("activity_award_rec").Set(0, 1, 1));

        Assert.True(chests.OnActivityDegreeChange());
        // The list covers both calls and the change between them, so the chest is reported once in
        // all.
        Assert.Equal(["activity_20"], awards);
    }
}
