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

/// <summary>What the player has chosen. Each change is saved at once and told to those who asked for it.</summary>
public static partial class SystemSetting
{
    private const float HearableStep = 0.09f;

    private static GameQuality imageQuality = GameQuality.NONE;
    private static EnumView cameraView;
    private static int screenCount;
    private static int fuseConfig;
    private static float cameraSpeed;
    private static float musicVoice, soundVoice, speakVoice;
    private static bool first, music, roleSound, sound, speak, showsPing, imageEffects, checksFps, cameraFree, fixedJoy;

    /// <summary>Called with the new quality.</summary>
    public static Listeners<GameQuality> imageQualityCallback { get; } = new();

    public static Listeners<bool> musicCallback { get; } = new();

    public static Listeners<float> musicVoiceCallback { get; } = new();

    public static Listeners<bool> soundCallback { get; } = new();

    public static Listeners<float> soundVoiceCallback { get; } = new();

    public static Action<bool>? speakCallback { get; set; }

    public static Action<float>? speakVoiceCallback { get; set; }

    public static Action<bool>? showPingCallback { get; set; }

    /// <summary>Called when all effects of the picture are switched on or off.</summary>
    public static Action<bool>? imageEffectSwitchCallback { get; set; }

    public static Action<EnumView>? cameraViewCallback { get; set; }

    /// <summary>The player hasn't been asked for the quality of the picture yet.</summary>
    public static bool First
    {
        get => first;
        set => Change(ref first, value, nameof(First));
    }

    public static bool Music
    {
        get => music;
        set => Tell(Change(ref music, value, nameof(Music)), musicCallback, value);
    }

    /// <summary>Loudness of the music, 0 to 1.</summary>
    public static float MusicVoice
    {
        get => musicVoice;
        set => Tell(ChangeVolume(ref musicVoice, value, nameof(MusicVoice)), musicVoiceCallback, musicVoice);
    }

    public static bool Sound
    {
        get => sound;
        set => Tell(Change(ref sound, value, nameof(Sound)), soundCallback, value);
    }

    public static float SoundVoice
    {
        get => soundVoice;
        set => Tell(ChangeVolume(ref soundVoice, value, nameof(SoundVoice)), soundVoiceCallback, soundVoice);
    }

    /// <summary>The voices of people.</summary>
    public static bool RoleSound
    {
        get => roleSound;
        set => Change(ref roleSound, value, nameof(RoleSound));
    }

    /// <summary>What other players say aloud.</summary>
    public static bool Speak
    {
        get => speak;
        set => Tell(Change(ref speak, value, nameof(Speak)), speakCallback, value);
    }

    public static float SpeakVoice
    {
        get => speakVoice;
        set => Tell(ChangeVolume(ref speakVoice, value, nameof(SpeakVoice)), speakVoiceCallback, speakVoice);
    }

    public static int FuseConfig
    {
        get => fuseConfig;
        set => Preferences.Set(nameof(FuseConfig), fuseConfig = value);
    }

    /// <summary>How many other players may be seen at once.</summary>
    public static int ScreenCount
    {
        get => screenCount;
        set
        {
            if (screenCount == value)
                return;
            ObjectManager.maxPlayerNum = screenCount = value;
            Preferences.Set(nameof(ScreenCount), value);
        }
    }

