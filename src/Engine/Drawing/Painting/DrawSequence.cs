using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Drawing;

/// <summary>
/// The draw calls of one camera, or of the sun for its shadows. Objects are collected and sorted, and equal neighbours are drawn by one
/// call.
/// </summary>
internal sealed class DrawSequence(GraphicsDevice device, Constants constants)
{
    /// <summary>From this queue on, materials are transparent and drawn back to front.</summary>
    private const int FirstTransparentQueue = 2501;

    /// <summary>
    /// Opaque objects that extend farther from their centre count as background, such as mountains. They are drawn after the other scenery,
    /// which hides most of them.
    /// </summary>
    private const float BackdropExtent = 120;

    /// <summary>Limits how many coarse levels are created for one picture, since that takes some milliseconds.</summary>
    private const int CoarseVerticesPerPicture = 8000;

    private const int VectorsPerObject = 4;
    private const int MaxInstances = Constants.MaxBlockSize / 16 / VectorsPerObject;

    private static readonly DrawState s_shadowState = new(Culling: Culling.None, NoColorWrite: true, DepthOffset: 2);

    private static long s_lastSequenceId;

    private readonly List<MaterialUse> _uses = [];
    private readonly List<Call> _calls = [];

    /// <summary>The byte offset of each tile's indices.</summary>
    private readonly List<nint> _tileStarts = [];

    /// <summary>How many indices each tile has.</summary>
    private readonly List<uint> _tileCounts = [];
    private Item[] _items = new Item[256];
    private ulong[] _keys = new ulong[256];
    private int[] _order = new int[256];
    private long _sequenceId;
    private int _usedMaterials;
    private int _count;

    /// <summary>The block with the data of objects that have no block of their own.</summary>
    private (int Block, int Count, int End) _objects;
    private ShaderSwitches _switches;
    private Camera? _camera;

    /// <summary>The texture for objects without a lightmap.</summary>
    private int _hillShade;
    private SunShadow? _shadow;

    private int _coarseVerticesLeft;
    private Vector3 _cameraPosition;
    private Vector3 _forward;

    public Constants Constants => constants;

    /// <summary>The calls that <see cref="BuildCalls"/> has made.</summary>
    public int CallCount => _calls.Count;

    public bool IsForShadows => _switches.HasAny(ShaderSwitches.DepthOnly);

    /// <param name="shadow">If set, objects that it can't reach are drawn by a variant without shadows.</param>
    public void Begin(Camera camera, ShaderSwitches switches, SunShadow? shadow = null)
    {
        Array.Clear(_items, 0, _count);
        (_count, _usedMaterials, _coarseVerticesLeft) = (0, 0, CoarseVerticesPerPicture);
        _sequenceId = ++s_lastSequenceId;
        _calls.Clear();
        _tileStarts.Clear();
        _tileCounts.Clear();
        (_camera, _switches, _shadow) = (camera, switches, shadow);
        (_cameraPosition, _forward) = (camera.Node.Position, camera.Node.Forward);
        _hillShade = IsForShadows ? 0 : camera.World.Atmosphere.HillShade.OrNull()?.Prepare(device) ?? 0;
    }

    /// <summary>
    /// Adds a sub-mesh, or the whole mesh with −1. <paramref name="layer"/> counts the extra materials that draw it again.
    /// </summary>
    public void Add(Renderer renderer, Material material, Mesh mesh, int subMesh, int layer)
    {
        if (!CanDraw(material) || mesh.Prepare(device) is not { } memory)
            return;
        var use = Use(material, renderer);
        int lightmap = LightmapOf(renderer), queue = QueueOf(renderer, material);
        ref var item = ref Append(renderer.Order, queue, out int index);
        (item.Use, item.Mesh, item.Renderer, item.SubMesh) = (use, memory, renderer, subMesh);
        (item.Lightmap, item.Switches, item.Clip) =
            (lightmap, SwitchesOf(renderer, lightmap) & material.Shader.RelevantSwitches, ClipOf(renderer));
        item.Level = LevelOf(renderer, mesh, memory);
        _keys[index] |= queue >= FirstTransparentQueue
            ? BackToFront(renderer) | (uint)Math.Min(layer, 7)
            : (ulong)Math.Min(layer, 7) << 32 | (ulong)(use.Index & 0xFFF) << 20 | (ulong)(memory.VertexArray & 0x3FFF) << 6
                | (item.Switches.HasAny(ShaderSwitches.Unshaded) ? 1u << 5 : 0) | (uint)(lightmap & 0x3) << 3 | (uint)item.Level;
    }

