using System.Collections.Concurrent;
using System.Linq;

namespace Orrin.Engine.Drawing;

/// <summary>
/// The interface to the graphics card. Resources are identified by numbers; 0 is none, or the window as a target. Everything runs on the
/// main thread except <see cref="Retire"/>, which the garbage collector calls too.
/// </summary>
public abstract class GraphicsDevice : IDisposable
{
    private readonly ConcurrentQueue<(ResourceKind Kind, int Id)> _retired = new();
    private readonly Dictionary<(ResourceKind Kind, int Id), long> _sizes = [];

    /// <summary>Bytes of all buffers and textures that haven't been freed, without multisampled targets and what the driver adds.</summary>
    public long UsedBytes => _sizes.Values.Sum();

    /// <summary>Whether the pictures must be cheap, since the processor draws them and somebody waits for them.</summary>
    public virtual bool IsSoftwareRenderer => false;

    /// <summary>Uniform blocks must start at a multiple of this offset.</summary>
    public abstract int ConstantsAlignment { get; }

    public abstract int CreateBuffer();

    /// <summary>Replaces the buffer's content.</summary>
    public abstract void WriteBuffer(int buffer, BufferUse use, ReadOnlySpan<byte> data);

    /// <summary>Combines a vertex buffer with a buffer of 16-bit indices.</summary>
    public abstract int CreateVertexArray(ReadOnlySpan<VertexAttribute> attributes, int stride, int vertexBuffer, int indexBuffer);

    public abstract int CreateTexture(in TextureShape shape);

    /// <summary>
    /// Writes a part of a texture, or all of a texture array; the lowest row comes first. Generates the mipmaps, if there are any.
    /// </summary>
    public abstract void WriteTexture(int texture, in TextureShape shape, int x, int y, int width, int height, ReadOnlySpan<byte> pixels);

    /// <summary>A render target with a colour texture, a depth texture, or both.</summary>
    public abstract int CreateTarget(int color, int depth);

    /// <summary>
    /// A render target with several samples for each pixel. It has no texture: <see cref="Copy"/> resolves it into another target.
    /// </summary>
    public abstract int CreateMultisampledTarget(int width, int height, TextureFormat format, int samples);

    /// <summary>Compiles a program; null with a message when the card refuses it.</summary>
    public abstract int? CreateProgram(string vertexText, string fragmentText, IReadOnlyList<string> samplers, out string message);

    /// <summary>Later calls draw into the target; 0 is the window.</summary>
    public abstract void SetTarget(int target);

    public abstract void SetViewport(PixelArea area);

    /// <summary>Limits drawing and clearing; null lifts the limit.</summary>
    public abstract void SetScissor(PixelArea? area);

    public abstract void Clear(Color? color, bool depth);

    public abstract void SetProgram(int program);

    public abstract void SetState(in DrawState state);

    public abstract void SetTexture(int unit, int texture);

    public abstract void SetConstants(int slot, int buffer, int offset, int size);

    public abstract void SetVertexArray(int vertexArray);

    /// <param name="firstObject">The index of the first instance in the uniform block "Objects".</param>
    public abstract void Draw(int firstIndex, int indexCount, int firstObject, int instances);

    /// <summary>Draws several tiles of a ground mesh. A tile's data is at the first object's index + its number in the mesh.</summary>
    /// <param name="starts">The byte offset of each tile's indices.</param>
    /// <param name="counts">The number of each tile's indices.</param>
    public abstract void DrawTiles(ReadOnlySpan<nint> starts, ReadOnlySpan<uint> counts, int firstObject);

    /// <summary>One triangle that covers the whole viewport, without vertex data.</summary>
    public abstract void DrawFullScreen();

    /// <summary>Copies the colour of an area, or its depth, to another target.</summary>
    public abstract void Copy(int source, PixelArea from, int destination, PixelArea to, bool depth);

    /// <summary>Red, green, blue and opacity of an area, lowest row first.</summary>
    public abstract void ReadPixels(int target, PixelArea area, Span<byte> pixels);

    public abstract void Dispose();

    /// <summary>Gives a resource up, from any thread; its memory is freed at the next <see cref="FreeRetired"/>.</summary>
    public void Retire(ResourceKind kind, int id) => _retired.Enqueue((kind, id));

    public void FreeRetired()
    {
        while (_retired.TryDequeue(out var resource))
        {
            _sizes.Remove(resource);
            Free(resource.Kind, resource.Id);
        }
    }

    protected void RecordSize(ResourceKind kind, int id, long bytes) => _sizes[(kind, id)] = bytes;

    protected abstract void Free(ResourceKind kind, int id);
}

public enum ResourceKind
{
    Buffer,
    VertexArray,
    Texture,
    Target,
    Program,
}

public enum BufferUse
{
    Static,

    /// <summary>Rewritten often.</summary>
    Streamed,
}

public enum AttributeType
{
    Float,
    Byte,
    NormalizedByte,

    /// <summary>16 bits without a sign.</summary>
    Short,
}

public readonly record struct VertexAttribute(int Location, int Count, AttributeType Type, int Offset);

/// <summary>A rectangle of pixels from the lower left corner.</summary>
public readonly record struct PixelArea(int X, int Y, int Width, int Height);

/// <param name="Layers">The layers of a texture array, which lie one above the other within the height; 0 for a plain texture.</param>
public readonly record struct TextureShape(
    int Width, int Height, TextureFormat Format, bool Smooth, bool Repeats, bool HasMipmaps, int Layers);

public enum Blending : byte
{
    None,
    Alpha,
    Add,
    Multiply,

    /// <summary>The colour is already multiplied by its alpha.</summary>
    Premultiplied,

    OpacityOnly,
}

public enum Culling : byte
{
    Back,
    Front,
    None,
}

public enum DepthTest : byte
{
    LessOrEqual,

    Greater,
    Always,
}

/// <summary>Blending, culling and depth test of a draw. The default is for opaque surfaces.</summary>
public readonly record struct DrawState(
    Blending Blending = Blending.None,
    Culling Culling = Culling.Back,
    DepthTest DepthTest = DepthTest.LessOrEqual,
    bool NoDepthWrite = false,
    bool NoColorWrite = false,
    float DepthOffset = 0);
