/*
 * Shows the summary of the role: name, career, level, power, guild, crimes, camp, experience and
 * three combat attributes. OnInit binds the buttons to the attribute list and the camp window.
 * OnOpen subscribes Show to the properties in s_properties and calls it once for the current
 * values; each later change redraws the whole page. Show leaves the camp and the experience bar to
 * ShowCamp and ShowExperience, and takes the combat texts from AttributeListPage, so both pages
 * format them alike.
 */
using System.Globalization;
using Orrin.Client.Features.Nations;

namespace Orrin.Client.Features.Character;

/// <summary>The role's profile, with its main combat attributes.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/CharacterPanel/PropertyPanelMid")]
public sealed class AttributePage : SubPanelLogic
{
    private const string NoCampIcon = "zhongli";

    /// <summary>
    /// The properties whose changes redraw the page. When Show begins to display another property,
    /// add it here, or the page keeps the old value until something else changes.
    /// </summary>
    private static readonly string[] s_properties =
    [
        ObjPropDefine.PropName, ObjPropDefine.PropLevel, ObjPropDefine.PropNation, ObjPropDefine.PropGuildName, ObjPropDefine.PropPlayerExp,
        ObjPropDefine.PropPlayerUpgradeExp, ObjPropDefine.PropBattleAbility, ObjPropDefine.PropMaxHP, ObjPropDefine.PropMinAttack,
        ObjPropDefine.PropMaxAttack, ObjPropDefine.PropDefend, ObjPropDefine.CriminalValue,
    ];

    // The names and icons of the camps by number.
    private static readonly (string Node, string Icon)[] s_camps =
        [("NoneName", NoCampIcon), ("JiangName", "buff_001jianghu"), ("ChaoName", "buff_001chaoting")];

    protected override void OnInit()
    {
        BindButton(Need<Button>("PropInfo"), static () => UIManager.GetPanelScript<CharacterMainPanel>()?.ShowTab(CharacterTab.InfoTab));
        BindButton(Need<Button>("CampIcon"), static () => UIManager.CreatePanel<CampPanel>());
    }

    protected override void OnOpen(params object?[] args)
    {
        // Without a role there is nothing to subscribe to, and the page keeps its present content.
        if (ObjectManager.mRole is not { } role)
            return;
        foreach (string property in s_properties)
            role.Changes(property).Add(this, Show);
        Show(role);
    }

    private void Show(CGameObject role)
    {
        // Names of players and guilds are free text, so they are escaped before they go into a
        // Text.
        Need<Text>("Name").Content = Text.Escape(role.Name);
        Need<UISprite>("JobIcon").spriteName = UtilTools.GetJobIconSpriteName(role.job);
        BindTextFormat(Need<Text>("Level"), "CharacterPanel_Lv", role.IntOf(ObjPropDefine.PropLevel, 1));
        BindTextFormat(Need<Text>("Power"), "CharacterPanel_Zhan", role.IntOf(ObjPropDefine.PropBattleAbility, 0));
        Need<Text>("Guild").Content = role.mstrGuildName.Length > 0
            ? Text.Escape(role.mstrGuildName)
            : TextManager.GetUIString("CharacterPanel_NoGuild");
        // Each name is both a node on this page and an attribute known to
        // AttributeListPage.TextOf, so it must exist in both places.
        foreach (string line in (ReadOnlySpan<string>)["HP", "ATK", "DEF"])
            Node.FindChild($"{line}/Num")!.GetComponent<Text>()!.Content = AttributeListPage.TextOf(role, line);
        int crimes = role.IntOf(ObjPropDefine.CriminalValue, 0);
        (Need("CrimeTitle").Active, Need("CrimeValue").Active) = (crimes > 0, crimes > 0);
        Need<Text>("CrimeValue").Content = $"{crimes}";
        // Below the camp level the server already assigns a camp, but the player hasn't chosen one yet.
        ShowCamp(role.IntOf(ObjPropDefine.PropLevel, 1) < GameConfigManager.GetIntVal("CampLevel") ? 0
            : role.IntOf(ObjPropDefine.PropNation, 0));
        ShowExperience(role);
    }

    /// <summary>
    /// The number is an index into s_camps: 1 shows JiangName and its icon, and 0 shows NoneName. A
    /// number outside the table hides all the names and leaves the icon as it was.
    /// </summary>
    private void ShowCamp(int nation)
    {
        foreach (var (index, (name, icon)) in s_camps.Index())
        {
            Node.FindChild(name)!.Active = index == nation;
            if (index == nation)
                Need<UISprite>("CampIcon").spriteName = icon;
        }
        // Only a role with a camp can open the camp window through the icon.
        Need<Button>("CampIcon").Usable = nation is 1 or 2;
    }

    private void ShowExperience(CGameObject role)
    {
        long experience = role.LongOf(ObjPropDefine.PropPlayerExp), needed = role.LongOf(ObjPropDefine.PropPlayerUpgradeExp);
        // With no requirement for the next level, the bar appears full: 500 of 0 is shown as "500
        // / 500".
        if (needed == 0)
            needed = experience;
        Need<Text>("ExpText").Content = string.Create(CultureInfo.InvariantCulture, $"{experience:N0} / {needed:N0}");
        // The requirement is still 0 here if the experience is 0 too, and 0 / 0 would give NaN.
        // The cast comes before the division, so 250 of 1,000 gives 0.25 and not 0.
        Need<Slider>("ExpSlider").Value = needed == 0 ? 0 : (float)experience / needed;
    }
}
