using Orrin.Client.Features.Character;
using Orrin.Client.Features.Shop;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Money;

/// <summary>
/// What the player owns of each currency, whether he can pay for what he wants, and how he gets what he lacks.
/// Nothing here spends anything.
/// </summary>
public sealed class Purse : RoleFeature
{
    /// <summary>For who has the gold, but much of it is bound.</summary>
    private const string OnlyBound = "gold_only_bound";

    public readonly MoneyRecordData moneyData = new();
    public readonly DayToplimitCapitalRecordData dayToplimitCapitalRecordData = new();

    /// <summary>Real money can be spent.</summary>
    public bool OpenCharge => true;

    public override void OnEnter()
    {
        Mirror(moneyData);
        Mirror(dayToplimitCapitalRecordData);
    }

    /// <summary>Opens the shop for real money.</summary>
    public static void GotoPayShopPanel() => PayShoppingPanel.Show(ShopPanelTab.Charge);

    /// <summary>
    /// Whether the player has that much of a currency. An amount of −1 never passes: it only shows the way to get some.
    /// </summary>
    /// <param name="jumpTo">Who is short is led to where there is more.</param>
    /// <param name="completeCallBack">Runs after an exchange that covers the shortage.</param>
    /// <param name="showTip">Who is short is told so.</param>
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
            Tip(type == CapitalType.CAPITAL_Gold && needMoney != -1 && owned + moneyData.MBindGold >= needMoney ? OnlyBound : currency.Tip);
        if (!jumpTo)
            return false;
        if (currency.CanBeExchanged)
            UIManager.CreatePanel<ExchangePanel>(window => window.Exchange(type, missing, completeCallBack));
        else if (currency.Hint.Length > 0)
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(UtilsProp.GetItemInfo(currency.Hint, 0)!, withTip: true));
        return false;
    }

    /// <summary>Asks whether to pay a price in gold, bound gold first; <paramref name="callBack"/> runs on a yes.</summary>
    public void CostGold(int needNum, Action? callBack)
    {
        long bound = moneyData.MBindGold;
        long rest = needNum - bound;
        if (rest > 0 && !GoldCovers(rest))
            return;
        string question = rest <= 0 ? UtilTools.FormatWith(TextManager.GetUIString("CostBindGoldTips"), needNum)
            : bound < 1 ? UtilTools.FormatWith(TextManager.GetUIString("CostGoldTips"), rest)
            : UtilTools.FormatWith(TextManager.GetUIString("CostBindGoldAndGoldTips"), bound, rest);
        SystemPrompt.ShowMsgBox("", question, PromptType.Style.CANCEL_OK, _ => callBack?.Invoke());
    }

    /// <summary>
    /// Whether the bag holds that many of an item. Who is short may be led to what waits for room in it, or else to the quick shop.
    /// −1 never passes, and offers one.
    /// </summary>
    public bool HaveEnoughItem(string itemId, int needNum, bool jumpTo = false, Action? completeCallBack = null)
    {
        int owned = Role.Get<Bag>().GetItemCountByItemId(itemId);
        if (needNum != -1 && owned >= needNum)
            return true;
        if (!jumpTo)
            return false;
        bool waits = needNum != -1 && owned + Instance.Get<TempPackageDataView>()!.GetPackItemCountByItemId(itemId) >= needNum;
        if (waits)
            UIManager.CreatePanel<TempPackagePanel>();
        else
            FastBuyShop(itemId, needNum == -1 ? 1 : needNum, completeCallBack);
        SystemText.ShowNoneSystemText(UtilTools.FormatWith(
            TextManager.GetUIString(waits ? "ItemWaitsForRoom" : "MountPanel_NeedMoreItem"), UtilTools.GetItemColorNameById(itemId)), true);
        return false;
    }

    /// <summary>Whether the role is strong enough.</summary>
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

    /// <summary>The icon of a currency, or "".</summary>
    public static string GetCapitalIcon(CapitalType curCapitalType) => CurrencyInfo.All.GetValueOrDefault(curCapitalType)?.Icon ?? "";

    /// <summary>The item whose window tells of a currency, or "".</summary>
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

    /// <summary>What one currency is worth in another; null if they aren't exchanged.</summary>
    public static CapitalExchangeTpl? GetExchangeRatio(CapitalType srcType, CapitalType exType) =>
        TemplateManager.GetTemplateData<CapitalExchangeData>()?.GetAll()
            .FirstOrDefault(row => row.SrcCapital == GetCapitalName(srcType) && row.DesCapital == GetCapitalName(exType));

    private static void Tip(string key) => SystemText.ShowMsgTips(TextManager.GetString(key));

    private bool GoldCovers(long missing)
    {
        if (moneyData.MGold >= missing)
            return true;
        Tip(CurrencyInfo.All[CapitalType.CAPITAL_Gold].Tip);
        return false;
    }
}
