using Orrin.Client.App;
using Orrin.Engine.Platform;
using Orrin.Framework.Net.Http;

namespace Orrin.Client.Login;

/// <summary>Sign-in with an account, and as a guest.</summary>
public sealed partial class LoginPanel
{
    private const int MinPasswordLength = 6;

    private string _strUserName = "";
    private string _strPassword = "";
    private Button _btnMask = null!;
    private Node _mainPanel = null!;
    private Node _registPanel = null!;
    private Node _accountPanel = null!;
    private InputField _loginName = null!;
    private InputField _loginPw = null!;
    private bool _isRequestingGuest;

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

    /// <summary>Shows or hides the choice between the ways to sign in.</summary>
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
        if (!FocusEmptyField(page))
            FieldsOf(page).FirstOrDefault().OrNull()?.Focus();
    }

    private static List<InputField> FieldsOf(Node page)
    {
        var fields = new List<InputField>();
        page.GetComponentsBelow(fields, includeInactive: true);
        return fields;
    }

    /// <summary>Focuses the first empty field of a page; false if all are filled.</summary>
    private static bool FocusEmptyField(Node page)
    {
        if (FieldsOf(page).Find(field => field.Text.Length == 0).OrNull() is not { } empty)
            return false;
        empty.Focus();
        return true;
    }

    /// <summary>Returns to the previous page, and puts the last account back into its fields.</summary>
    private void StepBack()
    {
        ShowAccount();
        ShowAccMain(!_mainPanel.Active);
    }

    /// <summary>A guest who opens this page wants to enter another account.</summary>
    private void AskForAccount()
    {
        if (_loginName.Text == Preferences.GetText(GuestName))
            _loginName.Text = _loginPw.Text = "";
        ShowPage(_accountPanel);
    }

    private void ShowAccount() => (_loginName.Text, _loginPw.Text) = (_strUserName, _strPassword);

    /// <summary>
    /// Reads the entered account. If something is missing, the player is asked for it. Guests don't know their password, so they sign in as
    /// a guest again.
    /// </summary>
    private bool ReadAccount()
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
        if (FocusEmptyField(_accountPanel))
            return;
        ShowAccMain(false);
        Login.OwnAccount = _loginName.Text;
        StartLogin();
    }

    /// <summary>
    /// Registers a new account at the web service, and then signs in. Without such a service this only signs in, since the game server may
    /// create the account.
    /// </summary>
    private void OnClickRegistBtn()
    {
        string name = Need<InputField>("AccuntPanelMask/RegistPanel/UserName").Text;
        string password = Need<InputField>("AccuntPanelMask/RegistPanel/PassWord").Text;
        string repeatedPassword = Need<InputField>("AccuntPanelMask/RegistPanel/ComfirmPassWord").Text;
        if (FocusEmptyField(_registPanel))
            return;
        if (FindError(name, password, repeatedPassword) is { } error)
        {
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString(error));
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
            // If the service doesn't answer, the sign-in will show the reason.
            string code = answer.IsException() || answer.HttpRetCode != 200 ? "" : WebLoginStage.ReadAnswer(answer.HttpContent).Code;
            if (code is "" or WebLoginStage.Succeeded)
                SignInAs(name, password);
            else
                SystemPrompt.ShowMsgBox("", TextOf(code, "ACC_register_ERROR_CODE"));
        }, "POST", new() { ["X-QV-Id"] = Config.GetMacAddress() });
    }

    /// <summary>The text key for an invalid new account, or null.</summary>
    public static string? FindError(string name, string password, string repeatedPassword)
    {
        if (!name.Any(char.IsAsciiLetter))
            return "LoginPanel_Tip1";
        if (name.Any(letter => letter is >= '\u4E00' and <= '\u9FA5'))
            return "LoginPanel_Tip4";
        if (password != repeatedPassword)
            return "LoginPanel_Tip2";
        return password.Length < MinPasswordLength ? "LoginPanel_Tip3" : null;
    }

    private void SignInAs(string name, string password)
    {
        (_strUserName, _strPassword) = (name, password);
        ShowAccount();
        ShowAccMain(false);
        Login.OwnAccount = "";
        StartLogin();
    }

    /// <summary>Signs the player in with the guest account that is saved on the device, or else with a new one.</summary>
    private void OnLogicGuideLogin()
    {
        string name = Preferences.GetText(GuestName), password = Secrets.Read(GuestPassword) ?? "";
        if (name.Length > 0 && password.Length > 0 && !name.Contains(';') && !password.Contains(';'))
        {
            SignInAs(name, password);
            return;
        }

        if (!_isRequestingGuest)
            FastRegist();
    }

    /// <summary>
    /// Deletes the saved password of a guest after a server has refused it. A guest can't enter another one, so the next sign-in requests
    /// a guest account from the service.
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
        _isRequestingGuest = true;
        UIManager.OpenUILoadingPanel(TextManager.GetUIString("LoginPanel_Guest") ?? "");
        HttpClient.RequestAsync(Config.GetStringHttpVal("FastLogin"), [], answer =>
        {
            _isRequestingGuest = false;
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
