using System.IO;
using System.Numerics;
using Orrin.Engine;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Util;

/// <summary>Particles between window and world, and pictures of the screen.</summary>
public static partial class UtilTools
{
    public delegate void OnWaitFrame();

    public delegate void OnCapture(Texture picture);

    /// <summary>Stops and hides all particles of a node and below it.</summary>
    public static void HideParticles(Node node) => Unbuilt.Here();

    /// <summary>Scales the particles of a node for a window; a second call changes nothing.</summary>
    public static void AdjustParticlesToUI(Node? node) => Unbuilt.Here();

    /// <summary>Takes <see cref="AdjustParticlesToUI"/> back for a node and below it.</summary>
    public static void AdjustParticlesToWorld(Node node) => Unbuilt.Here();

    /// <summary>The height to stand at, or 0 where there is no ground.</summary>
    public static float GetGroundHeightAt(Vector3 target) => Unbuilt.Here(0f);

    /// <summary>A plain shape: 0 is a cube, 1 a sphere, 2 a quad.</summary>
    public static Node CreateCube(Vector3 position, int kind)
    {
        MeshRenderer renderer = new Node("shape") { LocalPosition = position }.AddComponent<MeshRenderer>();
        renderer.Mesh = kind switch { 1 => MeshShapes.Sphere, 2 => MeshShapes.Quad, _ => MeshShapes.Cube };
        renderer.Material = new Material("Vururodidi/Diffuse");
        return renderer.Node;
    }

    /// <summary>A routine that calls back when the picture is finished.</summary>
    public static IEnumerator<Wait?> WaitForEndOfFrame(OnWaitFrame? callback)
    {
        yield return Yielders.EndOfFrame;
        callback?.Invoke();
    }

    /// <summary>A routine that calls back with a part of the finished picture, in pixels from the lower left.</summary>
    public static IEnumerator<Wait?> CaptureScreenshot(Rect rect, OnCapture? callback)
    {
        yield return Yielders.EndOfFrame;
        callback?.Invoke(Unbuilt.Here(new Texture((int)rect.Width, (int)rect.Height)));
    }

    /// <summary>Writes a picture as PNG.</summary>
    public static void SaveScreenShot(string path, Texture texture) => File.WriteAllBytes(path, texture.EncodePng());
}
