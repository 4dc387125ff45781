using System.Text.Json;
using System.Text.Json.Nodes;
using Orrin.Client.App;
using Orrin.Client.Features;
using Orrin.Framework.Net.Http;

namespace Orrin.Client.Login;

/// <summary>
/// Signs in at the web service of the account platform, and continues the login with the returned account and token.
/// </summary>
public sealed class WebLoginStage : HttpStage
{
    internal const string Succeeded = "10000";

    private static readonly HashSet<string> s_secrets = ["password", "thirdToken"];

    public string UserName { get; set; } = "";

    public string Password { get; set; } = "";

    /// <summary>The player's id at an external service, and the token for it.</summary>
    public string UID { get; set; } = "";

    /// <inheritdoc cref="UID"/>
    public string Token { get; set; } = "";

    public string AccountId { get; set; } = "";

    /// <summary>Signs in without a password: with the token of an external service or, for testers, with the account's id.</summary>
    public bool bThirdLogin { get; set; }

    public override void Enter()
    {
        var form = CreateForm();
        // Cleared now rather than at the end of the stage: by then, another attempt may have set them again.
        UserName = Password = "";
        bThirdLogin = false;
        if (!HttpRequest(Url, form, "POST", new() { ["X-QV-Id"] = Config.GetMacAddress() }))
        {
            OnFailed(EmLoginResult.EM_LOGIN_RESULT_WEB_FAILED, "");
            return;
        }

        if (!Config.useLoginLog)
            return;
        string shown = string.Join('&', form.Where(field => !s_secrets.Contains(field.Key)).Select(field => $"{field.Key}={field.Value}"));
        LoginLogicLog.GetInstance().StartLog(LoginLogicLog.LogType.Login_web,
            LoginLogicLog.Data([("Url", Url), ("Args", shown)]), bContinue: true);
    }

    /// <summary>
    /// The code of an answer of the account platform, with its data after a success. The code is empty if the answer is invalid.
    /// </summary>
    public static (string Code, JsonObject? Account) ReadAnswer(string answer)
    {
        try
        {
            if (JsonNode.Parse(answer) is JsonObject reply && reply["code"]?.ToString() is { } code)
                return (code, code == Succeeded ? reply["obj"] as JsonObject : null);
        }
        catch (Exception error) when (error is JsonException or ArgumentException)
        {
            // No JSON, or an object that names a member twice.
        }

        return ("", null);
    }

    protected override void OnHttpFinish(HttpAsyncResult result, string data)
    {
        var (code, account) = ReadAnswer(data);
        if (account?["accountId"] is { } id && account["token"] is { } token)
        {
            Accept(id.ToString(), token.ToString(), account["thirdId"]?.ToString());
            return;
        }

        string refusal = code == Succeeded ? "" : code;
        if (refusal.Length > 0 && Config.useLoginLog)
            LoginLogicLog.GetInstance().EndLog(LoginLogicLog.LogType.Login_web, 0);
        // Only the code is logged, since the answer may contain a token.
        Trace(EmLogType.EM_LOG_DEBUG, "web login acc reply:{0}", code);
        OnFailed(EmLoginResult.EM_LOGIN_RESULT_WEB_FAILED, refusal);
    }

    protected override void OnHttpException(HttpAsyncResult? result, string msg)
    {
        Trace(EmLogType.EM_LOG_EXCEPTION, "{0}", msg);
        OnFailed(EmLoginResult.EM_LOGIN_RESULT_WEB_FAILED, "");
    }

    private void Accept(string id, string token, string? externalId)
    {
        if (externalId != null)
            PlatformUtils.currentSDKUser.uid = externalId;
        PayManager.mToken = token;
        GetLogic().UserName = id;
        var login = GetLogic().StageLoginGame;
        (login.UserName, login.Password, login.LoginString) = (id, token, token);
        OnFinish(login);
    }

    private Dictionary<string, string?> CreateForm()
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
