using System.Linq;
using System.Numerics;
using System.Threading.Tasks;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Scenes;

/// <summary>
/// The ground of a scene. Its landforms together are one function of the place; it is sampled at the corners of the ground's triangles, so
/// that whatever stands or walks on it stands on what one sees.
/// </summary>
internal sealed class Land
{
    public const float Size = 480;

    /// <summary>Distance of the mesh's corners.</summary>
    public const float Step = 2;

    /// <summary>Corners beyond the edge, for smooth light there.</summary>
    private const int Margin = 2;
    private const int Side = (int)(Size / Step) + 1 + 2 * Margin;

    private readonly List<Landform> _forms;
    private readonly float _base;
    private readonly float[] _heights = new float[Side * Side];

    public Land(float baseHeight, float water, List<Landform> forms)
    {
        (_base, Water, _forms) = (baseHeight, water, forms);
        for (int i = 0; i < forms.Count; i++)
        {
            int before = i;
            forms[i].Settle(place => Shape(place, before));
        }
        Parallel.For(0, Side, row =>
        {
            for (int column = 0; column < Side; column++)
                _heights[row * Side + column] = Shape(PlaceOf(column, row), forms.Count);
        });
    }

    public float Water { get; }

    /// <summary>The height of the visible ground.</summary>
    public float Height(float x, float z)
    {
        float u = Math.Clamp((x + Size / 2) / Step + Margin, 0, Side - 1.001f),
            v = Math.Clamp((z + Size / 2) / Step + Margin, 0, Side - 1.001f);
        var (column, row) = ((int)u, (int)v);
        var (right, up) = (u - column, v - row);
        int at = row * Side + column;
        float low = _heights[at], high = _heights[at + Side + 1];
        // The triangles meet along the diagonal from the low to the high corner.
        return up > right
            ? low + (_heights[at + Side] - low) * up + (high - _heights[at + Side]) * right
            : low + (_heights[at + 1] - low) * right + (high - _heights[at + 1]) * up;
    }

    public float Height(Vector2 place) => Height(place.X, place.Y);

    /// <summary>The place under a pixel of a picture of the whole ground. Its first row lies at the lowest z.</summary>
    public static Vector2 PlaceOf(int column, int row, int size) =>
        (new Vector2(column + 0.5f, row + 0.5f) / size - new Vector2(0.5f)) * Size;

    /// <summary>0 on level ground, 1 on a wall.</summary>
    public float Steepness(Vector2 place)
    {
        float x = Height(place.X + 1.5f, place.Y) - Height(place.X - 1.5f, place.Y),
            z = Height(place.X, place.Y + 1.5f) - Height(place.X, place.Y - 1.5f);
        return 1 - 3 / MathF.Sqrt(x * x + z * z + 9);
    }

    /// <summary>How much roads and places where people live cover.</summary>
    public float Openness(Vector2 place) => _forms.Where(form => form.IsOpen).Select(form => form.Cover(place)).DefaultIfEmpty(0).Max();

    /// <summary>How much each of four ground textures shows.</summary>
    public Vector4 Paint(Vector2 place, int steepTexture, int shoreTexture)
    {
        var paint = new Vector4(1, 0, 0, 0);
        float rough = Curves.Noise(new(place * 0.11f, 2)) * 0.6f + Curves.Noise(new(place * 0.35f, 5)) * 0.4f;
        paint = Cover(paint, shoreTexture, 1 - Curves.Smooth(0.15f, 0.75f, Height(place) - Water + rough * 0.35f));
        foreach (var form in _forms)
            if (form.Texture >= 0)
                paint = Cover(paint, form.Texture, form.Cover(place));
        return Cover(paint, steepTexture, Curves.Smooth(0.36f, 0.46f, Steepness(place) + rough * 0.3f));
    }

    private static Vector4 Cover(Vector4 paint, int texture, float part)
    {
        var own = Vector4.Zero;
        own[texture] = 1;
        return Vector4.Lerp(paint, own, part);
    }

    private static Vector2 PlaceOf(int column, int row) => new((column - Margin) * Step - Size / 2, (row - Margin) * Step - Size / 2);

    private float Shape(Vector2 place, int forms)
    {
        float height = _base;
        for (int i = 0; i < forms; i++)
            height = _forms[i].Shape(place, height);
        return height;
    }
}
