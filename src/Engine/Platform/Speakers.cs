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
    private const string Driver = "SDL_AUDIO_DRIVER";

    private static readonly float[] s_buffer = new float[FramesAtOnce * 2];
    private static Mixer? s_mixer;
    private SDL_AudioStream* _stream;
    private bool _isMute;
    private bool _wasInFront = true;

    public Speakers(Mixer mixer)
    {
        s_mixer = mixer;
        HushAlsa();
        Begin();
    }

    private bool HasDevice
    {
        get
        {
            using var devices = SDL_GetAudioPlaybackDevices();
            return !_isMute && devices is { Count: > 0 };
        }
    }

    /// <summary>
    /// Call it in each frame. Headphones that are switched on after the start, and a sound service that begins anew, don't always make
    /// themselves known: who hears nothing is helped when he comes back to the window.
    /// </summary>
    public void Step()
    {
        bool isInFront = SDL_GetKeyboardFocus() != null;
        if (isInFront && !_wasInFront && !HasDevice)
        {
            Dispose();
            Begin();
        }
        _wasInFront = isInFront;
    }

    public void Dispose()
    {
        if (_stream != null)
            SDL_DestroyAudioStream(_stream);
        if (s_mixer != null)
            s_mixer.HasOutput = false;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    private void Begin()
    {
        SDL_ResetHint(Driver);
        _stream = Open();
        _isMute = _stream == null;
        if (_isMute)
        {
            // Some systems only tell when the device is opened that there is none.
            LogSystem.LogWarning("there is no sound device; the game stays silent");
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            SDL_SetHint(Driver, "dummy");
            _stream = Open();
        }

        s_mixer!.HasOutput = _stream != null && SDL_ResumeAudioStreamDevice(_stream);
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
