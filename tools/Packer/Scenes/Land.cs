using System.Linq;
using System.Numerics;
using System.Threading.Tasks;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Scenes;

/// <summary>
/// The ground of a scene. The landforms define a height for each position; it is sampled at the vertices of the ground's mesh, so that
/// things and units stand on the visible ground.
/// </summary>
internal sealed class Land
{
    public const float Size = 480;

    /// <summary>The distance between the mesh's vertices.</summary>
    public const float Step = 2;

    /// <summary>The number of samples beyond the edge, for smooth normals there.</summary>
    private const int Margin = 2;
    private const int SamplesPerSide = (int)(Size / Step) + 1 + 2 * Margin;

    private readonly List<Landform> _forms;
    private readonly float _baseHeight;
    private readonly float[] _heights = new float[SamplesPerSide * SamplesPerSide];

    public Land(float baseHeight, float water, List<Landform> forms)
    {
        (_baseHeight, Water, _forms) = (baseHeight, water, forms);
        for (int i = 0; i < forms.Count; i++)
        {
            int formsBefore = i;
            forms[i].Prepare(position => Shape(position, formsBefore));
        }
        Parallel.For(0, SamplesPerSide, row =>
        {
            for (int column = 0; column < SamplesPerSide; column++)
                _heights[row * SamplesPerSide + column] = Shape(PositionOf(column, row), forms.Count);
        });
    }

    public float Water { get; }

    /// <summary>The height of the visible ground.</summary>
    public float Height(float x, float z)
    {
        float u = Math.Clamp((x + Size / 2) / Step + Margin, 0, SamplesPerSide - 1.001f),
            v = Math.Clamp((z + Size / 2) / Step + Margin, 0, SamplesPerSide - 1.001f);
        var (column, row) = ((int)u, (int)v);
        var (right, up) = (u - column, v - row);
        int index = row * SamplesPerSide + column;
        float low = _heights[index], high = _heights[index + SamplesPerSide + 1];
        // The triangles meet along the diagonal from the smallest to the greatest x and z.
        return up > right
            ? low + (_heights[index + SamplesPerSide] - low) * up + (high - _heights[index + SamplesPerSide]) * right
            : low + (_heights[index + 1] - low) * right + (high - _heights[index + 1]) * up;
    }

    public float Height(Vector2 position) => Height(position.X, position.Y);

    /// <summary>The position of a pixel in a picture of the whole ground. The first row lies at the lowest z.</summary>
    public static Vector2 PositionOf(int column, int row, int size) =>
        (new Vector2(column + 0.5f, row + 0.5f) / size - new Vector2(0.5f)) * Size;

    /// <summary>From 0 on level ground to almost 1 on a high wall.</summary>
    public float Steepness(Vector2 position)
    {
        float x = Height(position.X + 1.5f, position.Y) - Height(position.X - 1.5f, position.Y),
            z = Height(position.X, position.Y + 1.5f) - Height(position.X, position.Y - 1.5f);
        return 1 - 3 / MathF.Sqrt(x * x + z * z + 9);
    }

    /// <summary>How much roads and open places cover a position, 0 to 1.</summary>
    public float Openness(Vector2 position) =>
        _forms.Where(form => form.IsOpen).Select(form => form.Cover(position)).DefaultIfEmpty(0).Max();

    /// <summary>The weights of the four ground textures.</summary>
    public Vector4 Paint(Vector2 position, int steepTexture, int shoreTexture)
    {
        var weights = new Vector4(1, 0, 0, 0);
        float rough = Curves.Noise(new(position * 0.11f, 2)) * 0.6f + Curves.Noise(new(position * 0.35f, 5)) * 0.4f;
        weights = Cover(weights, shoreTexture, 1 - Curves.Smooth(0.15f, 0.75f, Height(position) - Water + rough * 0.35f));
        foreach (var form in _forms)
            if (form.Texture >= 0)
                weights = Cover(weights, form.Texture, form.Cover(position));
        return Cover(weights, steepTexture, Curves.Smooth(0.36f, 0.46f, Steepness(position) + rough * 0.3f));
    }

    private static Vector4 Cover(Vector4 weights, int texture, float share)
    {
        var covered = Vector4.Zero;
        covered[texture] = 1;
        return Vector4.Lerp(weights, covered, share);
    }

    private static Vector2 PositionOf(int column, int row) => new((column - Margin) * Step - Size / 2, (row - Margin) * Step - Size / 2);

    private float Shape(Vector2 position, int forms)
    {
        float height = _baseHeight;
        for (int i = 0; i < forms; i++)
            height = _forms[i].Shape(position, height);
        return height;
    }
}
