/*
 * Fills the world level window from the role's level and its WorldLevel data. Opening it requests
 * fresh data, draws what is known at once, and draws again whenever that data or the role's level
 * changes. ShowDetail therefore runs repeatedly and sets both alternative nodes each time.
 */
using System.Globalization;

namespace Orrin.Client.Features.Character;

/// <summary>Explains the world level: players who are far enough below it gain extra experience, up to a daily amount.</summary>
public sealed class WorldLevelTipPanel : PanelLogic
{
    private const int MaxShownLevelsBehind = 999;

    public void ShowDetail()
    {
        if (ObjectManager.mRole is not { } role || role.Get<WorldLevel>() is not { worldLevel: not 0 } world)
            return;
        // Negative when the role is above the world level. Only the displayed number is clamped;
        // the rate lookup uses the raw difference.
        int levelsBehind = world.worldLevel - role.mLevel;
        BindTextFormat(Need<Text>("currentLevel"), "WorldLevelPanel_CurWorldLevel", world.worldLevel);
        BindTextFormat(Need<Text>("Level"), "WorldLevelPanel_Level", role.mLevel);
        BindTextFormat(Need<Text>("outLevel"), "WorldLevelPanel_OutLevel", Math.Clamp(levelsBehind, 0, MaxShownLevelsBehind));

        WorldLevelExpRateData? rates = TemplateManager.GetTemplateData<WorldLevelExpRateData>();
        // The gap must exceed the first row's MaxLevelDiff: with 5 there, 5 behind gains nothing,
        // 6 can. A missing table compares as false.
        bool gainsMore = rates?.GetAll().FirstOrDefault()?.MaxLevelDiff < levelsBehind && rates.GetRateData(levelsBehind) is not null;
        (Need("TopLevel").Active, Need("HaveExtraExp").Active) = (!gainsMore, gainsMore);
        if (!gainsMore)
            return;
        BindTextFormat(Need<Text>("RateExp"), "WorldLevelPanel_TodayRate", rates!.GetRateData(levelsBehind)!.AddExpRate + 1);
        int total = world.WorldLevelTotalExp, remaining = total - world.WorldLevelAddExp;
        // For example, 250 used of 1,000 leaves 750, so the slider stands at 0.75. A total of zero
        // skips the division.
        Need<Slider>("Slider").Value = total == 0 ? 0 : (float)remaining / total;
        Need<Text>("expValue").Content = string.Create(CultureInfo.InvariantCulture, $"{remaining:N0} / {total:N0}");
    }

    protected override void OnInit() => BindButton(Need<Button>("Mask"), HideSelf);

    protected override void OnOpen(params object?[] showParams)
    {
        WorldLevel.Request();
        if (ObjectManager.mRole is { } role)
        {
            role.Get<WorldLevel>().Changed.Add(this, _ => ShowDetail());
            role.Changes(ObjPropDefine.PropLevel).Add(this, _ => ShowDetail());
        }
        ShowDetail();
    }
}
