/*
 * Checks small components and storable types in a world that is stepped by hand. Each test makes
 * its nodes, steps the world if time matters, and reads the result from the component or its copy.
 * xUnit makes an instance for each test, so each has a new world.
 */
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Storage;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Tests.Util;

public class ComponentTests
{
    private readonly World _world = new();

    [Fact]
    public void MeasuresTheFrameRateEveryHalfSecond()
    {
        var view = new Node("view").AddComponent<FPSView>();
        _world.Clock.Scale = 0.2; // slow motion doesn't lower the frame rate
        for (int i = 0; i < 33; i++)
            _world.Step(1 / 64.0);
        // Half a second holds 32 frames of 1/64 second, and the loop runs one more. A frame takes
        // 1000 / 64 = 15.625 ms.
        Assert.Equal((64, 15.625f), (view.fps, view.ms));
        Assert.Equal("fps->64", view.Node.GetComponentBelow<Text>()!.Content);
    }

    [Fact]
    public void ShowsItsTargetAfterADelay()
    {
        var target = new Node("target") { Active = false };
        var display = new Node("display").AddComponent<DisPlayGameObj>();
        display.mTarget = target;
        // The delay is a constant of the game, which other tests may have loaded.
        _world.Step(1000);
        _world.Step(1000);
        Assert.True(target.Active);
        // The variable still holds a reference, but a destroyed component compares equal to null.
        // Assert.Null would check the reference itself and fail.
        Assert.True(display == null);
    }

    [Fact]
    public void StoredDictionariesKeepTheirOrder()
    {
        var point = new MapPoint { weights = { ["b"] = 1, ["a"] = 2 } };
        point.weights["b"] = 5;
        point.weights["c"] = 3;

        var weights = StoredObjects.Read<MapPoint>(StoredObjects.Write(point), "point").weights;
        // Changing "b" keeps its place and a new key goes to the end, also after writing and
        // reading.
        Assert.Equal(["b", "a", "c"], weights.Keys);
        Assert.Equal(5, weights.GetValue("b"));
        Assert.Throws<KeyNotFoundException>(() => weights.GetValue("d"));
    }

    public class MapPoint
    {
        /// <summary>
        /// The initializer must stay, as the test adds entries to this dictionary without creating
        /// one.
        /// </summary>
        public DictionaryOfStringAndInt weights = [];
    }

    [Fact]
    public void CopiedTextsHaveTheCurvesOfTheirTemplate()
    {
        var template = Node.CreateDormant("text");
        var curve = template.AddComponent<MyCurve>();
        curve.OffSet = new(0, 80);
        curve.positionCurve.Keys = [new CurveKey(0, 0), new CurveKey(1, 1)];
        var copy = template.Copy().GetComponent<MyCurve>()!;
        Assert.Equal(80, copy.OffSet.Y);
        Assert.Equal(0.5f, copy.positionCurve.Evaluate(0.5f));
    }
}
