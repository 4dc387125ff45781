using Orrin.Framework.Values;

namespace Orrin.Client.Objects;

/// <summary>How it rides an escort cart, and how it shows the leaps of others.</summary>
public partial class CGameObject
{
    /// <summary>The cart that it rides.</summary>
    public CGameObject? linkNPC;

    /// <summary>The player rides an escort cart, whatever object is asked.</summary>
    public bool isOnEscort => Unbuilt.Here(false);

    /// <summary>The server has put it on a cart, or taken it off.</summary>
    public virtual void GoUpEscortBefore(ObjectID id) => Unbuilt.Here();

    public bool IsEscortLeader() => Unbuilt.Here(false);

    public bool IsEscortMumber() => Unbuilt.Here(false);

    public bool CanColtrolEscort() => Unbuilt.Here(false);

    /// <summary>The node of the cart on which it sits.</summary>
    public string GetEscortRidePoint() => Unbuilt.Here("RidePoint");

    public void DownMountForPlayer(bool immediately) => Unbuilt.Here();

    /// <summary>Shows a stage of somebody's leap.</summary>
    public void CastQinggong(int state) => Unbuilt.Here();

    /// <summary>A leap goes on in a model that has just come.</summary>
    public virtual void SyncQinggongAnim() => Unbuilt.Here();
}
