/*
 * Mirrors friend requests by the id in column 0, so two applicants with the same name both count.
 */
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>Who wants to be the player's friend, by their ids.</summary>
public sealed class FriendApplyRecordData() : FriendBaseRecordData("friend_apply_rec", cols: 10, getKey: static row => row.GetString(0))
{
    public UserDelegate FriendApplyRecordChange => FriendRecordchange;

    protected override void ReadItemData(FriendRecordItem item, ValueList row, int nCol)
    {
        // Column 8 is passed over, because the base would store it as the VIP level.
        if (nCol == 9)
            item._vipLevel = row.GetInt32(nCol);
        else if (nCol != 8)
            base.ReadItemData(item, row, nCol);
    }
}
