using Orrin.Client.Features.Character;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Wanted;

namespace Orrin.Client.Features.Chat;

// Private conversations.
public static partial class ChatModule
{
    /// <summary>Windows that <see cref="OpenChatForPrivate"/> closes, since they would cover the chat.</summary>
    private static readonly string[] s_coveringWindows =
    [
        nameof(GuildListPanel), nameof(GuildInfoPanel), nameof(ThirdRolePanel), nameof(FastAddFriendPanel), nameof(MAPromptApplyPanel),
        nameof(WantedPanel),
    ];

    /// <summary>The players whose whispers are unread, the latest last.</summary>
    private static readonly List<string> s_unreadNames = [];

    /// <summary>Raised when the unread whispers change, and when the player chooses a partner.</summary>
    public static Listeners<string> WhispersChanged { get; } = new();

    /// <summary>The partner of the last private conversation. While none is open, each new whisper changes it.</summary>
    public static string CurSelectRoleName { get; private set; } = "";

    /// <summary>Whether a private conversation is on screen. While it is, whispers from others don't change the partner.</summary>
    public static bool IsConversationOpen { get; set; }

    /// <summary>Whether there are unread whispers.</summary>
    public static bool HavePrivateChat => s_unreadNames.Count > 0;

    /// <summary>The latest player with an unread whisper, otherwise the last partner.</summary>
    public static string LastWhisperer => s_unreadNames.LastOrDefault(CurSelectRoleName);

    public static void SetPrivateChatName(string playerName)
    {
        CurSelectRoleName = playerName;
        WhispersChanged.Raise(playerName);
    }

    /// <summary>Marks what is on screen as read: the open conversation, or every whisper if the contact list is shown.</summary>
    internal static void MarkWhispersRead()
    {
        if (s_unreadNames.RemoveAll(static name => !IsConversationOpen
            || name.Equals(CurSelectRoleName, StringComparison.OrdinalIgnoreCase)) > 0)
            WhispersChanged.Raise(CurSelectRoleName);
    }

    /// <summary>Opens the chat for whispering with a player.</summary>
    public static void OpenChatForPrivate(string roleName)
    {
        if (roleName.Length == 0 || roleName == ObjectManager.mRole?.Name)
            return;
        foreach (string window in s_coveringWindows)
            UIManager.HidePanel(window);
        UIManager.CreatePanel<ChatPanel>(chat => chat.BackToPrivateTalkView(roleName));
    }

    /// <summary>"From NAME" or "to NAME".</summary>
    public static string GetFormatPrivateContent(string content, bool from) =>
        UtilTools.FormatWith(TextManager.GetUIString(from ? "ChatFormatPrivateChatFrom" : "ChatFormatPrivateChatTo"), content);

    private static void OnWhisper(ChatInfo line)
    {
        bool isRead = IsConversationOpen && line.IsConversationWith(CurSelectRoleName);
        if (!IsConversationOpen)
            CurSelectRoleName = line.Partner;
        if (line.targetName.Length > 0)
            return;
        if (TemplateManager.GetTemplateData<RoleInfoData>()?.Find(line.modelId) is { } roleInfo)
            AddToEncounter(line.name, roleInfo.Sex, roleInfo.Job, line.nation, 0, line.Level, QueryInfoType.Chat);
        if (isRead)
            return;
        s_unreadNames.Remove(line.name);
        s_unreadNames.Add(line.name);
        WhispersChanged.Raise(CurSelectRoleName);
    }
}
