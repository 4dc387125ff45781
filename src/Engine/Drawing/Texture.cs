using System.Runtime.InteropServices;
using StbImageSharp;

namespace Orrin.Engine.Drawing;

public enum TextureFormat
{
    Rgba,

    /// <summary>One byte a pixel, as for glyphs.</summary>
    Red,
    HalfRgba,
    HalfRg,
    Depth,
    ShadowDepth,
}

/// <summary>
/// A picture for drawing. The first row is the lowest, so v = 0 is the image's bottom. Its graphics memory is allocated at the first use
/// and given back when the texture is destroyed or nobody holds it any more.
/// </summary>
public class Texture : Asset
{
    private byte[]? _pixels;

    /// <summary>With <see cref="DecodesLazily"/>, the encoded file until the pixels are needed.</summary>
    private byte[]? _file;
    private PixelArea _changedArea;
    private DeviceResource? _resource;

    /// <summary>An empty texture, to be written before it is drawn.</summary>
    public Texture(int width, int height, TextureFormat format = TextureFormat.Rgba, string name = "") : base(name)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(width, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(height, 1);
        Width = width;
        Height = height;
        Format = format;
    }

    public static Texture White { get; } = Plain(Color.White);

    public static Texture Black { get; } = Plain(Color.Black);

    public static Texture Grey { get; } = Plain(new(0.5f, 0.5f, 0.5f));

    public static Texture Clear { get; } = Plain(Color.Clear);

    /// <summary>A texture array with one clear layer.</summary>
    public static Texture ClearArray { get; } = Plain(Color.Clear, layers: 1);

    /// <summary>A flat normal map.</summary>
    public static Texture Flat { get; } = Plain(new(0.5f, 0.5f, 1));

    public int Width { get; }

    public int Height { get; }

    public TextureFormat Format { get; }

    /// <summary>Interpolates between pixels. Set it before the first use, like the three below.</summary>
    public bool Smooth { get; set; } = true;

    /// <summary>Repeats beyond its edges; otherwise the edge's colour continues.</summary>
    public bool Repeats { get; set; } = true;

    public bool HasMipmaps { get; set; }

    /// <summary>
    /// The number of layers in a texture array; 0 for a plain texture. The layers lie one above the other in the picture, the first at the
    /// bottom. Only shaders that declare an array can read one.
    /// </summary>
    public int Layers { get; set; }

    /// <summary>Keeps the pixels in main memory after they went to the graphics card, to be read or changed again.</summary>
    public bool KeepsPixels { get; set; }

    /// <summary>Decodes PNG files only when they are drawn or read: for tests, which load many pictures and look at few.</summary>
    public static bool DecodesLazily { get; set; }

    internal TextureShape Shape => new(Width, Height, Format, Smooth, Repeats, HasMipmaps, Layers);

    private int PixelSize => Format switch
    {
        TextureFormat.Red => 1,
        TextureFormat.HalfRgba => 8,
        _ => 4,
    };

    /// <summary>Decodes an image file, such as PNG, JPEG or TGA. If that fails, an error is logged and the result is null.</summary>
    public static Texture? Decode(ReadOnlySpan<byte> file, string name = "")
    {
        try
        {
            byte[]? pixels = null;
            if (!DecodesLazily || !PngReader.TryReadSize(file, out int width, out int height))
                pixels = PngReader.Read(file, out width, out height) ?? DecodeOther(file, out width, out height);
            return new(width, height, name: name)
            {
                _pixels = pixels,
                _file = pixels == null ? file.ToArray() : null,
                _changedArea = new(0, 0, width, height),
                HasMipmaps = true,
            };
        }
        catch (Exception error)
        {
            Faults.Report($"picture \"{name}\" can't be read: {error.Message}");
            return null;
        }
    }

    /// <summary>The texture as a PNG file. Needs <see cref="KeepsPixels"/> after the first use.</summary>
    public byte[] EncodePng() =>
        PngWriter.Write(Pixels ?? throw new InvalidOperationException($"{this} has given its pixels away"), Width, Height);

    /// <summary>Replaces all pixels, lowest row first. The texture takes the array over.</summary>
    public void SetPixels(byte[] pixels)
    {
        if (pixels.Length != Width * Height * PixelSize)
            throw new ArgumentException($"{Width} x {Height} pixels need {Width * Height * PixelSize} bytes, not {pixels.Length}");
        (_pixels, _file) = (pixels, null);
        _changedArea = new(0, 0, Width, Height);
    }

