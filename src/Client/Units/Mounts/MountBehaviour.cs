using Orrin.Client.Objects;
using Orrin.Engine;
using Orrin.Engine.Animation;

namespace Orrin.Client.Units.Mounts;

/// <summary>Carries a rider. Sits on the model of a mount, below the rider's node.</summary>
public class MountBehaviour : Component
{
    /// <summary>The rider sits: his model follows the mount's back.</summary>
    public bool bSyncRidePos;

    /// <summary>The rider.</summary>
    protected CGameObject? cObj { get; set; }

    /// <summary>Gives a command to the mount's animation.</summary>
    /// <param name="val">For a switch: 0 or 1.</param>
    public virtual void PlayAnim(int animHash, ParameterKind type, int val) => Unbuilt.Here();

    /// <summary>Puts the rider's model on the mount's back.</summary>
    public virtual void UpdateRoleRidePoint() => Unbuilt.Here();

    /// <summary>Begins to get on.</summary>
    /// <param name="immediately">He sits already when he comes into view.</param>
    public virtual void UpMountStart(CGameObject? cObj, bool immediately) => Unbuilt.Here();

    /// <summary>The rider sits.</summary>
    public virtual void UpMountEnd(CGameObject? cObj) => Unbuilt.Here();

    /// <summary>Gets off; the mount goes.</summary>
    public virtual void DownMount(CGameObject? mCObj, bool immediately) => Unbuilt.Here();

    /// <summary>Shows what the player's main window offers to a rider.</summary>
    public virtual void ShowRightBottomPanel(CGameObject? cObj, bool bShow, bool bRide) => Unbuilt.Here();

    /// <summary>The rider's leap onto the mount is over.</summary>
    public virtual void SyncRidePosForRoleModle(CGameObject? cObj) => Unbuilt.Here();

    /// <summary>Lets the mount run as fast as its rider goes.</summary>
    public void CalculateMountAnimatorSpeed() => Unbuilt.Here();

    public void PlayMountEffect() => Unbuilt.Here();

    /// <summary>For escort carts.</summary>
    public virtual void RunEffect(CGameObject? cObj, int state) { }

    /// <summary>Shows the mount in a window, without a rider.</summary>
    public void UpMount4UI(string skinId) => Unbuilt.Here();

    public void DownMount4UI() => Unbuilt.Here();
}
