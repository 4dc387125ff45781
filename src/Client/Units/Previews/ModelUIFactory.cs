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

    /// <summary>Not used.</summary>
    CreateRole = 1,

    /// <summary>In the world, for the main camera.</summary>
    WithoutRT = 2,
}

/// <summary>
/// Shows models in windows. Keep the record that the callback gets, pass it again to replace the model, and pass it to
/// <see cref="DestroyAndClear{T}"/> when the window closes. Stages are in ModelUIFactory.Stages.cs.
/// </summary>
public static partial class ModelUIFactory
{
    private const int ModelMask = GameLayer.Mask_UIModel | GameLayer.Mask_AmbienceSphere | GameLayer.Mask_Effect;

    /// <summary>Smaller enemies are enlarged to this height, in metres.</summary>
    private const float MinPictureHeight = 1.9f;

    private static readonly Vector3 s_loginScale = new(1.5f);

    /// <summary>The fixed offset of a mark when several models share a stage: there is no room for it to follow.</summary>
    private static readonly Vector3 s_markOffset = new(-0.56f, 1.3f, 0);

    private static readonly Color s_loadingColor = Color.FromBytes(193, 201, 217);

    /// <summary>Shows a model in a picture of the window.</summary>
    /// <param name="sceneModelName">A stage below "Prefabs/LoginStageRole/".</param>
    /// <param name="mouseSpinParent">Dragging over it turns the model.</param>
    /// <param name="isChangeCamera">Sets the camera of a new stage to the last two vectors.</param>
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
    /// <param name="bStageLoaded">
    /// True if <paramref name="lastInfo"/> has a stage. Then only its model is replaced, and only <paramref name="modelLoadedAction2"/> is
    /// called.
    /// </param>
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

    /// <summary>Shows a model on a stage in the world, for the main camera.</summary>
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

    /// <summary>Shows the role that is created or selected at the login, at the position for its career.</summary>
    /// <param name="modelInfo">The role's model and clothes; null shows the default model of the career.</param>
    public static void CreateMainRoleUIModel(
        int RoleSex, int RoleCareer, Node? mouseSpinParent, UIModelInfo? lastInfo, RoleModel? modelInfo, Action<UIModelInfo>? callback)
    {
        if (TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(RoleCareer, RoleSex) is not { } career)
            return;
        var shownModel = modelInfo ?? new RoleModel { modelId = career.HighModel, gender = RoleSex, needAssemble = false };
        if (lastInfo?.oRoot != null)
            Load(lastInfo);
        else
            CreateUISceneModelWithoutRT(ResourceDefine.LoginStageModel + "LoginStageModel", Load);

        void Load(UIModelInfo info) => ReplaceModel(info, shownModel, mouseSpinParent, model =>
        {
            var stage = info.oRoot!.GetComponent<LoginStageParams>();
            if (stage != null && RoleCareer <= stage.InfoParams.Length)
            {
                model.LocalPosition = stage.InfoParams[RoleCareer - 1].ModelPosition;
                model.LocalEulerAngles = stage.InfoParams[RoleCareer - 1].ModelRotation;
            }

            model.LocalScale = s_loginScale;
            // Here the model raises its animation events, as in the world.
            SetEvents(model, on: true);
            var listener = model.GetOrAddComponent<CreateRoleFrameEvent>();
            (listener.career, listener.loginStageParams) = (RoleCareer, stage);
            callback?.Invoke(info);
        });
    }

    /// <summary>Loads a model that the caller places.</summary>
    /// <param name="camera">Is set up for models in windows.</param>
    public static void LoadRoleModel(RoleModel modelInfo, Camera? camera, Action<Node> callback)
    {
        var info = new UIModelInfo { oRoot = new Node("body") };
        ReplaceModel(info, modelInfo, info.oRoot, model =>
        {
            model.SetParent(null, keepWorldPlacement: false);
            // The caller only gets the model. Its mark stays below this node, and is destroyed with it.
            DestroyNode(info.oRoot);
            if (camera != null)
                camera.BaseMask = ModelMask;
            callback(model);
        });
    }

    /// <summary>Enlarges small beasts: the cameras for enemies are set up for people.</summary>
    public static void FillPicture(UIModelInfo info)
    {
        if (info.oModel.OrNull() is { } model && CGameObject.Measure(model) is { } shape)
            model.LocalScale = new(Math.Max(1, MinPictureHeight / (shape.Centre.Y + shape.Extents.Y)));
    }

