using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests;

/// <summary>Announces new functions, skills and potions. Several functions may share one banner.</summary>
public sealed class FuncActivityPanel : PanelLogic
{
    private const string CloseTimer = "FuncActivityPanelGoOn";
    private const string Portrait = "headbg";
    private const double ShowSeconds = 4;
    private const double FlySeconds = 0.8;
    private const double PulseSeconds = 0.5;
    private const int OpenSound = 122;

    /// <summary>More names don't fit.</summary>
    private const int MaxNames = 4;

    private bool _isMove;

    /// <summary>Whether the banner is hidden, for example until its turn.</summary>
    private bool _isHidden = true;

    private Interruptions.Request? _request;

    private List<Functions.FuncOpenObject> _shown = [];

    /// <summary>The announcements to show again after an interruption.</summary>
    private List<Functions.FuncOpenObject> _interrupted = [];

    public enum FuncActivityPanelType
    {
        PrePanel = 0,
        SuccessPanel = 1,
        SkillPanel = 2,
        HPSkill = 3,
    }

    internal override bool CoversWorld => !_isHidden;

    /// <summary>Stays when a death or a walk to a quest closes the other windows: the banner hides itself until its turn.</summary>
    internal override bool MustStay => true;

    private bool HasMore => _interrupted.Count > 0 || ObjectManager.mRole?.Get<Functions>().FuncOpenQueue.Count > 0;

    private static PlayerMainPanel? MainWindow => UIManager.GetPanelScript<PlayerMainPanel>();

    protected override void OnOpen(params object?[] showParams)
    {
        HideBanner();
        RequestTurn();
    }

    protected override void OnClose(bool forceClose)
    {
        TimerManager.Destroy(CloseTimer);
        _request?.End();
        // A cutscene may have closed the window. What wasn't shown to the end goes back into the queue.
        foreach (var unseen in _isHidden || _isMove ? _interrupted : _shown)
            ObjectManager.mRole?.Get<Functions>().FuncOpenQueue.Enqueue(unseen);
        _interrupted = [];
    }

    protected override Button FindEnterButton() => Need<Button>("BgImg");

    private void HideBanner()
    {
        _isHidden = true;
        Need("BgImg").Active = Need("TweenRoot").Active = false;
    }

    /// <summary>Hides the banner for now. It may be shown again, unless its icon was already flying.</summary>
    private void Interrupt()
    {
        TimerManager.Destroy(CloseTimer);
        Tween.Stop(Need("NewFunc"));
        if (_isMove)
            ShowButtons();
        else if (_request is { IsOver: false })
            _interrupted = _shown;
        HideBanner();
        if (_request is not { IsOver: false })
            ShowNextOrClose();
    }

    /// <summary>New skills are shown before other moments, since the player needs them in the next fight.</summary>
    private void RequestTurn()
    {
        // The request of the last announcement may still run.
        _request?.End();
        _request = Interruptions.Ask(Speech.Moment, ShowNext, Interrupt, own: this);
        _request.HasPriority = () =>
            _interrupted.Concat(ObjectManager.mRole?.Get<Functions>().FuncOpenQueue ?? []).Any(static entry => entry.skill != null);
    }

    private void ShowNextOrClose()
    {
        if (HasMore)
            RequestTurn();
        else
            HideSelf();
    }

    private void ShowNext()
    {
        var news = _interrupted.Count > 0 ? _interrupted : TakeNext();
        if (news.Count == 0)
        {
            ShowNextOrClose();
            return;
        }

        _isHidden = false;
        Need("BgImg").Active = true;
        (_isMove, _shown, _interrupted) = (false, news, []);
        Describe(news);
        var item = Need("NewFunc");
        Tween.Stop(item);
        (item.Area!.AnchoredPosition, item.LocalScale) = (Need("Place").Area!.AnchoredPosition, Vector3.One);
        item.TweenScale(1.15f, PulseSeconds).Loop(backAndForth: true);
        Need("TweenRoot").Active = true;
        Need("ImageBg").Active = true;
        SoundControl.PlayUIAudio(OpenSound);
        BindButton(Need<Button>("BgImg"), FlyToButton, ButtonAniType.none);
        TimerManager.AddDelayTimer(CloseTimer, ShowSeconds, _ => FlyToButton());
    }

    /// <summary>Skills come first.</summary>
    private static List<Functions.FuncOpenObject> TakeNext()
    {
        List<Functions.FuncOpenObject> news = [];
        if (ObjectManager.mRole?.Get<Functions>().FuncOpenQueue is not { } queue)
            return news;
        for (int i = 0; i < queue.Count && queue.Any(static entry => entry.skill != null) && queue.Peek().skill == null; i++)
            queue.Enqueue(queue.Dequeue());
        while (queue.TryPeek(out var next) && (news.Count == 0 || (news[0].fat != null && next.fat != null)))
            news.Add(queue.Dequeue());
        return news;
    }

    private void Describe(List<Functions.FuncOpenObject> news)
    {
        var (title, icon, name, text) = news[0] switch
        {
            { fat: { } function } => ("PlayerMainPanel_NewFunc",
                TemplateManager.GetTemplateData<FuncRecData>()?.Find(function.FuncRes)?.IconName, function.FuncName, function.FuncIntro),
            { skill: { } skill } => ("FuncActivity_NewSkill", skill.spriteName, TextManager.GetNameString(skill.skillName),
                UtilTools.SkillDesc(skill.des, $"{skill.oldSkillID}_1")),
            _ => ("FuncActivity_NewSkill", news[0].sp, news[0].spName, ""),
        };
        Need<UISprite>("Image").spriteName = icon ?? "";
        BindText("NewFunTitle", title);
        if (news.Count > 1)
            (name, text) = (string.Join(" · ", news.Take(MaxNames).Select(static entry => TextManager.GetUIString(entry.fat!.FuncName)))
                + (news.Count > MaxNames ? " …" : ""), TextManager.GetUIString("FuncActivity_Several"));
        BindText("NewSkillName", name);
        BindText("Intro", text);
        Need("Intro").Active = text.Length > 0;
    }

    /// <summary>Lets the icon fly to its button in the main window, or else to the portrait.</summary>
    private void FlyToButton()
    {
        if (_isMove)
            return;
        _isMove = true;
        TimerManager.Destroy(CloseTimer);
        Need("ImageBg").Active = false;
        var item = Need("NewFunc");
        Tween.Stop(item);
        var target = _shown is [var only] ? only.targetObj : null;
        var button = target != null && target.ActiveInTree ? target : MainWindow.OrNull()?.Node.FindChild(Portrait).OrNull();
        if (button == null)
        {
            HideBanner();
            ShowNextOrClose();
            return;
        }

        item.TweenScale(0.5f, FlySeconds);
        item.TweenPosition(button.Position, FlySeconds).WithEase(Ease.CubicIn).OnEnd(() =>
        {
            ShowButtons();
            HideBanner();
            ShowNextOrClose();
        });
    }

    private void ShowButtons()
    {
        _isMove = false;
        foreach (var entry in _shown.Where(static entry => entry.fat != null && entry.targetObj != null))
            entry.targetObj!.Parent!.Active = true;
    }
}
