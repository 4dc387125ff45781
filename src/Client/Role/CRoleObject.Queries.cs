using Orrin.Client.Records;
using Orrin.Data.Tables;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>What the player has paid so far.</summary>
    public int TotalPay => mTotalPay;

    public int curFillCheck => mcurFillCheck;

    /// <summary>The daily gift of the VIP level waits to be taken.</summary>
    public bool vipDayPickItem => Unbuilt.Here(false);

    /// <summary>How many days ago the player made the role, beginning with 1.</summary>
    public long OnCreateDay => Unbuilt.Here(1L);

    /// <summary>The scene belongs to an activity.</summary>
    public bool bInActivityScene() => Unbuilt.Here(false);

    /// <summary>The text in the colour of the item's quality.</summary>
    public string GetColor(ItemInfo itemInfo, string str) => Unbuilt.Here(str);

    /// <summary>The item's name, the same for all qualities of equipment.</summary>
    public string GetName(ItemInfo? itemInfo) => Unbuilt.Here("");

    /// <summary>The name of the item's kind.</summary>
    public string GetItemTypeStr(ItemInfo itemInfo) => Unbuilt.Here("");

    /// <summary>The icon of a currency that can be exchanged, or "".</summary>
    public string ShowCapitalIcon(MoneyRecordData.CapitalType capitalType) => Unbuilt.Here("");

    /// <summary>The name under which the exchange knows a currency, or "".</summary>
    public string GetCapitalName(MoneyRecordData.CapitalType srcType) => Unbuilt.Here("");

    /// <summary>What one currency is worth in another; null if they aren't exchanged.</summary>
    public CapitalExchangeTpl? GetExchangeRatio(MoneyRecordData.CapitalType srcType, MoneyRecordData.CapitalType exType)
        => Unbuilt.Here<CapitalExchangeTpl?>(null);

    public string getAttrNameByType(int type) => Unbuilt.Here("");

    /// <summary>The number of an attribute that marks raise; 0 for others.</summary>
    public int getAttType(string att) => Unbuilt.Here(0);
}
