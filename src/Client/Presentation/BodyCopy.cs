using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>A frozen, tinted copy of a body in its present pose, and how it fades.</summary>
internal static class BodyCopy
{
    private const float Opacity = 0.5f;

    /// <summary>Null for a part of the body that doesn't show.</summary>
    /// <param name="beside">Whom the copy stays with; null leaves it behind.</param>
    /// <param name="sideways">How far it stands to his right.</param>
    [LiveResult]
    public static MeshRenderer? Make(SkinnedMeshRenderer body, Color tint, Node? beside, float sideways, float scale)
    {
        if (body == null || !body.Enabled || !body.Node.ActiveInTree || body.Mesh == null)
            return null;
        var shape = new Node(nameof(BodyCopy)) { Layer = GameLayer.Layer_Player };
        var copy = shape.AddComponent<MeshRenderer>();
        (copy.Mesh, copy.Material) =
            (body.FreezePose(), new Material("Vururodidi/Transparent/Diffuse") { Color = tint.WithAlpha(Opacity) });
        (copy.CastsShadows, copy.ReceivesShadows) = (false, false);

        var place = body.Node.Position;
        if (beside != null)
        {
            place += beside.Right * sideways;
            shape.SetParent(beside);
        }

        shape.LocalScale = body.Node.WorldScale * scale;
        (shape.Position, shape.Rotation) = (place, body.Node.Rotation);
        return copy;
    }

    /// <summary>Copies stand to both sides in turn, ever further.</summary>
    /// <param name="number">From 1.</param>
    public static float Sideways(int number, float step) => step * (number % 2 == 1 ? number : 1 - number);

    /// <param name="left">The part of its life that is left.</param>
    public static void Fade(Material material, double left) =>
        material.Color = material.Color.WithAlpha((float)Math.Sin(left * Math.PI / 2) * Opacity);

    public static void End(Node? shape, Mesh? mesh)
    {
        if (shape != null)
            shape.DestroyNow();
        if (mesh != null)
            mesh.Release();
    }
}
