using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>Who has done the player harm.</summary>
public sealed class EnemyRecordData() : FriendBaseRecordData("enemy_rec", cols: 13, onlineCol: 9)
{
    public FriendRecordItem? GetEnemyData(string name) => GetValue(name);

    protected override void ReadItemData(FriendRecordItem item, ValueList row, int nCol)
    {
        switch (nCol)
        {
            case 8:
                break;
            case 9:
                item.online = row.GetInt32(nCol);
                break;
            case 10:
                item.hatred = row.GetInt32(nCol);
                break;
            case 11:
                item.time = row.GetInt64(nCol);
                break;
            case 12:
                item._vipLevel = row.GetInt32(nCol);
                break;
            default:
                base.ReadItemData(item, row, nCol);
                break;
        }
    }
}
