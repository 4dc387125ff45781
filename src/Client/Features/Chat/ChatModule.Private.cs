using Orrin.Client.Features.Character;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Wanted;

namespace Orrin.Client.Features.Chat;

// Talk between two players.
public static partial class ChatModule
{
    /// <summary>
    /// Boxes in which one finds whom to write to: they would lie over the chat. All others stay, such as the question where to rise.
    /// </summary>
    private static readonly string[] s_directories =
    [
        nameof(GuildListPanel), nameof(GuildInfoPanel), nameof(ThirdRolePanel), nameof(FastAddFriendPanel), nameof(MAPromptApplyPanel),
        nameof(WantedPanel),
    ];

    /// <summary>Those whose whispers the player hasn't seen yet, the last one at the end.</summary>
    private static readonly List<string> s_unseen = [];

    /// <summary>Tells that something private came or was read, or that the partner is another one.</summary>
    public static Listeners<string> PrivateNews { get; } = new();

    /// <summary>With whom the player talks; kept while the chat is closed.</summary>
    public static string CurSelectRoleName { get; private set; } = "";

    /// <summary>The talk is open before the player's eyes. Who else whispers meanwhile doesn't take the partner's place.</summary>
    public static bool IsTalking { get; set; }

    /// <summary>Somebody has whispered, and the player hasn't looked yet.</summary>
    public static bool HavePrivateChat => s_unseen.Count > 0;

    /// <summary>Who waits for an answer; else the last partner.</summary>
    public static string LastWhisperer => s_unseen.LastOrDefault(CurSelectRoleName);

    public static void SetPrivateChatName(string playerName)
    {
        CurSelectRoleName = playerName;
        PrivateNews.Raise(playerName);
    }

    /// <summary>The player sees the open talk, or the list with the last line of each.</summary>
    internal static void SeeWhispers()
    {
        if (s_unseen.RemoveAll(static name => !IsTalking || name.Equals(CurSelectRoleName, StringComparison.OrdinalIgnoreCase)) > 0)
            PrivateNews.Raise(CurSelectRoleName);
    }

    /// <summary>Opens the chat for whispering with a player.</summary>
    public static void OpenChatForPrivate(string roleName)
    {
        if (roleName.Length == 0 || roleName == ObjectManager.mRole?.Name)
            return;
        foreach (string box in s_directories)
            UIManager.HidePanel(box);
        UIManager.CreatePanel<ChatPanel>(chat => chat.BackToPrivateTalkView(roleName));
    }

    /// <summary>"From somebody" or "to somebody".</summary>
    public static string GetFormatPrivateContent(string content, bool from) =>
        UtilTools.FormatWith(TextManager.GetUIString(from ? "ChatFormatPrivateChatFrom" : "ChatFormatPrivateChatTo"), content);

    private static void NotePrivate(ChatInfo line)
    {
        bool isSeen = IsTalking && line.IsTalkWith(CurSelectRoleName);
        if (!IsTalking)
            CurSelectRoleName = line.Partner;
        if (line.targetName.Length > 0)
            return;
        if (TemplateManager.GetTemplateData<RoleInfoData>()?.Find(line.modelId) is { } looks)
            AddToEncounter(line.name, looks.Sex, looks.Job, line.nation, 0, line.Level, QueryInfoType.Chat);
        if (isSeen)
            return;
        s_unseen.Remove(line.name);
        s_unseen.Add(line.name);
        PrivateNews.Raise(CurSelectRoleName);
    }
}
