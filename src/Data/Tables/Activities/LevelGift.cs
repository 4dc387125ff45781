namespace Orrin.Data.Tables;

/// <summary>A gift that is for sale to roles of some levels.</summary>
public class LevelGiftTpl : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>The id under which the server counts purchases.</summary>
    public string GiftId { get; set; } = "";
    public int Price { get; set; }
    public int MinLevel { get; set; }

    /// <summary>The first level that is too high.</summary>
    public int MaxLevel { get; set; }
    public string Title { get; set; } = "";
    public string Icon { get; set; } = "";
    [ItemKey] public string Award { get; set; } = "";
    public int LimitCount { get; set; }

    /// <summary>The VIP level from which it shows.</summary>
    public int ShowVip { get; set; }

    /// <summary>1 for a gift that can be bought again each week.</summary>
    public int Type { get; set; }

    public int GetKey() => ID;

    /// <summary>Whether the gift is meant for this level and VIP level.</summary>
    public bool IsFor(int level, int vip = int.MaxValue) => MinLevel <= level && level < MaxLevel && ShowVip <= vip;
}

[Asset("LevelGift")]
public class LevelGiftData : TemplateDict<int, LevelGiftTpl>;
