using Orrin.Client.Records;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Real money can be spent.</summary>
    public bool OpenCharge => true;

    /// <summary>
    /// Whether the player has that much of a currency. An amount of −1 never passes: it only shows the way to get some.
    /// </summary>
    /// <param name="jumpTo">Who is short is led to where there is more.</param>
    /// <param name="completeCallBack">Runs after an exchange that covers the shortage.</param>
    /// <param name="showTip">Who is short is told so.</param>
    public bool HaveEnoughMoney(MoneyRecordData.CapitalType type, int needMoney, bool jumpTo = false, Action? completeCallBack = null,
        bool showTip = false) => Unbuilt.Here(true);

    /// <summary>Asks whether to pay a price in gold, bound gold first; <paramref name="callBack"/> runs on a yes.</summary>
    public void CostGold(int needNum, Action? callBack) => Unbuilt.Here();

    /// <summary>Whether the bag holds that many of an item; who is short may be led to the quick shop.</summary>
    public bool HaveEnoughItem(string itemId, int needNum, bool jumpTo = false, Action? completeCallBack = null) => Unbuilt.Here(true);

    /// <summary>Whether the role is strong enough.</summary>
    public bool HaveEnoughPower(int needNum, bool jumpTo = false, Action? completeCallBack = null) => Unbuilt.Here(true);

    /// <summary>Offers an item for sale, if the quick shop has it.</summary>
    public void FastBuyShop(string itemId, int needNum, Action? completeCallBack) => Unbuilt.Here();

    /// <summary>Opens the shop for real money.</summary>
    public static void GotoPayShopPanel() => Unbuilt.Here();

    /// <summary>Whether the auction takes an item of that colour.</summary>
    public bool CheckTradable(string itemId, int color, bool isEquip) => Unbuilt.Here(true);

    /// <summary>The icon of a currency, or "".</summary>
    public string GetCapitalIcon(MoneyRecordData.CapitalType curCapitalType) => Unbuilt.Here("");

    /// <summary>The item that stands for a currency, or "".</summary>
    public string GetCapitalId(MoneyRecordData.CapitalType curCapitalType) => Unbuilt.Here("");
}
