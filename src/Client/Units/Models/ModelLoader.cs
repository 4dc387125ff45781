using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Framework.Objects;

namespace Orrin.Client.Units;

/// <summary>
/// Assembles the models of the scene's objects below their units' nodes: first the model, then clothes and weapon, then mark, mount and
/// sack. A model that arrives after its object has gone or changed isn't used. Clothes are in ModelLoader.Fashion.cs, attached models in
/// ModelLoader.Extras.cs, models outside the scene in ModelLoader.Custom.cs.
/// </summary>
public static partial class ModelLoader
{
    public const string FBX = "FBX";

    private const string Placeholder = ResourceDefine.NPCPath + "straw_man";
    private const string GuildPig = ResourceDefine.NPCPath + "MN020105";

    /// <summary>Loads the model that the object should have, unless it already has it.</summary>
    public static void LoadModel(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj) => AssembleBaseFBX(root, DataObj, SceneObj);

    /// <inheritdoc cref="LoadModel"/>
    public static void AssembleBaseFBX(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj)
    {
        // An object that the server has removed meanwhile has no properties any more.
        if (root == null || DataObj == null || SceneObj == null || !SceneObj.QueryPropInt(ObjPropDefine.PropType, out int _))
            return;
        string path = NeedAssmbleFashion(SceneObj, DataObj) ? DressedModel(DataObj, SceneObj) : WholeModel(DataObj, SceneObj);
        if (path.Length == 0 || path == DataObj.mstrAssembleModel)
            return;
        DataObj.mstrAssembleModel = path;
        int request = ++DataObj.bodyRequests;
        bool isSimple = DataObj.mDynamicUnit?.fbxType == FBXType.LD && path.StartsWith(ResourceDefine.ObjectPath);
        LoadFirstAvailable(isSimple ? [path + "_low", path, Placeholder] : [path, Placeholder], fromPool: true, IsWanted,
            model => UseModel(model, root, DataObj, SceneObj));

        bool IsWanted() => root != null && DataObj.mbCanAssemble && DataObj.bodyRequests == request && DataObj.mstrAssembleModel == path;
    }

    /// <summary>Returns model, mount and mark to their pools in their initial state. Pending ones are returned when they arrive.</summary>
    public static void DelUnuseRes(CGameObject cobj)
    {
        if (cobj.mMount != null)
            cobj.DownMountProcess(immediately: true);
        GiveBack(cobj.mMount);
        RemoveMark(cobj);
        ReturnModel(cobj.mFBX);
        cobj.mFBX = cobj.mMount = null;
        cobj.mstrAssembleModel = cobj.mstrAssembleMark = cobj.mstrAssembleMountSkin = "";
    }

    /// <summary>Whether an object's model is assembled from parts, such as head and clothes, instead of being loaded as a whole.</summary>
    public static bool NeedAssmbleFashion(IGameSceneObject? SceneObj, CGameObject? DataObj)
    {
        if (SceneObj == null || DataObj == null || !SceneObj.QueryPropInt(ObjPropDefine.PropType, out int type))
            return false;
        return (CGameObject.OBJECT_TYPES_ENUM)type switch
        {
            CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER =>
                TextOf(SceneObj, ObjPropDefine.PropTaskResource).Length == 0 && !IsTransformed(SceneObj),
            CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC =>
                TextOf(SceneObj, ObjPropDefine.PropScript) is ObjPropDefine.ScriptBattleNpc or ObjPropDefine.ScriptPuppetNpc
                    or ObjPropDefine.ScriptWorshipNpc or ObjPropDefine.ScriptPrisoner or ObjPropDefine.ScriptCustomNpc,
            _ => false,
        };
    }

    /// <summary>Whether the object is temporarily transformed.</summary>
    public static bool bTaskModel(CGameObject? cobj) =>
        cobj != null && (cobj.mstrTaskResource.Length > 0 || cobj is not CNpcObject && cobj.mDataObject is { } data && IsTransformed(data));

    /// <summary>Whether the object handles the events of its model's animations, such as hits, steps and sounds.</summary>
    public static bool bAddAnimationEventListener(CGameObject? cobj) => cobj switch
    {
        CNpcObject npc => npc.mNpcInfo is not
        {
            Script: ObjPropDefine.ScriptActivatedRide or ObjPropDefine.ScriptTrapNpc or ObjPropDefine.ScriptDrinkNpc
                or ObjPropDefine.ScriptDoorNpc
                or "FrontierAltar",
        } and not { NpcType: (int)CNpcObject.NpcType.FunctionNpc },
        { } player => player.mstrTaskResource.Length == 0,
        null => false,
    };

