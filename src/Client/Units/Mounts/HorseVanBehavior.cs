using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Quests;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Engine.Animation;

namespace Orrin.Client.Units.Mounts;

/// <summary>The cart of an escort: its leader steers, others sit beside him or ride along.</summary>
public sealed class HorseVanBehavior : MountBehaviour
{
    private const float GettingOn = 0.7f;

    private readonly Dictionary<CGameObject, Node> _seats = [];

    /// <summary>A cart rolls by itself.</summary>
    public override void PlayAnim(int animHash, ParameterKind type, int val) { }

    public override void UpMountStart(CGameObject? cObj, bool immediately)
    {
        if (cObj == null)
            return;
        cObj.DoAction(ActionName.AC_ReadyRide1, 1);
        TimerManager.AddDelayTimer(TimerOf(cObj), GettingOn, _ =>
        {
            if (this != null && cObj.mMountBehaviour == this)
                SyncEscortPosForRoleModle(cObj);
        });
    }

    /// <summary>The cart's own timer seats a rider, not the end of his leap.</summary>
    public override void SyncRidePosForRoleModle(CGameObject? cObj) { }

    /// <summary>Gives a rider his seat.</summary>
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
        // A cart that lacks the seat carries its rider where it stands.
        _seats[cObj] = Node.FindRecursively(cObj.GetEscortRidePoint()).OrNull() ?? Node;
        UpEscortEnd(cObj);
    }

    public void UpEscortEnd(CGameObject? cObj)
    {
        if (cObj == null || !_seats.ContainsKey(cObj))
            return;
        // Says how it sits and runs, too.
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
            // Whoever only rides along has nothing to steer.
            if (rider.IsEscortMumber())
                UIManager.HoldJoystick(this);
        }
    }

    /// <summary>Whoever still belongs to the cart stays on it.</summary>
    public override void DownMount(CGameObject? mCObj, bool immediately)
    {
        if (mCObj != null && !BelongsToCart(mCObj))
            Unseat(mCObj);
    }

    /// <summary>Takes a rider off, whatever the server says.</summary>
    public void Unseat(CGameObject mCObj)
    {
        TimerManager.Destroy(TimerOf(mCObj));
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

    private string TimerOf(CGameObject rider) => $"{GetHashCode()}{rider.mstrIdent}";
}
