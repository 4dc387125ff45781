using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Tweens;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Quests;

/// <summary>Convoys that the role accompanies, and objects that it burns for quests.</summary>
public sealed class Convoys : RoleFeature
{
    private const float FollowDistance = 4;
    private const string DelayPlayerFirebrand = nameof(DelayPlayerFirebrand);
    private const string HandBone = "Bip001 R Hand";
    private const double FlightSeconds = 2;

    /// <summary>The last reported position of the convoy.</summary>
    public Vector3 convoyLocation { get; private set; }

    /// <summary>Whether there is a convoy.</summary>
    public bool haveReceiveconvoyLocation { get; private set; }

    /// <summary>Whether the role follows the convoy. The player ends this by steering, attacking or another walk.</summary>
    public bool followConvoy { get; private set; }

    /// <summary>Whether auto combat is still to start. It can't in the safe area where the convoy sets out.</summary>
    private bool _startsCombat;

    /// <summary>Raised with the convoy's new position.</summary>
    public Listeners<Vector3> OnLocationReceiveSecret { get; } = new();

    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_LOCATION_CONVOY, OnLocationReceive);

    public override void OnLeave() => TimerManager.Destroy(DelayPlayerFirebrand);

    /// <summary>Follows the convoy. Returns false if there is none.</summary>
    /// <param name="fights">Whether the role defends it with auto combat.</param>
    public bool Follow(bool fights)
    {
        if (!haveReceiveconvoyLocation)
            return false;
        (followConvoy, _startsCombat) = (true, fights);
        TryStartCombat();
        OnFindConvoyNPCClick();
        return true;
    }

    /// <summary>Lets the role follow and defend a convoy. Called when the role has reached the start.</summary>
    internal void JoinAtStart()
    {
        (followConvoy, _startsCombat) = (true, true);
        TryStartCombat();
    }

    private void TryStartCombat()
    {
        if (!_startsCombat || Role.CheckSafeArea(Role.Position))
            return;
        _startsCombat = false;
        HangUpManager.SetHangUp();
    }

    public void BreakFollowConvoy()
    {
        if (!followConvoy)
            return;
        (followConvoy, _startsCombat) = (false, false);
        FindRoadTool.BreakAutoMove();
        FindRoadTool.UpdateRoleSpeed();
    }

    /// <summary>Throws a torch at an object that a quest wants burned.</summary>
    /// <param name="onBurnt">Called when the torch has hit, or couldn't be loaded.</param>
    public void DoFire(Task task, Action onBurnt)
    {
        Role.DoAction(ActionName.Throw, 1);
        string config = (task.CriteriaType switch
        {
            TaskType.SubType.CRITERIA_TYPE_GATHER => task.QuestItem,
            TaskType.SubType.CRITERIA_TYPE_DESTORY_REPAIR_BUILDING => task.NpcList,
            _ => "",
        }).Split(',')[0];
        if (ObjectManager.FindObjectByConfig(config) is not { } target)
        {
            LogSystem.LogWarning($"There is no {config} here to be burnt for quest {task.ID}");
            return;
        }
        Role.mDynamicUnit?.LookAt(target.Position);
        TimerManager.AddDelayTimer(DelayPlayerFirebrand, 0.5, _ => Throw(target, onBurnt));
    }

    private void Throw(CGameObject target, Action onBurnt) => EffectControl.LoadEffectAsset("EModel_Firebrand", args =>
    {
        if (args[0] is not Node torch || torch == null)
        {
            if (!HasEnded)
                onBurnt();
            return;
        }
        if (HasEnded || Role.mFBX.OrNull()?.FindRecursively(HandBone) is not { } hand)
        {
            EffectControl.DestroyEffect(torch);
            return;
        }
        torch.Position = hand.Position;
        torch.TweenPosition(target.Position, FlightSeconds).OnEnd(() =>
        {
            EffectControl.DestroyEffect(torch);
            if (HasEnded)
                return;
            EffectControl.PlayEffect("EModel_Burning01", target, -1, 1, 0, null);
            onBurnt();
        });
    }, ignore: true);

    private void OnLocationReceive(MessageValues message)
    {
        const int Moved = 0, Ended = 1;
        switch (message.Int())
        {
            case Moved:
                OnMoved(message.Float(), message.Float(), message.HasMore ? message.Int() : 0);
                break;
            case Ended:
                OnEnded(message.HasMore ? message.Int() : 0);
                break;
        }
    }

    private void OnMoved(float x, float z, int taskId)
    {
        haveReceiveconvoyLocation = true;
        var position = new Vector3(x, 0, z);
        convoyLocation = position with { Y = GameSceneManager.scene?.SampleHeight(position, interpolation: true) ?? 0 };
        if (x != 0 && z != 0)
            OnLocationReceiveSecret.Raise(convoyLocation);
        if (taskId == 0)
            return;
        if (followConvoy)
            KeepUp();
        var quests = Role.Get<QuestLog>();
        quests.ShowTaskArrow();
        if (quests.taskRecordData.HasKey(taskId))
            PlayerMainPanel.Get<QuestTracker>()?.ChangeTaskGuideAction($"{taskId}", () => Follow(fights: true), isrevert: false);
    }

    private void KeepUp()
    {
        TryStartCombat();
        OnFindConvoyNPCClick();
        bool isClose = MathUtils.Distance2DLessEqual(Role.Position, convoyLocation,
            GameConfigManager.GetIntVal("ConvoyChangeRoleSpeedDis"));
        Role.mDynamicUnit?.speed = isClose ? GameConfigManager.GetIntVal("ConvoyCloseRoleSpeed") : Role.mfMoveSpeed;
    }

    private void OnEnded(int taskId)
    {
        haveReceiveconvoyLocation = false;
        Role.Get<QuestLog>().ShowTaskArrow();
        BreakFollowConvoy();
        HangUpManager.CloseHangup();
        PlayerMainPanel.Get<QuestTracker>()?.ChangeTaskGuideAction($"{taskId}", null, isrevert: true);
    }

    private void OnFindConvoyNPCClick()
    {
        if (HangUpManager.Hangup)
        {
            HangUpManager.UpdateHangupPoint(convoyLocation);
            return;
        }

        // A new walk normally ends followConvoy. This one is for following the convoy, so FindPath mustn't end it.
        followConvoy = false;
        FindRoadTool.FindPath($"{GameSceneManager.sceneID}", convoyLocation, FollowDistance, null, null, 0, bTransfer: true);
        followConvoy = true;
    }
}
