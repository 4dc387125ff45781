using Orrin.Client.Features;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Client.Units.Mounts;
using Orrin.Framework.Values;

namespace Orrin.Client.Objects;

/// <summary>Riding on escort carts, and the leaps of other players.</summary>
public partial class CGameObject
{
    private const string SeatNode = "RidePoint";
    private const float ZoomSeconds = 0.5f;

    /// <summary>The id of the cart on which the server has put it; a null id for none.</summary>
    protected ObjectID oriLinkNpc { get; private set; } = ObjectID.zero;

    /// <summary>The cart on which it sits or which it is boarding.</summary>
    private HorseVanBehavior? _cart;

    /// <summary>The cart on which the server has put it; null if there is none in sight.</summary>
    public CGameObject? linkNPC => oriLinkNpc.IsNull() ? null : ObjectManager.FindObject(oriLinkNpc.ToString());

    /// <summary>Whether the player's role rides an escort cart. It is the same for all objects.</summary>
    public bool isOnEscort =>
        ObjectManager.GetRoleDataObj()?.QueryPropObject(ObjPropDefine.PropLinkNpc, out var cart) == true && !cart.IsNull();

    /// <summary>Puts it on a cart; a null id takes it off. It boards as soon as both have their models.</summary>
    public virtual void GoUpEscortBefore(ObjectID id)
    {
        if (oriLinkNpc != id)
            LeaveSeat();
        oriLinkNpc = id;
        if (!id.IsNull())
            TryBoard();
        else if (this is CRoleObject role)
            LeaveEscort(role);
    }

    public bool IsEscortLeader() =>
        IntOf(ObjPropDefine.EscortWork, 0) == (int)EscortWork.ESCORT_WORK_MAIN && IntOf(ObjPropDefine.SeatOrder, 0) == 1;

    public bool IsEscortMumber() => IntOf(ObjPropDefine.EscortWork, 0) == (int)EscortWork.ESCORT_WORK_HELPER;

    /// <summary>Whether it is a passenger on another player's cart.</summary>
    public bool RidesAlong => !oriLinkNpc.IsNull() && IsEscortMumber();

    public bool CanColtrolEscort() => IntOf(ObjPropDefine.SeatOrder, 0) is 0 or 1;

    /// <summary>The name of its seat's node.</summary>
    public string GetEscortRidePoint() => IntOf(ObjPropDefine.SeatOrder, 0) is var seat and not 0 ? SeatNode + seat : SeatNode;

    public void DownMountForPlayer(bool immediately)
    {
        if (this is CRoleObject && isOnMount)
            Mounts.OnMountRideUPDown(1);
        if (this is CRoleObject && Instance.Get<FirstPersonCameraControl>().OrNull() is { } camera)
            camera.ZoomOutCamera(ZoomSeconds, 0);
        DownMountProcess(immediately);
    }

    /// <summary>Plays a stage of a leap.</summary>
    public void CastQinggong(int state)
    {
        if (mDynamicUnit?.yMoveControl is not { } leaps)
            return;
        if (state == (int)QinggongStage.Normal)
        {
            leaps.SyncEnd();
            return;
        }
        if (state == (int)QinggongStage.WallUp)
            EffectControl.DestroyObjectEffect(this);
        frameEvt?.SetEffect(this);
        float height = 0;
        Read(ObjPropDefine.JumpHeight, ref height);
        leaps.SyncQinggong((QinggongStage)state, height, this);
    }

    /// <summary>Continues the animation of a leap in a model that is new or shown again.</summary>
    public virtual void SyncQinggongAnim()
    {
        if (mDynamicUnit?.yMoveControl is { } leaps && leaps.CheckQingGonging())
            leaps.SyncAnim();
    }

    /// <summary>Called when an object has got its model. This one may have waited for it.</summary>
    internal void OnOtherModelReady()
    {
        TryLink();
        TryBoard();
    }

    private void TryBoard()
    {
        if (_cart != null || !IsWhole || !mbCanAssemble || linkNPC is not { IsWhole: true } cart)
            return;
        if (mAnimator == null)
        {
            WhenAnimated(_ => TryBoard());
            return;
        }
        DownMountProcess(true);
        mMountBehaviour = _cart = cart.mFBX!.GetOrAddComponent<HorseVanBehavior>();
        mMountBehaviour.Enabled = true;
        rideT = RideState.Normal;
        if (this is CRoleObject)
            JoyControl = false;
        OnMount(false);
        DoAction(ActionName.AC_ReadyRide1, 1);
        if (this is CRoleObject)
            PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(false);
    }

    private void LeaveSeat()
    {
        if (_cart == null)
            return;
        _cart.Unseat(this);
        mMountBehaviour = _cart = null;
        JoyControl = true;
    }

    /// <summary>
    /// Called when the object or its model is removed. It leaves its mount or cart, and its riders leave it. They board again when there is
    /// a new model.
    /// </summary>
    private void EndAllRides()
    {
        LeaveSeat();
        DownMountProcess(true);
        if (mFBX.OrNull()?.GetComponent<HorseVanBehavior>().OrNull() is not { } seats)
            return;
        foreach (var rider in ObjectManager.mObjects.Values)
        {
            if (rider._cart == seats)
                rider.LeaveSeat();
        }
    }

    private void LeaveEscort(CRoleObject role)
    {
        rideT = RideState.Normal;
        if (UIManager.GetPanelScript<PlayerMainPanel>() is { } main && !GameSceneManager.bInBattleGuideScene())
        {
            PlayerMainPanel.Get<EscortButtons>()?.SetEscortSkillState(false, IsEscortLeader());
            PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(true);
        }
        role.Get<Mounts>().DownMount(immediately: false, bForce: false);
        QuestLog.OnLogicSetAutoWalkState(0);
    }
}
