using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Chat;

// What was asked of other players.
public static partial class ChatModule
{
    public static void OnPlayerQueryInfoCallback(string roleName, Dictionary<string, PlayerQueryInfo> properties) => Unbuilt.Here();
}
