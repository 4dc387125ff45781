/*
 * Tests the bag, item tips, item cells and the windows for equipment and amounts against a role of
 * the local server. A test usually changes the server's player with ChangePlayer, lets the client
 * catch up with FinishLoading or WaitUntil, and then looks at the client's data views or at the
 * nodes of a window. Slots are addressed by number: slot 1 of the bag holds tea at the start, and
 * slot 30 serves as a free place. Helpers inside the tests open windows or read values where a
 * step is repeated.
 */
using System.Linq;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Role;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.World;
using ServerBag = Orrin.LocalServer.Features.Shared.Bag;

namespace Orrin.Client.Tests.Character;

/// <summary>The bag and windows about its items, with a role of the local server.</summary>
public sealed class BagWindowTests : RoleFixture
{
    /// <summary>
    /// The client's view of the bag, which follows the server's container after a change.
    /// </summary>
    private static PackageDataView Items => View<PackageDataView>();

    [Fact]
    public void AnItemTipOnlyClosesWhenItsItemIsRemoved()
    {
        PackDataViewBaseItem tea = Items.GetListByItemId("Item1010001")[0], stone = Items.GetListByItemId("Item2010001")[0];
        ShowTip.ShowItemTip(stone.itemInfo, ShowTip.OpenType.Package, stone.index, setLeft: false, showBG: true);
        FinishLoading();
        // The tip was opened for the stone's old slot. It has to follow the item to slot 30 and
        // not take the emptied slot for a removal.
        ChangePlayer(player => BagOf(player).Move(stone.index, BagOf(player), 30));
        // Removing another item must leave the tip open as well.
        ChangePlayer(player => BagOf(player).Remove(tea.index));
        FinishLoading();
        Assert.True(UIManager.HasPanel<ItemTipPanel>());
        ChangePlayer(player => BagOf(player).Remove(30));
        FinishLoading();
        Assert.False(UIManager.HasPanel<ItemTipPanel>());
    }

    /// <summary>Windows share a pool of item cells.</summary>
    [Fact]
    public void ARecycledCellShowsNothingOfItsLastUse()
    {
        ItemInfo tea = UtilsProp.GetItemInfo("Item1010001", 0)!;
        NormalItem? cell = UIManager.CreateNormalItem(tea, 3);
        // Taken before anything else is set, as the state to which a reused cell must return.
        string initial = Describe(cell!.Node);

        // Sets as many options as possible to values that differ from a plain cell, since only
        // what was changed here can be found to be left over.
        cell.Open(new NormalItem.NormalItemParam
        {
            itemInfo = UtilsProp.GetItemInfo("Item2010001", 0), name = "name", num = 7, battleAbility = 5, needCount = 3, strengthLv = 5,
            ratio = 0.5f, showTip = true, showLink = true, bTrade = true, showToggle = true, isChoosedToggle = true,
            btnAction = static () => { },
        });
        // These parts are changed directly, past Open, as windows may do with a cell they hold.
        cell.imglock.Active = cell.redPoint.Active = cell.gemLock.Active = true;
        cell.Node.GetComponent<OpacityGroup>()!.Opacity = 0.5f;
        cell.chooseToggle.Changed.Add(static _ => { });
        // Makes sure that Describe notices the changes at all; otherwise the last comparison would
        // prove nothing.
        Assert.NotEqual(initial, Describe(cell.Node));
        // Kept separately because Recycle takes the cell variable by reference.
        Node node = cell.Node;
        NormalItem.Recycle(ref cell);
        // The pool must hand out the same node, or the comparison below would be about a fresh
        // cell.
        Assert.Same(node, UIManager.CreateNormalItem(tea, 3)!.Node);
        Assert.Equal(initial, Describe(node));
    }

    /// <summary>
    /// Writes a node and its descendants as text: name, content, sprite, opacity and number of
    /// click handlers. Two cells are compared by comparing these texts.
    /// </summary>
    private static string Describe(Node node)
    {
        // What is hidden cannot be seen, so an inactive node counts as nothing, together with
        // everything below it.
        if (!node.Active)
            return "";
        string text = $"{node.Name} {node.GetComponent<Text>().OrNull()?.Content} {node.GetComponent<UISprite>().OrNull()?.spriteName}"
            + $" {node.GetComponent<OpacityGroup>().OrNull()?.Opacity} {node.GetComponent<Button>().OrNull()?.Clicked.Count}\n";
        return text + string.Concat(Enumerable.Range(0, node.ChildCount).Select(child => Describe(node.GetChild(child))));
    }

