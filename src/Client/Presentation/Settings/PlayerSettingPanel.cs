/*
 * Connects the controls of the settings window to SystemSetting, and its buttons to the actions
 * behind them. OnInit runs the binding methods, in which Switch and Slide first show a stored
 * value and then pass on what the player changes. A chosen quality and the number of players wait
 * in _selectGameQuality and _screenCount until OnClose saves them. The ways out of the world go
 * through AskToLeave or AskToEscape, and Ask runs their action once the player confirms.
 * PlayerSettingPanelStage loads the configuration and then creates the panel.
 */
using Orrin.Client.App;
using Orrin.Client.App.Inspector;
using Orrin.Client.Features;
using Orrin.Client.Features.Team;
using Orrin.Client.Login;
using Orrin.Client.Messages;
using Orrin.Client.Scene;

namespace Orrin.Client.Presentation;

/// <summary>
/// The player's settings, and the buttons that leave the world. Quality and number of players apply when the window closes, the rest at
/// once.
/// </summary>
public sealed class PlayerSettingPanel : PanelLogic
{
    /// <summary>The sub-message that redeems a gift code.</summary>
    private const int RedeemCode = 4;

    /// <summary>The slider's end is half of the possible volume.</summary>
    private const float MaxMusicVolume = 0.5f;

    /// <summary>
    /// These paths end in a slash, because the names of the controls are appended directly.
    /// </summary>
    private const string Sounds = "CenterPanel/RightPart/MusicEffect/";
    private const string Picture = "CenterPanel/RightPart/ViewEffect/";
    private const string Around = "CenterPanel/RightPart/ScreenRoles/";

    /// <summary>
    /// The position of a name is the number of its quality: "Tab02" stands for (GameQuality)2. A
    /// change of order would save the wrong quality.
    /// </summary>
    [NodeName]
    private static readonly string[] s_tabs = ["Tab00", "Tab01", "Tab02", "Tab03"];

    /// <summary>The quality that the player has chosen in this window. Without a choice, none is saved.</summary>
    private GameQuality _selectGameQuality = GameQuality.NONE;
    /// <summary>
    /// The number of players set in this window. BindWorld fills it from the settings, so closing
    /// without a change writes the same number back.
    /// </summary>
    private int _screenCount;

    private Toggle ImageEffects => Need<Toggle>(Picture + "ImageEffectToggle");

    protected override void OnInit() => Run(BindButtons, BindGiftCode, BindSounds, BindPicture, BindWorld);

    protected override void OnClose(bool forceClose)
    {
        if (_selectGameQuality != GameQuality.NONE)
            SystemSetting.ImageQuality = _selectGameQuality;
        SystemSetting.ScreenCount = _screenCount;
        SystemSetting.RequestVisiblePlayers();
    }

    private void BindButtons()
    {
        BindButton(Need<Button>("backBtn"), HideSelf);
        BindButton(Need<Button>("changeRole"), () => AskToLeave("LoginChangeRole", ChangeRole));
        BindButton(Need<Button>("offLine"), AskToEscape);
        BindButton(Need<Button>("keys"), () => UIManager.CreatePanel<KeysPanel>());
        BindButton(Need<Button>("help"), ToggleWalkableGround);
        // The button is shown if messages are being recorded at the moment the window is set up;
        // later changes don't show or hide it.
        Need("help").Active = MessageMemory.IsRecording;
        BindButton(Need<Button>("accountInfo"), () => AskToLeave("AskLogOut", Instance.Get<Game>()!.TerminateGame));
        BindButton(Need<Button>("quit"), () => AskToLeave("AskQuitGame", UtilTools.QuitGame));
        // Read once for both uses below: the address that the button opens, and the check that
        // hides the button when none is configured.
        string group = GameConfigManager.GetStrVal("QQGroup");
        BindButton(Need<Button>("QQGroup"), () => PlatformUtils.OpenUrl(group));
        Need("CDKey").Active = !Config.bIPhone;
        Need("QQGroup").Active = !Config.bIPhone && group.Length > 0;
    }

