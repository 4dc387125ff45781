/*
 * Checks that a MomentaryEffect changes the camera's picture as long as one of the owners that
 * began it has not ended it, and only while ImageEffectSwitch is on. The nested Blue effect makes
 * this visible by painting the picture blue, and IsBlue draws a frame offscreen and reads the
 * middle pixel.
 */
using Orrin.Client.Presentation;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Tests.Presentation;

public sealed class MomentaryEffectTests
{
    [Fact]
    public void LastsUntilAllItsOwnersHaveEndedIt()
    {
        var world = new World();
        (SystemSetting.ImageQuality, SystemSetting.ImageEffectSwitch) = (GameQuality.HIGH, true);
        using var window = new GameWindow(new("moments") { IsOffscreen = true, Width = 32, Height = 32 });
        using var painter = new Painter(window, world);
        var camera = new Node("camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        var blue = camera.Node.AddComponent<Blue>();
        Assert.False(IsBlue());

        object skill = new(), cutscene = new();
        blue.Begin(skill);
        blue.Begin(cutscene);
        blue.End(skill);
        // The same owner ends twice. A plain counter would go from 2 to 0 here and drop the
        // cutscene's claim.
        blue.End(skill);
        Assert.True(IsBlue());
        blue.End(cutscene);
        Assert.False(IsBlue());

        SystemSetting.ImageEffectSwitch = false;
        blue.Begin(skill);
        Assert.False(IsBlue());
        SystemSetting.ImageEffectSwitch = true;

        bool IsBlue()
        {
            // The step draws a new frame, without which the capture would show the state before
            // the last Begin or End.
            world.Step(0.01);
            return Pictures.CaptureScreen().GetPixel(16, 16) == new Color(0, 0, 1);
        }
    }

    private sealed class Blue : MomentaryEffect
    {
        protected override void OnPicture(RenderTexture source, RenderTexture? destination) => Pictures.Clear(destination, new(0, 0, 1));
    }
}
