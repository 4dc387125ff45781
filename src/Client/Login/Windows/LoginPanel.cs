using Orrin.Client.App;
using Orrin.Client.Presentation;
using Orrin.Engine.Tweens;
using Orrin.Framework.Events;

namespace Orrin.Client.Login;

/// <summary>The window in which players sign in and choose a server.</summary>
public sealed partial class LoginPanel : PanelLogic
{
    private const string LogoTimer = "Logo";
    private const string ServersTimer = "LoginPanelRequestServerList";
    private const double LogoDelaySeconds = 1.6;
    private const double ServerRefreshSeconds = 15;
    private const int LastMovieFrame = 73;

    private Node _group1 = null!;
    private Image _imgLogo = null!;
    private FrameMovie? _frameMovie;

    private static Game Game => Instance.Get<Game>()!;

    private static LogicLogin Login => Game.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;

    [LiveResult]
    private static LoginStageLoader? Stage => Instance.Get<LoginStageLoader>().OrNull();

    /// <summary>Shows the first notice, on top of the window.</summary>
    public void ShowNotive() =>
        UIManager.CreatePanel<NoticePanelU>(notice => notice.UpdateContext(NoticePanelU.NoticeStyle.NOTICE, null, OnConfirmNotice));

    /// <summary>Opens a page of the user agreement: the web page that a constant names, or else the packaged one.</summary>
    private static void ShowAgreement(string constant, int page)
    {
        if (GameConfigManager.GetStrVal(constant) is { Length: > 0 } address)
            PlatformUtils.OpenUrl(address);
        else
            UIManager.CreatePanel<NoticePanelU>(notice =>
            {
                notice.UpdateContext(NoticePanelU.NoticeStyle.PROTOCOL, static () => UIManager.HidePanel<NoticePanelU>(), null);
                notice.TurnTo(page);
            });
    }

    protected override void OnInit()
    {
        Config.isNorLogin = false;
        _group1 = Need("Group1");
        _imgLogo = Need<Image>("Logo");
        if (SystemSetting.ImageQuality > GameQuality.LOW)
        {
            _frameMovie = Need<FrameMovie>("FrameMovie");
            _frameMovie.RegistMovieEvent(LastMovieFrame, _frameMovie.Finish);
        }

        BindButton(Need<Button>("Group1/LoginInBtn"), StartLogin);
        BindButton(Need<Button>("NoticeBtn"), ShowNotive);
        BindButton(Need<Button>("Group1/QualityBtn"), () => UIManager.CreatePanel<QualitySelectPanel>());
        BindButton(Need<Button>("SDKUrl01"), () => ShowAgreement("SDKUrl01", page: 0));
        BindButton(Need<Button>("SDKUrl02"), () => ShowAgreement("SDKUrl02", page: 1));
        InitAccounts();
        InitPlatform();
        InitServers();
    }

    protected override void OnOpen(params object?[] showParams)
    {
        Stage?.TakePicture();
        ShowAccMain(false);
        PlatformUtils.CallSignInCheck();
        string server = "";
        Config.GetLocalLoginInfo(ref _strUserName, ref _strPassword, ref server);
        ShowAccount();
        Login.StageLoginWeb.Url = Config.GetStringHttpVal("AccLoginUrl");
        Login.StageShopConfig.Url = Config.GetStringHttpVal("ShopConfig");
        Need<Text>("Group1/Version").Content =
            $"App {Config.packageInfo.versionName}\n v{Config.packageInfo.versionCode}.{Config.remotedALLVersion}.{Config.remotedRVLVersion}.{Config.remotedLVLVersion}";
        ShowServer(server);
        ShowLogoLater();
        if (_frameMovie != null)
            _frameMovie.Node.Active = _frameMovie.FrameCount > 0 && SystemSetting.ImageQuality == GameQuality.HIGH;

        Login.LoginCB = OnLoginResult;
        Events<SysEventServerErrorCode>.AddListener(OnErrorCode);
        (Game.VisualController as GameVisualObjectController)?.RegisterGameObject(EmVisualId.EM_VISUAL_ID_LOGIN_BUTTON, Need("LoginInBtn"));
        Stage?.CameraAnimation();
        RefreshServers();
        TimerManager.AddTimerRepeat(ServersTimer, ServerRefreshSeconds, _ => RefreshServers());
    }

    protected override void OnClose(bool forceClose)
    {
        TimerManager.Destroy(ServersTimer);
        TimerManager.Destroy(LogoTimer);
        TimerManager.Destroy(WaitTimer);
        (Game.VisualController as GameVisualObjectController)?.RemoveGameObject(EmVisualId.EM_VISUAL_ID_LOGIN_BUTTON);
        Login.LoginCB = null;
        Events<SysEventServerErrorCode>.RemoveListener(OnErrorCode);
        CloseServerList();
    }

    protected override Button? FindEnterButton()
    {
        if (_serverListPanel.Active || _loginSelectPanel.Active)
            return null;
        if (!_btnMask.Node.Active)
            return Need<Button>("Group1/LoginInBtn");
        return Need<Button>("AccuntPanelMask/" + (_mainPanel.Active ? "MainPanel/GuideLoginBtn"
            : _registPanel.Active ? "RegistPanel/RegisterBtn"
            : "AccuntPanel/AccLoginInBtn"));
    }

    /// <summary>Shows the logo after a moment. If the launcher's picture has already shown it, it stays visible.</summary>
    private void ShowLogoLater()
    {
        _imgLogo.Node.Active = Stage is { IsLoaded: false };
        if (_imgLogo.Node.Active)
            return;
        TimerManager.AddDelayTimer(LogoTimer, LogoDelaySeconds, _ =>
        {
            _imgLogo.Node.Active = true;
            Tween.Value(0, 1, 1, opacity => _imgLogo.Color = Color.White with { A = opacity }, _imgLogo).WithEase(Ease.CubicOut);
        });
    }

    private void OnConfirmNotice()
    {
        UIManager.HidePanel<NoticePanelU>();
        if (SystemSetting.First)
            UIManager.CreatePanel<QualitySelectPanel>();
    }
}
