using System.Numerics;

namespace Orrin.Client.Objects;

/// <summary>How one object carries another: a cart its riders, a player what he escorts or works.</summary>
public partial class CGameObject
{
    /// <summary>Who carries it.</summary>
    public CGameObject? linkParent;

    /// <summary>Whom it carries.</summary>
    public List<CGameObject> linkChilds { get; } = [];

    /// <param name="v4">Place and direction.</param>
    public virtual void OnLinkTo(string targetIdent, Vector4 v4) => Unbuilt.Here();

    public virtual void UnLink() => Unbuilt.Here();

    /// <summary>Takes those whom it carries along.</summary>
    public void SynchronizeLinkedPosition() => Unbuilt.Here();
}
