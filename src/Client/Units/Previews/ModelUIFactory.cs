using System.Numerics;
using Orrin.Client.Login;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Where a window's bodies stand.</summary>
public enum ModelRenderType
{
    /// <summary>Far below the world, before a camera of their own, whose picture the window shows.</summary>
    RenderTexture = 0,

    /// <summary>In the scene of the login, by career.</summary>
    CreateRole = 1,

    /// <summary>In the world, before the main camera.</summary>
    WithoutRT = 2,
}

/// <summary>
/// Shows bodies in windows. A window keeps the record that it gets, hands it in again to exchange the body, and gives it back with
/// <see cref="GiveBack{T}"/> when it closes. What is still on its way then goes as soon as it comes. Stages are in
/// ModelUIFactory.Stages.cs.
/// </summary>
public static partial class ModelUIFactory
{
    private const int BodyMask = GameLayer.Mask_UIModel | GameLayer.Mask_AmbienceSphere | GameLayer.Mask_Effect;

    /// <summary>How high a body fills the picture of a foe.</summary>
    private const float Stature = 1.9f;

    private static readonly Vector3 s_sizeAtLogin = new(1.5f);

    /// <summary>Where a mark floats among several bodies, which leave it no room to follow.</summary>
    private static readonly Vector3 s_besideBody = new(-0.56f, 1.3f, 0);

    private static readonly Color s_waiting = Color.FromBytes(193, 201, 217);

    /// <summary>Shows one body in a picture of the window.</summary>
    /// <param name="sceneModelName">A stage below "Prefabs/LoginStageRole/".</param>
    /// <param name="mouseSpinParent">Dragging over it turns the body.</param>
    /// <param name="isChangeCamera">Puts the stage's camera where the two last vectors say.</param>
    /// <param name="lastInfo">The record of the body that this one replaces.</param>
    public static void CreateUIModel(
        string sceneModelName, RawImage? modelParent, Node? mouseSpinParent, RoleModel modelInfo, bool isChangeCamera = false,
        UIModelInfo? lastInfo = null,
        Action<UIModelInfo>? callback = null, Vector3 camPos = default, Vector3 camRotate = default)
    {
        if (modelParent == null)
            return;
        if (lastInfo?.oRoot != null)
            Load(lastInfo);
        else
            CreateStage<UIModelInfo>(sceneModelName, modelParent, ModelRenderType.RenderTexture, isChangeCamera, camPos, camRotate, Load);

        void Load(UIModelInfo info) => ShowOne(info, modelInfo, modelParent, mouseSpinParent, callback);
    }

    /// <summary>The same for a window that wants to hear of the stage before the body is there.</summary>
    /// <param name="bStageLoaded">Only the body on <paramref name="lastInfo"/>'s stage is replaced, and only the last
    /// callback is called.</param>
    public static void CreateUIModel(
        string stageName, bool bStageLoaded, RoleModel modelInfo, UIModelInfo? lastInfo, RawImage? rwImage, Node? mouseSpinParent,
        Action<UIModelInfo>? stageLoadedAction, Action<UIModelInfo>? modelLoadedAction, Action<UIModelInfo>? modelLoadedAction2)
    {
        if (rwImage == null)
            return;
        if (bStageLoaded && lastInfo?.oRoot != null)
        {
            ShowOne(lastInfo, modelInfo, rwImage, mouseSpinParent, modelLoadedAction2);
            return;
        }

        CreateStage<UIModelInfo>(stageName, rwImage, ModelRenderType.RenderTexture, isChangeCamera: false, default, default, info =>
        {
            stageLoadedAction?.Invoke(info);
            ShowOne(info, modelInfo, rwImage, mouseSpinParent, modelLoadedAction);
        });
    }

    /// <summary>Shows one body on a stage that stands in the world, before the main camera.</summary>
    public static void CreateUIModelWithoutRT(
        string sceneModelName, RawImage? modelParent, Node? mouseSpinParent, RoleModel modelInfo, UIModelInfo? lastInfo = null,
        Action<UIModelInfo>? callback = null)
    {
        if (modelParent == null)
            return;
        if (lastInfo?.oRoot != null)
            Load(lastInfo);
        else
            CreateStage<UIModelInfo>(sceneModelName, modelParent, ModelRenderType.WithoutRT, isChangeCamera: false, default, default, Load);

        void Load(UIModelInfo info) => ShowOne(info, modelInfo, modelParent, mouseSpinParent, callback);
    }

    /// <summary>
    /// Shows several bodies with their marks on one stage, each at the stage's node "flagPoint_1", "flagPoint_2" and so on.
    /// </summary>
    /// <param name="needBlack">Darkens the picture until they are there.</param>
    public static void CreateUIModels(
        string sceneModelName, RawImage? modelParent, RoleModel[] modelInfos, bool isChangeCamera = false, UIModelsInfo? lastInfo = null,
        Action<UIModelsInfo>? callback = null, Vector3 camPos = default, Vector3 camRotate = default, bool needBlack = false)
    {
        if (modelParent == null)
            return;
        if (needBlack)
            modelParent.Color = s_waiting;
        if (lastInfo?.oRoot != null)
            Load(lastInfo);
        else
            CreateStage<UIModelsInfo>(sceneModelName, modelParent, ModelRenderType.RenderTexture, isChangeCamera, camPos, camRotate, Load);

        void Load(UIModelsInfo info) => LoadBodies(info, modelInfos, modelParent.Node, () =>
        {
            ShowPicture(info, modelParent);
            callback?.Invoke(info);
        });
    }

