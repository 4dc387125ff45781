using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests;

/// <summary>
/// Announces what has opened to the role: the icon shows what it is, and then flies to its button. Functions that open together share one
/// banner. Whoever doesn't press has it go by itself after a moment. It comes in peace, and only its icon is in the way of the mouse.
/// </summary>
public sealed class FuncActivityPanel : PanelLogic
{
    private const string GoOnByItself = "FuncActivityPanelGoOn";
    private const string Portrait = "headbg";
    private const double Reading = 4;
    private const double Flying = 0.8;
    private const double Pulse = 0.5;
    private const int OpenSound = 122;

    /// <summary>More names than these don't fit.</summary>
    private const int Named = 4;

    private bool _isMove;

    /// <summary>Until its turn comes.</summary>
    private bool _waits = true;

    private Interruptions.Turn? _turn;

    private List<Functions.FuncOpenObject> _news = [];

    /// <summary>What a talk or a window has interrupted.</summary>
    private List<Functions.FuncOpenObject> _again = [];

    public enum FuncActivityPanelType
    {
        PrePanel = 0,
        SuccessPanel = 1,
        SkillPanel = 2,
        HPSkill = 3,
    }

    internal override bool CoversWorld => !_waits;

    private bool HasMore => _again.Count > 0 || ObjectManager.mRole?.Get<Functions>().FuncOpenQueue.Count > 0;

    private static PlayerMainPanel? MainWindow => UIManager.GetPanelScript<PlayerMainPanel>();

    protected override void OnOpen(params object?[] showParams)
    {
        Wait();
        Queue();
    }

    protected override void OnClose(bool forceClose)
    {
        TimerManager.Destroy(GoOnByItself);
        _turn?.End();
        // A film may have closed it.
        foreach (var unseen in _waits || _isMove ? _again : _news)
            ObjectManager.mRole?.Get<Functions>().FuncOpenQueue.Enqueue(unseen);
        _again = [];
    }

    protected override Button FindEnterButton() => Need<Button>("BgImg");

    private void Wait()
    {
        _waits = true;
        Need("BgImg").Active = Need("TweenRoot").Active = false;
    }

    /// <summary>
    /// Nobody can read this and fight, or listen to somebody, at once: it comes again afterwards, unless it was on its way home.
    /// </summary>
    private void ComeAgain()
    {
        TimerManager.Destroy(GoOnByItself);
        Tween.Stop(Need("NewFunc"));
        if (_isMove)
            Arrive();
        else if (_turn is { IsOver: false })
            _again = _news;
        Wait();
        if (_turn is not { IsOver: false })
            GoOn();
    }

    /// <summary>What he can do in his next fight he hears before all else that he has reached.</summary>
    private void Queue()
    {
        _turn = Interruptions.Ask(Speech.Moment, ShowNext, ComeAgain, own: this);
        _turn.IsFirst = () => _again.Concat(ObjectManager.mRole?.Get<Functions>().FuncOpenQueue ?? []).Any(static one => one.skill != null);
    }

    /// <summary>The next one has a turn of its own.</summary>
    private void GoOn()
    {
        _turn?.End();
        if (HasMore)
            Queue();
        else
            HideSelf();
    }

    private void ShowNext()
    {
        var news = _again.Count > 0 ? _again : TakeNext();
        if (news.Count == 0)
        {
            GoOn();
            return;
        }

        _waits = false;
        Need("BgImg").Active = true;
        (_isMove, _news, _again) = (false, news, []);
        Describe(news);
        var item = Need("NewFunc");
        Tween.Stop(item);
        (item.Area!.AnchoredPosition, item.LocalScale) = (Need("Place").Area!.AnchoredPosition, Vector3.One);
        item.TweenScale(1.15f, Pulse).Loop(backAndForth: true);
        Need("TweenRoot").Active = true;
        Need("ImageBg").Active = true;
        SoundControl.PlayUIAudio(OpenSound);
        BindButton(Need<Button>("BgImg"), FlyHome, ButtonAniType.none);
        TimerManager.AddDelayTimer(GoOnByItself, Reading, _ => FlyHome());
    }

    /// <summary>Skills come first.</summary>
    private static List<Functions.FuncOpenObject> TakeNext()
    {
        List<Functions.FuncOpenObject> news = [];
        if (ObjectManager.mRole?.Get<Functions>().FuncOpenQueue is not { } queue)
            return news;
        for (int i = 0; i < queue.Count && queue.Any(static one => one.skill != null) && queue.Peek().skill == null; i++)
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
            (name, text) = (string.Join(" · ", news.Take(Named).Select(static one => TextManager.GetUIString(one.fat!.FuncName)))
                + (news.Count > Named ? " …" : ""), TextManager.GetUIString("FuncActivity_Several"));
        BindText("NewSkillName", name);
        BindText("Intro", text);
        Need("Intro").Active = text.Length > 0;
    }

    /// <summary>Buttons in the closed drawer are reached by the portrait.</summary>
    private void FlyHome()
    {
        if (_isMove)
            return;
        _isMove = true;
        TimerManager.Destroy(GoOnByItself);
        Need("ImageBg").Active = false;
        var item = Need("NewFunc");
        Tween.Stop(item);
        var goal = _news is [var only] ? only.targetObj : null;
        var button = goal != null && goal.ActiveInTree ? goal : MainWindow.OrNull()?.Node.FindChild(Portrait).OrNull();
        if (button == null)
        {
            Wait();
            GoOn();
            return;
        }

        item.TweenScale(0.5f, Flying);
        item.TweenPosition(button.Position, Flying).WithEase(Ease.CubicIn).OnEnd(() =>
        {
            Arrive();
            Wait();
            GoOn();
        });
    }

    private void Arrive()
    {
        _isMove = false;
        foreach (var one in _news.Where(static one => one.fat != null && one.targetObj != null))
            one.targetObj!.Parent!.Active = true;
    }
}
