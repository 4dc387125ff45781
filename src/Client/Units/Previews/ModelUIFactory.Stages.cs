using System.Numerics;
using System.Runtime.CompilerServices;
using Orrin.Client.Resources;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Units;

/// <summary>Stages: small scenes for the models of windows.</summary>
public static partial class ModelUIFactory
{
    private const float FirstDepth = 1000;
    private const float MaxDepth = 10000;

    /// <summary>The depth after <see cref="MaxDepth"/>.</summary>
    private const float RestartDepth = 500;

    private const float DepthStep = 20;

    /// <summary>For windows without a stage of their own.</summary>
    private const string DefaultStage = ResourceDefine.LoginStageModel + "RenderTextureModel";

    private static float s_depth = FirstDepth;

    /// <summary>The last stage request of each picture. A picture shows only one stage.</summary>
    private static readonly ConditionalWeakTable<RawImage, StageRequest> s_stageRequests = [];

    private sealed class StageRequest
    {
        public int Number { get; set; }

        public UIModelInfo? Stage { get; set; }
    }

    /// <summary>Returns the depth below the world for the next stage.</summary>
    public static float GetCurRTYOffSet()
    {
        float depth = s_depth;
        s_depth = depth >= MaxDepth ? RestartDepth : depth + DepthStep;
        return depth;
    }

    /// <summary>Loads a stage into the world, for the main camera.</summary>
    public static void CreateUISceneModelWithoutRT(string strFileName, Action<UIModelInfo>? callback) =>
        LoadStage(strFileName,
            stage => callback?.Invoke(new() { oRoot = stage, camera = World.Current.FindByTag("MainCamera")?.GetComponent<Camera>() }));

    /// <summary>Loads a stage far below the world, and renders it to a texture.</summary>
    /// <param name="rtWidth">The size of the widget that shows the picture; 0 for the screen's.</param>
    /// <param name="isChangeCamera">Sets the stage's camera to the two vectors; angles are in degrees.</param>
    public static void CreateUISceneModelWithRT<T>(
        string strFileName, Action<T>? callback, float rtWidth, float rtheight, bool isChangeCamera, Vector3 vCameraPos, Vector3 vCameraRot)
        where T : UIModelInfo, new() => LoadStage(strFileName, stage =>
        {
            stage.Position = new(0, -GetCurRTYOffSet(), 0);
            var camera = FindCamera(stage);
            if (isChangeCamera)
                (camera.Node.LocalPosition, camera.Node.EulerAngles) = (vCameraPos, vCameraRot);
            var (width, height) = GetPictureSize(rtWidth, rtheight, Screen.Width, Screen.Height);
            camera.Target = new RenderTexture(width, height) { Samples = 4 };
            callback?.Invoke(new() { oRoot = stage, camera = camera, rtexture = camera.Target });
        });

    /// <summary>The texture's size: two pixels per unit of the widget, but at most the screen's resolution.</summary>
    public static (int Width, int Height) GetPictureSize(float width, float height, int screenWidth, int screenHeight)
    {
        if (width <= 0 || height <= 0)
            return (screenWidth, screenHeight);
        float scale = Math.Min(2, Math.Min(screenWidth / width, screenHeight / height));
        return (Math.Max(1, (int)(width * scale)), Math.Max(1, (int)(height * scale)));
    }

    private static void CreateStage<T>(
        string name, RawImage window, ModelRenderType type, bool isChangeCamera, Vector3 camPos, Vector3 camRotate, Action<T> callback)
        where T : UIModelInfo, new()
    {
        // A new request for the same picture replaces a pending one.
        var request = s_stageRequests.GetOrCreateValue(window);
        int number = ++request.Number;
        if (type == ModelRenderType.RenderTexture && window.Texture == null && window.Color == Color.White)
            window.Color = Color.Clear;

        string file = ResourceDefine.LoginStageModel + name;
        var size = window.Node.Area.OrNull()?.Rect.Size ?? Vector2.Zero;
        if (type == ModelRenderType.RenderTexture)
            CreateUISceneModelWithRT<T>(file, OnStageLoaded, size.X, size.Y, isChangeCamera, camPos, camRotate);
        else
            CreateUISceneModelWithoutRT(file, stage => OnStageLoaded(new() { oRoot = stage.oRoot, camera = stage.camera }));

        void OnStageLoaded(T info)
        {
            if (window == null || IsClosed(window.Node) || request.Number != number)
            {
                DestroyStage(info);
                return;
            }
            if (request.Stage is { } before && before != info)
                DestroryAllModel(before);
            request.Stage = info;
            callback(info);
        }
    }

    private static void LoadStage(string file, Action<Node> callback)
    {
        string known = BundleManager.IsContainAsset(AssetNames.Normalize(file + ".prefab")) ? file : DefaultStage;
        ResourceManagerEx.LoadRes(known, loaded =>
        {
            if (CacheObjects.Instantiate(loaded[0]) is { } stage)
                callback(stage);
        }, LoadedWeight.High, TYPERES.ETE_PREFAB);
    }

    /// <summary>Stages have one camera, one for each career, or none.</summary>
    private static Camera FindCamera(Node stage)
    {
        if (stage.GetComponentBelow<Camera>() is { } camera)
            return camera;
        var node = stage.FindBelow($"Camera{ObjectManager.mRole?.job}").OrNull() ?? new Node("Camera", stage);
        node.Active = true;
        return node.GetOrAddComponent<Camera>();
    }

    private static void DestroyStage(UIModelInfo info)
    {
        if (info.rtexture != null && info.camera != null)
            info.camera.Target = null;
        // A widget without a texture would be white.
        if (info.Window != null && info.Window.Texture == info.rtexture)
            info.Window.Color = Color.Clear;
        info.rtexture.OrNull()?.Release();
        DestroyNode(info.oRoot);
        (info.oRoot, info.camera, info.rtexture, info.material) = (null, null, null, null);
    }
}
