/*
 * Checks ray tests against box colliders, first on a single box and then through the world's
 * search, which filters by layer, enabled state and distance and sorts by distance.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Picking;

namespace Orrin.Engine.Tests.Nodes;

public sealed class PickingTests
{
    /// <summary>
    /// Must exist before the nodes, which name no world when they are created but are found by its
    /// picks.
    /// </summary>
    private readonly World _world = new();

    /// <summary>
    /// The box spans Y from -0.5 to 2.5 and Z from 4.5 to 5.5. From Z 0 the hit is therefore at
    /// 4.5, and from Y 9 downwards at 9 - 2.5 = 6.5. A ray that starts inside the box hits nothing.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 0, 0, 0, 1, 4.5f)]
    [InlineData(0.45f, 2.45f, 0, 0, 0, 1, 4.5f)]
    [InlineData(0, 1, 0, 0, 0, -1, null)]
    [InlineData(0, 9, 5, 0, -1, 0, 6.5f)]
    [InlineData(0, 1, 5, 0, 0, 1, null)]
    public void RaysHitBoxes(float x, float y, float z, float dx, float dy, float dz, float? expected)
    {
        var collider = new Node("body") { LocalPosition = new(0, 1, 5) }.AddComponent<BoxCollider>();
        collider.Size = new(1, 3, 1);
        float? hit = collider.Hit(new Ray(new(x, y, z), new(dx, dy, dz)));
        Assert.Equal(expected == null, hit == null);
        Assert.Equal(expected ?? 0, hit ?? 0, 0.05f);
    }

    [Fact]
    public void FindsEnabledCollidersOfTheLayersNearestFirst()
    {
        // Created out of order to prove the sorting. Number 2 is disabled and number 4 is on layer
        // 5.
        foreach (int i in (int[])[3, 1, 2, 4])
        {
            var node = new Node($"{i}")
            {
                LocalPosition = new(0, 0, i * 10),
                LocalScale = new(2),
                LocalEulerAngles = new(0, 90, 0),
                Layer = i == 4 ? 5 : 0
            };
            node.AddComponent<BoxCollider>().Enabled = i != 2;
        }

        var ray = new Ray(Vector3.Zero, Vector3.UnitZ);
        Assert.Equal(["1", "3"], _world.PickAll(ray, layers: 1).Select(static hit => hit.Collider.Node.Name));
        // Layers are a bit mask. The box at Z 40 reaches one unit towards the ray, so it is hit at
        // 39, beyond a limit of 38.
        var last = _world.Pick(ray, layers: 1 << 5)!.Value;
        Assert.Equal(39, last.Distance, 3);
        Assert.Equal(39, last.Point.Z, 3);
        Assert.Null(_world.Pick(ray, layers: 1 << 5, maxDistance: 38));
    }
}
