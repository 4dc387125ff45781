using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>A list of other players, by name.</summary>
/// <param name="onlineCol">The column that tells whether a player is online, where there is one.</param>
/// <param name="getKey">Reads the key of a row where it isn't the name.</param>
public class FriendBaseRecordData(string tableName, int cols = 9, int onlineCol = -1, Func<ValueList, string>? getKey = null)
    : RecordData<string, FriendRecordItem>(tableName, cols, getKey ?? (static row => row.GetString(1)))
{
    /// <summary>Called after each change of a row.</summary>
    public readonly UserDelegate FriendRecordchange = new();

    /// <summary>Called with the item of a player who came or went.</summary>
    public readonly UserDelegate OnlineChange = new();

    protected override bool LoadRowData(ValueList row, out FriendRecordItem item)
    {
        item = new FriendRecordItem();
        for (int column = 0; column < GetCols(); column++)
            ReadItemData(item, row, column);
        return true;
    }

    protected override void ReadChange(FriendRecordItem item, ValueList row, int nCol) => ReadItemData(item, row, nCol);

    protected override void OnItemAdded(string key, FriendRecordItem item)
    {
        base.OnItemAdded(key, item);
        FriendRecordchange.ExecuteCalls();
    }

    protected override void OnItemRemoved(string key, FriendRecordItem item)
    {
        base.OnItemRemoved(key, item);
        FriendRecordchange.ExecuteCalls();
    }

    protected override void OnItemChanged(string key, FriendRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        if (nCol == onlineCol)
            OnlineChange.ExecuteCalls(item);
        FriendRecordchange.ExecuteCalls();
    }

    /// <summary>Copies one column of a row. Lists that differ from this one override what differs.</summary>
    protected virtual void ReadItemData(FriendRecordItem item, ValueList row, int nCol)
    {
        switch (nCol)
        {
            case 0:
                item.id = row.GetString(nCol);
                break;
            case 1:
                item.name = row.GetString(nCol);
                break;
            case 2:
                item.level = row.GetInt32(nCol);
                break;
            case 3:
                item.country = row.GetInt32(nCol);
                break;
            case 4:
                item.job = row.GetInt32(nCol);
                break;
            case 5:
                item.sex = row.GetInt32(nCol);
                break;
            case 6:
                item.power = row.GetInt32(nCol);
                break;
            case 7:
                item.guildname = row.GetString(nCol);
                break;
            case 8:
                item._vipLevel = row.GetInt32(nCol);
                break;
        }
    }
}
