using Orrin.Client.Messages;

namespace Orrin.Client.Features.Chat;

public static partial class ChatModule
{
    private static int s_worldLimitLevel;
    private static int s_countryLimitLevel;

    /// <summary>The role that typed the text in the input.</summary>
    private static string s_inputOwner = "";

    public static void Init()
    {
        s_worldLimitLevel = GameConfigManager.GetIntVal("ChatWorldLevelLimit");
        s_countryLimitLevel = GameConfigManager.GetIntVal("ChatCountryLevelLimit");
    }

    /// <summary>Requests the chat history if that is still to be done, and clears the input if another role has typed it.</summary>
    public static void OnRoleReady()
    {
        if (ObjectManager.mRole is { } role && role.Name != s_inputOwner)
        {
            (s_inputOwner, CurInputContent) = (role.Name, "");
            s_urlList.Clear();
        }

        if (s_hasRequestedHistory)
            return;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CHAT_HISTORY);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CROSSCHAT_HISTORY);
        s_hasRequestedHistory = true;
    }
}
