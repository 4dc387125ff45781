using System.Numerics;
using System.Runtime.InteropServices;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Drawing;

/// <summary>What a quad of a <see cref="WidgetBatch"/> shows.</summary>
public enum WidgetEffect : byte
{
    /// <summary>Texture times colour.</summary>
    Picture,

    /// <summary>Like <see cref="Picture"/>, but a colour with alpha 0 shows the picture in grey instead of hiding it.</summary>
    AtlasPicture,

    /// <summary>The picture in shades of grey.</summary>
    Grey,

    /// <summary>For glyphs: the texture's red channel determines the opacity of the colour.</summary>
    Text,

    /// <summary>No texture: a box with round corners. Made by <see cref="WidgetBatch.Box"/>.</summary>
    Box,
}

/// <summary>A corner of a quad of any shape: its position, and the point of the texture there.</summary>
public readonly record struct WidgetPoint(Vector2 Position, Vector2 Uv);

/// <summary>
/// Quads in drawing order, such as those of a canvas; y points up. A camera that has the batch in <see cref="Camera.Widgets"/> draws it in
/// one sequence with the particles and models in view: by <see cref="Order"/>, then by <see cref="Queue"/>. Batches that are equal in both
/// are drawn in the order of that list. The content stays until <see cref="Clear"/>.
/// </summary>
public sealed class WidgetBatch
{
    public const int DefaultQueue = 3000;

    internal const int MaxTexturesPerDraw = 4;

    /// <summary>
    /// Only one in software rendering: there, each pixel reads all textures of the shader, while another draw call costs little.
    /// </summary>
    private static int MaxTextures => Screen.IsSoftwareRendered ? 1 : MaxTexturesPerDraw;

    private const float ShapeStepsPerUnit = 16;

    private const int MaxQuads = 1 << 14;

    private static readonly VertexAttribute[] s_layout =
    [
        new(VertexSlots.Position, 2, AttributeType.Float, 0), new(VertexSlots.Uv, 2, AttributeType.Float, 8),
        new(VertexSlots.Color, 4, AttributeType.NormalizedByte, 16), new(VertexSlots.Bones, 4, AttributeType.Byte, 20),
        new(VertexSlots.Weights, 4, AttributeType.Short, 24),
    ];

    private static DeviceResource? s_indices;

    private DeviceResource? _buffer;
    private DeviceResource? _vertexArray;
    private bool _changed;
    private bool _mayNeedDraw;
    private byte _opacityByte = byte.MaxValue;
    private WidgetVertex[] _vertices = new WidgetVertex[256];
    private int _vertexCount;
    private readonly List<WidgetDraw> _draws = [];

    public bool Visible { get; set; } = true;

    public int Order { get; set; }

    public int Queue { get; set; } = DefaultQueue;

    /// <summary>From canvas units to the world.</summary>
    public Matrix4x4 World { get; set; } = Matrix4x4.Identity;

    /// <summary>Converts the positions of the following quads to canvas units.</summary>
    public Matrix3x2 Transform { get; set; } = Matrix3x2.Identity;

    /// <summary>
    /// The opacity of the following quads. It is separate from the colours' alpha, since an alpha of 0 turns atlas pictures grey.
    /// </summary>
    public float Opacity
    {
        get => _opacityByte / 255f;
        set => _opacityByte = (byte)(Math.Clamp(value, 0, 1) * 255 + 0.5f);
    }

    /// <summary>Clips the following quads, in canvas units. Null shows everything.</summary>
    public Rect? Clip
    {
        get;
        set
        {
            _mayNeedDraw |= field != value;
            field = value;
        }
    }

    /// <summary>
    /// The width in canvas units over which the following quads fade at the left and right edges of <see cref="Clip"/>. Only for letters
    /// and other small quads: a quad as wide as the clip would be invisible, since all its corners are at the edges.
    /// </summary>
    public float Fade { get; set; }

    /// <summary>The material for the following quads, instead of the plain one. It finds the quad's texture as "_MainTex".</summary>
    public Material? Material
    {
        get;
        set
        {
            _mayNeedDraw |= !ReferenceEquals(field, value);
            field = value;
        }
    }

    internal static Material PlainMaterial { get; } = new("Interface/Widget");

    internal ReadOnlySpan<WidgetDraw> Draws => CollectionsMarshal.AsSpan(_draws);