    /// <summary>The second source needs level 20.</summary>
    [Fact]
    public void AnItemTipOnlyLinksToSourcesForTheRolesLevel()
    {
        // The sources are changed on a copy so that the item's own data keeps its list.
        ItemInfo notes = UtilsProp.GetItemInfo("Item3120001", 0)!.Copy();
        notes.SourceList = "link_market:1,link_mall:20";
        // Level 12 lies between the 1 and the 20 that the two sources ask for.
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 12));
        UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(notes, withTip: true));
        FinishLoading();
        Node sources = NodeOf(nameof(ItemTipPanel))!.FindBelow("Scroll View")!.FindChild("Content")!;
        // The lines stand in the order of the source list. Both exist, but only the first has an
        // active button.
        Assert.Equal([true, false], Enumerable.Range(0, 2).Select(line => sources.GetChild(line).Find("Button")!.Active));
    }

    [Fact]
    public void ASelectedItemIsTakenOutAfterItWasMoved()
    {
        TempPackageDataView temporaryBag = View<TempPackageDataView>();
        // Remembered before the move, as the item that must not remain in the temporary box.
        string tea = Items.GetPackItemByIndex(1)!.itemInfo!.strID;
        ChangePlayer(static player =>
        {
            BagOf(player).Move(1, player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX), 1);
            BagOf(player).Move(2, player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX), 2);
        });
        UIManager.CreatePanel<TempPackagePanel>();
        FinishLoading();
        // The last cell shows the tea from slot 1; the final check depends on this.
        NodeOf(nameof(TempPackagePanel))!.FindBelow("ScrollView")!.GetComponent<RecyclingList>()!.Cells[^1]
            .GetComponent<NormalItem>()!.chooseToggle.IsOn = true;
        ChangePlayer(static player =>
        {
            // The tea goes to slot 5 first, which frees slot 1 for the other item. A selection
            // remembered by slot would now take out the wrong one.
            var box = player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX);
            box.Move(1, box, 5);
            box.Move(2, box, 1);
        });
        FinishLoading();
        Click(nameof(TempPackagePanel), "TakeOutBtn");
        // Taking out is a request to the server, so the view is only right after its answer.
        WaitUntil(() => temporaryBag.mPackItems.Count == 1);
        // The other item is left in slot 1. Had it been taken instead, the tea would remain in
        // slot 5.
        Assert.NotEqual(tea, temporaryBag.mPackItems[1].itemInfo!.strID);
    }

    [Fact]
    public void WorseEquipmentIsNotOfferedOnceTheBestIsWorn()
    {
        MakeRoleReady();
        UIManager.CreatePanel<CharacterMainPanel>();
        FinishLoading();
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 20);
            // Two pieces of the same equipment that differ in the last argument, so that one is
            // better than the other.
            ServerBag.Add(player, "Equip1120101", 1, 1);
            ServerBag.Add(player, "Equip1120101", 1, 4);
        });
        PackDataViewBaseItem best = Items.GetCertainKindOfItems(ItemInfoType.Equip).Values.MaxBy(static item => item.battleAbility)!;
        Forge.OnLogicDressEquip(best, 1);
        // The unique id tells the two pieces apart, which their shared item id could not.
        WaitUntil(() => RoleEquipmentInfo.GetEquipDataByIndex(1)?.uniqueId == best.uniqueId);
        Click(nameof(CharacterMainPanel), "ClosedBtn");
        FinishLoading();
        // The weaker piece is still in the bag, so an empty dictionary means that it was
        // considered and not offered.
        Assert.Empty(Items.fastEquipDic);
    }

    /// <summary>Strengthening improves equipment of a higher quality more than plain equipment with good attributes.</summary>
    [Fact]
    public void EquipmentThatReducesThePowerIsNotOffered()
    {
        (string Property, object Value)[] plain = Describe("Equip1120101", 1, "220:29"), fine = Describe("Equip1120201", 2, "");
        // Filled inside the change of the player, where the server's power can be measured, and
        // checked afterwards.
        int[] powers = [];
        ChangePlayer(player =>
        {
            player.Set(ObjPropDefine.PropLevel, 20);
            // Must be in place before the powers are measured, because the strengthening is what
            // turns the comparison round.
            player.Record(DataViewRecordNameDefine.EquStrengthenRecordId).Put(1, 20, "", 0, "", "", "", "");
            // The order matters: the second call leaves the fine equipment worn, which is the
            // state the rest of the test needs.
            powers = [PowerWith(player, plain), PowerWith(player, fine)];
            BagOf(player).Put(30, plain);
        });
        MakeRoleReady();
        // These two checks secure the premise: the plain piece has the higher value of its own,
        // yet the role is weaker with it. Only then does the last check show that the role's power
        // decides.
        Assert.True(powers[0] < powers[1]);
        Assert.True(Items.GetPackItemByIndex(30)!.battleAbility > RoleEquipmentInfo.GetEquipDataByIndex(1)!.battleAbility);
        Assert.False(Items.fastEquipDic.ContainsKey(1));

        // Takes the properties of a new item and replaces the value of AddPackageModify, leaving
        // the others as they are.
        static (string Property, object Value)[] Describe(string id, int quality, string values) =>
            [.. ServerBag.NewItemProperties(id, 1, quality)
                .Select(entry => entry.Property == "AddPackageModify" ? (entry.Property, values) : entry)];

        // Returns the role's power with the given equipment in slot 1. It is not taken off again,
        // and UpdateLook has to run before the power is read.
        static int PowerWith(Player player, (string Property, object Value)[] equipment)
        {
            EquipmentOf(player).Put(1, equipment);
            WornEquipment.UpdateLook(player);
            return player.Power;
        }
    }

    /// <summary>Explanations are found by the attribute's name. This test has loaded no texts, so the window shows the keys.</summary>
    [Fact]
    public void EachAttributeIsExplained()
    {
        const string List = "AllPanel/Right/CharacterPanel/PropBG/";
        // Read from the authored tables directly, so the keys can be checked although the client
        // has no texts loaded.
        UiStringData texts = new TableSource(AuthoredTables.Content).Get<UiStringData>();
        UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowTab(CharacterTab.InfoTab));
        FinishLoading();
        Node window = NodeOf(nameof(CharacterMainPanel))!;
        foreach (string group in (string[])[List + "Main", List + "SpecialProp"])
            foreach (Node line in window.FindChild(group)!.Children)
            {
                // Lines are clicked by their names in the window, so a line added to either group
                // is tested without a change here.
                Click(nameof(CharacterMainPanel), $"{group}/{line.Name}");
                string description = window.FindChild(List + "PopUp/BG/Desc")!.GetComponent<Text>()!.Content;
                Assert.True(texts.HasKey(description), $"{line.Name}: {description}");
                // A click on the explanation itself dismisses it before the next line is clicked.
                Click(nameof(CharacterMainPanel), List + "PopUp");
            }
    }

    /// <summary>Gems and souls for equipment have no text of their own.</summary>
    [Fact]
    public void GemsAndSoulsDescribeTheirAttributes()
    {
        // Souls without an equipment type are left out, since the test is about those for
        // equipment.
        IEnumerable<ItemInfo> items =
            [.. Rows<JewelData>(), .. Rows<EnchantingData>().OfType<EnchantingInfo>().Where(static soul => soul.strEquipType.Length > 0)];
        // A plus sign is taken as the mark of a listed attribute, such as an amount that is added.
        Assert.DoesNotContain(items, static item => !UtilsProp.GetDescription(item).Contains('+', StringComparison.Ordinal));

        static IEnumerable<ItemInfo> Rows<T>() where T : TemplateData => TemplateManager.GetTemplateData<T>()!.GetAll().Cast<ItemInfo>();
    }

    [Fact]
    public void TheTipComparesWithTheWornEquipment()
    {
        PackDataViewBaseItem weapon = Items.mPackItems.Values.First(item => item.itemInfo is EquipItemInfo);
        Open(weapon);
        // Opened twice, so that the tip is also tested when it is filled again while already open.
        Open(weapon);
        // The mark belongs to the item from the bag and not to the worn one beside it.
        Assert.False(Tip("AllPanel/Worn/MaskBG/Mid/ItemInfo/Better")!.Active);
        Assert.True(Tip("AllPanel/TipObject/MaskBG/Mid/ItemInfo/Better")!.Active);

        // The same item again, now with nothing to compare it with.
        ChangePlayer(player => EquipmentOf(player).Remove(1));
        Open(weapon);
        Assert.Null(Tip("AllPanel/Worn"));
        Assert.False(Tip("AllPanel/TipObject/MaskBG/Mid/ItemInfo/Better")!.Active);
        // After three openings the grid must hold exactly 3 children; entries left from earlier
        // ones would show up here.
        Assert.Equal(3, Tip("AllPanel/TipObject/MaskBG/Top/Grid")!.ChildCount);

        void Open(PackDataViewBaseItem item)
        {
            ShowTip.ShowItemTip(item.itemInfo, ShowTip.OpenType.Package, item.index, setLeft: false, showBG: true);
            FinishLoading();
        }

        // Returns null when the path does not exist, which is how the missing worn half is
        // recognised.
        static Node? Tip(string path) => NodeOf(nameof(EquipTipPanel)).FindChild(path);
    }

    [Fact]
    public void AmountsStayWithinTheStack()
    {
        ChangePlayer(player => BagOf(player)[1]!.Set("Amount", 80));
        PackDataViewBaseItem tea = Items.GetPackItemByIndex(1)!;
        UIManager.CreatePanel<MUsePanel>(window => window.MUseItem(tea));
        FinishLoading();
        // With 80 in the stack the window for using items starts at 50.
        Assert.Equal("50", Amount());

        // The amount can be typed without a click.
        World.Input.Add(new(InputKind.Text) { Text = "60" });
        // A step of no length handles the input without letting time pass.
        World.Step(0);
        Assert.Equal("60", Amount());
        // A typed 60 stands, but the next button brings it back to at most 50. The M buttons
        // change the amount by 10, the others by 1, and 9 less 10 stops at 1.
        foreach (var (button, amount) in new[] { ("PlusM", "50"), ("MinusM", "40"), ("Minus", "39"), ("MinusM", "29"), ("MinusM", "19"),
            ("MinusM", "9"), ("MinusM", "1"), ("Minus", "1"), ("Plus", "2") })
        {
            Click(nameof(MUsePanel), "UseItemBg/" + button);
            Assert.Equal(amount, Amount());
        }

        UIManager.CreatePanel<MUsePanel>(window => window.SellItem(tea));
        FinishLoading();
        // Selling starts with the whole stack of 80. The price of 400 is 5 for each.
        Assert.Equal(("80", "400"), (Amount(), TextOf(nameof(MUsePanel), "UseItemBg/Sell/Text")));

        // Enter confirms the amount where it is typed, but not the question that follows.
        Click(nameof(MUsePanel), "UseItemBg/InputField");
        PressKey(Key.Enter);
        FinishLoading();
        // The prompt must still be open: the key press that confirmed the amount may not answer it
        // as well.
        Assert.True(UIManager.HasPanel<SystemPrompt>());

        static string Amount() => NodeOf(nameof(MUsePanel)).FindChild("UseItemBg/InputField")!.GetComponent<InputField>()!.Text;
    }

    [Fact]
    public void TheBagIsUpdatedWithEveryFilter()
    {
        UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowTab(CharacterTab.BagTab));
        FinishLoading();
        var list = NodeOf(nameof(CharacterMainPanel)).FindChild("BgPanel/ScrollView")!.GetComponent<RecyclingList>()!;
        // Without a filter the list has 100 entries, however many items there are; with one it
        // counts the matching items.
        Assert.Equal(100, list.Count);
        Click(nameof(CharacterMainPanel), "TabGrid/Material");
        int gems = Items.mPackItems.Values.Count(item => item.itemInfo is JewelItemInfo);
        Assert.Equal(gems, list.Count);
        // The material filter is still chosen, so the new gem must appear in the filtered list.
        ChangePlayer(player => BagOf(player).Put(30, LocalServer.Features.Shared.Bag.NewItemProperties("Jewel20301", 1, 1)));
        FinishLoading();
        Assert.Equal(gems + 1, list.Count);

        // Again, after it was hidden.
        UIManager.HidePanel(UIManager.GetPanelScript<CharacterMainPanel>());
        // Hiding gives the cells back, so the list has to create its content again when shown.
        Assert.Empty(list.Cells);
        UIManager.CreatePanel<CharacterMainPanel>(window => window.ShowTab(CharacterTab.BagTab));
        FinishLoading();
        // Back at 100, so the filter from before does not survive the reopening.
        Assert.Equal(100, list.Count);
    }
}
