/*
 * Builds the benchmark's scene once in the constructor and then animates it frame by frame. Each
 * ScenePart has a parent node in _parts, under which the Add methods hang that part's renderers,
 * so Show can switch a whole part with one flag. Widgets differ: they are quads in _canvas, which
 * a second camera draws over the first one's picture. DrawFrame writes new bone rotations and
 * quads for the parts that are shown, then steps the world.
 */
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Benchmarks;

/// <summary>The reference scene, drawn as the game does it: with nodes, renderers, and a canvas that changes in every frame.</summary>
internal sealed class EngineSide : IBenchmarkSide
{
    private readonly World _world = new();
    private readonly Painter _painter;
    private readonly Dictionary<ScenePart, Node> _parts = [];
    /// <summary>
    /// The index of a skeleton is its character's number, which DrawFrame passes to BoneRotation.
    /// </summary>
    private readonly List<Node[]> _skeletons = [];
    private readonly WidgetBatch _canvas = new();
    private readonly Texture _icons = new(64, 64);
    private readonly Texture _glyphs = new(64, 64, TextureFormat.Red);
    private readonly Camera _screen;

    public EngineSide(GameWindow window, ReferenceScene scene)
    {
        _painter = new(window, _world);
        var camera = new Node("camera").AddComponent<Camera>();
        camera.Node.Position = BenchmarkView.Eye;
        camera.Node.LookAt(Vector3.Zero);
        camera.FieldOfView = BenchmarkView.FieldOfView;
        new Node("sun") { EulerAngles = new(50, 30, 0) }.AddComponent<Light>();

        // Half the screen height as orthographic size makes one unit one pixel. Depth 1 is above
        // the first camera's default of 0, so this camera draws later, and clearing just the depth
        // keeps the picture below.
        _screen = new Node("screen").AddComponent<Camera>();
        (_screen.IsOrthographic, _screen.OrthographicSize, _screen.Clear, _screen.Depth) = (true, Screen.Height / 2f, CameraClear.Depth, 1);
        _screen.BaseMask = 1 << 31;
        // The Add methods look up these nodes as parents, so they must exist first.
        foreach (var part in Enum.GetValues<ScenePart>())
            _parts[part] = new(part.ToString());
        AddGround(scene);
        AddUnits(scene);
        AddCharacters(scene);
    }

    public int CallCount => _painter.CallCount;

    public void Show(ScenePart part, bool shown)
    {
        // The Widgets node has no children. Its flag tells DrawFrame whether to fill the canvas,
        // while the camera's node decides whether the canvas is drawn.
        _parts[part].Active = shown;
        if (part == ScenePart.Widgets)
            _screen.Node.Active = shown;
    }

    public void DrawFrame(float time)
    {
        if (_parts[ScenePart.Characters].Active)
            for (int character = 0; character < _skeletons.Count; character++)
                for (int bone = 0; bone < ReferenceScene.BonesPerCharacter; bone++)
                    _skeletons[character][bone].LocalRotation = ReferenceScene.BoneRotation(character, bone, time);
        // The frame number moves the quads up by its remainder modulo 3: time 0.5 gives frame 30
        // and no shift, frame 31 a shift of 1.
        if (_parts[ScenePart.Widgets].Active)
            FillCanvas((int)(time * 60));
        _world.Step(1 / 60.0);
    }

    public void Dispose() => _painter.Dispose();

    private void AddGround(ReferenceScene scene)
    {
        foreach (var region in scene.Regions)
        {
            var material = new Material("Vururodidi/TerrainSplat4");
            material.Set("_Control", new Texture(64, 64 * region.SubMeshCount) { Layers = region.SubMeshCount });
            // Each submesh gets its own renderer, so 9 regions of 25 tiles make 225 renderers,
            // while the tiles of a region share a material.
            for (int tile = 0; tile < region.SubMeshCount; tile++)
                Add(ScenePart.Ground, region, material, Matrix4x4.Identity).SubMesh = tile;
        }
    }

    private void AddUnits(ReferenceScene scene)
    {
        var material = new Material("Vururodidi/Diffuse");
        for (int i = 0; i < scene.UnitTransforms.Length; i++)
            Add(ScenePart.Units, scene.KindMeshes[i % ReferenceScene.UnitKinds], material, scene.UnitTransforms[i]);
    }

    private void AddCharacters(ReferenceScene scene)
    {
        var material = new Material("Custom/CharacterWithRimLight");
        foreach (var position in scene.CharacterPositions)
        {
            var renderer = new Node("character", _parts[ScenePart.Characters]) { LocalPosition = position }
                .AddComponent<SkinnedMeshRenderer>();
            var bones = new Node[ReferenceScene.BonesPerCharacter];
            // Each bone is a child of the one before, so rotations add up along the column. The
            // steps must match the body's bind poses.
            for (int bone = 0; bone < bones.Length; bone++)
                bones[bone] = new("bone", bone == 0 ? renderer.Node : bones[bone - 1]) { LocalPosition = new(0,
                    bone == 0 ? 0 : BenchmarkView.BoneStep, 0) };
            (renderer.Mesh, renderer.Material, renderer.Bones) = (scene.Body, material, bones);
            _skeletons.Add(bones);
        }
    }

    private MeshRenderer Add(ScenePart part, Mesh mesh, Material material, Matrix4x4 transform)
    {
        // The scale is dropped, so a transform may hold only rotation and translation, as those of
        // the scene do.
        Matrix4x4.Decompose(transform, out _, out var rotation, out var position);
        var renderer = new Node("thing", _parts[part]) { LocalPosition = position, LocalRotation = rotation }.AddComponent<MeshRenderer>();
        (renderer.Mesh, renderer.Material) = (mesh, material);
        return renderer;
    }

    private void FillCanvas(int frame)
    {
        _canvas.Clear();
        // The batch stays in the camera's list after the first frame; adding it again would list
        // it twice.
        if (_screen.Widgets.Count == 0)
            _screen.Widgets.Add(_canvas);
        for (int window = 0; window < ReferenceScene.Windows; window++)
        {
            var area = BenchmarkView.Window(window);
            _canvas.Clip = area;
            for (int i = 0; i < ReferenceScene.IconsPerWindow; i++)
                _canvas.Quad(_icons, BenchmarkView.Quad(area, i, frame), Rect.Unit, Color.White, WidgetEffect.AtlasPicture);
            // Numbers start at 0 again, so the glyphs lie over the first 40 of the window's 60
            // icons.
            for (int i = 0; i < ReferenceScene.GlyphsPerWindow; i++)
                _canvas.Quad(_glyphs, BenchmarkView.Quad(area, i, frame), Rect.Unit, Color.White, WidgetEffect.Text);
        }
    }
}
