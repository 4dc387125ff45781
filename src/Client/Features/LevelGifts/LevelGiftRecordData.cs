using Orrin.Client.Records;

namespace Orrin.Client.Features.LevelGifts;

/// <summary>How often the player has bought each gift.</summary>
public sealed class LevelGiftRecordData()
    : RowRecordData<string, LevelGiftRecordItem>(DataViewRecordNameDefine.LevelGiftRecordName, cols: 2, static row => row.GetString(0))
{
    private const int PermanentType = 0;
    private const int WeeklyType = 1;

    public LevelGiftRecordItem? GetLevelGiftRecordItem(string giftId) => GetValue(giftId);

    /// <summary>Whether a gift for a level is left to buy, at any VIP level.</summary>
    public bool CanBuyLevelGift(int level) =>
        TemplateManager.GetTemplateData<LevelGiftData>()?.GetAll().Any(gift => gift.IsFor(level) && CanBuy(gift)) == true;

    private bool CanBuy(LevelGiftTpl gift) => GetValue(gift.GiftId) is { } item
        ? gift.Type is PermanentType or WeeklyType && item.buyNum < gift.LimitCount
        : gift.Type == PermanentType;
}

public sealed class LevelGiftRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public string giftId => Values.Text(0);
    public int buyNum => Values.Int(1);
}
