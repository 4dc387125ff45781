/*
 * Keeps a grid of wear values, one for each unit of ground, that shows how bare the earth is near
 * large things with a single block. The constructor fills the grid once from the things' places.
 * At then blends the four cells around a point and roughens the edge with noise. World coordinates
 * run from minus half of Size, so both add Size / 2 to get an index, and cells lie at x * Size +
 * z.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Packer.Modelling;

namespace Orrin.Packer.Scenes;

/// <summary>Bare earth around houses, walls and the like, where the grass is trodden down.</summary>
internal sealed class WornGround
{
    private const int Size = (int)Land.Size;
    private const float StripWidth = 2.6f;

    private readonly float[] _worn = new float[Size * Size];

    public WornGround(IReadOnlyList<Thing> things)
    {
        foreach (var thing in things.Where(thing => thing.Prop.Size == StaticUnitType.Large && thing.Prop.Blocks.Length == 1))
        {
            var area = thing.Prop.Blocks[0];
            // The search square must hold the block and its strip at any rotation; the cast rounds
            // down, so 1 is added.
            int reach = (int)(thing.Reach * 1.5f + StripWidth) + 1, left = (int)thing.Position.X + Size / 2,
                low = (int)thing.Position.Z + Size / 2;
            for (int x = Math.Max(0, left - reach); x < Math.Min(Size, left + reach); x++)
                for (int z = Math.Max(0, low - reach); z < Math.Min(Size, low + reach); z++)
                {
                    // In the thing's own axes the block is upright, so this is how far the point
                    // lies outside each side, negative within.
                    var local = Vector2.Abs(thing.ToLocal(new(x - Size / 2, z - Size / 2)) - new Vector2(area.X, area.Z))
                        - new Vector2(area.Width, area.Depth) / 2;
                    float distance = Vector2.Max(local, Vector2.Zero).Length();
                    ref float worn = ref _worn[x * Size + z];
                    // Where strips overlap the stronger wear stays, so the order of things doesn't
                    // matter.
                    worn = Math.Max(worn, 1 - Curves.Smooth(0.3f, StripWidth, distance));
                }
        }
    }

    /// <summary>How worn the ground is: 0 for grass, 1 for bare earth, with a ragged edge.</summary>
    public float At(Vector2 position)
    {
        // The whole part is at most Size - 2, so the neighbours at index + 1 and index + Size + 1
        // stay inside the grid.
        float x = Math.Clamp(position.X + Size / 2, 0, Size - 1.01f), z = Math.Clamp(position.Y + Size / 2, 0, Size - 1.01f);
        int index = (int)x * Size + (int)z;
        float right = x % 1, up = z % 1;
        float worn = float.Lerp(float.Lerp(_worn[index], _worn[index + 1], up),
            float.Lerp(_worn[index + Size], _worn[index + Size + 1], up), right);
        // Untouched ground returns before the noise is added, which could otherwise strew bare
        // spots far from houses.
        return worn == 0 ? 0 : Curves.Smooth(0.3f, 0.7f, worn + 0.35f * Curves.Noise(new(position * 0.5f, 3)));
    }
}
