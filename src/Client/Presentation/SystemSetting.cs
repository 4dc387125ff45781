using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Engine.Platform;

namespace Orrin.Client.Presentation;

public enum GameQuality
{
    NONE = -1,
    SUPER_LOW = 0,
    LOW = 1,
    MIDDLE = 2,
    HIGH = 3,
}

/// <summary>The player's settings. Most changes are saved at once, and many are passed to a callback.</summary>
public static partial class SystemSetting
{
    /// <summary>Volumes change in tenths. This is slightly less, because of rounding errors.</summary>
    private const float MinVolumeChange = 0.09f;

    private static GameQuality s_imageQuality = GameQuality.NONE;
    private static EnumView s_cameraView;
    private static int s_screenCount;
    private static int s_fuseConfig;
    private static float s_cameraSpeed;
    private static float s_musicVoice, s_soundVoice, s_speakVoice;
    private static bool s_first, s_music, s_roleSound, s_sound, s_speak, s_showsPing, s_imageEffects, s_checksFps, s_cameraFree, s_fixedJoy;

    /// <summary>Called with the quality whenever its settings have been applied.</summary>
    public static Listeners<GameQuality> imageQualityCallback { get; } = new();

    public static Listeners<bool> musicCallback { get; } = new();

    public static Listeners<float> musicVoiceCallback { get; } = new();

    public static Listeners<bool> soundCallback { get; } = new();

    public static Listeners<float> soundVoiceCallback { get; } = new();

    public static Action<bool>? speakCallback { get; set; }

    public static Action<float>? speakVoiceCallback { get; set; }

    public static Action<bool>? showPingCallback { get; set; }

    public static Action<bool>? imageEffectSwitchCallback { get; set; }

    public static Action<EnumView>? cameraViewCallback { get; set; }

    /// <summary>The player hasn't been asked for the quality of the picture yet.</summary>
    public static bool First
    {
        get => s_first;
        set => Change(ref s_first, value, nameof(First));
    }

    public static bool Music
    {
        get => s_music;
        set => Notify(Change(ref s_music, value, nameof(Music)), musicCallback, value);
    }

    /// <summary>Volume of the music, 0 to 1.</summary>
    public static float MusicVoice
    {
        get => s_musicVoice;
        set => Notify(ChangeVolume(ref s_musicVoice, value, nameof(MusicVoice)), musicVoiceCallback, s_musicVoice);
    }

    public static bool Sound
    {
        get => s_sound;
        set => Notify(Change(ref s_sound, value, nameof(Sound)), soundCallback, value);
    }

    public static float SoundVoice
    {
        get => s_soundVoice;
        set => Notify(ChangeVolume(ref s_soundVoice, value, nameof(SoundVoice)), soundVoiceCallback, s_soundVoice);
    }

    /// <summary>People's voices can be heard.</summary>
    public static bool RoleSound
    {
        get => s_roleSound;
        set => Change(ref s_roleSound, value, nameof(RoleSound));
    }

    /// <summary>For voice messages of other players. Only stored.</summary>
    public static bool Speak
    {
        get => s_speak;
        set => Notify(Change(ref s_speak, value, nameof(Speak)), speakCallback, value);
    }

    public static float SpeakVoice
    {
        get => s_speakVoice;
        set => Notify(ChangeVolume(ref s_speakVoice, value, nameof(SpeakVoice)), speakVoiceCallback, s_speakVoice);
    }

    public static int FuseConfig
    {
        get => s_fuseConfig;
        set => Preferences.Set(nameof(FuseConfig), s_fuseConfig = value);
    }

    /// <summary>How many players and partners are shown at most.</summary>
    public static int ScreenCount
    {
        get => s_screenCount;
        set
        {
            if (s_screenCount == value)
                return;
            ObjectManager.maxPlayerNum = s_screenCount = value;
            Preferences.Set(nameof(ScreenCount), value);
        }
    }

