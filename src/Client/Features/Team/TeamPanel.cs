using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>Looks for a team: others that want the same, or a new one.</summary>
public sealed partial class TeamPanel : PanelLogic
{
    private const double BetweenCounts = 3;

    private TeamTargets _targets = null!;
    private (int Leaders, int Members) _waiting;
    private double _nextCount;

    /// <summary>A team that looks for members.</summary>
    public sealed record TeamInfo(int target, List<MemberInfo> memberList, int lowLevel, int highLevel, bool canJoin)
    {
        public MemberInfo? Leader => memberList.Find(static member => member.duty == 1);
    }

    public sealed record MemberInfo(string name, int level, int job, int sex, int duty, int power);

    private int currentSelectID => _targets.Chosen?.ID ?? 0;

    /// <summary>Begins with an aim.</summary>
    public void Seek(int target) => _targets.Choose(target);

    /// <summary>The server answers.</summary>
    public void ShowTeamInfo(ValueList args)
    {
        var read = new MessageValues(args);
        if ((SubMessageId)read.Int() == SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_LIST)
            ShowTeamList(read.List(() => ReadTeam(read)));
        else
            ShowTeamLeaderAndMemeberNum(read.Int(), read.Int());
    }

    internal override bool AwaitsOthers => true;

    protected override void OnInit()
    {
        PoolRows<TeamInfoRow>(Need("TeamInfoPrefab"));
        _targets = Need("Targets").GetOrAddComponent<TeamTargets>();
        _targets.Changed.Add(this, aim =>
        {
            BindText("curSelectType", TextManager.GetUIString(aim.Name));
            Refresh();
        });
        BindButton("backBtn", HideSelf);
        BindButton("CreateTeamBtn", () => Following.Send(SubMessageId.CreateTeam, currentSelectID));
        BindButton("NearbyBtn", static () => UIManager.CreatePanel<TeamNearByPanel>());
        BindButton(Need<Button>("RefreshBtn"), Refresh, coolTime: 1);
        BindButton("TeamMatchBtn", Match);
        BindButton("TeamCancelMatchBtn", () => SetMatching(false));
    }

    protected override void OnOpen(params object?[] showParams) => _targets.Choose(showParams is [int target, ..] ? target : -1);

    protected override void OnRole(CRoleObject role)
    {
        role.Changes(ObjPropDefine.PropTeamID).Add(this, _ => LeaveWithTeam());
        role.Changes(ObjPropDefine.PropAutoMatch).Add(this, _ => ShowMatching());
        ShowMatching();
        LeaveWithTeam();
    }

    protected override void OnFrame()
    {
        if (World.Clock.RealTime < _nextCount)
            return;
        _nextCount = World.Clock.RealTime + BetweenCounts;
        Following.Send(SubMessageId.CLIENT_CUSTOMMSG_TEAM_MATCH_TEAM_INFO);
    }

    private static TeamInfo ReadTeam(MessageValues read)
    {
        int target = read.Int();
        List<MemberInfo> members = read.List(
            () => new MemberInfo(read.WideText(), read.Int(), read.Int(), read.Int(), read.Int(), read.Int()));
        return new(target, members, read.Int(), read.Int(), canJoin: (read.Int() & 0xFF) == 0);
    }

    private void Refresh() => Following.Send(SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_LIST, currentSelectID);

    private void LeaveWithTeam()
    {
        if (ObjectManager.mRole is { teamID: not 0 })
            HideSelf();
    }

    private void ShowMatching()
    {
        bool isMatching = ObjectManager.mRole?.Get<Teams>().autoMatch == 1;
        Need("TeamMatchBtn").Active = !isMatching;
        Need("TeamCancelMatchBtn").Active = isMatching;
    }

    /// <summary>Those that one can join come first, then the larger ones.</summary>
    private void ShowTeamList(List<TeamInfo> teams)
    {
        teams.RemoveAll(static team => team.Leader == null);
        teams = [.. teams.OrderByDescending(static team => team.canJoin).ThenByDescending(static team => team.memberList.Count)];
        Need("NoTeamObj").Active = teams.Count == 0;
        StartRows<TeamInfoRow>(Need<RecyclingList>("ScrollView"), teams.Count, (row, index) => row.Show(teams[index]));
    }

    private void ShowTeamLeaderAndMemeberNum(int leaders, int members)
    {
        _waiting = (leaders, members);
        BindText("TeamLeaderNum", UtilTools.FormatWith(TextManager.GetUIString("TeamPanel_WaitLeader"), leaders));
        BindText("TeamMemberNum", UtilTools.FormatWith(TextManager.GetUIString("TeamPanel_WaitMemeber"), members));
    }

    private void SetMatching(bool begins) => Following.Send(SubMessageId.CLIENT_CUSTOMMSG_TEAM_AUTO_MATCH, begins ? 1 : 0, currentSelectID);

    /// <summary>While nobody else waits, the player had better lead a team of his own.</summary>
    private void Match()
    {
        if (_waiting != default)
        {
            SetMatching(true);
            return;
        }

        SystemPrompt.ShowMsgBox("", TextManager.GetUIString("TeamLeaderAward"), PromptType.Style.CANCEL_OK, _ =>
        {
            Following.Send(SubMessageId.CreateTeam, currentSelectID);
            SetMatching(true);
        }, funCancel: _ => SetMatching(true));
    }
}
