/*
 * Announces a new wheel level by pairing the prizes of the level below with those of the new one,
 * place by place. OnInit must run before ShowLevel, since it makes the line copies that ShowLevel
 * fills. The two static text helpers hold no state, and RoulettePage uses them for its own
 * condition text and prize preview.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Activities;

/// <summary>Announces a new wheel that the player has reached, with the old and the new prizes.</summary>
public sealed class RouletteLevelUpPanel : PanelLogic
{
    private NodeCopies _lines = null!;

    /// <summary>The text about the next wheel: the level that it requires, or that there is none.</summary>
    public static string ConditionAfter(RouletteBaseTpl wheel) => wheel.UpperLevel < 1
        ? TextManager.GetUIString("Roulette_LevelMax") ?? ""
        : UtilTools.FormatWith(TextManager.GetUIString("DailyTurntablePanel_NextLevelTip"), wheel.UpperLevel + 1);

    /// <summary>
    /// Names just the first item of the prize, with its amount. A prize that converts to an empty
    /// list gives an empty text.
    /// </summary>
    public static string NameOf(RouletteRewardTpl prize) => AwardManager.ConvertToList(prize.Rewards) is [var item, ..]
        ? UtilTools.FormatWith(TextManager.GetUIString("Roulette_Award"), TextManager.GetNameString(item.itemInfo?.strID), item.StackNumber)
        : "";

    [OpenWith]
    public void ShowLevel(int curLevel)
    {
        BindTextFormat(Need<Text>("Desc"), "RouletteLevelUpPanel_Desc", curLevel);
        if (TemplateManager.GetTemplateData<RouletteBaseData>()?.Find(curLevel) is { } wheel)
            Need<Text>("NextLevelCondition").Content = ConditionAfter(wheel);
        // Zip stops at the shorter list, so 12 old and 10 new prizes give 10 lines, and a lower
        // level without prizes gives none.
        _lines.Show(Roulette.PrizesOf(curLevel - 1).Zip(Roulette.PrizesOf(curLevel)).ToArray(), (line, prizes) =>
        {
            line.Find("BeforeLevelUp")!.GetComponent<Text>()!.Content = NameOf(prizes.First);
            line.Find("CurrentAward")!.GetComponent<Text>()!.Content = NameOf(prizes.Second);
        });
    }

    protected override Button? FindEscapeButton() => Need<Button>("ConfirmBtn");

    protected override Button FindEnterButton() => Need<Button>("GoBtn");

    protected override void OnInit()
    {
        _lines = new(Need("AwardInfoItem"));
        BindButton("ConfirmBtn", HideSelf);
        BindButton("GoBtn", () =>
        {
            WelfarePanel.Show(WelfarePanel.ActivityTab.Welfare, (int)Data.Protocol.MessageDefine.DynamicActType.Roulette);
            HideSelf();
        });
    }
}
