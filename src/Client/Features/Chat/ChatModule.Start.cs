using Orrin.Client.Messages;

namespace Orrin.Client.Features.Chat;

public static partial class ChatModule
{
    private static int s_worldLimitLevel;
    private static int s_countryLimitLevel;

    /// <summary>Whose words wait in the input.</summary>
    private static string s_writer = "";

    public static void Init()
    {
        s_worldLimitLevel = GameConfigManager.GetIntVal("ChatWorldLevelLimit");
        s_countryLimitLevel = GameConfigManager.GetIntVal("ChatCountryLevelLimit");
    }

    /// <summary>A role is ready: asks once for what was said before. What another one has written isn't said in its name.</summary>
    public static void OnRoleReady()
    {
        if (ObjectManager.mRole is { } role && role.Name != s_writer)
        {
            (s_writer, CurInputContent) = (role.Name, "");
            s_urlList.Clear();
        }

        if (s_hasHistory)
            return;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CHAT_HISTORY);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CROSSCHAT_HISTORY);
        s_hasHistory = true;
    }
}
