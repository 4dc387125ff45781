/*
 * Renders a two-layered mesh into a 16 x 16 offscreen window, stops half a second into its
 * fade-in, and checks the middle pixel. Red in that pixel shows that the near layer is already
 * drawn, and green would show that the far layer shines through it.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Units;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Scene;

public sealed class FadeTests
{
    [Fact]
    public void TheFarSideOfAFadingBuildingStaysHidden()
    {
        var world = new World();
        using var window = new GameWindow(new("fade") { IsOffscreen = true, Width = 16, Height = 16 });
        using var painter = new Painter(window, world);
        new Node("camera").AddComponent<Camera>();
        var wall = MeshShapes.Quad.Positions;
        var building = new Node("building") { Position = new(0, 0, 1) }.AddComponent<MeshRenderer>();
        // One mesh holds both layers, the green one a unit behind the red one. Its triangles are
        // offset by 4 because the red corners take indices 0 to 3.
        building.Mesh = new()
        {
            Positions = [.. wall, .. wall.Select(static corner => corner + Vector3.UnitZ)],
            Normals = [.. Enumerable.Repeat(-Vector3.UnitZ, 8)],
            Triangles = [.. MeshShapes.Quad.Triangles, .. MeshShapes.Quad.Triangles.Select(static corner => corner + 4)],
            Colors = [.. Enumerable.Repeat(new Color(1, 0, 0), 4), .. Enumerable.Repeat(new Color(0, 1, 0), 4)],
        };
        building.Material = new("Vururodidi/Diffuse");
        SetAlphaForStaticUnit.Start(building.Node, appears: true);
        world.Step(0.5);
        Color middle = Pictures.CaptureScreen().GetPixel(8, 8);
        Assert.True(middle is { R: > 0.1f, G: 0 }, $"{middle}");
    }
}
