using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Terrain;

/// <summary>
/// How high the shade of a scene's hills reaches at each place. The ground has it in its baked light, and shadow maps don't reach that far,
/// so people and things would stay sunny in it.
/// </summary>
public static class HillShade
{
    private const int Size = 160;

    /// <summary>Hills begin where the way to the sun has risen so far. What is closer is the ground on which one stands.</summary>
    private const float NearestHill = 2;

    /// <summary>
    /// A picture of the land from above, in which white is <see cref="Atmosphere.HighestShade"/>; null without hills or sun.
    /// </summary>
    public static Texture? Make(TerrainData land, Vector3 towardsSun)
    {
        var way = new Vector2(towardsSun.X, towardsSun.Z);
        float rise = towardsSun.Y / way.Length(), step = land.heightmapResolution / (float)Size;
        if (land.heightmap is null || !(rise > 0.05f) || !float.IsFinite(rise))
            return null;
        way = Vector2.Normalize(way);
        var heights = new byte[Size * Size];
        // The edge stays 0, since its colour goes on for the mountains beyond the land.
        for (int row = 1; row < Size - 1; row++)
            for (int column = 1; column < Size - 1; column++)
                heights[row * Size + column] =
                    (byte)(Math.Min(1, ShadeAt(new Vector2(column + 0.5f, row + 0.5f) * step) / Atmosphere.HighestShade) * 255);
        var picture = new Texture(Size, Size, TextureFormat.Red, "hill shade") { Repeats = false };
        picture.SetPixels(heights);
        return picture;

        float ShadeAt(Vector2 place)
        {
            float highest = 0;
            for (float away = NearestHill / rise; Atmosphere.HighestShade - away * rise > highest; away += step)
            {
                var hill = place + way * away;
                if (Math.Min(hill.X, hill.Y) < 0 || Math.Max(hill.X, hill.Y) >= land.heightmapResolution)
                    break;
                highest = Math.Max(highest, land.GetHeight((int)hill.X, (int)hill.Y) - away * rise);
            }
            return highest;
        }
    }
}
