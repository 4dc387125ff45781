using static Orrin.Client.Features.Friends.FriendColumns;

namespace Orrin.Client.Features.Friends;

/// <summary>The friend requests that the player hasn't answered, by the sender's id.</summary>
public sealed class FriendApplyRecordData()
    : FriendBaseRecordData(DataViewRecordNameDefine.FriendApplyRecordId,
        [Id, Name, Level, Country, Job, Sex, Power, GuildName, Unused, Vip], keyColumn: 0)
{
    public Listeners<FriendBaseRecordData> FriendApplyRecordChange => FriendRecordchange;
}
