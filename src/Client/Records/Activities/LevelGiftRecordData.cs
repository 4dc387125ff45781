namespace Orrin.Client.Records;

/// <summary>How often the player bought each gift for a level.</summary>
public sealed class LevelGiftRecordData()
    : RowRecordData<string, LevelGiftRecordItem>("level_gift_rec", cols: 2, static row => row.GetString(0));

public sealed class LevelGiftRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public string giftId => Values.Text(0);
    public int buyNum => Values.Int(1);
}
