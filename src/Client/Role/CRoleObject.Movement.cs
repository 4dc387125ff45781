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

/// <summary>How the role walks, rides and stops.</summary>
public partial class CRoleObject
{
    /// <summary>At this speed the running animation plays at its normal rate.</summary>
    private const float NormalRunSpeed = 8;

    /// <summary>Objects of the scene whose model has loaded, by id.</summary>
    public readonly Dictionary<string, CGameObject> playerViewObjDic = [];

    /// <summary>Called when another player appears, and when one disappears.</summary>
    public Action? AddCGameObjCallBack;
    public Action? RemoveCGameObjCallBack;

    /// <summary>Moves the role; null while it has no body.</summary>
    public RoleControl? mRoleControl;

    /// <summary>Whether a leap or a sprint moves the role without the player's input.</summary>
    public bool autoControl;

    private bool _isMoving;

    /// <summary>
    /// False during skills and cutscenes, while a hit has thrown the role down or up, while it rides on another player's cart, and
    /// while <see cref="CGameObject.JoyControl"/> is false.
    /// </summary>
    public bool RoleJoyControl => JoyControl && !IsPlaySkill && !bHitRecover && !RidesAlong && !SequenceControl.isTotlePlaying;

    /// <summary>The remaining play time of the last skill; 0 or less when it is over.</summary>
    public float RemainingSkillSeconds =>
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

    /// <summary>
    /// As <see cref="RoleJoyControl"/>, but also false during scripted flights, in the animation of being hurt, and while the
    /// server holds the role in place.
    /// </summary>
    public bool CheckRoleJoyControl() =>
        RoleJoyControl && !isQinggongShowtime && mCantMove == 0 && !IsPlayingAnimTag(ActionName.ANIMTAG_HURT);

    public override void StopMove()
    {
        base.StopMove();
        BreakAutoMove();
        mDynamicUnit?.Stop();
    }

    /// <summary>Ends a walk of <see cref="RoleControl.AutoFindPath"/>.</summary>
    public void BreakAutoMove()
    {
        if (mRoleControl != null && mRoleControl.mbAutoMove)
            mRoleControl.BreakAutoMove();
    }

    /// <summary>Stops gathering, and a transfer that is about to begin.</summary>
    /// <param name="isHit">Whether a hit has interrupted it.</param>
    public void BreakCaiJi(bool isHit = false)
    {
        if (UIManager.GetPanelScript<PlayerMainPanel>() is not { } window)
            return;
        BreakEffect();
        PlayerMainPanel.Get<GatherBlock>()?.BreakCaiTime(isHit);
        if (isHit)
            FindRoadTool.WalkInsteadOfTransfer();
        PlayerMainPanel.Get<TransferBar>()?.CancleTransferSlider(true);
    }

    /// <summary>Prepares the role for a skill: it dismounts and stops gathering.</summary>
    public void CaseSkill()
    {
        Get<Mounts>().DownMount(false, false);
        BreakCaiJi();
    }

    /// <summary>Does nothing: the role's own skills are already playing when the server confirms them.</summary>
    public override void PlaySkill(string strSkillName, CGameObject? target, Vector3 pos)
    {
    }

    /// <summary>Starts or stops the running animation and the sound of steps.</summary>
    public override void MoveState(bool flag)
    {
        base.MoveState(flag);
        if (mAnimator == null)
            return;
        if (!IsPlaySkill)
            AnimateMove();
        if (flag == _isMoving)
            return;
        _isMoving = flag;
        PlayFootSound();
        if (flag)
            BreakCaiJi();
    }

    /// <summary>
    /// The role moves by the player's input, so most movements from the server are ignored. The exceptions are being knocked back and
    /// riding on another player's cart.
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
        float rate = 1 + ((mfMoveSpeed - NormalRunSpeed) / NormalRunSpeed);
        mAnimator.OrNull()?.SetFloat(ActionName.RunSpeed, rate > 0 ? rate : 1);
    }

    protected override void OnPropMoveSpeedChange(string propName)
    {
        // A sprint has a speed of its own. EndQinggong reads the speed from the server again.
        if (_isSprinting)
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

    /// <summary>Continues an automatic walk that began in the last scene.</summary>
    private void AutoCrossMap()
    {
        if (mRoleControl != null)
            FindRoadTool.TryCrossFindRoad();
    }

    /// <summary>Handles SERVER_CUSTOMMSG_RELIVE_TIPS: the role has revived.</summary>
    public void OnPromptCallBack(int nid, ValueList args, object? context)
    {
        if (args.GetInt32(0) != 1)
            return;
        Play("EModel_Revive");
        DoAction(ActionName.AC_REVIVE, 1);
        UIManager.HidePanel<DeadPromptPanel>();
    }
}
