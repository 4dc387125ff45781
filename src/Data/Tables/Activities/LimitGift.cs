using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A gift of the timed sale.</summary>
public class TplLimitGift : ITemplate<int>
{
    public int ID { get; set; }
    public int Day { get; set; }

    /// <summary>Its index within the day.</summary>
    public int Index { get; set; }
    [ItemKey] public string GiftId { get; set; } = "";
    public int RealPrice { get; set; }

    /// <summary>The price before the discount.</summary>
    public int Price { get; set; }
    public int Amount { get; set; }
    public string Items { get; set; } = "";
    public int Discount { get; set; }

    /// <summary>Whether it can still be bought.</summary>
    [RunTime] public bool CanBuy { get; set; } = true;

    public int GetKey() => ID;
}

[Asset("LimitGift")]
public class LimitGiftData : TemplateDict<int, TplLimitGift>
{
    public List<TplLimitGift> GetLimitGiftList(int day) => [.. data.Where(gift => gift.Day == day)];

    public TplLimitGift? GetLimitData(int day, int index) => data.FirstOrDefault(gift => gift.Day == day && gift.Index == index);
}
