using System.Numerics;
using System.Threading.Tasks;
using Orrin.Engine;
using SkiaSharp;

namespace Orrin.Packer.Scenery;

/// <summary>Paints textures pixel by pixel, and makes noise for them that repeats without a seam.</summary>
internal static class Grain
{
    /// <summary>Value noise from 0 to 1. It repeats after the given number of cells.</summary>
    public static float Noise(float x, float y, int columns, int rows, int seed = 0)
    {
        var (left, low) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        var (u, v) = (SmoothStep(x - left), SmoothStep(y - low));
        float At(int column, int row) => Hash(Wrap(left + column, columns), Wrap(low + row, rows), seed);
        return float.Lerp(float.Lerp(At(0, 0), At(1, 0), u), float.Lerp(At(0, 1), At(1, 1), u), v);
    }

    /// <summary>Fractal noise from 0 to 1. It repeats when u or v reaches 1.</summary>
    public static float Cloud(float u, float v, int cells, int layers = 4, int seed = 0, int? rows = null)
    {
        float sum = 0, weight = 0.5f, total = 0;
        for (int layer = 0; layer < layers; layer++, weight /= 2)
        {
            var (columns, cellRows) = (cells << layer, (rows ?? cells) << layer);
            sum += Noise(u * columns, v * cellRows, columns, cellRows, seed + layer) * weight;
            total += weight;
        }
        return sum / total;
    }

    /// <summary>
    /// Worley noise with one random point in each cell: the distances to the nearest and the next point, in cells, and a random number for
    /// the nearest one. It repeats when u or v reaches 1.
    /// </summary>
    public static (float Nearest, float Next, float Random) Stones(float u, float v, int columns, int rows, int seed = 0)
    {
        float x = u * columns, y = v * rows, nearest = 9, next = 9, random = 0;
        var (column, row) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        for (int i = -1; i <= 1; i++)
            for (int j = -1; j <= 1; j++)
            {
                var (cellX, cellY) = (Wrap(column + i, columns), Wrap(row + j, rows));
                float distance = Vector2.Distance(new(x, y),
                    new(column + i + 0.15f + 0.7f * Hash(cellX, cellY, seed), row + j + 0.15f + 0.7f * Hash(cellX, cellY, seed + 1)));
                if (distance < nearest)
                    (nearest, next, random) = (distance, nearest, Hash(cellX, cellY, seed + 2));
                else
                    next = Math.Min(next, distance);
            }
        return (nearest, next, random);
    }

    public static float Hash(int x, int y, int seed = 0)
    {
        uint hash = (uint)x * 374761393 + (uint)y * 668265263 + (uint)seed * 2246822519;
        hash = (hash ^ hash >> 13) * 1274126177;
        hash = (hash ^ hash >> 15) * 2654435761;
        return ((hash ^ hash >> 16) & 0xFFFFFF) / 16777215f;
    }

    /// <summary>
    /// Paints a texture as a PNG file. The painter gets the column and the row from the top. Transparent pixels keep their colour.
    /// </summary>
    public static unsafe byte[] Paint(int width, int height, Func<int, int, Color> painter)
    {
        var pixels = new uint[width * height];
        Parallel.For(0, height, row =>
        {
            for (int column = 0; column < width; column++)
                pixels[row * width + column] = ToPixel(painter(column, row));
        });
        fixed (uint* first = pixels)
        {
            using var picture = new SKPixmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul), (nint)first);
            using var file = picture.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Up, 6));
            return file!.ToArray();
        }
    }

    /// <summary>Paints a normal map from heights.</summary>
    public static byte[] PaintBumps(int size, float strength, Func<int, int, float> height) => Paint(size, size, (x, y) =>
    {
        float across = height((x + size - 1) % size, y) - height((x + 1) % size, y),
            along = height(x, (y + 1) % size) - height(x, (y + size - 1) % size);
        var direction = Vector3.Normalize(new(across * strength, along * strength, 1));
        return new(direction.X / 2 + 0.5f, direction.Y / 2 + 0.5f, direction.Z / 2 + 0.5f);
    });

    public static Color Grey(float value) => new(value, value, value);

    public static Color Bright(this Color color, float factor) => new(color.R * factor, color.G * factor, color.B * factor, color.A);

    public static Color Rgb(uint value) => Color.FromBytes((byte)(value >> 16), (byte)(value >> 8), (byte)value);

    private static uint ToPixel(Color color) => ToByte(color.R) | ToByte(color.G) << 8 | ToByte(color.B) << 16 | ToByte(color.A) << 24;

    private static uint ToByte(float value) => (uint)(Math.Clamp(value, 0, 1) * 255 + 0.5f);

    private static float SmoothStep(float t) => t * t * (3 - 2 * t);

    private static int Wrap(int value, int count) => ((value % count) + count) % count;
}
