using System.Globalization;
using Orrin.Client.Messages;

namespace Orrin.Client.Features.Character;

/// <summary>Explains the world's level: who is below it gains more experience, up to an amount each day.</summary>
public sealed class WorldLevelTipPanel : PanelLogic
{
    private const int MostShown = 999;

    public void ShowDetail()
    {
        if (ObjectManager.mRole is not { } role || ServerCustom.worldLevel == 0)
            return;
        int behind = ServerCustom.worldLevel - role.mLevel;
        BindTextFormat(Need<Text>("currentLevel"), "WorldLevelPanel_CurWorldLevel", ServerCustom.worldLevel);
        BindTextFormat(Need<Text>("Level"), "WorldLevelPanel_Level", role.mLevel);
        BindTextFormat(Need<Text>("outLevel"), "WorldLevelPanel_OutLevel", Math.Clamp(behind, 0, MostShown));

        WorldLevelExpRateData? rates = TemplateManager.GetTemplateData<WorldLevelExpRateData>();
        bool gainsMore = rates?.GetAll().FirstOrDefault()?.MaxLevelDiff < behind && rates.GetRateData(behind) is not null;
        (Need("TopLevel").Active, Need("HaveExtraExp").Active) = (!gainsMore, gainsMore);
        if (!gainsMore)
            return;
        BindTextFormat(Need<Text>("RateExp"), "WorldLevelPanel_TodayRate", rates!.GetRateData(behind)!.AddExpRate + 1);
        int total = role.IntOf(ObjPropDefine.WorldLevelTotalExp, 0), left = total - role.IntOf(ObjPropDefine.WorldLevelAddExp, 0);
        Need<Slider>("Slider").Value = total == 0 ? 0 : (float)left / total;
        Need<Text>("expValue").Content = string.Create(CultureInfo.InvariantCulture, $"{left:N0} / {total:N0}");
    }

    protected override void OnInit() => BindButton(Need<Button>("Mask"), HideSelf);

    protected override void OnOpen(params object?[] showParams)
    {
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WORLD_LEVEL, 0);
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.WorldLevelTotalExp, ObjPropDefine.WorldLevelAddExp, ObjPropDefine.PropLevel])
            ObjectManager.mRole?.Changes(property).Add(this, Show);
        ShowDetail();
    }

    protected override Button? FindEscapeButton() => Need<Button>("Mask");

    private void Show(CGameObject role) => ShowDetail();
}
