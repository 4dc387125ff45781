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
    private const int ThisPlatform = 2;

    /// <summary>The channel of the account, once it was changed.</summary>
    public static string CurPlatform { get; set; } = "";

    /// <summary>The kind of client that servers know this one as.</summary>
    public static int GetCurPlatform() => ThisPlatform;

    /// <summary>The icon of another player's platform, or an empty text.</summary>
    public static string GetPlatformSprite(int osType) => osType switch
    {
        1 => "ios",
        2 => "anzhuo",
        3 => "wp",
        _ => "",
    };
}
