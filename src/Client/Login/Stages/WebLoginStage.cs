using System.Linq;
using System.Text.Json;
using System.Text.Json.Nodes;
using Orrin.Client.App;
using Orrin.Client.Features.Shop;
using Orrin.Framework.Net.Http;
using Orrin.Framework.Tools;

namespace Orrin.Client.Login;

/// <summary>Signs in at the web service of the account platform, and goes on to the game server with the account and token that it gives.</summary>
public sealed class WebLoginStage : HttpStage
{
    internal const string Succeeded = "10000";

    private static readonly HashSet<string> s_secrets = ["password", "thirdToken"];

    public string UserName { get; set; } = "";

    public string Password { get; set; } = "";

    /// <summary>Who the player is for an outside service, and its proof.</summary>
    public string UID { get; set; } = "";

    /// <inheritdoc cref="UID"/>
    public string Token { get; set; } = "";

    public string AccountId { get; set; } = "";

    /// <summary>An outside service has signed the player in.</summary>
    public bool bThirdLogin { get; set; }

    public override void Enter()
    {
        var form = Form();
        if (!HttpRequest(Url, form, "POST", new() { ["X-QV-Id"] = Config.GetMacAddress() }))
        {
            OnFailed(EmLoginResult.EM_LOGIN_RESULT_WEB_FAILED, "");
            return;
        }

        if (!Config.useLoginLog)
            return;
        string shown = string.Join('&', form.Where(field => !s_secrets.Contains(field.Key)).Select(field => $"{field.Key}={field.Value}"));
        LoginLogicLog.GetInstance().StartLog(LoginLogicLog.LogType.Login_web, LoginLogicLog.Data([("Url", Url), ("Args", shown)]), bContinue: true);
    }

    public override void Exit()
    {
        base.Exit();
        UserName = Password = "";
        bThirdLogin = false;
    }

    protected override void OnHttpFinish(HttpAsyncResult result, string data)
    {
        string code = "";
        try
        {
            if (JsonNode.Parse(data) is JsonObject reply && reply["code"] is { } answered)
            {
                code = answered.ToString();
                if (code == Succeeded)
                {
                    Accept(reply["obj"]!.AsObject());
                    return;
                }

                if (Config.useLoginLog)
                    LoginLogicLog.GetInstance().EndLog(LoginLogicLog.LogType.Login_web, 0);
            }
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException or NullReferenceException)
        {
            OnHttpException(result, error.Message);
            return;
        }

        Trace(EmLogType.EM_LOG_DEBUG, "web login refused: {0}", code);
        OnFailed(EmLoginResult.EM_LOGIN_RESULT_WEB_FAILED, code);
    }

    protected override void OnHttpException(HttpAsyncResult? result, string msg)
    {
        Trace(EmLogType.EM_LOG_EXCEPTION, "{0}", msg);
        OnFailed(EmLoginResult.EM_LOGIN_RESULT_WEB_FAILED, "");
    }

    private void Accept(JsonObject account)
    {
        string id = account["accountId"]!.ToString();
        string token = account["token"]!.ToString();
        if (account["thirdId"] is { } outside)
            PlatformUtils.currentSDKUser.uid = outside.ToString();
        PayManager.mToken = token;
        GetLogic().UserName = id;
        var login = GetLogic().StageLoginGame;
        (login.UserName, login.Password, login.LoginString) = (id, token, token);
        OnFinish(login);
    }

    private Dictionary<string, string?> Form()
    {
        var form = new Dictionary<string, string?>
        {
            ["channelConnectId"] = Config.channel,
            ["device"] = JsonSerializer.Serialize(PayManager.GetAgentStr()),
            ["group"] = Config.groupId,
            ["clientIp"] = PlatformUtils.GetLocalAddress(),
            ["serverId"] = Config.mCurServerInfo?.ID ?? "",
        };
        if (bThirdLogin)
            (form["thirdId"], form["thirdToken"], form["accountId"]) = (UID, Token, AccountId);
        else
            (form["username"], form["password"]) = (UserName, Password);
        return form;
    }
}
