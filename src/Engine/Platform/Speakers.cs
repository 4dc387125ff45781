using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Orrin.Engine.Sound;
using Orrin.Framework.Tools;
using SDL;
using static SDL.SDL3;

namespace Orrin.Engine.Platform;

/// <summary>Plays the output of a mixer. Without a sound device, the game goes on in silence.</summary>
public sealed unsafe class Speakers : IDisposable
{
    private const int BufferFrames = 1024;
    private const string Driver = "SDL_AUDIO_DRIVER";

    private static readonly float[] s_buffer = new float[BufferFrames * 2];
    private static Mixer? s_mixer;
    private SDL_AudioStream* _stream;
    private bool _isMute;
    private bool _hadFocus = true;

    public Speakers(Mixer mixer)
    {
        s_mixer = mixer;
        SilenceAlsa();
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
    /// Call it in each frame. If there is no device, it tries again whenever the player returns to the window, since a device that appears
    /// later isn't always reported.
    /// </summary>
    public void Step()
    {
        bool hasFocus = SDL_GetKeyboardFocus() != null;
        if (hasFocus && !_hadFocus && !HasDevice)
        {
            Dispose();
            Begin();
        }
        _hadFocus = hasFocus;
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

        // Some systems only report a missing device when it is opened.
        _stream = Open();
        _isMute = _stream == null;
        if (_isMute)
        {
            LogSystem.LogWarning("there is no sound device; the game stays silent");
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            SDL_SetHint(Driver, "dummy");
            _stream = Open();
        }

        s_mixer!.HasOutput = _stream != null && SDL_ResumeAudioStreamDevice(_stream);
    }

    /// <summary>ALSA would report a missing device in several lines of its own.</summary>
    private static void SilenceAlsa()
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
        var format = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 2, freq = Mixer.SampleRate };
        return SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &FillStream, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void FillStream(nint user, SDL_AudioStream* stream, int bytes, int total)
    {
        for (int framesLeft = bytes / (2 * sizeof(float)); framesLeft > 0; framesLeft -= BufferFrames)
        {
            var chunk = s_buffer.AsSpan(0, Math.Min(framesLeft, BufferFrames) * 2);
            s_mixer!.Mix(chunk);
            fixed (float* samples = chunk)
                SDL_PutAudioStreamData(stream, (nint)samples, chunk.Length * sizeof(float));
        }
    }
}
