/*
 * Copies the rows of blacklist_rec into items that are looked up by the name in column 1.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>Whom the player wants to hear nothing of.</summary>
public sealed class BlackListRecordData() : FriendBaseRecordData("blacklist_rec", cols: 5)
{
    public List<FriendRecordItem> GetBlackList() => [.. datas.Values];

    protected override void ReadItemData(FriendRecordItem item, ValueList row, int nCol)
    {
        // This table has no level, so country, job and sex are one column further left than in the
        // base list, which still reads columns 0 and 1.
        switch (nCol)
        {
            case 2:
                item.country = row.GetInt32(nCol);
                break;
            case 3:
                item.job = row.GetInt32(nCol);
                break;
            case 4:
                item.sex = row.GetInt32(nCol);
                break;
            default:
                base.ReadItemData(item, row, nCol);
                break;
        }
    }
}
