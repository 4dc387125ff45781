using Orrin.Client.Features.Character;
using Orrin.Client.Features.Shop;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Money;

/// <summary>
/// The player's currencies. Checks whether the player can pay for something, and shows how to get what is missing. Nothing here spends
/// anything.
/// </summary>
public sealed class Purse : RoleFeature
{
    /// <summary>The text for a player who would have enough gold if it weren't bound.</summary>
    private const string OnlyBoundTip = "gold_only_bound";

    public readonly MoneyRecordData moneyData = new();
    public readonly DayToplimitCapitalRecordData dayToplimitCapitalRecordData = new();

    /// <summary>Whether players can pay with real money.</summary>
    public bool OpenCharge => true;

    public override void OnEnter()
    {
        Mirror(moneyData);
        Mirror(dayToplimitCapitalRecordData);
    }

    /// <summary>Opens the shop for real money.</summary>
    public static void GotoPayShopPanel() => PayShoppingPanel.Show(ShopPanelTab.Charge);

    /// <summary>
    /// Whether the player has that much of a currency. Free gold can replace bound gold. For the other currencies, −1 is never enough, so
    /// that a button can always offer more.
    /// </summary>
    /// <param name="jumpTo">
    /// Whether a player who has too little is shown how to get more. Nothing opens for gold, or for a currency without a
    /// <see cref="CurrencyInfo.Tip"/>.
    /// </param>
    /// <param name="completeCallBack">Called after an exchange that covers the missing amount.</param>
    /// <param name="showTip">Whether to notify a player who has too little. For bound gold, that always happens.</param>
    public bool HaveEnoughMoney(
        CapitalType type, long needMoney, bool jumpTo = false, Action? completeCallBack = null, bool showTip = false)
    {
        long owned = moneyData.GetMoneyValueByType(type);
        if (needMoney != -1 && owned >= needMoney)
            return true;
        int missing = needMoney == -1 ? 1 : (int)Math.Min(int.MaxValue, needMoney - owned);
        if (type == CapitalType.CAPITAL_BIND_GOLD)
            return GoldCovers(missing);

        if (CurrencyInfo.All.GetValueOrDefault(type) is not { Tip.Length: > 0 } currency)
            return false;
        if (showTip)
            ShowTip(type == CapitalType.CAPITAL_Gold && needMoney != -1 && owned + moneyData.MBindGold >= needMoney
                ? OnlyBoundTip
                : currency.Tip);
        if (!jumpTo)
            return false;
        if (currency.CanBeExchanged)
            UIManager.CreatePanel<ExchangePanel>(window => window.Exchange(type, missing, completeCallBack));
        else if (currency.Hint.Length > 0)
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(UtilsProp.GetItemInfo(currency.Hint, 0)!, withTip: true));
        return false;
    }

    /// <summary>
    /// Lets a player who has enough gold confirm a price, of which bound gold is paid first. Then calls <paramref name="callBack"/>.
    /// </summary>
    public void CostGold(int needNum, Action? callBack)
    {
        long bound = moneyData.MBindGold;
        long freeGold = needNum - bound;
        if (freeGold > 0 && !GoldCovers(freeGold))
            return;
        string question = freeGold <= 0 ? UtilTools.FormatWith(TextManager.GetUIString("CostBindGoldTips"), needNum)
            : bound < 1 ? UtilTools.FormatWith(TextManager.GetUIString("CostGoldTips"), freeGold)
            : UtilTools.FormatWith(TextManager.GetUIString("CostBindGoldAndGoldTips"), bound, freeGold);
        SystemPrompt.ShowMsgBox("", question, PromptType.Style.CANCEL_OK, _ => callBack?.Invoke());
    }

    /// <summary>Whether the bag has that many of an item. −1 is never enough.</summary>
    /// <param name="jumpTo">
    /// Whether a window opens if there are too few: the temporary bag if the rest is in it, otherwise the quick shop if it sells the item.
    /// </param>
    public bool HaveEnoughItem(string itemId, int needNum, bool jumpTo = false, Action? completeCallBack = null)
    {
        int owned = Role.Get<Bag>().GetItemCountByItemId(itemId);
        if (needNum != -1 && owned >= needNum)
            return true;
        if (!jumpTo)
            return false;
        bool isInOverflow = needNum != -1 && owned + Instance.Get<TempPackageDataView>()!.GetPackItemCountByItemId(itemId) >= needNum;
        if (isInOverflow)
            UIManager.CreatePanel<TempPackagePanel>();
        else
            FastBuyShop(itemId, needNum == -1 ? 1 : needNum, completeCallBack);
        SystemText.ShowNoneSystemText(UtilTools.FormatWith(
            TextManager.GetUIString(isInOverflow ? "ItemWaitsForRoom" : "MountPanel_NeedMoreItem"),
            UtilTools.GetItemColorNameById(itemId)), true);
        return false;
    }

    public bool HaveEnoughPower(int needNum, bool jumpTo = false, Action? completeCallBack = null)
    {
        if (needNum != -1 && Role.mRoleInfo.power >= needNum)
            return true;
        if (jumpTo)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("MountPanel_NeedMorePower"), true);
        return false;
    }

    /// <summary>Offers an item for sale, if the quick shop has it.</summary>
    public void FastBuyShop(string itemId, int needNum, Action? completeCallBack)
    {
        if (TemplateManager.GetTemplateData<FastShopData>()?.Find(itemId) is { SalePlace: not 0 })
            UIManager.CreatePanel<FastShopPanel>(window => window.Offer(itemId, needNum, completeCallBack));
    }

    /// <summary>The icon of a currency other than gold, or "".</summary>
    public static string GetCapitalIcon(CapitalType curCapitalType) => CurrencyInfo.All.GetValueOrDefault(curCapitalType)?.Icon ?? "";

    /// <summary>The item whose window shows where to get a currency, or "".</summary>
    public static string GetCapitalId(CapitalType curCapitalType) => CurrencyInfo.All.GetValueOrDefault(curCapitalType)?.Hint ?? "";

    /// <summary>The icon of a currency that can be exchanged, or "".</summary>
    public static string ShowCapitalIcon(CapitalType capitalType) =>
        capitalType == CapitalType.CAPITAL_Gold ? "buff_yuanbao"
            : GetCapitalName(capitalType).Length > 0 ? GetCapitalIcon(capitalType)
            : "";

    /// <summary>The name under which the exchange knows a currency, or "".</summary>
    public static string GetCapitalName(CapitalType srcType) =>
        srcType is CapitalType.CAPITAL_COPPER or CapitalType.CAPITAL_Gold or CapitalType.CAPITAL_TRADE_SILVER
            ? CurrencyInfo.All[srcType].Item
            : "";

    /// <summary>The exchange rate between two currencies; null if they can't be exchanged.</summary>
    public static CapitalExchangeTpl? GetExchangeRatio(CapitalType srcType, CapitalType exType) =>
        TemplateManager.GetTemplateData<CapitalExchangeData>()?.GetAll()
            .FirstOrDefault(row => row.SrcCapital == GetCapitalName(srcType) && row.DesCapital == GetCapitalName(exType));

    private static void ShowTip(string key) => SystemText.ShowMsgTips(TextManager.GetString(key));

    private bool GoldCovers(long missing)
    {
        if (moneyData.MGold >= missing)
            return true;
        ShowTip(CurrencyInfo.All[CapitalType.CAPITAL_Gold].Tip);
        return false;
    }
}
