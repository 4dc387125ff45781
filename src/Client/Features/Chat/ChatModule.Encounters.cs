using Orrin.Client.Features.Character;
using Orrin.Client.Features.Friends;

namespace Orrin.Client.Features.Chat;

// The players whom one has met of late.
public static partial class ChatModule
{
    private const int MostEncounters = 21;

    /// <summary>What the menu about a player asks for.</summary>
    public static readonly IReadOnlyList<string> args = ["TeamID", "TeamCaptain", "GuildName", "GuildPosition", "Nation", "Name"];

    private static readonly OrderedDictionary<string, FriendRecordItem> s_dicEncounters = [];

    public enum QueryInfoType
    {
        Chat = 0,
        Team = 1,
    }

    /// <summary>Remembers a player who isn't a friend. Who has whispered stays as he was then; team mates change.</summary>
    public static void AddToEncounter(string name, int sex, int job, int nation, int power, int level, QueryInfoType type)
    {
        if (ObjectManager.mRole is not { } role || name == role.Name || role.Get<Friendships>().IsInFriendList(name)
            || (type == QueryInfoType.Chat && s_dicEncounters.ContainsKey(name)))
            return;
        if (!s_dicEncounters.TryGetValue(name, out FriendRecordItem? met))
            s_dicEncounters.Add(name, met = new());
        (met.name, met.sex, met.job, met.country, met.power, met.level) = (name, sex, job, nation, power, level);
        if (s_dicEncounters.Count > MostEncounters)
            s_dicEncounters.RemoveAt(0);
        if (type == QueryInfoType.Chat)
            Profiles.OnLogicQueryPlayerInfo(name, ["BattleAbility", "Nation"]);
    }

    public static List<FriendRecordItem> GetEncounters() => [.. s_dicEncounters.Values];

    /// <summary>The server has told something of a player.</summary>
    public static void OnPlayerQueryInfoCallback(PlayerQueryInfo info)
    {
        if (!s_dicEncounters.TryGetValue(info.Name, out FriendRecordItem? met))
            return;
        met.power = info.GetInt32("BattleAbility", met.power);
        met.country = info.GetInt32("Nation", met.country);
    }
}
