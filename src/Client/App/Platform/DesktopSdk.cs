using System.Text.Json;
using Orrin.Framework.Net.Http;

namespace Orrin.Client.App;

/// <summary>
/// The platform of a desktop. It needs no permissions. Sign-ins go to a web service from the settings, and so do purchases that have no
/// payment page.
/// </summary>
public class DesktopSdk : IPlatformSdk
{
    private const string SignInService = "SdkSignIn";
    private const string PurchaseService = "SdkPay";

    public PlatformLoginMethod LoginMethod => PlatformLoginMethod.PASSWORD;

    public PlatformPayMethod PayMethod => PlatformPayMethod.IAP;

    public string ChannelName => "desktop";

    public virtual void CheckPermission(PlatformUtils bridge) => RequestPermission(bridge);

    public void RequestPermission(PlatformUtils bridge) => Answer(bridge, bridge.OnPermissionChecked, ("result", "1"));

    public virtual void Init(PlatformUtils bridge) => Answer(bridge, bridge.OnInitSDKResult, ("result", "0"));

    public void Login(PlatformUtils bridge, string request) => Post(
        SignInService, new() { ["device"] = Config.GetMacAddress(), ["request"] = request },
        bridge.OnLoginResult, () => CheckSignState(bridge));

    public void Logout(PlatformUtils bridge) => Answer(bridge, bridge.OnLogoutResult, ("result", "0"));

    /// <summary>Always fails: a device has only one account here.</summary>
    public void ChangeAccount(PlatformUtils bridge) => Answer(bridge, bridge.OnChangeAccountResult, ("result", "1"));

    /// <summary>Reads the user only when the answer is sent, so that a change until then isn't undone.</summary>
    public void CheckSignState(PlatformUtils bridge) =>
        bridge.StartRoutine(NextFrame(() => bridge.OnLoginResult(JsonSerializer.Serialize(PlatformUtils.currentSDKUser))));

    public void DeleteAccount(PlatformUtils bridge) => Logout(bridge);

    /// <summary>
    /// Opens the order's payment page, whose purchases the game server handles. Without a page, the web service handles the purchase.
    /// </summary>
    public void Pay(PlatformUtils bridge, string order)
    {
        if (PlatformUtils.Read(PlatformUtils.Read(order).GetValueOrDefault("orderInfo", "{}")).GetValueOrDefault("page") is { } page)
        {
            PlatformUtils.OpenUrl(page);
            Answer(bridge, bridge.OnPayResult, ("payType", ""));
            return;
        }
        Post(PurchaseService, new() { ["order"] = order }, bridge.OnPayResult, () => Answer(bridge, bridge.OnPayResult, ("result", "1")));
    }

    public void CheckOrders(PlatformUtils bridge)
    {
        foreach (var order in LocalOrders.Read().infos.FindAll(order => order.receipt.Length > 0 && !order.paid))
            Answer(bridge, bridge.OnPayResult,
                ("transId", order.orderId), ("transValue", order.receipt), ("productid", order.productId), ("sandbox", order.sandbox));
    }

    private static void Post(string service, Dictionary<string, string?> form, Action<string> answer, Action fail)
    {
        string address = Config.GetStringHttpVal(service);
        if (address.Length == 0)
        {
            fail();
            return;
        }

        HttpClient.RequestAsync(address, form, result =>
        {
            if (result.IsException() || result.HttpRetCode != 200)
            {
                LogSystem.LogWarning("the platform's service failed: ", result.HttpRetCode, " ", result.GetErrMsg());
                fail();
            }
            else
            {
                answer(result.HttpContent);
            }
        }, "POST");
    }

    private static void Answer(PlatformUtils bridge, Action<string> callback, params ReadOnlySpan<(string Name, string Value)> members)
    {
        var answer = new Dictionary<string, string>();
        foreach (var (name, value) in members)
            answer[name] = value;
        bridge.StartRoutine(NextFrame(() => callback(JsonSerializer.Serialize(answer))));
    }

    private static IEnumerator<Wait?> NextFrame(Action action)
    {
        yield return null;
        action();
    }
}
