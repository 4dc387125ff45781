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
/// Shows a video in place of the picture of the camera on its node, and plays its sound. This needs ffmpeg on the player's machine.
/// </summary>
public sealed class VideoPlayer : ImageEffect
{
    private const int PicturesAhead = 4;

    /// <summary>In blocks: one second.</summary>
    private const int SoundBlocksAhead = 50;

    /// <summary>In bytes. Each picture starts with "FRAME" and a line feed.</summary>
    private const int PictureHeaderLength = 6;

    /// <summary>How long offscreen games wait for the decoder, so that they don't depend on its speed.</summary>
    private static readonly TimeSpan s_decoderTimeout = TimeSpan.FromSeconds(10);

    private static readonly string[] s_planeTextures = ["_MainTex", "_Blue", "_Red"];

    private readonly CancellationTokenSource _cancellation = new();
    private readonly Material _material = new("Effect/Video");
    private readonly Texture[] _planes = new Texture[s_planeTextures.Length];
    private Decoder? _pictures;
    private Decoder? _sounds;
    private int _width, _height;
    private double _pictureSeconds;
    private double _secondsToNext;
    private bool _isPlaying;

    /// <summary>The path of ffmpeg on the player's machine; null if it isn't in PATH.</summary>
    public static string? Program => Decoder.Program;

    /// <summary>Whether the video can start, or never will.</summary>
    public bool IsReady => _pictures is { IsReady: true } && _sounds is { IsReady: true };

    /// <summary>Whether the video has ended, or can't be shown.</summary>
    public bool IsOver => _pictures is { IsOver: true } && _secondsToNext <= 0;

    /// <summary>The first error message about the pictures, or null.</summary>
    public string? Fault => _pictures?.Fault;

    /// <summary>Starts to decode a file. Its pictures are only shown after <see cref="Play"/>.</summary>
    public void Open(string file)
    {
        // A small video isn't scaled up here: the graphics card does that.
        string size = $"scale='min({Screen.Width},iw)':'min({Screen.Height},ih)'"
            + ":force_original_aspect_ratio=decrease:force_divisible_by=2:out_range=tv";
        _pictures = new(file, ["-map", "0:v:0", "-vf", size, "-pix_fmt", "yuv420p", "-f", "yuv4mpegpipe"],
            ReadHeader, PicturesAhead, _cancellation.Token);

        // Gaps in the sound are filled with silence, so that it stays in sync.
        _sounds = new(file, ["-map", "0:a:0", "-ac", "2", "-af", $"aresample={Mixer.SampleRate}:async=1:first_pts=0", "-f", "f32le"],
            static _ => VideoSound.BlockSize, SoundBlocksAhead, _cancellation.Token);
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
            SpinWait.SpinUntil(() => IsReady, s_decoderTimeout);
        if (!_isPlaying)
            return;
        byte[]? newest = null;
        _secondsToNext -= World.Clock.RealFrameTime;
        while (_secondsToNext <= 0 && _pictures!.TryRead(out byte[]? next))
        {
            _secondsToNext += _pictureSeconds;
            if (newest != null)
                ArrayPool<byte>.Shared.Return(newest);
            newest = next;
        }

        if (newest == null)
            return;
        ShowPicture(newest.AsSpan(PictureHeaderLength));
        ArrayPool<byte>.Shared.Return(newest);
    }

    protected internal override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (_planes[0] == null)
            return;
        float aspectRatio = source.Width * _height / (float)(source.Height * _width);
        _material.Set("_Fit", new Vector4(Math.Max(1, aspectRatio), Math.Max(1, 1 / aspectRatio), 0, 0));
        Pictures.Draw(_planes[0], destination, _material);
    }

    protected internal override void OnDestroyed()
    {
        _cancellation.Cancel();
        foreach (var plane in _planes)
            plane.OrNull()?.Release();
    }

    private int ReadHeader(Stream stream)
    {
        var head = new StringBuilder();
        for (int letter = stream.ReadByte(); letter > 0 && letter != '\n'; letter = stream.ReadByte())
            head.Append((char)letter);
        var match = Regex.Match(head.ToString(), @"^YUV4MPEG2 W(\d+) H(\d+) F(\d+):(\d+) ");
        if (!match.Success)
            return 0;
        (_width, _height, _pictureSeconds) = (Number(1), Number(2), Number(4) / (double)Number(3));
        return PictureHeaderLength + (_width * _height * 3 / 2);

        int Number(int group) => int.Parse(match.Groups[group].Value, CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// The picture consists of three planes: the brightness of each pixel, and two colour planes with half the width and height.
    /// </summary>
    private void ShowPicture(ReadOnlySpan<byte> picture)
    {
        for (int i = 0; i < _planes.Length; i++)
        {
            int divisor = i == 0 ? 1 : 2;
            if (_planes[i] == null)
            {
                _planes[i] = new(_width / divisor, _height / divisor, TextureFormat.Red, "video") { KeepsPixels = true, Repeats = false };
                _material.Set(s_planeTextures[i], _planes[i]);
            }

            var plane = _planes[i];
            picture[..(plane.Width * plane.Height)].CopyTo(plane.EditPixels());
            plane.MarkChanged(0, 0, plane.Width, plane.Height);
            picture = picture[(plane.Width * plane.Height)..];
        }
    }
}
