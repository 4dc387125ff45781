/*
 * Copies each row of friend_rec into an item keyed by name and answers questions about friends
 * from these copies. The base list reads columns 0 to 7, and the override here reads the rest. A
 * change in column 8 also raises OnlineChange, before the general notice of a change.
 */
using System.Linq;
using Orrin.Client.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>The player's friends.</summary>
public sealed class FriendRecordData() : FriendBaseRecordData("friend_rec", cols: 21, onlineCol: 8)
{
    public List<FriendRecordItem> GetAllFriendList() => [.. datas.Values];

    public int GetFriendCount() => datas.Count;

    /// <summary>
    /// A new list each time, but with the mirror's own items, whose values go on changing with
    /// their rows.
    /// </summary>
    public List<FriendRecordItem> GetOnlineFriendList() => [.. datas.Values.Where(friend => friend.online == 1)];

    public bool IsMyFriend(string name) => HasKey(name);

    /// <summary>Whether somebody is a sworn brother or sister of the player.</summary>
    public bool IsRelationShip(string name) => GetValue(name)?.relation == 1;

    /// <summary>
    /// The highest intimacy level of the friends, leaving out an entry with the role's own name.
    /// Levels 3 and 7 give 7. Without friends, or while there is no role, DefaultIfEmpty supplies a
    /// single 0, without which Max would throw.
    /// </summary>
    public int GetMaxIntimacyLevel()
    {
        string? self = ObjectManager.mRole?.Name;
        return datas.Values.Where(friend => self != null && friend.name != self).Select(friend => friend.intimacyLevel).DefaultIfEmpty().Max();
    }

    protected override void ReadItemData(FriendRecordItem item, ValueList row, int nCol)
    {
        switch (nCol)
        {
            // The base takes column 8 for the VIP level, which is in column 20 here, so this case
            // must not fall through to it.
            case 8:
                item.online = row.GetInt32(nCol);
                break;
            case 9:
                item.lastTime = row.GetInt64(nCol);
                break;
            case 10:
                item.intimacyLevel = row.GetInt32(nCol);
                break;
            case 11:
                item.intimacyExp = row.GetInt32(nCol);
                break;
            case 12:
                item.sumFlower = row.GetInt32(nCol);
                break;
            case 13:
                item.weekFlower = row.GetInt32(nCol);
                break;
            case 14:
                item.sendFlower = row.GetInt32(nCol);
                break;
            case 15:
                item.receiveFlower = row.GetInt32(nCol);
                break;
            case 16:
                item.teamID = row.GetInt32(nCol);
                break;
            case 17:
                item.relation = row.GetInt32(nCol);
                break;
            case 18:
                item.appellation = row.GetString(nCol);
                break;
            case 19:
                item.sowrnAisTime = row.GetInt64(nCol);
                break;
            case 20:
                item._vipLevel = row.GetInt32(nCol);
                break;
            default:
                base.ReadItemData(item, row, nCol);
                break;
        }
    }
}