    /// <summary>Loads the first available of several models.</summary>
    private static void LoadFirstAvailable(string[] files, bool fromPool, Func<bool> isWanted, Action<Node> take) =>
        ResourceManagerEx.LoadModel(files[0], LoadedWeight.High, fromPool, poolName: null, (model, _) =>
        {
            if (isWanted() && model != null && HasMeshes(model))
            {
                take(model);
                return;
            }

            DestroyUtils.GameDestory(model, fromPool, poolName: "");
            if (!isWanted())
                return;
            LogSystem.LogWarning("Res not found " + files[0]);
            if (files.Length > 1)
                LoadFirstAvailable(files[1..], fromPool, isWanted, take);
            else
                take(MakePlaceholder());
        });

    /// <summary>A simple figure for when even the placeholder's file is missing.</summary>
    private static Node MakePlaceholder()
    {
        var pawn = new Node(FBX);
        var straw = new Material("Custom/CharacterWithRimLight") { Color = new(0.75f, 0.63f, 0.4f) };
        foreach (var (height, size) in (ReadOnlySpan<(float, Vector3)>)[(0.75f, new(0.55f, 1.5f, 0.4f)), (1.62f, new(0.3f))])
        {
            var part = new Node("part", pawn) { LocalPosition = new(0, height, 0), LocalScale = size }.AddComponent<MeshRenderer>();
            (part.Mesh, part.Material) = (MeshShapes.Sphere, straw);
        }

        return pawn;
    }

    /// <summary>False if none of a model's skinned renderers has a mesh. A model without such renderers is fine.</summary>
    private static bool HasMeshes(Node model) =>
        SkinsOf(model) is var skins && (skins.Count == 0 || skins.Exists(skin => skin.Mesh != null));

    private static List<SkinnedMeshRenderer> SkinsOf(Node model)
    {
        var skins = new List<SkinnedMeshRenderer>();
        model.GetComponentsBelow(skins, includeInactive: true);
        return skins;
    }

    private static string DressedModel(CGameObject obj, IGameSceneObject data)
    {
        string name = obj.RandomAssemble ? AssembleFbxForCustomNPC(obj) : TextOf(data, ObjPropDefine.PropResource);
        return name.Length > 0 ? ResourceDefine.ObjectPath + name : "";
    }

    private static string WholeModel(CGameObject obj, IGameSceneObject data)
    {
        if (obj is CNpcObject npc)
            return npc.mNpcInfo is not { } row ? ""
                : row.Script == ObjPropDefine.ScriptSpyNpc
                    ? TemplateManager.GetTemplateData<SpyNpcModelData>()
                        ?.GetSpyModelPath(row.ID, IntOf(data, ObjPropDefine.PropSpyDamageValue)) ?? ""
                : row.Resource;
        if (!IsTransformed(data))
            return TextOf(data, ObjPropDefine.PropTaskResource) is { Length: > 0 } shape ? ResourceDefine.NPCPath + shape : "";
        return GameConfigManager.GetConfigDataById("GuildPigModel") is { Length: > 0 } pig ? pig : GuildPig;
    }

    private static void UseModel(Node model, Node root, CGameObject obj, IGameSceneObject data)
    {
        if (obj.mFBX != null)
        {
            DestoryAssembleModel(obj.mFBX, AttachmentPoint.Slot.SelfBody);
            RemoveAttackPointChild(obj.mFBX);
            ReturnModel(obj.mFBX);
            obj.ResetAnimatorRef();
        }

        if (obj.mstrTaskResource.Length > 0)
            UseCharacterShader(model);
        if (obj is not CNpcObject)
            model.GetOrAddComponent<ModelBlurEffect>();
        obj.mFBX = model;
        obj.onDressed = null;
        AddEventListener(model, obj);

        model.Name = FBX;
        obj.SetRoleNameHeight(model);
        model.AttachTo(root);
        root.SetLayerRecursively(CGameObject.GetLayer(obj));
        obj.GetFBXSkinnedMeshRenderer();
        if (obj is CNpcObject npc)
            AddExtras(npc, data);

        obj.OnAssembleReady();
        RestoreState(obj);
        if (NeedAssmbleFashion(data, obj))
            LoadFashion(root, obj, data, () => LoadOtherModel(root, obj, data));
        else
            LoadOtherModel(root, obj, data);
    }

