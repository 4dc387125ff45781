/*
 * Plays through partner features from the client's windows to the local server and back. A test
 * usually calls Prepare to open the feature and fill the bag, changes the server's player with
 * ChangePlayer, and opens a page with Open. It then clicks or calls Companions, and waits until
 * the client's copy of the data shows the server's answer. Server state and client state are
 * separate, so a check made without such a wait could see old values.
 */
using System.Linq;
using Orrin.Client.Features.Partners;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;
using ServerPartners = Orrin.LocalServer.Features.Partners.Partners;
using TempPackagePanel = Orrin.Client.Features.Character.TempPackagePanel;

namespace Orrin.Client.Tests.Partners;

/// <summary>Partners and their windows, with a role on the local server.</summary>
public sealed class PartnerTests : RoleFixture
{
    private const string Lin = "Pet001";
    private const string Reed = "Pet002";
    private const string Bell = "Pet003";

    private static Companions Companions => Role.Get<Companions>();

    /// <summary>
    /// Looked up again on each read, so conditions in WaitUntil see new data. Lin must already be
    /// recruited, or the result is null.
    /// </summary>
    private static PartnerDataViewObjectItem Partner => Companions.GetViewPartnerInfoByID(Lin)!;

    private static string Page(string name) => $"Root/PanelShow/Right/{name}";

    [Fact]
    public void APartnerIsVisitedRecruitedAndTrained()
    {
        Assert.Empty(View<PartnerDataView>().dicPartnerDataViewObject);
        Prepare(("Item9020001", 10), ("Item9010001", 20), ("Item9010002", 5), ("Item8830001", 20), ("Item8830002", 5));
        Open(Lin, PartnerPanel.SubPanelType.Affection);

        for (int visit = 1; visit <= 3; visit++)
        {
            Click(nameof(PartnerPanel), Page("SearchPanel/Bottom01/Left/SearchBtn01"));
            // Each visit adds 10 friendship, so the loop waits for 10, 20 and 30 before it goes
            // on.
            WaitUntil(() => Companions.partnerRecordDate.GetPartnerDataRecordItem(Lin)!.curFriendShip == visit * 10);
            Wait(0.6);
        }

        // The red dot only appears once the player can pay.
        Node redDot = NodeOf(nameof(PartnerPanel))!.FindChild(Page("SearchPanel/Bottom02/RecruitBtn/RedPoint"))!;
        // Subtracting the whole balance leaves exactly zero copper, whatever Prepare gave and the
        // visits cost.
        ChangePlayer(static player => Purse.Change(player, Currency.Copper, -Purse.BalanceOf(player, Currency.Copper)));
        FinishLoading();
        Assert.False(redDot.Active);
        ChangePlayer(static player => Purse.Change(player, Currency.Copper, 100_000));
        FinishLoading();
        Assert.True(redDot.Active);
        Click(nameof(PartnerPanel), Page("SearchPanel/Bottom02/RecruitBtn"));
        // Lin has no entry in the partner view until the server has recruited her, so this also
        // makes the Partner property usable below.
        WaitUntil(() => Companions.GetViewPartnerInfoByID(Lin) is not null);
        WaitForServer();
        FinishLoading();
        Click(nameof(PartnerShowPanel), "ConfirmBtn");

        // The first step requires level 5.
        Open(Lin, PartnerPanel.SubPanelType.Prop);
        // A new partner has level 1, so four clicks lead to level 5. Waiting for each level keeps
        // the next click from being sent against the old one.
        for (int level = 2; level <= 5; level++)
        {
            Click(nameof(PartnerPanel), Page("PropertyPanel/Mid/BtnLevelUp"));
            WaitUntil(() => Partner.level == level);
            Wait(0.6);
        }
        WaitForServer();
        // The score is read only after the server is idle, since late changes from the last level
        // would otherwise spoil the comparison with lastScore.
        int power = Partner.score;
        Click(nameof(PartnerPanel), Page("PropertyPanel/Mid/BtnStepUp"));
        WaitUntil(() => Partner.stepLevel == 1 && Partner.score > power);
        Assert.Equal(power, Partner.lastScore);

        Open(Lin, PartnerPanel.SubPanelType.Awake);
        Click(nameof(PartnerPanel), Page("AwakePanel/Bottom/AwakeBtn"));
        WaitUntil(() => View<PartnerSkillDataView>().GetPartnerSkillLevel("9101") == 1);
        WaitForServer();
        FinishLoading();
        Click(nameof(PartnerShowPanel), "ConfirmBtn");
        FinishLoading();
        // This button asks for several levels at once, but the server stops at the highest one the
        // partner's step allows, here 2.
        Click(nameof(PartnerPanel), Page("AwakePanel/Bottom/NoMax/5Btn"));
        WaitUntil(() => View<PartnerSkillDataView>().GetPartnerSkillLevel("9101") == 2); // the third level requires the second step

        ChangePlayer(player => player.Record("pet_state_rec").Set(0, 2, 30L));
        Open(Lin, PartnerPanel.SubPanelType.Affection);
        // The value 30 written to row 0, column 2 of the server's record is what lets this click
        // raise the star level. Row 0 belongs to Lin, the only partner.
        Click(nameof(PartnerPanel), Page("SearchPanel/Bottom02/StarUpBtn"));
        WaitUntil(() => Partner.starLevel == 2);
    }

