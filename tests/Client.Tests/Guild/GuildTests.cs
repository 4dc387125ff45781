/*
 * Plays the guild features of the client against the world of a local server, and checks what the
 * client's data or windows show afterwards. A test usually sends a request through a static method
 * of GuildLife, or changes the server's player inside ChangePlayer. It then calls WaitForServer so
 * that the answer can arrive, and only after that reads Life. Tests of windows also call
 * FinishLoading after a step that opens or changes one, before they look up nodes by name. xUnit
 * creates a new instance for each case, so the constructor prepares the player every time, and
 * most tests then found the same guild.
 */
using System.Linq;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Features.Team;
using Orrin.Client.Reddot;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Ui.Trials;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Tests.Guild;

/// <summary>Guilds, with a role of the local server.</summary>
public sealed class GuildTests : RoleFixture
{
    /// <summary>
    /// Asks Role anew at each access instead of keeping the object, so a test never holds on to the
    /// guild data of an earlier role.
    /// </summary>
    private GuildLife Life => Role.Get<GuildLife>();

    /// <summary>
    /// The tests found a guild without further preparation, so the level and the gold that this
    /// takes have to come from here.
    /// </summary>
    public GuildTests() => ChangePlayer(static player =>
    {
        player.Set(ObjPropDefine.PropLevel, 10);
        Purse.Change(player, Currency.Gold, 2_000);
    });

