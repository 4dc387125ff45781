using System.Numerics;
using Orrin.Client.Login;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>Where the models of a window are placed.</summary>
public enum ModelRenderType
{
    /// <summary>Far below the world, with a camera that renders to a texture.</summary>
    RenderTexture = 0,

    /// <summary>In the login scene, by job.</summary>
    CreateRole = 1,

    /// <summary>In the world, in front of the main camera.</summary>
    WithoutRT = 2,
}

/// <summary>
/// Shows models in windows. A window keeps the record that it gets, passes it again to replace the model, and passes it to
/// <see cref="DestroyAndClear{T}"/> when it closes; pending models are then destroyed when they arrive. Stages are in
/// ModelUIFactory.Stages.cs.
/// </summary>
public static partial class ModelUIFactory
{
    private const int BodyMask = GameLayer.Mask_UIModel | GameLayer.Mask_AmbienceSphere | GameLayer.Mask_Effect;

    /// <summary>The lowest model height in the picture of an enemy.</summary>
    private const float MinPictureHeight = 1.9f;

    private static readonly Vector3 s_loginScale = new(1.5f);

    /// <summary>The fixed offset of a mark when several models share a stage: there is no room for it to follow.</summary>
    private static readonly Vector3 s_markOffset = new(-0.56f, 1.3f, 0);

    private static readonly Color s_loadingColor = Color.FromBytes(193, 201, 217);

    /// <summary>Shows a model in a picture of the window.</summary>
    /// <param name="sceneModelName">A stage below "Prefabs/LoginStageRole/".</param>
    /// <param name="mouseSpinParent">Dragging over it turns the model.</param>
    /// <param name="isChangeCamera">Sets the stage's camera to the two last vectors.</param>
    /// <param name="lastInfo">The record of the model that this one replaces.</param>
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

