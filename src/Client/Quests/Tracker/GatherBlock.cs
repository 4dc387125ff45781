using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.MainView;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Quests;

/// <summary>
/// What a quest wants done where the role stands: a button for it, and the bar that fills meanwhile. Others let the role wait on the same
/// bar. Whatever moves the role ends it, and nothing has happened then.
/// </summary>
public sealed class GatherBlock : MainBlock
{
    private const string WaitRideDown = nameof(WaitRideDown);
    private const string Fire = "jz_02";
    private const string UsualPicture = "glove";
    private const double OffMount = 0.5;

    private Action? _autoCollection;
    private int _taskId;
    private int _goesOnByItself;
    private Vector3 _collectTargetpos;
    private float _collectdistance;
    private float _collectPro;
    private float _collectProEndValue;
    private Action? _whenFull;
    private Node? _waitsFor;

    /// <summary>A bar fills.</summary>
    public bool IsBusy => _whenFull != null;

    /// <summary>Nothing is done here, or offered to be done.</summary>
    public bool IsFree => !IsBusy && !UseItem.Active;

    private Node UseItem => Need("UseItem");

    /// <summary>Shows the button for what a quest wants done here.</summary>
    /// <param name="callback">Runs when it is done.</param>
    /// <param name="distance">Further away than that from its place, the button goes.</param>
    public void TaskUseItem(string itemId, CheckPosManager.TaskUseItemFunc callback, int taskId, float distance, Vector3 place)
    {
        if (Role is not { } role || !role.Get<QuestLog>().taskRecordData.HasKey(taskId)
            || TemplateManager.GetTemplateData<TaskData>()?.Find(taskId) is not { } quest)
            return;
        (_taskId, _collectTargetpos, _collectdistance) = (taskId, place, distance);
        Need<UISprite>("UseItem/Frame/CollectBtn").spriteName = quest.CollectImage is "" or Fire ? UsualPicture : quest.CollectImage;
        UseItem.Active = true;
        _autoCollection = () => OnFoot(() => OnClickCollection(quest, callback, itemId));
        if (_goesOnByItself == taskId)
            _autoCollection();
    }

    /// <summary>Does what the button of a quest would do: as soon as it is there, and again as long as there is more.</summary>
    public void StartByItself(int taskId)
    {
        _goesOnByItself = taskId;
        if (UseItem.Active && _taskId == taskId && !IsBusy)
            _autoCollection?.Invoke();
    }

    public void SetTaskUseItemVisible(bool isShown)
    {
        UseItem.Active = isShown;
        if (!isShown)
            (_autoCollection, _goesOnByItself) = (null, 0);
    }

    /// <summary>Lets the role wait for something else, on foot.</summary>
    public void ShowWaitSlider(float seconds, Action whenFull)
    {
        _waitsFor = FirstButton;
        Begin(seconds, whenFull);
    }

    /// <summary>Gets off the mount first.</summary>
    public void OnFoot(Action then)
    {
        if (Role is not { } role)
            return;
        if (!role.isOnMount && !role.mReadyRide)
        {
            then();
            return;
        }
        PlayerMainPanel.Get<RideButtons>()?.OnRideBtnClick(false);
        TimerManager.AddTimerRepeat(WaitRideDown, OffMount, _ =>
        {
            if (Role is { isOnMount: true } or { mReadyRide: true })
                return;
            TimerManager.Destroy(WaitRideDown);
            then();
        });
    }

    /// <summary>The role does something else.</summary>
    /// <param name="isStruck">A blow has ended it, which the player is told: he wouldn't know why nothing comes of it.</param>
    public void BreakCaiTime(bool isStruck = false)
    {
        if (!IsBusy)
            return;
        End();
        _goesOnByItself = 0;
        if (isStruck)
            Tell("GatherStruck");
        Role?.DoAction(ActionName.BreakCollection, 1);
    }

    /// <summary>A quest doesn't ask for it any more.</summary>
    internal void Forget(int taskId)
    {
        if (taskId != _taskId)
            return;
        if (_waitsFor == null)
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
        TimerManager.Destroy(WaitRideDown);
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
            // A bell rings.
            if (TemplateManager.GetTemplateData<SoundsData>()?.HasTemplate(itemId) == true)
                SoundControl.PlayObjectAudio(role.mVisualTrans, itemId, bCGAudio: false);
            callback(role.Get<QuestLog>().taskRecordData.GetTaskById(quest.ID), itemId);
        };
        if (quest.CollectImage == Fire)
        {
            UseItem.Active = false;
            role.Get<Convoys>().DoFire(quest, done);
            return;
        }
        FaceThing(role, quest.taskItem);
        Begin(quest.CDTime, done);
    }

    private static void FaceThing(CRoleObject role, string config)
    {
        var thing = config.Length == 0 ? null : ObjectManager.mObjects.Values.Where(one => one.mConfig == config)
            .MinBy(one => Vector3.DistanceSquared(one.Position, role.Position));
        if (thing != null)
            role.mDynamicUnit?.LookAt(thing.Position);
    }

    private void Begin(float seconds, Action whenFull)
    {
        (_whenFull, _collectPro, _collectProEndValue) = (whenFull, 0, seconds);
        var bar = Need<Slider>("CollectSlider");
        bar.Node.Active = true;
        bar.Value = 0;
        bar.Node.GetComponent<MainpanelFitSliderScale>()!.target = FirstButton;
        Role?.DoAction(ActionName.COLLECTION, 1);
    }

    private void Advance()
    {
        if (_waitsFor != null && !_waitsFor.Active)
        {
            // Its person is out of reach.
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
        var action = _whenFull;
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
        (_whenFull, _waitsFor) = (null, null);
        Need("CollectSlider").Active = false;
    }
}
