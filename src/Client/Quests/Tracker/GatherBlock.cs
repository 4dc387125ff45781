using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Quests;

/// <summary>
/// The button for an action that a quest needs at a certain place, and the progress bar for this and other actions. The bar is cancelled
/// when the role moves, uses a skill or is hit.
/// </summary>
public sealed class GatherBlock : MainBlock
{
    private const string DismountTimer = nameof(DismountTimer);

    /// <summary>Marks quests whose action is to throw a torch. The button shows the default image for them.</summary>
    private const string FireImage = "jz_02";
    private const string DefaultImage = "glove";
    private const double DismountCheckSeconds = 0.5;

    private Action? _autoCollection;
    private int _taskId;
    private int _automaticTask;
    private Vector3 _collectTargetpos;
    private float _collectdistance;
    private float _collectPro;
    private float _collectProEndValue;
    private Action? _onFull;
    private Node? _requiredButton;

    /// <summary>Whether the progress bar is running.</summary>
    public bool IsBusy => _onFull != null;

    /// <summary>Whether neither the progress bar nor the button for a quest's action is shown.</summary>
    public bool IsFree => !IsBusy && !UseItem.Active;

    private Node UseItem => Need("UseItem");

    /// <summary>Shows the button for a quest's action.</summary>
    /// <param name="callback">Called when the action is done.</param>
    /// <param name="distance">If the role moves further away than this, the button disappears.</param>
    public void TaskUseItem(string itemId, CheckPosManager.TaskUseItemFunc callback, int taskId, float distance, Vector3 position)
    {
        if (Role is not { } role || !role.Get<QuestLog>().taskRecordData.HasKey(taskId)
            || TemplateManager.GetTemplateData<TaskData>()?.Find(taskId) is not { } quest)
            return;
        (_taskId, _collectTargetpos, _collectdistance) = (taskId, position, distance);
        Need<UISprite>("UseItem/Frame/CollectBtn").spriteName = quest.CollectImage is "" or FireImage ? DefaultImage : quest.CollectImage;
        UseItem.Active = true;
        _autoCollection = () => OnFoot(() => OnClickCollection(quest, callback, itemId));
        if (_automaticTask == taskId)
            _autoCollection();
    }

    /// <summary>Performs a quest's action without clicks, and repeats it until there is no more to do or something interrupts it.</summary>
    public void StartAutomatically(int taskId)
    {
        _automaticTask = taskId;
        if (UseItem.Active && _taskId == taskId && !IsBusy)
            _autoCollection?.Invoke();
    }

    public void SetTaskUseItemVisible(bool isShown)
    {
        UseItem.Active = isShown;
        if (!isShown)
            (_autoCollection, _automaticTask) = (null, 0);
    }

    /// <summary>Runs the progress bar for another feature. The role must be on foot.</summary>
    public void ShowWaitSlider(float seconds, Action onFull)
    {
        _requiredButton = FirstButton;
        Begin(seconds, onFull);
    }

    /// <summary>Makes the role dismount if it rides, then calls back.</summary>
    public void OnFoot(Action onDismounted)
    {
        if (Role is not { } role)
            return;
        if (!role.isOnMount && !role.mReadyRide)
        {
            onDismounted();
            return;
        }

        // A role that is still mounting can't dismount yet.
        bool isMounting = role.mReadyRide;
        if (!isMounting)
            PlayerMainPanel.Get<RideButtons>()?.OnRideBtnClick(false);
        TimerManager.AddTimerRepeat(DismountTimer, DismountCheckSeconds, _ =>
        {
            if (Role is { mReadyRide: true } || !isMounting && Role is { isOnMount: true })
                return;
            TimerManager.Destroy(DismountTimer);
            if (isMounting)
                OnFoot(onDismounted);
            else
                onDismounted();
        });
    }

