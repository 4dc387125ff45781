/*
 * Checks how a SpawnPool hands out copies of a template and takes them back: limits, reuse, copies
 * destroyed elsewhere and the slow removal of unused ones. Templates are registered under a key
 * with Add, or passed straight to Spawn together with their options.
 */
using System.Linq;
using Orrin.Engine.Pools;

namespace Orrin.Engine.Tests.Nodes;

public class SpawnPoolTests : EngineFixture
{
    private readonly SpawnPool _pool;

    public SpawnPoolTests() => _pool = World.Pools.FindOrCreate("rows");

    [Fact]
    public void RemovesTheTemplateFromItsLayoutAndDestroysTheOldestCopyAtTheLimit()
    {
        var window = new Node("window");
        var row = new Node("row", window) { LocalScale = new(2) };
        _pool.Add("Key", row, new() { Limit = 2 });
        // Add takes the row out of the window and makes it inactive, but leaves its name alone.
        Assert.Equal((0, "Key", false), (window.ChildCount, row.Name, row.ActiveInTree));

        var first = _pool.Spawn("Key")!;
        var second = _pool.Spawn("Key")!;
        Assert.Equal((true, new(2)), (first.ActiveInTree, second.LocalScale));
        // The third copy exceeds the limit of 2, so the oldest is destroyed to make room.
        Assert.NotSame(first, _pool.Spawn("Key"));
        Assert.True(first == null && second != null);
        Assert.Equal(2, _pool.Count);
        Assert.Null(_pool.Spawn("other"));
    }

    [Fact]
    public void IgnoresDestroyedCopiesAndRepeatedReturns()
    {
        _pool.Add("Key", new("row"), new());
        var window = new Node("window");
        var destroyed = _pool.Spawn("Key")!;
        destroyed.SetParent(window);
        // Destroys the copy along with its new parent, without the pool being told. Returning it
        // afterwards must do nothing.
        window.DestroyNow();
        _pool.Despawn(destroyed);

        var row = _pool.Spawn("Key")!;
        _pool.Despawn(row);
        _pool.Despawn(row);
        Assert.Equal((1, false), (_pool.Count, row.ActiveInTree));
        // Had the second return stored the row twice, both calls would give the same node.
        Assert.NotSame(_pool.Spawn("Key"), _pool.Spawn("Key"));
    }

    [Fact]
    public void DestroyedCopiesDoNotCountTowardsTheLimit()
    {
        _pool.Add("Key", new("row"), new() { Limit = 2 });
        var oldest = _pool.Spawn("Key")!;
        _pool.Spawn("Key")!.DestroyNow();
        // Only one of the two earlier copies is alive, so this one fits and the oldest survives.
        _pool.Spawn("Key");
        Assert.True(oldest != null);
    }

    [Fact]
    public void DestroysUnusedCopiesGradually()
    {
        var template = Node.CreateDormant("unit");
        var units = Enumerable.Range(0, 9)
            .Select(_ => _pool.Spawn(template, new() { CullAbove = 2, CullAtOnce = 3 }, default, default)).ToArray();
        World.Step(1);
        foreach (var unit in units)
            _pool.Despawn(unit);
        World.Step(1);
        // Unused copies still count and are not removed right away. The long frame then removes a
        // single batch of CullAtOnce: 9 - 3 = 6.
        Assert.Equal(9, _pool.Count);
        World.Step(60);
        Assert.Equal(6, _pool.Count);
        World.Pools.DestroyAll();
        // The pool's node is gone after the next frame.
        World.Step(1);
        Assert.Null(World.Find("rows"));
    }
}
