namespace Orrin.Client.Features.Team;

/// <summary>The leader chooses what the team is for and who may join. Nothing changes before he confirms.</summary>
[Layout("MyTeamPanel/TeamConditonPanel")]
public sealed class TeamAimEditor : UIBase
{
    private TeamTargets _targets = null!;
    private MyTeamPanel.TeamInfo _before = null!;

    private int Lowest => (int)Need<Slider>("LowerScrollerView").Value;

    private int Highest => (int)Need<Slider>("HigherScrollView").Value;

    public void Init()
    {
        _targets = Need("Targets").GetOrAddComponent<TeamTargets>();
        _targets.Changed.Add(this, ShowConditionLimit);
        foreach (Slider picker in (ReadOnlySpan<Slider>)[Need<Slider>("LowerScrollerView"), Need<Slider>("HigherScrollView")])
        {
            (picker.Least, picker.Most, picker.IsWhole) = (1, GameConfigManager.GetIntVal("maxLevel"), true);
            picker.Changed.Add(this, _ => ShowLimitLevel());
        }

        BindButton("conditionBackBtn", Hide);
        BindButton("teamConditionConfirmBtn", Confirm);
    }

    public void Edit(MyTeamPanel.TeamInfo team)
    {
        _before = team;
        Node.Active = true;
        Need<Slider>("LowerScrollerView").Value = team.LowestLevel;
        Need<Slider>("HigherScrollView").Value = team.HighestLevel;
        Need<Toggle>("conditionAutoBtn").IsOn = team.IsMatching;
        ShowLimitLevel();
        _targets.Choose(team.Target);
    }

    private void Hide() => Node.Active = false;

    private void ShowLimitLevel() =>
        BindText("Levels", UtilTools.FormatWith(TextManager.GetUIString("TeamPanelList_LimitLevel"), Lowest, Highest));

    private void ShowConditionLimit(TplTeamType aim)
    {
        BindText("DayTimes", UtilTools.FormatWith(TextManager.GetUIString("MyTeamPanel_LimitLv"), aim.LimitLevel));
        BindText("LimitTimes",
            UtilTools.FormatWith(TextManager.GetUIString("MyTeampanel_LimitTime"), TextManager.GetUIString(aim.LimitTime)));
    }

    private void Confirm()
    {
        bool matches = Need<Toggle>("conditionAutoBtn").IsOn;
        if (Lowest >= Highest)
            Tell("TeamPanel_LevelError");
        else if (_before.IsMatching && !matches)
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("TeamCancelAutoMatch"), PromptType.Style.CANCEL_OK, _ => Send(matches));
        else
            Send(matches);
    }

    private void Send(bool matches)
    {
        Hide();
        int target = _targets.Chosen?.ID ?? _before.Target;
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_SET_TEAM_OBJECT_ID, target);
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_SET_TEAM_LIMIT_LEVEL, Lowest, Highest);
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_AUTO_MATCH, matches ? 1 : 0, target);
    }
}
