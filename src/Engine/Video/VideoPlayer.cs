using System.Buffers;
using System.Globalization;
using System.IO;
using System.Numerics;
using System.Text;
using System.Text.RegularExpressions;
using System.Threading;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Sound;

namespace Orrin.Engine.Video;

/// <summary>
/// Shows a video in place of what the camera on its node sees, and lets it be heard. Players who don't have the program ffmpeg can't see
/// any.
/// </summary>
public sealed class VideoPlayer : ImageEffect
{
    private const int PicturesAhead = 4;

    /// <summary>A second of sound.</summary>
    private const int SoundsAhead = 50;

    /// <summary>Each picture begins with "FRAME" and the end of the line.</summary>
    private const int MarkLength = 6;

    /// <summary>For stages and tests, whose time must not depend on the machine's.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(10);

    private static readonly string[] s_planes = ["_MainTex", "_Blue", "_Red"];

    private readonly CancellationTokenSource _end = new();
    private readonly Material _material = new("Effect/Video");
    private readonly Texture[] _planes = new Texture[s_planes.Length];
    private Decoder? _pictures;
    private Decoder? _sounds;
    private int _width, _height;
    private double _pictureSeconds;
    private double _untilNext;
    private bool _isPlaying;

    /// <summary>The program that decodes videos; null when the player doesn't have it.</summary>
    public static string? Program => Decoder.Program;

    /// <summary>It can begin, or never will.</summary>
    public bool IsReady => _pictures is { IsReady: true } && _sounds is { IsReady: true };

    /// <summary>It has been seen to its end, or can't be seen.</summary>
    public bool IsOver => _pictures is { IsOver: true } && _untilNext <= 0;

    /// <summary>What was wrong with the file first, if anything.</summary>
    public string? Fault => _pictures?.Fault;

    /// <summary>Begins to decode a file. The picture stays black until <see cref="Play"/>.</summary>
    public void Open(string file)
    {
        // A small film is enlarged by the graphics card.
        string size = $"scale='min({Screen.Width},iw)':'min({Screen.Height},ih)'"
            + ":force_original_aspect_ratio=decrease:force_divisible_by=2:out_range=tv";
        _pictures = new(file, ["-map", "0:v:0", "-vf", size, "-pix_fmt", "yuv420p", "-f", "yuv4mpegpipe"],
            ReadHead, PicturesAhead, _end.Token);

        // Where it has gaps, silence keeps it in step.
        _sounds = new(file, ["-map", "0:a:0", "-ac", "2", "-af", $"aresample={Mixer.Rate}:async=1:first_pts=0", "-f", "f32le"],
            static _ => VideoSound.Size, SoundsAhead, _end.Token);
    }

    /// <param name="volume">0 to 1.</param>
    public void Play(float volume)
    {
        _isPlaying = true;
        var source = Node.AddComponent<AudioSource>();
        (source.Clip, source.Volume) = (new AudioClip("video", new VideoSound(_sounds!)), volume);
        source.Play();
    }

    protected internal override void OnFrame()
    {
        if (World.Bundles.WaitsForWorkers && _pictures != null)
            SpinWait.SpinUntil(() => IsReady, s_patience);
        if (!_isPlaying)
            return;
        byte[]? newest = null;
        _untilNext -= World.Clock.RealFrameTime;
        while (_untilNext <= 0 && _pictures!.TryTake(out byte[]? next))
        {
            _untilNext += _pictureSeconds;
            if (newest != null)
                ArrayPool<byte>.Shared.Return(newest);
            newest = next;
        }

        if (newest == null)
            return;
        Show(newest.AsSpan(MarkLength));
        ArrayPool<byte>.Shared.Return(newest);
    }

    protected internal override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (_planes[0] == null)
            return;
        float wider = source.Width * _height / (float)(source.Height * _width);
        _material.Set("_Fit", new Vector4(Math.Max(1, wider), Math.Max(1, 1 / wider), 0, 0));
        Pictures.Draw(_planes[0], destination, _material);
    }

    protected internal override void OnDestroyed()
    {
        _end.Cancel();
        foreach (var plane in _planes)
            plane.OrNull()?.Release();
    }

    private int ReadHead(Stream film)
    {
        var head = new StringBuilder();
        for (int letter = film.ReadByte(); letter > 0 && letter != '\n'; letter = film.ReadByte())
            head.Append((char)letter);
        var known = Regex.Match(head.ToString(), @"^YUV4MPEG2 W(\d+) H(\d+) F(\d+):(\d+) ");
        if (!known.Success)
            return 0;
        (_width, _height, _pictureSeconds) = (Number(1), Number(2), Number(4) / (double)Number(3));
        return MarkLength + (_width * _height * 3 / 2);

        int Number(int group) => int.Parse(known.Groups[group].Value, CultureInfo.InvariantCulture);
    }

    /// <summary>The brightness of each pixel comes first, then two colours for four at a time.</summary>
    private void Show(ReadOnlySpan<byte> picture)
    {
        for (int i = 0; i < _planes.Length; i++)
        {
            int part = i == 0 ? 1 : 2;
            if (_planes[i] == null)
            {
                _planes[i] = new(_width / part, _height / part, TextureFormat.Red, "video") { KeepsPixels = true, Repeats = false };
                _material.Set(s_planes[i], _planes[i]);
            }

            var plane = _planes[i];
            picture[..(plane.Width * plane.Height)].CopyTo(plane.EditPixels());
            plane.MarkChanged(0, 0, plane.Width, plane.Height);
            picture = picture[(plane.Width * plane.Height)..];
        }
    }
}
