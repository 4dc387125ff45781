using System.Globalization;
using Orrin.Client.Features.Character;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Equipment;

/// <summary>How much the smith has learned, and what that does for him. What has just risen is marked for a moment.</summary>
[Layout("ForgePanel/AllPanel/PropPanel")]
public sealed class SmeltLevel : UIBase
{
    private OrderedDictionary<string, int> _before = [];
    private int _power;

    public void Follow(CRoleObject role)
    {
        (_before, _power) = (PropertiesAt(role), PowerAt(role));
        role.Changes(ObjPropDefine.SmeltCurExp).Add(this, _ => Show(role));
        Show(role);
    }

    private static OrderedDictionary<string, int> PropertiesAt(CRoleObject role)
    {
        int level = role.Get<Forge>().smeltLevel;
        OrderedDictionary<string, int> properties = UtilsProp.GetSmeltLevelProperty(level);
        properties["GaintDecHurtRate"] = SmeltLevelPropData.GuardOf(level);
        return properties;
    }

    private static int PowerAt(CRoleObject role) =>
        UtilsProp.CalcBattleAbility(UtilsProp.GetSmeltLevelProperty(role.Get<Forge>().smeltLevel));

    private static string TextOf(string name, int amount)
        => name.Contains("Rate", StringComparison.Ordinal) ? (amount / 100f).ToString(CultureInfo.InvariantCulture) + "%" : $"{amount}";

    private void Show(CRoleObject role)
    {
        long now = role.LongOf(ObjPropDefine.SmeltCurExp), needed = role.LongOf(ObjPropDefine.SmeltUpgradeExp);
        BindTextFormat(Need<Text>("ForgeLv"), "ForgePanel_ForgeLv", role.Get<Forge>().smeltLevel);
        Need<Slider>("Slider").TweenValue(needed == 0 ? 1 : (float)now / needed, 0.5);
        Need<Text>("Slider/Exp").Content = needed == 0 ? TextManager.GetUIString("ForgePnale_ForgeMax") : $"{now}/{needed}";
        ShowProperties(PropertiesAt(role));
        int power = PowerAt(role);
        Mark(Need("BattleAbilityItem/UP"), power > _power);
        Text number = Need<Text>("BattleAbilityItem/PropNum");
        Tween.Stop(number);
        Tween.Value((long)_power, power, power > _power ? 1 : 0, shown => number.Content = $"{shown}", number);
        _power = power;
    }

    private void ShowProperties(OrderedDictionary<string, int> properties)
    {
        Node grid = Need("PropsGrid");
        foreach (var (i, (name, amount)) in properties.Index())
        {
            Node row = i < grid.ChildCount ? grid.GetChild(i) : Need("PropItem").Copy(grid);
            row.Active = true;
            row.FindChild("PropName")!.GetComponent<Text>()!.Content = TextManager.GetString(name);
            row.FindChild("PropNum")!.GetComponent<Text>()!.Content = TextOf(name, amount);
            Mark(row.FindChild("UP")!, amount > _before.GetValueOrDefault(name, amount));
        }
        for (int i = properties.Count; i < grid.ChildCount; i++)
            grid.GetChild(i).Active = false;
        _before = properties;
    }

    private static void Mark(Node mark, bool hasRisen)
    {
        Tween.Stop(mark);
        mark.Active = hasRisen;
        if (hasRisen)
            Tween.Wait(2, mark).OnEnd(() => mark.Active = false);
    }
}
