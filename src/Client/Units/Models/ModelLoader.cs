using Orrin.Client.Combat;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Framework.Objects;

namespace Orrin.Client.Units;

/// <summary>
/// Puts together the bodies of the objects in the scene, below the roots of their units: the model first, then clothes and weapon, then mark, mount
/// and sack. What arrives for somebody who has gone or changed meanwhile goes back. Clothes are in ModelLoader.Fashion.cs, what hangs on a body in
/// ModelLoader.Extras.cs, bodies outside the scene in ModelLoader.Custom.cs.
/// </summary>
public static partial class ModelLoader
{
    private const string Own = "FBX";
    private const string Placeholder = ResourceDefine.NPCPath + "straw_man";
    private const string GuildPig = ResourceDefine.NPCPath + "MN020105";

    /// <summary>Gives an object the body that its properties ask for. One that it has already stays.</summary>
    public static void LoadModel(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj) => AssembleBaseFBX(root, DataObj, SceneObj);

    /// <inheritdoc cref="LoadModel"/>
    public static void AssembleBaseFBX(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj)
    {
        if (root == null || DataObj == null || SceneObj == null)
            return;
        string path = NeedAssmbleFashion(SceneObj, DataObj) ? DressedModel(DataObj, SceneObj) : WholeModel(DataObj, SceneObj);
        if (path.Length == 0 || path == DataObj.mstrAssembleModel)
            return;
        DataObj.mstrAssembleModel = path;
        Load(DataObj.mDynamicUnit?.fbxType == FBXType.LD && path.StartsWith(ResourceDefine.ObjectPath) ? path + "_low" : path);

        void Load(string file) => ResourceManagerEx.LoadModel(file, LoadedWeight.High, bCacheObject: true, poolName: null, (model, _) =>
        {
            if (root == null || !DataObj.mbCanAssemble || DataObj.mstrAssembleModel != path)
                GiveBack(model);
            else if (model != null)
                PutOn(model, root, DataObj, SceneObj);
            else if (file != Placeholder)
                Load(Placeholder);
        });
    }

    /// <summary>Whether an object wears clothes of its own, instead of being one whole model.</summary>
    public static bool NeedAssmbleFashion(IGameSceneObject? SceneObj, CGameObject? DataObj)
    {
        if (SceneObj == null || DataObj == null || !SceneObj.QueryPropInt(ObjPropDefine.PropType, out int type))
            return false;
        return (CGameObject.OBJECT_TYPES_ENUM)type switch
        {
            CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER => TextOf(SceneObj, ObjPropDefine.PropTaskResource).Length == 0 && !IsTransformed(SceneObj),
            CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC => TextOf(SceneObj, ObjPropDefine.PropScript) is ObjPropDefine.ScriptBattleNpc or ObjPropDefine.ScriptPuppetNpc
                or ObjPropDefine.ScriptWorshipNpc or ObjPropDefine.ScriptPrisoner or ObjPropDefine.ScriptCustomNpc,
            _ => false,
        };
    }

    /// <summary>Whether something has turned the object into something else for a while.</summary>
    public static bool bTaskModel(CGameObject? cobj) =>
        cobj != null && (cobj.mstrTaskResource.Length > 0 || cobj is not CNpcObject && cobj.mDataObject is { } data && IsTransformed(data));

    /// <summary>Whether the animations of the object's body tell it of blows, steps and sounds.</summary>
    public static bool bAddAnimationEventListener(CGameObject? cobj) => cobj switch
    {
        CNpcObject npc => npc.mNpcInfo is not
        {
            Script: ObjPropDefine.ScriptActivatedRide or ObjPropDefine.ScriptTrapNpc or ObjPropDefine.ScriptDrinkNpc or ObjPropDefine.ScriptDoorNpc
                or "FrontierAltar",
        } and not { NpcType: (int)CNpcObject.NpcType.FunctionNpc },
        { } player => player.mstrTaskResource.Length == 0,
        null => false,
    };

