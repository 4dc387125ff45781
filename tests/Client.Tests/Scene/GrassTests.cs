/*
 * Checks how the counts of grass plants are packed, painted, stored and dropped. The tests that
 * paint start from MakeGrass, which sets up 96 x 96 cells in patches of 32 and two kinds of plant,
 * and they paint with the even squares that Fill makes.
 */
using System.Linq;
using Orrin.Client.Scene.Grass;

namespace Orrin.Client.Tests.Scene;

public class GrassTests
{
    [Fact]
    public void FourCountsShareAWord()
    {
        // Slot 0 is the lowest hexadecimal digit. Removing slot 1 takes out the 2 and moves the
        // higher digits down, which gives 0x0431. A digit holds at most 15, so setting slot 2 to
        // 20 stores F.
        const ushort PackedCounts = 0x4321;
        Assert.Equal([1, 2, 3, 4], Enumerable.Range(0, 4).Select(slot => DetailPatch.GetLayerNumbertOfObjects(PackedCounts, slot)));
        Assert.Equal(0x0431, DetailPatch.RemoveLayerNumberOfObjects(PackedCounts, 1));
        Assert.Equal(0x4F21, DetailPatch.SetLayerNumberOfObjects(PackedCounts, 2, 20));
    }

    [Fact]
    public void PaintedGrassIsStored()
    {
        var grass = MakeGrass();
        // Cells 30 to 33 cross the border at 32 on both axes, so this square touches four patches,
        // from (0, 0) to (1, 1). Patch (2, 1) stays empty.
        grass.SetLayer(30, 30, 4, 4, 0, Fill(4, 3));
        grass.SetLayer(30, 30, 4, 4, 1, Fill(4, 5));
        grass.GetPatch(0, 0).heights = [.. Enumerable.Range(0, 32 * 32).Select(i => (short)i)];

        var read = new DetailDataBase();
        read.ReadAtlas(grass.WriteAtlas());
        read.Read(grass.Write(), 2020);

        Assert.Equal(grass.Write(), read.Write());
        Assert.Equal(5, read.GetLayer(30, 30, 4, 4, 1)![3, 3]);
        Assert.False(read.IsPatchEmpty(1, 1));
        Assert.True(read.IsPatchEmpty(2, 1));
        // The rectangle spans 0.5 to 0.75 and 0 to 0.5. The far corner is expected 0.01 short of
        // both ends.
        Assert.Equal((0.5f, 0.74f, 0.49f),
            (read.m_DetailPrototypes[0].GetUv(0).X, read.m_DetailPrototypes[0].GetUv(2).X, read.m_DetailPrototypes[0].GetUv(2).Y));
        // The first coordinate is cut to 2 and selects a run of 32 heights, so index 69 is read.
        // Heights are stored in tenths, which gives 6.9.
        Assert.Equal(0.1f * (2 * 32 + 5), read.GetPatch(0, 0).GetHeight(2.9f, 5), 0.001);
    }

    /// <summary>The other kinds in the patch keep their plants.</summary>
    [Fact]
    public void AKindWithoutPlantsIsRemovedFromThePatch()
    {
        var grass = MakeGrass();
        grass.SetLayer(0, 0, 32, 32, 0, Fill(32, 1));
        grass.SetLayer(0, 0, 32, 32, 1, Fill(32, 7));
        grass.SetLayer(0, 0, 32, 32, 0, Fill(32, 0));

        Assert.Equal([1], grass.GetPatch(0, 0).layerIndices);
        Assert.Equal(7, grass.GetLayer(4, 4, 1, 1, 1)![0, 0]);
    }

    private static DetailDataBase MakeGrass()
    {
        var grass = new DetailDataBase { m_AtlasTexturePath = "Grass" };
        grass.SetDetailResolution(96, 32);
        grass.m_DetailPrototypes.Add(new() { rect = new(0.5f, 0, 0.25f, 0.5f) });
        grass.m_DetailPrototypes.Add(new() { maxHeight = 3 });
        return grass;
    }

    private static int[,] Fill(int side, int count)
    {
        var counts = new int[side, side];
        for (int i = 0; i < counts.Length; i++)
            counts[i / side, i % side] = count;
        return counts;
    }
}
