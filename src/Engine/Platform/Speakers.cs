using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Orrin.Engine.Sound;
using Orrin.Framework.Tools;
using SDL;
using static SDL.SDL3;

namespace Orrin.Engine.Platform;

/// <summary>Plays what a mixer mixes. Without a sound device everything goes on in silence.</summary>
public sealed unsafe class Speakers : IDisposable
{
    private const int FramesAtOnce = 1024;

    private static readonly float[] s_buffer = new float[FramesAtOnce * 2];
    private static Mixer? s_mixer;
    private readonly SDL_AudioStream* _stream;

    public Speakers(Mixer mixer)
    {
        s_mixer = mixer;
        HushAlsa();
        _stream = Open();
        if (_stream == null)
        {
            // Some systems only tell when the device is opened that there is none.
            LogSystem.LogWarning("there is no sound device; the game stays silent");
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            SDL_SetHint("SDL_AUDIO_DRIVER", "dummy");
            _stream = Open();
        }

        mixer.HasOutput = _stream != null && SDL_ResumeAudioStreamDevice(_stream);
    }

    public void Dispose()
    {
        if (_stream != null)
            SDL_DestroyAudioStream(_stream);
        if (s_mixer != null)
            s_mixer.HasOutput = false;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    /// <summary>It would tell of a missing device in eight lines of its own.</summary>
    private static void HushAlsa()
    {
        if (NativeLibrary.TryLoad("libasound.so.2", out nint alsa)
            && NativeLibrary.TryGetExport(alsa, "snd_lib_error_set_handler", out nint setHandler))
            ((delegate* unmanaged<delegate* unmanaged<void>, int>)setHandler)(&Ignore);

        [UnmanagedCallersOnly]
        static void Ignore()
        { }
    }

    private static SDL_AudioStream* Open()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            return null;
        var format = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 2, freq = Mixer.Rate };
        return SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Pull, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Pull(nint user, SDL_AudioStream* stream, int bytes, int total)
    {
        for (int left = bytes / (2 * sizeof(float)); left > 0; left -= FramesAtOnce)
        {
            var part = s_buffer.AsSpan(0, Math.Min(left, FramesAtOnce) * 2);
            s_mixer!.Mix(part);
            fixed (float* samples = part)
                SDL_PutAudioStreamData(stream, (nint)samples, part.Length * sizeof(float));
        }
    }
}
