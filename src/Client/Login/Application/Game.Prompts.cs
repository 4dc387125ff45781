using System.Globalization;
using Orrin.Client.App;
using Orrin.Client.Scene;
using Orrin.Framework.Events;

namespace Orrin.Client.Login;

/// <summary>Messages to the player. The windows for them are set at start; earlier messages are dropped.</summary>
public sealed partial class Game
{
    private const float DegreesPerRadian = 57.29578f;

    public IGameTipWindow? GameTip { get; set; }

    public IGameLogger? Logger { get; set; }

    public IGameVisualController? VisualController { get; set; }

    /// <summary>
    /// Ends the game with a message and returns to the login. All connections are closed first, so that nothing signs in again behind the
    /// message.
    /// </summary>
    /// <param name="isTransText">Title and content are text keys.</param>
    public void GameEndTip(string titile, string content, bool isTransText)
    {
        StopConnections();
        var style = EmTipStyle.EM_TIP_STYLE_ERROR | (isTransText ? EmTipStyle.EM_TIP_STYLE_TEXT : 0);
        ShowMessageBox(titile, content, EmTipFlag.EM_TIP_FLAG_OK, _ => TerminateGame(), style);
    }

    /// <summary>Ends the game because the server asks for a newer program.</summary>
    public void GameVersionLowerTip()
    {
        StopConnections();
        List<TipBtnInfo> buttons =
        [
            new(EmTipFlag.EM_TIP_FLAG_OK, Config.GetUdpateLangage("DownloadBtn")),
            new(EmTipFlag.EM_TIP_FLAG_CANCEL, Config.GetUdpateLangage("ExitBtn")),
        ];
        ShowMessageBoxEx(
            TextManager.GetUIString(PropmtTipText.PROPMT_TIP_UI_TITLE), Config.GetUdpateLangage(PropmtTipText.PROPMT_TIP_APP_VER_LOWER),
            buttons,
            pressed =>
            {
                TerminateGame();
                if (pressed == EmTipFlag.EM_TIP_FLAG_OK)
                    PlatformUtils.OpenUrl(Config.appUrl);
                else
                    UtilTools.QuitGame();
            },
            EmTipStyle.EM_TIP_STYLE_ERROR);
    }

    private void StopConnections() => GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!.GetConnectHandler().Stop();

    public void ShowMessageTip(string title, string content, EmTipFlag nFlag, EmTipStyle style)
    {
        LoginEvents.Fire<ClientEventConnectEnd>();
        GameTip?.ShowMessageTip(title, content, nFlag, style);
    }

    /// <param name="handler">Gets the pressed button.</param>
    public void ShowMessageBox(string title, string content, EmTipFlag nFlag, Action<EmTipFlag>? handler, EmTipStyle style)
    {
        LoginEvents.Fire<ClientEventConnectEnd>();
        GameTip?.ShowMessageBox(title, content, nFlag, handler, style);
    }

    /// <inheritdoc cref="ShowMessageBox"/>
    public void ShowMessageBoxEx(string title, string content, IReadOnlyList<TipBtnInfo> btns, Action<EmTipFlag>? handler, EmTipStyle style)
    {
        LoginEvents.Fire<ClientEventConnectEnd>();
        GameTip?.ShowMessageBoxEx(title, content, btns, handler, style);
    }

    /// <summary>Shows a loading message. Returns the id for <see cref="HideLoadding"/>, or −1.</summary>
    public int ShowLoadding(string strMsg, bool bTranslateText, EmTipStyle style) =>
        GameTip?.ShowLoadding(strMsg, bTranslateText, style) ?? -1;

    public void HideLoadding(int nLoadingId) => GameTip?.HideLoadding(nLoadingId);

    public void OnSetUIState(EmVisualId nControlId, EmControllerFlag nFlag, int nDuration = 0, bool bAppendText = false) =>
        VisualController?.OnSetUIState(nControlId, nFlag, nDuration, bAppendText);

    public void OnSetUIState(string strName, EmControllerFlag nFlag, int nDuration = 0, bool bAppendText = false) =>
        VisualController?.OnSetUIState(strName, nFlag, nDuration, bAppendText);

    public void OnVisualObjectBehavior(EmVisualId nVisualId, EmVisualBehavior nBehaviorId, IGameBehaviorArgs args) =>
        VisualController?.OnVisualObjectBehavior(nVisualId, nBehaviorId, args);

    public void OnVisualObjectBehavior(string strName, EmVisualBehavior nBehaviorId, IGameBehaviorArgs args) =>
        VisualController?.OnVisualObjectBehavior(strName, nBehaviorId, args);

    public void TraceLog(EmLogType nLogType, string format, params object?[] args) => Logger?.TraceLog(nLogType, format, args);

    /// <summary>
    /// The role's position, to which the server can return it: scene, coordinates and rotation in radians. Empty without a role.
    /// </summary>
    public string GetLastRoleInfo()
    {
        if (ObjectManager.mRole is not { } role)
            return "";
        var body = role.mVisualTrans;
        var position = body == null ? role.mDestPos : body.Position;
        float rotation = body == null ? role.mDataObject?.GetOrient() ?? 0 : body.EulerAngles.Y / DegreesPerRadian;
        return string.Create(CultureInfo.InvariantCulture, $"{GameSceneManager.sceneID},{position.X},{position.Y},{position.Z},{rotation}");
    }
}
