/*
 * Packs the vertex arrays of a mesh into one buffer and its 16-bit triangle indices into another,
 * and holds the vertex array that ties both together for drawing. Fill is the way in: it creates
 * or reuses the memory, writes indices where needed, then vertices through VertexWriter, which
 * first settles the layout and then writes by it. AddCoarseLevels can later replace the indices
 * with the mesh's own followed by simplified ones, which refer to the same vertices, and Range
 * picks the part to draw. The scratch storage is static and shared by all meshes, so two threads
 * must not fill at once.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing;

/// <summary>A mesh in graphics memory: its vertices, interleaved, and its triangles, one sub-mesh after another.</summary>
internal sealed class MeshMemory : IDisposable
{
    /// <summary>A coarse level with a larger share of the previous level's triangles isn't worth its memory.</summary>
    private const float MaxTriangleShare = 0.8f;

    /// <summary>
    /// The scratch arrays only grow, so a later, smaller mesh leaves old data behind its own;
    /// uploads must be cut to the length in use.
    /// </summary>
    private static byte[] s_vertexScratch = [];
    private static ushort[] s_indexScratch = [];
    private static readonly List<ushort> s_levelIndices = [];

    /// <summary>
    /// Both buffers keep their ids through refills, which is why the vertex array survives new
    /// content.
    /// </summary>
    private readonly DeviceResource _vertices;
    private readonly DeviceResource _indices;
    private DeviceResource? _vertexArray;
    private Parts _parts;
    /// <summary>
    /// First index and index count of each sub-mesh at level 0.
    /// </summary>
    private (int First, int Count)[] _ranges = [];

    /// <summary>The ranges of all coarse levels, one after the other; null while there are none.</summary>
    private (int First, int Count)[]? _coarseRanges;
    private int _triangleCount;

    /// <summary>Whether the mesh hasn't changed since it was first written.</summary>
    private bool _isStatic;

    private MeshMemory(GraphicsDevice device)
    {
        Device = device;
        _vertices = new(device, ResourceKind.Buffer, device.CreateBuffer());
        _indices = new(device, ResourceKind.Buffer, device.CreateBuffer());
    }

    /// <summary>
    /// The optional fields of a vertex. Their order and sizes are fixed, so equal flags mean equal
    /// stride and offsets, and the vertex array can be kept.
    /// </summary>
    [Flags]
    private enum Parts
    {
        None,
        Normals = 1,
        Tangents = 2,
        Colors = 4,
        Uv = 8,
        Uv2 = 16,
        Bones = 32,
        Tiles = 64,
    }

    public GraphicsDevice Device { get; }

    /// <summary>
    /// Not null for callers, since Fill is the only way to get an instance and writes the vertices
    /// before it returns.
    /// </summary>
    public int VertexArray => _vertexArray!.Id;

    /// <param name="hasNewTriangles">False if only the vertices have changed, as those of trails do in every frame.</param>
    public static MeshMemory Fill(GraphicsDevice device, Mesh mesh, bool hasNewTriangles, MeshMemory? old)
    {
        // Ids mean something only on the device that made them, so after a change of device
        // everything is created anew.
        if (old is not null && old.Device != device)
        {
            old.Dispose();
            old = null;
        }

        var memory = old ?? new(device);
        // True only for the fill that creates the memory; refilling it once rules out coarse
        // levels for as long as it is reused.
        memory._isStatic = old is null;
        // New memory has an empty index buffer, so it needs the triangles even if the caller
        // reports none as new.
        if (hasNewTriangles || old is null)
            memory.WriteTriangles(mesh);
        memory.WriteVertices(mesh);
        return memory;
    }

    /// <summary>The number of tiles of a ground mesh, which one call can draw together; 0 for other meshes.</summary>
    public int Tiles => (_parts & Parts.Tiles) != 0 ? _ranges.Length : 0;

    public bool HasCoarseLevels => _coarseRanges != null;

    /// <summary>The index range of a sub-mesh; −1 stands for all.</summary>
    /// <param name="level">0 for the mesh itself, or the number of a coarse level.</param>
    public (int First, int Count) Range(int subMesh, int level)
    {
        // Levels lie one after the other with one entry per sub-mesh: with 3 sub-meshes, level 2
        // takes entries 3 to 5. A level above 0 may only be asked for when HasCoarseLevels is
        // true.
        var ranges = level == 0 ? _ranges : _coarseRanges.AsSpan((level - 1) * _ranges.Length, _ranges.Length);
        // One range can cover all sub-meshes because those of a level are adjacent: (0, 6) and (6,
        // 9) give (0, 15). At least one sub-mesh is required.
        return subMesh >= 0 ? ranges[subMesh] : (ranges[0].First, ranges[^1].First + ranges[^1].Count - ranges[0].First);
    }

    /// <summary>Small meshes have no coarse levels, nor have those that change, drop their arrays or lack normals.</summary>
    public bool CanHaveCoarseLevels(Mesh mesh) =>
        _isStatic && _triangleCount > MeshSimplifier.MinTriangles && mesh.KeepsArrays && mesh.Normals?.Length == mesh.Positions.Length;

    public void Dispose()
    {
        // This only queues the resources; the device frees them at its next FreeRetired.
        _vertexArray?.Dispose();
        _vertices.Dispose();
        _indices.Dispose();
    }

    /// <summary>
    /// Overwrites the whole index buffer, and with it any coarse levels, so their ranges are
    /// dropped too.
    /// </summary>
    private void WriteTriangles(Mesh mesh)
    {
        int total = 0;
        if (_ranges.Length != mesh.SubMeshCount)
            _ranges = new (int, int)[mesh.SubMeshCount];
        for (int i = 0; i < _ranges.Length; i++)
        {
            _ranges[i] = (total, mesh.GetTriangles(i).Length);
            total += _ranges[i].Count;
        }

        if (s_indexScratch.Length < total)
            s_indexScratch = new ushort[total];
        int next = 0;
        // The cast keeps 16 bits, so vertex numbers must not exceed 65535.
        for (int i = 0; i < _ranges.Length; i++)
            foreach (int index in mesh.GetTriangles(i))
                s_indexScratch[next++] = (ushort)index;
        (_triangleCount, _coarseRanges) = (next / 3, null);
        Device.WriteBuffer(_indices.Id, BufferUse.Static, MemoryMarshal.AsBytes(s_indexScratch.AsSpan(0, total)));
    }

    /// <summary>Creates all coarse levels, which can take some milliseconds.</summary>
    public void AddCoarseLevels(Mesh mesh)
    {
        // The mesh's own indices come first and in the same order as in WriteTriangles, so the
        // level 0 ranges stay valid when the buffer is replaced below.
        s_levelIndices.Clear();
        for (int i = 0; i < mesh.SubMeshCount; i++)
            foreach (int index in mesh.GetTriangles(i))
                s_levelIndices.Add((ushort)index);
        _coarseRanges = new (int, int)[_ranges.Length * MeshSimplifier.Levels];
        // The ranges and index count of the last level that was kept, at first those of the mesh
        // itself.
        var (previous, size) = (_ranges, s_levelIndices.Count);
        for (int level = 1; level <= MeshSimplifier.Levels; level++)
        {
            int start = s_levelIndices.Count;
            var ranges = new (int First, int Count)[_ranges.Length];
            // Must come before AddTriangles, which reads the replacements from a static table that
            // the next merge overwrites.
            MeshSimplifier.MergeVertices(mesh, level);
            for (int i = 0; i < ranges.Length; i++)
            {
                int first = s_levelIndices.Count;
                MeshSimplifier.AddTriangles(mesh.GetTriangles(i), s_levelIndices);
                ranges[i] = (first, s_levelIndices.Count - first);
            }

            // A level that saves too little is cut off again and shares the ranges of the last one
            // kept. From 300 indices, a level with 250 exceeds 240 and is dropped; the next is
            // again measured against 300.
            if (s_levelIndices.Count - start > size * MaxTriangleShare)
                s_levelIndices.RemoveRange(start, s_levelIndices.Count - start);
            else
                (previous, size) = (ranges, s_levelIndices.Count - start);
            previous.CopyTo(_coarseRanges, (level - 1) * _ranges.Length);
        }

        Device.WriteBuffer(_indices.Id, BufferUse.Static, MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(s_levelIndices)));
    }

    private void WriteVertices(Mesh mesh)
    {
        int count = mesh.Positions.Length;
        var layout = new VertexWriter(mesh, count);
        if (s_vertexScratch.Length < layout.Stride * count)
            s_vertexScratch = new byte[layout.Stride * count];
        var bytes = s_vertexScratch.AsSpan(0, layout.Stride * count);
        layout.Write(bytes);
        Device.WriteBuffer(_vertices.Id, BufferUse.Static, bytes);
        // The vertex array refers to the buffers by id, so new content alone doesn't call for a
        // new one; only a different layout does.
        if (_vertexArray is not null && layout.Parts == _parts)
            return;
        _parts = layout.Parts;
        _vertexArray?.Dispose();
        _vertexArray = new(Device, ResourceKind.VertexArray,
            Device.CreateVertexArray(layout.Attributes, layout.Stride, _vertices.Id, _indices.Id));
    }

    /// <summary>Interleaves the vertex arrays of a mesh. Arrays that differ in length from the positions are left out.</summary>
    private readonly struct VertexWriter
    {
        // Shared, since some meshes are written in every frame.
        private static readonly VertexAttribute[] s_attributes = new VertexAttribute[9];

        private readonly Mesh _mesh;
        private readonly int _attributeCount;

        /// <summary>
        /// Settles the layout without writing vertices. Position, normal and texture coordinates
        /// get offsets 0, 12 and 24, with a stride of 32. The attributes go to the shared array, so
        /// they must be used before another writer is constructed.
        /// </summary>
        public VertexWriter(Mesh mesh, int count)
        {
            _mesh = mesh;
            int stride = 0, used = 0;
            var parts = Parts.None;
            Add(VertexSlots.Position, 3, AttributeType.Float, 12);
            if (Has(mesh.Normals, Parts.Normals))
                Add(VertexSlots.Normal, 3, AttributeType.Float, 12);
            if (Has(mesh.Tangents, Parts.Tangents))
                Add(VertexSlots.Tangent, 4, AttributeType.Float, 16);
            if (Has(mesh.Colors, Parts.Colors))
                Add(VertexSlots.Color, 4, AttributeType.NormalizedByte, 4);
            if (Has(mesh.Uv, Parts.Uv))
                Add(VertexSlots.Uv, 2, AttributeType.Float, 8);
            // Without a second set of coordinates, its slot reads the first set's bytes. These are
            // the last 8 added so far, so nothing may be added between the two.
            if (Has(mesh.Uv2, Parts.Uv2))
                Add(VertexSlots.Uv2, 2, AttributeType.Float, 8);
            else if ((parts & Parts.Uv) != 0)
                s_attributes[used++] = new(VertexSlots.Uv2, 2, AttributeType.Float, stride - 8);
            if (Has(mesh.BoneWeights, Parts.Bones))
            {
                Add(VertexSlots.Bones, 4, AttributeType.Short, 8);
                Add(VertexSlots.Weights, 4, AttributeType.Float, 16);
            }

            // The tile number must stay the last field, since Write looks for it in the last 4
            // bytes of the stride.
            if (mesh.IsGround)
            {
                parts |= Parts.Tiles;
                Add(VertexSlots.Tile, 1, AttributeType.Float, 4);
            }

            Parts = parts;
            Stride = stride;
            _attributeCount = used;

            // A null array never matches, not even in a mesh without vertices, because a missing
            // length differs from 0.
            bool Has(Array? values, Parts part)
            {
                if (values?.Length != count)
                    return false;
                parts |= part;
                return true;
            }

            void Add(int location, int values, AttributeType type, int size)
            {
                s_attributes[used++] = new(location, values, type, stride);
                stride += size;
            }
        }

        public Parts Parts { get; }

        public int Stride { get; }

        public ReadOnlySpan<VertexAttribute> Attributes => s_attributes.AsSpan(0, _attributeCount);

        /// <summary>
        /// The order must match that of the constructor, since each step moves the offset on by the
        /// size of its field.
        /// </summary>
        public void Write(Span<byte> bytes)
        {
            int offset = 0;
            Put(bytes, ref offset, _mesh.Positions);
            if ((Parts & Parts.Normals) != 0)
                Put(bytes, ref offset, _mesh.Normals!);
            if ((Parts & Parts.Tangents) != 0)
                Put(bytes, ref offset, _mesh.Tangents!);
            if ((Parts & Parts.Colors) != 0)
                PutColors(bytes, ref offset, _mesh.Colors!);
            if ((Parts & Parts.Uv) != 0)
                Put(bytes, ref offset, _mesh.Uv!);
            if ((Parts & Parts.Uv2) != 0)
                Put(bytes, ref offset, _mesh.Uv2!);
            if ((Parts & Parts.Bones) != 0)
                PutBones(bytes, offset, _mesh.BoneWeights!);
            if ((Parts & Parts.Tiles) != 0)
                PutTiles(bytes[(Stride - sizeof(float))..]);
        }

        /// <summary>
        /// Vertices get their tile number through the triangles that use them; one used by two
        /// tiles would keep the higher number.
        /// </summary>
        private void PutTiles(Span<byte> bytes)
        {
            for (int tile = 0; tile < _mesh.SubMeshCount; tile++)
                foreach (int corner in _mesh.GetTriangles(tile))
                    MemoryMarshal.Write(bytes[(corner * Stride)..], (float)tile);
        }

        /// <summary>
        /// Writes one field of all vertices, a stride apart, then moves the offset to the next
        /// field. The size of T must equal the size given to Add.
        /// </summary>
        private void Put<T>(Span<byte> bytes, ref int offset, T[] values) where T : unmanaged
        {
            for (int i = 0, at = offset; i < values.Length; i++, at += Stride)
                MemoryMarshal.Write(bytes[at..], in values[i]);
            offset += Marshal.SizeOf<T>();
        }

        private void PutColors(Span<byte> bytes, ref int offset, Color[] colors)
        {
            for (int i = 0, at = offset; i < colors.Length; i++, at += Stride)
                MemoryMarshal.Write(bytes[at..], colors[i].ToBytes());
            offset += 4;
        }

        private void PutBones(Span<byte> bytes, int offset, BoneWeight[] weights)
        {
            for (int i = 0, at = offset; i < weights.Length; i++, at += Stride)
            {
                ref readonly var weight = ref weights[i];
                // Packs four 16-bit bone numbers with Bone0 lowest, so that it comes first in
                // little-endian memory: bones 1, 2, 0, 0 give 0x20001. The casts keep higher bits
                // of one number out of the next.
                MemoryMarshal.Write(bytes[at..], (ushort)weight.Bone0 | (ulong)(ushort)weight.Bone1 << 16 | (ulong)(ushort)weight.Bone2
                    << 32 | (ulong)(ushort)weight.Bone3 << 48);
                float sum = weight.Weight0 + weight.Weight1 + weight.Weight2 + weight.Weight3;
                // Scales the weights to a sum of 1: 2, 1, 1, 0 become 0.5, 0.25, 0.25, 0. Dividing
                // by 1 when the sum is 0 leaves zero weights at zero instead of NaN.
                var normalized = new Vector4(weight.Weight0, weight.Weight1, weight.Weight2, weight.Weight3) / (sum == 0 ? 1 : sum);
                MemoryMarshal.Write(bytes[(at + 8)..], in normalized);
            }
        }
    }
}
