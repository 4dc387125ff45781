using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Terrain;

/// <summary>
/// A map of how high the shadow of the hills reaches. The ground has this shadow in its lightmap, but real-time shadows don't reach as far,
/// so units and things would stay in the sun.
/// </summary>
public static class HillShade
{
    private const int Size = 160;

    /// <summary>The search for hills starts where the ray to the sun has risen this far, so that the ground doesn't shade itself.</summary>
    private const float MinRayHeight = 2;

    /// <summary>Makes the map, in which white stands for <see cref="Atmosphere.MaxShadeHeight"/>.</summary>
    public static Texture? Make(TerrainData land, Vector3 towardsSun)
    {
        var direction = new Vector2(towardsSun.X, towardsSun.Z);
        float slope = towardsSun.Y / direction.Length(), step = land.heightmapResolution / (float)Size;
        if (land.heightmap is null || !(slope > 0.05f) || !float.IsFinite(slope))
            return null;
        direction = Vector2.Normalize(direction);
        var heights = new byte[Size * Size];
        // The edge stays 0, since its colour continues beyond the land.
        for (int row = 1; row < Size - 1; row++)
            for (int column = 1; column < Size - 1; column++)
                heights[row * Size + column] =
                    (byte)(Math.Min(1, ShadeAt(new Vector2(column + 0.5f, row + 0.5f) * step) / Atmosphere.MaxShadeHeight) * 255);
        var picture = new Texture(Size, Size, TextureFormat.Red, "hill shade") { Repeats = false };
        picture.SetPixels(heights);
        return picture;

        float ShadeAt(Vector2 position)
        {
            float highest = 0;
            for (float distance = MinRayHeight / slope; Atmosphere.MaxShadeHeight - distance * slope > highest; distance += step)
            {
                var point = position + direction * distance;
                if (Math.Min(point.X, point.Y) < 0 || Math.Max(point.X, point.Y) >= land.heightmapResolution)
                    break;
                highest = Math.Max(highest, land.GetHeight((int)point.X, (int)point.Y) - distance * slope);
            }
            return highest;
        }
    }
}
