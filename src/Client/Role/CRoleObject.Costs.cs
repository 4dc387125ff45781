using Orrin.Client.Features.Character;
using CapitalType = Orrin.Client.Records.MoneyRecordData.CapitalType;

namespace Orrin.Client.Role;

/// <summary>Whether the player can pay for what he wants, and how he gets what he lacks. Nothing here spends anything.</summary>
public partial class CRoleObject
{
    private const string NoGold = "ui_form_nation_official_module_35";
    private const int ChargeTab = 3;

    /// <summary>Currencies without an entry are never offered, and have no looks.</summary>
    private static readonly Dictionary<CapitalType, Currency> Currencies = new()
    {
        [CapitalType.CAPITAL_COPPER] = new(Tip: "ui_form_guild_20", Icon: "buff_tongqian01", Item: "CapitalCopper", CanBeExchanged: true),
        [CapitalType.CAPITAL_Gold] = new(Tip: NoGold),
        [CapitalType.CAPITAL_BATTLE_SOUL] = new(Tip: "sys_shop_battle_soul_not_enough", Icon: "money_04", Item: "CapitalBattleSoul"),
        [CapitalType.CAPITAL_HONOR] = new(Icon: "money_05", Item: "CapitalExploit"),
        [CapitalType.CAPITAL_CHIVALRY] = new(Tip: "sys_shop_chivalry_not_enough", Icon: "money_14", Item: "CapitalChivalry"),
        [CapitalType.CAPITAL_TRADE_SILVER] = new(Tip: "sys_secret_scene_22", Icon: "money_16", CanBeExchanged: true),
        [CapitalType.CAPITAL_CAMPVALUE] = new(Tip: "sys_shop_campvalue_not_enough", Icon: "money_18", Item: "CapitalCampvalue"),
        [CapitalType.CAPITAL_WISH] = new(Tip: "sys_shop_honor_not_enough", Icon: "money_19", Item: "CapitalWishScore"),
        [CapitalType.CAPITAL_GUILD_CURRENCY] = new(Tip: "sys_shop_guild_not_enough", Item: "CapitalGuild"),
    };

    /// <summary>Real money can be spent.</summary>
    public bool OpenCharge => true;

    /// <summary>Opens the shop for real money.</summary>
    public static void GotoPayShopPanel() => UIManager.CreatePanel("PayShoppingPanel", true, ChargeTab);

    /// <summary>
    /// Whether the player has that much of a currency. An amount of −1 never passes: it only shows the way to get some.
    /// </summary>
    /// <param name="jumpTo">Who is short is led to where there is more.</param>
    /// <param name="completeCallBack">Runs after an exchange that covers the shortage.</param>
    /// <param name="showTip">Who is short is told so.</param>
    public bool HaveEnoughMoney(CapitalType type, int needMoney, bool jumpTo = false, Action? completeCallBack = null, bool showTip = false)
    {
        long owned = moneyData.GetMoneyValueByType(type);
        if (needMoney != -1 && owned >= needMoney)
            return true;
        int missing = needMoney == -1 ? 1 : (int)(needMoney - owned);
        if (type == CapitalType.CAPITAL_BIND_GOLD)
            return GoldCovers(missing);

        if (!Currencies.TryGetValue(type, out Currency? currency) || currency.Tip.Length == 0)
            return false;
        if (showTip)
            Tip(currency.Tip);
        if (!jumpTo)
            return false;
        if (currency.CanBeExchanged)
            UIManager.CreatePanel("ExchangePanel", true, type, missing, completeCallBack);
        else if (currency.Item.Length > 0)
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(UtilsProp.GetItemInfo(currency.Item, 0)!, withTip: true));
        return false;
    }

    /// <summary>Asks whether to pay a price in gold, bound gold first; <paramref name="callBack"/> runs on a yes.</summary>
    public void CostGold(int needNum, Action? callBack)
    {
        long bound = moneyData.MBindGold;
        long rest = needNum - bound;
        if (rest > 0 && !GoldCovers(rest))
            return;
        string question = rest <= 0 ? string.Format(TextManager.GetUIString("CostBindGoldTips"), needNum)
            : bound < 1 ? string.Format(TextManager.GetUIString("CostGoldTips"), rest)
            : string.Format(TextManager.GetUIString("CostBindGoldAndGoldTips"), bound, rest);
        SystemPrompt.ShowMsgBox("", question, PromptType.Style.CANCEL_OK, _ => callBack?.Invoke());
    }

    /// <summary>Whether the bag holds that many of an item; who is short may be led to the quick shop. −1 never passes, and offers one.</summary>
    public bool HaveEnoughItem(string itemId, int needNum, bool jumpTo = false, Action? completeCallBack = null)
    {
        if (needNum != -1 && GetItemCountByItemId(itemId) >= needNum)
            return true;
        if (jumpTo)
        {
            FastBuyShop(itemId, needNum == -1 ? 1 : needNum, completeCallBack);
            SystemText.ShowNoneSystemText(TextManager.GetUIString("MountPanel_NeedMoreItem"), true);
        }
        return false;
    }

    /// <summary>Whether the role is strong enough.</summary>
    public bool HaveEnoughPower(int needNum, bool jumpTo = false, Action? completeCallBack = null)
    {
        if (needNum != -1 && mRoleInfo.power >= needNum)
            return true;
        if (jumpTo)
            SystemText.ShowNoneSystemText(TextManager.GetUIString("MountPanel_NeedMorePower"), true);
        return false;
    }

    /// <summary>Offers an item for sale, if the quick shop has it.</summary>
    public void FastBuyShop(string itemId, int needNum, Action? completeCallBack)
    {
        if (TemplateManager.GetTemplateData<FastShopData>()?.Find(itemId) is { SalePlace: not 0 })
            UIManager.CreatePanel("FastShopPanel", true, itemId, needNum, completeCallBack);
    }

    /// <summary>Whether the auction takes an item of that colour.</summary>
    public bool CheckTradable(string itemId, int color, bool isEquip) =>
        TemplateManager.GetTemplateData<AuctionItemData>()?.HasTemplate($"{(isEquip ? EquipClientData.WithoutQuality(itemId) : itemId)}_{color}") == true;

    /// <summary>A prompt's yes: walks to the place that the game's constants name for it.</summary>
    public void ConfirmTOSWTY(object? data) => GoToTargetPos(GameConfigManager.GetStrVal("SWTY"));

    /// <summary>The icon of a currency, or "".</summary>
    public string GetCapitalIcon(CapitalType curCapitalType) => Currencies.GetValueOrDefault(curCapitalType)?.Icon ?? "";

    /// <summary>The item that stands for a currency, or "".</summary>
    public string GetCapitalId(CapitalType curCapitalType) => Currencies.GetValueOrDefault(curCapitalType)?.Item ?? "";

    private static void Tip(string key) => SystemText.ShowMsgTips(TextManager.GetString(key));

    private bool GoldCovers(long missing)
    {
        if (moneyData.MGold >= missing)
            return true;
        Tip(NoGold);
        return false;
    }

    /// <param name="Tip">Tells who is short of it.</param>
    private sealed record Currency(string Tip = "", string Icon = "", string Item = "", bool CanBeExchanged = false);
}
