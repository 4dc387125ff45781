/*
 * Gives the enemy table a column order of its own and finds enemies by name.
 */
using static Orrin.Client.Records.FriendColumns;

namespace Orrin.Client.Records;

/// <summary>Who has done the player harm.</summary>
public sealed class EnemyRecordData()
    : FriendBaseRecordData(DataViewRecordNameDefine.EnemyRecordID, [Id, Name, Level, Country, Job, Sex, Power, Guild, Unread, Online, Hatred, Time, Vip])
{
    /// <summary>
    /// Null if nobody of that name is listed.
    /// </summary>
    public FriendRecordItem? GetEnemyData(string name) => GetValue(name);
}
