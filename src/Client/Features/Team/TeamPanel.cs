/*
 * Lets a player without a team search for teams by target, create one or wait to be matched. When
 * TeamTargets raises Changed, the panel asks for the teams of that target, and the reply comes in
 * through ShowTeamInfo. OnFrame keeps asking for the numbers of waiting players, which
 * StartMatching uses to decide whether to offer a new team. The matching buttons follow the role's
 * property, not the click, and the panel hides once the role has a team.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>The player looks for a team with a chosen target, or creates one.</summary>
public sealed partial class TeamPanel : PanelLogic
{
    private const double CountRequestIntervalSeconds = 3;

    private TeamTargets _targets = null!;
    /// <summary>
    /// Stays (0, 0) until the first reply, which StartMatching can't tell from nobody waiting.
    /// </summary>
    private (int Leaders, int Members) _waitingCounts;
    /// <summary>
    /// Starts at 0, so the first frame sends a request without waiting for the interval.
    /// </summary>
    private double _nextCountRequest;

    /// <summary>A team in the list. It may be full.</summary>
    public sealed record TeamInfo(int target, List<MemberInfo> memberList, int lowLevel, int highLevel, bool canJoin)
    {
        /// <summary>
        /// Null if no member has duty 1. ShowTeamList removes such teams before they reach a row.
        /// </summary>
        public MemberInfo? Leader => memberList.Find(static member => member.duty == 1);
    }

    public sealed record MemberInfo(string name, int level, int job, int sex, int duty, int power);

    private int currentSelectID => _targets.Chosen?.ID ?? 0;

    public void SelectTarget(int target) => _targets.Choose(target);

    /// <summary>Shows the list of teams or the numbers of waiting players, whichever the server has sent.</summary>
    public void ShowTeamInfo(ValueList args)
    {
        // Values are read one after another, so the kind must be taken first. Any kind but the
        // team list is read as two counts, leaders and then members, since C# evaluates arguments
        // from left to right.
        var message = new MessageValues(args);
        if ((SubMessageId)message.Int() == SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_LIST)
            ShowTeamList(message.List(() => ReadTeam(message)));
        else
            ShowTeamLeaderAndMemeberNum(message.Int(), message.Int());
    }

    internal override bool AwaitsOtherPlayers => true;

    protected override void OnInit()
    {
        CreateRowPool<TeamInfoRow>(Need("TeamInfoPrefab"));
        _targets = Need("Targets").GetOrAddComponent<TeamTargets>();
        // The server is asked again for each new target, as its list covers only the target sent
        // with the request.
        _targets.Changed.Add(this, target =>
        {
            BindText("curSelectType", TextManager.GetUIString(target.Name));
            Refresh();
        });
        BindButton("backBtn", HideSelf);
        BindButton("CreateTeamBtn", () => Following.Send(SubMessageId.CreateTeam, currentSelectID));
        BindButton("NearbyBtn", static () => UIManager.CreatePanel<TeamNearByPanel>());
        BindButton(Need<Button>("RefreshBtn"), Refresh, coolTime: 1);
        BindButton("TeamMatchBtn", StartMatching);
        BindButton("TeamCancelMatchBtn", () => SetMatching(false));
    }

    /// <summary>
    /// Uses the first parameter if it is an int and ignores the rest; with none, or another type,
    /// it chooses -1.
    /// </summary>
    protected override void OnOpen(params object?[] showParams) => _targets.Choose(showParams is [int target, ..] ? target : -1);

    protected override void OnRole(CRoleObject role)
    {
        role.Changes(ObjPropDefine.PropTeamID).Add(this, _ => CloseInTeam());
        role.Changes(ObjPropDefine.PropAutoMatch).Add(this, _ => ShowMatching());
        // The listeners only report later changes, so the current state is applied once here. A
        // player who already has a team sees the panel close at once.
        ShowMatching();
        CloseInTeam();
    }

    protected override void OnFrame()
    {
        if (World.Clock.RealTime < _nextCountRequest)
            return;
        _nextCountRequest = World.Clock.RealTime + CountRequestIntervalSeconds;
        Following.Send(SubMessageId.CLIENT_CUSTOMMSG_TEAM_MATCH_TEAM_INFO);
    }

    private static TeamInfo ReadTeam(MessageValues message)
    {
        // The reads must keep the order of the message: target, members, lowest level, highest
        // level, join flag. Skipping or swapping one shifts all the values after it, including
        // those of the following teams.
        int target = message.Int();
        List<MemberInfo> members = message.List(
            () => new MemberInfo(message.WideText(), message.Int(), message.Int(), message.Int(), message.Int(), message.Int()));
        // Only the low 8 bits count, and the player can join when they are 0. So 0x100 gives true
        // and 0x101 gives false.
        return new(target, members, message.Int(), message.Int(), canJoin: (message.Int() & 0xFF) == 0);
    }

    private void Refresh() => Following.Send(SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_LIST, currentSelectID);

    private void CloseInTeam()
    {
        if (ObjectManager.mRole is { teamID: not 0 })
            HideSelf();
    }

    private void ShowMatching()
    {
        // Without a role the comparison is false, so the button to start matching is shown.
        bool isMatching = ObjectManager.mRole?.Get<Teams>().autoMatch == 1;
        Need("TeamMatchBtn").Active = !isMatching;
        Need("TeamCancelMatchBtn").Active = isMatching;
    }

    /// <summary>Lists the teams. Those that the player can join come first, larger ones before smaller ones.</summary>
    private void ShowTeamList(List<TeamInfo> teams)
    {
        teams.RemoveAll(static team => team.Leader == null);
        // True sorts before false in descending order. Open teams of 2 and 4 and a closed one of 5
        // come out as 4, 2, 5, and equal teams keep the order in which they came.
        teams = [.. teams.OrderByDescending(static team => team.canJoin).ThenByDescending(static team => team.memberList.Count)];
        Need("NoTeamObj").Active = teams.Count == 0;
        ShowRowsFromStart<TeamInfoRow>(Need<RecyclingList>("ScrollView"), teams.Count, (row, index) => row.Show(teams[index]));
    }

    private void ShowTeamLeaderAndMemeberNum(int leaders, int members)
    {
        _waitingCounts = (leaders, members);
        BindText("TeamLeaderNum", UtilTools.FormatWith(TextManager.GetUIString("TeamPanel_WaitLeader"), leaders));
        BindText("TeamMemberNum", UtilTools.FormatWith(TextManager.GetUIString("TeamPanel_WaitMemeber"), members));
    }

    /// <summary>
    /// Sends the wish only. The buttons change when PropAutoMatch does, through ShowMatching.
    /// </summary>
    private void SetMatching(bool isOn) => Following.Send(SubMessageId.CLIENT_CUSTOMMSG_TEAM_AUTO_MATCH, isOn ? 1 : 0, currentSelectID);

    /// <summary>If nobody else is waiting, offers the player to lead a new team.</summary>
    private void StartMatching()
    {
        // One waiting leader or member is enough to match at once, so (0, 3) skips the question.
        if (_waitingCounts != default)
        {
            SetMatching(true);
            return;
        }

        // Either answer starts matching. Confirming also creates a team, and that message goes out
        // first.
        SystemPrompt.ShowMsgBox("", TextManager.GetUIString("TeamLeaderAward"), PromptType.Style.CANCEL_OK, _ =>
        {
            Following.Send(SubMessageId.CreateTeam, currentSelectID);
            SetMatching(true);
        }, funCancel: _ => SetMatching(true));
    }
}
