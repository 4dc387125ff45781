namespace Orrin.Client.Login;

/// <summary>
/// The last resort for a lost connection: if the player is past the login without a connection or a question about it, shows a message and
/// returns to the login.
/// </summary>
internal sealed class ConnectionWatchdog(Game game)
{
    /// <summary>A shorter loss is normal, for example between two steps of a login.</summary>
    private const double MaxLostSeconds = 3;

    private double? _lostSince;

    /// <param name="now">In seconds of real time.</param>
    public void Check(double now)
    {
        if (!IsConnectionLost())
        {
            _lostSince = null;
            return;
        }

        // Counts from this check and not from the previous one: while a scene loads, a single frame may take longer than the limit.
        _lostSince ??= now;
        if (now - _lostSince < MaxLostSeconds)
            return;
        _lostSince = null;
        LogSystem.LogWarning("The game has no connection and asks nothing: back to the login");
        game.GameEndTip(PropmtTipText.PROPMT_TIP_UI_TITLE, PropmtTipText.PROPMT_TIP_CONN_FAILED_END, true);
    }

    private bool IsConnectionLost() =>
        game.GetCore().GetMainNet() != null
        && game.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN) is { } login
        && login.GetConnectHandler().IsDisconnected
        && Instance.Get<LoginStageLoader>().OrNull()?.curStage != LoginStageLoader.LoginStage.Login
        && !SystemPrompt.IsAskingLasting;
}
