using System.Numerics;

namespace Orrin.Client.Scene.Grass;

/// <summary>How a kind of plant is drawn.</summary>
public enum DetailRenderMode
{
    /// <summary>Faces the viewer.</summary>
    kDetailBillboard = 0,
    kDetailQuad = 1,
    kDetailMeshLit = 2,
    kDetailRenderModeCount = 3,
}

/// <summary>One kind of plant: its picture in the atlas, its sizes and its colours.</summary>
public sealed class KDetailPrototype
{
    public int index = -1;
    public string path = "";
    public float minWidth = 1;
    public float maxWidth = 2;
    public float minHeight = 1;
    public float maxHeight = 2;

    /// <summary>How quickly size and colour change over the ground.</summary>
    public float noiseSpread = 10;
    public float bendFactor = 1;
    public Color healthyColor = Color.White;
    public Color dryColor = Color.White;
    public float lightmapFactor = 1;
    public DetailRenderMode renderMode;

    /// <summary>Not 0 for plants with a mesh of their own, which aren't drawn.</summary>
    public int usePrototypeMesh;

    /// <summary>Its part of the atlas, 0 to 1.</summary>
    public Rect rect;

    /// <summary>The corners of a plant of width and height 1, relative to its ground point.</summary>
    internal static readonly Vector2[] Corners = [new(-0.5f, 0), new(-0.5f, 1), new(0.5f, 1), new(0.5f, 0)];

    /// <summary>A corner of the picture in the atlas.</summary>
    public Vector2 GetUv(int corner)
    {
        const float Inset = 0.01f;
        var position = new Vector2(Corners[corner].X + 0.5f, Corners[corner].Y);
        return new Vector2(rect.X, rect.Y) + position * (rect.Size - new Vector2(Inset));
    }
}
