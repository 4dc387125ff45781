using System.Linq;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Tests.Drawing;

/// <summary>A graphics device that draws nothing.</summary>
internal sealed class CountingDevice : GraphicsDevice
{
    private readonly Dictionary<int, ResourceKind> _memory = [];
    private int _lastId;

    /// <summary>The draw calls, except for <see cref="DrawFullScreen"/>. Tiles drawn in one call count as instances.</summary>
    public List<(int Indices, int Instances)> Draws { get; } = [];

    /// <summary>The texture in each texture unit.</summary>
    public int[] Units { get; } = new int[16];

    /// <summary>The number of resources created so far.</summary>
    public int CreatedCount => _lastId;

    public override int ConstantsAlignment => 256;

    public int Count(ResourceKind kind) => _memory.Values.Count(held => held == kind);

    public override int CreateBuffer() => Create(ResourceKind.Buffer);

    public override int CreateVertexArray(ReadOnlySpan<VertexAttribute> attributes, int stride, int vertices, int indices) =>
        Create(ResourceKind.VertexArray);

    public override int CreateTexture(in TextureShape shape) => Create(ResourceKind.Texture);

    public override int CreateTarget(int color, int depth) => Create(ResourceKind.Target);

    public override int CreateMultisampledTarget(int width, int height, TextureFormat format, int samples) => Create(ResourceKind.Target);

    public override int? CreateProgram(string vertexText, string fragmentText, IReadOnlyList<string> samplers, out string message)
    {
        message = "";
        return Create(ResourceKind.Program);
    }

    public override void Draw(int firstIndex, int indexCount, int firstObject, int instances) => Draws.Add((indexCount, instances));

    public override void DrawTiles(ReadOnlySpan<nint> starts, ReadOnlySpan<uint> counts, int firstObject) =>
        Draws.Add(((int)counts[0], counts.Length));

    public override void WriteBuffer(int buffer, BufferUse use, ReadOnlySpan<byte> data) { }

    public override void WriteTexture(
        int texture, in TextureShape shape, int x, int y, int width, int height, ReadOnlySpan<byte> pixels) { }

    public override void SetTarget(int target) { }

    public override void SetViewport(PixelArea area) { }

    public override void SetScissor(PixelArea? area) { }

    public override void Clear(Color? color, bool depth) { }

    public override void SetProgram(int program) { }

    public override void SetState(in DrawState state) { }

    public override void SetTexture(int unit, int texture) => Units[unit] = texture;

    public override void SetConstants(int slot, int buffer, int offset, int size) { }

    public override void SetVertexArray(int vertexArray) { }

    public override void DrawFullScreen() { }

    public override void Copy(int source, PixelArea from, int destination, PixelArea to, bool depth) { }

    public override void ReadPixels(int target, PixelArea area, Span<byte> pixels) { }

    public override void Dispose() { }

    protected override void Free(ResourceKind kind, int id)
    {
        Assert.Equal(kind, _memory[id]);
        _memory.Remove(id);
    }

    private int Create(ResourceKind kind)
    {
        _memory[++_lastId] = kind;
        return _lastId;
    }
}
