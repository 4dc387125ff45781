using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Resources;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Units;

public static partial class ModelUIFactory
{
    /// <summary>Finer pictures than this aren't worth it.</summary>
    private const float FinestScale = 2;

    /// <summary>Loads a stage below the world and lets its camera draw a picture for a window.</summary>
    /// <param name="rtWidth">The picture's width in the window; 0 for one of the size of the screen.</param>
    /// <param name="isChangeCamera">Puts the stage's camera where the two last vectors say.</param>
    public static void CreateUISceneModelWithRT<T>(
        string strFileName, Action<T>? callback, float rtWidth = 0, float rtheight = 0, bool isChangeCamera = false, Vector3 vCameraPos = default,
        Vector3 vCameraRot = default) where T : UIModelInfo, new() =>
        ResourceManagerEx.LoadRes(strFileName, args =>
        {
            if (CacheObjects.Instantiate(args[0]) is not { } stage)
                return;
            stage.Position = new(0, -GetCurRTYOffSet(), 0);
            var info = new T { oRoot = stage, camera = FindCamera(stage) };
            if (info.camera != null)
            {
                info.rtexture = MakePicture(rtWidth, rtheight);
                info.camera.Target = info.rtexture;
                if (isChangeCamera)
                    (info.camera.Node.LocalPosition, info.camera.Node.LocalEulerAngles) = (vCameraPos, vCameraRot);
            }
            callback?.Invoke(info);
        }, LoadedWeight.High, TYPERES.ETE_PREFAB);

    /// <summary>A stage may have a camera for each job, all switched off.</summary>
    [LiveResult]
    private static Camera? FindCamera(Node stage)
    {
        if (stage.GetComponentBelow<Camera>() is { } camera)
            return camera;
        var own = stage.FindRecursively("Camera" + ObjectManager.mRole?.job);
        if (own != null)
            own.Active = true;
        return own.OrNull()?.GetComponent<Camera>();
    }

    /// <summary>A picture of that shape, twice as fine if it isn't larger than the screen then.</summary>
    private static RenderTexture MakePicture(float width, float height)
    {
        if (width <= 0 || height <= 0)
            return new(Screen.Width, Screen.Height);
        float scale = Math.Min(FinestScale, Math.Min(Screen.Width / width, Screen.Height / height));
        return new((int)(width * scale), (int)(height * scale));
    }
}
