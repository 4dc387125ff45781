using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Units;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;

namespace Orrin.Client.Role;

/// <summary>How the role goes, rides and stands still.</summary>
public partial class CRoleObject
{
    /// <summary>At this speed the role's legs move as they were animated.</summary>
    private const float NormalSpeed = 8;

    /// <summary>The objects around whose models are complete, by identity.</summary>
    public readonly Dictionary<string, CGameObject> playerViewObjDic = [];

    /// <summary>Run when another player appears or leaves.</summary>
    public Action? AddCGameObjCallBack;
    public Action? RemoveCGameObjCallBack;

    /// <summary>The role's movement; null before it has a body.</summary>
    public RoleControl? mRoleControl;

    /// <summary>The role moves by itself, not by the player's hand.</summary>
    public bool autoControl;

    private bool _bCurRoleMoveState;

    /// <summary>Whether the player may move the role: neither skill nor hit nor another's cart holds it, and no film plays.</summary>
    public bool RoleJoyControl => JoyControl && !IsPlaySkill && !bHitRecover && !RidesAlong && !SequenceControl.isTotlePlaying;

    /// <summary>How long the effect of the current skill lasts, in seconds; 0 without one.</summary>
    public float RestOfSkillTime =>
        PlayEffectInfo is { } effect ? (float)(mSkillCurPlayTime + effect.PlayTime - World.Current.Clock.RealTime) : 0;

    public void AddCGameObj(CGameObject obj)
    {
        if (playerViewObjDic.TryAdd(obj.mstrIdent, obj) && obj is CPlayerObject)
            AddCGameObjCallBack?.Invoke();
    }

    public void RemoveCGameObj(CGameObject obj)
    {
        if (playerViewObjDic.Remove(obj.mstrIdent) && obj is CPlayerObject)
            RemoveCGameObjCallBack?.Invoke();
    }

    /// <summary>Like <see cref="RoleJoyControl"/>, and nothing else holds the role in place.</summary>
    public bool CheckRoleJoyControl() =>
        RoleJoyControl && !isQinggongShowtime && mCantMove == 0 && !IsPlayingAnimTag(ActionName.ANIMTAG_HURT);

    public override void StopMove()
    {
        base.StopMove();
        BreakAutoMove();
        mDynamicUnit?.Stop();
    }

    /// <summary>Ends an automatic walk.</summary>
    public void BreakAutoMove()
    {
        if (mRoleControl != null && mRoleControl.mbAutoMove)
            mRoleControl.BreakAutoMove();
    }

    /// <summary>Stops gathering.</summary>
    /// <param name="isStruck">A blow has ended it, and not the role itself.</param>
    public void BreakCaiJi(bool isStruck = false)
    {
        if (UIManager.GetPanelScript<PlayerMainPanel>() is not { } window)
            return;
        BreakEffect();
        PlayerMainPanel.Get<GatherBlock>()?.BreakCaiTime(isStruck);
        if (isStruck)
            FindRoadTool.WalkInstead();
        PlayerMainPanel.Get<TransferBar>()?.CancleTransferSlider(true);
    }

    /// <summary>Makes the role free for a skill: off its mount, and no longer gathering.</summary>
    public void CaseSkill()
    {
        Get<Mounts>().DownMount(false, false);
        BreakCaiJi();
    }

    /// <summary>The skills of the role itself are played by the player's hand, not by the server's word.</summary>
    public override void PlaySkill(string strSkillName, CGameObject? target, Vector3 pos)
    {
    }

    /// <summary>The body has begun or ceased to move.</summary>
    public override void MoveState(bool flag)
    {
        base.MoveState(flag);
        if (mAnimator == null)
            return;
        if (!IsPlaySkill)
            AnimateMove();
        if (flag == _bCurRoleMoveState)
            return;
        _bCurRoleMoveState = flag;
        PlayFootSound();
        if (flag)
            BreakCaiJi();
    }

    /// <summary>
    /// The role goes where the player leads it; the server only moves it when it was struck back, or rides on somebody's cart.
    /// </summary>
    public override void OnMoving()
    {
        if (mDataObject is not { } server)
            return;
        var destination = new Vector3(server.GetDestX(), server.GetDestY(), server.GetDestZZ());
        if (!MathUtils.Distance2DLessEqual(destination, mDestPos, 0.1f))
        {
            mDestPos = destination;
            const int KnockBack = 257, KnockFar = 769;
            if (server.GetMode() is KnockBack or KnockFar)
                mDynamicUnit?.MoveToPos(destination, server.GetMoveSpeed() is var speed and not 0 ? speed : mfMoveSpeed);
            else if (linkNPC != null && !CanColtrolEscort())
                mDynamicUnit?.Move(destination, mfMoveSpeed, bPlayMove: true, bRot: true);
        }
        UpdateSceneGrid();
    }

    public void RecalculateSpeed()
    {
        if (mRoleControl != null && mMoveState && mDynamicUnit is { moving: true } unit)
            unit.speed = mfMoveSpeed;
        if (FindRoadTool.isSynServerPos)
            FindRoadTool.UpdateRoleSpeed();
    }

    public void CalculateAnimatorSpeed()
    {
        mMountBehaviour.OrNull()?.CalculateMountAnimatorSpeed();
        float rate = 1 + ((mfMoveSpeed - NormalSpeed) / NormalSpeed);
        mAnimator.OrNull()?.SetFloat(ActionName.RunSpeed, rate > 0 ? rate : 1);
    }

    protected override void OnPropMoveSpeedChange(string propName)
    {
        // A sprint has its own speed, and asks for the server's when it ends.
        if (_isSprint)
            return;
        base.OnPropMoveSpeedChange(propName);
        RecalculateSpeed();
        CalculateAnimatorSpeed();
    }

    private void AnimateMove()
    {
        ShowCarriersMove();
        AnimatorStateChange((int)idleT, (int)runT);
    }

    /// <summary>A way across scenes goes on in the next one.</summary>
    private void AutoCrossMap()
    {
        if (mRoleControl != null)
            FindRoadTool.TryCrossFindRoad();
    }

    /// <summary>Handles SERVER_CUSTOMMSG_RELIVE_TIPS: the role lives again.</summary>
    public void OnPromptCallBack(int nid, ValueList args, object? context)
    {
        if (args.GetInt32(0) != 1)
            return;
        Play("EModel_Revive");
        DoAction(ActionName.AC_REVIVE, 1);
        UIManager.HidePanel<DeadPromptPanel>();
    }
}
