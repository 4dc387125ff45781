namespace Orrin.Data.Tables;

/// <summary>The kind of an item: the hundreds of <see cref="ItemInfo.iItemType"/>.</summary>
public enum ItemInfoType
{
    None = 0,
    Equip = 1,
    Jewel = 2,
    Horse = 4,
    Role = 5,
    Capital = 6,
    Frag = 7,
    Item = 8,
    Enchanting = 9,
    Fashion = 10,
    BianStone = 11,
    Mark = 30,
}

public enum ItemQuality
{
    White = 0,
    Green = 1,
    Blue = 2,
    Purple = 3,
    Orange = 4,
    Red = 5,
}

public enum ItemContainerType
{
    Bag = 0,
    TempBag = 1,
}

/// <summary>An item of a bag, or a currency. Equipment, gems, souls and bian stones have additional columns.</summary>
public class ItemInfo : ITemplate<string>
{
    private static readonly string[] s_colors = ["#938d98", "#258838", "#0871FE", "#9B20D0", "#AD6E1D", "#E40000"];

    public string strID { get; set; } = "";

    /// <summary>The icon's name.</summary>
    public string strPhoto { get; set; } = "";

    /// <summary>What the item is for: "Material", "ToolItem", "BoxItem" …</summary>
    public string strScript { get; set; } = "";
    public string resource { get; set; } = "";
    public int iItemType { get; set; }

    /// <summary>An <see cref="ItemQuality"/>.</summary>
    public int iColorLevel { get; set; }

    /// <summary>The largest stack.</summary>
    public int iMaxAmount { get; set; }
    public int iLimitLevel { get; set; }
    public int iSellPrice { get; set; }
    public int iValidType { get; set; }
    public int iValidTime { get; set; }

    /// <summary>1 for a fragment.</summary>
    public int IsFrag { get; set; }

    [KeyOf(typeof(ItemBtnData))] public string BtnList { get; set; } = "";

    /// <summary>
    /// The links to the sources of the item, each with its minimum level, as "link:20". The packer derives them from the tables that give
    /// items.
    /// </summary>
    [Derived][KeyOf(typeof(LinkData))] public string SourceList { get; set; } = "";
    public ItemContainerType itemContainerType { get; set; }
    public bool isShowButtonList { get; set; } = true;

    /// <summary>The unique id of the player's item that this copy of the row describes.</summary>
    [RunTime] public string uniqueId { get; set; } = "";

    public int itemType => iItemType / 100;
    public int quality => iColorLevel;
    public bool IsEquip => itemType == (int)ItemInfoType.Equip;
    public bool IsBianStone => itemType == (int)ItemInfoType.BianStone;

    /// <summary>The quality's colour as "#rrggbbaa".</summary>
    public string nameColor => ColorOf(iColorLevel) + "FF";

    /// <summary>The quality's colour as "#rrggbb"; for red it has the alpha part, too.</summary>
    public string nameColorNoAlpha => iColorLevel == (int)ItemQuality.Red ? nameColor : ColorOf(iColorLevel);

    public string GetKey() => strID;

    public virtual void Init() { }

    /// <summary>A copy for a single stack. Its values can change without changing the row, which is shared.</summary>
    public ItemInfo Copy() => (ItemInfo)MemberwiseClone();

    private static string ColorOf(int quality) => s_colors[(uint)quality < s_colors.Length ? quality : 0];
}

[Asset("ItemClient")]
public class ItemClientData : TemplateDict<string, ItemInfo>;
