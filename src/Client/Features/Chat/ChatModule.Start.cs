namespace Orrin.Client.Features.Chat;

public static partial class ChatModule
{
    /// <summary>The channels are set as the player left them.</summary>
    public static bool bSetChannelToggle { get; set; }

    public static void Init() => Unbuilt.Here();

    /// <summary>A role is ready: asks once for what was said before.</summary>
    public static void OnRoleReady() => Unbuilt.Here();

    public static void SetChannelToggle(string roleName, ChatType type, bool open, bool setLocal) => Unbuilt.Here();
}