    /// <summary>
    /// The pixels, for changing some of them. Call <see cref="MarkChanged"/> afterwards. Needs <see cref="KeepsPixels"/> after the first
    /// use.
    /// </summary>
    public Span<byte> EditPixels() => Pixels ?? (_pixels = new byte[Width * Height * PixelSize]);

    public void MarkChanged(int x, int y, int width, int height)
    {
        if (_changedArea.Width == 0)
        {
            _changedArea = new(x, y, width, height);
            return;
        }

        int left = Math.Min(x, _changedArea.X), bottom = Math.Min(y, _changedArea.Y);
        int right = Math.Max(x + width, _changedArea.X + _changedArea.Width);
        int top = Math.Max(y + height, _changedArea.Y + _changedArea.Height);
        _changedArea = new(left, bottom, right - left, top - bottom);
    }

    public Color GetPixel(int x, int y)
    {
        if (Format != TextureFormat.Rgba || Pixels is not { } pixels)
            return Color.Clear;
        var pixel = pixels.AsSpan((y * Width + x) * 4, 4);
        return Color.FromBytes(pixel[0], pixel[1], pixel[2], pixel[3]);
    }

    public void SetPixel(int x, int y, Color color)
    {
        MemoryMarshal.Cast<byte, uint>(EditPixels())[y * Width + x] = color.ToBytes();
        MarkChanged(x, y, 1, 1);
    }

    protected override void OnReleased()
    {
        (_pixels, _file) = (null, null);
        _resource?.Dispose();
        _resource = null;
    }

    /// <summary>Uploads changes and returns the texture's number on the device; white's if the texture is destroyed.</summary>
    internal int Prepare(GraphicsDevice device)
    {
        if (IsDestroyed)
            return White.Prepare(device);
        if (_resource?.Device != device)
        {
            _resource = new(device, ResourceKind.Texture, device.CreateTexture(Shape));
            // New graphics memory has undefined content, so all pixels are sent, not only the changed ones.
            if (_pixels != null)
                _changedArea = new(0, 0, Width, Height);
        }

        if (_changedArea.Width > 0)
            UploadChanges(device);
        return _resource.Id;
    }

    private byte[]? Pixels
    {
        get
        {
            if (_file is not { } file)
                return _pixels;
            _file = null;
            try
            {
                return _pixels = PngReader.Read(file, out _, out _) ?? DecodeOther(file, out _, out _);
            }
            catch (Exception error)
            {
                Faults.Report($"picture \"{Name}\" can't be read: {error.Message}");
                return _pixels = new byte[Width * Height * PixelSize];
            }
        }
    }

    private static Texture Plain(Color color, int layers = 0)
    {
        var texture = new Texture(1, 1) { KeepsPixels = true, Layers = layers };
        texture.SetPixel(0, 0, color);
        return texture;
    }

    private static byte[] DecodeOther(ReadOnlySpan<byte> file, out int width, out int height)
    {
        var image = ImageResult.FromMemory(file.ToArray(), ColorComponents.RedGreenBlueAlpha);
        FlipRows(image.Data, image.Width * 4);
        (width, height) = (image.Width, image.Height);
        return image.Data;
    }

    private static void FlipRows(byte[] pixels, int rowSize)
    {
        var row = new byte[rowSize];
        for (int upper = 0, lower = pixels.Length - rowSize; upper < lower; upper += rowSize, lower -= rowSize)
        {
            pixels.AsSpan(upper, rowSize).CopyTo(row);
            pixels.AsSpan(lower, rowSize).CopyTo(pixels.AsSpan(upper));
            row.CopyTo(pixels.AsSpan(lower));
        }
    }

    private void UploadChanges(GraphicsDevice device)
    {
        if (Layers > 0)
            _changedArea = new(0, 0, Width, Height);
        // Whole rows are uploaded, since they are contiguous in memory.
        int rowSize = Width * PixelSize;
        var rows = Pixels.AsSpan(_changedArea.Y * rowSize, _changedArea.Height * rowSize);
        device.WriteTexture(_resource!.Id, Shape, 0, _changedArea.Y, Width, _changedArea.Height, rows);
        _changedArea = default;
        if (!KeepsPixels)
            _pixels = null;
    }
}