    /// <summary>
    /// Follows one founder from a failed application to the first construction. The steps build on
    /// each other: the guild must exist before its capital can be changed, and the capital must
    /// suffice before the upgrade is requested.
    /// </summary>
    [Fact]
    public void AFounderSeesTheGuildAndItsBuildings()
    {
        var answers = new List<string>();
        // Added before the request, so that the answer can't be missed. Collecting the answers in
        // a list also shows that there is exactly one.
        Life.applyJoinGuildCallBack.Add(answer => answers.Add($"{answer.IsDone} {answer.Name}"));
        // No guild has this name yet. The client must still get an answer, with IsDone false,
        // which is formatted as "False Nowhere".
        GuildLife.OnLogicApplyGuildByName("Nowhere");
        WaitForServer();
        Assert.Equal(["False Nowhere"], answers);

        GuildLife.OnLogicCreateGuild("Wei's House", 3, "魏");
        WaitForServer();
        GuildLife.OnLogicQueryGuildInfo();
        WaitForServer();
        Assert.Equal(("Wei's House", "Wei", 1, true),
            (Life.guildInfo.guildName, Life.guildInfo.captainName, Life.guildInfo.num, Life.IsOfficer));
        // A building that hasn't been built yet has level 0, but is still one of the six entries.
        Assert.Equal((1, 0, 6), (Life.LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_JU_YI_TING),
            Life.LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_JIN_KU), Life.dicGuildBuildingInfo!.Count));
        // Only the capital is changed between this check and the next one, so the lack of funds is
        // what blocks the upgrade here.
        Assert.Equal(GuildBuildUpgradeCode.CaptialLess,
            Life.GetGuildBuildInfo(GuildBuildingType.BUILD_BUILDING_TYPE_JIN_KU)!.CheckCanUpgrade());

        // With enough funds, the construction starts. The client counts its seconds by itself.
        ChangePlayer(
            static player => LocalServer.Features.Guilds.GuildBook.Of(player)!.Change(player.World, GuildNumType.GUILD_NUM_CAPITAL, 2_000));
        // The test sends no new query, so the changed capital has to reach the client by itself.
        Assert.Equal(GuildBuildUpgradeCode.CanUpgrade,
            Life.GetGuildBuildInfo(GuildBuildingType.BUILD_BUILDING_TYPE_JIN_KU)!.CheckCanUpgrade());
        GuildLife.OnLogicGuildBuildLevelUp(GuildBuildingType.BUILD_BUILDING_TYPE_JIN_KU);
        WaitForServer();
        WaitForServer();
        // The remaining time may already have run down a little during the waits, so a range is
        // checked: 299 passes, 290 doesn't.
        Assert.Equal((300, true), (Life.GetGuildBuilding()!.MaxExp, Life.GetGuildBuilding()!.SecondsLeft is > 290 and <= 300));
    }

    [Fact]
    public void TheCountOfBoughtActionPointsIsResetEachDay()
    {
        GuildLife.OnLogicCreateGuild("Wei's House", 3, "魏");
        GuildLife.OnLogicGuildNumBuy(GuildNumType.GUILD_NUM_XINGDONGLI);
        Assert.Equal(1, PurchaseCount());
        // A full day passes any daily hour of reset once, whatever time the world's clock starts
        // at.
        ChangePlayer(static player => player.World.AdvanceTo(player.World.Now.AddDays(1)));
        Assert.Equal(0, PurchaseCount());

        // Requests the count from the server and waits for it before reading, so that the number
        // from before the change of day isn't taken for the new one.
        int PurchaseCount()
        {
            GuildLife.OnLogicUseGuildNumBuyCount();
            WaitForServer();
            return Life.GetGuildNumBuyCount(GuildNumType.GUILD_NUM_XINGDONGLI);
        }
    }

    /// <summary>
    /// Meets the other conditions first, namely the building's level and both currencies, so that
    /// the missing material alone decides about the dot. The same check is then repeated with two
    /// pieces in the bag.
    /// </summary>
    [Fact]
    public void ASkillHasADotOnceItsMaterialIsInTheBag()
    {
        const int Skill = 9007, GuildSkillType = 3;
        const string Material = "Item2020001";
        GuildLife.OnLogicCreateGuild("Wei's House", 3, "魏");
        WaitForServer();
        ChangePlayer(static player =>
        {
            // As a two's complement number, -1 has all 64 bits set, so a function that is looked
            // up as a bit of this state counts as present.
            player.Set(ObjPropDefine.PropFunctionState, -1L);
            LocalServer.Features.Guilds.GuildBook.Of(player)!.Buildings[GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN].Level = 4;
            Purse.Change(player, Currency.Guild, 1_000);
            Purse.Change(player, Currency.Copper, 10_000);
            // Takes as many pieces as the bag holds, so the test starts from zero whatever the
            // role was given at first.
            Bag.TakeItems(player, Material, Bag.CountOf(player, Material));
            // The other skills get a record of their own, so that the dot can depend on skill 9007
            // alone.
            foreach (var other in player.World.Tables.Get<GuildSkillInfoData>().GetAll().Where(static row => row.SkillID != Skill))
                player.Record(DataViewRecordNameDefine.PassivitySkillRecordName).Put(other.SkillID, 5, GuildSkillType);
        });
        // Comes after the changes on the server, so that the answers to the queries below already
        // contain the new level of the building and the records.
        MakeRoleReady();
        GuildLife.OnLogicQueryGuildInfo();
        GuildLife.OnLogicRequestGuildSkills();
        WaitForServer();
        Assert.False(HasDot());
        ChangePlayer(static player => Bag.Give(player, Material, 2));
        Assert.True(HasDot());

        // Updates the dots before reading ShowRed, so that the result belongs to the present
        // content of the bag.
        static bool HasDot()
        {
            UpdateRedDots();
            return RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.GuildSkillRedPointTipper)!.ShowRed;
        }
    }

    /// <summary>The first field has the focus at once, so the player needn't click it.</summary>
    [Fact]
    public void AGuildIsFoundedAndRenamedWithTheKeyboard()
    {
        UIManager.CreatePanel<GuildListPanel>();
        FinishLoading();
        Click(nameof(GuildListPanel), "BtnCreate");
        FinishLoading();
        Type("Wei's House");
        // Tab has to move the focus to the field for the short name, and Enter has to confirm the
        // window without a click.
        PressKey(Key.Tab);
        Type("W");
        PressKey(Key.Enter);
        WaitUntil(() => Role.GuildName == "Wei's House");
        FinishLoading();

        UIManager.GetPanelScript<GuildPanel>()!.Pages!.Open<SubGuildHelpPanel>(static page => page.ChangeShortName());
        FinishLoading();
        // The text starts with a space and the old short name is "W", yet the result must be
        // exactly "H". Neither the space nor the old letter may remain.
        Type(" H");
        PressKey(Key.Enter);
        WaitUntil(() => Life.GetGuildShortName() == "H");

        // Adds the whole string as a single text event. It names no field, so the one with the
        // focus has to take it.
        void Type(string text) => World.Input.Add(new(InputKind.Text) { Text = text });
    }

    /// <summary>
    /// Both cases open the page of applicants and then cover it with another window. They differ
    /// only in whether the player has closed the page with Escape before.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ClosingAWindowOnlyReopensPagesThatWereOpen(bool isClosed)
    {
        GuildLife.OnLogicCreateGuild("Wei's House", 3, "魏");
        WaitForServer();
        GuildPanel.ShowApplicants();
        FinishLoading();
        // Kept for the whole test, so that the page can still be asked for its state while the
        // other window covers it.
        var applicants = UIManager.GetPanelScript<GuildPanel>()!.Pages!.Get<SubGuildApplyPanel>()!;
        Assert.True(applicants.IsOpened);
        if (isClosed)
            PressKey(Key.Escape);
        UIManager.CreatePanel<TrialOtherPage>();
        FinishLoading();
        // The page is closed in both cases here, once by the player and once by the new window.
        // Only the last check can tell these apart.
        Assert.False(applicants.IsOpened);
        UIManager.HidePanel<TrialOtherPage>();
        FinishLoading();
        // Escape closes the page but not the window around it: the expected pairs are (true,
        // false) after Escape and (true, true) without it.
        Assert.Equal((true, !isClosed), (UIManager.HasPanel<GuildPanel>(), applicants.IsOpened));
    }

    /// <summary>The guild's window is still open below the window for lessons.</summary>
    [Fact]
    public void AnOfferOfALessonIsShownInTheOpenWindow()
    {
        GuildLife.OnLogicCreateGuild("Wei's House", 3, "魏");
        WaitForServer();
        GuildPanel.Show();
        FinishLoading();
        UIManager.CreatePanel<GuildTeachPanel>();
        FinishLoading();
        // The offer is sent as a plain message in the name of "Ann", so no second member has to
        // exist or act.
        ChangePlayer(static player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD,
            SCGuildMsg.SC_GUILD_TEACH_TARGET_REQ, GuildBeTeachType.BeGet, new WideStr("Ann")));
        FinishLoading();
        Assert.True(IsAsked());

        // A change of scene closes the window before the player has answered. The question returns some seconds later.
        UIManager.HideAllPanelAboveNormal(false);
        Wait(20);
        FinishLoading();
        Assert.True(IsAsked());
        // This time the player closes the window, and it has to go although the offer was never
        // answered.
        Click(nameof(GuildTeachPanel), "CloseBtn");
        FinishLoading();
        Assert.False(UIManager.HasPanel<GuildTeachPanel>());

        // A missing window gives null, and null == true is false, so the answer is also no while
        // the window is closed. A window without the node "goList" would cause an exception
        // instead.
        static bool IsAsked() => NodeOf(nameof(GuildTeachPanel))?.FindBelow("goList")!.Active == true;
    }

    /// <summary>Two members of the same level can both teach each other.</summary>
    [Fact]
    public void AnotherLessonHasTheSameTeacher()
    {
        ChangePlayer(static player =>
        {
            Player master = player.World.Role("Anwen")!;
            // With equal levels, the level can't tell who teaches whom, which is the situation
            // that this test needs.
            player.Set(ObjPropDefine.PropLevel, master.Level);
            master.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_INVITE_JOIN_GUILD, new WideStr(player.Name));
        });
        // The player joins through Anwen's invitation, so both are in the same guild before the
        // lesson starts.
        GuildLife.OnLogicAgreeInviteGuild();
        // The message names the player before Anwen. This order is what is left to tell the
        // teacher, and the next invitation must therefore have the player as its sender.
        ChangePlayer(static player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD, SCGuildMsg.SC_GUILD_TEACH_PLAY_CG,
            0, new WideStr(player.Name), new WideStr("Anwen")));
        Role.Get<GuildTeaching>().ShowGuildTeachTip();
        FinishLoading();
        Click(nameof(SystemPrompt), "sure");
        FinishLoading();
        // The invitation's window is only requested after the answer to the prompt. Without this
        // wait, FinishLoading could return before there is anything to load.
        WaitUntil(UIManager.IsPending<GuildTeachInvitePanel>);
        FinishLoading();
        Assert.Equal(Role.Name, NodeOf(nameof(GuildTeachInvitePanel))!.FindBelow("textSenderName")!.GetComponent<Text>()!.Content);
    }

    [Fact]
    public void LeavingTheChoiceOfABuildingForATreasureNeedsAConfirmation()
    {
        GuildLife.OnLogicCreateGuild("Wei's House", 3, "魏");
        WaitForServer();
        GuildPanel.Show();
        FinishLoading();
        // Set directly, so that the choice of a building is in progress without a treasure having
        // to be used first.
        Life.BTreatureBuild = true;
        Click(nameof(GuildPanel), "TabGift");
        FinishLoading();
        // Still true, because the click on the tab has only raised the question so far.
        Assert.True(Life.BTreatureBuild);
        Click(nameof(SystemPrompt), "sure");
        FinishLoading();
        Assert.False(Life.BTreatureBuild);
        // The confirmation must also complete the click: besides ending the choice, it opens the
        // page that the tab leads to.
        Assert.Equal((int)GuildPanel.SubUIType.Welfare,
            UIManager.GetPanelScript<GuildPanel>()!.Pages!.Get<SubGuildActivityPanel>()!.Number);
    }

    /// <summary>Two guilds invite the player at the same time.</summary>
    [Fact]
    public void AcceptingAnInvitationJoinsTheGuildThatItNames()
    {
        LoadTexts();
        MakeRoleReady();
        ChangePlayer(static player =>
        {
            // Otherwise this officer invites the newcomer after some seconds, too.
            player.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddBlackList, new WideStr("Lio of the Reeds"));
            // Both officers invite within the same change, so two invitations are open at once.
            // The test doesn't rely on which one is shown first.
            foreach (string officer in (string[])["Anwen", "Rook"])
                player.World.Role(officer)!.Request(
                    CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_INVITE_JOIN_GUILD, new WideStr(player.Name));
        });
        Wait(30); // other news is shown first
        // Read before the click, because the prompt may be gone or show the other invitation
        // afterwards.
        string question = TextOf(nameof(SystemPrompt), "content");
        Click(nameof(SystemPrompt), "sure");
        WaitForServer();
        // Checked first, because every string contains the empty string: a player without a guild
        // would pass the next check.
        Assert.NotEqual("", Role.GuildName);
        Assert.Contains(Role.GuildName, question);
    }

    /// <summary>
    /// The invitation arrives as a plain message, without an officer's request. Setting the name of
    /// a guild is then enough to make the prompt pointless, and it has to close without a click.
    /// </summary>
    [Fact]
    public void AnInvitationEndsWhenThePlayerHasFoundedAGuild()
    {
        MakeRoleReady();
        ChangePlayer(static player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD, SCGuildMsg.SC_GUILD_INVITE_JOIN_GUILD,
            new WideStr("Anwen"), new WideStr("River Guard")));
        Wait(30); // other news is shown first
        Assert.True(UIManager.HasPanel<SystemPrompt>());
        ChangePlayer(static player => player.Set(ObjPropDefine.PropGuildName, "Oaks"));
        Wait(1);
        Assert.False(UIManager.HasPanel<SystemPrompt>());
    }

    /// <summary>The player may read the news later, in another scene.</summary>
    [Fact]
    public void BothCitiesAreListedWhenTheGuildIsOutbidTwice()
    {
        // "First" is outbid twice, so three messages may only lead to two lines. A text that just
        // grew with each message would have three.
        foreach (string city in (string[])["First", "Second", "First"])
        {
            ChangePlayer(player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE,
                S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_NOTE_EVENT, 3, "GuildAuctionBeyond", 3, city, "Rook's", "1,700"));
            // A new role after each message shows that the text outlives the role that received
            // the news.
            ReplaceRole();
        }
        Assert.Equal(2, GuildWars.txtAuctionBeyond.Split('\n').Length);
    }

    /// <summary>
    /// The same query finds no zone before the guild is founded and exactly one afterwards, with
    /// nothing else changed in between.
    /// </summary>
    [Fact]
    public void OnlyGuildMembersFindTeamsAgainstThieves()
    {
        Assert.Empty(OpenZones());
        GuildLife.OnLogicCreateGuild("Wei's House", 3, "魏");
        WaitForServer();
        Assert.Single(OpenZones());

        List<TplTeamType> OpenZones() => Role.Get<TeamAims>().GetOpenTeamZoneByType((int)TeamPanel.TeamType.TeamGuild);
    }

    /// <summary>In a large guild, something changes all the time.</summary>
    [Fact]
    public void TheMemberListKeepsItsScrollPosition()
    {
        GuildLife.OnLogicCreateGuild("Wei's House", 3, "魏");
        WaitForServer();
        GuildPanel.Show(GuildPanel.SubUIType.Member);
        FinishLoading();
        // Raises the callback with 300 invented members, because the new guild has just its
        // founder and a list of one can't be scrolled.
        Life.guildMemberInfoCallBack.Raise([.. Enumerable.Range(0, 300)
            .Select(static number => new GuildMemberUnit { name = $"{number}" })]);
        RecyclingList members = NodeOf(nameof(GuildPanel))!.FindBelow("Members")!.GetComponent<RecyclingList>()!;
        members.JumpTo(200);
        float position = members.Position.Y;
        // Makes sure that the jump has moved the list, and not to an end. Otherwise a list that
        // stays at its start would pass the last check.
        Assert.InRange(position, 0.1f, 0.9f);
        // Announces a change of the guild without new members, which must not move the list.
        Life.guildInfoCallBack.Raise(Life);
        Assert.Equal(position, members.Position.Y, 0.01f);
    }

    /// <summary>Otherwise, the player would walk to the point before learning that the banner isn't available.</summary>
    [Theory]
    [InlineData(false, 0, true)]
    [InlineData(false, 600, false)]
    [InlineData(true, 0, false)]
    public void OnlyAnAvailableBannerCanBePlanted(bool isStanding, int cooldown, bool canPlant)
    {
        UIManager.CreatePanel<NightCitySelectPanel>();
        FinishLoading();
        var flags = Role.Get<GuildFlags>();
        int point = TemplateManager.GetTemplateData<NightCityPointData>()!.GetAll().First().ID;
        // No banner stands in the scene, so only the guild's own banner, set below, decides about
        // the button.
        flags.sceneFlagDic.Clear();
        flags.SceneFlagCallBack.Raise(flags);
        // An id of 0 means that the banner stands nowhere. It is available only then and without a
        // cooldown: (0, 0) enables the button, while (0, 600) and (point, 0) disable it.
        flags.guildFlagDic[0] = new() { id = isStanding ? point : 0, coolDowm = cooldown };
        flags.ncGuildFlagCallBack.Raise(flags);
        // The point is chosen after both callbacks, so the button is judged by the state that was
        // just set.
        Click(nameof(NightCitySelectPanel), "Flag0");
        Assert.Equal(canPlant, NodeOf(nameof(NightCitySelectPanel))!.FindBelow("PlantBtn")!.GetComponent<Button>()!.Usable);
    }

    [Fact]
    public void EachGreatFightNeedsItsOwnSignUp()
    {
        Execute("level 45");
        GuildLife.OnLogicCreateGuild("Wei's House", 3, "魏");
        WaitForServer();
        Execute("greatfight");
        // The sign-up names a group by its index, so the list of groups must have arrived first.
        WaitUntil(() => Role.Get<GuildMatch>().groupList.Count > 0);
        GuildMatch.OnLogicGCFSignUp(0);
        WaitUntil(() => Role.Get<GuildMatch>().IsSignedUp);

        // Continue to the end of the fight, and to the next sign-up.
        for (int stage = 0; stage < 5; stage++)
            Execute("greatfight");
        // The wait takes the place of an assertion: the sign-up has to end with its fight, without
        // a request from the player.
        WaitUntil(() => !Role.Get<GuildMatch>().IsSignedUp);
    }

    /// <summary>Names may contain the characters of text tags.</summary>
    [Fact]
    public void TheNoticeAboutALockShowsTheWholeName()
    {
        LoadTexts();
        Execute("level 45");
        GuildLife.OnLogicCreateGuild("Wei's House", 3, "魏");
        WaitForServer();
        Execute("greatfight");
        Execute("greatfight");
        GuildFightPanel.Show();
        UIManager.CreatePanel<SystemText>();
        FinishLoading();
        WaitForServer();
        // The name looks like a bold tag. If it were used as it is, the tags would vanish from the
        // shown notice.
        ChangePlayer(static player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_GVG_BATTLE,
            GVGActivityS2CMessage.GVGA_S2C_IS_LOCK_ADJUST, 1, new WideStr("<b>Quill</b>")));
        WaitForServer();
        Button lockButton = NodeOf(nameof(GuildFightPanel))!.FindBelow("btnLock")!.GetComponent<Button>()!;
        // Raises the event of the button directly, so that just its handler is tested.
        lockButton.Clicked.Raise(lockButton.Node);
        var texts = new List<Text>();
        NodeOf(nameof(SystemText))!.GetComponentsBelow(texts);
        // The contents of all texts in the window are joined, so the notice may stand in any of
        // them. The name is expected in its escaped form.
        Assert.Contains(Text.Escape("<b>Quill</b>"), string.Concat(texts.Select(static text => text.Content)));
    }

    [Fact]
    public void TheGuildChatSaysWhereAMemberWasKilled()
    {
        LoadTexts();
        GuildLife.OnLogicCreateGuild("Wei's House", 3, "魏");
        WaitForServer();
        ChangePlayer(static player =>
        {
            // Moves the player to known coordinates, which the chat line has to repeat. The rest
            // of the position stays as it was.
            player.SetPosition(player.Position with { X = 61, Z = 37 });
            // The damage is far beyond the health of a player of level 10, so one hit kills, and
            // Rook counts as the killer.
            player.TakeDamage(1_000_000, player.World.Role("Rook"));
        });
        WaitForServer();
        Wait(0.1);
        // Exactly one line may name the killer. The name is searched in the shown text, but the
        // coordinates are in the raw one.
        var line = Assert.Single(ChatModule.GetShowList(ChatType.Guild), static line => line.ShownText.Contains("Rook"));
        Assert.Contains(",61,37", line.text);
    }

    /// <summary>
    /// The content is a list separated by commas whose meaning depends on the type: "3,Anwen,4,20"
    /// is a purchase when a number is added and an expense when it is reduced. The last four cases
    /// have too few parts or an unknown number such as 19, and must give an empty line instead of
    /// an exception.
    /// </summary>
    [Theory]
    [InlineData(GuildLogType.GUILD_LOG_TYPE_JOIN, "<b>Quill</b>", "has joined")]
    [InlineData(GuildLogType.GUILD_LOG_TYPE_ADD_GUILD_NUM, "1,Anwen,1,1000", "Anwen has given: 1,000 funds, worth 100 trade silver.")]
    [InlineData(GuildLogType.GUILD_LOG_TYPE_ADD_GUILD_NUM, "3,Anwen,4,20", "The officers have bought 20 action points.")]
    [InlineData(GuildLogType.GUILD_LOG_TYPE_DEC_GUILD_NUM, "3,Anwen,4,20", "The officers have spent 20 action points.")]
    [InlineData(GuildLogType.GUILD_LOG_TYPE_BUILDING, "3,5,2", "Done: Academy, level 2.")]
    [InlineData(GuildLogType.GUILD_LOG_TYPE_PROMOTION_NEW, "Lio,GuildInfoPanel_Memeber_Position4,GuildInfoPanel_Memeber_Position1",
        "Lio, Member until now, is Deputy from now on.")]
    [InlineData(GuildLogType.GUILD_LOG_GUILD_BATTLE, "16,0,,,won,Item1010001:2", "*2")]
    [InlineData(GuildLogType.GUILD_LOG_TYPE_ACTIVITY, "GuildActivity_Name3", "Wine and dancers")]
    [InlineData(GuildLogType.GUILD_LOG_TYPE_PROMOTION_NEW, "Lio", "")]
    [InlineData(GuildLogType.GUILD_LOG_TYPE_BUILDING, "3", "")]
    [InlineData(GuildLogType.GUILD_LOG_MEMBER_EVENT, "2", "")]
    [InlineData(GuildLogType.GUILD_LOG_TYPE_ADD_GUILD_NUM, "19,Anwen,1,5", "")]
    public void TheLogDescribesWhatHappened(GuildLogType type, string content, string expected)
    {
        LoadTexts();
        string line = GuildLog.ParseLogUnit(new(type, 1_700_000_000, content));
        // An empty expectation needs its own check, because Assert.Contains would find it in any
        // line.
        if (expected.Length == 0)
            Assert.Empty(line);
        else
            Assert.Contains(expected, line);
        // Matters for the first case, where the member's name looks like a tag and must not act as
        // one.
        Assert.DoesNotContain("<b>", line);
    }
}
