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

/// <summary>Somebody whom the role walks with on a quest, and what it sets on fire.</summary>
public sealed class Convoys : RoleFeature
{
    private const float Beside = 4;
    private const string DelayPlayerFirebrand = nameof(DelayPlayerFirebrand);
    private const string Hand = "Bip001 R Hand";
    private const double Flight = 2;

    /// <summary>Where the convoy was when it last told.</summary>
    public Vector3 convoyLocation { get; private set; }

    /// <summary>A convoy is on its way.</summary>
    public bool haveReceiveconvoyLocation { get; private set; }

    /// <summary>The role keeps beside it, until the player does something else.</summary>
    public bool followConvoy { get; private set; }

    /// <summary>The role is to defend it, and hasn't begun: where it set out nobody may fight.</summary>
    private bool _hasToDefend;

    /// <summary>Tells where the convoy is.</summary>
    public Listeners<Vector3> OnLocationReceiveSecret { get; } = new();

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_LOCATION_CONVOY, OnLocationReceive);

    public override void OnLeave() => TimerManager.Destroy(DelayPlayerFirebrand);

    /// <summary>Walks with the convoy; false when there is none.</summary>
    /// <param name="fights">The role defends it by itself.</param>
    public bool Follow(bool fights)
    {
        if (!haveReceiveconvoyLocation)
            return false;
        (followConvoy, _hasToDefend) = (true, fights);
        Defend();
        OnFindConvoyNPCClick();
        return true;
    }

    /// <summary>The role has come to where a convoy begins, and will walk with it and defend it.</summary>
    internal void Await()
    {
        (followConvoy, _hasToDefend) = (true, true);
        Defend();
    }

    private void Defend()
    {
        if (!_hasToDefend || Role.CheckSafeArea(Role.Position))
            return;
        _hasToDefend = false;
        HangUpManager.SetHangUp();
    }

    public void BreakFollowConvoy()
    {
        if (!followConvoy)
            return;
        (followConvoy, _hasToDefend) = (false, false);
        FindRoadTool.BreakAutoMove();
        FindRoadTool.UpdateRoleSpeed();
    }

    /// <summary>Throws a torch at what a quest wants to burn.</summary>
    /// <param name="burnt">Runs when it has arrived.</param>
    public void DoFire(Task task, Action burnt)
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
        TimerManager.AddDelayTimer(DelayPlayerFirebrand, 0.5, _ => Throw(target, burnt));
    }

    private void Throw(CGameObject target, Action burnt) => EffectControl.LoadEffectAsset("EModel_Firebrand", args =>
    {
        if (args[0] is not Node torch || torch == null)
        {
            if (!HasEnded)
                burnt();
            return;
        }
        if (HasEnded || Role.mFBX.OrNull()?.FindRecursively(Hand) is not { } hand)
        {
            EffectControl.DestroyEffect(torch);
            return;
        }
        torch.Position = hand.Position;
        torch.TweenPosition(target.Position, Flight).OnEnd(() =>
        {
            EffectControl.DestroyEffect(torch);
            if (HasEnded)
                return;
            EffectControl.PlayEffect("EModel_Burning01", target, -1, 1, 0, null);
            burnt();
        });
    }, ignore: true);

    private void OnLocationReceive(MessageValues read)
    {
        const int IsHere = 0, HasGone = 1;
        switch (read.Int())
        {
            case IsHere:
                OnMoved(read.Float(), read.Float(), read.HasMore ? read.Int() : 0);
                break;
            case HasGone:
                OnGone(read.HasMore ? read.Int() : 0);
                break;
        }
    }

    private void OnMoved(float x, float z, int taskId)
    {
        haveReceiveconvoyLocation = true;
        var place = new Vector3(x, 0, z);
        convoyLocation = place with { Y = GameSceneManager.scene?.SampleHeight(place, interpolation: true) ?? 0 };
        if (x != 0 && z != 0)
            OnLocationReceiveSecret.Raise(convoyLocation);
        if (taskId == 0)
            return;
        if (followConvoy)
            KeepBeside();
        var quests = Role.Get<QuestLog>();
        quests.ShowTaskArrow();
        if (quests.taskRecordData.HasKey(taskId))
            PlayerMainPanel.Get<QuestTracker>()?.ChangeTaskGuideAction($"{taskId}", () => Follow(fights: true), isrevert: false);
    }

    private void KeepBeside()
    {
        Defend();
        OnFindConvoyNPCClick();
        bool isClose = MathUtils.Distance2DLessEqual(Role.Position, convoyLocation,
            GameConfigManager.GetIntVal("ConvoyChangeRoleSpeedDis"));
        Role.mDynamicUnit?.speed = isClose ? GameConfigManager.GetIntVal("ConvoyCloseRoleSpeed") : Role.mfMoveSpeed;
    }

    private void OnGone(int taskId)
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
            HangUpManager.UpdateHangupPoint(convoyLocation);
        else
            FindRoadTool.FindPath($"{GameSceneManager.sceneID}", convoyLocation, Beside, null, null, 0, bTransfer: true);
    }
}
