using System.Globalization;

namespace Orrin.Client.Features;

/// <summary>What the skills of a meridian add to the role, and what they would add if all were learned.</summary>
public sealed class MeridianPropPanel : PanelLogic
{
    [OpenWith]
    public void ShowMeridian(int type)
    {
        Dictionary<string, int> now = ObjectManager.mRole!.Get<Skills>().passiveSkillRecordData.GetProp(type);
        Need<Text>("Title").Content = Meridians.GetMaiName(type);
        Need("noHaveAttr").Active = now.Count == 0;
        Need<Text>("curPropItemContainer").Content = Lines(now);
        Need<Text>("totalPropItemContainer").Content = Lines(ObjectManager.mRole!.Get<Meridians>().GetTotalPassiveSkillProp(type));
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("ExtraBackBtn"), HideSelf);
        BindButton(Need<Button>("bgCloseBtn"), HideSelf);
    }

    private static string Lines(Dictionary<string, int> attributes) => string.Join('\n', attributes.Select(static attribute =>
    {
        string amount = attribute.Key.Contains("Rate", StringComparison.Ordinal)
            ? $"{(attribute.Value / 100.0).ToString(CultureInfo.InvariantCulture)}%" : $"{attribute.Value}";
        return $"{TextManager.GetString(attribute.Key)}  +{amount}";
    }));
}
