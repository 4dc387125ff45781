/*
 * Turns the platform's JSON answers into changes of the signed-in user and into receipt checks.
 * PlatformUtils forwards its answers here while an instance is set as its handler. The sign-in
 * methods share PlatformUtils.currentSDKUser and pass the outcome to the login window if there is
 * one. Purchases take one of two paths, depending on whether the answer names a store, and both
 * end in CheckPay, which posts the receipt to a configured address.
 */
using System.Globalization;
using Orrin.Client.Login;
using Orrin.Framework.Net.Http;

namespace Orrin.Client.App;

/// <summary>Reacts to sign-ins, sign-outs and purchases of the platform.</summary>
public sealed class PlatformHandler : IPlatformHandler
{
    private const string Succeeded = "0";
    private const int FirstErrorStatus = 400;

    /// <summary>The stores by the platform's ids.</summary>
    private static readonly Dictionary<int, string> s_stores = new() { [5] = "GOOGLEPLAY", [6] = "ONESTORE", [7] = "SAMSUNG" };

    public void OnLoginResult(string json)
    {
        // An empty text leaves the stored user as it is and reports nothing. Unreadable JSON is
        // read as no members, so it clears the user and reports a failed sign-in.
        if (json.Length == 0)
            return;
        var user = PlatformUtils.currentSDKUser;
        user.Load(PlatformUtils.Read(json));
        UIManager.GetPanelScript<LoginPanel>()?.OnCheckSignInCallBack(user.uid.Length > 0 || user.token.Length > 0);
    }

    public void OnLogoutResult(string json)
    {
        PlatformUtils.currentSDKUser.Clean();
        PlatformInfo.CurPlatform = PlatformUtils.sdkChannelInfo.channelName;
        Instance.Get<Game>()!.TerminateGame();
    }

    public void OnChangeAccountResult(string json)
    {
        var answer = PlatformUtils.Read(json);
        if (answer.GetValueOrDefault("result") != Succeeded)
            return;
        var user = PlatformUtils.currentSDKUser;
        // The new user must be loaded before the game ends, because the login window below
        // continues with this id and token.
        user.Load(answer);
        LogSystem.Log("account changed: ", user.uid);
        PlatformInfo.CurPlatform = PlatformUtils.sdkChannelInfo.channelName;
        Instance.Get<Game>()!.TerminateGame();
        if (UIManager.GetPanelScript<LoginPanel>() is { } panel && panel.IsShow())
            panel.OnThridLoginSuccess(user.uid, user.token, PlatformUtils.sdkChannelInfo);
    }

    /// <summary>Sends a purchase's receipt to be checked.</summary>
    public void OnPayResult(string json)
    {
        // Receipts of earlier purchases are checked without messages to the player.
        bool isWaiting = TimerManager.IsHaveTimer(PlatformUtils.BuyingTimer);
        // This destroys the timer that was just queried, so the query has to come first. It also
        // runs for answers that are ignored below, so the countdown closes in any case.
        PlatformUtils.EndCountdown();
        var answer = PlatformUtils.Read(json);
        if (PlatformUtils.payMethod != PlatformPayMethod.IAP)
            return;
        // With payType "5", the receipt goes to GOOGLEPLAY and customParam is the order. An
        // unlisted number such as 8, or a missing member, sends nothing.
        if (!answer.TryGetValue("payType", out string? kind))
            CheckApplePay(answer, isWaiting);
        else if (int.TryParse(kind, CultureInfo.InvariantCulture, out int number) && s_stores.TryGetValue(number, out string? store)
            && answer.TryGetValue("purchaseToken", out string? receipt) && answer.TryGetValue("customParam", out string? order))
            CheckPay(store, receipt, order, "0", isWaiting);
    }

    public void OnExitSDKResult(string json)
    {
    }

    /// <summary>This store's receipts don't contain the game's order, so it is looked up on the device.</summary>
    private static void CheckApplePay(Dictionary<string, string> answer, bool isWaiting)
    {
        if (!answer.TryGetValue("transValue", out string? receipt) || !answer.TryGetValue("productid", out string? product)
            || !answer.TryGetValue("sandbox", out string? sandbox))
            return;
        // The lookup also saves the receipt with the order. An empty id means that no stored order
        // fits, and then nothing is sent.
        string order = PlatformUtils.GetOrderId(product, receipt, sandbox);
        if (order.Length > 0)
            CheckPay("QVI", receipt, order, sandbox, isWaiting);
    }

    private static void CheckPay(string store, string receipt, string order, string sandbox, bool isWaiting)
    {
        string address = Config.GetStringHttpVal("CheckPay");
        if (address.Length == 0)
            return;
        var form = new Dictionary<string, string?>
        {
            ["receipt"] = receipt,
            ["orderId"] = order,
            ["sandbox"] = sandbox,
            ["serverId"] = Config.mCurServerInfo?.serverId ?? "",
        };
        // The store's name replaces {0} in the address. The answer only leads to a log entry or a
        // message: the stored order stays until PlatformUtils.UpdateOrderId removes it. A refusal
        // is shown only if the countdown was running when the receipt arrived.
        HttpClient.RequestAsync(address.Replace("{0}", store), form, result =>
        {
            if (result.IsException() || result.HttpRetCode >= FirstErrorStatus)
                LogSystem.LogError("a purchase couldn't be checked: ", result.HttpRetCode, " ", result.GetErrMsg());
            else if (isWaiting && WebLoginStage.ReadAnswer(result.HttpContent).Code is not ("" or WebLoginStage.Succeeded) and var refusal)
                SystemText.ShowNoneSystemText(ErrorCode.GetErrorStr(UtilTools.IntParse(refusal), ""), isSystem: true);
        }, "POST", new() { ["X-AUTH-TOKEN"] = PlayerInfoData.mXAuth });
    }
}
