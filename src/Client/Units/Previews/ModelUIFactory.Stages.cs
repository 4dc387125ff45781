using System.Numerics;
using System.Runtime.CompilerServices;
using Orrin.Client.Resources;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Units;

/// <summary>A stage has a camera, light, and points where bodies stand.</summary>
public static partial class ModelUIFactory
{
    private const float FirstDepth = 1000;
    private const float DepthAfterLast = 500;
    private const float LastDepth = 10000;
    private const float Apart = 20;

    /// <summary>Serves windows that have no stage of their own.</summary>
    private const string CommonStage = ResourceDefine.LoginStageModel + "RenderTextureModel";

    private static float s_depth = FirstDepth;

    /// <summary>A picture of a window shows one stage.</summary>
    private static readonly ConditionalWeakTable<RawImage, StageOrder> s_orders = [];

    private sealed class StageOrder
    {
        public int Number { get; set; }

        public UIModelInfo? Stage { get; set; }
    }

    /// <summary>How deep below the world the next stage stands.</summary>
    public static float GetCurRTYOffSet()
    {
        float depth = s_depth;
        s_depth = depth >= LastDepth ? DepthAfterLast : depth + Apart;
        return depth;
    }

    /// <summary>Makes a stage in the world, before the main camera.</summary>
    public static void CreateUISceneModelWithoutRT(string strFileName, Action<UIModelInfo>? callback) =>
        LoadStage(strFileName,
            stage => callback?.Invoke(new() { oRoot = stage, camera = World.Current.FindByTag("MainCamera")?.GetComponent<Camera>() }));

    /// <summary>Makes a stage far below the world, with a picture of it.</summary>
    /// <param name="rtWidth">Of the widget that shows the picture; 0 for the screen's.</param>
    /// <param name="isChangeCamera">Puts the stage's camera where the two vectors say; angles are in degrees.</param>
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

    /// <summary>Twice as fine as the widget's units, but never finer than the screen.</summary>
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
        // A window that asks again before the first stage has come never hears of that one.
        var order = s_orders.GetOrCreateValue(window);
        int number = ++order.Number;
        if (type == ModelRenderType.RenderTexture && window.Texture == null && window.Color == Color.White)
            window.Color = Color.Clear;

        string file = ResourceDefine.LoginStageModel + name;
        var size = window.Node.Area.OrNull()?.Rect.Size ?? Vector2.Zero;
        if (type == ModelRenderType.RenderTexture)
            CreateUISceneModelWithRT<T>(file, Answer, size.X, size.Y, isChangeCamera, camPos, camRotate);
        else
            CreateUISceneModelWithoutRT(file, stage => Answer(new() { oRoot = stage.oRoot, camera = stage.camera }));

        void Answer(T info)
        {
            if (window == null || IsAway(window.Node) || order.Number != number)
            {
                DropStage(info);
                return;
            }
            if (order.Stage is { } before && before != info)
                DestroryAllModel(before);
            order.Stage = info;
            callback(info);
        }
    }

    private static void LoadStage(string file, Action<Node> callback)
    {
        string known = BundleManager.IsContainAsset(AssetNames.Normalize(file + ".prefab")) ? file : CommonStage;
        ResourceManagerEx.LoadRes(known, loaded =>
        {
            if (CacheObjects.Instantiate(loaded[0]) is { } stage)
                callback(stage);
        }, LoadedWeight.High, TYPERES.ETE_PREFAB);
    }

    /// <summary>The stage's own, or the one for the career of the player's role.</summary>
    private static Camera FindCamera(Node stage)
    {
        if (stage.GetComponentBelow<Camera>() is { } camera)
            return camera;
        var node = stage.FindBelow($"Camera{ObjectManager.mRole?.job}").OrNull() ?? new Node("Camera", stage);
        node.Active = true;
        return node.GetOrAddComponent<Camera>();
    }

    private static void DropStage(UIModelInfo info)
    {
        if (info.rtexture != null && info.camera != null)
            info.camera.Target = null;
        // Without its picture, the widget would be a white sheet.
        if (info.Window != null && info.Window.Texture == info.rtexture)
            info.Window.Color = Color.Clear;
        info.rtexture.OrNull()?.Release();
        DropBody(info.oRoot);
        (info.oRoot, info.camera, info.rtexture, info.material) = (null, null, null, null);
    }
}