    /// <summary>Tells the server how many players to show: some more than are seen, since they come and go.</summary>
    public static void RequestVisiblePlayers() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SET_VISUAL_PLAYERS, (int)MathF.Round(screenCount * 1.3f));

    /// <summary>Delay, battery and time show in the corner.</summary>
    public static bool BPing_battery_time
    {
        get => showsPing;
        set => Tell(Change(ref showsPing, value, "PingBatteryTime"), showPingCallback, value);
    }

    public static bool ImageEffectSwitch
    {
        get => imageEffects;
        set => Tell(Change(ref imageEffects, value, nameof(ImageEffectSwitch)), imageEffectSwitchCallback, value);
    }

    /// <summary>How fast the camera turns.</summary>
    public static float CameraSpeed
    {
        get => cameraSpeed;
        set => Preferences.Set(nameof(CameraSpeed), cameraSpeed = value);
    }

    /// <summary>The player wants to be told when the game is slow.</summary>
    public static bool CheckFps
    {
        get => checksFps;
        set => Change(ref checksFps, value, nameof(CheckFps));
    }

    public static bool BCameraFree
    {
        get => cameraFree;
        set => Change(ref cameraFree, value, nameof(CameraView));
    }

    /// <summary>The joystick stays at its place instead of appearing under the finger.</summary>
    public static bool FixedJoy
    {
        get => fixedJoy;
        set => Change(ref fixedJoy, value, nameof(FixedJoy));
    }

    /// <summary>Not saved.</summary>
    public static EnumView CameraView
    {
        get => cameraView;
        set
        {
            if (cameraView == value)
                return;
            cameraView = value;
            cameraViewCallback?.Invoke(value);
        }
    }

    /// <summary>Setting it is the player's choice, and saved. Until then the game follows what the machine can draw.</summary>
    public static GameQuality ImageQuality
    {
        get => imageQuality;
        set
        {
            ShowQuality(value);
            Preferences.Set(nameof(ImageQuality), (int)imageQuality);
        }
    }

    /// <summary>When the best quality was chosen last, in seconds since the start.</summary>
    public static double selectHQTimePoint { get; set; }

    /// <summary>Forgets who listened and reads what the player has saved.</summary>
    public static void Init()
    {
        Clear();
        LoadDefaultConfig();
    }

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
        first = Read(nameof(First));
        music = Read(nameof(Music));
        roleSound = Read(nameof(RoleSound));
        musicVoice = Preferences.GetFloat(nameof(MusicVoice), 0.5f);
        sound = Read(nameof(Sound));
        soundVoice = Preferences.GetFloat(nameof(SoundVoice), 1);
        speak = Read(nameof(Speak));
        speakVoice = Preferences.GetFloat(nameof(SpeakVoice), 1);
        imageEffects = Read(nameof(ImageEffectSwitch));
        checksFps = Read(nameof(CheckFps));
        imageQuality = GameQuality.NONE;
        ShowQuality((GameQuality)Preferences.GetInt(nameof(ImageQuality), (int)GetRecommendQuality()));
        screenCount = Preferences.GetInt(nameof(ScreenCount), 30);
        cameraSpeed = Preferences.GetFloat(nameof(CameraSpeed), 120);
        cameraFree = Read(nameof(CameraView));
        fuseConfig = Preferences.GetInt(nameof(FuseConfig));
        showsPing = Read("PingBatteryTime", otherwise: false);
        ObjectManager.maxPlayerNum = Math.Max(1, screenCount);
        fixedJoy = Read(nameof(FixedJoy), otherwise: false);
    }

    /// <summary>Sets how the camera follows without telling it.</summary>
    public static void ChangeCameraView(EnumView view) => cameraView = view;

    /// <summary>Draws in another quality without making it the player's choice.</summary>
    public static void ShowQuality(GameQuality quality)
    {
        quality = (GameQuality)Math.Clamp((int)quality, (int)GameQuality.SUPER_LOW, (int)GameQuality.HIGH);
        if (imageQuality == quality)
            return;
        imageQuality = quality;
        LogSystem.Log("Set Image Quality : ", quality);
        if (quality == GameQuality.HIGH)
            selectHQTimePoint = World.Current.Clock.RealTime;
        UpdateQuality();
    }

    private static bool Read(string key, bool otherwise = true) => Preferences.GetInt(key, otherwise ? 1 : 0) == 1;

    private static bool Change(ref bool setting, bool value, string key)
    {
        if (setting == value)
            return false;
        Preferences.Set(key, (setting = value) ? 1 : 0);
        return true;
    }

    /// <summary>Tenths are enough: a slider that is dragged would tell everybody about each pixel.</summary>
    private static bool ChangeVolume(ref float setting, float value, string key)
    {
        if (value is not (>= 0 and <= 1))
            return false;
        value = MathF.Round(value, 1);
        if (MathF.Abs(setting - value) <= HearableStep)
            return false;
        Preferences.Set(key, setting = value);
        return true;
    }

    private static void Tell<T>(bool changed, Listeners<T> listeners, T value)
    {
        if (changed)
            listeners.Raise(value);
    }

    private static void Tell<T>(bool changed, Action<T>? listener, T value)
    {
        if (changed)
            listener?.Invoke(value);
    }
}
