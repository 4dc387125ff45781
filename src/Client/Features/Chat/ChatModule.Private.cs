namespace Orrin.Client.Features.Chat;

public static partial class ChatModule
{
    /// <summary>Opens the chat for whispering with a player.</summary>
    public static void OpenChatForPrivate(string roleName) => Unbuilt.Here();
}
