/*
 * Reads the friend table, keyed by name, and answers questions about it. The column list must
 * match the table's order.
 */
using static Orrin.Client.Features.Friends.FriendColumns;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's friends.</summary>
public sealed class FriendRecordData()
    : FriendBaseRecordData(DataViewRecordNameDefine.FriendMemRecordId,
    [
        Id, Name, Level, Country, Job, Sex, Power, GuildName, Online, LastTime, IntimacyLevel, IntimacyExp, SumFlower, WeekFlower,
        SendFlower,
        ReceiveFlower, TeamId, Relation, Appellation, NextCall, Vip,
    ])
{
    /// <summary>
    /// A new list, so it can be walked while friends are added or removed; the items themselves are
    /// shared.
    /// </summary>
    public List<FriendRecordItem> GetAllFriendList() => [.. datas.Values];

    public int GetFriendCount() => datas.Count;

    public List<FriendRecordItem> GetOnlineFriendList() => [.. datas.Values.Where(friend => friend.online == 1)];

    public bool IsMyFriend(string name) => HasKey(name);

    /// <summary>Whether a friend is a sworn brother or sister of the player.</summary>
    public bool IsRelationShip(string name) => GetValue(name)?.relation == 1;

    /// <summary>
    /// Skips a row with the player's own name. Levels 7, 4 and 1 give 7; without friends or a role,
    /// DefaultIfEmpty supplies 0 and Max doesn't throw.
    /// </summary>
    public int GetMaxIntimacyLevel()
    {
        string? self = ObjectManager.mRole?.Name;
        return datas.Values
            .Where(friend => self != null && friend.name != self)
            .Select(friend => friend.intimacyLevel).DefaultIfEmpty().Max();
    }
}
