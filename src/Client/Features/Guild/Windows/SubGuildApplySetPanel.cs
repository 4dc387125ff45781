/*
 * Lets officers choose the lowest level and power for applicants and switch automatic acceptance
 * on or off. OnRole requests the current settings and keeps the confirm button disabled until they
 * arrive. The two edit buttons fill one shared choice list from configured ranges, and a click
 * there changes only the local fields. Nothing reaches the server before Save sends the toggle and
 * both fields together.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>The conditions for joining the guild, and whether applicants are accepted automatically.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.ApplySet, IsBox = true, NodePath = "SubPanels/ApplySetPanel")]
public sealed class SubGuildApplySetPanel : GuildPage
{
    /// <summary>
    /// These two hold the chosen values, which may differ from the guild's until Save. Each
    /// settings callback overwrites them, including choices that weren't saved.
    /// </summary>
    private int _level;
    private int _power;

    protected override bool IsForOfficers => true;

    protected override void OnInit()
    {
        BindClosing();
        BindButton("BtnCancel", Hide);
        BindButton("BtnConfirm", Save);
        // Both buttons share one list. They differ in the configured range, the label and the
        // field that the choice is written to.
        BindButton("EditLevel", () => ShowChoices("GuildApplyLevelLimit", LevelText, level => _level = level));
        BindButton("EditPower", () => ShowChoices("GuildApplyPowerLimit", PowerText, power => _power = power));
        BindButton("Choices", () => Need("Choices").Active = false, ButtonAniType.none);
    }

    protected internal override Button FindEnterButton() => Need<Button>("BtnConfirm");

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GuildLife>().guildSetInfoCallBack.Add(this, guild =>
        {
            (_level, _power) = (guild.guildInfo.limitLevelMin, guild.guildInfo.limitPower);
            Need<Toggle>("AutoToggle").IsOn = guild.guildInfo.autoAgree == 1;
            Need<Button>("BtnConfirm").Usable = true;
            ShowChosen();
        });
        // Without this lock, a quick click could save the fields' initial zeros or values from an
        // earlier visit over the real settings.
        Need("Choices").Active = Need<Button>("BtnConfirm").Usable = false;
        GuildLife.OnLogicRequestGuildSetInfo();
        ShowChosen();
    }

    /// <summary>The configuration has three numbers: the first value, the first one that is too high, and the step.</summary>
    internal static IEnumerable<int> ValuesOf(string constant) =>
        GameConfigManager.GetStrVal(constant).Split(',') is [var first, var end, var step]
        && UtilTools.IntParse(step) is > 0 and var stepSize
            ? Enumerable.Range(0, Math.Max((UtilTools.IntParse(end) - UtilTools.IntParse(first)) / stepSize, 0))
                .Select(index => UtilTools.IntParse(first) + (index * stepSize))
            : [];

    private static string LevelText(int level) =>
        $"{TextManager.GetUIString("GuildPanel_Desc003")} {UtilTools.FormatWith(TextManager.GetUIString("GuildSetLevel"), level)}";

    private static string PowerText(int power) =>
        $"{TextManager.GetUIString("GuildPanel_Desc004")} {UtilTools.FormatWith(TextManager.GetUIString("GuildSetLevel"), $"{power:N0}")}";

    private void ShowChosen()
    {
        Need<Text>("LevelLimit").Content = LevelText(_level);
        Need<Text>("PowerLimit").Content = PowerText(_power);
    }

    private void ShowChoices(string constant, Func<int, string> format, Action<int> choose)
    {
        Node list = Need("ChoiceList");
        // The list still holds the choices from the last time, perhaps those of the other setting.
        foreach (Node old in list.Children)
            old.Destroy();
        // A range of "10,50,10" offers 10, 20, 30 and 40, as the end itself is left out. A
        // constant without three parts, or with a step of zero or less, gives an empty list.
        foreach (int value in ValuesOf(constant))
        {
            Node choice = Need("ChooseItem").Copy(list);
            choice.Active = true;
            choice.FindChild("Text")!.GetComponent<Text>()!.Content = format(value);
            BindButton(choice.GetComponent<Button>(), () =>
            {
                // The field has to be set before ShowChosen, which reads it for the labels.
                choose(value);
                Need("Choices").Active = false;
                ShowChosen();
            }, ButtonAniType.none);
        }
        Need("Choices").Active = true;
    }

    private void Save()
    {
        // The upper level limit can't be edited here. It is the middle number of the level range,
        // or the guild's present limit if the constant doesn't have three parts.
        int maxLevel = GameConfigManager.GetStrVal("GuildApplyLevelLimit").Split(',') is [_, var max, _]
            ? UtilTools.IntParse(max)
            : Guild.guildInfo.limitLevelMax;
        GuildLife.OnLogicSetAutoGuildMember(Need<Toggle>("AutoToggle").IsOn ? 1 : 0, _level, maxLevel, _power);
        // The page closes without waiting for the server's answer.
        Hide();
    }
}
