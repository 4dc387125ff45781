/*
 * Shows the level of the meridians and a row for each medicine that raises it. Paint rebuilds
 * everything from the present data, and changes to the bag, the role's properties or the use
 * counts each ask for a repaint, so no method updates single controls. Use turns one click into
 * several uses, with limits from the bag and from RemainingUses, which the red dot of the
 * medicines reads too.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features;

/// <summary>The medicines that raise the level of the meridians, which brings attributes and skill points.</summary>
public sealed class SkillUsePanel : PanelLogic
{
    private const int MaxUsesPerClick = 50;

    /// <summary>
    /// The item cells now in the rows. They are held here so that they can be recycled before a
    /// rebuild and when the window goes away.
    /// </summary>
    private readonly List<NormalItem> _cells = [];
    private NodeCopies _rows = null!;
    private NodeCopies _stars = null!;

    private static Meridians Meridians => ObjectManager.mRole!.Get<Meridians>();

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    /// <summary>How often the player can still use a medicine; int.MaxValue without a limit.</summary>
    public static int RemainingUses(TplMeridianExpItem medicine) => medicine.VipRight.Length == 0 ? int.MaxValue
        : Math.Max(0, (TemplateManager.GetTemplateData<VipRightData>()
            ?.GetVipMaxTimes(medicine.VipRight, ObjectManager.mRole!.IntOf(ObjPropDefine.PropVipLevel, 0)) ?? 0)
            - Meridians.useMeridianItem.GetUseNumById(medicine.ID));

    protected override void OnInit()
    {
        _rows = new(Need("MedicineRow"), Need("MedicineContainer"));
        _stars = new(Need("starPrefab"), Need("activeStarContainer"));
        BindButton(Need<Button>("awardBackBtn"), HideSelf);
        BindButton(Need<Button>("bgCloseBtn"), HideSelf);
        // Added here because the bag comes from Instance; what belongs to a role is listened to in
        // OnRole.
        Items.Changed.Add(this, Repaint);
    }

    protected override void OnRole(CRoleObject role)
    {
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.PropMeridianLevel,
            ObjPropDefine.MeridianExp, ObjPropDefine.PropVipLevel])
            role.Changes(property).Add(this, Repaint);
        role.Get<Meridians>().useMeridianItem.Changed.Add(this, Repaint);
        Paint();
    }

    protected override void OnHide() => NormalItem.Recycle(_cells);

    protected override void OnClose(bool forceClose) => NormalItem.Recycle(_cells);

    public override void Paint()
    {
        // Must come first, since the Meridians property requires a role.
        if (ObjectManager.mRole is null)
            return;
        ShowLevel();
        // Comes before the rows are filled, as ShowMedicine adds a new cell for each row and the
        // old ones would otherwise stay in the list.
        NormalItem.Recycle(_cells);
        _rows.Show(TemplateManager.GetTemplateData<MeridianExpItemData>()?.GetAll() ?? [], ShowMedicine);
    }

    private void ShowLevel()
    {
        int level = Meridians.Level;
        // The tens choose the name and the units the number of stars: level 37 takes
        // "SkillPanel_Level_3" and 7 stars, level 40 takes "SkillPanel_Level_4" and none.
        Need<Text>("internalForceLevel").Content = TextManager.GetUIString($"SkillPanel_Level_{level / 10}") ?? "";
        _stars.Show([.. Enumerable.Range(0, level % 10)], static (_, _) => { });
        (Need("MaxMeridian").Active, Need("NotMax").Active) = (Meridians.IsAtLastLevel, !Meridians.IsAtLastLevel);
        // Without needed experience the bar is full, which also avoids dividing by zero. The cast
        // keeps the fraction: 150 of 600 gives 0.25.
        Need<Slider>("Slider").Value = Meridians.NeedExp == 0 ? 1 : Meridians.Exp / (float)Meridians.NeedExp;
        Need<Text>("progress").Content = $"{Meridians.Exp:N0} / {Meridians.NeedExp:N0}";
        // Goes through the attributes of the next level, so that one which only begins there is
        // listed too. At the last level it lists the current ones without a gain.
        Need<Text>("attributes").Content = string.Join('\n', AttributesAt(Meridians.IsAtLastLevel ? level : level + 1).Select(next =>
        {
            float current = AttributeAt(level, next.ValueName);
            // The rows hold totals, not steps, so the gain is a difference: 120 now and 150 next
            // show +30.
            string gain = Meridians.IsAtLastLevel ? "" : LabelTool.GreenString($"  +{TemplateUtilTools.IntParse(next.ValueNum) - current}");
            return $"{TextManager.GetUIString(next.ValueName)}  {current}{gain}";
        }));
    }

    /// <summary>
    /// A level without a row gives an empty list, and so no lines.
    /// </summary>
    private static List<BasePackInfo> AttributesAt(int level) =>
        TemplateManager.GetTemplateData<MeridianLevelData>()?.Find(level) is { } row
            ? UtilsProp.GetPropList(PropManager.GetMeridianPack(row.PropertyPak))
            : [];

    private static float AttributeAt(int level, string name) =>
        TemplateUtilTools.IntParse(AttributesAt(level).Find(attribute => attribute.ValueName == name)?.ValueNum ?? "");

    private void ShowMedicine(Node row, TplMeridianExpItem medicine)
    {
        row.Name = medicine.ID;
        int owned = Items.GetPackItemCountByItemId(medicine.ID), uses = RemainingUses(medicine);
        row.FindChild("name")!.GetComponent<Text>()!.Content = TextManager.GetNameString(medicine.ID) ?? "";
        // int.MaxValue stands for no limit, so no count is shown.
        string remainingText = uses == int.MaxValue ? ""
            : "  ·  " + UtilTools.FormatWith(TextManager.GetUIString("Medicine_UsesLeft"), uses);
        row.FindChild("des")!.GetComponent<Text>()!.Content = $"+{medicine.AddExp}{remainingText}";
        // Starts at null for each row, so that no row takes over another's cell.
        NormalItem? cell = null;
        NormalItem.Show(ref cell, row.FindChild("normalItemContainer")!,
            new() { itemInfo = UtilsProp.GetItemInfo(medicine.ID, 0), num = owned, showLink = true, bEnough = owned > 0 });
        if (cell != null)
            _cells.Add(cell);
        Button use = row.FindChild("useBtn")!.GetComponent<Button>()!;
        // Use checks the last level again and limits the count itself, so this only keeps the
        // button in step with what is shown.
        use.Usable = owned > 0 && uses > 0 && !Meridians.IsAtLastLevel;
        BindButton(use, () => Use(medicine), coolTime: 0.3f);
    }

    /// <summary>
    /// Calls UseMedicine once per piece, up to the smallest of three limits: 80 owned with 30 uses
    /// left make 30 calls, 80 owned without a limit make 50. The number is fixed before the first
    /// call, so changes during the loop don't alter it. With none owned or no uses left, nothing
    /// happens.
    /// </summary>
    private static void Use(TplMeridianExpItem medicine)
    {
        if (ObjectManager.mRole!.mLevel < GameConfigManager.GetIntVal("MeridianLevel"))
            ShowTipText("ItemUseLevel");
        else if (Meridians.IsAtLastLevel)
            ShowTipText("MeridianLevelMax");
        else
            for (int remaining = Math.Min(MaxUsesPerClick, Math.Min(RemainingUses(medicine), Items.GetPackItemCountByItemId(medicine.ID)));
                remaining > 0; remaining--)
                Meridians.UseMedicine(medicine.ID);
    }
}
