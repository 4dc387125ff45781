namespace Orrin.Client.Login;

/// <summary>
/// The last resort against a world that nobody feeds any more: whoever is past the login and has neither a connection nor a question about
/// it is told, and gets back to the login.
/// </summary>
internal sealed class DeadWorldWatch(Game game)
{
    /// <summary>So many seconds it may look dead, for example between two steps of a login.</summary>
    private const double Patience = 3;

    private double? _deadSince;

    /// <param name="now">In seconds of real time.</param>
    public void Look(double now)
    {
        if (!IsDead())
        {
            _deadSince = null;
            return;
        }

        // Not since the last look: while a scene loads, a single frame may take longer than this.
        _deadSince ??= now;
        if (now - _deadSince < Patience)
            return;
        _deadSince = null;
        LogSystem.LogWarning("The game has no connection and asks nothing: back to the login");
        game.GameEndTip(PropmtTipText.PROPMT_TIP_UI_TITLE, PropmtTipText.PROPMT_TIP_CONN_FAILED_END, true);
    }

    private bool IsDead() =>
        game.GetCore().GetMainNet() != null
        && game.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN) is { } login
        && login.GetConnectHandler().IsGivenUp
        && Instance.Get<LoginStageLoader>().OrNull()?.curStage != LoginStageLoader.LoginStage.Login
        && !SystemPrompt.IsAskingLasting;
}
