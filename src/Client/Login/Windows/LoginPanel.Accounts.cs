using Orrin.Client.App;
using Orrin.Engine.Platform;
using Orrin.Framework.Net.Http;

namespace Orrin.Client.Login;

/// <summary>Accounts that players type, and those that they get without typing anything.</summary>
public sealed partial class LoginPanel
{
    private const int ShortestPassword = 6;

    private string _strUserName = "";
    private string _strPassword = "";
    private Button _btnMask = null!;
    private Node _mainPanel = null!;
    private Node _registPanel = null!;
    private Node _accountPanel = null!;
    private InputField _loginName = null!;
    private InputField _loginPw = null!;
    private bool _asksForGuest;

    internal static string GuestPassword => Config.InRealm("GuidePwd");

    private static string GuestName => Config.InRealm("GuideName");

    private void InitAccounts()
    {
        _btnMask = Need<Button>("AccuntPanelMask");
        _mainPanel = Need("AccuntPanelMask/MainPanel");
        _registPanel = Need("AccuntPanelMask/RegistPanel");
        _accountPanel = Need("AccuntPanelMask/AccuntPanel");
        _loginName = Need<InputField>("AccuntPanelMask/AccuntPanel/UserName");
        _loginPw = Need<InputField>("AccuntPanelMask/AccuntPanel/PassWord");
        BindButton(Need<Button>("Group1/AccuntBtn"), () => ShowAccMain(true));
        BindButton(_btnMask, StepBack, ButtonAniType.none);
        BindButton(Need<Button>("AccuntPanelMask/MainPanel/GuideLoginBtn"), OnLogicGuideLogin);
        BindButton(Need<Button>("AccuntPanelMask/MainPanel/RegisterBtn"), () => ShowPage(_registPanel));
        BindButton(Need<Button>("AccuntPanelMask/MainPanel/AccLoginInBtn"), AskForAccount);
        BindButton(Need<Button>("AccuntPanelMask/RegistPanel/RegisterBtn"), OnClickRegistBtn);
        BindButton(Need<Button>("AccuntPanelMask/AccuntPanel/AccLoginInBtn"), OnClickAccLoginInBtn);
        foreach (var page in (Node[])[_mainPanel, _registPanel, _accountPanel])
            BindButton(page.FindChild("BackBtn")!.GetComponent<Button>(), StepBack);
    }

    /// <summary>Shows the ways to an account, or the window's main page.</summary>
    private void ShowAccMain(bool bShow)
    {
        _btnMask.Node.Active = bShow;
        _group1.Active = !bShow;
        Need("Group1/AccuntBtn").Active = Config.IsLocalLogin;
        ShowPage(_mainPanel);
    }

    private void ShowPage(Node page)
    {
        foreach (var other in (Node[])[_mainPanel, _registPanel, _accountPanel])
            other.Active = other == page;
        if (!AskForMissing(page))
            FieldsOf(page).FirstOrDefault().OrNull()?.Focus();
    }

    private static List<InputField> FieldsOf(Node page)
    {
        var fields = new List<InputField>();
        page.GetComponentsBelow(fields, includeInactive: true);
        return fields;
    }

    /// <summary>Gives the keyboard to the first empty field of a page; false when all are filled.</summary>
    private static bool AskForMissing(Node page)
    {
        if (FieldsOf(page).Find(field => field.Text.Length == 0).OrNull() is not { } empty)
            return false;
        empty.Focus();
        return true;
    }

    /// <summary>A press beside the pages leads to the one before. What was typed there counts only once the player signs in.</summary>
    private void StepBack()
    {
        ShowAccount();
        ShowAccMain(!_mainPanel.Active);
    }

    /// <summary>Whoever has been a guest so far has another account in mind.</summary>
    private void AskForAccount()
    {
        if (_loginName.Text == Preferences.GetText(GuestName))
            _loginName.Text = _loginPw.Text = "";
        ShowPage(_accountPanel);
    }

    private void ShowAccount() => (_loginName.Text, _loginPw.Text) = (_strUserName, _strPassword);

    /// <summary>
    /// Takes what is typed over. Where something is missing, the player is asked for it; guests never knew a password and come in anew.
    /// </summary>
    private bool TakeAccount()
    {
        (_strUserName, _strPassword) = (_loginName.Text, _loginPw.Text);
        if (_strUserName.Length > 0 && _strPassword.Length > 0)
            return true;
        if (_strUserName.Length > 0 && _strUserName == Preferences.GetText(GuestName))
        {
            OnLogicGuideLogin();
            return false;
        }

        ShowAccMain(true);
        if (_strUserName.Length > 0)
            ShowPage(_accountPanel);
        return false;
    }

    private void OnClickAccLoginInBtn()
    {
        if (AskForMissing(_accountPanel))
            return;
        ShowAccMain(false);
        Login.OwnAccount = _loginName.Text;
        StartLogin();
    }

