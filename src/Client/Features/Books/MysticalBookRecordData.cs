using Orrin.Client.Records;

namespace Orrin.Client.Features.Books;

/// <summary>The player's mystical books.</summary>
public sealed class MysticalBookRecordData()
    : RowRecordData<int, MysticalBookItem>(DataViewRecordNameDefine.MysticalBook, cols: 3, static row => row.GetInt32(0))
{
    private const int LookColumn = 2;
    private const int BookCount = 7;

    /// <summary>Raised with a book that has changed.</summary>
    public Listeners<MysticalBookItem> BookItemCallBack { get; } = new();

    /// <summary>Raised when the player has looked at a new book.</summary>
    public Listeners<MysticalBookRecordData> mysticalBookLookCallBack { get; } = new();

    /// <summary>Raised for each book that the server adds to the table, also when the role enters.</summary>
    public Listeners<MysticalBookRecordData> mysticalBookAddCallBack { get; } = new();

    public int GetMysticalBookLevel(int id) => GetValue(id)?.level ?? 0;

    public bool IsLook(int id) => GetValue(id)?.isLook == 1;

    public bool IsFirstOpenMystical() => !Enumerable.Range(1, BookCount).Any(IsLook);

    protected override void OnItemAdded(int key, MysticalBookItem item)
    {
        base.OnItemAdded(key, item);
        mysticalBookAddCallBack.Raise(this);
    }

    protected override void OnItemChanged(int key, MysticalBookItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        if (nCol == LookColumn)
            mysticalBookLookCallBack.Raise(this);
        BookItemCallBack.Raise(item);
    }
}

public sealed class MysticalBookItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public int bookID => Values.Int(0);

    /// <summary>The number of its opened pages.</summary>
    public int level => Values.Int(1);

    /// <summary>1 once the player has looked at it.</summary>
    public int isLook => Values.Int(2);
}
