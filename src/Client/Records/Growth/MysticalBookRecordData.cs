namespace Orrin.Client.Records;

/// <summary>The player's mystical books.</summary>
public sealed class MysticalBookRecordData()
    : RowRecordData<int, MysticalBookItem>("mystical_book_rec", cols: 3, static row => row.GetInt32(0));

public sealed class MysticalBookItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public int bookID => Values.Int(0);

    /// <summary>0 is closed.</summary>
    public int level => Values.Int(1);

    /// <summary>1 once the player has looked at it.</summary>
    public int isLook => Values.Int(2);
}
