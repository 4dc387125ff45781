/*
 * Offers the rewards for the dancers, one button per row of the table, and sends the chosen one.
 * OnInit builds the buttons once through AddReward, and a click runs Reward, which checks the
 * purse before it sends the type of the award. CurrencyOf links the two: it gives the icon for the
 * button and the currency for the check.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Resources;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Guild;

/// <summary>The player pays a reward for the dancers, and gets more experience for drinking.</summary>
public sealed class GuildDancerPanel : PanelLogic
{
    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        foreach (var row in TemplateManager.GetTemplateData<GuildDineAwardDancingGirlData>()?.GetAll() ?? [])
            AddReward(row);
    }

    /// <summary>
    /// Maps the spend type of the table to an icon and a currency. Any number but 0, 1 and 7 gives
    /// null: the button then keeps the picture of its template, and a click sends nothing.
    /// </summary>
    private static (string Item, CapitalType Currency)? CurrencyOf(GuildDineAwardDancingGirlTpl row) => row.SpendType switch
    {
        0 => ("CapitalCopper", CapitalType.CAPITAL_COPPER),
        1 => ("CapitalSilver", CapitalType.CAPITAL_BIND_GOLD),
        7 => ("CapitalTradeSilver", CapitalType.CAPITAL_TRADE_SILVER),
        _ => null,
    };

    private void AddReward(GuildDineAwardDancingGirlTpl row)
    {
        Node cell = Need("rewardItem").Copy(Need("rewardItemParent"));
        cell.Active = true;
        if (CurrencyOf(row) is { } money)
            BindImage(cell.FindBelow("Currency")!.GetComponent<Image>(), UtilsProp.GetItemIconPath(money.Item));
        BindImage(cell.FindChild("Background")!.GetComponent<Image>(), $"{ResourceDefine.IconFramePath}{row.AwardType}");
        BindTextFormat(cell.FindChild("Bonus")!.GetComponent<Text>(), "GuildDancerPanel_ExpAdd", row.AddExpPercent);
        cell.FindBelow("Cost")!.GetComponent<Text>()!.Content = row.SpendValue;
        BindButton(cell.GetComponent<Button>(), () => Reward(row));
    }

    private void Reward(GuildDineAwardDancingGirlTpl row)
    {
        // The purse gets this function too, so it must work by itself after the window has closed.
        // It captures the row for that.
        void Send() => GuildLife.OnLogicRequestGuildAwardDancer(row.AwardType);
        if (CurrencyOf(row) is { } money
            && ObjectManager.mRole?.Get<Purse>()
                .HaveEnoughMoney(money.Currency, UtilTools.IntParse(row.SpendValue), jumpTo: true, Send, showTip: true) == true)
            Send();
        // The window closes whether or not the reward could be paid.
        HideSelf();
    }
}
