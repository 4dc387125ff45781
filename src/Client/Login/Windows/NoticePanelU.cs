using Orrin.Client.App;
using Orrin.Client.Presentation;

namespace Orrin.Client.Login;

/// <summary>Shows the first notice, or the user agreement page by page.</summary>
public sealed class NoticePanelU : PanelLogic
{
    private Action? _callbackProtocol;
    private Action? _callbackNotice;
    private Node _pagePart = null!;
    private Button _btnLast = null!;
    private Button _btnNext = null!;
    private int _curPage;

    public enum NoticeStyle
    {
        NOTICE = 0,
        PROTOCOL = 1,
    }

    /// <summary>
    /// Replaces the window's content. A confirmation runs the action of the shown text, which must close the window. A click outside runs
    /// both and closes it.
    /// </summary>
    [OpenWith]
    public void UpdateContext(NoticeStyle ns, Action? protocolAct, Action? noticeAct)
    {
        (_callbackProtocol, _callbackNotice) = (protocolAct, noticeAct);
        bool isNotice = ns == NoticeStyle.NOTICE;
        _pagePart.Active = !isNotice;
        BindText("BtnText", isNotice ? "NoticePanel_NoticeBtn" : "NoticePanel_ProtocolBtn");
        BindButton(Need<Button>("ConfirmBtn"), () => (isNotice ? _callbackNotice : _callbackProtocol)?.Invoke());
        if (isNotice)
        {
            var notice = NoticeDataManager.NoticeInfos is [var first, ..] ? first : null;
            BindText("Title", notice?.strName ?? "NoticePanel_DefaultNoticeTitle");
            ShowContent(notice?.strText ?? "NoticePanel_DefaultNoticeContent");
        }
        else
        {
            TurnTo(0);
        }
    }

    /// <summary>Shows a page of the agreement, counted from 0.</summary>
    public void TurnTo(int page)
    {
        _curPage = Math.Clamp(page, 0, Math.Max(0, NoticeDataManager.Protocol.Count - 1));
        UpdateProtocolContent();
    }

    protected override void OnInit()
    {
        _pagePart = Need("TweenRoot/PagePart");
        _btnLast = Need<Button>("LastBtn");
        _btnNext = Need<Button>("NextBtn");
        BindButton(Need<Button>("BG"), OnClickOutside, ButtonAniType.none);
        BindButton(_btnLast, () => TurnTo(_curPage - 1));
        BindButton(_btnNext, () => TurnTo(_curPage + 1));
    }

    protected override void OnOpen(params object?[] showParams) => PlayOpenAnimation(Need("TweenRoot"));

    private void UpdateProtocolContent()
    {
        var pages = NoticeDataManager.Protocol;
        BindText("Title", _curPage < pages.Count ? pages[_curPage].strName : "NoticePanel_DefaultProtocalTitle");
        ShowContent(_curPage < pages.Count ? pages[_curPage].strText : "NoticePanel_DefaultProtocalContent");
        _btnLast.Node.Active = _curPage > 0;
        _btnNext.Node.Active = _curPage + 1 < pages.Count;
        Need<Text>("CurIndex").Content = $"{_curPage + 1}";
    }

    private void ShowContent(string text)
    {
        BindText("content", text);
        if (Node.GetComponentBelow<ScrollView>() is { } scroll)
            scroll.Position = new(0, 1);
    }

    private void OnClickOutside()
    {
        if (SystemSetting.First)
            UIManager.CreatePanel<QualitySelectPanel>();
        _callbackNotice?.Invoke();
        _callbackProtocol?.Invoke();
        HideSelf();
    }
}
