/*
 * Holds a draft of the team's settings in its own controls until the leader confirms. Init must
 * run once before Edit, since it finds the target list and sets up the sliders; Edit then fills
 * the controls from the team. Confirm checks the draft, and Send hides the editor and sends
 * target, levels and matching as three messages.
 */
namespace Orrin.Client.Features.Team;

/// <summary>The leader edits the team's target and level limits. Nothing is sent before a confirmation.</summary>
[Layout("MyTeamPanel/TeamConditonPanel")]
public sealed class TeamAimEditor : UIBase
{
    private TeamTargets _targets = null!;
    /// <summary>
    /// The team as it was when Edit was called. It supplies the old matching state and a target to
    /// fall back on.
    /// </summary>
    private MyTeamPanel.TeamInfo _saved = null!;

    private int MinLevel => (int)Need<Slider>("LowerScrollerView").Value;

    private int MaxLevel => (int)Need<Slider>("HigherScrollView").Value;

    public void Init()
    {
        _targets = Need("Targets").GetOrAddComponent<TeamTargets>();
        _targets.Changed.Add(this, ShowConditionLimit);
        foreach (Slider slider in (ReadOnlySpan<Slider>)[Need<Slider>("LowerScrollerView"), Need<Slider>("HigherScrollView")])
        {
            (slider.Least, slider.Most, slider.IsWhole) = (1, GameConfigManager.GetIntVal("maxLevel"), true);
            // Either slider redraws the whole label, because the text contains both levels.
            slider.Changed.Add(this, _ => ShowLimitLevel());
        }

        BindButton("conditionBackBtn", Hide);
        BindButton("teamConditionConfirmBtn", Confirm);
    }

    public void Edit(MyTeamPanel.TeamInfo team)
    {
        _saved = team;
        Node.Active = true;
        Need<Slider>("LowerScrollerView").Value = team.MinLevel;
        Need<Slider>("HigherScrollView").Value = team.MaxLevel;
        Need<Toggle>("conditionAutoBtn").IsOn = team.IsMatching;
        ShowLimitLevel();
        _targets.Choose(team.Target);
    }

    private void Hide() => Node.Active = false;

    private void ShowLimitLevel() =>
        BindText("Levels", UtilTools.FormatWith(TextManager.GetUIString("TeamPanelList_LimitLevel"), MinLevel, MaxLevel));

    private void ShowConditionLimit(TplTeamType target)
    {
        BindText("DayTimes", UtilTools.FormatWith(TextManager.GetUIString("MyTeamPanel_LimitLv"), target.LimitLevel));
        BindText("LimitTimes",
            UtilTools.FormatWith(TextManager.GetUIString("MyTeampanel_LimitTime"), TextManager.GetUIString(target.LimitTime)));
    }

    private void Confirm()
    {
        bool isMatching = Need<Toggle>("conditionAutoBtn").IsOn;
        // Equal levels are refused too: 30 to 30 shows the error, 30 to 31 passes. The editor
        // stays open after an error, as it does until the player agrees to stop a running match,
        // because hiding happens in Send.
        if (MinLevel >= MaxLevel)
            ShowTipText("TeamPanel_LevelError");
        else if (_saved.IsMatching && !isMatching)
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("TeamCancelAutoMatch"), PromptType.Style.CANCEL_OK, _ => Send(isMatching));
        else
            Send(isMatching);
    }

    private void Send(bool isMatching)
    {
        Hide();
        // Without a chosen target the team keeps its old one. The matching message below repeats
        // this target, so both messages must use the same value.
        int target = _targets.Chosen?.ID ?? _saved.Target;
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_SET_TEAM_OBJECT_ID, target);
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_SET_TEAM_LIMIT_LEVEL, MinLevel, MaxLevel);
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_AUTO_MATCH, isMatching ? 1 : 0, target);
    }
}