    /// <summary>
    /// Adds up to 256 copies of a mesh, and returns their data for the renderer to fill: four vectors for each, which its shader
    /// understands. Empty when there is nothing to draw.
    /// </summary>
    public Span<Vector4> AddInstances(Renderer renderer, Material material, Mesh mesh, int instances)
    {
        if (!CanDraw(material) || mesh.Prepare(device) is not { } memory)
            return [];
        var use = Use(material, renderer);
        ref var item = ref Append(renderer.Order, QueueOf(renderer, material), out int index);
        item = new()
        {
            Use = use,
            Mesh = memory,
            Renderer = renderer,
            SubMesh = -1,
            Objects = constants.Begin(),
            Instances = instances,
            Switches = _switches,
            Clip = ClipOf(renderer),
        };
        _keys[index] |= BackToFront(renderer);
        return constants.Add(instances * VectorsPerObject);
    }

    public void Add(WidgetBatch batch, int number)
    {
        ref var item = ref Append(batch.Order, batch.Queue, out int index);
        item = new() { Widgets = batch };
        _keys[index] |= (uint)number;
    }

    /// <summary>Adds a material that fills the picture behind everything solid.</summary>
    public void AddSky(Material sky)
    {
        if (!CanDraw(sky))
            return;
        var use = Use(sky, null);
        Append(0, FirstTransparentQueue - 1, out _) = new() { Use = use, Switches = _switches };
    }

    /// <summary>Sorts the objects, writes their data and builds the calls.</summary>
    public void BuildCalls()
    {
        Array.Sort(_keys, _order, 0, _count);
        _objects = default;
        for (int first = 0; first < _count;)
        {
            ref var item = ref _items[_order[first]];
            int end = first + 1;
            if (item.Widgets != null)
                AddCalls(item.Widgets);
            else if (item.Mesh == null)
                AddCalls(item, 0, 0, 0, 0);
            else if (item.Instances > 0)
                AddCalls(item, item.Objects, 0, 0, item.Instances);
            else if (item.Mesh.Tiles > 0 && item.SubMesh >= 0)
                AddTiles(first, out end);
            else if (item.Renderer.BoneCount > 0)
                AddCalls(item, 0, 0, BonesOf((SkinnedMeshRenderer)item.Renderer), 1);
            else
                AddCalls(item, WriteObjects(first, out end), _objects.Count - (end - first), 0, end - first);
            first = end;
        }
    }

    public void Draw()
    {
        MaterialUse? material = null;
        int lightmap = -1, values = -1, objects = -1, bones = 0;
        device.SetConstants(ConstantSlots.Objects, constants.Buffer, 0, Constants.MaxBlockSize);
        foreach (ref readonly var call in CollectionsMarshal.AsSpan(_calls))
        {
            if (material != call.Use)
            {
                material = call.Use;
                // A material without values has the same offset as the material after it, so the size must suit both.
                if (values != material.Constants)
                    device.SetConstants(ConstantSlots.Material, constants.Buffer, values = material.Constants, Constants.MaxBlockSize);
                for (int unit = 0; unit < material.Textures.Length; unit++)
                    device.SetTexture(unit, material.Textures[unit]);
            }

            for (int unit = 0; unit < call.TextureCount; unit++)
                device.SetTexture(unit, call.Textures[unit]);
            device.SetScissor(call.Clip);

            if (lightmap != call.Lightmap)
                device.SetTexture(TextureSlots.Lightmap, (lightmap = call.Lightmap) == 0 ? _hillShade : lightmap);
            if (objects != call.Objects)
                device.SetConstants(ConstantSlots.Objects, constants.Buffer, objects = call.Objects, Constants.MaxBlockSize);
            if (call.Bones != 0 && bones != call.Bones)
                device.SetConstants(ConstantSlots.Bones, constants.Buffer, bones = call.Bones, Constants.MaxBlockSize);
            device.SetProgram(call.Program);
            device.SetState(call.State);
            if (call.VertexArray == 0)
            {
                device.DrawFullScreen();
                continue;
            }

            device.SetVertexArray(call.VertexArray);
            if (call.Tiles > 0)
                device.DrawTiles(
                    CollectionsMarshal.AsSpan(_tileStarts).Slice(call.FirstIndex, call.Tiles),
                    CollectionsMarshal.AsSpan(_tileCounts).Slice(call.FirstIndex, call.Tiles),
                    call.FirstObject);
            else
                device.Draw(call.FirstIndex, call.IndexCount, call.FirstObject, call.Instances);
        }

        device.SetScissor(null);
    }

