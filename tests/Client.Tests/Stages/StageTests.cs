/*
 * Builds each stage in a world of its own, runs it for a second and paints a single picture into
 * an offscreen window. The window is shared by all cases through the Display fixture, while the
 * world, the role and the loaded resources are cleared after each one, so that no stage sees the
 * remains of another.
 */
using System.Linq;
using Orrin.Client.Objects;
using Orrin.Client.Resources;
using Orrin.Engine;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;

namespace Orrin.Client.Tests.Stages;

/// <summary>Opens every stage without a display, and checks that it reports no error and that its last picture isn't empty.</summary>
public class StageTests(StageTests.Display display) : IClassFixture<StageTests.Display>
{
    public static TheoryData<string> Names => [.. StageList.All.Select(stage => stage.Name)];

    [Fact]
    public void StageOfLaunchOptionsHasNeighbours()
    {
        // A new instance of the same type, not the one in the list, so the neighbour can't be
        // found by comparing references.
        var stage = (Stage)Activator.CreateInstance(StageList.All[1].GetType())!;
        Assert.Same(StageList.All[2], StageList.GetNeighbour(stage, 1));
    }

    [Theory]
    [MemberData(nameof(Names))]
    public void Opens(string name)
    {
        var faults = new List<string>();
        Faults.Reported += faults.Add;
        var world = new World { Bundles = { WaitsForWorkers = true } };
        try
        {
            // Disposed at the end of the try block, and so before the finally block closes the
            // stage and its world.
            using var painter = new Painter(display.Window, world) { IsPaused = true };
            StageList.Find(name)!.Build();
            for (int frame = 0; frame < 60; frame++)
                world.Step(1 / 60.0);
            // The first 60 frames only move the world; painting just the last one saves time.
            painter.IsPaused = false;
            world.Step(1 / 60.0);
            Assert.Empty(faults);
            Assert.True(HasContent(Pictures.CaptureScreen()), "the picture is empty");
        }
        finally
        {
            Stage.Close(world);
            ObjectManager.mRole = null;
            // The event is static, so a handler left behind would collect the faults of later
            // stages.
            Faults.Reported -= faults.Add;
            ResourceManager.Clear();
            Bundles.CollectGarbage();
        }
    }

    /// <summary>
    /// Compares every fourth pixel in both directions with the corner, so a picture of one colour
    /// counts as empty. At 568 x 320 that is at most 142 x 80 pixels.
    /// </summary>
    private static bool HasContent(Texture picture)
    {
        var corner = picture.GetPixel(0, 0);
        for (int y = 0; y < picture.Height; y += 4)
            for (int x = 0; x < picture.Width; x += 4)
                if (picture.GetPixel(x, y) != corner)
                    return true;
        return false;
    }

    public sealed class Display : IDisposable
    {
        public GameWindow Window { get; } = new(new("stages") { IsOffscreen = true, Width = 568, Height = 320 });

        // Antialiasing would take the processor much longer.
        public Display() => Screen.SceneSamples = 1;

        public void Dispose() => Window.Dispose();
    }
}
