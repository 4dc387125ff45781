/*
 * Keeps a short list, by name, of players met in whispers or teams who aren't friends.
 * AddToEncounter enters them and, for a whisper, requests their power and nation, which
 * OnPlayerQueryInfoCallback later writes into the same entry.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Friends;

namespace Orrin.Client.Features.Chat;

// Players whom the player has met recently.
public static partial class ChatModule
{
    private const int MaxEncounters = 21;

    /// <summary>The properties that the player menu requests.</summary>
    public static readonly IReadOnlyList<string> args = ["TeamID", "TeamCaptain", "GuildName", "GuildPosition", "Nation", "Name"];

    /// <summary>
    /// Oldest first. Updating a known player keeps the entry's place, so age counts from the first
    /// meeting.
    /// </summary>
    private static readonly OrderedDictionary<string, FriendRecordItem> s_dicEncounters = [];

    public enum QueryInfoType
    {
        Chat = 0,
        Team = 1,
    }

    /// <summary>Remembers a player who isn't a friend. A whisper doesn't change the values of a known player.</summary>
    public static void AddToEncounter(string name, int sex, int job, int nation, int power, int level, QueryInfoType type)
    {
        if (ObjectManager.mRole is not { } role || name == role.Name || role.Get<Friendships>().IsInFriendList(name)
            || (type == QueryInfoType.Chat && s_dicEncounters.ContainsKey(name)))
            return;
        if (!s_dicEncounters.TryGetValue(name, out FriendRecordItem? entry))
            s_dicEncounters.Add(name, entry = new());
        (entry.name, entry.sex, entry.job, entry.country, entry.power, entry.level) = (name, sex, job, nation, power, level);
        // The 22nd entry pushes out the one at index 0. The new entry stands last, so it is never
        // the one removed.
        if (s_dicEncounters.Count > MaxEncounters)
            s_dicEncounters.RemoveAt(0);
        if (type == QueryInfoType.Chat)
            Profiles.OnLogicQueryPlayerInfo(name, ["BattleAbility", "Nation"]);
    }

    public static List<FriendRecordItem> GetEncounters() => [.. s_dicEncounters.Values];

    public static void OnPlayerQueryInfoCallback(PlayerQueryInfo info)
    {
        // The entry may have been pushed out before the answer arrived.
        if (!s_dicEncounters.TryGetValue(info.Name, out FriendRecordItem? entry))
            return;
        // The present value serves as the default, so an answer without this property leaves it
        // unchanged.
        entry.power = info.GetInt32("BattleAbility", entry.power);
        entry.country = info.GetInt32("Nation", entry.country);
    }
}