    /// <summary>Destroys the model, or also its stage and texture.</summary>
    public static void DestroryUIModel(UIModelInfo? uInfo, bool entire)
    {
        if (uInfo == null)
            return;
        uInfo.PendingRequest = null;
        DestroyNode(uInfo.oModel);
        uInfo.Marks.ForEach(DestroyNode);
        uInfo.Marks.Clear();
        uInfo.oModel = null;
        if (uInfo is UIModelsInfo several)
        {
            Array.ForEach(several.oModels, DestroyNode);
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
        UIModelInfo info, RoleModel modelInfo, RawImage window, Node? mouseSpinParent, Action<UIModelInfo>? callback) =>
        ReplaceModel(info, modelInfo, window.Node, model =>
        {
            AddSpinWithMouse(mouseSpinParent, model);
            ShowPicture(info, window);
            callback?.Invoke(info);
        });

    /// <summary>Replaces the record's model. If the window has closed meanwhile, destroys everything of the record.</summary>
    private static void ReplaceModel(UIModelInfo info, RoleModel modelInfo, Node? window, Action<Node> callback)
    {
        DestroryUIModel(info, entire: false);
        LoadModel(info, modelInfo, window, request =>
        {
            info.oModel = request.fbxObj;
            PlaceModel(request, info, "FBX", "");
            callback(request.fbxObj!);
        });
    }

    private static void LoadModels(UIModelsInfo info, RoleModel[] modelInfos, Node window, Action callback)
    {
        DestroryUIModel(info, entire: false);
        info.oModels = new Node?[modelInfos.Length];
        object token = info.PendingRequest = new();
        int awaited = modelInfos.Length;
        for (int i = 0; i < modelInfos.Length; i++)
        {
            int index = i;
            LoadModel(info, modelInfos[i], window, request =>
            {
                info.oModels[index] = request.fbxObj;
                PlaceModel(request, info, $"FBX_{index + 1}", $"flagPoint_{index + 1}");
                if (--awaited == 0)
                    callback();
            }, token);
        }
    }

    private static void LoadModel(
        UIModelInfo info, RoleModel modelInfo, Node? window, Action<AssembleRoleForCustom> callback, object? sharedToken = null)
    {
        var request = new AssembleRoleForCustom
        {
            strModel = modelInfo.modelId,
            path = modelInfo.path,
            sex = modelInfo.gender,
            weaponId = modelInfo.weapenModel,
            clothId = modelInfo.clothModel,
            isUnarmed = modelInfo.isUnarmed,
            weapenEff = modelInfo.weapenEff,
            clothEff = modelInfo.clothEff,
            markerId = modelInfo.markId,
            markLevel = modelInfo.markLevel,
            mNeedAssemble = modelInfo.needAssemble,
        };
        object token = info.PendingRequest = sharedToken ?? request;
        request.callFunc = _ =>
        {
            if (info.PendingRequest == token && info.oRoot != null && !IsClosed(window))
            {
                callback(request);
                return;
            }

            DestroyNode(request.fbxObj);
            DestroyNode(request.markerObj);
            if (info.PendingRequest == token)
                DestroryAllModel(info);
        };
        ModelLoader.LoadModelForCustom(request, bCacheObject: false);
    }

    private static void PlaceModel(AssembleRoleForCustom request, UIModelInfo info, string name, string pointName)
    {
        var model = request.fbxObj!;
        SetEvents(model, on: false);
        AssembleEffect(request, model);
        model.Name = name;
        model.AttachTo(info.oRoot);
        model.SetLayerRecursively(GameLayer.Layer_UIModel);
        Node? flag = pointName.Length > 0 ? info.oRoot!.FindChild(pointName) : null;
        if (flag != null)
            (model.LocalPosition, model.LocalRotation) = (flag.LocalPosition, flag.LocalRotation);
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
            info.camera.BaseMask |= ModelMask;
    }

    private static void AssembleEffect(AssembleRoleForCustom request, Node model)
    {
        if (request.weapenEff.Length > 0)
            EffectControl.PlayAttachPointEffect(request.weapenEff, model, AttachmentPoint.Slot.None, null, null);
        if (request.clothEff.Length == 0)
            return;
        EffectControl.PlayAttachPointEffect(request.clothEff, model, AttachmentPoint.Slot.LeftShoulders, null, null);
        EffectControl.PlayAttachPointEffect(request.clothEff, model, AttachmentPoint.Slot.RightShoulders, null, null);
    }

    private static void SetEvents(Node model, bool on)
    {
        var animators = new List<Animator>();
        model.GetComponentsBelow(animators, includeInactive: true);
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

    private static void DestroyNode(Node? node) => DestroyUtils.GameDestory(node, cacheObject: false, poolName: "");
}
