using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Objects;

/// <summary>
/// Objects that carry others, such as a player who drives a battering ram. The model of a carried object is attached to the body of the one
/// that carries it. An object that is carried can't carry others: they are all attached to the one at the top.
/// </summary>
public partial class CGameObject
{
    /// <summary>The object that carries this one.</summary>
    public CGameObject? linkParent { get; private set; }

    /// <summary>The objects that this one carries.</summary>
    public List<CGameObject> linkChilds { get; } = [];

    /// <summary>The id of the object that should carry this one. It may not be there yet. Empty for none.</summary>
    private string _linkTargetID = "";

    /// <summary>Whether it carries others, or is carried or about to be.</summary>
    public bool IsLinked => _linkTargetID.Length > 0 || linkChilds.Count > 0;

    /// <param name="v4">Position and direction. They are ignored, because the model is moved to the carrier.</param>
    public virtual void OnLinkTo(string targetIdent, Vector4 v4)
    {
        linkParent?.Release(this);
        _linkTargetID = targetIdent;
        TryLink();
    }

    public virtual void UnLink()
    {
        _linkTargetID = "";
        linkParent?.Release(this);
    }

    /// <summary>Moves the carried objects along.</summary>
    public void SynchronizeLinkedPosition()
    {
        if (mDynamicUnit is not { } unit)
            return;
        foreach (var child in linkChilds)
            child.PlaceAt(unit.position);
    }

    /// <summary>Attaches the object to its carrier if both have their models. Called again whenever an object has got its model.</summary>
    private void TryLink()
    {
        if (_linkTargetID.Length == 0 || linkParent != null || !IsWhole || ObjectManager.FindObject(_linkTargetID) is not { } target)
            return;
        var carrier = target.linkParent ?? target;
        if (carrier == this)
        {
            LogSystem.LogWarning("Link to itself: ", this);
            _linkTargetID = "";
        }
        else if (carrier.IsWhole)
        {
            HandOver([.. linkChilds], carrier);
            carrier.Carry(this);
        }
    }

    private void HandOver(CGameObject[] children, CGameObject carrier)
    {
        foreach (var child in children)
        {
            Release(child);
            child.OnLinkTo(carrier.mstrIdent, default);
        }
    }

    private void Carry(CGameObject child)
    {
        linkChilds.Add(child);
        child.linkParent = this;
        if (CNpcObject.bConvoyNpc(child))
            child.mFBX!.AttachTo(mVisualTrans);
        else if (CNpcObject.bBallisterNpc(child))
            ShowAsRam(child);
        else
            AttachModelOf(child);
        child.LetCameraFollow(mVisualTrans!);
    }

    private void AttachModelOf(CGameObject child)
    {
        child.mDynamicUnit!.position = mFBX!.Position;
        if (CNpcObject.bConvoyNpc(this))
        {
            child.mFBX!.Rotation = mFBX.Rotation;
            child.mFBX.AttachTo(mVisualTrans, clearPRS: false);
            return;
        }
        child.mDynamicUnit.SetRotation(mFBX.Rotation);
        child.mFBX!.AttachTo(mVisualTrans);
    }

    /// <summary>Shows the object as the ram that it drives.</summary>
    private void ShowAsRam(CGameObject ram)
    {
        if (isOnMount)
            DownMountForPlayer(true);
        var model = ram.mFBX!;
        model.AttachTo(mVisualTrans);
        model.GetOrAddComponent<SyncBallisterNpcPos>().SetDynamicSync(mDynamicUnit, ram.mDynamicUnit);
        mainRoleFBX = mFBX;
        mainRoleFBX!.Active = false;
        mFBX = model;
        (this as CRoleObject)?.mPlayerMainPanel.OrNull()?.ShowCarrierControl(true);
    }

    private void EndUseOfRam(CGameObject ram)
    {
        ram.mFBX.OrNull()?.GetComponent<SyncBallisterNpcPos>().OrNull()?.SetDynamicSync(null, null);
        if (mainRoleFBX.OrNull() is not { } own)
            return;
        own.Active = true;
        mainRoleFBX = null;
        mFBX = own;
        // It may have died or stopped while its model was hidden.
        if (Dead)
            DoAction(ActionName.AC_DIE, 1);
        else
            MoveState(mDynamicUnit is { moving: true });
        (this as CRoleObject)?.mPlayerMainPanel.OrNull()?.ShowCarrierControl(false);
    }

    /// <summary>Detaches a carried object.</summary>
    private void Release(CGameObject child)
    {
        if (!linkChilds.Remove(child))
            return;
        child.linkParent = null;
        child.SetMoving(false);
        if (CNpcObject.bBallisterNpc(child))
            EndUseOfRam(child);
        child.TakeModelBack(this);
        if (CNpcObject.bConvoyNpc(child) && child._linkTargetID.Length == 0)
            HandOver([.. linkChilds], child);
    }

    private void TakeModelBack(CGameObject carrier)
    {
        if (mFBX == null || mVisualTrans == null)
            return;
        PlaceAt(CNpcObject.bConvoyNpc(this) || mDataObject == null ? carrier.Position : PositionOf(mDataObject));
        mDynamicUnit?.SetRotation(carrier.Rotation);
        mFBX.AttachTo(mVisualTrans);
        LetCameraFollow(mVisualTrans);
    }

    private void PlaceAt(Vector3 position)
    {
        mDestPos = position;
        if (mVisualTrans != null)
            mVisualTrans.Position = position;
        if (mDynamicUnit is { } unit)
            unit.position = position;
    }

    private void LetCameraFollow(Node target)
    {
        if (this is CRoleObject && Instance.Get<FirstPersonCameraControl>().OrNull() is { } camera)
            camera.target = target;
    }

    /// <summary>Releases all links. If only the model was removed, they are restored with the next model.</summary>
    private void DetachLinks()
    {
        linkParent?.Release(this);
        foreach (var child in linkChilds.ToArray())
            Release(child);
    }
}