    private static int QueueOf(Renderer renderer, Material material)
    {
        int queue = renderer.Queue > 0 ? renderer.Queue : material.Queue;
        var extents = renderer.Bounds.Extents;
        return queue < ShaderCatalog.Backdrop && MathF.Max(extents.X, extents.Z) > BackdropExtent ? ShaderCatalog.Backdrop : queue;
    }

    /// <summary>Grows as the distance shrinks; the lowest three bits are free.</summary>
    private ulong BackToFront(Renderer renderer) =>
        (ulong)~BitConverter.SingleToUInt32Bits(Math.Max(0, Vector3.Dot(renderer.Bounds.Centre - _cameraPosition, _forward))) << 3;

    private bool CanDraw(Material material) => material.Shader.IsDrawn && (!IsForShadows || material.Shader.CastsShadows)
        && (material.Queue != ShaderCatalog.Silhouette || _camera!.HasSilhouettes);

    private int LightmapOf(Renderer renderer)
    {
        if (renderer.Lightmap == Renderer.NoLightmap || IsForShadows)
            return 0;
        var maps = renderer.World.Atmosphere.Lightmaps;
        return (uint)renderer.Lightmap < (uint)maps.Count && maps[renderer.Lightmap].OrNull() is { } map ? map.Prepare(device) : 0;
    }

    /// <summary>A coarse level that suits the object's distance, or 0 for the full mesh.</summary>
    private int LevelOf(Renderer renderer, Mesh mesh, MeshMemory memory)
    {
        if (!Screen.IsScenePlain || !Screen.IsSoftwareRendered || IsForShadows || _camera!.IsOrthographic
            || !memory.CanHaveCoarseLevels(mesh))
            return 0;
        var box = renderer.Bounds;
        float nearest = Vector3.Distance(Vector3.Clamp(_cameraPosition, box.Min, box.Max), _cameraPosition),
            middle = Vector3.Distance(box.Centre, _cameraPosition);
        int level = MeshSimplifier.LevelAt((nearest + middle) / 2, MathF.Tan(_camera.FieldOfView * MathF.PI / 360));
        if (level == 0 || memory.HasCoarseLevels)
            return level;
        if (_coarseVerticesLeft <= 0)
            return 0;
        _coarseVerticesLeft -= mesh.Positions.Length;
        memory.AddCoarseLevels(mesh);
        return level;
    }

    private ShaderSwitches SwitchesOf(Renderer renderer, int lightmap)
    {
        var switches = _switches;
        if (lightmap != 0)
            switches |= ShaderSwitches.Lightmap;
        if (!renderer.ReceivesShadows || _shadow?.MayReach(renderer.Bounds) == false)
            switches |= ShaderSwitches.Unshaded;
        if (renderer.BoneCount > 0)
            switches |= ShaderSwitches.Skinned;
        else if (!IsForShadows && _camera!.Subject is { } subject
            && renderer.Bounds.Grow(FrameConstants.SubjectRadius).Meets(_cameraPosition, subject))
            switches |= ShaderSwitches.InTheWay;
        return switches;
    }

    /// <summary>
    /// How far an object disappears on all sides because the camera is inside it, 0 to 1. Otherwise its walls would fill the picture around
    /// the opening through which the camera's subject is seen.
    /// </summary>
    private float OpeningOf(Renderer renderer)
    {
        // In the object's own space, since the box of a rotated house is too wide in the world.
        var box = ((MeshRenderer)renderer).Mesh!.Bounds;
        return Math.Clamp(box.DepthOf(renderer.Node.ToLocalPoint(_cameraPosition)), 0, 1);
    }

    /// <summary>An empty item at the end.</summary>
    private ref Item Append(int order, int queue, out int index)
    {
        if (_count == _items.Length)
        {
            Array.Resize(ref _items, _count * 2);
            Array.Resize(ref _keys, _count * 2);
            Array.Resize(ref _order, _count * 2);
        }

        index = _count++;
        _order[index] = index;
        _keys[index] = (ulong)(ushort)(Math.Clamp(order, short.MinValue, short.MaxValue) - short.MinValue) << 48
            | (ulong)Math.Clamp(queue, 0, 0x1FFF) << 35;
        return ref _items[index];
    }

    private MaterialUse Use(Material material, Renderer? renderer)
    {
        var overrides = renderer != null && renderer.HasOverrides ? renderer.Overrides : null;
        if (overrides == null && material.Used.SequenceId == _sequenceId)
            return material.Used.Use;
        if (_usedMaterials == _uses.Count)
            _uses.Add(new());
        var use = _uses[_usedMaterials];
        use.Set(device, constants, _usedMaterials, material, overrides, _usedMaterials > 0 ? _uses[_usedMaterials - 1] : null);
        _usedMaterials++;
        if (overrides == null)
            material.Used = (use, _sequenceId);
        return use;
    }

