/*
 * Lists the souls among the set stones when the panel opens, the largest group first. The groups
 * come from MeridianDataView, and GetSoulAttr supplies the attributes of each bonus step.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features;

/// <summary>The set bonuses for two, four and six stones with the same soul.</summary>
public sealed class MerdianSoulPanel : PanelLogic
{
    /// <summary>
    /// These counts are also the second half of the template keys in GetSoulAttr.
    /// </summary>
    private static readonly int[] s_bonusCounts = [2, 4, 6];

    private NodeCopies _rows = null!;

    protected override void OnInit()
    {
        _rows = new(Need("SoulRow"), Need("SoulContainer"));
        BindButton(Need<Button>("awardBackBtn"), HideSelf);
        BindButton(Need<Button>("bgCloseBtn"), HideSelf);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        _rows.Show([.. Instance.Get<MeridianDataView>()!.InitSoulMeridainDic().OrderByDescending(static group => group.Value.Count)],
            static (row, group) =>
            {
                var (soul, stones) = group;
                row.FindChild("soulName")!.GetComponent<Text>()!.Content =
                    $"{TextManager.GetNameString($"SoulType{soul}")}  ·  {stones.Count}";
                row.FindChild("Attributes")!.GetComponent<Text>()!.Content = string.Join('\n', s_bonusCounts.Select(count =>
                {
                    // All three steps are listed, reached or not. With four stones, the lines for
                    // 2 and 4 are green and the line for 6 is grey.
                    string line = UtilTools.FormatWith(TextManager.GetUIString("MeridianSoulAttr"), count, GetSoulAttr(soul, count));
                    return stones.Count >= count ? LabelTool.GreenString(line) : LabelTool.WhiteGrey(line);
                }));
            });
    }

    /// <summary>
    /// Soul 3 with 4 stones looks up the row "3_4". Without a row or a positive package id the
    /// result is empty, and the line shows no attributes.
    /// </summary>
    private static string GetSoulAttr(int soul, int stones) =>
        TemplateManager.GetTemplateData<BianstoneSoulData>()?.Find($"{soul}_{stones}") is { SoulPackageId: > 0 } bonus
            ? string.Concat(UtilsProp.GetPropList(PropManager.GetMeridianPack(bonus.SoulPackageId))
                .Select(static attribute => $"  {UtilsProp.GetPropNameAndValue(attribute)}"))
            : "";
}
