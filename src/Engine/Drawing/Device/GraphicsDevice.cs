using System.Collections.Concurrent;
using System.Linq;

namespace Orrin.Engine.Drawing;

/// <summary>
/// All that drawing needs of a graphics card. Resources are numbers; 0 is none. Everything runs on the main thread except
/// <see cref="Retire"/>, which the garbage collector calls too.
/// </summary>
public abstract class GraphicsDevice : IDisposable
{
    private readonly ConcurrentQueue<(ResourceKind Kind, int Id)> _retired = new();
    private readonly Dictionary<(ResourceKind Kind, int Id), long> _sizes = [];

    /// <summary>Bytes of all buffers and textures that haven't been freed, without what the driver adds.</summary>
    public long UsedBytes => _sizes.Values.Sum();

    /// <summary>There is no graphics card: the processor draws while a player waits, and each pixel costs.</summary>
    public virtual bool IsProcessor => false;

    /// <summary>Parts of a constants buffer must start at a multiple of this.</summary>
    public abstract int ConstantsAlignment { get; }

    public abstract int CreateBuffer();

    /// <summary>Replaces the buffer's content.</summary>
    public abstract void WriteBuffer(int buffer, BufferUse use, ReadOnlySpan<byte> data);

    /// <summary>Ties a vertex and an index buffer (16 bits) together for drawing.</summary>
    public abstract int CreateVertexArray(ReadOnlySpan<VertexAttribute> attributes, int stride, int vertices, int indices);

    public abstract int CreateTexture(in TextureShape shape);

    /// <summary>
    /// Fills a part of a texture, or the whole of a stack; the first row is the lowest. The last part written makes the smaller
    /// sizes when there are any.
    /// </summary>
    public abstract void WriteTexture(int texture, in TextureShape shape, int x, int y, int width, int height, ReadOnlySpan<byte> pixels);

    /// <summary>A place to draw into: a colour texture, a depth texture, or both.</summary>
    public abstract int CreateTarget(int color, int depth);

    /// <summary>
    /// A place to draw into whose edges are smoothed with several points in each pixel. It has no texture: <see cref="Copy"/> takes the
    /// picture out.
    /// </summary>
    public abstract int CreateSmoothTarget(int width, int height, TextureFormat format, int samples);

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

    /// <param name="firstObject">Shaders find the first instance's place under this number in the block of objects.</param>
    public abstract void Draw(int firstIndex, int indexCount, int firstObject, int instances);

    /// <summary>Several tiles of a ground. Their places lie from the first object on, each at the number of its tile.</summary>
    /// <param name="starts">Where the triangles of each begin, in bytes.</param>
    /// <param name="counts">How many indices each has.</param>
    public abstract void DrawTiles(ReadOnlySpan<nint> starts, ReadOnlySpan<uint> counts, int firstObject);

    /// <summary>One triangle that covers the whole viewport, without vertex data.</summary>
    public abstract void DrawFullScreen();

    /// <summary>Copies between targets of equal or different size, smoothly.</summary>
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

    protected void NoteSize(ResourceKind kind, int id, long bytes) => _sizes[(kind, id)] = bytes;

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

    /// <summary>Rewritten every frame.</summary>
    Streamed,
}

public enum AttributeType
{
    Float,
    Byte,
    UnitByte,
    Short,
}

public readonly record struct VertexAttribute(int Location, int Count, AttributeType Type, int Offset);

/// <summary>A rectangle of pixels from the lower left corner.</summary>
public readonly record struct PixelArea(int X, int Y, int Width, int Height);

/// <param name="Layers">So many pictures lie one above the other in the height; 0 for one that is no stack.</param>
public readonly record struct TextureShape(
    int Width, int Height, TextureFormat Format, bool Smooth, bool Repeats, bool HasSmallerSizes, int Layers);

public enum Blending : byte
{
    None,
    Alpha,
    Add,
    Multiply,

    /// <summary>The colour already holds its opacity.</summary>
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
    /// <summary>In front of what is there, or as far.</summary>
    Front,

    /// <summary>Only behind what is there.</summary>
    Behind,
    Always,
}

/// <summary>How triangles meet what is in the picture already. The default is for solid surfaces.</summary>
public readonly record struct DrawState(
    Blending Blending = Blending.None,
    Culling Culling = Culling.Back,
    DepthTest DepthTest = DepthTest.Front,
    bool KeepsDepth = false,
    bool KeepsColor = false,
    float DepthOffset = 0);