    /// <summary>Shows the role that is made or chosen at the login, in the size and at the place of its career.</summary>
    /// <param name="modelInfo">How the role is dressed; null shows the career as it is offered.</param>
    public static void CreateMainRoleUIModel(
        int RoleSex, int RoleCareer, Node? mouseSpinParent, UIModelInfo? lastInfo, RoleModel? modelInfo, Action<UIModelInfo>? callback)
    {
        if (TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(RoleCareer, RoleSex) is not { } career)
            return;
        var look = modelInfo ?? new RoleModel { modelId = career.HighModel, gender = RoleSex, needAssemble = false };
        if (lastInfo?.oRoot != null)
            Load(lastInfo);
        else
            CreateUISceneModelWithoutRT(ResourceDefine.LoginStageModel + "LoginStageModel", Load);

        void Load(UIModelInfo info) => LoadBody(info, look, mouseSpinParent, body =>
        {
            var stage = info.oRoot!.GetComponent<LoginStageParams>();
            if (stage != null && RoleCareer <= stage.InfoParams.Length)
            {
                body.LocalPosition = stage.InfoParams[RoleCareer - 1].ModelPosition;
                body.LocalEulerAngles = stage.InfoParams[RoleCareer - 1].ModelRotation;
            }

            body.LocalScale = s_sizeAtLogin;
            // Here the body tells of its steps and blows, as in the world.
            SetEvents(body, on: true);
            var listener = body.GetOrAddComponent<CreateRoleFrameEvent>();
            (listener.career, listener.loginStageParams) = (RoleCareer, stage);
            callback?.Invoke(info);
        });
    }

    /// <summary>Makes one body that the caller places himself.</summary>
    /// <param name="camera">Will see nothing but such bodies.</param>
    public static void LoadRoleModel(RoleModel modelInfo, Camera? camera, Action<Node> callback)
    {
        var info = new UIModelInfo { oRoot = new Node("body") };
        LoadBody(info, modelInfo, info.oRoot, body =>
        {
            body.SetParent(null, keepWorldPlacement: false);
            // The caller knows of nothing but the body, so a mark goes with the holder.
            DropBody(info.oRoot);
            if (camera != null)
                camera.BaseMask = BodyMask;
            callback(body);
        });
    }

    /// <summary>
    /// Shows a beast larger than it is: the cameras of foes have room for people, and it would stand small at their feet.
    /// </summary>
    public static void FillPicture(UIModelInfo info)
    {
        if (info.oModel.OrNull() is { } body && CGameObject.Measure(body) is { } shape)
            body.LocalScale = new(Math.Max(1, Stature / (shape.Centre.Y + shape.Extents.Y)));
    }

    /// <summary>Takes the body away, or everything with it: stage, camera and picture.</summary>
    public static void DestroryUIModel(UIModelInfo? uInfo, bool entire)
    {
        if (uInfo == null)
            return;
        uInfo.Awaited = null;
        DropBody(uInfo.oModel);
        uInfo.Marks.ForEach(DropBody);
        uInfo.Marks.Clear();
        uInfo.oModel = null;
        if (uInfo is UIModelsInfo several)
        {
            Array.ForEach(several.oModels, DropBody);
            several.oModels = [];
        }

        if (entire)
            DropStage(uInfo);
    }

    /// <summary>Takes everything away, and the record from its window.</summary>
    public static void GiveBack<T>(ref T? shown) where T : UIModelInfo
    {
        DestroryUIModel(shown, entire: true);
        shown = null;
    }

    /// <summary>Takes everything away.</summary>
    public static void DestroryAllModel(UIModelInfo? uInfo) => DestroryUIModel(uInfo, entire: true);

    /// <summary>Lets the player turn a body by dragging over a widget.</summary>
    public static void AddSpinWithMouse(Node? mouseSpinParent, Node? target)
    {
        if (mouseSpinParent == null || target == null)
            return;
        var spin = mouseSpinParent.GetOrAddComponent<SpinWithMouse>();
        spin.Target = target;
        spin.Enabled = true;
    }

    public static void DelSpinWithMouse(Node? mouseSpinParent)
    {
        if (mouseSpinParent == null || mouseSpinParent.GetComponent<SpinWithMouse>() is not { } spin)
            return;
        spin.Target = null;
        spin.Enabled = false;
    }

    private static void ShowOne(UIModelInfo info, RoleModel look, RawImage window, Node? mouseSpinParent, Action<UIModelInfo>? callback) =>
        LoadBody(info, look, window.Node, body =>
        {
            AddSpinWithMouse(mouseSpinParent, body);
            ShowPicture(info, window);
            callback?.Invoke(info);
        });

