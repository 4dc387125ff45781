/*
 * Checks the image effects of a camera and the pool of borrowed render textures. Both tests open
 * an offscreen window with a real painter, and World.Step draws the frames. The first stacks small
 * effects on one camera and reads a pixel back from the screen; the second watches which texture
 * the pool hands out and destroys.
 */
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Tests.Drawing;

public class ImageEffectTests : EngineFixture
{
    [Fact]
    public void AppliesAllEffectsAndSkipsThoseThatDrawNothing()
    {
        using var window = new GameWindow(new("effects") { IsOffscreen = true, Width = 32, Height = 32 });
        using var painter = new Painter(window, World);
        var camera = new Node("camera").AddComponent<Camera>();
        camera.Background = new(0, 1, 0);
        camera.Node.AddComponent<DrawsNothing>();
        // The effect leaves its destination untouched, yet the camera's background must still
        // arrive on the screen.
        Assert.Equal(new Color(0, 1, 0), DrawnColor());

        camera.Node.AddComponent<Throws>();
        var blue = camera.Node.AddComponent<DrawsBlue>();
        camera.Node.AddComponent<HalvesResolution>();
        Assert.Equal(new Color(0, 0, 1), DrawnColor());
        blue.Enabled = false;
        Assert.Equal(new Color(0, 1, 0), DrawnColor());
        // The throwing effect was enabled in the two preceding frames, hence two reports.
        ExpectFaults("broken", "broken");

        camera.Target = new(8, 8) { Samples = 4 };
        camera.Override(this, MaskRule.Only, 1);
        // Fills the small multisampled target first; the second camera then shows it through a
        // widget, and the green must survive that way.
        DrawnColor();
        var screen = new Node("screen").AddComponent<Camera>();
        (screen.IsOrthographic, screen.Near) = (true, -1);
        var canvas = new WidgetBatch();
        canvas.Quad(camera.Target, new(-50, -50, 100, 100), Rect.Unit, Color.White);
        screen.Widgets.Add(canvas);
        Assert.Equal(new Color(0, 1, 0), DrawnColor());
        // The last two frames reported the throwing effect again, and the fixture fails a test
        // that leaves reports in the list.
        Faulted.Clear();

        Color DrawnColor()
        {
            World.Step(0.01);
            return Pictures.CaptureScreen().GetPixel(16, 16);
        }
    }

    [Fact]
    public void ReturnedTexturesAreReusedAndFreedWhenTheirSizeIsNoLongerNeeded()
    {
        using var window = new GameWindow(new("effects") { IsOffscreen = true, Width = 32, Height = 32 });
        using var painter = new Painter(window, World);
        var (first, second) = (Pictures.Borrow(21, 13), Pictures.Borrow(21, 13));
        Assert.NotSame(first, second);
        Pictures.Return(first);
        // Returning a texture twice must do no harm.
        Pictures.Return(first);
        Assert.Same(first, Pictures.Borrow(21, 13));
        Pictures.Return(first);
        // Both textures are free when Borrow is called, and the one returned last comes back. So
        // the first stays unused for a hundred frames and is destroyed.
        for (int i = 0; i < 100; i++)
        {
            World.Step(0.01);
            Pictures.Return(second);
            Assert.Same(second, Pictures.Borrow(21, 13));
        }
        Assert.Equal((true, false), (first.IsDestroyed, second.IsDestroyed));
    }

    private sealed class DrawsNothing : ImageEffect
    {
        protected override void OnPicture(RenderTexture source, RenderTexture? destination) { }
    }

    private sealed class Throws : ImageEffect
    {
        protected override void OnPicture(RenderTexture source, RenderTexture? destination) =>
            throw new InvalidOperationException("broken");
    }

    private sealed class DrawsBlue : ImageEffect
    {
        protected override void OnPicture(RenderTexture source, RenderTexture? destination) => Pictures.Clear(destination, new(0, 0, 1));
    }

    private sealed class HalvesResolution : ImageEffect
    {
        public override int Order => 1;

        protected override void OnPicture(RenderTexture source, RenderTexture? destination)
        {
            // A source of 32 by 32 passes through 16 by 16. The borrowed texture goes back to the
            // pool once its content is copied on.
            var half = Pictures.Borrow(source.Width / 2, source.Height / 2);
            Pictures.Copy(source, half);
            Pictures.Copy(half, destination);
            Pictures.Return(half);
        }
    }
}
