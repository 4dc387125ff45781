using static Orrin.Client.Features.Friends.FriendColumns;

namespace Orrin.Client.Features.Friends;

/// <summary>Who has done the player harm.</summary>
public sealed class EnemyRecordData()
    : FriendBaseRecordData(DataViewRecordNameDefine.EnemyRecordID,
        [Id, Name, Level, Country, Job, Sex, Power, GuildName, Unread, Online, Hatred, Time, Vip])
{
    public FriendRecordItem? GetEnemyData(string name) => GetValue(name);
}