    /// <summary>
    /// A service that has a request for it makes the account. Elsewhere the server does when it signs in for the first time, and here it is
    /// only seen to that it can be typed again.
    /// </summary>
    private void OnClickRegistBtn()
    {
        string name = Need<InputField>("AccuntPanelMask/RegistPanel/UserName").Text;
        string password = Need<InputField>("AccuntPanelMask/RegistPanel/PassWord").Text;
        string again = Need<InputField>("AccuntPanelMask/RegistPanel/ComfirmPassWord").Text;
        if (AskForMissing(_registPanel))
            return;
        if (FindFault(name, password, again) is { } fault)
        {
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString(fault));
            return;
        }

        if (_serverInfo?.IsHttp == 1 && Config.GetStringHttpVal("Register") is { Length: > 0 } address)
            Regist(address, name, password);
        else
            SignInAs(name, password);
    }

    private void Regist(string address, string name, string password)
    {
        UIManager.OpenUILoadingPanel(owner: _registPanel);
        var form = new Dictionary<string, string?> { ["account"] = name, ["password"] = password, ["repassword"] = password };
        HttpClient.RequestAsync(address, form, answer =>
        {
            UIManager.HideUILoadingPanel(owner: _registPanel);
            if (this == null || !IsShow())
                return;
            // Where nobody answers, the sign-in tells why.
            string code = answer.IsException() || answer.HttpRetCode != 200 ? "" : WebLoginStage.ReadAnswer(answer.HttpContent).Code;
            if (code is "" or WebLoginStage.Succeeded)
                SignInAs(name, password);
            else
                SystemPrompt.ShowMsgBox("", TextOf(code, "ACC_register_ERROR_CODE"));
        }, "POST", new() { ["X-QV-Id"] = Config.GetMacAddress() });
    }

    /// <summary>The text for what is wrong with a new account, or null.</summary>
    public static string? FindFault(string name, string password, string again)
    {
        if (!name.Any(char.IsAsciiLetter))
            return "LoginPanel_Tip1";
        if (name.Any(letter => letter is >= '\u4E00' and <= '\u9FA5'))
            return "LoginPanel_Tip4";
        if (password != again)
            return "LoginPanel_Tip2";
        return password.Length < ShortestPassword ? "LoginPanel_Tip3" : null;
    }

    private void SignInAs(string name, string password)
    {
        (_strUserName, _strPassword) = (name, password);
        ShowAccount();
        ShowAccMain(false);
        Login.OwnAccount = "";
        StartLogin();
    }

    /// <summary>Lets a player in without an account of his own. The device remembers the one that he gets.</summary>
    private void OnLogicGuideLogin()
    {
        string name = Preferences.GetText(GuestName), password = Secrets.Read(GuestPassword) ?? "";
        if (name.Length > 0 && password.Length > 0 && !name.Contains(';') && !password.Contains(';'))
        {
            SignInAs(name, password);
            return;
        }

        if (!_asksForGuest)
            FastRegist();
    }

    /// <summary>
    /// A server refuses the account's password. A guest can't type another one; he gets it from the service the next time.
    /// </summary>
    internal static void ForgetGuest(string name)
    {
        if (name != Preferences.GetText(GuestName))
            return;
        Secrets.Save(GuestPassword, "");
        Secrets.Save(Config.PasswordKey, "");
    }

    private void FastRegist()
    {
        _asksForGuest = true;
        UIManager.OpenUILoadingPanel(TextManager.GetUIString("LoginPanel_Guest") ?? "");
        HttpClient.RequestAsync(Config.GetStringHttpVal("FastLogin"), [], answer =>
        {
            _asksForGuest = false;
            UIManager.HideUILoadingPanel();
            if (this == null || !IsShow())
                return;
            if (answer.IsException() || ReadGuest(answer.HttpContent) is not var (name, password))
            {
                LogSystem.LogWarning("no guest account: ", answer.GetErrMsg());
                SystemPrompt.ShowMsgBox(
                    "", TextManager.GetString("ConnectFail"), PromptType.Style.CANCEL_OK, _ => FastRegist(),
                    sureText: "Login_TryAgain", cancelText: "Login_GoBack", owner: this);
                return;
            }

            Secrets.Save(GuestPassword, password);
            if (Preferences.Set(GuestName, name))
                SignInAs(name, password);
            else
                SystemPrompt.ShowMsgBox("", TextManager.GetUIString("LoginPanel_GuestNotKept"),
                    funOk: _ => SignInAs(name, password), bSpaceCancel: false, owner: this);
        }, "POST", new() { ["X-QV-Id"] = Config.GetMacAddress() });
    }

    private static (string Name, string Password)? ReadGuest(string answer) =>
        WebLoginStage.ReadAnswer(answer).Account is { } account && account["acc"] is { } name && account["pwd"] is { } password
            ? (name.ToString(), password.ToString())
            : null;
}
