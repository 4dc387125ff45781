/*
 * Supplies the picture for the texts, which come from the layout itself. Fill draws a face pixel
 * by pixel and registers a static lookup on Text that knows only the name "smile" and returns null
 * for others.
 */
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Windows.Stages;

/// <summary>Texts in three scripts with colours, sizes, outlines, a picture and links.</summary>
public sealed class TextsStage : WindowStage
{
    protected override void Fill(Node window)
    {
        var face = new Sprite(MakeFace());
        Text.FindPicture = name => name == "smile" ? face : null;
    }

    private static Texture MakeFace()
    {
        const int size = 64;
        var texture = new Texture(size, size, name: "smile") { KeepsPixels = true };
        for (int y = 0; y < size; y++)
            for (int x = 0; x < size; x++)
                texture.SetPixel(x, y, ColorAt((x + 0.5f) / size * 2 - 1, (y + 0.5f) / size * 2 - 1));
        return texture;
    }

    private static Color ColorAt(float x, float y)
    {
        float distance = MathF.Sqrt(x * x + y * y);
        // The absolute value of x mirrors one eye to both sides. The mouth is the lower part of a
        // ring with a radius of 0.55.
        bool isEye = (MathF.Abs(x) - 0.33f) * (MathF.Abs(x) - 0.33f) + (y - 0.25f) * (y - 0.25f) < 0.014f;
        bool isMouth = y < -0.1f && MathF.Abs(distance - 0.55f) < 0.06f;
        var color = isEye || isMouth ? new Color(0.3f, 0.18f, 0.05f) : new Color(0.96f, 0.78f, 0.35f);
        // A distance of 1 is 32 pixels, so the edge fades over one pixel.
        return color with { A = Math.Clamp((1 - distance) * 32, 0, 1) };
    }
}
