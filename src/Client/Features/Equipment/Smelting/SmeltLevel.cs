/*
 * Shows the role's smelting level, experience, attributes and battle power, and repaints when the
 * experience changes. Follow records the current values first, then Show compares each new state
 * with the recorded one, marks what has risen and records the new state for the next comparison.
 */
using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Equipment;

/// <summary>The smelting level and its attributes. Those that have just risen are marked for a moment.</summary>
[Layout("ForgePanel/AllPanel/PropPanel")]
public sealed class SmeltLevel : UIBase
{
    private OrderedDictionary<string, int> _previousProperties = [];
    private int _shownPower;

    /// <summary>
    /// The values are recorded before the first Show, so opening the window marks nothing as risen.
    /// </summary>
    public void Follow(CRoleObject role)
    {
        (_previousProperties, _shownPower) = (PropertiesAt(role), PowerAt(role));
        role.Changes(ObjPropDefine.SmeltCurExp).Add(this, _ => Show(role));
        Show(role);
    }

    private static OrderedDictionary<string, int> PropertiesAt(CRoleObject role)
    {
        int level = role.Get<Forge>().smeltLevel;
        OrderedDictionary<string, int> properties = UtilsProp.GetSmeltLevelProperty(level);
        // This attribute comes from another table and is listed with the rest, but PowerAt doesn't
        // count it.
        properties["GaintDecHurtRate"] = SmeltLevelPropData.GuardOf(level);
        return properties;
    }

    private static int PowerAt(CRoleObject role) =>
        UtilsProp.CalcBattleAbility(UtilsProp.GetSmeltLevelProperty(role.Get<Forge>().smeltLevel));

    /// <summary>
    /// Rates are stored in hundredths of a percent: 250 becomes "2.5%". Other amounts are shown as
    /// they are.
    /// </summary>
    private static string TextOf(string name, int amount)
        => name.Contains("Rate", StringComparison.Ordinal) ? (amount / 100f).ToString(CultureInfo.InvariantCulture) + "%" : $"{amount}";

    private void Show(CRoleObject role)
    {
        // A needed amount of 0 means the highest level: the slider is full, the text says so, and
        // nothing is divided by zero.
        long experience = role.LongOf(ObjPropDefine.SmeltCurExp), needed = role.LongOf(ObjPropDefine.SmeltUpgradeExp);
        BindTextFormat(Need<Text>("ForgeLv"), "ForgePanel_ForgeLv", role.Get<Forge>().smeltLevel);
        Need<Slider>("Slider").TweenValue(needed == 0 ? 1 : (float)experience / needed, 0.5);
        Need<Text>("Slider/Exp").Content = needed == 0 ? TextManager.GetUIString("ForgePnale_ForgeMax") : $"{experience}/{needed}";
        ShowProperties(PropertiesAt(role));
        int power = PowerAt(role);
        MarkIncrease(Need("BattleAbilityItem/UP"), power > _shownPower);
        Text number = Need<Text>("BattleAbilityItem/PropNum");
        // Stops an earlier count, which would write to the same text. A rise counts up for a
        // second; otherwise the number is set without delay.
        Tween.Stop(number);
        Tween.Value((long)_shownPower, power, power > _shownPower ? 1 : 0, shown => number.Content = $"{shown}", number);
        _shownPower = power;
    }

    private void ShowProperties(OrderedDictionary<string, int> properties)
    {
        Node grid = Need("PropsGrid");
        foreach (var (i, (name, amount)) in properties.Index())
        {
            // Rows are reused and copied from the template only when there are too few.
            Node row = i < grid.ChildCount ? grid.GetChild(i) : Need("PropItem").Copy(grid);
            row.Active = true;
            row.FindChild("PropName")!.GetComponent<Text>()!.Content = TextManager.GetString(name);
            row.FindChild("PropNum")!.GetComponent<Text>()!.Content = TextOf(name, amount);
            // An attribute that wasn't there before is compared with itself and so isn't marked.
            MarkIncrease(row.FindChild("UP")!, amount > _previousProperties.GetValueOrDefault(name, amount));
        }
        // Hides rows left over from a longer list: with 3 attributes and 5 rows, rows 3 and 4.
        for (int i = properties.Count; i < grid.ChildCount; i++)
            grid.GetChild(i).Active = false;
        _previousProperties = properties;
    }

    private static void MarkIncrease(Node mark, bool hasRisen)
    {
        // Without this, the wait of an earlier rise would hide the new mark too soon.
        Tween.Stop(mark);
        mark.Active = hasRisen;
        if (hasRisen)
            Tween.Wait(2, mark).OnEnd(() => mark.Active = false);
    }
}
