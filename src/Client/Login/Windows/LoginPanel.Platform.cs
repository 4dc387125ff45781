using System.Text.Json;
using System.Text.Json.Nodes;
using Orrin.Client.App;

namespace Orrin.Client.Login;

/// <summary>Sign-in through the platform, with an external account.</summary>
public sealed partial class LoginPanel
{
    private const string WaitTimer = "LoginLoading";
    private const int MaxWaitSeconds = 30;

    private Node _loginSelectPanel = null!;
    private Button _sdkLogoutBtn = null!;
    private Button _deleteAccountBtn = null!;
    private LoginType _curLoginType;

    /// <summary>The types of external accounts. Their names are sent to the platform.</summary>
    public enum LoginType
    {
        Unknow = 0,
        Acc = 1,
        WEIXIN = 2,
        GameCenter = 3,
        Facebook = 4,
        QQ = 5,
        GooglePlay = 6,
        AppleID = 7,
    }

    /// <summary>The address for tickets, on the same host as the version data.</summary>
    private string TicketUrl => Uri.TryCreate(Config.DossUrl, UriKind.Absolute, out var service)
        ? $"{service.GetLeftPart(UriPartial.Authority)}/api/v1/sdk/pelk/commands/{_curLoginType}/get_sdk_ticket"
        : "";

    /// <summary>Ends the wait for the platform.</summary>
    public void OnCheckSignInCallBack(bool signIn)
    {
        TimerManager.Destroy(WaitTimer);
        UIManager.HideUILoadingPanel();
        if (Config.IsLocalLogin)
            return;
        _loginSelectPanel.Active = !signIn;
        _sdkLogoutBtn.Node.Active = _deleteAccountBtn.Node.Active = signIn;
        if (signIn)
            ShowNotive();
    }

    /// <summary>Continues with an account that an external service has signed in.</summary>
    public void OnThridLoginSuccess(string uid, string pwd, SDKChannelInfo platform)
    {
        var stage = Login.StageLoginWeb;
        (stage.UID, stage.Token, stage.bThirdLogin) = (uid, pwd, true);
        Begin(stage);
    }

    /// <summary>The ticket in an answer: JSON within JSON. Empty when there is none.</summary>
    public static string GetTicketByJson(string json)
    {
        try
        {
            return JsonNode.Parse(json) is JsonObject reply && reply["extra"] is JsonValue extra
                && JsonNode.Parse(extra.ToString()) is JsonObject inner ? inner["ticket"]?.ToString() ?? "" : "";
        }
        catch (JsonException)
        {
            return "";
        }
    }

    private void InitPlatform()
    {
        _loginSelectPanel = Need("LoginSelectPanel");
        _sdkLogoutBtn = Need<Button>("LogoutBtn");
        _deleteAccountBtn = Need<Button>("DeleteBtn");
        BindButton(_sdkLogoutBtn, PlatformUtils.Logout);
        BindButton(_deleteAccountBtn,
            () => ConfirmDeletion("LoginPanel_DeleteAccount_Tips01", () => ConfirmDeletion("LoginPanel_DeleteAccount_Tips02", AskForWord)));
        BindButton(Need<Button>("Btn01"), () => SDKLoginStart(LoginType.GooglePlay));
        BindButton(Need<Button>("Btn02"), () => SDKLoginStart(LoginType.Facebook));
        BindButton(Need<Button>("Btn03"), () => SDKLoginStart(LoginType.AppleID));
        Need("Btn03").Active = OperatingSystem.IsMacOS();
    }

    private void OnThirdLoginRequest()
    {
        Login.IsChargeLogin = true;
        var user = PlatformUtils.currentSDKUser;
        if (user.uid.Length == 0 && user.token.Length == 0)
            _loginSelectPanel.Active = true;
        else
            OnThridLoginSuccess(user.uid, user.token, PlatformUtils.sdkChannelInfo);
    }

    private void SDKLoginStart(LoginType type)
    {
        _curLoginType = type;
        _loginSelectPanel.Active = false;
        TimerManager.AddTimerCount(WaitTimer, MaxWaitSeconds, (left, _) =>
        {
            if (left >= 1)
                UIManager.OpenUILoadingPanel($"Login...{left}");
            else
                OnCheckSignInCallBack(false);
        });
        if (type == LoginType.WEIXIN && !PlatformUtils.IsWXInstalled())
            StartRoutine(LoadTicket(ticket => SignIn(type, ticket)));
        else
            SignIn(type, type == LoginType.WEIXIN ? "" : null);
    }

    private static void SignIn(LoginType type, string? ticket)
    {
        var request = new Dictionary<string, string> { ["loginType"] = type.ToString() };
        if (ticket != null)
            request["ticket"] = ticket;
        PlatformUtils.Login(JsonSerializer.Serialize(request));
    }

    private IEnumerator<Wait?> LoadTicket(Action<string> answer)
    {
        var reply = Fetch.Start(TicketUrl);
        yield return reply;
        if (GetTicketByJson(reply.Text) is { Length: > 0 } ticket)
            answer(ticket);
        else
            OnCheckSignInCallBack(false);
    }

    private static void ConfirmDeletion(string question, Action next) =>
        SystemPrompt.ShowMsgBox("", TextManager.GetUIString(question), PromptType.Style.CANCEL_OK, _ => next());

    /// <summary>The player must enter a word, so that nobody deletes an account by clicking too fast.</summary>
    private static void AskForWord() => SystemPrompt.ShowMsgBox(
        "", TextManager.GetUIString("LoginPanel_DeleteAccount_Tips03"), PromptType.Style.InputStr, answer =>
        {
            if (answer.inputParam == GameConfigManager.GetStrVal("DeleteAccountText"))
                PlatformUtils.CallDeleteAccount();
            else
                SystemPrompt.ShowMsgBox("", TextManager.GetUIString("입력 이 일치 하지 않 음"));
        });
}