    /// <summary>Replaces the record's body. When the window has gone meanwhile, so does everything of the record.</summary>
    /// <param name="window">What the body is for.</param>
    private static void LoadBody(UIModelInfo info, RoleModel look, Node? window, Action<Node> callback)
    {
        DestroryUIModel(info, entire: false);
        Assemble(info, look, window, request =>
        {
            info.oModel = request.fbxObj;
            Place(request, info, "FBX", "");
            callback(request.fbxObj!);
        });
    }

    private static void LoadBodies(UIModelsInfo info, RoleModel[] looks, Node window, Action callback)
    {
        DestroryUIModel(info, entire: false);
        info.oModels = new Node?[looks.Length];
        object round = info.Awaited = new();
        int awaited = looks.Length;
        for (int i = 0; i < looks.Length; i++)
        {
            int place = i;
            Assemble(info, looks[i], window, request =>
            {
                info.oModels[place] = request.fbxObj;
                Place(request, info, $"FBX_{place + 1}", $"flagPoint_{place + 1}");
                if (--awaited == 0)
                    callback();
            }, round);
        }
    }

    private static void Assemble(
        UIModelInfo info, RoleModel look, Node? window, Action<AssembleRoleForCustom> callback, object? round = null)
    {
        var request = new AssembleRoleForCustom
        {
            strModel = look.modelId,
            path = look.path,
            sex = look.gender,
            weaponId = look.weapenModel,
            clothId = look.clothModel,
            weapenEff = look.weapenEff,
            clothEff = look.clothEff,
            markerId = look.markId,
            markLevel = look.markLevel,
            mNeedAssemble = look.needAssemble,
        };
        object token = info.Awaited = round ?? request;
        request.callFunc = _ =>
        {
            if (info.Awaited == token && info.oRoot != null && !IsAway(window))
            {
                callback(request);
                return;
            }

            DropBody(request.fbxObj);
            DropBody(request.markerObj);
            if (info.Awaited == token)
                DestroryAllModel(info);
        };
        ModelLoader.LoadModelForCustom(request, bCacheObject: false);
    }

    private static void Place(AssembleRoleForCustom request, UIModelInfo info, string name, string spot)
    {
        var body = request.fbxObj!;
        SetEvents(body, on: false);
        AssembleEffect(request, body);
        body.Name = name;
        body.AttachTo(info.oRoot);
        body.SetLayerRecursively(GameLayer.Layer_UIModel);
        Node? flag = spot.Length > 0 ? info.oRoot!.FindChild(spot) : null;
        if (flag != null)
            (body.LocalPosition, body.LocalRotation) = (flag.LocalPosition, flag.LocalRotation);
        if (request.markerObj.OrNull() is { } mark)
        {
            mark.SetParent(info.oRoot);
            if (flag != null)
            {
                mark.LocalPosition = flag.LocalPosition + s_besideBody;
                // Whoever hands it back lets it follow.
                request.markerObj = null;
            }
            mark.SetLayerRecursively(GameLayer.Layer_UIModel);
            info.Marks.Add(mark);
        }

        if (info.camera != null)
            info.camera.BaseMask |= BodyMask;
    }

    private static void AssembleEffect(AssembleRoleForCustom request, Node body)
    {
        if (request.weapenEff.Length > 0)
            EffectControl.PlayAttachPointEffect(request.weapenEff, body, AttachmentPoint.Slot.None, null, null);
        if (request.clothEff.Length == 0)
            return;
        EffectControl.PlayAttachPointEffect(request.clothEff, body, AttachmentPoint.Slot.LeftShoulders, null, null);
        EffectControl.PlayAttachPointEffect(request.clothEff, body, AttachmentPoint.Slot.RightShoulders, null, null);
    }

    private static void SetEvents(Node body, bool on)
    {
        var animators = new List<Animator>();
        body.GetComponentsBelow(animators, includeInactive: true);
        animators.ForEach(animator => animator.TellsEvents = on);
    }

    private static void ShowPicture(UIModelInfo info, RawImage window)
    {
        if (info.rtexture != null)
            window.Texture = info.rtexture;
        if (info.material != null)
            window.Material = info.material;
        window.Color = Color.White;
        info.Window = window;
    }

    /// <summary>Its window has closed, for good or to be opened again later, or shows another page: then it asks anew.</summary>
    private static bool IsAway(Node? node) => IsGone(node) || node!.GetComponentAbove<PanelLogic>() is { IsPutAway: true }
        || node.GetComponentAbove<Page>() is { } page && !page.Node.Active;

    /// <summary>What lies below a destroyed node learns of that only at the end of the frame.</summary>
    private static bool IsGone(Node? node) => node == null || !ReferenceEquals(node.Parent, null) && IsGone(node.Parent);

    private static void DropBody(Node? body) => DestroyUtils.GameDestory(body, cacheObject: false, poolName: "");
}
