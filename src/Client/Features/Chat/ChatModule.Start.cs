using Orrin.Client.Messages;

namespace Orrin.Client.Features.Chat;

public static partial class ChatModule
{
    private static int worldLimitLevel;
    private static int countryLimitLevel;

    public static void Init()
    {
        worldLimitLevel = GameConfigManager.GetIntVal("ChatWorldLevelLimit");
        countryLimitLevel = GameConfigManager.GetIntVal("ChatCountryLevelLimit");
    }

    /// <summary>A role is ready: asks once for what was said before.</summary>
    public static void OnRoleReady()
    {
        if (s_hasHistory)
            return;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CHAT_HISTORY);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CROSSCHAT_HISTORY);
        s_hasHistory = true;
    }
}
