/*
 * Reads the player's enemies, keyed by name because column 1 is the default key, and looks one up.
 */
using static Orrin.Client.Features.Friends.FriendColumns;

namespace Orrin.Client.Features.Friends;

public sealed class EnemyRecordData()
    : FriendBaseRecordData(DataViewRecordNameDefine.EnemyRecordID,
        [Id, Name, Level, Country, Job, Sex, Power, GuildName, Unused, Online, Hatred, Time, Vip])
{
    public FriendRecordItem? GetEnemyData(string name) => GetValue(name);
}
