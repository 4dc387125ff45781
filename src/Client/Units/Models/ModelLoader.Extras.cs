/*
 * Adds mounts, marks and the kidnapping sack to the objects of a scene. AssembleMount and
 * AssembleMarker compare the wanted id with the one recorded on the CGameObject, remove the old
 * node, record the new id, count the request and then load; the answer is used only if id and
 * count still match. The sack has no counter and depends on bKidnap and the current model instead.
 * Mounts and marks are loaded with bCacheObject and handed to GiveBack, while the sack is
 * destroyed.
 */
using Orrin.Client.Features;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Client.Units.Mounts;
using Orrin.Engine.Animation;
using Orrin.Framework.Objects;

namespace Orrin.Client.Units;

/// <summary>Mounts, marks, and the sack for kidnappings.</summary>
public static partial class ModelLoader
{
    public const string MOUNT = "MOUNT";
    public const string MARKER = "MARKER";

    /// <summary>Puts the object on its mount, or dismounts it.</summary>
    /// <param name="immediately">Without the mounting animation.</param>
    /// <returns>Whether this call has started to load a mount.</returns>
    public static bool AssembleMount(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj, bool immediately)
    {
        if (root == null || SceneObj == null || DataObj?.mDynamicUnit == null || DataObj.mFBX == null
            || IntOf(SceneObj, ObjPropDefine.PropDead) == 1)
            return false;
        // Null from the NPC's choice falls through to the property, whereas an empty text means no
        // mount and is kept.
        string skin = AssembleMountForCustomNPC(DataObj) ?? TextOf(SceneObj, ObjPropDefine.PropActivatedRide);
        if (skin == DataObj.mstrAssembleMountSkin)
            return false;
        DataObj.DownMountProcess(immediately: false);
        DataObj.mstrAssembleMountSkin = skin;
        // Counted even when the skin is empty, so that dismounting also drops a mount still
        // loading. Comparing skins alone wouldn't do: after A, none, A the first answer would
        // match again, but its count is out of date.
        int request = ++DataObj.mountRequests;
        if (skin.Length == 0)
            return false;
        if (FindSkin(skin) is not { } row)
        {
            // The skin stays recorded, so further calls with the same unknown id return early and
            // don't log again.
            LogSystem.LogError("there is no mount skin ", skin);
            return false;
        }

        ResourceManagerEx.LoadModel(ResourceDefine.MountPrefabPath + row.model, LoadedWeight.Middle, bCacheObject: true, poolName: null,
            (mount, _) =>
            {
                if (mount == null)
                {
                    LogSystem.LogWarning("Res not found " + ResourceDefine.MountPrefabPath + row.model);
                    return;
                }

                if (root == null || !DataObj.mbCanAssemble || DataObj.mountRequests != request || DataObj.mstrAssembleMountSkin != skin)
                {
                    GiveBack(mount);
                    return;
                }

                mount.Name = MOUNT;
                mount.SetLayerRecursively(CGameObject.GetLayer(DataObj));
                mount.AttachTo(root);
                mount.LocalScale = new(row.scale);
                DataObj.mMount = mount;
                DataObj.mMountBehaviour = mount.GetOrAddComponent<MountBehaviour>();
                DataObj.OnMount(immediately);
            });
        return true;
    }

