using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Sentence = Orrin.Data.Tables.Talk;

namespace Orrin.Client.Quests;

/// <summary>Shows what an NPC or the player's role says, while the player goes on playing.</summary>
public sealed class TaskTipPanel : PanelLogic
{
    private const string DelayerTaskTipPanel = nameof(DelayerTaskTipPanel);
    private const string TaskTipCheckRpleReady = nameof(TaskTipCheckRpleReady);
    private const string DelayNext = nameof(DelayNext);
    private const double ReadyCheckSeconds = 0.5;
    private const float DefaultDelaySeconds = 0.1f;

    /// <summary>If the player doesn't click the button, the next sentence is shown after this time.</summary>
    private const double MaxReadSeconds = 7;

    private List<Sentence> _talks = [];
    private int _talkIndex;
    private bool _isAuto;
    private Action? _closeAction;
    private ModelUIFactory.UIModelInfo? _modelLoader;
    private bool _isPaused;

    /// <param name="closed">Called when the window closes; may be null.</param>
    /// <param name="auto">Whether each sentence is shown for its own time, without a button that skips it.</param>
    /// <param name="delay">In seconds; 0 for the default.</param>
    public static void ShowTaskTip(string talkId, Action? closed, bool auto, float delay)
    {
        if (GameSceneManager.bInBattleGuideScene())
            UIManager.AddGuideNotHidePanel(nameof(TaskTipPanel));
        else
            UIManager.DelGuideNotHidePanel(nameof(TaskTipPanel));
        TimerManager.Destroy(TaskTipCheckRpleReady);
        if (TryShow())
            return;
        TimerManager.AddTimerRepeat(TaskTipCheckRpleReady, ReadyCheckSeconds, _ =>
        {
            if (TryShow())
                TimerManager.Destroy(TaskTipCheckRpleReady);
        });

        bool TryShow()
        {
            if (ObjectManager.mRole is not { IsRoleReady: true })
                return false;
            UIManager.HidePanel<TaskTipPanel>();
            TimerManager.AddDelayTimer(DelayerTaskTipPanel, delay == 0 ? DefaultDelaySeconds : delay,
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

    /// <summary>Hides the text during a cutscene, and then repeats the interrupted sentence.</summary>
    protected override void OnFrame()
    {
        if (_isPaused == SequenceControl.isTotlePlaying)
            return;
        _isPaused = !_isPaused;
        Need("TaskTipRoot").Active = !_isPaused;
        TimerManager.Destroy(DelayNext);
        if (_isPaused)
            return;
        _talkIndex--;
        SetTalk();
    }

    protected override void OnClose(bool forceClose)
    {
        TimerManager.Destroy(DelayNext);
        ModelUIFactory.DestroyAndClear(ref _modelLoader);
        _closeAction?.Invoke();
    }

    protected override Button? FindEnterButton() => _isAuto ? null : Need<Button>("TaskTipNext");

    /// <summary>What is said belongs to its scene.</summary>
    private void OnSceneChanged(bool isNew) => HideSelf();

    /// <summary>Shows the next sentence, or closes the window after the last one.</summary>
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
        TimerManager.AddDelayTimer(DelayNext, _isAuto ? talk.Time : MaxReadSeconds, _ => SetTalk());
    }

    /// <summary>Shows the speaker. Sentences without a model are spoken by the player's role.</summary>
    private void ShowSpeaker(Sentence talk)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        var modelInfo = talk.ShowModel.Length > 0
            ? new RoleModel { modelId = talk.ShowModel, path = ResourceDefine.NPCPath, needAssemble = false }
            : RoleModel.Of(role);
        var picture = Need<RawImage>("TaskTipImage");
        picture.Node.Active = false;
        ModelUIFactory.CreateUIModel("RenderTextureModel_TaskTip", picture, null, modelInfo, lastInfo: _modelLoader, callback: info =>
        {
            _modelLoader = info;
            PlaceCamera(info, talk, role);
            picture.Node.Active = true;
        });
    }

    private static void PlaceCamera(ModelUIFactory.UIModelInfo info, Sentence talk, CRoleObject role)
    {
        string[] parts = talk.ShowCameraPos.Length > 0 && talk.ShowCameraRot.Length > 0
            ? [talk.ShowCameraPos, talk.ShowCameraRot]
            : GameConfigManager.GetStrVal($"TaskTipCam{role.job}_{role.sex}").Split(';');
        if (info.camera != null && parts is [var position, var rotation])
            (info.camera.Node.LocalPosition, info.camera.Node.LocalEulerAngles) =
                (UtilTools.ParseVector3(position), UtilTools.ParseVector3(rotation));
    }
}
