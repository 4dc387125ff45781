/*
 * Checks the static UtilTools helpers for positions, window scale, node trees, shuffling, value
 * lists and load callbacks. Each test builds its own nodes or lists, calls a helper and compares
 * the result. xUnit creates the class anew for each case, so the constructor makes a fresh World
 * before it, and Dispose sets the screen back to 1136 by 640 after it, because the scale cases
 * resize that shared screen.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Framework.Values;

namespace Orrin.Client.Tests.Util;

public sealed class SceneHelperTests : IDisposable
{
    public SceneHelperTests() => _ = new World();

    public void Dispose() => Screen.Resize(1136, 640);

    [Fact]
    public void RandomPositionsKeepTheirDistance()
    {
        var centre = new Vector3(10, 5, 10);
        for (int i = 0; i < 100; i++)
        {
            // Subtracting the centre leaves the offset: a ring 2 to 3 units wide on X and Z, with
            // 0.001 allowed for rounding.
            Vector3 offset = UtilTools.GetRandomPos(centre, 2, 3) - centre;
            Assert.InRange(new Vector2(offset.X, offset.Z).Length(), 1.999f, 3.001f);
            Assert.Equal(0.1f, offset.Y, 0.001f);
        }
        // In this bare world the result is the centre raised by 0.15, not a point on the ring.
        Assert.Equal(centre + new Vector3(0, 0.15f, 0), UtilTools.GetRandomPosAndCanStand(centre, 2, 3));
    }

    [Fact]
    public void PositionsInABoxRotateWithIt()
    {
        var east = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2);
        Assert.Equal(new Vector3(3, 1.3f, 3), UtilTools.GetBoxObjectPos(Vector3.One, Quaternion.Identity, z: 2, x: 2));
        // A quarter turn about Y carries +Z to +X, so the 2 given as z arrives in X.
        Vector3 position = UtilTools.GetBoxObjectPos(Vector3.Zero, east, z: 2, x: 0);
        Assert.Equal(2, position.X, 0.001f);
    }

    /// <summary>
    /// The narrow case is the quotient of two aspect ratios: 960/640 = 1.5, 1136/640 = 1.775, and
    /// 1.5/1.775 = 0.845. Wider screens stay at 1.
    /// </summary>
    [Theory]
    [InlineData(1136, 640, 1)]
    [InlineData(1920, 1080, 1)]
    [InlineData(960, 640, 0.845f)]
    public void NarrowScreensShrinkWindows(int width, int height, float scale)
    {
        Screen.Resize(width, height);
        Assert.Equal(scale, UtilTools.GetModiUIScale(), 0.001f);
    }

    [Fact]
    public void CombinesTheScalesOfAllParents()
    {
        var top = new Node("top") { LocalScale = new(2, 2, 2) };
        var child = new Node("child", top) { LocalScale = new(1, 2, 3) };
        Assert.Equal(new Vector3(2, 4, 6), UtilTools.GetScaleByParent(child));
        Assert.Equal(Vector3.One, UtilTools.GetScaleByParent(null));
    }

    [Fact]
    public void SetsTheLayerAndTheDrawingOrderOfATree()
    {
        var top = new Node("top");
        MeshRenderer renderer = new Node("child", top).AddComponent<MeshRenderer>();
        UtilTools.SetLayer(top, 7);
        // The renderer sits on the child, so this passes only if the layer reaches below the node
        // it was set on.
        Assert.Equal(7, renderer.Node.Layer);

        UIDepth depth = top.AddComponent<UIDepth>();
        depth.order = 5;
        depth.Reset();
        Assert.Equal(5, renderer.Order);
    }

    [Fact]
    public void EffectsNeedAParentAndAName()
    {
        Assert.False(UtilTools.InstantiateUIEffect(null, "spark", Vector3.One, Vector3.Zero, 1));
        Assert.False(UtilTools.InstantiateUIEffect(new Node("top"), "", Vector3.One, Vector3.Zero, 1));
    }

    [Fact]
    public void ShufflingKeepsAllItems()
    {
        List<int> numbers = [.. Enumerable.Range(0, 50)];
        List<int> shuffled = UtilTools.GetRandomList(numbers);
        Assert.NotEqual(numbers, shuffled);
        // The input must still be in its old order here, so the helper has to shuffle a copy.
        Assert.Equal(numbers, shuffled.Order());
    }

    [Fact]
    public void CopiesValuesExceptRawData()
    {
        var (source, target) = (new ValueList(), new ValueList());
        source.AddInt32(1);
        source.AddUserData([1, 2]);
        source.AddBool(true);
        source.AddWideStr("last");

        UtilTools.CopyVarList(source, target, start: 1, count: 2);
        // Indexes 1 and 2 hold the raw data and the bool, of which only the bool is copied. Index
        // 4 is past the end and adds nothing.
        UtilTools.CopyVarList(source, target, start: 4, count: 2);

        Assert.Equal(1, target.GetCount());
        Assert.Equal(["1", "null", "true", "last", "null"], Enumerable.Range(0, 5).Select(index => UtilTools.GetVarList(source, index)));
    }

    [Fact]
    public void CallsBackAfterTheLastLoad()
    {
        int calls = 0;
        UtilTools.OnStringFileLoaded(() => calls++, 2, [true, false]);
        // The callback runs only for the call whose two flags are both true.
        UtilTools.OnStringFileLoaded(() => calls++, 2, [true, true]);
        Assert.Equal(1, calls);
    }
}
