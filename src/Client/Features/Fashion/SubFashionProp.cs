/*
 * Fills a sub-panel with one text row per bonus, taken from the wardrobe's combined pack. Each
 * opening discards the earlier rows and builds new ones by copying a label in the layout.
 */
namespace Orrin.Client.Features.Fashion;

/// <summary>Lists the total bonus of all fashions and skins of the player.</summary>
[Layout("FashionPanel/PropPanel")]
public sealed class SubFashionProp : SubPanelLogic
{
    /// <summary>Converts a speed to percent of the normal speed, which is 8.</summary>
    private const float SpeedToPercent = 0.125f * 100;

    /// <summary>
    /// Holds the copies made by the last refresh, so that the next one can destroy them; without
    /// it, reopening would list the bonuses twice.
    /// </summary>
    private readonly List<Node> _rows = [];

    protected override void OnInit() => BindButton(Need<Button>("ClosedBtn"), Hide, ButtonAniType.none);

    protected override void OnOpen(params object?[] args) => RefreshPropPart();

    private void RefreshPropPart()
    {
        _rows.ForEach(static row => row.DestroyNow());
        _rows.Clear();
        // Null without a role as well as when nothing is owned; both cases show the Empty node and
        // add no rows.
        PropPackNew? total = ObjectManager.mRole?.Get<Wardrobe>().GetFashionTotalAddPackage();
        Need("TipObject/BG/WeaponPart/Empty").Active = total is null;
        foreach (var (name, amount) in total?.GetPropsList() ?? [])
        {
            Node row = Need("TipObject/BG/lblProp").Copy(Need<ScrollView>("TipObject/BG/WeaponPart/Props").Content!);
            row.Active = true;
            row.GetComponent<Text>()!.Content = FormatBonus(name, amount);
            _rows.Add(row);
        }
    }

    /// <summary>
    /// Only the run speed is scaled: 0.4 becomes 0.4 * 12.5 = 5 percent. Names containing "Rate"
    /// share its format but pass their amount unchanged.
    /// </summary>
    private static string FormatBonus(string name, float amount) => name == nameof(PropPackNew.RunSpeedAdd)
        ? TextManager.GetString("RolePanel_BondFormat2_3", TextManager.GetUIString(name), amount * SpeedToPercent)
        : TextManager.GetString(name.Contains("Rate", StringComparison.Ordinal) ? "RolePanel_BondFormat2_3" : "RolePanel_BondFormat2_1",
            TextManager.GetUIString(name), amount);
}