    /// <summary>Tells the server how many players to send: some more than are shown, since they come and go.</summary>
    public static void RequestVisiblePlayers() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SET_VISUAL_PLAYERS, (int)MathF.Round(s_screenCount * 1.3f));

    /// <summary>Latency, battery and time are shown in the corner.</summary>
    public static bool BPing_battery_time
    {
        get => s_showsPing;
        set => Notify(Change(ref s_showsPing, value, "PingBatteryTime"), showPingCallback, value);
    }

    public static bool ImageEffectSwitch
    {
        get => s_imageEffects;
        set => Notify(Change(ref s_imageEffects, value, nameof(ImageEffectSwitch)), imageEffectSwitchCallback, value);
    }

    /// <summary>How fast the camera turns, in degrees a second.</summary>
    public static float CameraSpeed
    {
        get => s_cameraSpeed;
        set => Preferences.Set(nameof(CameraSpeed), s_cameraSpeed = value);
    }

    /// <summary>The player gets an offer of a lower quality when the frame rate is low.</summary>
    public static bool CheckFps
    {
        get => s_checksFps;
        set => Change(ref s_checksFps, value, nameof(CheckFps));
    }

    public static bool BCameraFree
    {
        get => s_cameraFree;
        set => Change(ref s_cameraFree, value, nameof(CameraView));
    }

    /// <summary>Only stored. The joystick always stays in its place.</summary>
    public static bool FixedJoy
    {
        get => s_fixedJoy;
        set => Change(ref s_fixedJoy, value, nameof(FixedJoy));
    }

    /// <summary>Not saved.</summary>
    public static EnumView CameraView
    {
        get => s_cameraView;
        set
        {
            if (s_cameraView == value)
                return;
            s_cameraView = value;
            cameraViewCallback?.Invoke(value);
        }
    }

    /// <summary>Setting it also saves it as the player's choice.</summary>
    public static GameQuality ImageQuality
    {
        get => s_imageQuality;
        set
        {
            ShowQuality(value);
            Preferences.Set(nameof(ImageQuality), (int)s_imageQuality);
        }
    }

    /// <summary>
    /// When the best quality was last switched on, or a lower one was last offered after its long use, in seconds since the start.
    /// </summary>
    public static double selectHQTimePoint { get; set; }

    public static void Init()
    {
        Clear();
        LoadDefaultConfig();
    }

    /// <summary>Removes the callbacks, except those for the volume of speech, image effects, latency and the camera's view.</summary>
    public static void Clear()
    {
        imageQualityCallback.Clear();
        musicCallback.Clear();
        musicVoiceCallback.Clear();
        soundCallback.Clear();
        soundVoiceCallback.Clear();
        speakCallback = null;
    }

    public static void LoadDefaultConfig()
    {
        s_first = Read(nameof(First));
        s_music = Read(nameof(Music));
        s_roleSound = Read(nameof(RoleSound));
        s_musicVoice = Preferences.GetFloat(nameof(MusicVoice), 0.5f);
        s_sound = Read(nameof(Sound));
        s_soundVoice = Preferences.GetFloat(nameof(SoundVoice), 1);
        s_speak = Read(nameof(Speak));
        s_speakVoice = Preferences.GetFloat(nameof(SpeakVoice), 1);
        s_imageEffects = Read(nameof(ImageEffectSwitch));
        s_checksFps = Read(nameof(CheckFps));
        s_imageQuality = GameQuality.NONE;
        ShowQuality((GameQuality)Preferences.GetInt(nameof(ImageQuality), (int)GetRecommendQuality()));
        s_screenCount = Preferences.GetInt(nameof(ScreenCount), 30);
        s_cameraSpeed = Preferences.GetFloat(nameof(CameraSpeed), 120);
        s_cameraFree = Read(nameof(CameraView));
        s_fuseConfig = Preferences.GetInt(nameof(FuseConfig));
        s_showsPing = Read("PingBatteryTime", fallback: false);
        ObjectManager.maxPlayerNum = Math.Max(1, s_screenCount);
        s_fixedJoy = Read(nameof(FixedJoy), fallback: false);
    }

    /// <summary>Sets the camera's view without calling back.</summary>
    public static void ChangeCameraView(EnumView view) => s_cameraView = view;

    /// <summary>Changes the quality without saving it as the player's choice.</summary>
    public static void ShowQuality(GameQuality quality)
    {
        quality = (GameQuality)Math.Clamp((int)quality, (int)GameQuality.SUPER_LOW, (int)GameQuality.HIGH);
        if (s_imageQuality == quality)
            return;
        s_imageQuality = quality;
        LogSystem.Log("Set Image Quality : ", quality);
        if (quality == GameQuality.HIGH)
            selectHQTimePoint = World.Current.Clock.RealTime;
        UpdateQuality();
    }

    private static bool Read(string key, bool fallback = true) => Preferences.GetInt(key, fallback ? 1 : 0) == 1;

    private static bool Change(ref bool setting, bool value, string key)
    {
        if (setting == value)
            return false;
        Preferences.Set(key, (setting = value) ? 1 : 0);
        return true;
    }

    /// <summary>Rounded to tenths, so that dragging a slider doesn't notify the listeners for each pixel.</summary>
    private static bool ChangeVolume(ref float setting, float value, string key)
    {
        if (value is not (>= 0 and <= 1))
            return false;
        value = MathF.Round(value, 1);
        if (MathF.Abs(setting - value) <= MinVolumeChange)
            return false;
        Preferences.Set(key, setting = value);
        return true;
    }

    private static void Notify<T>(bool changed, Listeners<T> listeners, T value)
    {
        if (changed)
            listeners.Raise(value);
    }

    private static void Notify<T>(bool changed, Action<T>? listener, T value)
    {
        if (changed)
            listener?.Invoke(value);
    }
}