        void Load(UIModelInfo info) => ShowModel(info, modelInfo, modelParent, mouseSpinParent, callback);
    }

    /// <summary>The same for a window that needs a callback when the stage is loaded.</summary>
    /// <param name="bStageLoaded">Only replaces the model on <paramref name="lastInfo"/>'s stage, and only calls the last callback.</param>
    public static void CreateUIModel(
        string stageName, bool bStageLoaded, RoleModel modelInfo, UIModelInfo? lastInfo, RawImage? rwImage, Node? mouseSpinParent,
        Action<UIModelInfo>? stageLoadedAction, Action<UIModelInfo>? modelLoadedAction, Action<UIModelInfo>? modelLoadedAction2)
    {
        if (rwImage == null)
            return;
        if (bStageLoaded && lastInfo?.oRoot != null)
        {
            ShowModel(lastInfo, modelInfo, rwImage, mouseSpinParent, modelLoadedAction2);
            return;
        }

        CreateStage<UIModelInfo>(stageName, rwImage, ModelRenderType.RenderTexture, isChangeCamera: false, default, default, info =>
        {
            stageLoadedAction?.Invoke(info);
            ShowModel(info, modelInfo, rwImage, mouseSpinParent, modelLoadedAction);
        });
    }

    /// <summary>Shows a model on a stage in the world, in front of the main camera.</summary>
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

        void Load(UIModelInfo info) => ShowModel(info, modelInfo, modelParent, mouseSpinParent, callback);
    }

    /// <summary>Shows several models with their marks on one stage, at its nodes "flagPoint_1", "flagPoint_2" and so on.</summary>
    /// <param name="needBlack">Darkens the picture until they are loaded.</param>
    public static void CreateUIModels(
        string sceneModelName, RawImage? modelParent, RoleModel[] modelInfos, bool isChangeCamera = false, UIModelsInfo? lastInfo = null,
        Action<UIModelsInfo>? callback = null, Vector3 camPos = default, Vector3 camRotate = default, bool needBlack = false)
    {
        if (modelParent == null)
            return;
        if (needBlack)
            modelParent.Color = s_loadingColor;
        if (lastInfo?.oRoot != null)
            Load(lastInfo);
        else
            CreateStage<UIModelsInfo>(sceneModelName, modelParent, ModelRenderType.RenderTexture, isChangeCamera, camPos, camRotate, Load);

        void Load(UIModelsInfo info) => LoadModels(info, modelInfos, modelParent.Node, () =>
        {
            ShowPicture(info, modelParent);
            callback?.Invoke(info);
        });
    }

    /// <summary>Shows the role that is created or selected at the login, with the size and position for its job.</summary>
    /// <param name="modelInfo">The role's look; null shows the default one of the job.</param>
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

        void Load(UIModelInfo info) => ReplaceModel(info, look, mouseSpinParent, body =>
        {
            var stage = info.oRoot!.GetComponent<LoginStageParams>();
            if (stage != null && RoleCareer <= stage.InfoParams.Length)
            {
                body.LocalPosition = stage.InfoParams[RoleCareer - 1].ModelPosition;
                body.LocalEulerAngles = stage.InfoParams[RoleCareer - 1].ModelRotation;
            }

            body.LocalScale = s_loginScale;
            // Here the model raises its animation events, as in the world.
            SetEvents(body, on: true);
            var listener = body.GetOrAddComponent<CreateRoleFrameEvent>();
            (listener.career, listener.loginStageParams) = (RoleCareer, stage);
            callback?.Invoke(info);
        });
    }

    /// <summary>Loads a model that the caller places.</summary>
    /// <param name="camera">Is set to render only such models.</param>
    public static void LoadRoleModel(RoleModel modelInfo, Camera? camera, Action<Node> callback)
    {
        var info = new UIModelInfo { oRoot = new Node("body") };
        ReplaceModel(info, modelInfo, info.oRoot, body =>
        {
            body.SetParent(null, keepWorldPlacement: false);
            // The caller only knows the model, so a mark is destroyed with the holder.
            DestroyBody(info.oRoot);
            if (camera != null)
                camera.BaseMask = BodyMask;
            callback(body);
        });
    }

    /// <summary>Enlarges small beasts: the cameras for enemies are set up for people.</summary>
    public static void FillPicture(UIModelInfo info)
    {
        if (info.oModel.OrNull() is { } body && CGameObject.Measure(body) is { } shape)
            body.LocalScale = new(Math.Max(1, MinPictureHeight / (shape.Centre.Y + shape.Extents.Y)));
    }

    /// <summary>Destroys the model, or also stage, camera and texture.</summary>
    public static void DestroryUIModel(UIModelInfo? uInfo, bool entire)
    {
        if (uInfo == null)
            return;
        uInfo.PendingRequest = null;
        DestroyBody(uInfo.oModel);
        uInfo.Marks.ForEach(DestroyBody);
        uInfo.Marks.Clear();
        uInfo.oModel = null;
        if (uInfo is UIModelsInfo several)
        {
            Array.ForEach(several.oModels, DestroyBody);
            several.oModels = [];
        }

        if (entire)
            DestroyStage(uInfo);
    }

    /// <summary>Destroys everything, and clears the window's reference.</summary>
    public static void DestroyAndClear<T>(ref T? shown) where T : UIModelInfo
    {
        DestroryUIModel(shown, entire: true);
        shown = null;
    }

    /// <summary>Destroys everything.</summary>
    public static void DestroryAllModel(UIModelInfo? uInfo) => DestroryUIModel(uInfo, entire: true);

    /// <summary>Lets the player turn a model by dragging over a widget.</summary>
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

    private static void ShowModel(
        UIModelInfo info, RoleModel look, RawImage window, Node? mouseSpinParent, Action<UIModelInfo>? callback) =>
        ReplaceModel(info, look, window.Node, body =>
        {
            AddSpinWithMouse(mouseSpinParent, body);
            ShowPicture(info, window);
            callback?.Invoke(info);
        });

    /// <summary>Replaces the record's model. If the window has closed meanwhile, destroys everything of the record.</summary>
    /// <param name="window">The widget or window that shows the model.</param>
    private static void ReplaceModel(UIModelInfo info, RoleModel look, Node? window, Action<Node> callback)
    {
        DestroryUIModel(info, entire: false);
        LoadModel(info, look, window, request =>
        {
            info.oModel = request.fbxObj;
            PlaceModel(request, info, "FBX", "");
            callback(request.fbxObj!);
        });
    }

    private static void LoadModels(UIModelsInfo info, RoleModel[] looks, Node window, Action callback)
    {
        DestroryUIModel(info, entire: false);
        info.oModels = new Node?[looks.Length];
        object token = info.PendingRequest = new();
        int awaited = looks.Length;
        for (int i = 0; i < looks.Length; i++)
        {
            int index = i;
            LoadModel(info, looks[i], window, request =>
            {
                info.oModels[index] = request.fbxObj;
                PlaceModel(request, info, $"FBX_{index + 1}", $"flagPoint_{index + 1}");
                if (--awaited == 0)
                    callback();
            }, token);
        }
    }

    private static void LoadModel(
        UIModelInfo info, RoleModel look, Node? window, Action<AssembleRoleForCustom> callback, object? sharedToken = null)
    {
        var request = new AssembleRoleForCustom
        {
            strModel = look.modelId,
            path = look.path,
            sex = look.gender,
            weaponId = look.weapenModel,
            clothId = look.clothModel,
            isUnarmed = look.isUnarmed,
            weapenEff = look.weapenEff,
            clothEff = look.clothEff,
            markerId = look.markId,
            markLevel = look.markLevel,
            mNeedAssemble = look.needAssemble,
        };
        object token = info.PendingRequest = sharedToken ?? request;
        request.callFunc = _ =>
        {
            if (info.PendingRequest == token && info.oRoot != null && !IsClosed(window))
            {
                callback(request);
                return;
            }

            DestroyBody(request.fbxObj);
            DestroyBody(request.markerObj);
            if (info.PendingRequest == token)
                DestroryAllModel(info);
        };
        ModelLoader.LoadModelForCustom(request, bCacheObject: false);
    }

    private static void PlaceModel(AssembleRoleForCustom request, UIModelInfo info, string name, string pointName)
    {
        var body = request.fbxObj!;
        SetEvents(body, on: false);
        AssembleEffect(request, body);
        body.Name = name;
        body.AttachTo(info.oRoot);
        body.SetLayerRecursively(GameLayer.Layer_UIModel);
        Node? flag = pointName.Length > 0 ? info.oRoot!.FindChild(pointName) : null;
        if (flag != null)
            (body.LocalPosition, body.LocalRotation) = (flag.LocalPosition, flag.LocalRotation);
        if (request.markerObj.OrNull() is { } mark)
        {
            mark.SetParent(info.oRoot);
            if (flag != null)
            {
                mark.LocalPosition = flag.LocalPosition + s_markOffset;
                // A mark that stays in the request would follow the model.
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

    /// <summary>Whether the window has closed or shows another page. It requests the model again when it reopens.</summary>
    private static bool IsClosed(Node? node) => IsDestroying(node) || node!.GetComponentAbove<PanelLogic>() is { IsKeptHidden: true }
        || node.GetComponentAbove<Page>() is { } page && !page.Node.Active;

    /// <summary>Nodes below a destroyed one are only marked as destroyed at the end of the frame.</summary>
    private static bool IsDestroying(Node? node) => node == null || !ReferenceEquals(node.Parent, null) && IsDestroying(node.Parent);

    private static void DestroyBody(Node? body) => DestroyUtils.GameDestory(body, cacheObject: false, poolName: "");
}