    private void BindGiftCode()
    {
        var (box, code) = (Need("CDKeyPanel"), Need<InputField>("CDKeyInput"));
        BindButton(Need<Button>("CDKey"), () =>
        {
            // Clears what was typed before, since the box is merely hidden and keeps its text.
            code.Text = "";
            box.Active = true;
        });
        BindButton(Need<Button>("closeBtn"), () => box.Active = false);
        // The box is itself a button, so a click on it closes it like closeBtn does.
        BindButton(Need<Button>("CDKeyPanel"), () => box.Active = false, ButtonAniType.none);
        BindButton(Need<Button>("confirmBtn"), () =>
        {
            // Spaces around the code are dropped, so " AB1 " is sent as "AB1". Blank input sends
            // nothing, but the box closes all the same.
            if (code.Text.Trim() is { Length: > 0 } text)
                GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GMCC_MSG, RedeemCode, text);
            box.Active = false;
        });
    }

    private void BindSounds()
    {
        var (music, sound) = (Need<Slider>(Sounds + "music/Slider"), Need<Slider>(Sounds + "effect/Slider1"));
        // One assignment saves the switch and enables or disables the slider beside it. It runs on
        // changes, so the sliders' first state is set separately below.
        Switch(Need<Toggle>(Sounds + "music/Toggle"), SystemSetting.Music, on => SystemSetting.Music = music.Usable = on);
        Switch(Need<Toggle>(Sounds + "effect/Toggle"), SystemSetting.Sound, on => SystemSetting.Sound = sound.Usable = on);
        Switch(Need<Toggle>(Sounds + "RoleSoundToggle"), SystemSetting.RoleSound, static on => SystemSetting.RoleSound = on);
        (music.Usable, sound.Usable) = (SystemSetting.Music, SystemSetting.Sound);
        // The slider runs to 1 while the saved volume runs to 0.5: a saved 0.25 puts the slider at
        // 0.5 and the label at 50.
        Slide(music, Need<Text>(Sounds + "music/musicVol"), 100, static () => SystemSetting.MusicVoice / MaxMusicVolume,
            static value => SystemSetting.MusicVoice = value * MaxMusicVolume);
        Slide(sound, Need<Text>(Sounds + "effect/effectVol"), 100, static () => SystemSetting.SoundVoice,
            static value => SystemSetting.SoundVoice = value);
    }

    private void BindPicture()
    {
        // Allows decides whether a tab may be selected, and Choose then remembers its quality.
        BindTab(Array.ConvertAll(s_tabs, name => new ToggleTab
        {
            m_TabBtn = Need<Button>(name),
            m_ActiveObj = Need(name + "/Tab01Selected"),
            m_ToggleEnableAction = () => Allows((GameQuality)Array.IndexOf(s_tabs, name)),
            m_ToggleAction = () => Choose((GameQuality)Array.IndexOf(s_tabs, name)),
        }));
        // Marks the tab directly instead of through Choose, so that opening the window doesn't
        // count as a choice. NONE has no tab to mark.
        if (SystemSetting.ImageQuality != GameQuality.NONE)
            Need(s_tabs[(int)SystemSetting.ImageQuality] + "/Tab01Selected").Active = true;
        Switch(ImageEffects, SystemSetting.ImageEffectSwitch, static on => SystemSetting.ImageEffectSwitch = on);
        Switch(Need<Toggle>(Picture + "FramesDetectionToggle"), SystemSetting.CheckFps, static on => SystemSetting.CheckFps = on);
    }

    private void BindWorld()
    {
        var players = Need<Slider>(Around + "Slider2");
        (players.Least, players.Most) =
            (GameConfigManager.GetIntVal("Quality_ScreenRole_Min"), GameConfigManager.GetIntVal("Quality_ScreenRole_Max"));
        // Must come before Slide, which reads the number at once to show it.
        _screenCount = SystemSetting.ScreenCount;
        // The cast cuts off fractions: a slider moved to 12.7 stores 12, and Slide then sets the
        // slider back to 12.
        Slide(players, Need<Text>(Around + "roleNum"), 1, () => _screenCount, value => _screenCount = (int)value);
        Slide(Need<Slider>(Around + "LensSensitivity/Slider2"), Need<Text>(Around + "LensSensitivity/roleNum"), 1,
            static () => SystemSetting.CameraSpeed, static value => SystemSetting.CameraSpeed = value);
        Switch(Need<Toggle>("FixedJoyToggle"), SystemSetting.FixedJoy, static on => SystemSetting.FixedJoy = on);
        Switch(Need<Toggle>("DeviceToggle"), SystemSetting.BPing_battery_time, static on => SystemSetting.BPing_battery_time = on);
    }

    private void Switch(Toggle toggle, bool isOn, Action<bool> set)
    {
        // Set before the callback is bound, so that showing the stored state doesn't save it
        // again.
        toggle.IsOn = isOn;
        BindToggle(toggle, set);
    }

    /// <summary>Binds a slider to a value. The slider always shows the value as it was set, which may be rounded.</summary>
    /// <param name="unit">The label's number at a value of 1.</param>
    private void Slide(Slider slider, Text label, float unit, Func<float> get, Action<float> set)
    {
        void Show()
        {
            // Silent, because Show also runs inside the slider's own callback and would otherwise
            // call it again.
            slider.SetSilently(get());
            // Rounding first keeps float errors out of the label: 28.999999 becomes 29, where the
            // cast alone would give 28. A true 28.6 still shows 28.
            label.Content = $"{(int)MathF.Round(get() * unit, 2)}";
        }
        Show();
        BindSlider(slider, value =>
        {
            set(value);
            Show();
        });
    }

    /// <summary>The current quality is always allowed: another window may have set it.</summary>
    private static bool Allows(GameQuality quality)
    {
        // Relies on GameQuality being numbered from low to high. LOW and anything below it pass
        // without a look at the allowed quality. The last test uses the saved quality, not the one
        // chosen in this window.
        if (quality <= GameQuality.LOW || quality <= SystemSetting.GetAllowedQuality() || quality == SystemSetting.ImageQuality)
            return true;
        ShowFailureText("QualitySetting");
        return false;
    }

    private void Choose(GameQuality quality)
    {
        _selectGameQuality = quality;
        // Overrides the player's own switch: SUPER_LOW turns the effects off, and the other
        // qualities turn them on.
        ImageEffects.IsOn = quality != GameQuality.SUPER_LOW;
        // Uses Value rather than SetSilently, because the slider's callback has to store the new
        // number in _screenCount and update the label.
        Need<Slider>(Around + "Slider2").Value = SystemSetting.GetDefaultScreenCount(quality);
    }

    /// <summary>
    /// The question is a key that is looked up here, whereas the warning is finished text and is
    /// appended as it is.
    /// </summary>
    private static void Ask(string question, Action yes, string warning = "") =>
        SystemPrompt.ShowMsgBox("", TextManager.GetUIString(question) + warning, PromptType.Style.CANCEL_OK, _ => yes());

    /// <summary>Asks whether to leave. A player with a cart on the road is warned that the cart doesn't wait for long.</summary>
    private static void AskToLeave(string question, Action yes)
    {
        // Without a role there is no warning, and neither is there for a mere member of an escort.
        bool hasCart = ObjectManager.mRole is { } role && role.Get<Escorts>().EscortID != 0 && !role.IsEscortMumber();
        Ask(question, yes, hasCart ? $" {TextManager.GetUIString("EscortWaits")}" : "");
    }

    private static void ChangeRole()
    {
        // The team is left before the role exits, and just in the scene mode for teams.
        if (GameSceneManager.mode == SceneMode.TeamWork)
            Following.Send(TeamPanel.SubMessageId.LeaveTeam);
        Instance.Get<Game>()!.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!.ExitRole();
    }

    /// <summary>Lets the server free a role that is stuck. Those who ride a group's cart must stay with it.</summary>
    private static void AskToEscape()
    {
        const int GroupCart = 4;
        // Without a role, or without a known cart, the comparison fails and the player is asked as
        // usual. Leader and member get different refusals.
        if (ObjectManager.mRole is { isOnEscort: true } role && role.Get<Escorts>().Cart?.EscortColor == GroupCart)
            ShowFailureText(role.IsEscortLeader() ? "NoOffLineWhenEscortLeader" : "NoOffLineWhenEscortMember");
        else
            Ask("ConfirmEscapeLock", static () =>
            {
                // Sent after the player has confirmed. The window is then hidden by its type, as a
                // static method has no HideSelf.
                GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ESCAPE_LOCK);
                UIManager.HidePanel<PlayerSettingPanel>();
            });
    }

    /// <summary>
    /// For developers: colours the walkable ground, or removes the colours. The button is there once the inspector has been opened.
    /// </summary>
    private void ToggleWalkableGround()
    {
        // The scene itself holds the state, so the button still toggles correctly after the window
        // was closed. Without a scene, nothing is drawn.
        if (GameScene.ShowsGridData)
            GameScene.DestroyGridData();
        else
            GameSceneManager.scene?.DrawGridData();
        HideSelf();
    }
}

public sealed class PlayerSettingPanelStage : PanelStage
{
    protected override void Open()
    {
        // Comes first, because the panel's controls take their initial values from SystemSetting.
        SystemSetting.LoadDefaultConfig();
        UIManager.CreatePanel<PlayerSettingPanel>();
    }
}