    /// <summary>Uploads the quads if they have changed and returns their vertex array; 0 when there is nothing to draw.</summary>
    internal int Prepare(GraphicsDevice device)
    {
        if (!Visible || _vertexCount == 0)
            return 0;
        if (_vertexArray?.Device != device)
        {
            _buffer = new(device, ResourceKind.Buffer, device.CreateBuffer());
            int stride = Marshal.SizeOf<WidgetVertex>();
            _vertexArray = new(device, ResourceKind.VertexArray,
                device.CreateVertexArray(s_layout, stride, _buffer.Id, QuadIndices(device)));
            _changed = true;
        }

        if (_changed)
            device.WriteBuffer(_buffer!.Id, BufferUse.Streamed, MemoryMarshal.AsBytes(_vertices.AsSpan(0, _vertexCount)));
        _changed = false;
        return _vertexArray.Id;
    }

    /// <summary>Removes all quads, and resets the settings for the following ones.</summary>
    public void Clear()
    {
        _vertexCount = 0;
        _draws.Clear();
        Transform = Matrix3x2.Identity;
        Opacity = 1;
        Clip = null;
        Fade = 0;
        Material = null;
    }

    /// <summary>Shows the part <paramref name="uv"/> (0 to 1, from the lower left) of a texture in an area.</summary>
    public void Quad(Texture? texture, Rect area, Rect uv, Color color, WidgetEffect effect = WidgetEffect.Picture)
    {
        var quad = Append(texture, effect, color, out var look);
        SetCorners(quad, area, uv, look, look);
    }

    /// <summary>A convex quad, its four corners in turn. Two equal neighbours make a triangle.</summary>
    public void Quad(Texture? texture, ReadOnlySpan<WidgetPoint> corners, Color color, WidgetEffect effect = WidgetEffect.Picture)
    {
        var quad = Append(texture, effect, color, out var look);
        for (int i = 0; i < 4; i++)
            Set(ref quad[i], Vector2.Transform(corners[i].Position, Transform), corners[i].Uv, look);
        FadeEdges(quad);
    }

    /// <summary>A box with smooth round corners.</summary>
    /// <param name="line">Thickness of its border; 0 fills the box.</param>
    /// <param name="softness">Width over which the edge fades outwards: shadows and glows. These are always filled.</param>
    /// <param name="bottom">Colour at the lower edge, when it differs from the upper one's.</param>
    public void Box(Rect area, float radius, Color color, float line = 0, float softness = 0, Color? bottom = null)
    {
        // The margin leaves room for the smooth edge.
        float margin = softness + 1;
        var half = area.Size / 2;
        var outer = half + new Vector2(margin);
        var quad = Append(null, WidgetEffect.Box, color, out var upper);
        upper.Shape = new(Pack(half.X), Pack(half.Y), Pack(Math.Min(radius, Math.Min(half.X, half.Y))), Pack(line));
        upper.Softness = (byte)Math.Clamp(softness * 4, 0, 255);
        var lower = bottom is { } other ? upper with { Color = other.ToBytes() } : upper;
        SetCorners(quad, new(area.X - margin, area.Y - margin, 2 * outer.X, 2 * outer.Y),
            new(-outer.X, -outer.Y, 2 * outer.X, 2 * outer.Y), upper, lower);
    }

    /// <summary>Two triangles for each quad: the same for all batches.</summary>
    private static int QuadIndices(GraphicsDevice device)
    {
        if (s_indices?.Device == device)
            return s_indices.Id;
        ReadOnlySpan<int> corners = [0, 1, 2, 0, 2, 3];
        var indices = new ushort[MaxQuads * corners.Length];
        for (int quad = 0; quad < MaxQuads; quad++)
            for (int i = 0; i < corners.Length; i++)
                indices[quad * corners.Length + i] = (ushort)(quad * 4 + corners[i]);
        s_indices = new(device, ResourceKind.Buffer, device.CreateBuffer());
        device.WriteBuffer(s_indices.Id, BufferUse.Static, MemoryMarshal.AsBytes(indices.AsSpan()));
        return s_indices.Id;
    }

    private static ushort Pack(float units) => (ushort)Math.Clamp(units * ShapeStepsPerUnit, 0, ushort.MaxValue);

    private static void Set(ref WidgetVertex vertex, Vector2 position, Vector2 uv, in WidgetLook look) =>
        (vertex.Position, vertex.Uv, vertex.Look) = (position, uv, look);

