namespace Orrin.Client.Records;

/// <summary>Up to which level the player can open each mystical book.</summary>
public sealed class MysticalBookActiveRecordData()
    : RowRecordData<int, MysticalBookActiveRecordItem>("mystical_book_can_activate", cols: 2, static row => row.GetInt32(0));

public struct MysticalBookActiveRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int bookID => Values.Int(0);
    public readonly int level => Values.Int(1);
}
