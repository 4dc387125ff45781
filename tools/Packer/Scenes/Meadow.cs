/*
 * Fills the detail layers of a scene's ground with four kinds of plants, one count for each kind
 * and square unit of land. Grow first marks the cells that things cover, then lets Sow fill the
 * counts of the other cells in parallel, and finally copies each kind's counts into its layer. The
 * position in the counts array, the index given to Kind and the layer number must stay the same
 * for each kind.
 */
using System.Linq;
using System.Numerics;
using System.Threading.Tasks;
using Orrin.Client.Scene.Grass;
using Orrin.Engine;
using Orrin.Packer.Modelling;
using Orrin.Packer.Scenery;

namespace Orrin.Packer.Scenes;

/// <summary>Makes grass with patches of high grass, clover and flowers. It only grows on the first ground texture.</summary>
internal sealed class Meadow(Land land, SceneElement element)
{
    private const int Size = (int)Land.Size;
    private const int SamplesPerTileSide = 32;

    private readonly float _density = element.Number("density", 1), _flowers = element.Number("flowers", 1);
    /// <summary>
    /// These are read while the object is constructed, so the caller can check for unknown
    /// attributes before Grow runs.
    /// </summary>
    private readonly Color _fresh = element.Color("fresh", Grain.Rgb(0xCFF09C)), _dry = element.Color("dry", Grain.Rgb(0xF2EEA0));

    public DetailDataBase Grow(IReadOnlyList<Thing> things, Func<Vector2, Vector4> paint)
    {
        var grass = new DetailDataBase
        {
            m_AtlasTexturePath = SceneryImporter.Leaves,
            WavingGrassStrength = 0.35f,
            WavingGrassAmount = 0.3f,
            WavingGrassSpeed = 3
        };
        grass.SetDetailResolution(Size, SamplesPerTileSide);
        grass.m_DetailPrototypes.AddRange(
        [
            Kind(0, LeafPicture.Grass, 0.3f, 0.62f, _dry, _fresh), Kind(1, LeafPicture.TallGrass, 0.6f, 1.05f, _dry, _fresh),
            Kind(2, LeafPicture.Flowers, 0.4f, 0.6f, Grain.Rgb(0xF2C2B0), Grain.Rgb(0xE6E4F0)),
            Kind(3, LeafPicture.Clover, 0.35f, 0.55f, _dry, _fresh.Bright(0.92f)),
        ]);

        var counts = Enumerable.Range(0, 4).Select(_ => new int[Size, Size]).ToArray();
        bool[] isOccupied = FindOccupied(things);
        // Each x writes only its own cells of the counts, and the occupied cells are only read, so
        // the loop needs no lock.
        Parallel.For(0, Size, x =>
        {
            for (int z = 0; z < Size; z++)
                if (!isOccupied[x * Size + z])
                    Sow(counts, x, z, paint(new(x + 0.5f - Size / 2, z + 0.5f - Size / 2)).X);
        });
        for (int kind = 0; kind < counts.Length; kind++)
            grass.SetLayer(0, 0, Size, Size, kind, counts[kind]);
        return grass;
    }

    private static KDetailPrototype Kind(int index, Rect picture, float minHeight, float maxHeight, Color dry, Color fresh) => new()
    {
        index = index,
        rect = picture,
        minWidth = minHeight * 1.2f,
        maxWidth = maxHeight * 1.3f,
        minHeight = minHeight,
        maxHeight = maxHeight,
        noiseSpread = 0.08f,
        dryColor = dry,
        healthyColor = fresh,
        renderMode = DetailRenderMode.kDetailQuad,
    };

    private void Sow(int[][,] counts, int x, int z, float green)
    {
        var position = new Vector2(x - Size / 2, z - Size / 2);
        // Cells with too little of the first texture stay bare, and so does ground less than 0.25
        // above the water.
        if (green < 0.55f || land.Height(position) < land.Water + 0.25f)
            return;
        float patch = Curves.Noise(new(position / 23, 1)), small = Curves.Noise(new(position / 7, 4)), random = Grain.Hash(x, z);
        float amount = _density * (green - 0.3f) * (1.6f + patch * 1.4f);
        // Adding the random part before cutting off the fraction spreads the remainder over the
        // cells. With density 1, green 1 and patch 0 the amount is 1.12, so 6.16 plants: random
        // 0.5 gives 6, random 0.9 gives 7.
        counts[0][x, z] = (int)(amount * 5.5f + random);
        counts[1][x, z] = patch + small * 0.5f > 0.35f ? (int)(amount + Grain.Hash(x, z, 1)) : 0;
        counts[2][x, z] = small - patch * 0.5f > 0.5f && random < 0.45f * _flowers ? 1 : 0;
        counts[3][x, z] = small < -0.3f ? (int)(_density * 1.4f + random) : 0;
    }

    private static bool[] FindOccupied(IReadOnlyList<Thing> things)
    {
        var occupied = new bool[Size * Size];
        foreach (var thing in things)
            foreach (var area in thing.Prop.Blocks.Concat(thing.Prop.Decks.Where(deck => !deck.IsUpper).Select(deck => deck.Area)))
            {
                // The square searched around the thing is wider than its reach, so that a turned
                // footprint fits; Contains then decides for each cell.
                int reach = (int)(thing.Reach * 1.5f) + 1;
                for (int x = -reach; x <= reach; x++)
                    for (int z = -reach; z <= reach; z++)
                    {
                        var (column, row) = ((int)thing.Position.X + Size / 2 + x, (int)thing.Position.Z + Size / 2 + z);
                        // As an unsigned number a negative index becomes huge, so one comparison
                        // rejects both sides of the land's edge.
                        if ((uint)column < Size && (uint)row < Size
                            && area.Contains(thing.ToLocal(new(column + 0.5f - Size / 2, row + 0.5f - Size / 2))))
                            occupied[column * Size + row] = true;
                    }
            }
        return occupied;
    }
}