    [Fact]
    public void PaidTalentsAreKeptDuringOtherQuestions()
    {
        Prepare(("Item8030001", 3));
        ChangePlayer(player => ServerPartners.GivePartner(player, Lin));
        Open(Lin, PartnerPanel.SubPanelType.Baptize);
        Click(nameof(PartnerPanel), "PartnerBaptizePanel/Root/BtnBaptize");
        WaitUntil(() => Companions.FoundGifts is not null);
        // Remembered for comparison with the client's later copies and, at the end, with the
        // talents that were saved.
        string[] found = Companions.FoundGifts!.Value.Gifts;

        // Closing asks whether to keep the talents. Then another question opens.
        Click(nameof(PartnerPanel), "PartnerBaptizePanel/Root/CloseBtn");
        FinishLoading();
        SystemPrompt.ShowMsgBox("", "A friend calls for help.", PromptType.Style.CANCEL_OK);
        FinishLoading();
        WaitForServer();
        // The new question takes the place of the old one without counting as an answer to it, so
        // the paid talents must still be there.
        Assert.Equal(found, Companions.FoundGifts?.Gifts);
        UIManager.HidePanel<SystemPrompt>();
        UIManager.HidePanel<PartnerPanel>();

        // A client that has lost the found talents gets them again in the next scene, without a window.
        ChangePlayer(player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_PET, MessageDefine.SCPartnerMsg.PET_TALENT_GRASP_CANCEL));
        // Only the message was sent, which makes the client forget. The server still has the
        // talents, as their return in scene 12 shows.
        Assert.Null(Companions.FoundGifts);
        ChangePlayer(player => player.GoTo(player.World.Scene(12)!));
        MakeRoleReady();
        WaitUntil(() => Companions.FoundGifts is not null);
        FinishLoading();
        // Comparing with true accepts both a missing window, which gives null, and a hidden one.
        Assert.NotEqual(true, UIManager.GetPanelScript<PartnerPanel>()?.IsShow());

