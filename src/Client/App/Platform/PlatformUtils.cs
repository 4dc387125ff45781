using Orrin.Engine;

namespace Orrin.Client.App;

/// <summary>The one way to what lies outside the game: the device, and the platform that signs players in and sells to them.</summary>
public sealed partial class PlatformUtils : Component
{
    public static SDKChannelInfo sdkChannelInfo { get; private set; } = new();

    public static SDKThirdUserInfo currentSDKUser { get; } = new();

    public static PlatformLoginMethod loginMethod { get; private set; }

    public static PlatformPayMethod payMethod { get; private set; }

    /// <summary>Calls back when the device has memory enough for the game; otherwise the player is told.</summary>
    public static void CheckEnoughMemory(bool bBeforeUpdate, Action? callBack)
    {
        Unbuilt.Here();
        callBack?.Invoke();
    }

    /// <summary>Asks the platform whether somebody is signed in; the login window hears the answer.</summary>
    public static void CallSignInCheck() => Unbuilt.Here();

    public static void CallDeleteAccount() => Unbuilt.Here();

    /// <summary>Signs in at the platform; the login window hears the answer.</summary>
    /// <param name="loginStr">JSON with the kind of account.</param>
    public static void Login(string loginStr) => Unbuilt.Here();

    public static void Logout() => Unbuilt.Here();

    public static bool IsWXInstalled() => false;
}
