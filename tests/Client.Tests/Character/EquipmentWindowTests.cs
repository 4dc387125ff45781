/*
 * Runs the equipment, forge and compose windows with a role of the local server. A test usually
 * prepares the role through ChangePlayer, opens a window, clicks its nodes by path, and waits
 * until the server's answer has reached the client's data. It then checks that data, the nodes
 * that are shown, or both. The window and the role's data outlive a single step, so the steps
 * within a test depend on their order. The helpers at the end add the common start of the paths
 * and let loading finish after a click.
 */
using System.Linq;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Shop;
using Orrin.Client.Role;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;
using EquipPanelTab = Orrin.Client.Features.Character.CharacterMainPanel.EquipPanelTab;
using ServerBag = Orrin.LocalServer.Features.Shared.Bag;

namespace Orrin.Client.Tests.Character;

/// <summary>Forging and upgrading equipment, with a role of the local server.</summary>
public sealed class EquipmentWindowTests : RoleFixture
{
    private const string Window = nameof(CharacterMainPanel);

    /// <summary>
    /// Slot 1 is read again at each access, so after a change of weapon this gives the new piece. A
    /// value needed for a comparison has to be copied before the step that changes it.
    /// </summary>
    private static PackDataViewEquipmentItem Weapon => RoleEquipmentInfo.GetEquipDataByIndex(1)!;

    /// <summary>
    /// Each step works on what the one before it left in slot 1: the forged weapon is worn, then
    /// the slot and the weapon are upgraded tab by tab.
    /// </summary>
    [Fact]
    public void AWeaponIsForgedAndUpgradedInAllWays()
    {
        // Level, money and materials are set before the window opens, so that the chain of steps
        // isn't stopped by a missing one.
        ChangePlayer(player =>
        {
            player.Set(ObjPropDefine.PropLevel, 30);
            Purse.Change(player, Currency.Copper, 2_000_000);
            Purse.Change(player, Currency.Smelt, 500);
            foreach (var (id, count) in new[] { ("Item2030001", 1), ("Item2020001", 20), ("Item2020002", 9), ("Item2010001", 400),
                ("Item2020003", 9), ("Item2020005", 3) })
                ServerBag.Add(player, id, count);
        });

        // A drawing links to the weapon that it creates, not to the best one for the role's level.
        Role.GoToEvent(null, "EquipPanel", "Item2030001", $"{(int)EquipPanelTab.Cast}");
        FinishLoading();
        ClickAndWaitUntil("CastBottom/CastPart/CastBtn", static () => View<PackageDataView>().GetListByItemId("Equip1120501").Count == 1);
        PackDataViewBaseItem forged = View<PackageDataView>().GetListByItemId("Equip1120501")[0];
        // The power is copied while the old weapon is still worn. After the change, Weapon would
        // give the forged piece and the comparison would say nothing.
        int oldPower = Weapon.battleAbility;
        Assert.True(forged.battleAbility > oldPower);

        // The wait compares unique ids, because an item id names a kind of piece and not this very
        // one.
        Forge.OnLogicDressEquip(forged, 1);
        WaitUntil(() => Weapon?.uniqueId == forged.uniqueId);
        OpenTab("Strengthen");
        // One click makes up to five steps, so two clicks reach level 10. The second must wait for
        // the first result, as it continues from the level reached.
        ClickAndWaitUntil("StrengthenBottom/StrengthenPart/Step/StrengthenFive",
            static () => RoleEquipmentInfo.GetEquipBoxLvByIndex(1) >= 5);
        ClickAndWaitUntil("StrengthenBottom/StrengthenPart/Step/StrengthenFive",
            static () => RoleEquipmentInfo.GetEquipBoxLvByIndex(1) >= 10);

        OpenTab("GemMount");
        // The pattern needs exactly four sockets: the first two filled in this order, the others
        // empty texts.
        ClickAndWaitUntil("GemMountBottom/GemMountPart/ReplaceBtn",
            static () => RoleEquipmentInfo.GetBoxGemList(1) is ["Jewel20101", "Jewel20201", "", ""]);

        OpenTab("Enchant");
        // The soul has to be in the slot before PerfusePart can be used, so its id is awaited
        // first. A single click on perfuseBtn must then bring the count to exactly 10.
        ClickAndWaitUntil("EnchantingBottom/EnchantingPart/NoneEnchantPart/EnchantBtn",
            static () => RoleEquipmentInfo.GetEnchantingIdByIndex(1) == "Soul1101");
        ClickAndWaitUntil("EnchantingBottom/EnchantingPart/PerfusePart/perfuseBtn",
            static () => RoleEquipmentInfo.GetEnchantingCountByIndex(1) == 10);

        // The player must keep or drop the result before another tab opens.
        OpenTab("Refine");
        // Refining only creates a pending result, and the weapon keeps its attributes until the
        // prompt is confirmed. This copy shows later that they were replaced.
        string before = RefinedAttributes();
        ClickAndWaitUntil("RefineBottom/RefinePart/Top/Refine", static () => Forge.Refined.IsFor(1));
        OpenTab("StarUpgrade");
        // The click on another tab must leave the refining tab in place and open the prompt
        // instead.
        Assert.True(Shows("RefineBottom") && UIManager.HasPanel<SystemPrompt>());
        Click(nameof(SystemPrompt), "sure");
        WaitUntil(() => RefinedAttributes() != before);
        FinishLoading();
        // The first click on this tab was held back by the prompt and isn't repeated by the
        // window, so the tab is clicked again.
        OpenTab("StarUpgrade");
        Assert.True(Shows("StarUpgradeBottom"));
        ClickAndWaitUntil("StarUpgradeBottom/StarUpgradePart/Bottom/StarUpgradeBtn",
            static () => ((EquipItemInfo)Weapon.itemInfo!).StarLevel == 1);
    }

