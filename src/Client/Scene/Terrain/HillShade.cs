using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Terrain;

/// <summary>
/// A map of how high the shadow of the hills reaches. The ground has this shadow in its lightmap, but real-time shadows don't reach as far,
/// so objects without a lightmap would stay in the sun.
/// </summary>
public static class HillShade
{
    private const int Resolution = 160;

    /// <summary>The search for hills starts where the ray to the sun has risen this far, so that the ground doesn't shade itself.</summary>
    private const float MinRayHeight = 2;

    /// <summary>
    /// Makes the map, in which white stands for <see cref="Atmosphere.MaxShadeHeight"/>. Null when the sun is too low or exactly overhead,
    /// and for land without heights.
    /// </summary>
    public static Texture? Make(TerrainData land, TerrainConfig config, Vector3 towardsSun)
    {
        var direction = new Vector2(towardsSun.X, towardsSun.Z);
        float slope = towardsSun.Y / direction.Length(), width = WidthOf(config), step = width / Resolution;
        if (land.heightmap is null || !(slope > 0.05f) || !float.IsFinite(slope))
            return null;
        direction = Vector2.Normalize(direction);
        var heights = new byte[Resolution * Resolution];
        // The edge stays 0, since its colour continues beyond the land.
        for (int row = 1; row < Resolution - 1; row++)
            for (int column = 1; column < Resolution - 1; column++)
                heights[row * Resolution + column] = (byte)(Math.Min(1, ShadeAt(column, row) / Atmosphere.MaxShadeHeight) * 255);
        var picture = new Texture(Resolution, Resolution, TextureFormat.Red, "hill shade") { Repeats = false };
        picture.SetPixels(heights);
        return picture;

        float ShadeAt(int column, int row)
        {
            var position = new Vector2(column + 0.5f - Resolution / 2, row + 0.5f - Resolution / 2) * step;
            float highest = 0;
            for (float distance = MinRayHeight / slope; Atmosphere.MaxShadeHeight - distance * slope > highest; distance += step)
            {
                var point = position + direction * distance;
                if (Math.Max(MathF.Abs(point.X), MathF.Abs(point.Y)) >= width / 2)
                    break;
                highest = Math.Max(highest, land.GetHeightAt(new(point.X, 0, point.Y), config) - distance * slope);
            }
            return highest;
        }
    }

    /// <summary>The side of the square that the map covers.</summary>
    public static float WidthOf(TerrainConfig config) => Math.Max(config.sceneWidth, config.sceneHeight);
}