    private static string DressedModel(CGameObject obj, IGameSceneObject data)
    {
        string name = obj.RandomAssemble ? RandomBody(obj) : TextOf(data, ObjPropDefine.PropResource);
        return name.Length > 0 ? ResourceDefine.ObjectPath + name : "";
    }

    private static string WholeModel(CGameObject obj, IGameSceneObject data)
    {
        if (obj is CNpcObject npc)
            return npc.mNpcInfo is not { } row ? ""
                : row.Script == ObjPropDefine.ScriptSpyNpc ? TemplateManager.GetTemplateData<SpyNpcModelData>()?.GetSpyModelPath(row.ID, IntOf(data, ObjPropDefine.PropSpyDamageValue)) ?? ""
                : row.Resource;
        if (!IsTransformed(data))
            return TextOf(data, ObjPropDefine.PropTaskResource) is { Length: > 0 } shape ? ResourceDefine.NPCPath + shape : "";
        return GameConfigManager.GetConfigDataById("GuildPigModel") is { Length: > 0 } pig ? pig : GuildPig;
    }

    private static void PutOn(Node model, Node root, CGameObject obj, IGameSceneObject data)
    {
        if (obj.mFBX != null)
        {
            RemoveAttackPointChild(obj.mFBX);
            GiveBack(obj.mFBX);
        }

        if (obj.mstrTaskResource.Length > 0)
            UseCharacterShader(model);
        if (obj is not CNpcObject)
            model.GetOrAddComponent<ModelBlurEffect>();
        obj.mFBX = model;
        obj.onDressed = null;
        Listen(model, obj);

        model.Name = Own;
        obj.SetRoleNameHeight(model);
        model.AttachTo(root);
        root.SetLayerRecursively(CGameObject.GetLayer(obj));
        obj.GetFBXSkinnedMeshRenderer();
        if (obj is CNpcObject npc)
            AddWhatBelongsTo(npc, data);

        obj.OnAssembleReady();
        if (NeedAssmbleFashion(data, obj))
            LoadFashion(root, obj, data, () => LoadOtherModel(root, obj, data));
        else
            LoadOtherModel(root, obj, data);
    }

    private static void Listen(Node model, CGameObject obj)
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

    private static void AddWhatBelongsTo(CNpcObject npc, IGameSceneObject data)
    {
        switch (npc.mNpcInfo?.Script)
        {
            case ObjPropDefine.ScriptBuildingNpc:
                npc.AttachBattleEff(TextOf(data, ObjPropDefine.PropBuildingRes));
                break;
            case "FrontierAltarBoss":
                npc.AddMultiNpcObjs();
                break;
            case not null when GameSceneManager.GetSceneMode() == SceneMode.Border && npc.mNpcInfo.ID == GameConfigManager.GetStrVal("BorderCarId"):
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
            AssembleKidnap(root, obj);
    }

    /// <summary>Takes everything off a body that hangs at its points. It is hidden until its owners hang it up again.</summary>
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

    /// <summary>A quest may give somebody a thing's shape; he is lit like a person all the same.</summary>
    private static void UseCharacterShader(Node model)
    {
        var shader = CookShaders.Find("Custom/CharacterWithRimLight");
        var renderers = new List<SkinnedMeshRenderer>();
        model.GetComponentsBelow(renderers, includeInactive: true);
        foreach (var renderer in renderers)
            foreach (var material in renderer.OwnMaterials())
                if (material != null && shader != null)
                    material.Shader = shader;
    }

    private static bool IsTransformed(IGameSceneObject data) => IntOf(data, ObjPropDefine.PropChangeSkin) != 0;

    private static void GiveBack(Node? model) => DestroyUtils.GameDestory(model, cacheObject: true, poolName: "");

    private static int IntOf(IGameSceneObject data, string property) => data.QueryPropInt(property, out int value) ? value : 0;

    private static string TextOf(IGameSceneObject data, string property) => data.QueryPropString(property, out string value) ? value : "";
}
