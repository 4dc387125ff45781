/*
 * Places effects on objects or in the world, using the offsets, slot and follow flag of their
 * EffectInfo row. For objects, AttachEffectToObject lets TryAttach position the effect, then
 * scales it and registers it with AddEffectGo, so that DestroyObjectEffect can end it later.
 * PlaceInWorld and PlaceAt only position an effect and register no owner. Attachment points are
 * looked up by GetAttactPoint, which keeps a cache shared by all callers.
 */
using System.Numerics;
using Orrin.Client.Units;

namespace Orrin.Client.Presentation;

/// <summary>Where effects are attached.</summary>
public static partial class EffectControl
{
    /// <summary>
    /// Entries can go stale when a model is exchanged, so GetAttactPoint checks each one before
    /// using it.
    /// </summary>
    private static readonly Dictionary<(Node Model, int Slot), AttachmentPoint> s_attachmentPoints = [];

    /// <summary>A model's attachment point for a slot, or null.</summary>
    [LiveResult]
    public static AttachmentPoint? GetAttactPoint(int inparent, Node? trans)
    {
        if (trans == null)
            return null;
        // The model below the node may have changed, and the old one may be in use elsewhere.
        if (s_attachmentPoints.TryGetValue((trans, inparent), out var known) && known != null && known.Node.IsBelow(trans))
            return known;
        var points = new List<AttachmentPoint>();
        trans.GetComponentsBelow(points, includeInactive: true);
        foreach (var point in points)
            if ((int)point.slot == inparent)
                return s_attachmentPoints[(trans, inparent)] = point;
        // A miss isn't cached: a point that is added later will be found, but each call searches
        // the model again.
        return null;
    }

    /// <summary>
    /// Attaches an effect to an object as its row says. The effect ends with the object, or at once if this returns false.
    /// </summary>
    /// <param name="slot">A slot of the model; 0 is the object's current position in the world.</param>
    public static bool AttachEffectToObject(EffectInfo? info, CGameObject? cObj, Node? goEffect, int slot, float scaleV, float deg)
    {
        if (goEffect == null)
            return false;
        if (info == null || cObj == null || !TryAttach(goEffect, info, cObj, (AttachmentPoint.Slot)slot, deg))
        {
            DestroyEffect(goEffect, cObj);
            return false;
        }

        // Set after attaching, since the scale is relative to the parent. A scaleV of 2 and an
        // fScale of 1.5 give 3 on each axis.
        goEffect.LocalScale = new(scaleV * info.fScale);
        AddEffectGo(cObj, info.strName, goEffect);
        return true;
    }

    private static Vector3 OffsetOf(EffectInfo row) => new(row.OffsetX, row.OffsetY, row.OffsetZ);

    private static bool TryAttach(Node effect, EffectInfo row, CGameObject host, AttachmentPoint.Slot slot, float deg)
    {
        switch (slot)
        {
            case AttachmentPoint.Slot.None when !host.mbCanAssemble:
                // The object has left the scene, so nothing would end the effect.
                return false;
            case AttachmentPoint.Slot.None:
                // The offset turns with the host: for a host at (10, 0, 5) turned 90 degrees about
                // Y, an offset of (0, 0, 1) leads to (11, 0, 5).
                effect.Position = host.Position + Vector3.Transform(OffsetOf(row), host.Rotation);
                // Zero means "face as the host does". Any other angle is added to the effect's own
                // rotation, and the host's is ignored.
                if (deg == 0)
                    effect.Rotation = host.Rotation;
                else
                    effect.EulerAngles += new Vector3(0, deg, 0);
                Follow(effect, row, host.mVisualTrans);
                return true;
            case AttachmentPoint.Slot.DummyPoint:
                if (!IsShown(host.mFBX))
                    return false;
                // If the model has no such point, the effect stays where it is but still counts as
                // attached.
                if (host.mFBX!.FindBelow(row.DummyPointName) is { } point)
                {
                    effect.Position = point.Position;
                    Follow(effect, row, point);
                }

                return true;
            case AttachmentPoint.Slot.FBXBody:
                // Returns before the offsets below are applied, so the row's offsets have no
                // influence in this slot.
                return IsShown(host.mFBX) && AttachBelow(effect, host.mFBX!.FindBelow("EBuff"));
        }

        // The offsets follow the attaching because they are local to the new parent.
        bool isAttached = slot switch
        {
            AttachmentPoint.Slot.SelfBody => IsShown(host.mVisualTrans) && AttachBelow(effect, host.mVisualTrans),
            AttachmentPoint.Slot.FBX => IsShown(host.mFBX) && AttachBelow(effect, host.mFBX),
            _ => GetAttactPoint(row.parentT, host.mVisualTrans)?.AttachEffect(effect) == true,
        };
        (effect.LocalPosition, effect.LocalEulerAngles) = (OffsetOf(row), new(row.OffsetRX, 0, 0));
        return isAttached;
    }

    private static bool IsShown(Node? node) => node != null && node.Active;

    private static bool AttachBelow(Node effect, Node? parent)
    {
        if (parent == null)
            return false;
        effect.AttachTo(parent);
        return true;
    }

    private static void Follow(Node effect, EffectInfo row, Node? target)
    {
        if (!row.bFollow)
            return;
        // An effect may already carry a follower, so both its target and its enabled state are set
        // anew.
        var follower = effect.GetOrAddComponent<FollowTarget>();
        (follower.mTarget, follower.Enabled) = (target, true);
    }

    private static void PlaceInWorld(Node effect, EffectInfo row, Vector3 position)
    {
        // Here the offset is along the world's axes, as there is no host to turn it.
        effect.Position = position + OffsetOf(row);
        if (!row.bFollow)
            effect.EulerAngles = new(row.OffsetRX, 0, 0);
    }

    private static void PlaceAt(Node effect, EffectInfo row, Node anchor)
    {
        // A dummy point that isn't found makes the model null, which leads to the fallback below:
        // the anchor's own position and rotation.
        var model = row.parentT == (int)AttachmentPoint.Slot.DummyPoint ? anchor.FindBelow(row.DummyPointName) : anchor;
        if (GetAttactPoint(row.parentT, model)?.AttachEffect(effect) != true)
            (effect.Position, effect.Rotation) = (anchor.Position, anchor.Rotation);
    }
}
