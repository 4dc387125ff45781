/*
 * Shows the meridian level with its progress and attributes, and a row with a use button for each
 * medicine. Changes to the bag, the level or the experience only set _isStale, and OnFrame then
 * redraws once, however many changes came in that frame. Redraw starts with Clear, so the lists of
 * cells, rows and stars hold just what the current drawing made. Use turns one press into several
 * uses, within the limits.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Growth;

namespace Orrin.Client.Combat;

/// <summary>Medicines raise the level of the meridians, which strengthens the body and brings skill points.</summary>
public sealed class SkillUsePanel : PanelLogic
{
    private const int MostAtOnce = 50;

    /// <summary>
    /// Maps a medicine to the VIP right that limits its use. One that isn't listed has no limit:
    /// UsesLeft gives int.MaxValue for it, and AddMedicine then leaves the count out of the text.
    /// </summary>
    private static readonly Dictionary<string, string> s_rights = new()
    {
        ["Item2090001"] = "vip_meridian_item_num1",
        ["Item2090002"] = "vip_meridian_item_num2",
        ["Item2090003"] = "vip_meridian_item_num3",
    };

    private readonly List<NormalItem?> _cells = [];
    private readonly List<Node> _rows = [];
    private readonly List<Node> _stars = [];
    private bool _isStale;

    private static Meridians Meridians => ObjectManager.mRole!.Get<Meridians>();

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    /// <summary>How often the player can still use a medicine; a large number where there is no limit.</summary>
    public static int UsesLeft(string item) => !s_rights.TryGetValue(item, out string? right) ? int.MaxValue
        : Math.Max(0, (int)(TemplateManager.GetTemplateData<VipRightData>()?.GetFloatVipMaxTimes(right, ObjectManager.mRole!.IntOf(ObjPropDefine.PropVipLevel, 0)) ?? 0)
            - Meridians.useMeridianItem.GetUseNumById(item));

    protected override void OnInit()
    {
        BindButton(Need<Button>("awardBackBtn"), HideSelf);
        BindButton(Need<Button>("bgCloseBtn"), HideSelf);
        // The bag can be watched from the start, but the role's properties are subscribed to in
        // OnOpen, where a role is known to exist.
        Items.Changed.Add(this, _ => _isStale = true);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        role.Changes(ObjPropDefine.PropMeridianLevel).Add(this, Refresh);
        role.Changes(ObjPropDefine.MeridianExp).Add(this, Refresh);
        Redraw();
    }

    protected override void OnFrame()
    {
        // Without a role the flag stays set, so the redraw happens once there is one. Drawing
        // needs the role, as Meridians reads from it.
        if (!_isStale || ObjectManager.mRole is null)
            return;
        _isStale = false;
        Redraw();
    }

    protected override void OnHide() => Clear();

    protected override void OnClose(bool forceClose) => Clear();

    protected override Button? FindEscapeButton() => Need<Button>("awardBackBtn");

    private void Refresh(CGameObject role) => _isStale = true;

    private void Redraw()
    {
        Clear();
        ShowLevel();
        foreach (TplMeridianExpItem medicine in TemplateManager.GetTemplateData<MeridianExpItemData>()?.GetAll() ?? [])
            AddMedicine(medicine);
    }

    private void ShowLevel()
    {
        int level = Meridians.Level;
        // The tens of the level choose the title and the ones give the stars. Level 37 takes the
        // text SkillPanel_Level_3 and seven stars; level 40 takes SkillPanel_Level_4 and none.
        Need<Text>("internalForceLevel").Content = TextManager.GetUIString($"SkillPanel_Level_{level / 10}") ?? "";
        for (int i = 0; i < level % 10; i++)
        {
            Node star = Need("starPrefab").Copy(Need("activeStarContainer"));
            star.Active = true;
            _stars.Add(star);
        }
        (Need("MaxMeridian").Active, Need("NotMax").Active) = (Meridians.IsAtLastLevel, !Meridians.IsAtLastLevel);
        // A need of 0 shows a full bar and avoids a division by zero. The cast keeps the fraction,
        // so 50 of 200 gives 0.25 and not 0.
        Need<Slider>("Slider").Value = Meridians.NeedExp == 0 ? 1 : Meridians.Exp / (float)Meridians.NeedExp;
        Need<Text>("progress").Content = $"{Meridians.Exp} / {Meridians.NeedExp}";
        // The lines follow the attributes of the next level, so that each can show its gain: 100
        // now and 120 next reads as 100 with +20. At the last level there is no next row, so the
        // current one is listed without gains.
        Need<Text>("attributes").Content = string.Join('\n', AttributesAt(Meridians.IsAtLastLevel ? level : level + 1).Select(next =>
        {
            float now = AmountAt(level, next.ValueName);
            string gain = Meridians.IsAtLastLevel ? "" : LabelTool.GreenString($"  +{TemplateUtilTools.IntParse(next.ValueNum) - now}");
            return $"{TextManager.GetUIString(next.ValueName)}  {now}{gain}";
        }));
    }

    /// <summary>
    /// Gives an empty list for a level without a row, so callers can search it without a check.
    /// </summary>
    private static List<BasePackInfo> AttributesAt(int level) =>
        TemplateManager.GetTemplateData<MeridianLevelData>()?.Find(level) is { } row ? UtilsProp.GetPropList(PropManager.GetMeridianPack(row.PropertyPak)) : [];

    private static float AmountAt(int level, string name) => TemplateUtilTools.IntParse(AttributesAt(level).Find(attribute => attribute.ValueName == name)?.ValueNum ?? "");

    private void AddMedicine(TplMeridianExpItem medicine)
    {
        Node row = Need("MedicineRow").Copy(Need("MedicineContainer"));
        (row.Name, row.Active) = (medicine.ID, true);
        _rows.Add(row);
        int owned = Items.GetPackItemCountByItemId(medicine.ID), uses = UsesLeft(medicine.ID);
        row.FindChild("name")!.GetComponent<Text>()!.Content = TextManager.GetNameString(medicine.ID) ?? "";
        string left = uses == int.MaxValue ? "" : "  ·  " + UtilTools.FormatWith(TextManager.GetUIString("Medicine_UsesLeft"), uses);
        row.FindChild("des")!.GetComponent<Text>()!.Content = $"+{medicine.AddExp}{left}";
        var cell = UIManager.LoadCommonUIs<NormalItem>(Resources.PoolManagerUtils.PoolKey.Prefab_NormalItem);
        // Without a cell from the pool the row still works, only without its icon.
        if (cell != null)
        {
            cell.Open(new NormalItem.NormalItemParam { itemInfo = UtilsProp.GetItemInfo(medicine.ID, 0), num = owned, showLink = true, bEnough = owned > 0 });
            cell.PutInto(row.FindChild("normalItemContainer")!);
            _cells.Add(cell);
        }
        Button use = row.FindChild("useBtn")!.GetComponent<Button>()!;
        // The player's own level isn't checked here, so the button can be pressed when it is too
        // low, and Use tells the reason.
        use.Usable = owned > 0 && uses > 0 && !Meridians.IsAtLastLevel;
        BindButton(use, () => Use(medicine.ID), coolTime: 0.3f);
    }

    /// <summary>
    /// The number of uses is worked out once, before the first is sent, so changes during the loop
    /// don't alter it. With 80 owned and 12 uses left it is 12; with 80 owned and no limit it is
    /// 50. If nothing is owned or left, the loop doesn't run.
    /// </summary>
    private static void Use(string item)
    {
        if (ObjectManager.mRole!.mLevel < GameConfigManager.GetIntVal("MeridianLevel"))
            Tell("ItemUseLevel");
        else if (Meridians.IsAtLastLevel)
            Tell("MeridianLevelMax");
        else
            for (int left = Math.Min(MostAtOnce, Math.Min(UsesLeft(item), Items.GetPackItemCountByItemId(item))); left > 0; left--)
                Meridians.UseMedicine(item);
    }

    private void Clear()
    {
        for (int i = 0; i < _cells.Count; i++)
        {
            // GiveBack takes its cell by reference, and an element of a list can't be passed that
            // way, hence the local variable.
            NormalItem? cell = _cells[i];
            NormalItem.GiveBack(ref cell);
        }
        _cells.Clear();
        foreach (Node made in _rows.Concat(_stars))
            made.Destroy();
        _rows.Clear();
        _stars.Clear();
    }
}