    /// <summary>
    /// A result of recasting belongs to the slot it was requested for, whichever slot is selected
    /// when it arrives.
    /// </summary>
    [Fact]
    public void ALateResultIsOnlyShownForItsSlot()
    {
        ChangePlayer(player =>
        {
            Purse.Change(player, Currency.Copper, 100_000);
            ServerBag.Add(player, "Item2020004", 9);
            // Both slots get a piece whose properties are the server's usual ones, except that
            // AddPackageModify is replaced by two fixed pairs of id and amount. So both pieces
            // have attributes to recast, without chance.
            foreach (int slot in new[] { 1, 2 })
                EquipmentOf(player).Put(slot, [.. ServerBag.NewItemProperties(slot == 1 ? "Equip1120401" : "Equip0220401", 1, 4)
                    .Select(property => property.Property == "AddPackageModify" ? (property.Property, "220:20,320:20") : property)]);
        });
        Open(1, EquipPanelTab.Recast);
        // A plain Click is used here, since ClickAndWaitUntil would wait for the result while slot
        // 1 is still selected.
        Click(Window, "RecastBottom/RecastPart/Bottom/RecastBtn");
        Open(2, EquipPanelTab.Recast);
        // The result for slot 1 is there now, but slot 2 is selected, so its Save button must stay
        // hidden until slot 1 is opened again.
        WaitUntil(static () => Forge.Recasted.IsFor(1));
        FinishLoading();
        Assert.False(Shows("RecastBottom/RecastPart/Bottom/Save"));
        Open(1, EquipPanelTab.Recast);
        Assert.True(Shows("RecastBottom/RecastPart/Bottom/Save"));

        // The result stays when the window is reopened, in the next scene and after a restart. It is removed with the equipment.
        UIManager.HidePanel<CharacterMainPanel>();
        // No slot or tab is passed, so the window itself must return to slot 1 and to recasting.
        UIManager.CreatePanel<CharacterMainPanel>();
        FinishLoading();
        Assert.True(Shows("RecastBottom/RecastPart/Bottom/Save"));
        // Three ways to go on with a new role: nothing else happens, the session ends, or the role
        // is renamed and the session ends. The result must be found again after each one.
        foreach (Action end in (Action[])[static () => { }, Session.End, RenameAndEndSession])
        {
            UIManager.HidePanel<CharacterMainPanel>();
            end();
            ReplaceRole();
            Open(1, EquipPanelTab.Recast);
            Assert.True(Shows("RecastBottom/RecastPart/Bottom/Save"));
        }
        // With the piece gone from slot 1, recasting and gems have nothing to work on, and both
        // tabs show their part for an empty slot.
        ChangePlayer(player => EquipmentOf(player).Remove(1));
        FinishLoading();
        Assert.True(Shows("RecastBottom/NotRecastPart"));
        OpenTab("GemMount");
        Assert.True(Shows("GemMountBottom/NoGemMountPart"));
    }

