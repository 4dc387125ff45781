/*
 * Builds a model for one AssembleRoleForCustom in a chain of loads: the model, its clothes and
 * weapon, the merge, the mark and at last the mount. The request carries the state between the
 * steps, and later callbacks check that the model still exists before they use it.
 * LoadModelForCustom runs the whole chain; the fashion and mount methods repeat one step on a
 * loaded model. Mounting goes through the mountObject setter, which calls Dismount for the old
 * mount and Seat for the new one.
 */
using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Resources;
using Orrin.Client.Units.Mounts;
using Orrin.Engine.Animation;

namespace Orrin.Client.Units;

/// <summary>Models that look as a request says, such as those in windows.</summary>
public static partial class ModelLoader
{
    /// <summary>Loads the model. If it gets clothes, it stays hidden until it is dressed.</summary>
    /// <param name="bCacheObject">Uses the pool.</param>
    public static void LoadModelForCustom(AssembleRoleForCustom assemb, bool bCacheObject)
    {
        if (assemb.strModel.Length == 0)
            return;
        LoadFirstAvailable([assemb.path + assemb.strModel, Placeholder], bCacheObject, static () => true, model =>
        {
            assemb.fbxObj = model;
            if (!assemb.needAssemble)
            {
                // A model that isn't assembled is complete here; its mark and mount are skipped
                // too, even when mountId is set.
                assemb.callFunc?.Invoke(assemb);
                return;
            }

            model.Active = false;
            // Null stores an empty list for the weapon, which the merge reads as no weapon. A part
            // without a list would come from the model's own renderers.
            if (assemb.isUnarmed)
                model.GetComponent<CharacterCombineCustom>().OrNull()?.ChangeSkinMesh(null, RehandlePart.Weapon);
            Dress(assemb, [.. ClothesOf(assemb), WeaponOf(assemb)], () => AssembleMarkerModelForCustom(assemb, Finish));
        });

        void Finish()
        {
            // The model may have been destroyed while its parts were loading; the request then
            // ends without callFunc.
            if (assemb.fbxObj == null)
                return;
            assemb.fbxObj.Active = true;
            assemb.callFunc?.Invoke(assemb);
            // The caller has placed the model by now.
            if (assemb.markerObj != null)
                assemb.markerObj.GetOrAddComponent<MarkFollow>().Attach(AnchorOf(assemb.fbxObj));
            // A known mount leads to a second callFunc: the first reports the model on foot, the
            // next one after seating.
            if (assemb.mountId.Length > 0)
                AssembleMountModelForCustom(assemb);
        }
    }

    /// <summary>Dresses the request's model: clothes and head, or the weapon.</summary>
    public static void AssembleFashionModelForCustom(AssembleRoleForCustom assemb, RehandlePart part) =>
        Dress(assemb, part == RehandlePart.Weapon ? [WeaponOf(assemb)] : ClothesOf(assemb), null);

    /// <summary>Puts the model on the request's mount and calls the caller's callback; without a mount it only dismounts.</summary>
    public static void AssembleMountModelForCustom(AssembleRoleForCustom assemb)
    {
        // Kept to recognise a late answer: if mountId goes from A to B while A is loading, A's
        // mount is destroyed on arrival.
        string skin = assemb.mountId;
        if (FindSkin(skin) is not { } row)
        {
            assemb.mountObject = null;
            return;
        }

        ResourceManagerEx.LoadModel(ResourceDefine.MountPrefabPath + row.model, LoadedWeight.Middle, bCacheObject: false, poolName: null,
            (mount, _) =>
            {
                if (assemb.fbxObj == null || assemb.mountId != skin)
                {
                    CacheObjects.DestoryObject(mount);
                    return;
                }

                assemb.mountObject = mount;
                assemb.callFunc?.Invoke(assemb);
            });
    }

