namespace Orrin.Client.App;

/// <summary>How the platform signs players in.</summary>
public enum PlatformLoginMethod
{
    PASSWORD = 0,
    THIRDPARTY = 1,
}

public enum PlatformPayMethod
{
    DEVELOP = 0,

    /// <summary>Purchases of a store, whose receipts the game has checked.</summary>
    IAP = 1,
    THIRDPARTY = 2,
}

public enum NetworkReachability
{
    NotReachable = 0,

    /// <summary>Data that the player may have to pay for.</summary>
    ReachableViaCarrierDataNetwork = 1,
    ReachableViaLocalAreaNetwork = 2,
}

public sealed class SDKChannelInfo
{
    public string channelName { get; set; } = "";
}

/// <summary>Who is signed in at the platform. The token is a secret: it is neither logged nor kept.</summary>
public sealed class SDKThirdUserInfo
{
    public string uid { get; set; } = "";

    public string token { get; set; } = "";

    public void Clean() => uid = token = "";

    /// <summary>Takes both out of the platform's answer.</summary>
    public void Load(IReadOnlyDictionary<string, string> param) =>
        (uid, token) = (param.GetValueOrDefault("uid", ""), param.GetValueOrDefault("token", ""));
}

/// <summary>Hears what the platform did for the player, as JSON.</summary>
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
    /// <summary>The kinds of client that servers know.</summary>
    public enum OsType
    {
        Default = 0,
        ios = 1,
        android = 2,
        wp = 3,
    }

    /// <summary>The channel of the account, once it was changed.</summary>
    public static string CurPlatform { get; set; } = "";

    /// <summary>The kind of client that servers know this one as.</summary>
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

/// <summary>What the platform does in the game's place.</summary>
public static class PluginManager
{
    public static bool IsEnablePay() => PlatformUtils.payMethod != PlatformPayMethod.DEVELOP;

    public static bool IsEnableUser() => PlatformUtils.loginMethod != PlatformLoginMethod.PASSWORD;
}
