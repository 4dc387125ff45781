/*
 * Tests whether meshes hide one point from another. Each test places a renderer at z = 5, builds a
 * LineOfSight for a region and a layer mask, and asks about lines along z.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Picking;

namespace Orrin.Engine.Tests.Drawing;

public sealed class SightTests : EngineFixture
{
    private const int HouseLayer = 2;

    /// <summary>The two posts of the gate are 2 units left and right of its centre, in a single mesh.</summary>
    [Theory]
    [InlineData(2, HouseLayer, true)]
    [InlineData(2, HouseLayer + 1, false)]
    [InlineData(0, HouseLayer, false)]
    [InlineData(1.8f, HouseLayer, false)]
    public void APostHidesWhatIsBehindItButAGateHidesNothingInside(float x, int layer, bool isHidden)
    {
        var post = MeshShapes.Cube;
        var gate = new Node("gate") { Layer = HouseLayer, Position = new(0, 0, 5) }.AddComponent<MeshRenderer>();
        // Repeats the post's corners at x = -2 and 2; the second copy's indices are shifted past
        // the first copy's corners.
        gate.Mesh = new()
        {
            Positions = [.. from side in (float[])[-2, 2]
                from corner in post.Positions
                select (corner * new Vector3(0.2f, 8, 0.2f)) + new Vector3(side, 0, 0)],
            Triangles = [.. post.Triangles, .. post.Triangles.Select(corner => corner + post.Positions.Length)],
        };
        LineOfSight sight = new(World, new(new(0, 0, 5), new(5)), 1 << layer);
        // The line at x = 1.8 runs inside the bounds of the gate but just beside the post, so
        // bounds alone can't decide.
        Assert.Equal(isHidden, sight.IsHidden(new(x, 1.6f, 9), new(x, 2, 0)));
        // This line starts at z = 4, already past the gate.
        Assert.False(sight.IsHidden(new(x, 1.6f, 4), new(x, 2, 0)));
    }

    /// <summary>All tiles of a region are in one mesh, each around its own origin.</summary>
    [Fact]
    public void OnlyTheTilesOwnGroundHidesSomething()
    {
        var ground = Ground.WithTiles(tiles: 2);
        int tile = ground.Positions.Length / 2;
        // Lifts the second tile by 3 units. The renderer shows submesh 0 only, so the line at
        // height 3 must pass.
        ground.Positions = [.. ground.Positions.Select((corner, i) => i < tile ? corner : corner + (3 * Vector3.UnitY))];
        var flat = new Node("flat") { Layer = HouseLayer, Position = new(0, 0, 5) }.AddComponent<MeshRenderer>();
        (flat.Mesh, flat.SubMesh) = (ground, 0);
        LineOfSight sight = new(World, new(new(0, 0, 5), new(5)), 1 << HouseLayer);
        Assert.True(sight.IsHidden(new(0.1f, 0, 9), new(0.1f, 0, 0)));
        Assert.False(sight.IsHidden(new(0.1f, 3, 9), new(0.1f, 3, 0)));
    }
}