    /// <summary>Restores the animation and mark of the previous model.</summary>
    private static void RestoreState(CGameObject obj)
    {
        if (obj.idleT != IdleType.NormalIdle || obj.runT != RunType.NormalRun)
            obj.AnimatorStateChange((int)obj.idleT, (int)obj.runT);
        if (obj.moMark != null)
            obj.moMark.GetOrAddComponent<MarkFollow>().Reset(AnchorOf(obj.mFBX));
    }

    private static void AddEventListener(Node model, CGameObject obj)
    {
        if (!bAddAnimationEventListener(obj))
        {
            obj.ap = null;
            return;
        }

        ModelFrameEvent listener = model.GetOrAddComponent<ModelFrameEvent>();
        listener.SetPlayObj(obj);
        listener.SetIdent(obj.mstrIdent);
        obj.frameEvt = listener;
        obj.ap = model.GetOrAddComponent<AnimatorProxy>();
    }

    private static void AddExtras(CNpcObject npc, IGameSceneObject data)
    {
        switch (npc.mNpcInfo?.Script)
        {
            case ObjPropDefine.ScriptBuildingNpc:
                npc.AttachBattleEff(TextOf(data, ObjPropDefine.PropBuildingRes));
                break;
            case "FrontierAltarBoss":
                npc.AddMultiNpcObjs();
                break;
            case not null when GameSceneManager.GetSceneMode() == SceneMode.Border
                && npc.mNpcInfo.ID == GameConfigManager.GetStrVal("BorderCarId"):
                if (ObjectManager.mRole?.mDataObject is { } role)
                    npc.SetActive(IntOf(role, ObjPropDefine.PropFrontierTransState) != 1);
                break;
        }
    }

    private static void LoadOtherModel(Node? root, CGameObject obj, IGameSceneObject data)
    {
        if (root == null || obj.mFBX == null)
            return;
        AssembleMarker(root, obj, data);
        AssembleMount(root, obj, data, immediately: obj != ObjectManager.mRole);
        if (obj.bKidnap)
            AssembleKidnap(obj.mFBX, obj);
    }

    /// <summary>Detaches everything from a model's attachment points, and hides it.</summary>
    private static void RemoveAttackPointChild(Node root)
    {
        foreach (var point in PointsOf(root))
        {
            if (point.mChild == null)
                continue;
            var scale = point.mChild.LocalScale;
            point.mChild.SetParent(null, keepWorldPlacement: false);
            point.mChild.LocalScale = scale;
            point.mChild.Active = false;
            point.mChild = null;
        }
    }

    /// <summary>A quest may give a character another model, which is then lit like a character.</summary>
    private static void UseCharacterShader(Node model)
    {
        var shader = CookShaders.Find("Custom/CharacterWithRimLight");
        foreach (var renderer in SkinsOf(model))
            foreach (var material in renderer.OwnMaterials())
                if (material != null && shader != null)
                    material.Shader = shader;
    }

    private static bool IsTransformed(IGameSceneObject data) => IntOf(data, ObjPropDefine.PropChangeSkin) != 0;

    /// <summary>The next owner must not see any state of the previous one: clothes, seat or death.</summary>
    private static void ReturnModel(Node? model)
    {
        if (model == null)
            return;
        model.GetComponent<CharacterCombineCustom>().OrNull()?.DeleteCombine(real: true);
        model.GetComponent<AnimatorProxy>().OrNull()?.Clear();
        AnimatorProxy.Rewind(model);
        GiveBack(model);
    }

    internal static void GiveBack(Node? model)
    {
        DestroyUtils.GameDestory(model, cacheObject: true, poolName: "");
        // No pool has taken it back: it came from none, or from that of an earlier scene.
        if (model != null && model.Parent == null)
            model.Destroy();
    }

    private static int IntOf(IGameSceneObject data, string property) => data.QueryPropInt(property, out int value) ? value : 0;

    private static string TextOf(IGameSceneObject data, string property) => data.QueryPropString(property, out string value) ? value : "";
}
