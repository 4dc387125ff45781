using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Tests.Drawing;

public class CameraTests : EngineFixture
{
    private readonly Camera _camera;

    public CameraTests()
    {
        Screen.Resize(800, 400);
        _camera = new Node("camera").AddComponent<Camera>();
    }

    [Fact]
    public void MaskOverridesCanEndInAnyOrder()
    {
        object window = new(), cue = new();
        _camera.BaseMask = 0b0111;
        _camera.Override(window, MaskRule.Nothing);
        _camera.Override(cue, MaskRule.Plus, 0b1000);
        Assert.Equal(0b1000, _camera.Mask);

        _camera.BaseMask = 0b0011;
        _camera.EndOverride(window);
        _camera.EndOverride(window);
        Assert.Equal(0b1011, _camera.Mask);

        _camera.Override(cue, MaskRule.Without, 0b0001);
        Assert.Equal(0b0010, _camera.Mask);
        _camera.EndOverride(cue);
        Assert.Equal(0b0011, _camera.Mask);
    }

    [Theory]
    [InlineData(false, 0, 0, 10, 400, 200, 10)]
    [InlineData(false, 20, 10, 10, 800, 400, 10)]
    [InlineData(false, 0, 0, -5, 400, 200, -5)]
    [InlineData(true, 0, -10, 3, 400, 0, 3)]
    public void ConvertsBetweenWorldAndScreenPoints(bool orthographic, float x, float y, float z, float screenX, float screenY, float depth)
    {
        _camera.FieldOfView = 90;
        _camera.IsOrthographic = orthographic;
        _camera.OrthographicSize = 10;
        _camera.Node.Position = new(5, 1, -3);
        _camera.Node.EulerAngles = new(0, 90, 0);
        // The camera looks along +x now, so its right is −z.
        var point = _camera.Node.Position + new Vector3(z, y, -x);

        var screenPoint = _camera.WorldToScreen(point);
        AssertNear(new(screenX, screenY, depth), screenPoint);
        AssertNear(point, _camera.ScreenToWorld(screenPoint));
        if (depth > 0)
        {
            var ray = _camera.ScreenToRay(new(screenPoint.X, screenPoint.Y));
            AssertNear(point, ray.At(Vector3.Dot(point - ray.Origin, ray.Direction)));
        }
    }

    [Fact]
    public void MatricesAgreeWithScreenPoints()
    {
        _camera.Node.Position = new(1, 2, 3);
        _camera.Node.EulerAngles = new(20, 130, 0);
        _camera.Viewport = new(0.5f, 0, 0.5f, 1);
        var point = _camera.Node.Position + _camera.Node.Forward * 7 + _camera.Node.Up + _camera.Node.Right * 0.5f;

        var clip = Vector4.Transform(new Vector4(point, 1), _camera.View * _camera.Projection);
        var screen = _camera.WorldToScreen(point);
        Assert.Equal(400 + (clip.X / clip.W + 1) * 200, screen.X, 0.01f);
        Assert.Equal((clip.Y / clip.W + 1) * 200, screen.Y, 0.01f);
        Assert.Equal(7, screen.Z, 0.001f);
        Assert.InRange(clip.Z / clip.W, -1, 1);
    }

    private static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.01f, $"{expected} but was {actual}");
}
