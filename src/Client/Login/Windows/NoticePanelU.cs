using Orrin.Client.App;
using Orrin.Client.Presentation;

namespace Orrin.Client.Login;

/// <summary>Shows the newest notice, or the user agreement page by page.</summary>
public sealed class NoticePanelU : PanelLogic
{
    private Action? callback_protocol;
    private Action? callback_notice;
    private Node pagePart = null!;
    private Button btnLast = null!;
    private Button btnNext = null!;
    private int curPage;

    public enum NoticeStyle
    {
        NOTICE = 0,
        PROTOCOL = 1,
    }

    /// <summary>Fills the window anew. The actions run when the player confirms; closing the window is up to them.</summary>
    [OpenWith]
    public void UpdateContext(NoticeStyle ns, Action? protocolAct, Action? noticeAct)
    {
        (callback_protocol, callback_notice) = (protocolAct, noticeAct);
        bool isNotice = ns == NoticeStyle.NOTICE;
        pagePart.Active = !isNotice;
        BindText("BtnText", isNotice ? "NoticePanel_NoticeBtn" : "NoticePanel_ProtocolBtn");
        BindButton(Need<Button>("ConfirmBtn"), () => (isNotice ? callback_notice : callback_protocol)?.Invoke());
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
        curPage = Math.Clamp(page, 0, Math.Max(0, NoticeDataManager.Protocol.Count - 1));
        UpdateProtocolContent();
    }

    protected override void OnInit()
    {
        pagePart = Need("TweenRoot/PagePart");
        btnLast = Need<Button>("LastBtn");
        btnNext = Need<Button>("NextBtn");
        BindButton(Need<Button>("BG"), OnClickBeside, ButtonAniType.none);
        BindButton(btnLast, () => TurnTo(curPage - 1));
        BindButton(btnNext, () => TurnTo(curPage + 1));
    }

    protected override void OnOpen(params object?[] showParams) => Pop(Need("TweenRoot"));

    protected override Button FindEnterButton() => Need<Button>("ConfirmBtn");

    protected override Button FindEscapeButton() => Need<Button>("BG");

    private void UpdateProtocolContent()
    {
        var pages = NoticeDataManager.Protocol;
        BindText("Title", curPage < pages.Count ? pages[curPage].strName : "NoticePanel_DefaultProtocalTitle");
        ShowContent(curPage < pages.Count ? pages[curPage].strText : "NoticePanel_DefaultProtocalContent");
        btnLast.Node.Active = curPage > 0;
        btnNext.Node.Active = curPage + 1 < pages.Count;
        Need<Text>("CurIndex").Content = $"{curPage + 1}";
    }

    private void ShowContent(string text)
    {
        BindText("content", text);
        if (Node.GetComponentBelow<ScrollView>() is { } scroll)
            scroll.Position = new(0, 1);
    }

    private void OnClickBeside()
    {
        if (SystemSetting.First)
            UIManager.CreatePanel<QualitySelectPanel>();
        callback_notice?.Invoke();
        callback_protocol?.Invoke();
        HideSelf();
    }
}
