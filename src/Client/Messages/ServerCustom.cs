namespace Orrin.Client.Messages;

/// <summary>Hears the custom messages of the server while the player's role is in the world.</summary>
public static partial class ServerCustom
{
    /// <summary>The world level as the server told it last; 0 before.</summary>
    public static int worldLevel;

    /// <summary>The day of the limited gift.</summary>
    public static int day;

    /// <summary>Begins to hear; the role must be there.</summary>
    public static void RegistRoleCallBack() => Unbuilt.Here();

    /// <summary>Stops hearing all that <see cref="RegistRoleCallBack"/> began to hear.</summary>
    public static void UnRegistRoleCallBack() => Unbuilt.Here();
}