    /// <summary>Writes the data of the first item and of all that share its call, and returns their block.</summary>
    private int WriteObjects(int first, out int end)
    {
        ref var example = ref _items[_order[first]];
        end = first;
        do
        {
            ref var item = ref _items[_order[end]];
            // Without a lightmap, its scale and offset are free for another use.
            bool opens = item.Lightmap == 0 && item.Switches.HasAny(ShaderSwitches.InTheWay);
            WriteObject(item.Renderer.Node.WorldMatrix, opens ? new(0, 0, OpeningOf(item.Renderer), 0) : item.Renderer.LightmapPlace);
        }
        while (++end < _count && _objects.Count < MaxInstances && CanShareCall(example, _items[_order[end]]));
        return _objects.Block;
    }

    /// <summary>
    /// Adds a call for the first tile and the following ones that can share it. A tile's number in the mesh says where its data is.
    /// </summary>
    private void AddTiles(int first, out int end)
    {
        ref var example = ref _items[_order[first]];
        int tiles = example.Mesh!.Tiles, firstTile = _tileStarts.Count;
        if (_objects.Count + tiles > MaxInstances || _objects.End != constants.End)
            _objects = (constants.Begin(), 0, 0);
        var objects = constants.Add(tiles * VectorsPerObject);
        end = first;
        do
        {
            ref var item = ref _items[_order[end]];
            WriteObject(objects[(item.SubMesh * VectorsPerObject)..], item.Renderer.Node.WorldMatrix, item.Renderer.LightmapPlace);
            var (start, count) = item.Mesh!.Range(item.SubMesh, item.Level);
            _tileStarts.Add(start * sizeof(ushort));
            _tileCounts.Add((uint)count);
        }
        while (++end < _count && CanShareCall(example, _items[_order[end]], needsSameSubMesh: false));

        AddCalls(example, _objects.Block, _objects.Count, 0, 1, (firstTile, _tileStarts.Count - firstTile));
        _objects = (_objects.Block, _objects.Count + tiles, constants.End);
    }

    private static bool CanShareCall(in Item a, in Item b, bool needsSameSubMesh = true) =>
        a.Use == b.Use && a.Mesh == b.Mesh && (a.SubMesh == b.SubMesh || !needsSameSubMesh) && a.Level == b.Level
        && a.Lightmap == b.Lightmap && a.Switches == b.Switches && b.Instances == 0 && a.Clip == b.Clip;

    /// <summary>
    /// Writes an object's data behind that of the last one where possible. Then many calls share a block, and the device needn't change it.
    /// </summary>
    private void WriteObject(in Matrix4x4 matrix, Vector4 lightmapPlace)
    {
        if (_objects.Count == MaxInstances || _objects.End != constants.End)
            _objects = (constants.Begin(), 0, 0);
        WriteObject(constants.Add(VectorsPerObject), matrix, lightmapPlace);
        _objects = (_objects.Block, _objects.Count + 1, constants.End);
    }

    private static void WriteObject(Span<Vector4> vectors, in Matrix4x4 matrix, Vector4 lightmapPlace)
    {
        WriteRows(vectors, matrix);
        vectors[3] = lightmapPlace;
    }

    private int BonesOf(SkinnedMeshRenderer renderer)
    {
        if (renderer.BonesContentId == constants.ContentId)
            return renderer.BonesOffset;
        renderer.BonesContentId = constants.ContentId;
        renderer.BonesOffset = constants.Begin();
        renderer.WriteBones(constants.Add(Math.Min(renderer.BoneCount, Constants.MaxBlockSize / 48) * 3));
        return renderer.BonesOffset;
    }

    internal static void WriteRows(Span<Vector4> rows, in Matrix4x4 matrix)
    {
        rows[0] = new(matrix.M11, matrix.M21, matrix.M31, matrix.M41);
        rows[1] = new(matrix.M12, matrix.M22, matrix.M32, matrix.M42);
        rows[2] = new(matrix.M13, matrix.M23, matrix.M33, matrix.M43);
    }

