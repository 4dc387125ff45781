namespace Orrin.Client.Login;

/// <summary>Buttons of a message, alone or in one of the three pairs.</summary>
[Flags]
public enum EmTipFlag
{
    EM_TIP_FLAG_YES = 1,
    EM_TIP_FLAG_NO = 2,
    EM_TIP_FLAG_RETRY = 4,
    EM_TIP_FLAG_ABORT = 8,
    EM_TIP_FLAG_OK = 16,
    EM_TIP_FLAG_CANCEL = 32,
}

[Flags]
public enum EmTipStyle
{
    EM_TIP_STYLE_INFO = 1,
    EM_TIP_STYLE_WARN = 2,
    EM_TIP_STYLE_ERROR = 4,

    /// <summary>Title and content are keys of texts.</summary>
    EM_TIP_STYLE_TEXT = 8,
    EM_TIP_STYLE_TOP = 16,
    EM_TIP_STYLE_BOTTOM = 32,
    EM_TIP_STYLE_LEFT = 64,
    EM_TIP_STYLE_RIGHT = 128,
    EM_TIP_STYLE_HCENTER = 256,
    EM_TIP_STYLE_VCENTER = 512,
}

/// <param name="ID">What is reported when the button is pressed.</param>
public readonly record struct TipBtnInfo(EmTipFlag ID, string? BtnText);

/// <summary>Shows messages and loading indicators.</summary>
public interface IGameTipWindow
{
    void ShowMessageTip(string title, string content, EmTipFlag nFlag, EmTipStyle style);

    void ShowMessageBox(string title, string content, EmTipFlag nFlag, Action<EmTipFlag>? handler, EmTipStyle style);

    /// <param name="btns">One or two.</param>
    void ShowMessageBoxEx(string title, string content, IReadOnlyList<TipBtnInfo> btns, Action<EmTipFlag>? handler, EmTipStyle style);

    int ShowLoadding(string strMsg, bool bTranslateText, EmTipStyle style);

    void HideLoadding(int nLoadingId);
}
