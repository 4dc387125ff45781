using System.Globalization;
using Orrin.Client.App;
using Orrin.Framework.Events;

namespace Orrin.Client.Login;

/// <summary>The login, from the button to the servers' answers.</summary>
public sealed partial class LoginPanel
{
    private const string MaintenanceCode = "10005";
    private const string NotOpenCode = "10002";

    private void StartLogin() => PlatformUtils.CheckEnoughMemory(false, CheckLogin);

    private void CheckLogin()
    {
        if (_serverInfo == null)
        {
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("UI_Tips"), TextManager.GetUIString("LoginPanel_Tip5"));
            ShowAccMain(false);
            return;
        }

        if (Config.IsLocalLogin && !ReadAccount())
            return;
        Config.mCurServerInfo = _serverInfo;
        Config.SaveLocalLoginInfo(_strUserName, _strPassword, _serverInfo.ID);
        if (_serverInfo.IsHttp == 1 && Login.StageShopConfig.Url.Length > 0)
            Login.StageParal.AddStage(Login.StageShopConfig);
        if (!Config.IsLocalLogin)
        {
            OnThirdLoginRequest();
            return;
        }

        Login.IsChargeLogin = _serverInfo.IsHttp == 1;
        if (Login.IsChargeLogin)
            OnLocalLoginSuccess(_strUserName, _strPassword);
        else
            OnLoginSuccess(_strUserName, _strPassword);
    }

    /// <summary>Signs in at the web service first; testers only name an account.</summary>
    private static void OnLocalLoginSuccess(string userName, string pwd)
    {
        var stage = Login.StageLoginWeb;
        stage.bThirdLogin = Config.useWhiteListLogin;
        if (Config.useWhiteListLogin)
            stage.AccountId = userName;
        else
            (stage.UserName, stage.Password) = (userName, pwd);
        Begin(stage);
    }

    private static void OnLoginSuccess(string strUserName, string strPassword)
    {
        var stage = Login.StageLoginGame;
        (stage.UserName, stage.Password, stage.LoginString) = (strUserName, strPassword, "");
        Begin(stage);
    }

    /// <summary>Starts a stage of the login. If the scene behind the window is still loading, the stage starts after that.</summary>
    private static void Begin(LogicStage stage)
    {
        if (Stage is { } scene)
            scene.WhenLoaded(() => Login.StartWith(stage));
        else
            Login.StartWith(stage);
    }

    private void OnLoginResult(EmLoginResult result, string errorCode)
    {
        LogSystem.LogWarning("login failed: ", result, " ", errorCode);
        if (result is EmLoginResult.EM_LOGIN_RESULT_SUCCEED or > EmLoginResult.EM_LOGIN_RESULT_WEB_ST_FAILED)
            return;
        bool isAccountFault = result == EmLoginResult.EM_LOGIN_RESULT_ACC_ERROR;
        SystemPrompt.ShowMsgBox(TextManager.GetUIString("UI_Tips"),
            isAccountFault ? TextOf(errorCode, "LoginPanel_AccuntError") : FailureText(errorCode));
        if (isAccountFault)
            _loginName.Text = _loginPw.Text = "";
        LoginEvents.Fire<ClientEventConnectEnd>();
    }

    /// <summary>
    /// Clears a refused password. During a switch to a fight server the password stays, because that server has refused the login string.
    /// </summary>
    private void OnErrorCode(SysEventServerErrorCode args)
    {
        if (Login.GetAccountHandler().IsSwitchServerLogin
            || (EmLoginErrCode)args.ErrorCode is not (EmLoginErrCode.CAS_ERR_ACCOUNT_PSWD_NOT_MATCH or EmLoginErrCode.CAS_ERR_ACCOUNT_PSWD))
            return;
        _strPassword = _loginPw.Text = "";
        Config.SaveLocalLoginInfo(_strUserName, "", _serverInfo?.ID ?? "");
    }

    private string FailureText(string errorCode)
    {
        if (errorCode == MaintenanceCode && _serverInfo is { Sremark.Length: > 0 })
            return _serverInfo.Sremark;
        if (errorCode == NotOpenCode
            && Config.mDictServerList.Find(server => server.ID == Config.mCurServerInfo?.ID) is { openTime: > 0 } server)
            return UtilTools.FormatWith(TextManager.GetUIString("LoginPanel_OpenTime"), UtilTools.ConvertSecsToSecend(server.openTime));
        return TextOf(errorCode, "ConnectFail");
    }

    private static string TextOf(string errorCode, string fallbackKey)
    {
        string text = TextManager.GetString(fallbackKey) ?? fallbackKey;
        return int.TryParse(errorCode, CultureInfo.InvariantCulture, out int code) ? ErrorCode.GetErrorStr(code, text) : text;
    }
}
