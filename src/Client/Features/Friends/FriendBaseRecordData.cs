using Orrin.Client.Records;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;
using static Orrin.Client.Features.Friends.FriendColumns;

namespace Orrin.Client.Features.Friends;

/// <summary>A list of other players.</summary>
/// <param name="columns">The table's columns in order. Fields without a column stay empty.</param>
/// <param name="keyColumn">The key's column, if it isn't the name.</param>
public class FriendBaseRecordData(string tableName, FriendColumn[] columns, int keyColumn = 1)
    : RecordData<string, FriendRecordItem>(tableName, cols: keyColumn + 1, row => row.GetString(keyColumn))
{
    /// <summary>A list of recommended players, or of those nearby.</summary>
    public FriendBaseRecordData(string tableName) : this(tableName, [Id, Name, Level, Country, Job, Sex, Power, GuildName, Vip])
    {
    }

    /// <summary>Raised on each change of the list.</summary>
    public Listeners<FriendBaseRecordData> FriendRecordchange { get; } = new();

    public Listeners<FriendRecordItem> OnlineChange { get; } = new();

    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        FriendRecordchange.Raise(this);
    }

    protected override bool LoadRowData(ValueList row, out FriendRecordItem item)
    {
        item = new FriendRecordItem();
        for (int column = 0; column < row.GetCount(); column++)
            ReadChange(item, row, column);
        return true;
    }

    protected override void ReadChange(FriendRecordItem item, ValueList row, int nCol) =>
        columns.ElementAtOrDefault(nCol)?.Invoke(item, row.GetValue(nCol)!);

    protected override void OnItemAdded(string key, FriendRecordItem item)
    {
        base.OnItemAdded(key, item);
        FriendRecordchange.Raise(this);
    }

    protected override void OnItemRemoved(string key, FriendRecordItem item)
    {
        base.OnItemRemoved(key, item);
        FriendRecordchange.Raise(this);
    }

    protected override void OnItemChanged(string key, FriendRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        if (columns.ElementAtOrDefault(nCol) == Online)
            OnlineChange.Raise(item);
        FriendRecordchange.Raise(this);
    }
}
