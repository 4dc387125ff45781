/*
 * Fills a grid with one captioned cell per way of drawing an image. Show creates a cell with the
 * plate sprite and returns the image, on which Fill then changes a single property or adds a
 * component. The plate and the mask are calculated by Draw, which asks a function for the colour
 * of each pixel. The clipped disc and the model between two canvases build their own content on
 * AddCell.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows.Styles;

namespace Orrin.Engine.Windows.Stages;

/// <summary>Images drawn in different ways, and a model between two widgets.</summary>
public sealed class PicturesStage : WindowStage
{
    private const int TextureSize = 96;

    /// <summary>
    /// The texture is 96 pixels wide, so borders of 24 leave a middle of 48. The plate's cut
    /// corners and their gold rim reach about 20 pixels inwards and thus stay within the corner
    /// slices, which don't stretch.
    /// </summary>
    private readonly Sprite _plate = new(MakePlate()) { Border = new(24) };

    protected override void Fill(Node window)
    {
        var grid = window.Find("Frame/Grid")!;
        Show(grid, "simple");
        Show(grid, "nine slices").Kind = ImageKind.Sliced;
        Show(grid, "tinted").Color = Palette.Jade;
        Show(grid, "grey").Material = new Material(Image.AtlasShader);
        grid.FindBelow("grey")!.GetComponent<Image>()!.Color = Color.White with { A = 0 };
        Show(grid, "half faded").Node.AddComponent<OpacityGroup>().Opacity = 0.5f;
        Show(grid, "turned").Node.LocalEulerAngles = new(0, 0, 15);
        foreach (var from in Enum.GetValues<FillFrom>())
        {
            // The caption relies on the order of the enum: values from Clockwise on are named
            // alone, and those before it are read as a side.
            var filled = Show(grid, from >= FillFrom.Clockwise ? $"{from}" : $"from the {from}");
            (filled.Kind, filled.FillFrom, filled.FillAmount) = (ImageKind.Filled, from, 0.7f);
        }

        Show(grid, "masked").Material = Mask(isGrey: false);
        Show(grid, "masked, grey").Material = Mask(isGrey: true);
        ShowClipped(grid);
        ShowModel(grid);
    }

    private static Material Mask(bool isGrey)
    {
        var mask = new Material("Window/Shaped");
        // A distance of 1 is 48 pixels here, so the product is the distance to the rim in pixels.
        // Clamping it gives a disc with a soft edge one pixel wide: 0.99 from the centre, the
        // opacity is 0.48.
        mask.Set("_MaskTex", Draw((x, y) => Color.White with { A = Math.Clamp((1 - MathF.Sqrt(x * x + y * y)) * TextureSize / 2, 0, 1) }));
        mask.Set("_isGray", isGrey ? 1 : 0);
        return mask;
    }

    private static void ShowClipped(Node grid)
    {
        var view = AddCell(grid, "clipped");
        view.AddComponent<ClipArea>();
        // At 150 the disc is wider than the 130 of its view, so some of it is cut off wherever it
        // lies.
        var disc = Add<Image>(view, new(150, 80));
        disc.Style = "primary";
        disc.Node.Area!.AnchoredPosition = new(40, 20);
    }

    /// <summary>A ball between its window's canvas and a canvas of a higher order, clipped like the widgets around it.</summary>
    private static void ShowModel(Node grid)
    {
        var cell = AddCell(grid, "a model between");
        cell.AddComponent<ClipArea>();
        Add<Image>(cell, new(100, 40)).Style = "primary";
        var ball = new Node("ball", cell).AddComponent<MeshRenderer>();
        ball.Node.LocalScale = new(70);
        ball.Node.LocalPosition = new(20, 20, 0);
        ball.Mesh = MeshShapes.Sphere;
        ball.Material = new Material("Vururodidi/Diffuse") { Color = Palette.Vermilion };
        // The order lies between that of the window's canvas and the 2 of the label's own canvas
        // below. All three have to keep this sequence for the ball to appear between the widgets.
        ball.Order = 1;
        new Node("sun") { EulerAngles = new(35, 25, 0) }.AddComponent<Light>();
        var label = Add<Text>(cell, new(100, 30));
        (label.Content, label.Align) = ("on top", Alignment.Centre);
        label.Node.AddComponent<Canvas>().Order = 2;
    }

    private static T Add<T>(Node parent, Vector2 size) where T : Component, new()
    {
        var node = new Node(typeof(T).Name, parent);
        node.AddComponent<Area>().Size = size;
        return node.AddComponent<T>();
    }

    /// <summary>
    /// Returns the content node, not the cell. That node keeps the name as given, by which Fill
    /// finds "grey" again, while the caption is written in lower case. The content is moved up by
    /// 12 to make room for the caption at the lower edge.
    /// </summary>
    private static Node AddCell(Node grid, string name)
    {
        var cell = new Node("cell", grid);
        cell.AddComponent<Area>();
        var title = Add<Text>(cell, new(148, 20));
        title.Node.Area!.SetAnchors(new(0.5f, 0), new(0.5f, 0));
        (title.Content, title.FontSize, title.Color, title.Align) = (name.ToLowerInvariant(), 14, Palette.PaperDim, Alignment.Centre);
        var content = new Node(name, cell);
        content.AddComponent<Area>().Size = new(130, 84);
        content.Area!.AnchoredPosition = new(0, 12);
        return content;
    }

    private static Texture MakePlate() => Draw((x, y) =>
    {
        // Limiting the sum of both distances cuts the corners off diagonally, while the larger
        // distance limits the straight sides.
        float edge = Math.Max(MathF.Abs(x), MathF.Abs(y)), corner = MathF.Abs(x) + MathF.Abs(y);
        if (corner > 1.65f || edge > 0.97f)
            return Color.Clear;
        if (edge > 0.86f || corner > 1.45f)
            return Palette.Gold;
        // Multiplying by 8 divides each axis into 16 steps of 6 pixels. Where the two step numbers
        // add up to an odd number, the gradient moves on by 0.06, which makes a faint chequered
        // pattern.
        return Color.Lerp(Palette.Vermilion, Palette.InkLight, (y + 1) / 2 + ((int)((x + 1) * 8) + (int)((y + 1) * 8)) % 2 * 0.06f);
    });

    private static Texture Draw(Func<float, float, Color> colorAt)
    {
        var texture = new Texture(TextureSize, TextureSize) { KeepsPixels = true, Repeats = false };
        // Goes through the pixels row by row and passes their centres, scaled to between -1 and 1.
        // The half pixel keeps the picture symmetrical: columns 0 and 95 give about -0.99 and
        // 0.99.
        foreach (int i in Enumerable.Range(0, TextureSize * TextureSize))
            texture.SetPixel(i % TextureSize, i / TextureSize,
                colorAt((i % TextureSize + 0.5f) / TextureSize * 2 - 1, (i / TextureSize + 0.5f) / TextureSize * 2 - 1));
        return texture;
    }

    private Image Show(Node grid, string name)
    {
        var image = AddCell(grid, name).AddComponent<Image>();
        image.Sprite = _plate;
        return image;
    }
}
