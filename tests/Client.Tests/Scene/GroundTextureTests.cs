/*
 * Checks that the ground textures tile without a visible edge. For each texture, the change across
 * the wrap from the last row or column to the first is compared with the change between neighbours
 * just inside the border. Change supplies the difference of two pixels, in the green channel only.
 */
using System.Linq;
using Orrin.Client.Tests.Resources;
using Orrin.Engine.Drawing;
using Orrin.Packer.Scenes;

namespace Orrin.Client.Tests.Scene;

public sealed class GroundTextureTests() : AssetFixture(new GroundImporter())
{
    [Fact]
    public void RepeatWithoutASeam()
    {
        foreach (string kind in GroundImporter.Names)
        {
            var texture = Assert.IsType<Texture>(Load(GroundImporter.NameOf(kind) + ".tga"));
            int last = texture.Width - 1;
            float RowChange(int from, int to) => Enumerable.Range(0, last).Average(x => Change(texture, (x, from), (x, to)));
            float ColumnChange(int from, int to) => Enumerable.Range(0, last).Average(y => Change(texture, (from, y), (to, y)));
            // The step across the edge may be up to 1.5 times the larger of the two inner steps,
            // so a coarse texture is allowed a coarser edge than a smooth one.
            Assert.True(RowChange(last, 0) < 1.5f * Math.Max(RowChange(0, 1), RowChange(last - 1, last)), $"{kind} has a seam at its top");
            Assert.True(ColumnChange(last, 0) < 1.5f * Math.Max(ColumnChange(0, 1), ColumnChange(last - 1, last)),
                $"{kind} has a seam at its side");
        }
    }

    private static float Change(Texture texture, (int X, int Y) from, (int X, int Y) to) =>
        Math.Abs(texture.GetPixel(from.X, from.Y).G - texture.GetPixel(to.X, to.Y).G);
}