    /// <param name="tiles">The range in the lists of tiles, if the call draws these instead of the item's triangles.</param>
    private void AddCalls(in Item item, int objects, int firstObject, int bones, int instances, (int First, int Count) tiles = default)
    {
        var (first, count) = tiles.Count > 0 ? tiles : item.Mesh?.Range(item.SubMesh, item.Level) ?? default;
        if (item.Mesh != null && count == 0)
            return;
        var shader = item.Use.Shader;
        for (int pass = 0; pass < (IsForShadows ? 1 : shader.PassCount); pass++)
        {
            int program = item.Use.Program(pass, item.Switches);
            if (program == 0)
                return;
            ref var call = ref AddCall(item.Use, program, IsForShadows ? s_shadowState : shader.State(pass));
            (call.Lightmap, call.Objects, call.FirstObject, call.Bones, call.Clip) =
                (item.Lightmap, objects, firstObject, bones, item.Clip);
            (call.VertexArray, call.FirstIndex, call.IndexCount, call.Instances) = (item.Mesh?.VertexArray ?? 0, first, count, instances);
            call.Tiles = tiles.Count;
        }
    }

    private void AddCalls(WidgetBatch batch)
    {
        int vertexArray = batch.Prepare(device);
        if (vertexArray == 0)
            return;
        WriteObject(batch.World, default);
        var toScreen = batch.World * _camera!.View * _camera.Projection;
        foreach (ref readonly var draw in batch.Draws)
        {
            var use = Use(draw.Material.OrNull() ?? WidgetBatch.PlainMaterial, null);
            int program = use.Program(0, default);
            if (program == 0)
                continue;
            ref var call = ref AddCall(use, program, use.Shader.State(0));
            (call.Objects, call.FirstObject, call.Clip) =
                (_objects.Block, _objects.Count - 1, draw.Clip is { } clip ? ToPixels(ToScreen(clip, toScreen)) : null);
            (call.VertexArray, call.FirstIndex, call.IndexCount, call.Instances) = (vertexArray, draw.FirstQuad * 6, draw.Quads * 6, 1);
            // A destroyed texture keeps its slot, so that the others keep theirs.
            for (int slot = 0; slot < WidgetBatch.MaxTexturesPerDraw && !ReferenceEquals(draw.Textures[slot], null); slot++)
                call.Textures[call.TextureCount++] = (draw.Textures[slot].OrNull() ?? Texture.Clear).Prepare(device);
        }
    }

    private ref Call AddCall(MaterialUse use, int program, in DrawState state)
    {
        CollectionsMarshal.SetCount(_calls, _calls.Count + 1);
        ref var call = ref CollectionsMarshal.AsSpan(_calls)[^1];
        (call.Use, call.Program, call.State) = (use, program, state);
        (call.Lightmap, call.Bones, call.Tiles, call.TextureCount) = (0, 0, 0, 0);
        return ref call;
    }

    /// <summary>The part of the camera's target that an area of a canvas covers, in pixels.</summary>
    private Rect ToScreen(Rect area, in Matrix4x4 projection)
    {
        var picture = _camera!.PixelRect;
        var a = InPicture(Vector4.Transform(new Vector2(area.X, area.Y), projection));
        var b = InPicture(Vector4.Transform(new Vector2(area.Right, area.Top), projection));
        return Rect.FromEdges(MathF.Min(a.X, b.X), MathF.Min(a.Y, b.Y), MathF.Max(a.X, b.X), MathF.Max(a.Y, b.Y));

        Vector2 InPicture(Vector4 point) => picture.Centre + point.AsVector2() / point.W * picture.Size / 2;
    }

    private static PixelArea? ClipOf(Renderer renderer) => renderer.Clip is { } area ? ToPixels(area) : null;

    private static PixelArea ToPixels(Rect area)
    {
        int left = (int)MathF.Round(area.X), bottom = (int)MathF.Round(area.Y);
        return new(left, bottom, Math.Max(0, (int)MathF.Round(area.Right) - left), Math.Max(0, (int)MathF.Round(area.Top) - bottom));
    }

    private struct Item
    {
        public MaterialUse Use;
        public MeshMemory? Mesh;
        public Renderer Renderer;
        public WidgetBatch? Widgets;
        public int SubMesh;
        public int Level;
        public int Lightmap;
        public int Objects;
        public int Instances;
        public ShaderSwitches Switches;
        public PixelArea? Clip;
    }

    private struct Call
    {
        public MaterialUse Use;
        public DrawState State;
        public int Program;
        public int Lightmap;
        public int Objects;
        public int FirstObject;
        public int Bones;
        public int VertexArray;
        public int FirstIndex;
        public int IndexCount;
        public int Instances;

        /// <summary>The number of tiles, if any. <see cref="FirstIndex"/> is then an index in the lists of tiles.</summary>
        public int Tiles;
        public PixelArea? Clip;
        public int TextureCount;
        public CallTextures Textures;
    }

    /// <summary>Textures that replace the material's.</summary>
    [InlineArray(WidgetBatch.MaxTexturesPerDraw)]
    private struct CallTextures
    {
        private int _first;
    }
}
