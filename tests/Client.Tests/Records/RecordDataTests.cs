/*
 * Checks how a record view keeps up with the rows of its table, using CommerceRecordData as the
 * example. ServerTable passes each edit of its rows to the view, and AddChange writes the
 * resulting changes to _changes as mode, key and count. Rows hold the key in column 0 and the
 * count in column 1. The test framework creates the class anew for each test, so the three fields
 * always start fresh.
 */
using Orrin.Client.Features.Shop;
using Orrin.Client.Records;
using Orrin.Framework.Tests;

namespace Orrin.Client.Tests.Records;

/// <summary>How a view follows its table, and calls its listeners.</summary>
public class RecordDataTests
{
    private readonly CommerceRecordData _view = new();
    private readonly List<string> _changes = [];
    private readonly ServerTable _table;

    public RecordDataTests()
    {
        _table = new ServerTable(_view);
        _view.Changed.Add(AddChange);
    }

    [Fact]
    public void FollowsAddedChangedAndRemovedRows()
    {
        _table.Add("sword", 1, 0);
        _table.Insert(0, "tea", 2, 0);
        // The insertion at the front has moved "sword" to row 1, so this sets its count to 5.
        _table.Set(1, 1, 5);
        Assert.Equal(["tea", "sword"], _view.GetAllData().Keys);
        Assert.Equal(5, _view.GetValue("sword").buyCount);

        _table.Remove(0);
        _table.Clear();

        // A single removal still lets the listener read the old count, 2. Clear drops the values
        // first, so "sword" reports 0 and not 5.
        Assert.Equal(["ADD sword 1", "ADD tea 2", "UPDATE sword 5", "REMOVE tea 2", "REMOVE sword 0"], _changes);
        Assert.Empty(_view.GetAllData());
        // An unknown key gives an item without values, not null, and its numbers read as zero.
        Assert.False(_view.GetValue("sword").Values.IsValid());
        Assert.Equal(0, _view.GetValue("sword").buyCount);
    }

    [Fact]
    public void IncompleteRowsAreIgnoredAndLoggedOnce()
    {
        using var log = new LogCapture();
        _table.Add("sword", 1);
        _table.Add("tea", 1);
        _table.Set(0, 1, 2);
        _table.Remove(0);
        Assert.Empty(_changes);
        // Two short rows, an edit and a removal leave one warning together.
        Assert.Equal(["A row of shop_commerce_purchase_record is left out: it has 2 columns instead of 3"], log.Warnings);
    }

    [Fact]
    public void ASecondRowWithTheSameKeyReplacesTheFirstOnceItIsRemoved()
    {
        _table.Add("tea", 1, 0);
        _table.Add("tea", 2, 0);
        _table.Set(1, 1, 3);
        _table.Remove(0);
        _table.Set(0, 1, 4);
        // The second "tea" row stays silent, even when its count becomes 3. Once the first is
        // removed, it is added with that 3, moves up to row 0 and reports its next edit as usual.
        Assert.Equal(["ADD tea 1", "REMOVE tea 1", "ADD tea 3", "UPDATE tea 4"], _changes);
    }

    [Fact]
    public void ARowCanChangeItsKey()
    {
        _table.Add("tea", 1, 0);
        _table.Add("sword", 2, 0);
        _table.Add("tea", 3, 0);
        _changes.Clear();

        _table.Set(0, 0, "sword");
        Assert.Equal(["sword", "tea"], _view.GetAllData().Keys);
        _table.Set(1, 0, "bow");

        // Renaming row 0 lets the third row take over "tea", and the renamed row displaces the
        // "sword" of row 1, as the earlier row wins. Renaming that hidden row to "bow" therefore
        // raises just an ADD.
        Assert.Equal(["REMOVE tea 1", "ADD tea 3", "REMOVE sword 2", "ADD sword 1", "ADD bow 2"], _changes);
        Assert.Equal(["sword", "bow", "tea"], _view.GetAllData().Keys);
    }

    [Fact]
    public void AnItemWithoutItsRowReadsZeros()
    {
        _table.Add("tea", 1, 0);
        CommerceRecordItem kept = _view.GetValue("tea");
        _table.Remove(0);
        _table.Add("sword", 2, 0);
        // Row 0 now belongs to "sword", and the kept item must not show its values.
        Assert.Equal(("", 0, false), (kept.itemId, kept.buyCount, kept.Values.IsValid()));
    }

    [Fact]
    public void ListenersCanBeAddedAndRemovedDuringAChangeAndCanFail()
    {
        // Added again below, so that AddChange runs after the listener that throws.
        _view.Changed.Remove(AddChange);
        _view.Changed.Add(Leave);
        _view.Changed.Add(Fail);
        _view.Changed.Add(AddChange);

        _table.Add("tea", 1, 0);
        _table.Add("sword", 2, 0);

        // A listener added during a change first hears the next one, so "joiner" follows "sword".
        // One that removes itself is not called again, and the exception keeps no other listener
        // from running.
        Assert.Equal(["leaver", "ADD tea 1", "ADD sword 2", "joiner"], _changes);

        void Leave(RecordChange<string, CommerceRecordItem> change)
        {
            _changes.Add("leaver");
            _view.Changed.Remove(Leave);
            _view.Changed.Add(Join);
        }

        void Join(RecordChange<string, CommerceRecordItem> change) => _changes.Add("joiner");

        static void Fail(RecordChange<string, CommerceRecordItem> change) => throw new InvalidOperationException("broken");
    }

    private void AddChange(RecordChange<string, CommerceRecordItem> change) =>
        _changes.Add($"{change.Mode} {change.Key} {change.Item.buyCount}");
}
