using Orrin.Client.Features.Character;

namespace Orrin.Client.Features;

/// <summary>What stones with one soul add together, when two, four and six of them are set.</summary>
public sealed class MerdianSoulPanel : PanelLogic
{
    private static readonly int[] s_steps = [2, 4, 6];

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
                row.FindChild("Attributes")!.GetComponent<Text>()!.Content = string.Join('\n', s_steps.Select(step =>
                {
                    string line = UtilTools.FormatWith(TextManager.GetUIString("MeridianSoulAttr"), step, GetSoulAttr(soul, step));
                    return stones.Count >= step ? LabelTool.GreenString(line) : LabelTool.WhiteGrey(line);
                }));
            });
    }

    private static string GetSoulAttr(int soul, int stones) =>
        TemplateManager.GetTemplateData<BianstoneSoulData>()?.Find($"{soul}_{stones}") is { SoulPackageId: > 0 } bonus
            ? string.Concat(UtilsProp.GetPropList(PropManager.GetMeridianPack(bonus.SoulPackageId))
                .Select(static attribute => $"  {UtilsProp.GetPropNameAndValue(attribute)}"))
            : "";
}
