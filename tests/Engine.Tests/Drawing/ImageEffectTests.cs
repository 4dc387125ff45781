using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Tests.Drawing;

public class ImageEffectTests : EngineFixture
{
    [Fact]
    public void APictureGoesThroughAllEffectsAndPastThoseThatDrawNothing()
    {
        using var window = new GameWindow(new("effects") { IsOffscreen = true, Width = 32, Height = 32 });
        using var painter = new Painter(window, World);
        var camera = new Node("camera").AddComponent<Camera>();
        camera.Background = new(0, 1, 0);
        camera.Node.AddComponent<Idle>();
        Assert.Equal(new Color(0, 1, 0), Shown());

        camera.Node.AddComponent<Broken>();
        var blue = camera.Node.AddComponent<Blue>();
        camera.Node.AddComponent<Passing>();
        Assert.Equal(new Color(0, 0, 1), Shown());
        blue.Enabled = false;
        Assert.Equal(new Color(0, 1, 0), Shown());
        ExpectFaults("broken", "broken");

        camera.Target = new(8, 8) { Samples = 4 };
        camera.Override(this, MaskRule.Only, 1);
        Shown();
        var screen = new Node("screen").AddComponent<Camera>();
        (screen.IsOrthographic, screen.Near) = (true, -1);
        var canvas = new WidgetBatch();
        canvas.Quad(camera.Target, new(-50, -50, 100, 100), Rect.Unit, Color.White);
        screen.Widgets.Add(canvas);
        Assert.Equal(new Color(0, 1, 0), Shown());
        Faulted.Clear();

        Color Shown()
        {
            World.Step(0.01);
            return Pictures.CaptureScreen().GetPixel(16, 16);
        }
    }

    [Fact]
    public void BorrowedPicturesAreUsedAgainAndGoWhenNobodyWantsTheirSizeAnyMore()
    {
        using var window = new GameWindow(new("effects") { IsOffscreen = true, Width = 32, Height = 32 });
        using var painter = new Painter(window, World);
        var (one, other) = (Pictures.Borrow(21, 13), Pictures.Borrow(21, 13));
        Assert.NotSame(one, other);
        Pictures.Return(one);
        Pictures.Return(one);
        Assert.Same(one, Pictures.Borrow(21, 13));
        Pictures.Return(one);
        for (int i = 0; i < 100; i++)
        {
            World.Step(0.01);
            Pictures.Return(other);
            Assert.Same(other, Pictures.Borrow(21, 13));
        }
        Assert.Equal((true, false), (one.IsDestroyed, other.IsDestroyed));
    }

    private sealed class Idle : ImageEffect
    {
        protected override void OnPicture(RenderTexture source, RenderTexture? destination) { }
    }

    private sealed class Broken : ImageEffect
    {
        protected override void OnPicture(RenderTexture source, RenderTexture? destination) =>
            throw new InvalidOperationException("broken");
    }

    private sealed class Blue : ImageEffect
    {
        protected override void OnPicture(RenderTexture source, RenderTexture? destination) => Pictures.Clear(destination, new(0, 0, 1));
    }

    private sealed class Passing : ImageEffect
    {
        public override int Order => 1;

        protected override void OnPicture(RenderTexture source, RenderTexture? destination)
        {
            var half = Pictures.Borrow(source.Width / 2, source.Height / 2);
            Pictures.Copy(source, half);
            Pictures.Copy(half, destination);
            Pictures.Return(half);
        }
    }
}
