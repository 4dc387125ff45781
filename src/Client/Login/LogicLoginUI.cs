/*
 * Turns login events into one loading message and the state of the login button. The start of a
 * connection shows the message. A login without an automatic role choice, a scene entry, the end
 * of the connection, a terminated game or a timer hides it. All these paths meet in OnShowLoginUI
 * and OnHideLoginUI, which share the id of the message. Initialize has to run first, because the
 * handlers use the game that it stores, and Release removes the same five listeners.
 */
using Orrin.Framework.Events;

namespace Orrin.Client.Login;

/// <summary>Shows a loading message during a login, and disables the login button.</summary>
public sealed class LogicLoginUI
{
    private const string GameLoginTimerKey = "__Fx_Game_Login_Timer__";
    private const double MaxWaitSeconds = 45;

    private Game _gameApp = null!;
    /// <summary>
    /// The id that ShowLoadding returned, or -1 while no message is shown.
    /// </summary>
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

    /// <summary>If the role was chosen automatically, the message stays, because the role enters the world next.</summary>
    private void OnLoginSucceed(GameEventLoginSucceed args)
    {
        if (!args.IsAutoChooseRole)
            OnHideLoginUI();
    }

    private void OnEntryScene(SysEventServerEntryScene args)
    {
        _gameApp.GameState = EmGameState.EM_GAME_STATE_GAMING;
        OnHideLoginUI();
    }

    private void OnConnectBegin(ClientEventConnectBegin args) => OnShowLoginUI();

    private void OnConnectEnd(ClientEventConnectEnd args) => OnHideLoginUI();

    /// <summary>The spinner is closed with the windows. Without this, the next login wouldn't show a new one.</summary>
    private void OnTerminate(GameEventTerminate args) => OnHideLoginUI();

    private void OnShowLoginUI()
    {
        // A second start keeps the first message and its timer. Replacing the id would lose the
        // only handle for hiding the first message.
        if (_nLoadingId != -1)
            return;
        _nLoadingId = _gameApp.ShowLoadding(PropmtTipText.LOADDING_TIP_CONNECTING, true, 0);
        _gameApp.OnSetUIState(EmVisualId.EM_VISUAL_ID_LOGIN_BUTTON, EmControllerFlag.EM_UI_DISABLE);
        TimerManager.AddDelayTimer(GameLoginTimerKey, MaxWaitSeconds, _ => OnHideLoginUI());
    }

    /// <summary>
    /// Can run with no message shown: it then skips HideLoadding but still enables the button.
    /// </summary>
    private void OnHideLoginUI()
    {
        if (_nLoadingId != -1)
            _gameApp.HideLoadding(_nLoadingId);
        _nLoadingId = -1;
        // Ends the wait early, so that it can't run out during a later login.
        TimerManager.Destroy(GameLoginTimerKey);
        _gameApp.OnSetUIState(EmVisualId.EM_VISUAL_ID_LOGIN_BUTTON, EmControllerFlag.EM_UI_ENABLE);
    }
}
