/*
 * Keeps the random attributes of mystical books in two tables of the same shape, one for those in
 * effect and one for unsaved refining results. A row holds only a book id and a package id; the
 * attribute's name and value are looked up through PropManager at each read. Both tables raise a
 * callback for each added row so that windows can repaint, and the result table also does so for
 * removed rows.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Records;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Books;

/// <summary>Random attributes of mystical books: a row for each attribute of a book.</summary>
public abstract class BookBaptiseRecordData(string tableName)
    : RowRecordData<ValueList, MysticalBookBaptiseRecordItem>(tableName, cols: 1, static row => row)
{
    /// <summary>
    /// The key is the row itself and not the book id, so one book can have several rows and finding
    /// them takes a scan of the table. The list is new, and empty for a book without rows.
    /// </summary>
    public List<MysticalBookBaptiseRecordItem> GetMysticalBookBaptiseData(int id) => [.. datas.Values.Where(item => item.bookID == id)];
}

/// <summary>The random attributes that books have.</summary>
public sealed class MysticalBookBaptiseRecordData() : BookBaptiseRecordData(DataViewRecordNameDefine.MysticalBookBaptise)
{
    public Listeners<MysticalBookBaptiseRecordData> mysticalBookChangedCallBack { get; } = new();

    /// <summary>The sums of the books' random attributes.</summary>
    public Dictionary<string, int> GetMysticalBookAttr()
    {
        // Adds up the values by attribute name across books, so 30 and 20 of the same attribute
        // become one entry of 50. Only books in the template table are counted, and without that
        // table the result is empty.
        var totals = new Dictionary<string, int>();
        IEnumerable<int> books = TemplateManager.GetTemplateData<MysticalBookActivityData>()?.MysticalBookActivityDic.Keys
            ?? Enumerable.Empty<int>();
        foreach (MysticalBookBaptiseRecordItem item in books.SelectMany(GetMysticalBookBaptiseData))
            totals[item.attrName] = totals.GetValueOrDefault(item.attrName) + item.attrValue;
        return totals;
    }

    protected override void OnItemAdded(ValueList key, MysticalBookBaptiseRecordItem item) => mysticalBookChangedCallBack.Raise(this);
}

/// <summary>Results of refining that the player hasn't saved.</summary>
public sealed class MysticalBookBaptiseResultRecordData() : BookBaptiseRecordData(DataViewRecordNameDefine.MysticalBookBaptiseResult)
{
    public Listeners<MysticalBookBaptiseResultRecordData> mysticalBookResultChangedCallBack { get; } = new();

    protected override void OnItemAdded(ValueList key, MysticalBookBaptiseRecordItem item) => mysticalBookResultChangedCallBack.Raise(this);

    /// <summary>
    /// Removal counts here as well, because a listener would otherwise go on showing a result that
    /// is gone.
    /// </summary>
    protected override void OnItemRemoved(ValueList key, MysticalBookBaptiseRecordItem item) =>
        mysticalBookResultChangedCallBack.Raise(this);
}

public struct MysticalBookBaptiseRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int bookID => Values.Int(0);
    public readonly int packageID => Values.Int(1);

    public readonly string attrName => PropManager.GetBaseInfo(packageID).ValueName;
    public readonly int attrValue => TemplateUtilTools.IntParse(PropManager.GetBaseInfo(packageID).ValueNum);
}
