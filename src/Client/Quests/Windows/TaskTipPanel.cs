using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Sentence = Orrin.Data.Tables.Talk;

namespace Orrin.Client.Quests;

/// <summary>Somebody has a word on a quest, beside what the player does.</summary>
public sealed class TaskTipPanel : PanelLogic
{
    private const string DelayerTaskTipPanel = nameof(DelayerTaskTipPanel);
    private const string TaskTipCheckRpleReady = nameof(TaskTipCheckRpleReady);
    private const string DelayNext = nameof(DelayNext);
    private const double ReadyPeriod = 0.5;
    private const float UsualDelay = 0.1f;

    /// <summary>The world goes on behind a sentence, so it doesn't wait for a press for ever.</summary>
    private const double Reading = 7;

    private List<Sentence> _talks = [];
    private int _talkIndex;
    private bool _isAuto;
    private Action? _closeAction;
    private ModelUIFactory.UIModelInfo? _modelLoader;
    private bool _isHushed;

    /// <param name="closed">Runs when the last sentence has been shown; may be null.</param>
    /// <param name="auto">The sentences go on by themselves.</param>
    /// <param name="delay">Seconds until it comes.</param>
    public static void ShowTaskTip(string talkId, Action? closed, bool auto, float delay)
    {
        if (GameSceneManager.bInBattleGuideScene())
            UIManager.AddGuideNotHidePanel(nameof(TaskTipPanel));
        else
            UIManager.DelGuideNotHidePanel(nameof(TaskTipPanel));
        TimerManager.Destroy(TaskTipCheckRpleReady);
        if (TryShow())
            return;
        TimerManager.AddTimerRepeat(TaskTipCheckRpleReady, ReadyPeriod, _ =>
        {
            if (TryShow())
                TimerManager.Destroy(TaskTipCheckRpleReady);
        });

        bool TryShow()
        {
            if (ObjectManager.mRole is not { IsRoleReady: true })
                return false;
            UIManager.HidePanel<TaskTipPanel>();
            TimerManager.AddDelayTimer(DelayerTaskTipPanel, delay == 0 ? UsualDelay : delay,
                _ => UIManager.CreatePanel<TaskTipPanel>(tip => tip.Play(talkId, closed, auto)));
            return true;
        }
    }

    [OpenWith]
    public void Play(string talkId, Action? closed, bool auto)
    {
        (_talks, _talkIndex, _isAuto, _closeAction) =
            (TemplateManager.GetTemplateData<DialogueData>()?.Find(talkId)?.TalkDataList ?? [], 0, auto, closed);
        Need("TaskTipNext").Active = !auto;
        SetTalk();
    }

    protected override void OnInit()
    {
        GameSceneManager.mSceneChanged.Add(this, OnSceneChanged);
        Need("TaskTipRoot").AttachTo(Need(GameSceneManager.bInBattleGuideScene() ? "Guide" : "Normal"));
        BindButton(Need<Button>("TaskTipNext"), SetTalk);
    }

    /// <summary>A film has its own words: what it has broken off is said again after it.</summary>
    protected override void OnFrame()
    {
        if (_isHushed == SequenceControl.isTotlePlaying)
            return;
        _isHushed = !_isHushed;
        Need("TaskTipRoot").Active = !_isHushed;
        TimerManager.Destroy(DelayNext);
        if (_isHushed)
            return;
        _talkIndex--;
        SetTalk();
    }

    protected override void OnClose(bool forceClose)
    {
        TimerManager.Destroy(DelayNext);
        ModelUIFactory.GiveBack(ref _modelLoader);
        _closeAction?.Invoke();
    }

    protected override Button? FindEnterButton() => _isAuto ? null : Need<Button>("TaskTipNext");

    /// <summary>What is said in one scene makes no sense in the next.</summary>
    private void OnSceneChanged(bool isNew) => HideSelf();

    /// <summary>The next sentence, or the end.</summary>
    private void SetTalk()
    {
        if (_talkIndex >= _talks.Count)
        {
            HideSelf();
            return;
        }

        var talk = _talks[_talkIndex++];
        Need<Text>("TaskTipName").Content = talk.ShowModel.Length == 0
            ? Text.Escape(ObjectManager.mRole?.Name ?? "")
            : TextManager.GetString(talk.Name) ?? "";
        Need<Text>("TaskTipText").Content = TextManager.GetString(talk.Content) ?? "";
        ShowSpeaker(talk);
        TimerManager.AddDelayTimer(DelayNext, _isAuto ? talk.Time : Reading, _ => SetTalk());
    }

    /// <summary>Sentences without a model are the role's own.</summary>
    private void ShowSpeaker(Sentence talk)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var look = talk.ShowModel.Length > 0
            ? new RoleModel { modelId = talk.ShowModel, path = ResourceDefine.NPCPath, needAssemble = false }
            : RoleModel.Of(role);
        var picture = Need<RawImage>("TaskTipImage");
        picture.Node.Active = false;
        ModelUIFactory.CreateUIModel("RenderTextureModel_TaskTip", picture, null, look, lastInfo: _modelLoader, callback: info =>
        {
            _modelLoader = info;
            PlaceCamera(info, talk, role);
            picture.Node.Active = true;
        });
    }

    private static void PlaceCamera(ModelUIFactory.UIModelInfo info, Sentence talk, CRoleObject role)
    {
        string[] place = talk.ShowCameraPos.Length > 0 && talk.ShowCameraRot.Length > 0
            ? [talk.ShowCameraPos, talk.ShowCameraRot]
            : GameConfigManager.GetStrVal($"TaskTipCam{role.job}_{role.sex}").Split(';');
        if (info.camera != null && place is [var position, var rotation])
            (info.camera.Node.LocalPosition, info.camera.Node.LocalEulerAngles) =
                (UtilTools.ParseVector3(position), UtilTools.ParseVector3(rotation));
    }
}
