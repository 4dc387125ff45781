/*
 * Tests shaders and materials, mostly by drawing a frame into a small offscreen window and reading
 * pixels of the captured screen. The order matters there: window and painter come first, then the
 * camera and the objects, and World.Step draws them before anything is checked. The last test has
 * no window or painter and uses materials purely as data.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Tests.Drawing;

public class ShaderTests : EngineFixture
{
    [Fact]
    public void AllVariantsOfAllShadersCompile()
    {
        using var window = new GameWindow(new("shaders") { IsOffscreen = true, Width = 64, Height = 64 });
        using var painter = new Painter(window, World);
        new Node("camera").AddComponent<Camera>();
        new Node("sun").AddComponent<Light>().Shadows = ShadowKind.Soft;
        World.Atmosphere.Lightmaps.Add(Texture.Grey);
        // A skinned quad with one weight for each of its four corners and a single bone.
        var body = new Mesh
        {
            Positions = MeshShapes.Quad.Positions,
            Triangles = MeshShapes.Quad.Triangles,
            BoneWeights = new BoneWeight[4],
            BindPoses = [Matrix4x4.Identity],
        };
        foreach (string name in ShaderCatalog.Names)
        {
            // In front of the camera, since objects out of sight wouldn't be drawn and their
            // shaders not exercised.
            var node = new Node(name) { Position = new(0, 0, 5) };
            var staticRenderer = node.AddComponent<MeshRenderer>();
            staticRenderer.Mesh = MeshShapes.Quad;
            // Uses the grey lightmap added above. Together with the skinned renderer, which
            // receives no shadows, each shader is drawn in two different variants.
            staticRenderer.Lightmap = 0;
            var skinnedRenderer = node.AddComponent<SkinnedMeshRenderer>();
            skinnedRenderer.Mesh = body;
            skinnedRenderer.Bones = [node];
            skinnedRenderer.ReceivesShadows = false;
            staticRenderer.Material = skinnedRenderer.Material = new(name);
        }

        World.Step(0.01);
        Assert.All(ShaderCatalog.Names, name => Assert.True(Shader.Find(name)!.IsSupported));
        // Guards against a frame that draws too little to prove anything.
        Assert.True(painter.CallCount > ShaderCatalog.Names.Count());
    }

    [Fact]
    public void ShowsChangedPixelsOfTextures()
    {
        using var window = new GameWindow(new("textures") { IsOffscreen = true, Width = 16, Height = 16 });
        using var painter = new Painter(window, World);
        // The camera stands at z = 0 like the widgets, so the near plane has to lie behind it.
        var camera = new Node("camera").AddComponent<Camera>();
        (camera.IsOrthographic, camera.Near) = (true, -1);
        // Without smoothing the two pixels don't blend. The upper one, at y = 1, covers the upper
        // half of the screen, where the test reads.
        var texture = new Texture(1, 2) { KeepsPixels = true, Smooth = false };
        var canvas = new WidgetBatch();
        canvas.Quad(texture, new(-50, -5, 100, 10), Rect.Unit, Color.White);
        canvas.Quad(new(1, 1), new(-50, -5, 1, 1), Rect.Unit, Color.White);
        camera.Widgets.Add(canvas);
        // The second round changes a texture that has already been drawn, so the new pixel must
        // reach the device again.
        foreach (var color in (Color[])[new(1, 0, 0), new(0, 1, 0)])
        {
            texture.SetPixel(0, 1, color);
            World.Step(0.01);
            Assert.Equal(color, Pictures.CaptureScreen().GetPixel(8, 12));
        }
    }

    [Fact]
    public void DrawsWidgetsBehindModelsAndNextToOtherMaterials()
    {
        using var window = new GameWindow(new("widgets") { IsOffscreen = true, Width = 16, Height = 16 });
        using var painter = new Painter(window, World);
        var camera = new Node("camera").AddComponent<Camera>();
        (camera.IsOrthographic, camera.Near) = (true, -1);
        // Small and off to the corner, so that it is part of the frame but doesn't cover the
        // pixels read below.
        var model = new Node("model") { LocalPosition = new(4, 4, 0), LocalScale = new(0.1f) }.AddComponent<MeshRenderer>();
        (model.Mesh, model.Material) = (MeshShapes.Quad, new("Vururodidi/Diffuse"));
        var canvas = new WidgetBatch { Order = 1 };
        canvas.Quad(null, new(-5, -5, 10, 5), Rect.Unit, new(1, 0, 0));
        // Applies to the quads added from here on; the red one keeps the default material.
        canvas.Material = new("Window/Shaped");
        canvas.Quad(null, new(-5, 0, 10, 5), Rect.Unit, new(0, 1, 0));
        camera.Widgets.Add(canvas);
        World.Step(0.01);
        var picture = Pictures.CaptureScreen();
        Assert.Equal((new Color(1, 0, 0), new Color(0, 1, 0)), (picture.GetPixel(8, 4), picture.GetPixel(8, 12)));
    }

    [Fact]
    public void EachGroundTileHasItsOwnPositionAndWeights()
    {
        using var window = new GameWindow(new("ground") { IsOffscreen = true, Width = 16, Height = 16 });
        using var painter = new Painter(window, World);
        var camera = new Node("camera").AddComponent<Camera>();
        (camera.IsOrthographic, camera.OrthographicSize, camera.Near) = (true, 1, -1);
        // Row n holds the weights of tile n: tile 0 takes the red texture and tile 2 the green
        // one. Tile 1 isn't shown.
        var weights = new Texture(1, 3) { Layers = 3 };
        weights.SetPixel(0, 0, new(1, 0, 0, 0));
        weights.SetPixel(0, 2, new(0, 1, 0, 0));
        var earth = new Material("Vururodidi/TerrainSplat4");
        earth.Set("_Control", weights);
        earth.Set("_Splat0", Plain(new(1, 0, 0)));
        earth.Set("_Splat1", Plain(new(0, 1, 0)));
        var ground = Ground.WithTiles(3);
        // Tile 2 is added first, so a tile's place in the draw call doesn't match its number.
        // Mixing up the two would give wrong colours.
        foreach (int tile in (int[])[2, 0])
        {
            var renderer = new Node("tile") { Position = new(tile - 1, 0, 0) }.AddComponent<MeshRenderer>();
            (renderer.Mesh, renderer.SubMesh, renderer.Material) = (ground, tile, earth);
        }

        World.Step(0.01);
        var picture = Pictures.CaptureScreen();
        // The view spans x = -1 to 1, so pixel 2 is at about -0.69, on tile 0 around -1. Pixel 13
        // is at 0.69, on tile 2, and pixel 8 falls into the gap between them.
        var (left, middle, right) = (picture.GetPixel(2, 8), picture.GetPixel(8, 8), picture.GetPixel(13, 8));
        // Light changes the brightness, so only the presence or absence of a colour is checked.
        Assert.True(left is { R: > 0.1f, G: 0 } && right is { R: 0, G: > 0.1f }, $"{left} {right}");
        Assert.Equal(camera.Background, middle with { A = camera.Background.A });

        static Texture Plain(Color color)
        {
            var texture = new Texture(1, 1);
            texture.SetPixel(0, 0, color);
            return texture;
        }
    }

    [Fact]
    public void MaterialPropertiesWorkWithoutAGraphicsDevice()
    {
        var stone = new Material("Vururodidi/Specular Light");
        Assert.True(stone.Has("_MainTex") && stone.Has("_Color") && !stone.Has("_Splat0"));
        Assert.Equal(0.5f, stone.GetFloat("_Shininess"));
        stone.SetTextureScale("_MainTex", new(3, 2));
        stone.SetTextureOffset("_MainTex", new(0.5f, 0));
        stone.Color = new(1, 0, 0, 0.5f);

        var copy = new Material(stone) { Shader = Shader.Find("Vururodidi/Transparent/Diffuse")! };
        // Changed after copying, to show that the copy has its own values. Those also survive the
        // change of shader, while the queue of 3000 comes with the new one.
        stone.Color = Color.White;
        Assert.Equal((new Color(1, 0, 0, 0.5f), new Vector2(3, 2), 3000), (copy.Color, copy.GetTextureScale("_MainTex"), copy.Queue));
        Assert.Null(Shader.Find("Vururodidi/None"));
    }
}