    /// <summary>
    /// The mount becomes a sibling of the model, not its parent, so the model is moved to the seat
    /// just once, here. The scale has to be set before the seat is read, because scaling the mount
    /// moves its RidePoint.
    /// </summary>
    internal static void Seat(AssembleRoleForCustom assemb, Node mount)
    {
        if (assemb.fbxObj.OrNull() is not { } model)
            return;
        mount.GetOrAddComponent<MountBehaviour>().UpMount4UI(assemb.mountId);
        mount.Active = true;
        mount.AttachTo(model.Parent);
        mount.SetLayerRecursively(model.Layer);
        mount.LocalScale = new(FindSkin(assemb.mountId)?.scale ?? 1);
        if (mount.FindRecursively("RidePoint") is { } seat)
            model.Position = seat.Position;
        SetAnimation(model, IdleType.RideIdle, RunType.RideRun);
    }

    /// <summary>
    /// The setter calls this while the old mount is still stored. The mount is destroyed even if
    /// the model is gone.
    /// </summary>
    internal static void Dismount(AssembleRoleForCustom assemb, Node mount)
    {
        mount.GetComponent<MountBehaviour>().OrNull()?.DownMount4UI();
        CacheObjects.DestoryObject(mount);
        if (assemb.fbxObj.OrNull() is not { } model)
            return;
        (model.LocalPosition, model.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        // The player's role stays in its riding animations unless bRevertRole is set; other models
        // return to idle.
        if (assemb.bRevertRole || !IsOfPlayersRole(model))
            SetAnimation(model, IdleType.NormalIdle, RunType.NormalRun);
    }

    /// <summary>The player's role keeps track of its animation state; other models only play it.</summary>
    private static void SetAnimation(Node model, IdleType idle, RunType run)
    {
        if (IsOfPlayersRole(model))
            ObjectManager.mRole!.AnimatorStateChange((int)idle, (int)run);
        else
            model.GetOrAddComponent<AnimatorProxy>().PlayAnim(ActionName.AC_IdleT, ParameterKind.Int, (int)idle, null);
    }

    /// <summary>
    /// Without a player's role the right side is null, so a live model doesn't match. SetAnimation
    /// relies on this when it uses mRole without a check.
    /// </summary>
    private static bool IsOfPlayersRole(Node model) => model == ObjectManager.mRole?.mFBX;

    private static (RehandlePart, string) WeaponOf(AssembleRoleForCustom assemb) =>
        (RehandlePart.Weapon, assemb.isUnarmed ? "" : SetNameFor(assemb.weaponId, assemb.sex, assemb.strModel, RehandlePart.Weapon));

    private static (RehandlePart, string)[] ClothesOf(AssembleRoleForCustom assemb)
    {
        string bodySet = SetNameFor(assemb.clothId, assemb.sex, assemb.strModel, RehandlePart.Body);
        return [(RehandlePart.Body, bodySet), (RehandlePart.Head, HeadOf(bodySet))];
    }

    private static void Dress(AssembleRoleForCustom assemb, (RehandlePart, string)[] sets, Action? callback)
    {
        if (assemb.fbxObj.OrNull() is not { } model)
            return;
        LoadSets(model, sets, () =>
        {
            if (model == null)
                return;
            // combineFinished runs before the callback, and only after a merge. A model without a
            // combiner goes straight to the callback, so the chain doesn't stop there.
            if (model.GetComponent<CharacterCombineCustom>() is { } combiner)
                combiner.Combine(IsOfPlayersRole(model) ? RoleTypeForCombine.MainRole : RoleTypeForCombine.Other,
                    assemb.combineFinished + callback);
            else
                callback?.Invoke();
        });
    }

    private static void AssembleMarkerModelForCustom(AssembleRoleForCustom assemb, Action callback)
    {
        if (TemplateManager.GetTemplateData<MarkApperanceData>()?.Find(assemb.markerId) is not { } appearance)
        {
            callback();
            return;
        }

        ResourceManagerEx.LoadModel(ResourceDefine.MarkResPath + assemb.markerId, LoadedWeight.Middle, bCacheObject: false, poolName: null,
            (mark, _) =>
            {
                if (mark != null && assemb.fbxObj != null)
                {
                    assemb.markerObj = mark;
                    PlayMarkEffects(appearance, mark, effect => effect.SetLayerRecursively(effect.Parent.OrNull()?.Layer ?? effect.Layer));
                    mark.LocalScale = new(ScaleOf(appearance));
                }
                else
                {
                    CacheObjects.DestoryObject(mark);
                }

                // Reached with or without a mark, since this callback is what shows the hidden
                // model.
                callback();
            });
    }
}
