namespace Orrin.Client.Features.Social;

/// <summary>Whose chat the player doesn't want to see on this device.</summary>
public static partial class BlackNameInfo
{
    /// <summary>Reads the list of a role.</summary>
    public static void setInit(string roleName) => Unbuilt.Here();

    public static bool IsBlackFriend(string name) => Unbuilt.Here(false);
}
