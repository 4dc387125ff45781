using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>After-images: tinted copies of a body, frozen in its current pose, which fade.</summary>
internal static class BodyCopy
{
    private const float Opacity = 0.5f;

    /// <summary>Null for a hidden part of the body.</summary>
    /// <param name="parent">The copy moves with this node; null leaves it where it is.</param>
    /// <param name="sideOffset">Distance to the parent's right in metres.</param>
    [LiveResult]
    public static MeshRenderer? Make(SkinnedMeshRenderer body, Color tint, Node? parent, float sideOffset, float scale)
    {
        if (body == null || !body.Enabled || !body.Node.ActiveInTree || body.Mesh == null)
            return null;
        var node = new Node(nameof(BodyCopy)) { Layer = GameLayer.Layer_Player };
        var copy = node.AddComponent<MeshRenderer>();
        (copy.Mesh, copy.Material) =
            (body.FreezePose(), new Material("Vururodidi/Transparent/Diffuse") { Color = tint.WithAlpha(Opacity) });
        (copy.CastsShadows, copy.ReceivesShadows) = (false, false);

        var position = body.Node.Position;
        if (parent != null)
        {
            position += parent.Right * sideOffset;
            node.SetParent(parent);
        }

        node.LocalScale = body.Node.WorldScale * scale;
        (node.Position, node.Rotation) = (position, body.Node.Rotation);
        return copy;
    }

    /// <summary>The side offset of a copy: right and left in turn, each pair further out.</summary>
    /// <param name="number">From 1.</param>
    public static float SideOffset(int number, float step) => step * (number % 2 == 1 ? number : 1 - number);

    /// <param name="remaining">The remaining part of its life, 0 to 1.</param>
    public static void Fade(Material material, double remaining) =>
        material.Color = material.Color.WithAlpha((float)Math.Sin(remaining * Math.PI / 2) * Opacity);

    public static void End(Node? node, Mesh? mesh)
    {
        if (node != null)
            node.DestroyNow();
        if (mesh != null)
            mesh.Release();
    }
}
