/*
 * Fills two texts each time ShowMeridian runs: what the passive skills of one meridian grant now,
 * and the totals from Meridians.GetTotalPassiveSkillProp, both formatted by Lines.
 */
using System.Globalization;

namespace Orrin.Client.Features;

/// <summary>The attributes from a meridian's skills: the current ones, and those with all skills at their last levels.</summary>
public sealed class MeridianPropPanel : PanelLogic
{
    [OpenWith]
    public void ShowMeridian(int type)
    {
        Dictionary<string, int> current = ObjectManager.mRole!.Get<Skills>().passiveSkillRecordData.GetProp(type);
        Need<Text>("Title").Content = Meridians.GetMaiName(type);
        Need("noHaveAttr").Active = current.Count == 0;
        Need<Text>("curPropItemContainer").Content = Lines(current);
        Need<Text>("totalPropItemContainer").Content = Lines(ObjectManager.mRole!.Get<Meridians>().GetTotalPassiveSkillProp(type));
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("ExtraBackBtn"), HideSelf);
        BindButton(Need<Button>("bgCloseBtn"), HideSelf);
    }

    private static string Lines(Dictionary<string, int> attributes) => string.Join('\n', attributes.Select(static attribute =>
    {
        // A key that contains "Rate", in exactly this case, holds hundredths of a percent: 250 is
        // shown as "+2.5%", and 250 under another key as "+250". The invariant culture keeps the
        // decimal separator a point on every system.
        string amount = attribute.Key.Contains("Rate", StringComparison.Ordinal)
            ? $"{(attribute.Value / 100.0).ToString(CultureInfo.InvariantCulture)}%" : $"{attribute.Value}";
        return $"{TextManager.GetString(attribute.Key)}  +{amount}";
    }));
}
