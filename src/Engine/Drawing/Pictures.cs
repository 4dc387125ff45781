using System.IO;
using System.Threading.Tasks;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Drawing;

/// <summary>Draws textures into textures, and copies the screen. Nothing is drawn without a window.</summary>
public static class Pictures
{
    /// <summary>The number of frames without use after which a texture is released, such as one for a former size of the window.</summary>
    private const int MaxUnusedFrames = 30;

    /// <summary>The textures that can be borrowed, with the frame in which they were returned.</summary>
    private static readonly List<(RenderTexture Picture, long ReturnedIn)> s_free = [];
    private static long s_frame;

    internal static PicturePainter? Painter { get; set; }

    /// <summary>
    /// Draws the source into the destination with a material, whose shader reads the source as "_MainTex". Without a source, the material
    /// keeps its own texture. Without a destination, it draws to that of the running image effect.
    /// </summary>
    /// <param name="pass">One pass of the shader; −1 draws all passes in turn.</param>
    public static void Draw(Texture? source, RenderTexture? destination, Material material, int pass = -1) =>
        Painter?.Draw(source, destination, material, pass);

    /// <summary>Copies the whole picture, stretched to the destination's size.</summary>
    public static void Copy(Texture source, RenderTexture? destination) => Painter?.Copy(source, destination);

    public static void Clear(RenderTexture? destination, Color color) => Painter?.Clear(destination, color);

    /// <summary>Passes the next picture on the screen to a callback. It is drawn even while drawing is paused.</summary>
    public static void CaptureNext(Action<Texture> receive) => Painter?.OnNextPicture += receive;

    /// <summary>Saves the next picture on the screen as PNG. The result waits until the file is complete.</summary>
    public static Wait SaveNext(string file)
    {
        // Encoding takes as long as several frames. Tests count frames, so there it is done within this one.
        bool encodesNow = World.Current.Bundles.WaitsForWorkers;
        Task? saving = null;
        CaptureNext(picture =>
        {
            saving = new(() => File.WriteAllBytes(file, picture.EncodePng()));
            if (encodesNow)
                saving.RunSynchronously();
            else
                saving.Start(TaskScheduler.Default);
        });
        return Wait.Until(() =>
        {
            if (saving is not { IsCompleted: true })
                return false;
            saving.GetAwaiter().GetResult();
            return true;
        });
    }

    public static Texture CaptureScreen() => CaptureScreen(new(0, 0, Screen.Width, Screen.Height));

    /// <summary>What has been drawn so far in a part of the screen, in pixels from the lower left; black without a window.</summary>
    public static Texture CaptureScreen(Rect area)
    {
        var picture = new Texture(Math.Max(1, (int)area.Width), Math.Max(1, (int)area.Height), name: "screen") { KeepsPixels = true };
        var pixels = picture.EditPixels();
        Painter?.ReadScreen(new((int)area.X, (int)area.Y, picture.Width, picture.Height), pixels);
        // The window has no opacity of its own.
        for (int i = 3; i < pixels.Length; i += 4)
            pixels[i] = 255;
        picture.MarkChanged(0, 0, picture.Width, picture.Height);
        return picture;
    }

    /// <summary>A temporary texture with undefined content. Give it back by <see cref="Return"/>.</summary>
    public static RenderTexture Borrow(int width, int height, TextureFormat format = TextureFormat.Rgba)
    {
        (width, height) = (Math.Max(1, width), Math.Max(1, height));
        for (int i = s_free.Count - 1; i >= 0; i--)
        {
            var free = s_free[i].Picture;
            if ((free.Width, free.Height, free.Format) != (width, height, format))
                continue;
            s_free.RemoveAt(i);
            return free;
        }

        return new(width, height, hasDepth: false, format, "borrowed");
    }

    public static void Return(RenderTexture texture)
    {
        if (texture == null)
            return;
        for (int i = 0; i < s_free.Count; i++)
            if (ReferenceEquals(s_free[i].Picture, texture))
                return;
        s_free.Add((texture, s_frame));
    }

    /// <summary>Releases textures that nobody has borrowed for a while.</summary>
    internal static void BeginFrame()
    {
        s_frame++;
        for (int i = s_free.Count - 1; i >= 0; i--)
        {
            if (s_free[i].ReturnedIn >= s_frame - MaxUnusedFrames)
                continue;
            s_free[i].Picture.Release();
            s_free.RemoveAt(i);
        }
    }
}
