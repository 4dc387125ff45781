/*
 * Fills one WidgetBatch with samples of its features and hands it to an orthographic camera. Quads
 * appear in the order of the calls, so the frame comes first. Opacity, Clip and Transform affect
 * only quads added later; each is therefore set just before its sample and reset after it.
 */
using System.Numerics;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;

namespace Orrin.Engine.Drawing.Stages;

/// <summary>What a <see cref="WidgetBatch"/> can draw: boxes, borders, shadows, pictures, clipping, opacity.</summary>
public sealed class WidgetBatchStage : Stage
{
    private static readonly Color s_ink = Color.FromBytes(0x14, 0x20, 0x1F, 235);
    private static readonly Color s_gold = Color.FromBytes(0xCD, 0xA4, 0x5E);
    private static readonly Color s_jade = Color.FromBytes(0x5F, 0xA8, 0x8A);

    public override void Build()
    {
        var camera = new Node("camera").AddComponent<Camera>();
        camera.IsOrthographic = true;
        camera.OrthographicSize = Screen.Height / 2f;
        // The batch's World stays the identity, so its quads lie at z = 0, level with the camera;
        // a near plane behind it keeps them in view.
        camera.Near = -100;
        camera.Background = new(0.55f, 0.62f, 0.6f);
        camera.Clear = CameraClear.Color;

        var batch = new WidgetBatch();
        camera.Widgets.Add(batch);
        DrawFrame(batch, new(-400, -220, 800, 440));
        for (int i = 0; i < 5; i++)
            batch.Box(new(-360 + i * 90, 90, 72, 72), i * 9, s_jade, line: i * 2);

        var picture = MakePicture();
        batch.Quad(picture, new(-360, -20, 72, 72), Rect.Unit, Color.White);
        batch.Quad(picture, new(-270, -20, 72, 72), Rect.Unit, Color.White, WidgetEffect.Grey);
        batch.Quad(picture, new(-180, -20, 72, 72), Rect.Unit, Color.White.WithAlpha(0), WidgetEffect.AtlasPicture);
        batch.Opacity = 0.4f;
        batch.Quad(picture, new(-90, -20, 72, 72), Rect.Unit, Color.White, WidgetEffect.AtlasPicture);
        batch.Opacity = 1;
        // Cuts 22 units off the right, 12 off the top and 20 off the bottom of the next quad.
        batch.Clip = new(0, 0, 50, 40);
        batch.Quad(picture, new(0, -20, 72, 72), Rect.Unit, s_gold);
        batch.Clip = null;
        // The rotation applies first, so the box turns about its own centre, which then lands at
        // (180, 60).
        batch.Transform = Matrix3x2.CreateRotation(0.5f) * Matrix3x2.CreateTranslation(180, 60);
        batch.Box(new(-60, -20, 120, 40), 6, s_gold, bottom: s_jade);
        batch.Transform = Matrix3x2.Identity;
        // The repeated last corner collapses the quad's second triangle.
        batch.Quad(picture, [new(new(260, -20), default), new(new(296, 52), new(0.5f, 1)), new(new(332, -20), new(1, 0)), new(new(332, -20), new(1, 0))], Color.White);
    }

    private static void DrawFrame(WidgetBatch batch, Rect area)
    {
        // Back to front: the shadow, shifted down by 8, must precede the fill that covers its
        // middle.
        batch.Box(new(area.X, area.Y - 8, area.Width, area.Height), 6, Color.Black.WithAlpha(0.5f), softness: 24);
        batch.Box(area, 6, s_ink);
        batch.Box(area, 6, s_gold, line: 1.5f);
        batch.Box(new(area.X + 8, area.Top - 52, area.Width - 16, 1), 0, s_gold.WithAlpha(0.5f));
    }

    private static Texture MakePicture()
    {
        var texture = new Texture(32, 32) { KeepsPixels = true };
        for (int y = 0; y < 32; y++)
            for (int x = 0; x < 32; x++)
                texture.SetPixel(x, y, Vector2.Distance(new(x, y), new(15.5f, 15.5f)) > 15 ? Color.Clear : new(x / 31f, y / 31f, 0.3f));
        return texture;
    }
}
