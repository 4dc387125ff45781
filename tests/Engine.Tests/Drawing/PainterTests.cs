/*
 * Tests what the painter sends to the graphics device, without a window. The constructor connects
 * a counting device to the fixture's world and adds a camera; a test then places objects with Show
 * and calls DrawsOfAFrame, which steps the world once and returns the recorded draws as pairs of
 * index count and instance count. Expected lists therefore also fix the order of the draws. Other
 * tests compare the device's resource counts before and after some frames to find leaks and
 * needless creation.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Framework.Tests;

namespace Orrin.Engine.Tests.Drawing;

public class PainterTests : EngineFixture
{
    private readonly CountingDevice _device = new();
    private readonly Camera _camera;

    public PainterTests()
    {
        Screen.Resize(800, 400);
        // The painter isn't kept here; World.Step is enough to make it draw.
        _ = new Painter(_device, World);
        _camera = new Node("camera").AddComponent<Camera>();
    }

    [Fact]
    public void DrawsOnlyVisibleObjectsAndCombinesEqualOnes()
    {
        var stone = new Material("Vururodidi/Diffuse");
        // Ten columns in thirty rows, all in front of the camera. The 300 equal cubes arrive as
        // 256 and 44 instances, while the cube behind the camera, the distant sphere and the quad
        // in the masked layer are missing.
        for (int i = 0; i < 300; i++)
            Show(MeshShapes.Cube, new(i % 10 - 5, 0, 20 + i / 10), stone);
        Show(MeshShapes.Cube, new(0, 0, -20), stone);
        Show(MeshShapes.Sphere, new(0, 0, 5000), stone);
        Show(MeshShapes.Quad, new(0, 0, 9), stone).Node.Layer = 3;
        _camera.BaseMask = ~(1 << 3);
        Assert.Equal([(36, 256), (36, 44)], DrawsOfAFrame());

        // Only takes the place of the base mask, which excludes layer 3, so the quad alone is
        // drawn. The next override has the same owner and replaces this one.
        _camera.Override(this, MaskRule.Only, 1 << 3);
        Assert.Equal([(6, 1)], DrawsOfAFrame());
        _camera.Override(this, MaskRule.Nothing);
        Assert.Empty(DrawsOfAFrame());
    }

    [Fact]
    public void ShadowsAreNotDrawnAgainForACameraWithoutASun()
    {
        Show(MeshShapes.Cube, new(0, 0, 9), new Material("Vururodidi/Diffuse"));
        var sun = new Node("sun").AddComponent<Light>();
        (sun.Shadows, sun.Mask) = (ShadowKind.Soft, 1);
        // This camera sees layer 5 only, which the sun's mask leaves out. The two draws are the
        // cube's shadow and the cube itself; a third would mean that the shadows were drawn again.
        var windows = new Node("windows").AddComponent<Camera>();
        (windows.IsOrthographic, windows.BaseMask, windows.Depth) = (true, 1 << 5, 1);
        Assert.Equal([(36, 1), (36, 1)], DrawsOfAFrame());
    }

    [Fact]
    public void AdditionalMaterialsDrawTheMeshAgain()
    {
        var parts = new Mesh { Positions = MeshShapes.Quad.Positions };
        parts.SetTriangles([0, 1, 2], 0);
        parts.SetTriangles([0, 2, 3, 0, 1, 2], 1);
        var renderer = Show(parts, new(0, 0, 5), new Material("Vururodidi/Diffuse"));
        // The first two materials belong to the submeshes with 3 and 6 indices. The third has no
        // submesh of its own and draws all 9.
        renderer.Materials = [renderer.Material, new Material("Vururodidi/Diffuse"), new Material("Vururodidi/Transparent/Diffuse")];
        Assert.Equal([(3, 1), (6, 1), (9, 1)], DrawsOfAFrame());
    }

    [Fact]
    public void DrawsVisibleGroundTilesInOneCall()
    {
        var ground = Ground.WithTiles(12);
        var (earth, baked) = (new Material("Vururodidi/TerrainSplat4"), new Material("Vururodidi/Texture"));
        // Tiles 10 and 11 lie behind the camera. Of the ten in front, tile 5 has another material,
        // which leaves nine instances for the first call.
        for (int tile = 0; tile < 12; tile++)
            Show(ground, new(tile % 4, 0, tile < 10 ? 9 : -9), tile == 5 ? baked : earth).SubMesh = tile;
        Assert.Equal([(6, 9), (6, 1)], DrawsOfAFrame());
    }

    [Fact]
    public void SortsCanvasesAndEffectsByTheirCommonOrder()
    {
        var glow = new Material("Vururodidi/Transparent/Diffuse");
        Show(MeshShapes.Sphere, new(0, 0, 5), glow).Order = 11;
        Show(MeshShapes.Cube, new(0, 0, 5), glow).Order = 21;
        _camera.Widgets.AddRange([CanvasWith(2, order: 20), CanvasWith(1, order: 10), CanvasWith(3, order: 10)]);
        int sphere = MeshShapes.Sphere.Triangles.Length;
        // Widget quads have 6 indices each, so the canvases show up as 6, 18 and 12. The two of
        // order 10 keep the sequence in which they were added, and the sphere of order 11 comes
        // before the canvas of order 20.
        Assert.Equal([(6, 1), (18, 1), (sphere, 1), (12, 1), (36, 1)], DrawsOfAFrame());

        static WidgetBatch CanvasWith(int quads, int order)
        {
            var batch = new WidgetBatch { Order = order };
            for (int i = 0; i < quads; i++)
                batch.Quad(null, Rect.Unit, Rect.Unit, Color.White);
            return batch;
        }
    }

    [Fact]
    public void DrawsTransparentObjectsFromFarToNear()
    {
        var glass = new Material("Vururodidi/Transparent/Diffuse");
        Show(MeshShapes.Sphere, new(0, 0, 5), glass);
        Show(MeshShapes.Cube, new(0, 0, 9), glass);
        Show(MeshShapes.Quad, new(0, 0, 7), glass);
        // The distances are 9, 7 and 5, unlike the sequence in which the objects were made.
        Assert.Equal([(36, 1), (6, 1), (MeshShapes.Sphere.Triangles.Length, 1)], DrawsOfAFrame());
    }

    [Fact]
    public void SplitsWidgetBatchesOnlyWhenNecessary()
    {
        var batch = new WidgetBatch();
        var textures = new Texture[5];
        for (int i = 0; i < textures.Length; i++)
            textures[i] = new(1, 1);
        // Four alternating textures fit into one draw of 8 * 6 indices. The fifth texture starts a
        // second draw and the changed clip a third, which the box can share although it has no
        // texture.
        for (int i = 0; i < 8; i++)
            batch.Quad(textures[i % 4], Rect.Unit, Rect.Unit, Color.White);
        batch.Quad(textures[4], Rect.Unit, Rect.Unit, Color.White);
        batch.Clip = new(0, 0, 1, 1);
        batch.Quad(textures[4], Rect.Unit, Rect.Unit, Color.White);
        batch.Box(Rect.Unit, 0, Color.White);
        _camera.Widgets.Add(batch);
        Assert.Equal([(48, 1), (6, 1), (12, 1)], DrawsOfAFrame());
    }

    [Fact]
    public void AReleasedTextureDoesNotAffectOthers()
    {
        var (released, other) = (new RenderTexture(4, 4), new Texture(1, 1));
        var batch = new WidgetBatch();
        batch.Quad(released, Rect.Unit, Rect.Unit, Color.White);
        batch.Quad(other, Rect.Unit, Rect.Unit, Color.White);
        _camera.Widgets.Add(batch);
        var stage = new Node("stage").AddComponent<Camera>();
        stage.Target = released;
        Show(MeshShapes.Cube, new(0, 0, 9), new Material("Vururodidi/Diffuse"));
        // The cube is drawn once into the texture and once on the screen, followed by both widgets
        // in one call.
        Assert.Equal([(36, 1), (36, 1), (12, 1)], DrawsOfAFrame());
        // Remembers what the second texture unit holds, to compare it after the release.
        int second = _device.Units[1];

        // The camera that drew into the texture must not draw on the screen instead. The other picture must keep its own texture.
        released.Release();
        // The widget of the released texture keeps its place in the batch, so there are still 12
        // indices.
        Assert.Equal([(36, 1), (12, 1)], DrawsOfAFrame());
        Assert.Equal(second, _device.Units[1]);
    }

    [Fact]
    public void WindowsAreDrawnEvenIfAnotherCameraFails()
    {
        // Its bounds throw while the first camera's picture is made, which ends that picture only.
        // The cube is thus drawn once, by the later camera for layer 5.
        new Node("broken").AddComponent<Throws>();
        var windows = new Node("windows").AddComponent<Camera>();
        (windows.BaseMask, windows.Depth) = (1 << 5, 1);
        Show(MeshShapes.Cube, new(0, 0, 9), new Material("Vururodidi/Diffuse")).Node.Layer = 5;
        Assert.Equal([(36, 1)], DrawsOfAFrame());
        ExpectFaults("the picture of camera");
    }

    [Fact]
    public void FreesTheOldTexturesAfterTheScreenIsResized()
    {
        DrawsOfAFrame();
        int textures = _device.Count(ResourceKind.Texture);
        Screen.Resize(1000, 500);
        // The old textures may outlive the resize for some frames, so the count is compared only
        // after forty of them.
        for (int i = 0; i < 40; i++)
            DrawsOfAFrame();
        Assert.Equal(textures, _device.Count(ResourceKind.Texture));
    }

    [Fact]
    public void FreesTheGraphicsMemoryOfUnreferencedObjects()
    {
        DrawsOfAFrame();
        int buffers = _device.Count(ResourceKind.Buffer), textures = _device.Count(ResourceKind.Texture);
        ShowForAFrame();
        Assert.True(_device.Count(ResourceKind.Buffer) > buffers);
        Assert.True(_device.Count(ResourceKind.Texture) > textures);

        // The painter's lists drop their references at the next use.
        DrawsOfAFrame();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        // Another frame after the finalizers have run, in which the painter can free what belonged
        // to the collected objects.
        DrawsOfAFrame();
        Assert.Equal((buffers, textures, 0),
            (_device.Count(ResourceKind.Buffer), _device.Count(ResourceKind.Texture), _device.Count(ResourceKind.VertexArray)));
    }

    [Fact]
    public void CamerasSideBySideReuseTheirTextures()
    {
        _camera.Viewport = new(0, 0, 0.5f, 1);
        // The two pictures are 400 and 200 pixels wide. Textures of both sizes must survive until
        // the next frame, or they would be created anew each time.
        new Node("second").AddComponent<Camera>().Viewport = new(0.5f, 0, 0.25f, 1);
        DrawsOfAFrame();
        int made = _device.CreatedCount;
        DrawsOfAFrame();
        Assert.Equal(made, _device.CreatedCount);
    }

    [Theory]
    [InlineData(0, 0, -5, true)]
    [InlineData(0, 4, -5, false)]
    [InlineData(0, 0, 8, false)]
    public void BoundsIntersectSegments(float x, float y, float z, bool intersects) =>
        Assert.Equal(intersects, new Bounds(new(x, y, z), Vector3.One).Meets(new(0, 0, -10), Vector3.Zero));

    [Fact]
    public void DrawsTheCurrentStateOfAMesh()
    {
        var mesh = new Mesh { Positions = MeshShapes.Quad.Positions, Triangles = [0, 1, 2] };
        Show(mesh, new(0, 0, 5), new Material("Vururodidi/Diffuse"));
        Assert.Equal([(3, 1)], DrawsOfAFrame());

        // A new array with equal content must not disturb the drawing; the longer index list below
        // must show in the very next frame.
        mesh.Positions = [.. mesh.Positions];
        Assert.Equal([(3, 1)], DrawsOfAFrame());

        mesh.Triangles = [0, 1, 2, 0, 2, 3];
        Assert.Equal([(6, 1)], DrawsOfAFrame());
    }

    [Fact]
    public void AFrameWithoutChangesAllocatesNothing()
    {
        var stone = new Material("Vururodidi/Diffuse");
        for (int i = 0; i < 50; i++)
            Show(MeshShapes.Cube, new(i % 10 - 5, 0, 20 + i), stone);
        new Node("sun").AddComponent<Light>().Shadows = ShadowKind.Soft;
        var batch = new WidgetBatch();
        batch.Quad(null, Rect.Unit, Rect.Unit, Color.White);
        _camera.Widgets.Add(batch);
        // Lets lists and caches grow to their final size before allocations are measured.
        for (int i = 0; i < 3; i++)
            DrawsOfAFrame();

        Assert.Equal(0, Allocations.MinPerRound(() => DrawsOfAFrame()));
    }

    /// <summary>A separate method, so that no reference on the stack keeps the objects alive.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private void ShowForAFrame()
    {
        var mesh = new Mesh { Positions = MeshShapes.Quad.Positions, Triangles = [0, 1, 2] };
        var renderer = Show(mesh, new(0, 0, 5), new Material("Vururodidi/Diffuse") { MainTexture = new Texture(4, 4) });
        DrawsOfAFrame();
        // Takes the renderer out of the world, which would otherwise keep the mesh and the texture
        // reachable.
        renderer.Node.DestroyNow();
    }

    private static MeshRenderer Show(Mesh mesh, Vector3 position, Material material)
    {
        var renderer = new Node(mesh.Name).AddComponent<MeshRenderer>();
        renderer.Node.Position = position;
        renderer.Mesh = mesh;
        renderer.Material = material;
        return renderer;
    }

    /// <summary>
    /// Returns the device's own list, which the next call clears, so a result must be checked
    /// before another frame is drawn.
    /// </summary>
    private List<(int Indices, int Instances)> DrawsOfAFrame()
    {
        _device.Draws.Clear();
        World.Step(0.01);
        return _device.Draws;
    }

    private sealed class Throws : MeshRenderer
    {
        public override Bounds Bounds => throw new InvalidOperationException("torn");
    }
}
