using Orrin.Client.Features.Marks;
using Orrin.Client.Objects;
using Orrin.Client.Resources;
using Orrin.Client.Tables;
using Orrin.Client.Units.Mounts;
using Orrin.Client.Util;
using Orrin.Data.Tables;
using Orrin.Engine;

namespace Orrin.Client.Units;

/// <summary>Bodies outside the scene's objects: in windows, as statues, in films.</summary>
public static partial class ModelLoader
{
    /// <summary>Makes the body. It stays hidden until it is dressed and the caller has it.</summary>
    /// <param name="bCacheObject">Takes the model out of the pool.</param>
    public static void LoadModelForCustom(AssembleRoleForCustom assemb, bool bCacheObject)
    {
        if (assemb.strModel.Length > 0)
            Load(assemb.path + assemb.strModel);

        void Load(string file) => ResourceManagerEx.LoadModel(file, LoadedWeight.High, bCacheObject, poolName: null, (model, _) =>
        {
            if (model == null)
            {
                if (file != Placeholder)
                    Load(Placeholder);
                return;
            }

            assemb.fbxObj = model;
            if (!assemb.needAssemble)
            {
                Finish();
                return;
            }

            model.Active = false;
            Dress(assemb, [RehandlePart.Body, RehandlePart.Weapon], () => AssembleMarkerModelForCustom(assemb, Finish));
        });

        void Finish()
        {
            if (assemb.fbxObj == null)
                return;
            assemb.fbxObj.Active = true;
            assemb.callFunc?.Invoke(assemb);
            if (assemb.mountId.Length > 0)
                AssembleMountModelForCustom(assemb);
        }
    }

    /// <summary>Dresses a body that the request already has: clothes with their head, or the weapon.</summary>
    public static void AssembleFashionModelForCustom(AssembleRoleForCustom assemb, RehandlePart part) => Dress(assemb, [part], null);

    /// <summary>Seats the body on the request's mount, or takes it off.</summary>
    public static void AssembleMountModelForCustom(AssembleRoleForCustom assemb)
    {
        string skin = assemb.mountId;
        if (TemplateManager.GetTemplateData<MountSkinClientData>()?.GetMountSkinClient(skin) is not { } row)
        {
            Dismount(assemb);
            assemb.callFunc?.Invoke(assemb);
            return;
        }

        ResourceManagerEx.LoadModel(ResourceDefine.MountPrefabPath + row.model, LoadedWeight.Middle, bCacheObject: true, poolName: null, (mount, _) =>
        {
            if (assemb.fbxObj == null || assemb.mountId != skin)
            {
                GiveBack(mount);
                return;
            }

            Dismount(assemb);
            if (mount != null)
                Seat(assemb, mount, row);
            assemb.callFunc?.Invoke(assemb);
        });
    }

    private static void Dress(AssembleRoleForCustom assemb, RehandlePart[] parts, Action? callback)
    {
        if (assemb.fbxObj == null || assemb.fbxObj.GetComponent<CharacterCombineCustom>() is not { } combiner)
        {
            callback?.Invoke();
            return;
        }

        var sets = new List<(RehandlePart Part, string Name)>();
        foreach (var part in parts)
        {
            string set = NameSet(part == RehandlePart.Weapon ? assemb.weaponId : assemb.clothId, assemb.sex, assemb.strModel, part);
            sets.Add((part, set));
            if (part == RehandlePart.Body)
                sets.Add((RehandlePart.Head, HeadOf(set)));
        }

        int awaited = sets.Count;
        foreach (var (part, name) in sets)
            LoadSet(name, set =>
            {
                if (combiner == null)
                    return;
                if (set != null)
                    combiner.ChangeSkinMesh(set, part);
                if (--awaited == 0)
                    combiner.Combine(assemb.fbxObj == ObjectManager.mRole?.mFBX ? RoleTypeForCombine.MainRole : RoleTypeForCombine.Other, Finish);
            });

        void Finish()
        {
            assemb.loadCompleteCallBack?.Invoke();
            callback?.Invoke();
        }
    }

    private static void AssembleMarkerModelForCustom(AssembleRoleForCustom assemb, Action callback)
    {
        if (TemplateManager.GetTemplateData<MarkApperanceData>()?.Find(assemb.markerId) is not { } look)
        {
            callback();
            return;
        }

        ResourceManagerEx.LoadModel(ResourceDefine.MarkResPath + assemb.markerId, LoadedWeight.Middle, bCacheObject: true, poolName: null, (mark, _) =>
        {
            if (mark != null && assemb.fbxObj != null)
            {
                assemb.markerObj = mark;
                PlayMarkEffects(look, mark, _ => { });
                mark.LocalScale = new(ScaleOf(look));
                mark.GetOrAddComponent<MarkFollow>().Reset(assemb.fbxObj.FindRecursively("MarkNode"));
            }
            else
            {
                GiveBack(mark);
            }

            callback();
        });
    }

    private static void Seat(AssembleRoleForCustom assemb, Node mount, MountSkinClientTpl row)
    {
        var body = assemb.fbxObj!;
        assemb.mountObject = mount;
        mount.GetComponent<SetAlpha>().OrNull()?.Destroy();
        mount.GetOrAddComponent<MountBehaviour>().UpMount4UI(assemb.mountId);
        mount.Active = true;
        mount.AttachTo(body.Parent);
        mount.LocalScale = new(row.scale);
        if (mount.FindRecursively("RidePoint") is { } seat)
            body.Position = seat.Position;
        ObjectManager.mRole?.AnimatorStateChange((int)IdleType.RideIdle, (int)RunType.RideRun);
    }

    private static void Dismount(AssembleRoleForCustom assemb)
    {
        if (assemb.mountObject == null || assemb.fbxObj == null)
            return;
        assemb.fbxObj.LocalRotation = System.Numerics.Quaternion.Identity;
        assemb.fbxObj.LocalPosition = default;
        assemb.mountObject.GetComponent<MountBehaviour>().OrNull()?.DownMount4UI();
        GiveBack(assemb.mountObject);
        assemb.mountObject = null;
        if (assemb.bRevertRole)
            ObjectManager.mRole?.AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
    }
}