        Open(Lin, PartnerPanel.SubPanelType.Baptize);
        Click(nameof(PartnerPanel), "PartnerBaptizePanel/Root/BtnSave");
        WaitUntil(() => Companions.FoundGifts is null);
        // Slots without a talent have an empty id and are left out. The order of the slots must
        // match the order of the found talents.
        Assert.Equal(found, Partner.dicGiftRecord.Values.Select(gift => gift.id).Where(gift => gift.Length > 0));
    }

    [Fact]
    public void FoundTalentsAreKeptForEachPartner()
    {
        Prepare(("Item8030001", 2));
        ChangePlayer(player =>
        {
            ServerPartners.GivePartner(player, Lin);
            ServerPartners.GivePartner(player, Reed);
        });
        Companions.OnLogicRequestPartnerGraspGift(Lin);
        WaitUntil(() => Companions.FoundGifts?.PartnerId == Lin);
        string[] found = Companions.FoundGifts!.Value.Gifts;
        // The client holds the found talents of one partner at a time, so Reed's replace Lin's
        // there while the server keeps both sets.
        Companions.OnLogicRequestPartnerGraspGift(Reed);
        WaitUntil(() => Companions.FoundGifts?.PartnerId == Reed);

        UIManager.HidePanel<PartnerPanel>();
        FinishLoading();

        // The other partner's talents arrive before the page opens.
        Open(Lin, PartnerPanel.SubPanelType.Prop);
        WaitUntil(() => Companions.FoundGifts?.PartnerId == Lin);
        // This query makes the server send Reed's talents again, so the client holds the wrong set
        // when Lin's page opens.
        Companions.OnLogicQueryPartnerSkill(Reed);
        WaitUntil(() => Companions.FoundGifts?.PartnerId == Reed);
        UIManager.GetPanelScript<PartnerPanel>()!.OpenSubPanel(PartnerPanel.SubPanelType.Baptize);
        // The page must notice that the talents belong to another partner and fetch Lin's, or the
        // save button would act on Reed's.
        WaitUntil(() => Companions.FoundGifts?.PartnerId == Lin);
        FinishLoading();
        Click(nameof(PartnerPanel), "PartnerBaptizePanel/Root/BtnSave");
        // Saving uses up Lin's set, after which the client gets Reed's, which is still waiting for
        // an answer.
        WaitUntil(() => Companions.FoundGifts?.PartnerId == Reed);
        Assert.Equal(found, Partner.dicGiftRecord.Values.Select(gift => gift.id).Where(gift => gift.Length > 0));
    }

    [Fact]
    public void TheLastStepUnlocksTheLastTalentSlot()
    {
        Prepare(("Item9010002", 20), ("Item8840040", 1));
        ChangePlayer(static player =>
        {
            ServerPartners.GivePartner(player, Lin);
            player.Container(DataViewRecordNameDefine.VIEWPORT_PARTNER).Items.Single().Set("Level", 20);
        });
        // One talent is learned from a book before the steps begin. The slots that the steps
        // unlock are expected to be filled without further books.
        Companions.OnLogicRequestPartnerLearnGift(Lin, "Item8840040");
        PartnerOrderData steps = TemplateManager.GetTemplateData<PartnerOrderData>()!;
        // The table decides how many steps there are: the loop ends at the first step without a
        // row. Each step must arrive before the next is requested.
        for (int step = 1; steps.GetStepsInfoByIDAndStepsLevel(Lin, step) is not null; step++)
        {
            Companions.OnLogicRequestPartnerStepUp(Lin);
            WaitUntil(() => Partner.stepLevel == step);
        }
        // Kinds is the full number of talent slots, so each must be both unlocked and filled after
        // the last step.
        Assert.Equal(TemplateManager.GetTemplateData<PartnerGiftData>()!.Kinds,
            Partner.dicGiftRecord.Values.Count(static gift => gift.id.Length > 0 && gift.slotState == PartnerGiftSlotType.UnLock));
    }

    [Fact]
    public void EmptyTalentSlotsCannotBeLocked()
    {
        Prepare();
        ChangePlayer(player => ServerPartners.GivePartner(player, Lin));
        Open(Lin, PartnerPanel.SubPanelType.LearnGift);
        Click(nameof(PartnerPanel), "PartnerLearnPanel/Root/Left/BtnLock");
        FinishLoading();
        Assert.NotEqual(true, UIManager.GetPanelScript<SystemPrompt>()?.IsShow());

        // The server refuses an empty slot, too.
        Companions.OnLogicRequestPartnerGiftEngrave(Lin, "", 1);
        // A refusal changes nothing that could be waited for, so the test waits until the server
        // has handled the request before it looks at the slots.
        WaitForServer();
        Assert.DoesNotContain(Partner.dicGiftRecord.Values, static gift => gift.giftState == PartnerGiftStateType.Lock);
    }

    [Fact]
    public void ABookIsNoLongerMarkedAfterTheServerHasRefusedIt()
    {
        Prepare(("Item8840050", 1), ("Item8840060", 1));
        ChangePlayer(player => ServerPartners.GivePartner(player, Lin));
        Open(Lin, PartnerPanel.SubPanelType.LearnGift);
        Companions.OnLogicRequestPartnerLearnGift(Lin, "Item8840050");
        // After the first book, each slot either holds a talent or is locked. The next attempt to
        // learn therefore finds no free slot.
        WaitUntil(static () => Partner.dicGiftRecord.Values.All(static gift =>
            gift.id.Length > 0 || gift.slotState == PartnerGiftSlotType.Lock));

        Node right = NodeOf(nameof(PartnerPanel))!.FindChild("PartnerLearnPanel/Root/Right")!, picture = right.FindChild("Content")!
            .GetChild(5).FindChild("ItemPic")!;
        // The click is raised on the picture's button itself, in the sixth cell of the book list.
        picture.GetComponent<Button>()!.Clicked.Raise(picture);
        Assert.True(right.FindChild("BookSelect")!.Active);
        Click(nameof(PartnerPanel), "PartnerLearnPanel/Root/Right/BtnLearn");
        FinishLoading();
        // The refusal must clear the mark that the click set, or the window would still show a
        // book as chosen.
        Assert.False(right.FindChild("BookSelect")!.Active);
    }

    [Fact]
    public void SeveralWeaponLevelsAreComparedWithTheOldLevel()
    {
        Prepare(("Item8830001", 90), ("Item8830002", 20));
        ChangePlayer(player =>
        {
            ServerPartners.GivePartner(player, Lin);
            player.Container(DataViewRecordNameDefine.VIEWPORT_PARTNER).Items.First().Set("StepLevel", 4);
        });
        // With step 4 set directly on the server, the weapon can reach level 5. At step 1 the same
        // button stops at level 2.
        Companions.OnLogicRequestPartnerAwake(Lin);
        WaitUntil(() => View<PartnerSkillDataView>().GetPartnerSkillLevel("9101") == 1);
        // Taken at weapon level 1, as the value that the comparison after the jump has to give.
        int before = Companions.GetSelfPackageByPartnerInfo(Partner, PartnerAwakePropAdd.Add).AttackAdd;

        Open(Lin, PartnerPanel.SubPanelType.Awake);
        Click(nameof(PartnerPanel), Page("AwakePanel/Bottom/NoMax/5Btn"));
        WaitUntil(() => View<PartnerSkillDataView>().GetPartnerSkillLevel("9101") == 5);
        // DecLevel has to describe the level before the whole jump from 1 to 5. Going back a
        // single level would give the values of level 4 instead.
        Assert.Equal(before, Companions.GetSelfPackageByPartnerInfo(Partner, PartnerAwakePropAdd.DecLevel).AttackAdd);
    }

    [Fact]
    public void MissingItemsAreShownInTheTemporaryBag()
    {
        Prepare();
        ChangePlayer(player =>
        {
            ServerPartners.GivePartner(player, Lin);
            Bag.GiveToTemporaryBag(player, "Item9010001:1");
        });
        // The level item lies in the temporary bag only, since Prepare was called without items.
        // The click on the level button can't be paid from the normal bag.
        Open(Lin, PartnerPanel.SubPanelType.Prop);
        Click(nameof(PartnerPanel), Page("PropertyPanel/Mid/BtnLevelUp"));
        FinishLoading();
        Assert.Equal(true, UIManager.GetPanelScript<TempPackagePanel>()?.IsShow());
    }

    [Fact]
    public void PartnersFightHelpAndRest()
    {
        Prepare(("Item9010001", 1));
        ChangePlayer(player =>
        {
            ServerPartners.GivePartner(player, Lin);
            ServerPartners.GivePartner(player, Reed);
        });
        // Recruited partners join the battle array by themselves, in the order in which they were
        // given.
        Assert.Equal([Lin, Reed], Companions.partnerArrayRecordData.GetData().Keys);

        // ConfirmClearCD works as a switch here: without a cooldown it sends Lin into battle, and
        // called again during the battle it calls Lin back.
        Companions.ConfirmClearCD(Partner);
        WaitUntil(() => Companions.OnFightPartnerVo?.partnerID == Lin && Companions.PartnerStateCDValue > 0);
        Assert.Equal("PetNpc", ReadPlayer(player => player.Scene!.Entities.OfType<Companion>().Single().Get(ObjPropDefine.PropScript, "")));

        // A partner who accompanies the role can gain a level.
        long health = ReadPlayer(Health);
        Companions.OnLogicRequestPartnerLevelUp(Lin);
        WaitUntil(() => Partner.level == 2);
        // The companion in the scene must grow with the partner's data, not just the number shown
        // in the window.
        Assert.True(ReadPlayer(Health) > health);

        // A partner outside the battle array can help.
        int strength = Role.IntOf(ObjPropDefine.PropSta, 0);
        // Reed joined the array on recruitment and has to leave it first, because a helper must be
        // outside.
        Companions.OnLogicRequestPartnerArrayOff(Reed);
        WaitUntil(() => !Companions.partnerArrayRecordData.CheckPartnerInArray(Reed));
        Companions.OnLogicRequestPartnerHelpOn(1, Reed);
        // Help counts for the role itself: its own property rises although Reed never enters the
        // scene.
        WaitUntil(() => Companions.partnerHelpRecordData.CheckPartnerIsHelping(Reed) && Role.IntOf(ObjPropDefine.PropSta, 0) > strength);

        // A partner who was called back has a cooldown.
        Companions.ConfirmClearCD(Partner);
        WaitUntil(() => Companions.OnFightPartnerVo is null && Partner.cdRemainSeconds > 0);
        // Being called back also removes the companion from the server's scene.
        Assert.Empty(ReadPlayer(player => player.Scene!.Entities.OfType<Companion>().ToArray()));
        Companions.OnLogicRequestClearCD(Lin);
        WaitUntil(() => Partner.cdRemainSeconds == 0);

        // Single throws unless exactly one companion is in the scene, so this works only while a
        // partner is out.
        static long Health(Player player) => player.Scene!.Entities.OfType<Companion>().Single().MaxHP;
    }

    [Fact]
    public void FightingPartnersAreInTheBattleArray()
    {
        Prepare();
        ChangePlayer(player =>
        {
            // The cast gives the collection expression a type, which foreach can't infer.
            foreach (string partner in (string[])[Lin, Reed, Bell])
                ServerPartners.GivePartner(player, partner);
        });
        // The array has two places, so Bell, given third, is left out.
        Assert.Equal([Lin, Reed], Companions.partnerArrayRecordData.GetData().Keys);
        Companions.OnLogicRequestPartnerFight(Bell);
        WaitUntil(() => Companions.OnFightPartnerVo?.partnerID == Bell);
        // Sending Bell to fight puts Bell in the last place: Reed leaves and Lin stays.
        Assert.Equal([Lin, Bell], Companions.partnerArrayRecordData.GetData().Keys);
    }

    [Fact]
    public void PagesShowTheSelectedPartner()
    {
        Prepare();
        UIManager.CreatePanel<PartnerPanel>();
        FinishLoading();
        Node list = NodeOf(nameof(PartnerPanel)).FindChild("Left/Scroll View/Viewport/Content")!;
        // The order goes forwards and backwards and returns to cells 1 and 2, so a page that kept
        // content from an earlier choice would be caught.
        foreach (int index in new[] { 1, 2, 0, 2, 1 })
        {
            list.GetChild(index).GetComponent<Button>()!.Clicked.Raise(list.GetChild(index));
            FinishLoading();
            string chosen = UIManager.GetPanelScript<PartnerPanel>()!.ChosenPartner;
            Assert.True(list.GetChild(index).FindChild("Selected")!.Active);
            Assert.Equal(PartnerTexts.GetPartnerColorNameStr(chosen),
                TextOf(nameof(PartnerPanel), "SearchPanel/Top/Title/Name"));
        }
    }

    [Fact]
    public void OpensOnTheRequestedPage()
    {
        Prepare();
        ChangePlayer(player => ServerPartners.GivePartner(player, Lin));
        // No partner is named here, so the window has to choose one itself. It must take Lin, who
        // is recruited and can show this page.
        UIManager.CreatePanel<PartnerPanel>(true, PartnerPanel.SubPanelType.LearnGift);
        FinishLoading();
        Assert.Equal(Lin, UIManager.GetPanelScript<PartnerPanel>()!.ChosenPartner);
        Assert.True(NodeOf(nameof(PartnerPanel)).FindChild("PartnerLearnPanel")!.ActiveInTree);
        UIManager.HidePanel<PartnerPanel>();

        // A partner who isn't recruited yet can't awaken, so the page for visits opens instead.
        Open(Lin, PartnerPanel.SubPanelType.Awake);
        UIManager.GetPanelScript<PartnerPanel>()!.ExcuteChoosePartnerCallBack(Reed);
        // ActiveInTree also requires active parents, so a page inside a hidden branch would not
        // pass.
        Assert.True(NodeOf(nameof(PartnerPanel)).FindChild("SearchPanel")!.ActiveInTree);
    }

    [Fact]
    public void SpentSkillPointsRecoverWithTime()
    {
        Prepare();
        ChangePlayer(player =>
        {
            ServerPartners.GivePartner(player, Lin);
            player.Container(DataViewRecordNameDefine.VIEWPORT_PARTNER).Items.Single().Set("StepLevel", 1);
        });
        Open(Lin, PartnerPanel.SubPanelType.Skill);
        Click(nameof(PartnerPanel), Page("SkillPanel/Bottom/CostumePart/BtnSkillLevelUp"));
        // The label is compared with a text key. Spending a point must switch it to the text that
        // shows the time until recovery.
        WaitUntil(() => TextOf(nameof(PartnerPanel), "SkillPanel/Bottom/CostumePart/SkillPoint")
            == "RolePanel_SkillPoint_Time");
    }

    [Fact]
    public void PartnersAndTheirWindowWorkInTheNextScene()
    {
        Prepare();
        ChangePlayer(player => ServerPartners.GivePartner(player, Lin));
        // The first call sends Lin out and the second calls Lin back, so a cooldown is already
        // running when the role changes scenes.
        Companions.ConfirmClearCD(Partner);
        WaitUntil(() => Companions.OnFightPartnerVo is not null);
        Open(Lin, PartnerPanel.SubPanelType.Prop);
        Companions.ConfirmClearCD(Partner);
        WaitUntil(() => Partner.cdRemainSeconds > 0);
        UIManager.HidePanel<PartnerPanel>();

        ChangePlayer(player => player.GoTo(player.World.Scene(12)!));
        MakeRoleReady();
        string restingPartner = "";
        // Added after the scene change, so a call proves that the cooldown is still counted in the
        // new scene.
        Companions.fightTimeFunc.Add(rest => restingPartner = rest.PartnerId);
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        UIManager.GetPanelScript<PlayerMainPanel>()!.OnRoleEnter();
        Open(Reed, PartnerPanel.SubPanelType.Affection);
        // The timer must have time to report at least once before restingPartner is checked.
        Wait(1.2);
        Assert.Equal(Lin, restingPartner);
        Node corner = NodeOf(nameof(PlayerMainPanel))!.FindBelow("Role")!;
        // During a cooldown the corner shows the remaining time in place of the state picture.
        Assert.Equal((true, false), (corner.Find("RoleTimeDown")!.Active, corner.Find("RoleStateImage")!.Active));
        Assert.Matches(@"^\d\d:\d\d$", corner.Find("RoleTimeDown")!.GetComponent<Text>()!.Content);
        Node picture = corner.FindChild("RoleImage/RoleImageMask/Image")!;
        // The corner keeps showing the resting Lin although the partner window has Reed selected.
        Assert.Equal((true, Lin), (picture.Active, picture.GetComponent<UISprite>()!.spriteName));
        Node list = NodeOf(nameof(PartnerPanel)).FindChild("Left/Scroll View/Viewport/Content")!;
        // Counts the selected cells over the whole list, so a mark left on Lin would make this
        // fail.
        Assert.Single(Enumerable.Range(0, list.ChildCount), cell => list.GetChild(cell).FindChild("Selected")!.Active);
    }

    [Fact]
    public void DefeatedPartnersAlsoRestInTheNextScene()
    {
        Prepare();
        ChangePlayer(player => ServerPartners.GivePartner(player, Lin));
        Companions.ConfirmClearCD(Partner);
        WaitUntil(() => Companions.OnFightPartnerVo is not null);
        ChangePlayer(player =>
        {
            player.Scene!.Entities.OfType<Companion>().Single().TakeDamage(int.MaxValue, attacker: null);
            player.GoTo(player.World.Scene(12)!);
        });
        // Defeat and departure happen in one server call, with no frame between them, so the
        // cooldown has to survive a scene change that follows at once.
        MakeRoleReady();
        WaitUntil(() => Partner.cdRemainSeconds > 0);
        Assert.Empty(ReadPlayer(player => player.Scene!.Entities.OfType<Companion>().ToArray()));
    }

    [Fact]
    public void RedDotsShowWhatCanBeDoneForPartners()
    {
        MakeRoleReady();
        // Before Prepare has opened the feature and given items, there must be no dots.
        Assert.Empty(ShownDots());
        Prepare(("Item9020001", 1));
        // A single visit item is enough for the general dot, even without any partner.
        Assert.Equal([Kind.PartnerRedPointTipper], ShownDots());
        ChangePlayer(player => player.Set(ObjPropDefine.PropFunctionState, 0L));
        // With zero, the bits of all functions are off, so the dot disappears although the item is
        // still there.
        Assert.Empty(ShownDots());
        ChangePlayer(player => player.Set(ObjPropDefine.PropFunctionState, long.MaxValue));

        // Two partners with a common bond, an item for a level, and a free helper slot.
        ChangePlayer(player =>
        {
            Bag.TakeItems(player, "Item9020001", 1);
            ServerPartners.GivePartner(player, Lin);
            ServerPartners.GivePartner(player, Reed);
            Bag.Add(player, "Item9010001", 1);
            player.Record("pet_array_rec").Clear();
        });
        // The array was cleared because partners in it can't help, and the helper dot needs a free
        // one. The visit item was taken away so that it can't be the cause of the general dot.
        Assert.Equal(
            [Kind.PartnerRedPointTipper, Kind.PartnerLevelRedPointTipper, Kind.PartnerHelpRedPointTipper, Kind.PartnerBondRedPointTipper],
            ShownDots());
        Companions.OnLogicRequestPartnerLevelUp(Lin);
        Companions.OnLogicRequestPartnerHelpOn(1, Lin);
        Companions.OnLogicRequestPartnerHelpOn(2, Reed);
        Companions.OnLoginRequestActivePartnerBond("Bond001");
        WaitUntil(() => Companions.partnerBondRecordData.GetPartnerBondItem("Bond001")?.BondState == BondState.BOND_STATE_ACTIVED);
        // Each cause is now gone: the level item is spent, both partners help, and the bond is
        // active.
        Assert.Empty(ShownDots());

        ChangePlayer(player => player.Record("pet_state_rec").Set(0, 2, 30L));
        Assert.Equal([Kind.PartnerRedPointTipper, Kind.PartnerStarRedPointTipper], ShownDots());

        static Kind[] ShownDots()
        {
            // The dots are brought up to date first, since changes to the player alone don't do it
            // here.
            UpdateRedDots();
            // Looks at seven consecutive kinds and returns them in enum order, so expected lists
            // must use that order. A kind without a tipper counts as not shown.
            return [.. Enumerable.Range((int)Kind.PartnerRedPointTipper, 7)
                .Select(kind => (Kind)kind)
                .Where(kind => RedPointTiperManager.GetRedPointTipper(kind)?.ShowRed == true)];
        }
    }

    [Fact]
    public void OneSkillScalesWithThePlayersLevel()
    {
        // The text depends on the role's level, so it is fixed at 10, for which the placeholder
        // becomes 48. No partner is needed.
        ChangePlayer(player => player.Set(ObjPropDefine.PropLevel, 10));
        Assert.Equal("48 for all", PartnerTexts.ShowSkillDesForPrincess("{0} for all", 1));
    }

    /// <summary>
    /// The first two rows fit one gold for each full five seconds plus one: 12 gives 2 + 1 = 3, and
    /// 295 gives 59 + 1 = 60. For 200 seconds this would be 41, but the limit of 20 applies. A
    /// limit of 0 still costs 1, and exactly 300 seconds is expected to cost 1.
    /// </summary>
    [Theory]
    [InlineData(12, 20, 3)]
    [InlineData(295, 100, 60)]
    [InlineData(300, 20, 1)]
    [InlineData(200, 20, 20)]
    [InlineData(200, 0, 1)]
    public void GoldEndsACooldown(int seconds, int maxPrice, int price) =>
        Assert.Equal(price, new PartnerMainTpl { clearDCD = maxPrice }.CooldownPrice(seconds));

    /// <summary>
    /// Each call adds its items and 100,000 copper to what the player already has, so calling it
    /// twice in a test adds up.
    /// </summary>
    private void Prepare(params (string Item, int Count)[] items) => ChangePlayer(player =>
    {
        player.Set(ObjPropDefine.PropLevel, 12);
        // Sets one bit and keeps the others: a state of 5 with bit 3 added becomes 13. The shift
        // uses 1L because the state is a long, and an int would wrap for bits from 32 on.
        player.Set(ObjPropDefine.PropFunctionState, player.Get(ObjPropDefine.PropFunctionState, 0L) | 1L << (int)FuncType.Partner);
        Purse.Change(player, Currency.Copper, 100_000);
        foreach (var (item, count) in items)
            Bag.Add(player, item, count);
    });

    private void Open(string partner, PartnerPanel.SubPanelType page)
    {
        // The partner is chosen before the page, because the partner decides whether a page can be
        // opened at all.
        UIManager.CreatePanel<PartnerPanel>(window =>
        {
            window.ExcuteChoosePartnerCallBack(partner);
            window.OpenSubPanel(page);
        });
        FinishLoading();
    }
}
