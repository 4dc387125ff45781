namespace Orrin.Client.App;

/// <summary>How players sign in.</summary>
public enum PlatformLoginMethod
{
    PASSWORD = 0,
    THIRDPARTY = 1,
}

public enum PlatformPayMethod
{
    DEVELOP = 0,

    /// <summary>Purchases of a store, whose receipts are checked by the game's services.</summary>
    IAP = 1,
    THIRDPARTY = 2,
}

public enum NetworkReachability
{
    NotReachable = 0,

    /// <summary>A network that may cost the player money.</summary>
    ReachableViaCarrierDataNetwork = 1,
    ReachableViaLocalAreaNetwork = 2,
}

public sealed class SDKChannelInfo
{
    public string channelName { get; set; } = "";
}

/// <summary>The user who is signed in to the platform. The token is secret: it is neither logged nor saved.</summary>
public sealed class SDKThirdUserInfo
{
    public string uid { get; set; } = "";

    public string token { get; set; } = "";

    public void Clean() => uid = token = "";

    /// <summary>Reads the user's id and token from the platform's answer.</summary>
    public void Load(IReadOnlyDictionary<string, string> param) =>
        (uid, token) = (param.GetValueOrDefault("uid", ""), param.GetValueOrDefault("token", ""));
}

/// <summary>Receives the platform's results as JSON.</summary>
public interface IPlatformHandler
{
    void OnLoginResult(string json);

    void OnLogoutResult(string json);

    void OnChangeAccountResult(string json);

    void OnPayResult(string json);

    void OnExitSDKResult(string json);
}

public static class PlatformInfo
{
    /// <summary>The client types that servers know.</summary>
    public enum OsType
    {
        Default = 0,
        ios = 1,
        android = 2,
        wp = 3,
    }

    /// <summary>The platform's channel at the last sign-out or change of account. Nothing reads it.</summary>
    public static string CurPlatform { get; set; } = "";

    /// <summary>The client type that this program reports to servers.</summary>
    public static int GetCurPlatform() => (int)OsType.android;

    /// <summary>The icon of another player's platform, or an empty text.</summary>
    public static string GetPlatformSprite(int osType) => (OsType)osType switch
    {
        OsType.ios => "ios",
        OsType.android => "anzhuo",
        OsType.wp => "wp",
        _ => "",
    };
}

/// <summary>Whether the platform handles payments and sign-ins instead of the game.</summary>
public static class PluginManager
{
    public static bool IsEnablePay() => PlatformUtils.payMethod != PlatformPayMethod.DEVELOP;

    public static bool IsEnableUser() => PlatformUtils.loginMethod != PlatformLoginMethod.PASSWORD;
}
