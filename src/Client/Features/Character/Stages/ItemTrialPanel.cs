/*
 * Shows item cells side by side for a check by eye. ItemTrialStage fills the sample bag and
 * creates ItemTrialPanel, whose OnOpen builds two groups: labelled cells in chosen states, and one
 * cell for each different item icon. Both groups end in Put, which loads a common NormalItem cell,
 * opens it with its parameters and places it under a node. The bag must be filled first, because
 * some states take their items from fixed slots of it.
 */
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Character.Stages;

/// <summary>Item cells in several states, and the icons of items.</summary>
public sealed class ItemTrialPanel : PanelLogic
{
    protected override void OnInit() => BindButton("CloseBtn", HideSelf);

    protected override void OnOpen(params object?[] showParams)
    {
        ShowStates();
        ShowPictures();
    }

    /// <summary>
    /// The id must exist in the templates: the result is used without a check for null. Apart from
    /// equipment and bian stones, the returned item is shared with the rest of the client.
    /// </summary>
    private static ItemInfo Item(string id, int quality = 0) => UtilsProp.GetItemInfo(id, quality)!;

    private void ShowStates()
    {
        // Slots 1, 2 and, further down, 17 follow the order of the list in SampleBag. They hold
        // Equip3120301, Equip3601101 and Equip0820501, so moving an entry there changes what these
        // cells show.
        PackDataViewBaseItem better = Instance.Get<PackageDataView>()!.mPackItems[1],
            worse = Instance.Get<PackageDataView>()!.mPackItems[2];
        // Works on a copy, because the template's item is shared: setting IsFrag on it directly
        // would turn the item into a fragment everywhere.
        ItemInfo fragment = Item("Item8050002").Copy();
        fragment.IsFrag = 1;
        Add("Empty", new());
        Add("Stack", new() { itemInfo = Item("Item2010001"), num = 640, showTip = true });
        Add("Money", new() { itemInfo = Item("CapitalCopper"), num = 1_234_567, showTip = true });
        // The flag agrees with the bag, which holds 640 of this item when 12 are needed. The next
        // cell leaves bEnough unset, and the bag has no Item2020002.
        Add("Enough", new() { itemInfo = Item("Item2010001"), needCount = 12, showLink = true, bEnough = true });
        Add("Too few", new() { itemInfo = Item("Item2020002"), needCount = 5, showLink = true });
        Add("Better", new()
        {
            itemInfo = better.itemInfo,
            battleAbility = better.battleAbility,
            btnAction = () => ShowTip.ShowItemTip(better.itemInfo, ShowTip.OpenType.Package, 1, false, true)
        });
        Add("Worse", new()
        {
            itemInfo = worse.itemInfo,
            battleAbility = worse.battleAbility,
            btnAction = () => ShowTip.ShowItemTip(worse.itemInfo, ShowTip.OpenType.Package, 2, false, true)
        });
        Add("Stars", new()
        {
            itemInfo = Instance.Get<PackageDataView>()!.mPackItems[17].itemInfo,
            showStar = true,
            strengthLv = 12,
            showTip = true
        });
        Add("For sale", new() { itemInfo = Item("Jewel20305"), num = 3, bTrade = true, showTip = true });
        Add("Half", new() { itemInfo = Item("Item6010001"), num = 2, ratio = 0.5f });
        Add("Chosen", new() { itemInfo = Item("Item1010002"), num = 5, showToggle = true, isChoosedToggle = true });
        Add("Fragment", new() { itemInfo = fragment, num = 8 });
    }

    private void ShowPictures()
    {
        ItemInfo[] all =
        [
            .. TemplateManager.GetTemplateData<EquipClientData>()!.GetAll(), .. TemplateManager.GetTemplateData<ItemClientData>()!.GetAll(),
            .. TemplateManager.GetTemplateData<JewelData>()!.GetAll(),
            .. TemplateManager.GetTemplateData<EnchantingData>()!.GetAll().Where(soul => soul.iLevel == 1),
        ];
        // Many items share an icon. The first item with a given path represents it, so equipment
        // comes before items, jewels and souls.
        foreach (ItemInfo item in all.DistinctBy(item => UtilsProp.GetItemIconPath(item)))
            Put(new() { itemInfo = item, showTip = true }, Need("Pictures/Content"));
    }

    private void Add(string label, NormalItem.NormalItemParam shown)
    {
        // Each state gets its own copy of the Spare node. The copy is activated explicitly, so
        // Spare itself can stay hidden.
        Node place = Need("Spare").Copy(Need("States"));
        place.Active = true;
        place.FindChild("Label")!.GetComponent<Text>()!.Content = label;
        Put(shown, place.FindChild("Place")!);
    }

    private static void Put(NormalItem.NormalItemParam shown, Node place)
    {
        var cell = UIManager.LoadCommonUIs<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
        // Without a loaded cell the place stays empty, and the remaining cells are still built.
        if (cell == null)
            return;
        cell.Open(shown);
        cell.PutInto(place);
    }
}

public sealed class ItemTrialStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<ItemTrialPanel>();
    }
}
