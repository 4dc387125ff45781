namespace Orrin.Client.Login;

/// <summary>A stage of the login. It continues with the next stage, or reports why it can't.</summary>
public abstract class LoginBaseStage : LogicStage
{
    private LogicLogin? _login;

    public void SetLogic(LogicLogin? logic) => _login = logic;

    public LogicLogin GetLogic() => _login ?? throw new InvalidOperationException($"{GetType().Name} belongs to no login");

    public virtual void OnFinish(LogicStage? nextAtage) => GetLogic().StageSeq.ReplaceStage(nextAtage);

    public virtual void OnFailed(EmLoginResult result, string errorCode)
    {
        OnFinish(null);
        GetLogic().LoginCB?.Invoke(result, errorCode);
    }
}

/// <summary>
/// Logs in with an account through the list server, which names the game server. After that, the connection events drive the login.
/// </summary>
public sealed class GameLoginStage : LoginBaseStage
{
    public string UserName { get; set; } = "";

    public string Password { get; set; } = "";

    public string LoginString { get; set; } = "";

    /// <summary>The list server.</summary>
    public string ServerIP { get; set; } = "";

    public int ServerPort { get; set; }

    public override void Enter()
    {
        if (UserName.Length == 0 || Password.Length == 0)
            OnFailed(EmLoginResult.EM_LOGIN_RESULT_ACC_ERROR, "");
        else if (!GetLogic().ConnectListServer(ServerIP, ServerPort, UserName, Password, LoginString))
            OnFailed(EmLoginResult.EM_LOGIN_RESULT_CON_ERROR, "");
    }
}