    /// <summary>
    /// Strengthening belongs to the slot and not to the piece, so its part is shown even though
    /// slot 1 is empty.
    /// </summary>
    [Fact]
    public void TheRoleIsShownAgainAfterTheEquipmentWasClosed()
    {
        ChangePlayer(static player => EquipmentOf(player).Remove(1));
        UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowEquipTab(EquipPanelTab.Strengthen));
        FinishLoading();
        Assert.True(Shows("StrengthenBottom/StrengthenPart"));

        UIManager.HidePanel<CharacterMainPanel>();
        // Opened without ShowEquipTab, the window must come back with the tab it had. Only the
        // Closed button leads to the role's properties.
        UIManager.CreatePanel<CharacterMainPanel>();
        FinishLoading();
        Assert.True(Shows("StrengthenBottom/StrengthenPart"));
        Click(Window, "EquipBottom/Closed");
        Wait(1);
        Assert.True(NodeOf(Window)!.FindChild("CharacterPanel/PropertyPanelMid")!.ActiveInTree);
    }

    [Fact]
    public void TheEquipmentOpensAtAPossibleUpgrade()
    {
        ChangePlayer(static player =>
        {
            // -1 sets all 64 bits of the function state, so no upgrade is left out because its
            // function isn't open.
            player.Set(ObjPropDefine.PropFunctionState, -1L);
            player.Set(ObjPropDefine.PropLevel, 20);
            // Strengthening uses up Item2010001. Without it the gems are the upgrade that is
            // possible, and the window has to open there.
            ServerBag.TakeItems(player, "Item2010001", 60);
        });
        MakeRoleReady();
        // The red dots are updated after the role has changed and before the window opens, here
        // and again below, so that the choice rests on the current bag.
        UpdateRedDots();
        UIManager.CreatePanel<CharacterMainPanel>(static window => window.ShowUpgrades());
        FinishLoading();
        Assert.True(Shows("GemMountBottom/GemMountPart"));

        // The weapon needs no more gems, but the equipment of other slots does.
        ClickAndWaitUntil("GemMountBottom/GemMountPart/ReplaceBtn", static () => RoleEquipmentInfo.GetBoxGemList(1)[0].Length > 0);
        ChangePlayer(static player => ServerBag.Add(player, "Jewel20101", 1));
        UpdateRedDots();
        Role.GoToEvent(null, "EquipPanel", "", $"{(int)EquipPanelTab.GemMount}");
        FinishLoading();
        // Slot 1 has its gems by now, so the gem added to the bag has to lead to slot 2.
        Assert.Equal(2, NodeOf(Window)!.FindChild("AllPanel/Right/EquipPanel")!.GetComponent<EquipPart>()!.mSelectedEquipIndex);
    }

    /// <summary>This test has loaded no texts, so the window shows the keys.</summary>
    [Fact]
    public void TheButtonForSeveralStepsSaysHowManyArePossible()
    {
        const string weapon = "Equip1120201";
        // The level is set three below the highest one. If that were 20, the slot would start at
        // 17, and the button for five steps could only offer 3, hence the key that ends in Times3.
        int most = Forge.GetEquipStrenMaxLv(weapon, 2);
        ChangePlayer(player =>
        {
            EquipmentOf(player).Put(1, ServerBag.NewItemProperties(weapon, 1, 2));
            var slots = player.Record(DataViewRecordNameDefine.EquStrengthenRecordId);
            // Find looks for the row with slot 1 in column 0, and Set writes the level into column
            // 1 of that row.
            slots.Set(slots.Find(0, 1), 1, most - 3);
        });
        Open(1, EquipPanelTab.Strengthen);
        Assert.Equal("StrengthenPanel_Times3",
            Find("StrengthenBottom/StrengthenPart/Step/StrengthenFive/Text").GetComponent<Text>()!.Content);
    }

    /// <summary>
    /// Copper and material are both missing, so one click on StrengthenOne leads through two
    /// purchases before the level rises.
    /// </summary>
    [Fact]
    public void AnUpgradeContinuesAfterMissingMaterialsWereBought()
    {
        ChangePlayer(player =>
        {
            EquipmentOf(player).Put(1, ServerBag.NewItemProperties("Equip1120201", 1, 2));
            // Adding the negative balance leaves exactly zero: with 20,000 copper, the change is
            // -20,000.
            Purse.Change(player, Currency.Copper, -Purse.BalanceOf(player, Currency.Copper));
            ServerBag.TakeItems(player, "Item2010001", 60);
        });
        Shops.OnCommerceList(0);
        // The shop's goods come from the server, so the list must be filled before a purchase
        // depends on it.
        WaitUntil(static () => Role.Get<Shops>().commerceInfos.Count > 0);
        Open(1, EquipPanelTab.Strengthen);
        // The condition is true at once, because the level can't rise yet. Only the cooldown and
        // the loading of the exchange window are awaited.
        ClickAndWaitUntil("StrengthenBottom/StrengthenPart/Step/StrengthenOne", static () => true);
        Click(nameof(ExchangePanel), "BG/btnBuy");
        WaitUntil(() =>
        {
            // Loading has to go on inside the condition: the shop window is only created after the
            // exchange was answered, at a time the test doesn't know.
            FinishLoading();
            return UIManager.HasPanel<FastShopPanel>();
        });
        Click(nameof(FastShopPanel), "btnBuy");
        // StrengthenOne isn't clicked a second time. The level must rise because the window
        // continues the step after the purchase.
        WaitUntil(static () => RoleEquipmentInfo.GetEquipBoxLvByIndex(1) > 0);
        FinishLoading();
        Assert.False(UIManager.HasPanel<FastShopPanel>() || UIManager.HasPanel<ExchangePanel>());
    }

    [Fact]
    public void OldEquipmentIsSmeltedAndGemsAreComposed()
    {
        static int CountOf(string id) => View<PackageDataView>().GetPackItemCountByItemId(id);

        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 20));
        UIManager.CreatePanel<ForgePanel>();
        FinishLoading();

        // The first row is a better weapon than the worn one, so it isn't selected by default. A click on its picture toggles the row.
        Click(nameof(ForgePanel), "Top/ItemPoint0");
        FinishLoading();
        Node row = NodeOf(nameof(ForgePanel))!.FindBelow("ForgePanelSelectItem(Clone)")!;
        Area picture = row.FindBelow("ItemPic")!.Area!;
        // The last round leaves the row chosen, which the smelting below needs. An even number of
        // clicks would leave the furnace without this piece.
        foreach (bool isChosen in (bool[])[true, false, true])
        {
            ClickAt(picture.ToScreen(picture.Rect.Centre));
            Assert.Equal(isChosen, row.FindChild("Button")!.GetComponent<Button>()!.IsChosen);
        }
        Click(nameof(ForgePanel), "SelectEquipPanel/Button");
        FinishLoading();
        Click(nameof(ForgePanel), "Bottom/NormalBtn");
        FinishLoading();
        Click(nameof(SystemPrompt), "sure");
        WaitUntil(static () => CountOf("Item2020003") == 1);
        Wait(2);
        Assert.False(NodeOf(nameof(ForgePanel))!.FindChild("Bottom/NormalBtn")!.GetComponent<Button>()!.Usable);
        UIManager.HidePanel<ForgePanel>();

        PackDataViewBaseItem gem = View<PackageDataView>().GetListByItemId("Jewel20101")[0];
        UIManager.CreatePanel<ComposePanel>(window => window.ShowFirst(gem));
        FinishLoading();
        Assert.False(NodeOf(nameof(ComposePanel))!.FindChild("NormalRoot/Right/ComposePanel/Toggle")!.Active);
        Click(nameof(ComposePanel), "allComposeBtn");
        // Three gems make one of the next kind, so two new gems stand for six that were used.
        WaitUntil(static () => CountOf("Jewel20102") == 2);
        FinishLoading();

        // Without gems to compose, the window closes.
        ChangePlayer(static player =>
        {
            // The slots are copied to an array first, because removing items while Items is being
            // read would change the sequence under the loop.
            foreach (int slot in BagOf(player).Items.Select(static item => item.Slot).ToArray())
                BagOf(player).Remove(slot);
        });
        FinishLoading();
        Assert.False(UIManager.HasPanel<ComposePanel>());
        // A window that is opened with nothing to compose must close as well, not only one that
        // runs out of gems.
        UIManager.CreatePanel<ComposePanel>();
        FinishLoading();
        Assert.False(UIManager.HasPanel<ComposePanel>());
    }

    /// <summary>
    /// The furnace must follow the bag, both when the piece disappears and when an outdated choice
    /// is confirmed afterwards.
    /// </summary>
    [Fact]
    public void APieceThatLeavesTheBagLeavesTheFurnace()
    {
        static bool CanSmelt() => NodeOf(nameof(ForgePanel))!.FindChild("Bottom/NormalBtn")!.GetComponent<Button>()!.Usable;

        string worn = Weapon.itemInfo!.strID;
        ChangePlayer(player =>
        {
            player.Set(ObjPropDefine.PropLevel, 20);
            // This piece has the same id as the worn weapon. It is selected by default, so the
            // button can be used as soon as the window is open.
            ServerBag.Add(player, worn, 1);
        });
        UIManager.CreatePanel<ForgePanel>();
        FinishLoading();
        Assert.True(CanSmelt());
        Click(nameof(ForgePanel), "Top/ItemPoint0");
        FinishLoading();
        ChangePlayer(player => ServerBag.TakeItems(player, worn, 1));
        FinishLoading();
        Assert.False(CanSmelt());

        // The open list of pieces still had it.
        Click(nameof(ForgePanel), "SelectEquipPanel/Button");
        // Confirming the list that was opened before the piece was taken must not put it back into
        // the furnace.
        Assert.False(CanSmelt());
    }

    /// <summary>Composing takes two bound gems and an unbound one. This test has loaded no texts, so the window shows the keys.</summary>
    [Fact]
    public void ComposingShowsHowManyBoundAndUnboundGemsItTakes()
    {
        ChangePlayer(static player =>
        {
            // The stack becomes 2 bound gems, and 4 unbound ones are added. Three are needed, so
            // the bound ones aren't enough and two rows appear, one for each kind.
            Item bound = BagOf(player).Items.First(static item => ServerBag.IdOf(item) == "Jewel20101");
            bound.Set("Amount", 2);
            bound.Set("BindStatus", 1);
            ServerBag.Add(player, "Jewel20101", 4);
        });
        PackDataViewBaseItem gem = View<PackageDataView>().GetListByItemId("Jewel20101")[0];
        UIManager.CreatePanel<ComposePanel>(window => window.ShowFirst(gem));
        FinishLoading();
        var rows = new List<ComposeRow>();
        NodeOf(nameof(ComposePanel))!.GetComponentsBelow(rows);
        // The search also returns rows that aren't active, so these are left out before the texts
        // are compared.
        Assert.Equal(["ComposePanel_Used", "ComposePanel_Used"],
            rows.Where(static row => row.Node.ActiveInTree).Select(static row => row.Node.FindBelow("Num")!.GetComponent<Text>()!.Content));
    }

    /// <summary>
    /// Of 10 gems, composing 2 uses 6 and leaves 4. That is enough for only one more, so the field
    /// must fall from 2 to 1.
    /// </summary>
    [Fact]
    public void TheNumberToComposeFollowsTheItemsThatAreLeft()
    {
        ChangePlayer(static player => BagOf(player).Items.First(static item => ServerBag.IdOf(item) == "Jewel20101").Set("Amount", 10));
        PackDataViewBaseItem gem = View<PackageDataView>().GetListByItemId("Jewel20101")[0];
        UIManager.CreatePanel<ComposePanel>(window => window.ShowFirst(gem));
        FinishLoading();
        var number = NodeOf(nameof(ComposePanel))!.FindBelow("InputField")!.GetComponent<InputField>()!;
        number.Text = "2";
        Click(nameof(ComposePanel), "composeBtn");
        WaitUntil(static () => View<PackageDataView>().GetPackItemCountByItemId("Jewel20102") == 2);
        FinishLoading();
        Assert.Equal("1", number.Text);
    }

    [Fact]
    public void ThePreviewOfASoulCanBeToggled()
    {
        Open(1, EquipPanelTab.Enchant);

        // The role's level is too low, so the server would refuse a soul.
        Assert.Equal("EnchantPanel_LevelTip", Find("EnchantingBottom/EnchantingPart/NoneEnchantPart/Tip").GetComponent<Text>()!.Content);
        foreach (bool isPreviewed in (bool[])[true, false, true])
        {
            Click(Window, "EnchantingPart/PreviewBtn");
            FinishLoading();
            // The preview takes the place of the grid, so the grid is active exactly when the
            // preview is off.
            Assert.Equal(!isPreviewed, NodeOf(Window)!.FindChild("AllPanel/Left/Grid")!.Active);
        }
        // The loop ended with the preview on. Changing the tab has to end it and bring the grid
        // back.
        OpenTab("Strengthen");
        Assert.True(NodeOf(Window)!.FindChild("AllPanel/Left/Grid")!.Active);

        // The next scene has a new role.
        ReplaceRole();
        Open(1, EquipPanelTab.Enchant);
        Assert.True(Shows("EnchantingBottom/EnchantingPart/NoneEnchantPart"));
    }

    /// <summary>
    /// The new name is written straight into the client's data, so the change is also reported to
    /// Role by hand. Both come before the end of the session, which then closes under the new name.
    /// </summary>
    private static void RenameAndEndSession()
    {
        var data = Role.mDataObject!;
        data.SetPropWideStr(ObjPropDefine.PropName, "Wren");
        Role.OnPropValueChanged(data, ObjPropDefine.PropName, data.GetGameProps()[ObjPropDefine.PropName]);
        Session.End();
    }

    private static string RefinedAttributes() => ((EquipItemInfo)Weapon.itemInfo!).AddPackageModify;

    /// <summary>
    /// The path is relative to EquipPanel. A wrong path gives null here and only fails where the
    /// caller uses the node.
    /// </summary>
    private static Node Find(string node) => NodeOf(Window)!.FindChild("EquipPanel/" + node)!;

    /// <summary>
    /// ActiveInTree also takes the parents into account, so a part inside a hidden tab doesn't
    /// count as shown.
    /// </summary>
    private static bool Shows(string node) => Find(node).ActiveInTree;

    /// <summary>
    /// This also works while the window is open, where it only changes the slot and the tab.
    /// </summary>
    private void Open(int slot, EquipPanelTab tab)
    {
        UIManager.CreatePanel<CharacterMainPanel>(window => window.OnClickEquip(slot, (int)tab));
        FinishLoading();
    }

    /// <summary>
    /// Takes the name of the button's node, which isn't checked against EquipPanelTab.
    /// </summary>
    private void OpenTab(string tab)
    {
        Click(Window, "EquipBottom/" + tab);
        FinishLoading();
    }

    /// <summary>Clicks a button, and waits for a condition and for the button's cooldown.</summary>
    private void ClickAndWaitUntil(string button, Func<bool> condition)
    {
        // The condition should be false before the click, or the wait ends without proving
        // anything. The cooldown comes after it, so that the next click isn't ignored.
        Click(Window, "EquipPanel/" + button);
        WaitUntil(condition);
        Wait(0.8);
        FinishLoading();
    }
}