    /// <summary>Adds the object's mark, or removes it. Players with a simple model have none.</summary>
    public static void AssembleMarker(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj)
    {
        if (root == null || SceneObj == null || DataObj == null || IsSimple(DataObj))
            return;
        string id = bTaskModel(DataObj) ? "" : TextOf(SceneObj, ObjPropDefine.MarkerSkinID);
        if (id == DataObj.mstrAssembleMark)
            return;
        RemoveMark(DataObj);
        DataObj.mstrAssembleMark = id;
        int request = ++DataObj.markRequests;
        if (TemplateManager.GetTemplateData<MarkApperanceData>()?.Find(id) is not { } appearance)
            return;
        ResourceManagerEx.LoadModel(ResourceDefine.MarkResPath + id, LoadedWeight.Middle, bCacheObject: true, poolName: null, (mark, _) =>
        {
            if (mark == null)
            {
                LogSystem.LogWarning($"AssembleHorse LoadAsset{id}is null");
                return;
            }

            if (root == null || !DataObj.mbCanAssemble || DataObj.markRequests != request
                || DataObj.mstrAssembleMark != id || DataObj.mFBX == null)
            {
                GiveBack(mark);
                return;
            }

            // Set before the effects are played, because their callback keeps an effect only while
            // moMark is there.
            DataObj.moMark = mark;
            mark.Name = MARKER;
            int layer = CGameObject.GetLayer(DataObj);
            mark.SetLayerRecursively(layer);
            PlayMarkEffects(appearance, mark, effect =>
            {
                effect.SetLayerRecursively(layer);
                // An effect that arrives after its mark was removed or replaced is destroyed; the
                // others are listed so that they can be cleared with the mark.
                if (DataObj.markRequests == request && DataObj.moMark != null)
                    DataObj.markEffectList.Add(effect);
                else
                    EffectControl.DestroyEffect(effect);
            });
            mark.LocalScale = new(GameSceneManager.bInBattleGuideScene() ? 0 : ScaleOf(appearance));
            mark.GetOrAddComponent<MarkFollow>().Attach(AnchorOf(DataObj.mFBX));
        });
    }

    /// <summary>Attaches the sack with the victim to the model, which then uses the carrying animations.</summary>
    public static void AssembleKidnap(Node? root, CGameObject? DataObj)
    {
        if (root == null || DataObj == null || IsSimple(DataObj))
            return;
        ResourceManagerEx.LoadRes(ResourceDefine.OtherPath, "sack", loaded =>
        {
            // Instantiating comes last in the condition, so no copy is made if the model has
            // changed or bKidnap was cleared during the load. Unlike for mounts, root must be the
            // model itself.
            if (root == null || DataObj.mFBX != root || !DataObj.bKidnap || CacheObjects.Instantiate(loaded[0]) is not { } sack)
                return;
            // Empties the slot first, so that a repeated call leaves one sack.
            DestoryAssembleModel(root, AttachmentPoint.Slot.SelfBody);
            sack.SetLayerRecursively(root.Layer);
            if (!AttachmentPointObj(AttachmentPoint.Slot.SelfBody, root, sack))
            {
                CacheObjects.DestoryObject(sack);
                return;
            }

            DataObj.AnimatorStateChange((int)IdleType.CarryIdle, (int)RunType.CarryRun);
            DataObj.mSackAnimtor = sack.GetComponentBelow<Animator>(includeInactive: true);
        }, LoadedWeight.Middle, TYPERES.ETE_PREFAB);
    }

    /// <summary>
    /// Undoes AssembleKidnap but leaves bKidnap alone. The caller has to clear that flag, or a sack
    /// still loading is attached to the same model when it arrives.
    /// </summary>
    public static void DestroyAssembleKidnap(Node? root, CGameObject? DataObj)
    {
        if (root == null || DataObj == null)
            return;
        DestoryAssembleModel(root, AttachmentPoint.Slot.SelfBody);
        DataObj.AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
        DataObj.mSackAnimtor = null;
    }

    /// <summary>Destroys the nodes at the attachment points of a slot.</summary>
    public static void DestoryAssembleModel(Node model, AttachmentPoint.Slot slot)
    {
        foreach (var point in PointsOf(model).FindAll(point => point.slot == slot))
        {
            CacheObjects.DestoryObject(point.mChild);
            // The point itself stays in the model and can be used again, so it must not keep the
            // destroyed node.
            point.mChild = null;
        }
    }