    private void SetCorners(Span<WidgetVertex> quad, Rect area, Rect uv, in WidgetLook upper, in WidgetLook lower)
    {
        var transform = Transform;
        var corner = transform.X * area.X + transform.Y * area.Y + transform.Z;
        Vector2 across = transform.X * area.Width, up = transform.Y * area.Height;
        Set(ref quad[0], corner, new(uv.X, uv.Y), lower);
        Set(ref quad[1], corner + up, new(uv.X, uv.Top), upper);
        Set(ref quad[2], corner + up + across, new(uv.Right, uv.Top), upper);
        Set(ref quad[3], corner + across, new(uv.Right, uv.Y), lower);
        FadeEdges(quad);
    }

    private void FadeEdges(Span<WidgetVertex> quad)
    {
        if (Fade <= 0 || Clip is not { } clip)
            return;
        foreach (ref var vertex in quad)
            vertex.Look.Color = ScaleAlpha(vertex.Look.Color, Math.Min(vertex.Position.X - clip.X, clip.Right - vertex.Position.X) / Fade);
    }

    private static uint ScaleAlpha(uint color, float factor) => (color & 0xFFFFFF) | (uint)((color >> 24) * Math.Clamp(factor, 0, 1)) << 24;

    /// <summary>The vertices for the next quad. Quads beyond the limit are written but not drawn.</summary>
    private Span<WidgetVertex> Append(Texture? texture, WidgetEffect effect, Color color, out WidgetLook look)
    {
        if (_vertexCount + 4 > _vertices.Length)
            Array.Resize(ref _vertices, _vertices.Length * 2);
        var quad = _vertices.AsSpan(_vertexCount, 4);
        int slot = _vertexCount < MaxQuads * 4 ? AddToDraw(effect == WidgetEffect.Box ? null : texture.OrNull() ?? Texture.White) : 0;
        look = new() { Color = color.ToBytes(), Effect = effect, Slot = (byte)slot, Opacity = _opacityByte };
        return quad;
    }

    /// <summary>Adds the next quad to a draw that can show its texture, and returns the texture's slot there.</summary>
    private int AddToDraw(Texture? texture)
    {
        ref var draw = ref CurrentDraw();
        int slot = ReferenceEquals(texture, null) ? 0 : draw.Textures.IndexOf(texture);
        if (slot < 0 || slot >= MaxTextures || (slot > 0 && Material != null))
        {
            draw = ref StartDraw();
            slot = draw.Textures.IndexOf(texture!);
        }

        draw.Quads++;
        _vertexCount += 4;
        _changed = true;
        return slot;
    }

    private ref WidgetDraw CurrentDraw()
    {
        var draws = CollectionsMarshal.AsSpan(_draws);
        if (draws.Length == 0 || (_mayNeedDraw && (draws[^1].Clip != Clip || !ReferenceEquals(draws[^1].Material, Material))))
            return ref StartDraw();
        _mayNeedDraw = false;
        return ref draws[^1];
    }

    private ref WidgetDraw StartDraw()
    {
        _mayNeedDraw = false;
        _draws.Add(new() { FirstQuad = _vertexCount / 4, Clip = Clip, Material = Material });
        return ref CollectionsMarshal.AsSpan(_draws)[^1];
    }
}

/// <summary>Consecutive quads that one call draws: equal clip rectangle and material, few textures.</summary>
internal struct WidgetDraw
{
    public int FirstQuad;
    public int Quads;
    public Rect? Clip;
    public Material? Material;
    public WidgetTextures Textures;
}

internal struct WidgetTextures
{
    private Texture? _first, _second, _third, _fourth;

    public readonly Texture? this[int slot] => slot switch { 0 => _first, 1 => _second, 2 => _third, _ => _fourth };

    /// <summary>The texture's slot. A new texture takes a free one; −1 when none is left.</summary>
    public int IndexOf(Texture texture)
    {
        if (Take(ref _first, texture))
            return 0;
        if (Take(ref _second, texture))
            return 1;
        if (Take(ref _third, texture))
            return 2;
        return Take(ref _fourth, texture) ? 3 : -1;
    }

    private static bool Take(ref Texture? slot, Texture texture)
    {
        if (ReferenceEquals(slot, null))
            slot = texture;
        return ReferenceEquals(slot, texture);
    }
}

internal readonly record struct WidgetShape(ushort HalfWidth, ushort HalfHeight, ushort Radius, ushort Line);

[StructLayout(LayoutKind.Sequential)]
internal struct WidgetVertex
{
    public Vector2 Position;
    public Vector2 Uv;
    public WidgetLook Look;
}

/// <summary>What the corners of a quad usually have in common.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct WidgetLook
{
    public uint Color;
    public WidgetEffect Effect;
    public byte Slot;
    public byte Opacity;
    public byte Softness;
    public WidgetShape Shape;
}
