using System.Text.Json;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools.Formats;

namespace Orrin.Client.App;

/// <summary>
/// The interface to the platform and the device. This file handles the platform for sign-ins and purchases: requests go to the
/// <see cref="IPlatformSdk"/>, which answers through the methods that begin with On. The device is in PlatformUtils.Device.cs, orders are
/// in PlatformUtils.Orders.cs.
/// </summary>
public sealed partial class PlatformUtils : Component
{
    private const string Granted = "1";
    private const string Succeeded = "0";
    private const double NetworkCheckSeconds = 3;

    private static IPlatformSdk? s_sdk;
    private static Action<bool>? s_onInitFinishCallback;
    private static bool s_asksForPolicy;

    private NetworkReachability _lastNetState;
    private double _secondsSinceCheck;

    public static PlatformUtils? instance { get; private set; }

    /// <summary>Receives sign-ins and payments once the game runs.</summary>
    public static IPlatformHandler? handler { get; set; }

    /// <summary>The platform. Set it before the launch to replace it.</summary>
    public static IPlatformSdk sdkMiddleware
    {
        get => s_sdk ??= new DesktopSdk();
        set => s_sdk = value;
    }

    public static SDKChannelInfo sdkChannelInfo { get; private set; } = new();

    public static SDKThirdUserInfo currentSDKUser { get; } = new();

    public static PlatformLoginMethod loginMethod { get; private set; }

    public static PlatformPayMethod payMethod { get; private set; }

    /// <summary>Raised when another kind of network is found than before, or none any more.</summary>
    public static Listeners<NetworkReachability> onNetworkReachabilityChange { get; } = new();

    /// <summary>Starts the platform after the player has granted the permissions and, if asked, accepted the agreement.</summary>
    /// <param name="onFinish">Gets whether the platform has started. After a failure, <see cref="CallInitSDK"/> tries again.</param>
    public static void Init(Action<bool> onFinish, bool asksForPolicy = true)
    {
        if (instance != null)
            return;
        (s_onInitFinishCallback, s_asksForPolicy) = (onFinish, asksForPolicy);
        currentSDKUser.Clean();
        instance = new Node("PlatformUtils") { KeepsAcrossScenes = true }.AddComponent<PlatformUtils>();
        sdkMiddleware.CheckPermission(instance);
    }

    public static void RequestPermission() => Call(sdk => sdk.RequestPermission(instance!));

    /// <summary>Shows the user agreement if the player must still accept it; otherwise starts the platform.</summary>
    /// <param name="show">False does nothing.</param>
    public static void ShowPolicyPanel(bool show)
    {
        if (!show)
            return;
        bool isOpen = s_asksForPolicy && Preferences.GetInt("PolicyShow") == 0;
        GuideUI.ShowPolicyPanel(isOpen);
        if (!isOpen)
            CallInitSDK();
    }

    public static void CallInitSDK() => Call(sdk =>
    {
        (loginMethod, payMethod) = (sdk.LoginMethod, sdk.PayMethod);
        sdkChannelInfo = new() { channelName = sdk.ChannelName };
        sdk.Init(instance!);
    });

    /// <summary>Signs in. The login window receives the answer.</summary>
    /// <param name="loginStr">JSON with the type of account.</param>
    public static void Login(string loginStr) => Call(sdk => sdk.Login(instance!, loginStr));

    public static void Logout() => Call(sdk => sdk.Logout(instance!));

    public static void ChangeAccount() => Call(sdk => sdk.ChangeAccount(instance!));

    /// <summary>Asks whether somebody is signed in. The login window receives the answer.</summary>
    public static void CallSignInCheck() => Call(sdk => sdk.CheckSignState(instance!));

    public static void CallDeleteAccount() => Call(sdk => sdk.DeleteAccount(instance!));

    /// <summary>Requests a new report of the paid purchases that were never confirmed.</summary>
    public static void RequestCheckOrders() => Call(sdk => sdk.CheckOrders(instance!));

    public static void PayForProduct(string json) => Call(sdk => sdk.Pay(instance!, json));

    /// <summary>Reports an event of the game, for statistics.</summary>
    public static void EmitSDKEvnet(string json) => Call(sdk => sdk.EmitEvent(json));

    /// <inheritdoc cref="IPlatformSdk.IsWXInstalled"/>
    public static bool IsWXInstalled() => sdkMiddleware.IsWXInstalled;

    public static string GetPhoneNum() => sdkMiddleware.PhoneNumber;

    /// <summary>Shows a QR code for signing in with another device. Does nothing if the text isn't a picture.</summary>
    /// <param name="base64">An image file, such as a PNG.</param>
    public static void SetQRcode(string base64)
    {
        byte[] file = new byte[base64.Length];
        if (Convert.TryFromBase64String(base64, file, out int length) && Texture.Decode(file.AsSpan(0, length)).OrNull() is { } code)
            UIManager.CreatePanel<ScanQRCodePanel>(true, code);
    }

    public static void CloseWXQRCode() => UIManager.HidePanel<ScanQRCodePanel>();

    public void OnPermissionChecked(string json)
    {
        bool isGranted = Read(json).GetValueOrDefault("result") == Granted;
        GuideUI.ShowPermissionPanel(!isGranted);
        ShowPolicyPanel(isGranted);
    }

    public void OnInitSDKResult(string json)
    {
        bool hasStarted = Read(json).GetValueOrDefault("result") == Succeeded;
        var callback = s_onInitFinishCallback;
        if (hasStarted)
            s_onInitFinishCallback = null;
        callback?.Invoke(hasStarted);
    }

    public void OnLoginResult(string json) => handler?.OnLoginResult(json);

    public void OnLogoutResult(string json) => handler?.OnLogoutResult(json);

    public void OnChangeAccountResult(string json) => handler?.OnChangeAccountResult(json);

    public void OnPayResult(string json) => handler?.OnPayResult(json);

    public void OnExitSDKResult(string json) => handler?.OnExitSDKResult(json);

    /// <summary>The members of a JSON object; none if the text isn't one.</summary>
    internal static Dictionary<string, string> Read(string json)
    {
        try
        {
            return JsonUtil.JsonParamsToDictionary(json);
        }
        catch (JsonException)
        {
            LogSystem.LogWarning("the platform's answer makes no sense");
            return [];
        }
    }

    protected override void OnFrame()
    {
        _secondsSinceCheck += World.Clock.RealFrameTime;
        if (_secondsSinceCheck < NetworkCheckSeconds)
            return;
        _secondsSinceCheck = 0;
        var state = networkReachability;
        if (state == _lastNetState)
            return;
        _lastNetState = state;
        onNetworkReachabilityChange.Raise(state);
    }

    private static void Call(Action<IPlatformSdk> request)
    {
        if (instance != null)
            request(sdkMiddleware);
    }
}
