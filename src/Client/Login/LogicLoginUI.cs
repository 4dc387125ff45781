using Orrin.Framework.Events;

namespace Orrin.Client.Login;

/// <summary>Shows that a login is under way, and keeps its button from starting another one.</summary>
public sealed class LogicLoginUI
{
    private const string GameLoginTimerKey = "__Fx_Game_Login_Timer__";
    private const double LongestWait = 45;

    private Game _gameApp = null!;
    private int _nLoadingId = -1;

    public void Initialize(Game instance)
    {
        _gameApp = instance;
        Events<GameEventLoginSucceed>.AddListener(OnLoginSucceed);
        Events<SysEventServerEntryScene>.AddListener(OnEntryScene);
        Events<ClientEventConnectBegin>.AddListener(OnConnectBegin);
        Events<ClientEventConnectEnd>.AddListener(OnConnectEnd);
        Events<GameEventTerminate>.AddListener(OnTerminate);
    }

    public void Release()
    {
        Events<GameEventLoginSucceed>.RemoveListener(OnLoginSucceed);
        Events<SysEventServerEntryScene>.RemoveListener(OnEntryScene);
        Events<ClientEventConnectBegin>.RemoveListener(OnConnectBegin);
        Events<ClientEventConnectEnd>.RemoveListener(OnConnectEnd);
        Events<GameEventTerminate>.RemoveListener(OnTerminate);
    }

    /// <summary>Whose role is chosen already waits for it to come in.</summary>
    private void OnLoginSucceed(GameEventLoginSucceed news)
    {
        if (!news.IsAutoChooseRole)
            OnHideLoginUI();
    }

    private void OnEntryScene(SysEventServerEntryScene news)
    {
        _gameApp.GameState = EmGameState.EM_GAME_STATE_GAMING;
        OnHideLoginUI();
    }

    private void OnConnectBegin(ClientEventConnectBegin news) => OnShowLoginUI();

    private void OnConnectEnd(ClientEventConnectEnd news) => OnHideLoginUI();

    /// <summary>The sign goes with all windows; remembered, it would keep the next login from showing its own.</summary>
    private void OnTerminate(GameEventTerminate news) => OnHideLoginUI();

    private void OnShowLoginUI()
    {
        if (_nLoadingId != -1)
            return;
        _nLoadingId = _gameApp.ShowLoadding(PropmtTipText.LOADDING_TIP_CONNECTING, true, 0);
        _gameApp.OnSetUIState(EmVisualId.EM_VISUAL_ID_LOGIN_BUTTON, EmControllerFlag.EM_UI_DISABLE);
        TimerManager.AddDelayTimer(GameLoginTimerKey, LongestWait, _ => OnHideLoginUI());
    }

    private void OnHideLoginUI()
    {
        if (_nLoadingId != -1)
            _gameApp.HideLoadding(_nLoadingId);
        _nLoadingId = -1;
        TimerManager.Destroy(GameLoginTimerKey);
        _gameApp.OnSetUIState(EmVisualId.EM_VISUAL_ID_LOGIN_BUTTON, EmControllerFlag.EM_UI_ENABLE);
    }
}
