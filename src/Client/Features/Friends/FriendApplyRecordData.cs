using static Orrin.Client.Features.Friends.FriendColumns;

namespace Orrin.Client.Features.Friends;

/// <summary>Who wants to be the player's friend, by their ids.</summary>
public sealed class FriendApplyRecordData()
    : FriendBaseRecordData(DataViewRecordNameDefine.FriendApplyRecordId,
        [Id, Name, Level, Country, Job, Sex, Power, GuildName, Unread, Vip], keyColumn: 0)
{
    public Listeners<FriendBaseRecordData> FriendApplyRecordChange => FriendRecordchange;
}
