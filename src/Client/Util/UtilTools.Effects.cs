using System.IO;
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Drawing.Effects;

namespace Orrin.Client.Util;

/// <summary>Particles in windows, the height of the ground, simple shapes and screenshots.</summary>
public static partial class UtilTools
{
    public delegate void OnWaitFrame();

    public delegate void OnCapture(Texture picture);

    /// <summary>Stops and hides all particles of a node and below it.</summary>
    public static void HideParticles(Node node)
    {
        foreach (var particles in ParticlesBelow(node, includeInactive: true))
        {
            particles.Stop();
            particles.Enabled = false;
        }
    }

    /// <summary>Scales the particles of a node for a window. A second call changes nothing.</summary>
    public static void AdjustParticlesToUI(Node? node)
    {
        if (node == null || node.Layer == GameLayer.Layer_UIEffect || node.GetComponent<ParticleSystem>() is not { } particles)
            return;
        float scale = ScaleOf(node);
        Scale(particles, scale, (int)(scale * particles.MaxCount));
        node.Layer = GameLayer.Layer_UIEffect;
    }

    /// <summary>
    /// Undoes the scaling by <see cref="AdjustParticlesToUI"/> on a node and below it, except on inactive nodes. The layers stay.
    /// </summary>
    public static void AdjustParticlesToWorld(Node node)
    {
        foreach (var particles in ParticlesBelow(node))
        {
            if (particles.Node.Layer != GameLayer.Layer_UIEffect || ScaleOf(particles.Node) is not (> 0 and var scale))
                continue;
            Scale(particles, 1 / scale, (int)MathF.Ceiling(particles.MaxCount / scale));
            particles.Node.Active = true;
        }
    }

    /// <summary>The height of the ground plus a small margin. The result is 0 without ground, and where the ground's height is 0.</summary>
    public static float GetGroundHeightAt(Vector3 target)
    {
        const float Margin = 0.2f;
        float height = GameScene.mainScene?.SampleHeight(target, interpolation: true) ?? 0;
        return height == 0 ? 0 : height + Margin;
    }

    /// <summary>A plain shape: 0 is a cube, 1 a sphere, 2 a quad.</summary>
    public static Node CreateCube(Vector3 position, int kind)
    {
        MeshRenderer renderer = new Node("shape") { LocalPosition = position }.AddComponent<MeshRenderer>();
        renderer.Mesh = kind switch { 1 => MeshShapes.Sphere, 2 => MeshShapes.Quad, _ => MeshShapes.Cube };
        renderer.Material = new Material("Vururodidi/Diffuse");
        return renderer.Node;
    }

    /// <summary>A routine that calls back when the frame has been drawn.</summary>
    public static IEnumerator<Wait?> WaitForEndOfFrame(OnWaitFrame? callback)
    {
        yield return Yielders.EndOfFrame;
        callback?.Invoke();
    }

    /// <summary>A routine that calls back with a picture of a part of the drawn frame, in pixels from the lower left.</summary>
    public static IEnumerator<Wait?> CaptureScreenshot(Rect rect, OnCapture? callback)
    {
        yield return Yielders.EndOfFrame;
        callback?.Invoke(Pictures.CaptureScreen(rect));
    }

    public static void SaveScreenShot(string path, Texture texture) => File.WriteAllBytes(path, texture.EncodePng());

    private static List<ParticleSystem> ParticlesBelow(Node node, bool includeInactive = false)
    {
        var found = new List<ParticleSystem>();
        node.GetComponentsBelow(found, includeInactive);
        return found;
    }

    private static float ScaleOf(Node node) => MathF.Abs(node.WorldMatrix.M11);

    private static void Scale(ParticleSystem particles, float scale, int maxCount)
    {
        particles.StartSize *= scale;
        particles.StartSpeed *= scale;
        particles.LargestSize *= scale;
        particles.MaxCount = maxCount;
    }
}
