using Orrin.Client.App;

namespace Orrin.Client.Features.Chat;

// The properties of the channels, and which of them the combined channel (ChatType.Complex) shows.
public static partial class ChatModule
{
    private const string DefaultColor = "#EEEBE9";
    private const int NoIcon = -1;
    private const int AllChannelsMask = 511;

    private static readonly Channel s_defaultChannel = new(ChatType.Complex, "", NoIcon, DefaultColor, Slot: 0);

    private static readonly Dictionary<ChatType, Channel> s_channels = new()
    {
        [ChatType.Private] = new(ChatType.Private, "Chat_BtnPrivate", 0, "#EB6BCB", Slot: 0),
        [ChatType.Country] = new(ChatType.Country, "Chat_BtnCamp", 1, "#6ECDD1", Slot: 1),
        [ChatType.World] = new(ChatType.World, "Chat_BtnWorld", 2, "#E2A63F", Slot: 2),
        [ChatType.System] = new(ChatType.System, "Chat_BtnSystem", 3, "#DC2C10", Slot: 3),
        [ChatType.Guild] = new(ChatType.Guild, "Chat_BtnGuild", 4, "#D9A6F5", Slot: 4),
        [ChatType.Guild_System] = new(ChatType.Guild, "Chat_BtnGuildSystem", 4, DefaultColor, Slot: 4),
        [ChatType.Team] = new(ChatType.Team, "Chat_BtnTeam", 5, "#F8835A", Slot: 5),
        [ChatType.Team_System] = new(ChatType.Team, "Chat_BtnSystem", 5, DefaultColor, Slot: 5),
        [ChatType.TeamInvite] = new(ChatType.TeamInvite, "", 6, DefaultColor, Slot: 6),
        [ChatType.Scene] = new(ChatType.Scene, "Chat_BtnNear", 10, DefaultColor, Slot: 7),
        [ChatType.Cross] = new(ChatType.Cross, "Chat_BtnCross", 11, DefaultColor, Slot: 8),
    };

    private static readonly bool[] s_isSlotShown = new bool[9];

    /// <summary>Whether a role has started the chat. It stays true for later roles.</summary>
    public static bool bSetChannelToggle { get; set; }

    /// <param name="StoredAs">The channel that stores its lines.</param>
    /// <param name="Slot">Its index in the player's choice of channels.</param>
    private sealed record Channel(ChatType StoredAs, string Name, int Icon, string Color, int Slot);

    public static int ChatStateArrLength => s_isSlotShown.Length;

    public static int GetChatToggleIndex(ChatType type) => Find(type).Slot;

    /// <summary>Whether the combined channel also shows the lines of this channel.</summary>
    public static bool CheckChannelState(ChatType type) => s_isSlotShown[GetChatToggleIndex(type)];

    public static string GetChannelName(ChatType type) => TextManager.GetUIString(Find(type).Name);

    /// <summary>The number of its icon; -1 for none.</summary>
    public static int GetChannelNameIndex(ChatType type) => Find(type).Icon;

    public static string GetChannelColor(ChatType type) => Find(type).Color;

    /// <summary>Shows or hides a channel in the combined channel; with <see cref="ChatType.None"/>, loads the role's choice.</summary>
    /// <param name="setLocal">Saves the choice of channels, and rebuilds the combined channel.</param>
    public static void SetChannelToggle(string roleName, ChatType type, bool open, bool setLocal)
    {
        if (type == ChatType.None)
            LoadChannelStates(roleName);
        else
            s_isSlotShown[GetChatToggleIndex(type)] = open;
        if (!setLocal)
            return;
        Config.SetChatChannelStates(roleName, s_isSlotShown.Aggregate(0, static (mask, isOn) => mask << 1 | (isOn ? 1 : 0)));
        RebuildCombinedChannel();
    }

    private static void LoadChannelStates(string roleName)
    {
        int mask = Config.GetChatChannelStates(roleName);
        if (mask is < 0 or > AllChannelsMask)
            mask = AllChannelsMask >> 1;
        for (int slot = 0; slot < s_isSlotShown.Length; slot++)
            s_isSlotShown[slot] = (mask >> (s_isSlotShown.Length - 1 - slot) & 1) == 1;
    }

    private static Channel Find(ChatType type) => s_channels.GetValueOrDefault(type, s_defaultChannel);
}
