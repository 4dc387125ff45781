namespace Orrin.Client.Features.Chat;

// Talk between two players.
public static partial class ChatModule
{
    private static bool s_hasPrivateChat;

    /// <summary>Tells that something private came or was read, or that the partner is another one.</summary>
    public static Listeners<string> PrivateNews { get; } = new();

    /// <summary>With whom the player talks; kept while the chat is closed.</summary>
    public static string CurSelectRoleName { get; private set; } = "";

    /// <summary>The talk is open before the player's eyes. Who else whispers meanwhile doesn't take the partner's place.</summary>
    public static bool IsTalking { get; set; }

    /// <summary>Somebody has whispered, and the player hasn't looked yet.</summary>
    public static bool HavePrivateChat
    {
        get => s_hasPrivateChat;
        set
        {
            if (s_hasPrivateChat == value)
                return;
            s_hasPrivateChat = value;
            PrivateNews.Raise(CurSelectRoleName);
        }
    }

    public static void SetPrivateChatName(string playerName)
    {
        CurSelectRoleName = playerName;
        PrivateNews.Raise(playerName);
    }

    /// <summary>Opens the chat for whispering with a player.</summary>
    public static void OpenChatForPrivate(string roleName)
    {
        if (roleName.Length > 0 && roleName != ObjectManager.mRole?.Name)
            UIManager.CreatePanel<ChatPanel>(chat => chat.BackToPrivateTalkView(roleName));
    }

    /// <summary>"From somebody" or "to somebody".</summary>
    public static string GetFormatPrivateContent(string content, bool from) =>
        UtilTools.FormatWith(TextManager.GetUIString(from ? "ChatFormatPrivateChatFrom" : "ChatFormatPrivateChatTo"), content);

    private static void NotePrivate(ChatInfo line)
    {
        bool isSeen = IsTalking && line.Partner == CurSelectRoleName;
        if (!IsTalking)
            CurSelectRoleName = line.Partner;
        if (line.targetName.Length > 0)
            return;
        if (TemplateManager.GetTemplateData<RoleInfoData>()?.Find(line.modelId) is { } looks)
            AddToEncounter(line.name, looks.Sex, looks.Job, line.nation, 0, line.Level, QueryInfoType.Chat);
        if (!isSeen)
            HavePrivateChat = true;
    }
}
