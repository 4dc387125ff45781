using System.IO;
using System.Threading.Tasks;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Drawing;

/// <summary>
/// Drawing from picture to picture: for effects on cameras, and for textures that the game makes. Does nothing without a window.
/// </summary>
public static class Pictures
{
    /// <summary>
    /// In frames. What effects use is borrowed again in the next one; other sizes are left from a window that was resized.
    /// </summary>
    private const int KeptUnused = 30;

    /// <summary>What waits to be borrowed, and since which frame.</summary>
    private static readonly List<(RenderTexture Picture, long Since)> s_free = [];
    private static long s_frame;

    internal static PicturePainter? Painter { get; set; }

    /// <summary>
    /// Fills the destination by a material, which finds the source as "_MainTex": with one of its shader's passes, or with all in turn.
    /// No source is a black one. No destination means the screen, or what stands for it while effects work.
    /// </summary>
    public static void Draw(Texture? source, RenderTexture? destination, Material material, int pass = -1) =>
        Painter?.Draw(source, destination, material, pass);

    /// <summary>Copies the whole picture, stretched to the destination's size.</summary>
    public static void Copy(Texture source, RenderTexture? destination) => Painter?.Copy(source, destination);

    public static void Clear(RenderTexture? destination, Color color) => Painter?.Clear(destination, color);

    /// <summary>Hands over the next picture on the screen. It is drawn even while pictures are left out.</summary>
    public static void CaptureNext(Action<Texture> take) => Painter?.Awaited += take;

    /// <summary>Stores the next picture on the screen as PNG, and answers until when to wait for it.</summary>
    public static Wait SaveNext(string file)
    {
        // Packing it takes as long as several frames. Tests count frames, so there it belongs to this one.
        bool hasTime = World.Current.Bundles.WaitsForWorkers;
        Task? saving = null;
        CaptureNext(picture =>
        {
            saving = new(() => File.WriteAllBytes(file, picture.EncodePng()));
            if (hasTime)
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

    /// <summary>
    /// A part of the picture on the screen, in pixels from the lower left, to be read or stored. It is complete at the end of a frame.
    /// Without a window it is black.
    /// </summary>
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

    /// <summary>A texture for work within this frame. Give it back by <see cref="Return"/>; its content is whatever was there.</summary>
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

    /// <summary>Frees what nobody has borrowed for a while.</summary>
    internal static void BeginFrame()
    {
        s_frame++;
        for (int i = s_free.Count - 1; i >= 0; i--)
        {
            if (s_free[i].Since >= s_frame - KeptUnused)
                continue;
            s_free[i].Picture.Release();
            s_free.RemoveAt(i);
        }
    }
}