    /// <summary>The slot of a piece of equipment, by the item's type.</summary>
    public static AttachmentPoint.Slot GetSlot(int? iItemType)
    {
        // For example, 103 gives the right hand and 114 the shoulders; 110 gives None with a
        // warning, and null gives None silently.
        if (iItemType is >= 101 and <= 104)
            return AttachmentPoint.Slot.RightHand;
        if (iItemType is 114)
            return AttachmentPoint.Slot.Shoulders;
        if (iItemType != null)
            LogSystem.LogWarning($"{iItemType}no define");
        return AttachmentPoint.Slot.None;
    }

    /// <summary>Attaches a node at the first point of a slot, and keeps its scale. False when there is no such point.</summary>
    public static bool AttachmentPointObj(AttachmentPoint.Slot eSlot, Node? obj, Node? attackObj)
    {
        if (obj == null || attackObj == null || PointsOf(obj).Find(point => point.slot == eSlot).OrNull() is not { } point)
            return false;
        var scale = attackObj.LocalScale;
        point.Attach(attackObj);
        attackObj.LocalScale = scale;
        return true;
    }

    /// <summary>
    /// Null when the table or the id is missing; no mount is loaded then.
    /// </summary>
    internal static MountSkinClientTpl? FindSkin(string id) =>
        TemplateManager.GetTemplateData<MountSkinClientData>()?.GetMountSkinClient(id);

    /// <summary>Plays the effects of a mark: one, or two separated by a comma.</summary>
    internal static void PlayMarkEffects(TplMarkApperance appearance, Node mark, Action<Node> onPlayed)
    {
        // Effects hang on the mark's first child, so a mark without children plays none.
        if (mark.ChildCount == 0 || appearance.Effect.Length == 0)
            return;
        string[] effects = appearance.Effect.Split(',');
        // Only a split into exactly two counts: "a,b" plays a and b, while any other text is
        // played as one name.
        foreach (string effect in effects.Length == 2 ? effects : [appearance.Effect])
            EffectControl.PlayEffect(effect, mark.GetChild(0), onPlayed);
    }

    /// <summary>
    /// The effects go before the mark they hang on, and MarkFollow is reset before the node is
    /// given back, as another object may get it from the pool. Recording the new id is left to the
    /// caller.
    /// </summary>
    private static void RemoveMark(CGameObject obj)
    {
        if (obj.moMark == null)
            return;
        obj.ClearMarkEffect();
        obj.moMark.GetComponent<MarkFollow>().OrNull()?.Reset(null);
        GiveBack(obj.moMark);
        obj.moMark = null;
    }

    /// <summary>The node that a mark follows: "MarkNode" in the model, else the model itself.</summary>
    private static Node? AnchorOf(Node? model) => model.OrNull()?.FindRecursively("MarkNode") ?? model;

    /// <summary>
    /// The appearance names a mark by MarkID, and that mark's row has the scale; 1 if the table or
    /// the row is missing.
    /// </summary>
    private static float ScaleOf(TplMarkApperance appearance) =>
        TemplateManager.GetTemplateData<MarkData>()?.Find(appearance.MarkID)?.runScale ?? 1;

    /// <summary>
    /// Null means that the object's property decides; an empty text means that the NPC chooses at
    /// random but got nothing. At vipLevel 3 the choice comes from "mount_vip3", and a picked
    /// "Horse" becomes "Skin_Horse".
    /// </summary>
    private static string? AssembleMountForCustomNPC(CGameObject obj) =>
        obj.RandomAssemble && obj is CNpcObject { mNpcInfo: { } row } && row.Resource.Contains("Mount")
            ? PickRandom(GameConfigManager.GetStrVal($"mount_vip{obj.vipLevel}")) is { Length: > 0 } mount ? "Skin_" + mount : ""
            : null;

    /// <summary>Whether the object is a player with a simple model, as many have in a crowd.</summary>
    private static bool IsSimple(CGameObject obj) => obj is CPlayerObject { mDynamicUnit.fbxType: FBXType.LD };

    private static List<AttachmentPoint> PointsOf(Node root)
    {
        var points = new List<AttachmentPoint>();
        root.GetComponentsBelow(points, includeInactive: true);
        return points;
    }
}
