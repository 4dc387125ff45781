/*
 * Shows a toggle for each of five fight modes and requests the chosen one through PkChoice when
 * the player confirms; leaving in another way requests nothing. OnInit fills the toggle map that
 * the other methods read, and OnOpen then sets the controls from the role. The guild attack flag
 * is separate from the modes and takes effect as soon as its toggle is used. ScenePkModes sits on
 * the same node and is closed together with this window.
 */
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.PkModes;

/// <summary>The choice of the fight mode. <see cref="ScenePkModes"/> opens over it, to choose modes for single scenes.</summary>
public sealed class PKModeSelectPanel : PanelLogic
{
    /// <summary>The scene in which the modes of this window are disabled.</summary>
    private const int FixedScene = 401;

    private Dictionary<PkT, Toggle> _modeToggles = [];

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Selects a mode, which the player then has to confirm.</summary>
    public void SetPkMode(PkT mode)
    {
        // A mode without a toggle leaves the current choice as it is.
        if (_modeToggles.GetValueOrDefault(mode).OrNull() is { } toggle)
            toggle.IsOn = true;
        ShowDescription();
    }

    protected override void OnInit()
    {
        _modeToggles = new()
        {
            [PkT.PT_PEACE] = Need<Toggle>("PeaceBtn/Toggle"),
            [PkT.PT_GUILD] = Need<Toggle>("SocietyBtn/Toggle"),
            [PkT.PT_NATION] = Need<Toggle>("CampBtn/Toggle"),
            [PkT.PT_KILL_ALL] = Need<Toggle>("KillBtn/Toggle"),
            [PkT.PT_ATT_CRIME] = Need<Toggle>("EvilBtn/Toggle"),
        };
        foreach (var toggle in _modeToggles.Values)
            BindToggle(toggle, _ => ShowDescription());
        BindButton(Need<Button>("BG"), HideSelf);
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        BindButton(Need<Button>("ConfirmBtn"), Confirm);
        BindButton(Need<Button>("RuleDescBtn"), () => UIManager.CreatePanel(
            nameof(SystemTips), true,
            TextManager.GetUIString("PKModeSelectPanel_HelpTitle"), TextManager.GetUIString("PKModeSelectPanel_Help")));
        var scenes = Node.AddComponent<ScenePkModes>();
        scenes.Init();
        BindButton(Need<Button>("SettingBtn"), () => scenes.Open());
        BindToggle(Need<Toggle>("FightFlagBtn"), SetFlagAttack);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        if (Role is not { } role)
            return;
        // Set at each opening, because the scene may have changed since the last one. The current
        // mode is shown even where the toggles can't be used.
        foreach (var toggle in _modeToggles.Values)
            toggle.Usable = GameSceneManager.sceneID != FixedScene;
        SetPkMode((PkT)role.pkModel);
        BindTextFormat(Need<Text>("EvilValue"), "PKModeSelectPanel_Crime", role.criminalValue);
        Need("FightFlagBtn").Active = GameSceneManager.bInNightCity();
        // Set silently, so that showing the stored flag doesn't run SetFlagAttack.
        Need<Toggle>("FightFlagBtn").SetSilently(role.Get<GuildFlags>().IsAttackGuildFlag == 1);
    }

    protected override void OnRole(CRoleObject role)
    {
        // The listener covers a death that comes later, the direct call below a role that is
        // already dead.
        role.Changes(ObjPropDefine.PropDead).Add(this, _ => HideIfDead());
        HideIfDead();
    }

    protected override void OnClose(bool forceClose) => Node.GetComponent<ScenePkModes>()!.Close();

    /// <summary>
    /// If no toggle is on, FirstOrDefault gives a pair whose Value is null, and the result is null.
    /// Testing the key instead would mistake this for the mode with the number 0.
    /// </summary>
    private PkT? FindChosen() =>
        _modeToggles.FirstOrDefault(static choice => choice.Value.IsOn) is { Value: not null } chosen ? chosen.Key : null;

    private void ShowDescription()
    {
        if (FindChosen() is { } mode)
            BindText(Need<Text>("OptionDesc"), $"PKModeTip{(int)mode}");
    }

    private void Confirm()
    {
        // Without a chosen mode or a role nothing is requested, but the window still closes.
        if (FindChosen() is { } mode)
            Role?.Get<PkChoice>().Choose(mode);
        HideSelf();
    }

    private void SetFlagAttack(bool isOn)
    {
        int level = GameConfigManager.GetIntVal("NightCityLevel");
        // With a required level of 40, level 40 passes and 39 doesn't. Without a role the
        // comparison is with null, which is false, so the change is refused.
        if (Role?.mLevel >= level)
        {
            GuildFlags.SetAttackMode(isOn ? 1 : 0);
            return;
        }
        // Puts the toggle back to where it was, without running this method again.
        Need<Toggle>("FightFlagBtn").SetSilently(!isOn);
        SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("NightCityNotOpen")!, level));
    }

    private void HideIfDead()
    {
        if (Role is { Dead: true })
            HideSelf();
    }
}
