using Orrin.Engine.Platform;

namespace Orrin.Client.Features.Social;

/// <summary>A player whose chat lines are hidden on this device.</summary>
/// <param name="ination">The nation.</param>
public sealed record BlackItemData(string name, string modelId, int ination);

/// <summary>The players whose chat lines are hidden on this device. Each role has its own list.</summary>
public static class BlackNameInfo
{
    /// <summary>The stored fields of a player: name, model and nation.</summary>
    private const int Fields = 3;

    private static readonly OrderedDictionary<string, BlackItemData> s_blocked = [];
    private static string s_role = "";

    private static string Key => "ChatPanelBlackName" + s_role;

    /// <summary>Reads the list of a role.</summary>
    public static void setInit(string roleName)
    {
        if (roleName == s_role)
            return;
        s_role = roleName;
        s_blocked.Clear();
        foreach (string[] entry in Uri.UnescapeDataString(Preferences.GetText(Key)).Split(',').Chunk(Fields)
            .Where(static entry => entry.Length == Fields))
            s_blocked[entry[0]] = new(entry[0], entry[1], UtilTools.IntParse(entry[2]));
    }

    public static bool IsBlackFriend(string name) => s_blocked.ContainsKey(name);

    public static void DeleteOneMember(BlackItemData blackTemp)
    {
        if (s_blocked.Remove(blackTemp.name))
            Preferences.Set(Key, Uri.EscapeDataString(
                string.Join(',', s_blocked.Values.Select(static entry => $"{entry.name},{entry.modelId},{entry.ination}"))));
    }
}