    /// <summary>Cancels the progress bar.</summary>
    /// <param name="isStruck">Whether an attack has interrupted it. Then the player is told why nothing happens.</param>
    public void BreakCaiTime(bool isStruck = false)
    {
        if (!IsBusy)
            return;
        End();
        _automaticTask = 0;
        if (isStruck)
            ShowTipText("GatherStruck");
        Role?.DoAction(ActionName.BreakCollection, 1);
    }

    /// <summary>Called when a quest doesn't need its action here any more.</summary>
    internal void Forget(int taskId)
    {
        if (taskId != _taskId)
            return;
        if (_requiredButton == null)
            BreakCaiTime();
        SetTaskUseItemVisible(false);
    }

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("UseItem/Frame/CollectBtn"), () => _autoCollection?.Invoke(), ButtonAniType.none);
    }

    protected internal override void OnReady(CRoleObject role) => Reset();

    protected internal override void OnLeave() => Reset();

    protected override void OnFrame()
    {
        if (UseItem.Active && Role is { } role && !MathUtils.Distance2DLessEqual(role.Position, _collectTargetpos, _collectdistance))
            SetTaskUseItemVisible(false);
        if (IsBusy)
            Advance();
    }

    private Node? FirstButton
    {
        get
        {
            foreach (var button in Need("FunctionBtns").Children)
                if (button.Active)
                    return button;
            return null;
        }
    }

    private void Reset()
    {
        TimerManager.Destroy(DismountTimer);
        End();
        SetTaskUseItemVisible(false);
    }

    private void OnClickCollection(Task quest, CheckPosManager.TaskUseItemFunc callback, string itemId)
    {
        if (Role is not { IsPlaySkill: false } role || IsBusy || !UseItem.Active)
            return;
        role.Get<Mounts>().DownMount(false, false);
        Action done = () =>
        {
            // Some objects have a sound, such as a bell.
            if (TemplateManager.GetTemplateData<SoundsData>()?.HasTemplate(itemId) == true)
                SoundControl.PlayObjectAudio(role.mVisualTrans, itemId, bCGAudio: false);
            callback(role.Get<QuestLog>().taskRecordData.GetTaskById(quest.ID), itemId);
        };
        if (quest.CollectImage == FireImage)
        {
            UseItem.Active = false;
            role.Get<Convoys>().DoFire(quest, done);
            return;
        }
        FaceTarget(role, quest.taskItem);
        Begin(quest.CDTime, done);
    }

    private static void FaceTarget(CRoleObject role, string config)
    {
        var target = config.Length == 0 ? null : ObjectManager.mObjects.Values.Where(obj => obj.mConfig == config)
            .MinBy(obj => Vector3.DistanceSquared(obj.Position, role.Position));
        if (target != null)
            role.mDynamicUnit?.LookAt(target.Position);
    }

    private void Begin(float seconds, Action onFull)
    {
        (_onFull, _collectPro, _collectProEndValue) = (onFull, 0, seconds);
        var bar = Need<Slider>("CollectSlider");
        bar.Node.Active = true;
        bar.Value = 0;
        bar.Node.GetComponent<MainpanelFitSliderScale>()!.target = FirstButton;
        Role?.DoAction(ActionName.COLLECTION, 1);
    }

    private void Advance()
    {
        if (_requiredButton != null && !_requiredButton.Active)
        {
            BreakCaiTime();
            return;
        }
        _collectPro += (float)World.Clock.FrameTime;
        if (_collectPro < _collectProEndValue)
            Need<Slider>("CollectSlider").Value = _collectPro / _collectProEndValue;
        else
            Complete();
    }

    private void Complete()
    {
        var action = _onFull;
        End();
        UseItem.Active = false;
        if (Role is { } role)
        {
            role.AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
            role.DoAction(ActionName.CompleteCollection, 1);
        }
        EffectControl.PlayUIEffect("EUI_CollectEnd", Need("Center"));
        action?.Invoke();
    }

    private void End()
    {
        (_onFull, _requiredButton) = (null, null);
        Need("CollectSlider").Active = false;
    }
}
