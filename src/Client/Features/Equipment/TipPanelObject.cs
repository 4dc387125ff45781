/*
 * Fills one equipment tip from pooled rows and item cells. Init shows a known piece and
 * InitForUnKnownEquip a piece with hidden attributes; both begin with Bind, which returns the
 * previous content and prepares the pools. The Show methods then fill one section each through
 * AddRow and AddCell, which record what they take so that Destory can give it back.
 * CompareWithWorn must follow one of the two, because Bind hides its marks. Where a piece is worn,
 * strengthening, gems and enchantment can come from its slot and not from the piece.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Equipment;

/// <summary>The complete description of a piece of equipment.</summary>
[Layout("EquipTipPanel/AllPanel/TipObject")]
public sealed class TipPanelObject : UIBase
{
    private const string GemRow = "EquipTipPanelGemItem";
    private const string FullStar = "ShiStarItem";
    private const string EmptyStar = "KongStarItem";
    private const string PropertyRow = "OtherPropItem";
    private const string BreakDefend = "BreakDefendRate";
    private const int SocketCount = 4;
    private const int MinStarQuality = (int)ItemQuality.Red;

    /// <summary>
    /// Each row is kept with the name of its pool, because Destory must return it to the same one.
    /// </summary>
    private readonly List<(string Pool, Node Row)> _rows = [];
    private readonly List<NormalItem> _cells = [];
    private PackDataViewBaseItem _item = new();

    /// <summary>The height of the tip with its current content.</summary>
    public float Height => Need<Column>("MaskBG").ContentSize.Y;

    /// <summary>
    /// Null if the item isn't equipment, or before a piece is bound. Most sections then stay empty
    /// or hidden.
    /// </summary>
    private EquipItemInfo? Piece => _item.itemInfo as EquipItemInfo;

    /// <summary>
    /// 0 stands for no slot, as for an item that isn't equipment; ShowGems then hides its section.
    /// </summary>
    private int Slot => Piece is { } piece ? UtilsProp.GetEquipPosition(piece.strEquipType) : 0;

    /// <param name="isOnBody">The player wears the piece, so the upgrades of its slot are shown.</param>
    /// <param name="sex">The sex whose icon the piece shows; -1 is the player's.</param>
    public void Init(PackDataViewBaseItem item, bool isOnBody, int sex = -1)
    {
        Bind(item);
        ShowHead(sex);
        ShowStars();
        // Must come before ShowBase, which needs the strengthening level to work out the
        // increases.
        ShowStrengthAndPower(isOnBody, out int strengthened);
        ShowBase(strengthened);
        ShowProperties("MaskBG/Bottom/Other", "MaskBG/Bottom/Other/OtherProps", UtilsProp.GetEquipExtraProp(Piece),
            static property => $"{NameOf(property)} {property.ValueNum}");
        ShowProperties("MaskBG/Bottom/Special", "MaskBG/Bottom/Special/SpecialProps", UtilsProp.GetEquipSpecialProp(Piece),
            static property => LabelTool.RedString(DescribeSpecial(property)));
        ShowGems(isOnBody);
        ShowEnchantment(isOnBody);
    }

    /// <summary>Shows a piece whose extra and special attributes aren't known yet.</summary>
    public void InitForUnKnownEquip(PackDataViewBaseItem item, int sex = -1)
    {
        Bind(item);
        ShowHead(sex);
        // Hides the sections that Init fills and this method doesn't, since the same tip may have
        // shown a known piece before.
        foreach (string part in (ReadOnlySpan<string>)["MaskBG/Mid/StarInfo", "MaskBG/Top/StrLv", "MaskBG/Mid/ItemInfo/lblFighting",
            "MaskBG/Bottom/GemMount", "MaskBG/Bottom/Enchant"])
            Need(part).Active = false;
        ShowBase(strengthened: 0);
        // A single entry without a value, so that both sections stay visible with one row of
        // question marks.
        BasePackInfo[] hidden = [new("???", "")];
        ShowProperties("MaskBG/Bottom/Other", "MaskBG/Bottom/Other/OtherProps", hidden, NameOf);
        ShowProperties("MaskBG/Bottom/Special", "MaskBG/Bottom/Special/SpecialProps", hidden, NameOf);
    }

    /// <summary>Adds buttons for the piece's actions.</summary>
    /// <param name="actions">Actions of an <see cref="ItemButton"/>, in place of the piece's own.</param>
    public void ShowButtons(params string[] actions)
    {
        // Needs a bound item with itemInfo, so call it after Init or InitForUnKnownEquip.
        Need("MaskBG/Top/Grid").Active = _item.itemInfo!.isShowButtonList;
        ShowTip.SetItemBtns(_item, Need("MaskBG/Top/SourceBtn"), Need("MaskBG/Top/Grid"), actions);
    }

    /// <summary>Marks the piece as better if it is stronger than the worn one and the career allows it, otherwise as worse.</summary>
    public void CompareWithWorn()
    {
        // Needs a piece of equipment. Exactly one of the two marks is shown afterwards.
        bool isBetter = RoleEquipmentInfo.IsBetter(Piece!);
        Need("MaskBG/Mid/ItemInfo/Better").Active = isBetter;
        Need("MaskBG/Mid/ItemInfo/Worse").Active = !isBetter;
    }

    public void MarkAsWorn() => Need("MaskBG/Worn").Active = true;

    public void MoveLeft()
    {
        // Moves the tip by its own width, which makes room for a second one: at a width of 300, X
        // becomes -300. The sell price is hidden as well.
        Area tip = Need("MaskBG").Area!;
        tip.AnchoredPosition = tip.AnchoredPosition with { X = -tip.Width };
        Need("MaskBG/Bottom/Sell").Active = false;
    }

    /// <summary>Returns all rows and cells to their pools.</summary>
    public void Destory()
    {
        // Cells go back before rows, because gem cells sit inside gem rows and would otherwise
        // enter the pool with them.
        NormalItem.Recycle(_cells);
        foreach (var (pool, row) in _rows)
            PoolManagerUtils.PushPrefab(pool, row);
        _rows.Clear();
    }

    /// <summary>The career for which a piece is made.</summary>
    internal static string DescribeCareer(EquipItemInfo? piece) => piece is { iClasslimit: >= 1 and <= 3 and var career }
        ? UtilTools.FormatWith(TextManager.GetUIString("EquipTipPanel_Job"), TextManager.GetUIString($"CreateRole_Career_0{career}"))
        : TextManager.GetUIString("EquipTipPanel_AllJobs");

    /// <summary>All special attributes except one are percentages.</summary>
    internal static string DescribeSpecial(BasePackInfo property) =>
        $"{NameOf(property)} {property.ValueNum}{(property.ValueName == "IncreaseSkillLevel" ? "" : "%")}";

    private static string NameOf(BasePackInfo property) => TextManager.GetString(property.ValueName);

    private void Bind(PackDataViewBaseItem item)
    {
        // Returns the content of the previous piece; otherwise its rows and cells would stay
        // beside the new ones.
        Destory();
        _item = item;
        foreach (string mark in (ReadOnlySpan<string>)["Better", "Worse"])
            Need($"MaskBG/Mid/ItemInfo/{mark}").Active = false;
        // The pools take their templates from this layout and must exist before AddRow asks for a
        // row.
        PoolManagerUtils.CreatePrefabPool(GemRow, Node.FindChild("MaskBG/Bottom/GemMount/Gems/GemItem"));
        PoolManagerUtils.CreatePrefabPool(FullStar, Node.FindChild("MaskBG/Mid/StarInfo/Stars/ShiStar"));
        PoolManagerUtils.CreatePrefabPool(EmptyStar, Node.FindChild("MaskBG/Mid/StarInfo/Stars/KongStar"));
        PoolManagerUtils.CreatePrefabPool(PropertyRow, Node.FindChild("MaskBG/Bottom/Other/OtherProps/Prop"));
    }

    private void ShowHead(int sex)
    {
        // Without a role there is no sex or level to compare with, so the head is left as it is.
        if (_item.itemInfo is not { } item || ObjectManager.mRole is not { } role)
            return;
        AddCell(new() { itemInfo = item, sex = sex == -1 ? role.sex : sex }, Need("MaskBG/Mid/ItemInfo/ItemPoint"));
        Need<Text>("MaskBG/Top/Title").Content = UtilsProp.GetColorName(item);
        Need<Text>("MaskBG/Bottom/Sell/Text").Content = $"{item.iSellPrice:N0}";
        Need("MaskBG/Bottom/Sell").Active = item.iSellPrice > 0;
        Need<Text>("MaskBG/Mid/ItemInfo/lblJob").Content = DescribeCareer(Piece);
        string level = UtilTools.FormatWith(TextManager.GetUIString("EquipTipPanel_Lv"), item.iLimitLevel);
        // Red if the player's level is too low for the piece, green if it is enough.
        Need<Text>("MaskBG/Mid/ItemInfo/lblLv").Content = role.mLevel < item.iLimitLevel
            ? LabelTool.RedString(level)
            : LabelTool.GreenString(level);
    }

    private void ShowStars()
    {
        bool hasStars = Piece is { iColorLevel: >= MinStarQuality };
        Need("MaskBG/Mid/StarInfo").Active = hasStars;
        // The number of stars depends on the piece's level limit. Without star data it is 0 and no
        // row is added.
        int maxStars = hasStars ? TemplateManager.GetTemplateData<EquipStarUpgradeData>()?.GetMaxStar(Piece!.iLimitLevel) ?? 0 : 0;
        for (int i = 0; i < maxStars; i++)
            AddRow(i < Piece!.StarLevel ? FullStar : EmptyStar, Need("MaskBG/Mid/StarInfo/Stars"));
    }

    private void ShowStrengthAndPower(bool isOnBody, out int strengthened)
    {
        // Strengthening belongs to the slot while a piece is worn, so the slot's level counts
        // then. Otherwise the piece's own level is used, or 0 if its data has none.
        strengthened = isOnBody ? RoleEquipmentInfo.GetEquipBoxLvByIndex(Slot) : (_item as PackDataViewEquipmentItem)?.strLevel ?? 0;
        Need("MaskBG/Top/StrLv").Active = strengthened != 0;
        BindTextFormat(Need<Text>("MaskBG/Top/StrLv"), "Equip_Str", strengthened);
        // InitForUnKnownEquip may have hidden this text.
        Need("MaskBG/Mid/ItemInfo/lblFighting").Active = true;
        BindTextFormat(Need<Text>("MaskBG/Mid/ItemInfo/lblFighting"), "EquipTipPanel_Fighting", UtilsProp.GetSelfEquipBattleAbility(Piece));
    }

    private void ShowBase(int strengthened)
    {
        // Level 0 raises nothing, so the table isn't asked.
        List<BasePackInfo> raised = strengthened == 0 ? [] : UtilsProp.GetEquipStrengthenIncrementByLv(_item, strengthened);
        string[] lines =
        [
            .. UtilsProp.GetEquipStarProperty(Piece, 0, translate: false)
                .Select(property => $"{NameOf(property)} {property.ValueNum}{DescribeIncrease(property, strengthened, raised)}"),
        ];
        Need("MaskBG/Bottom/Base").Active = lines.Length > 0;
        Need<Text>("MaskBG/Bottom/Base/lblProp").Content = string.Join('\n', lines);
    }

    /// <summary>
    /// Adds the gain from strengthening in green: a value of 120 with a raise of 15 reads 120
    /// (+15). BreakDefend gets no such suffix, and an attribute missing from the raises shows +0.
    /// </summary>
    private static string DescribeIncrease(BasePackInfo property, int strengthened, List<BasePackInfo> raised)
        => strengthened == 0 || property.ValueName == BreakDefend ? ""
            : $" <color=green>(+{raised.Find(raise => raise.ValueName == property.ValueName)?.ValueNum ?? "0"})</color>";

    private void ShowProperties([NodeName] string section, [NodeName] string list, IReadOnlyCollection<BasePackInfo> properties,
        Func<BasePackInfo, string> describe)
    {
        // An empty list hides the whole section, heading included.
        Need(section).Active = properties.Count > 0;
        foreach (BasePackInfo property in properties)
            AddRow(PropertyRow, Need(list)).FindChild("lblProp")!.GetComponent<Text>()!.Content = describe(property);
    }

    private void ShowGems(bool isOnBody)
    {
        Need("MaskBG/Bottom/GemMount").Active = Slot != 0;
        if (Slot == 0)
            LogSystem.Log("EquipmenttipsPanel::InsertGeminfoField equip pos is 0 or 11");
        else
            foreach (ItemInfo? gem in (_item as PackDataViewEquipmentItem)?.mountInfos ?? GemsInSlot(isOnBody))
                ShowGem(gem);
    }

    private IEnumerable<ItemInfo?> GemsInSlot(bool isOnBody)
    {
        List<string> ids = isOnBody ? RoleEquipmentInfo.GetBoxGemList(Slot) : [];
        // Also true for an empty list. Either way, SocketCount nulls are returned, which ShowGem
        // turns into that many empty sockets.
        if (ids.TrueForAll(static id => id.Length == 0))
            return new ItemInfo?[SocketCount];
        // An empty id keeps its place as an empty socket, while an id without item data is
        // dropped. Of a known id, an empty one and an unknown one, two sockets remain.
        return ids
            .Where(static id => id.Length == 0 || UtilsProp.GetItemInfo(id, 0) is not null)
            .Select(static id => id.Length == 0 ? null : UtilsProp.GetItemInfo(id, 0));
    }

    private void ShowGem(ItemInfo? gem)
    {
        Node row = AddRow(GemRow, Need("MaskBG/Bottom/GemMount/Gems"));
        // A gem without a name text counts as no gem, so its socket is shown empty.
        bool hasGem = gem is not null && TextManager.HasNameString(gem.strID);
        Node socket = row.FindChild("Bg")!;
        socket.GetComponent<Image>()!.Enabled = !hasGem;
        string text = TextManager.GetUIString("EquipTipPanel_NoGem");
        if (hasGem)
        {
            // Shows the first attribute of the gem, or nothing if it has none.
            text = UtilsProp.GetJewelBaseProperty(gem!.strID) is [var first, ..] ? $"{NameOf(first)} +{first.ValueNum}" : "";
            AddCell(new() { itemInfo = gem }, socket);
        }
        row.FindChild("Prop")!.GetComponent<Text>()!.Content = text;
    }

    /// <summary>Shows the soul of a piece that the player or another player wears.</summary>
    private void ShowEnchantment(bool isOnBody)
    {
        // InitForUnKnownEquip may have hidden the section. Here it stays visible even without a
        // soul and then says that there is none.
        Need("MaskBG/Bottom/Enchant").Active = true;
        var equipment = _item as PackDataViewEquipmentItem;
        // The piece's own enchantment comes first. If its id doesn't lead to an EnchantingInfo,
        // the soul is null and the slot isn't tried.
        EnchantingInfo? soul = equipment is { enchantId.Length: > 0 }
            ? UtilsProp.GetItemInfo(equipment.enchantId, 0) as EnchantingInfo
            : RoleEquipmentInfo.GetEnchantInfo(Slot);
        // The order of the cases matters. A soul taken from the slot gives its attributes only to
        // a worn piece; an unworn one uses its base pack if it has one, or else shows nothing.
        List<BasePackInfo> properties = soul switch
        {
            null => [],
            _ when isOnBody || equipment is { enchantId.Length: > 0 } => UtilsProp.GetEnchantBaseProperty(soul),
            _ when equipment is { enchantBasePack: > 0 and var pack } =>
                UtilsProp.GetPropList(TemplateManager.GetTemplateData<EnchantBasePackData>()?.Find(pack)),
            _ => [],
        };
        bool hasSoul = properties.Count > 0;
        Need<Image>("MaskBG/Bottom/Enchant/Prop/Bg").Enabled = !hasSoul;
        Need<Text>("MaskBG/Bottom/Enchant/Prop/Name").Content = hasSoul
            ? NameOf(properties[0])
            : TextManager.GetUIString("EquipTipPanel_NoEnchant");
        // One attribute is shown, the first, and as a percentage.
        Need<Text>("MaskBG/Bottom/Enchant/Prop/Prop").Content = hasSoul ? $"+{properties[0].ValueNum}%" : "";
        if (hasSoul)
            AddCell(new() { itemInfo = soul, num = 1 }, Need("MaskBG/Bottom/Enchant/Prop/Bg"));
    }

    /// <summary>
    /// Takes rows from the pool through one place, so that each is recorded for Destory. Needs the
    /// pools that Bind creates.
    /// </summary>
    private Node AddRow(string pool, Node parent)
    {
        Node row = PoolManagerUtils.PopPrefab(pool)!;
        row.AttachTo(parent);
        row.Active = true;
        _rows.Add((pool, row));
        return row;
    }

    private void AddCell(NormalItem.NormalItemParam shown, Node place)
    {
        var cell = UIManager.LoadCommonUIs<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
        // If the cell can't be loaded, the place stays empty and the rest of the tip is still
        // shown.
        if (cell == null)
            return;
        cell.Open(shown);
        cell.PutInto(place);
        _cells.Add(cell);
    }
}
