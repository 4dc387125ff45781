/*
 * Turns the scene into cells of one unit, each with a marker, a height and the free space above
 * it. Build first marks the cells by the ground and water, then lets the things change markers and
 * enter decks and bridges, and last combines these arrays into two floors. The arrays share one
 * index, x * Size + z, and a height of 0 in decks or bridges means there is none.
 */
using System.Numerics;
using System.Threading.Tasks;
using Orrin.Client.Scene.Walking;

namespace Orrin.Packer.Scenes;

/// <summary>Builds the walkable grid from the ground, the water, and the things that block the way or can be walked on.</summary>
internal static class WalkMap
{
    private const int Size = (int)Land.Size;
    private const float HeightUnderOpenSky = 400;

    /// <summary>
    /// Up to this depth the cell stays free to walk; deeper water gets the water marker.
    /// </summary>
    private const float MaxWadingDepth = 1;

    /// <summary>The depth of a swimmer's feet.</summary>
    private const float SwimmingDepth = 1.1f;

    /// <summary>As measured by <see cref="Land.Steepness"/>.</summary>
    private const float MaxWalkSteepness = 0.36f;

    /// <summary>The width of the blocked strip along the scene's edge.</summary>
    private const float EdgeWidth = 10;

    /// <summary>
    /// Taken off the free space below a bridge, whose stored height is its upper side.
    /// </summary>
    private const float BridgeThickness = 0.6f;

    public static TerrainWalkableData Build(Land land, IReadOnlyList<Thing> things)
    {
        var (markers, decks, bridges) = (new int[Size * Size], new float[Size * Size], new float[Size * Size]);
        // Each x writes to its own stretch of markers, so the threads need no lock.
        Parallel.For(0, Size, x =>
        {
            for (int z = 0; z < Size; z++)
                markers[x * Size + z] = MarkerOf(land, new(x + 0.5f - Size / 2, z + 0.5f - Size / 2));
        });
        // Runs after the ground is marked and one by one, because things overwrite cells and a
        // later one wins.
        foreach (var thing in things)
            Add(thing, markers, decks, bridges);

        return TerrainWalkableData.Build(Size, Size, 2, (x, z, floor) =>
        {
            int cell = x * Size + z;
            // A deck may end inside the bank; there the ground counts.
            float ground = Math.Max(land.Height(x - Size / 2, z - Size / 2), decks[cell] != 0 ? decks[cell] : land.Water - SwimmingDepth),
                bridge = bridges[cell];
            // The upper floor exists only where there is a bridge, and is free to walk there.
            if (floor > 0)
                return bridge == 0 ? TerrainWalkableData.NoFloor : TerrainWalkableData.CombineData(0, bridge, HeightUnderOpenSky);
            // With a bridge at 12 over ground at 8, 3.4 remain free below it.
            return TerrainWalkableData.CombineData(
                markers[cell], ground, bridge == 0 ? HeightUnderOpenSky : Math.Max(0, bridge - BridgeThickness - ground));
        });
    }

    private static int MarkerOf(Land land, Vector2 position)
    {
        if (Math.Max(MathF.Abs(position.X), MathF.Abs(position.Y)) > Size / 2 - EdgeWidth)
            return TerrainWalkableData.FLOOR_MARKER_MOVE;
        float depth = land.Water - land.Height(position);
        // Decided before the steepness, so a steep bed under water doesn't block.
        if (depth > 0)
            return depth > MaxWadingDepth ? TerrainWalkableData.FLOOR_MARKER_WATER : 0;
        return land.Steepness(position) > MaxWalkSteepness ? TerrainWalkableData.FLOOR_MARKER_MOVE : 0;
    }

    private static void Add(Thing thing, int[] markers, float[] decks, float[] bridges)
    {
        if (thing.Prop.Blocks.Length + thing.Prop.Decks.Length == 0)
            return;
        // The square to search, in cells, is wider than the reach so that turned corners fit in: a
        // reach of 3 gives 6 to each side.
        int reach = (int)MathF.Ceiling(thing.Reach * 1.5f) + 1, middleX = (int)thing.Position.X + Size / 2,
            middleZ = (int)thing.Position.Z + Size / 2;
        for (int x = Math.Max(0, middleX - reach); x < Math.Min(Size, middleX + reach); x++)
            for (int z = Math.Max(0, middleZ - reach); z < Math.Min(Size, middleZ + reach); z++)
            {
                int cell = x * Size + z;
                // The centre decides whether a cell is covered; the corner gives the deck's
                // height, since Build takes the ground's height there too.
                var (centre, corner) =
                    (thing.ToLocal(new(x + 0.5f - Size / 2, z + 0.5f - Size / 2)), thing.ToLocal(new(x - Size / 2, z - Size / 2)));
                foreach (var deck in thing.Prop.Decks)
                    if (deck.Area.Contains(centre))
                    {
                        (deck.IsUpper ? bridges : decks)[cell] = thing.Position.Y + deck.Height(corner.X, corner.Y) * thing.Scale;
                        // A lower deck makes water or steep ground passable. An upper one leaves
                        // the marker of the ground beneath it.
                        if (!deck.IsUpper)
                            markers[cell] = 0;
                    }
                // Comes after the decks, so that a block standing on a deck still bars the way.
                foreach (var block in thing.Prop.Blocks)
                    if (block.Contains(centre))
                        markers[cell] = thing.Prop.IsLow
                            ? TerrainWalkableData.FLOOR_MARKER_DONTMOVE_CANFLAY
                            : TerrainWalkableData.FLOOR_MARKER_MOVE;
            }
    }
}
