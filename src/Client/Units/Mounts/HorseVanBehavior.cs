using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Quests;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Engine.Animation;

namespace Orrin.Client.Units.Mounts;

/// <summary>An escort cart. Its leader steers, the others only ride along.</summary>
public sealed class HorseVanBehavior : MountBehaviour
{
    private const float MountSeconds = 0.7f;

    private readonly Dictionary<CGameObject, Node> _seats = [];

    /// <summary>Who sits on the driver's seat.</summary>
    public CGameObject? Driver => _seats.Keys.FirstOrDefault(static rider => rider.CanColtrolEscort());

    /// <summary>Does nothing: riders don't animate the cart.</summary>
    public override void PlayAnim(int animHash, ParameterKind type, int val) { }

    public override void UpMountStart(CGameObject? cObj, bool immediately)
    {
        if (cObj == null)
            return;
        cObj.DoAction(ActionName.AC_ReadyRide1, 1);
        TimerManager.AddDelayTimer(TimerKeyOf(cObj), MountSeconds, _ =>
        {
            if (this != null && cObj.mMountBehaviour == this)
                SyncEscortPosForRoleModle(cObj);
        });
    }

    /// <summary>Does nothing: the cart's own timer seats the rider.</summary>
    public override void SyncRidePosForRoleModle(CGameObject? cObj) { }

    /// <summary>Puts a rider on the seat that the server has assigned.</summary>
    public void SyncEscortPosForRoleModle(CGameObject? cObj)
    {
        if (cObj == null || cObj.mFBX == null)
            return;
        if (cObj is CRoleObject role)
        {
            if (Instance.Get<FirstPersonCameraControl>().OrNull() is { } camera)
                camera.FollowingTarget = true;
            ShowEscortButtons(role);
        }

        cObj.JoyControl = true;
        // Without a seat node, the rider sits at the cart's origin.
        _seats[cObj] = Node.FindRecursively(cObj.GetEscortRidePoint()).OrNull() ?? Node;
        UpEscortEnd(cObj);
    }

    public void UpEscortEnd(CGameObject? cObj)
    {
        if (cObj == null || !_seats.ContainsKey(cObj))
            return;
        // This also sets the idle and run animations.
        cObj.rideT = RideState.Rided;
        cObj.ResetHeadPoint(true);
        if (cObj.mDynamicUnit is { } unit)
            unit.isRideMount = true;
        if (cObj is CRoleObject role && !cObj.IsEscortLeader() && !cObj.IsEscortMumber())
            role.Get<QuestRoad>().DoEscortTask();
    }

    public override void UpdateRoleRidePoint()
    {
        foreach (var (rider, seat) in _seats)
        {
            if (rider.mFBX == null || seat == null)
                continue;
            rider.mFBX.Position = seat.Position;
            rider.mFBX.Rotation = seat.Rotation;
            rider.SynchronizeLinkedPosition();
            if (rider is not CRoleObject role)
                continue;
            ShowEscortButtons(role);
            // Passengers can't steer.
            if (rider.IsEscortMumber())
                UIManager.HoldJoystick(this);
        }
    }

    /// <summary>Removes a rider who doesn't belong to the cart any more.</summary>
    public override void DownMount(CGameObject? mCObj, bool immediately)
    {
        if (mCObj != null && !BelongsToCart(mCObj))
            Unseat(mCObj);
    }

    /// <summary>Removes a rider, even one who still belongs to the cart.</summary>
    public void Unseat(CGameObject mCObj)
    {
        TimerManager.Destroy(TimerKeyOf(mCObj));
        _seats.Remove(mCObj);
        mCObj.mstrAssembleMountSkin = "";
        mCObj.rideT = RideState.Normal;
        mCObj.ResetHeadPoint(false);
        if (mCObj.mDynamicUnit is { } unit)
        {
            unit.isRideMount = false;
            unit.UpdateRotationX(immediately: true);
        }

        if (mCObj.mFBX != null)
            (mCObj.mFBX.LocalPosition, mCObj.mFBX.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        if (mCObj is CRoleObject)
            UIManager.FreeJoystick(this);
        ShowRightBottomPanel(mCObj, bShow: true, bRide: false);
    }

    protected override void OnDestroyed()
    {
        _seats.Clear();
        UIManager.FreeJoystick(this);
    }

    private static void ShowEscortButtons(CRoleObject role)
    {
        if (role.mPlayerMainPanel.OrNull() is not { } window)
            return;
        PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(false);
        PlayerMainPanel.Get<EscortButtons>()?.SetBtnStateForEscort(true);
    }

    private static bool BelongsToCart(CGameObject rider) =>
        rider.mDataObject?.QueryPropObject(ObjPropDefine.PropLinkNpc, out var cart) == true && !cart.IsNull()
        && cart.ToString() == rider.linkNPC?.mstrIdent;

    private string TimerKeyOf(CGameObject rider) => $"{GetHashCode()}{rider.mstrIdent}";
}
