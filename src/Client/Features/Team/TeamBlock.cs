/*
 * Keeps one pooled row for each other team member and shows the buttons that fit the player's part
 * in the team. Joins and departures just set _isStale, and OnFrame rebuilds the rows; a change to
 * a member updates its existing row at once. Changes of the team ID, the member record or the
 * follow state lead to ShowButtons, which reads the current state afresh. OnLeave returns the rows
 * to the pool, and OnDestroyed stops the summon timer and the following.
 */
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Team;

/// <summary>The team in the main window's left column: its members and its buttons.</summary>
public sealed class TeamBlock : MainBlock
{
    private const string RowPool = PoolManagerUtils.PoolKey.Prefab_CommenTeamItem;
    private const string SummonTimer = "TeamSummonCD";
    private const int SummonCooldownSeconds = 15;

    private const float CooldownOpacity = 0.4f;

    /// <summary>In a larger team, the buttons that invite players and disband the team are hidden here.</summary>
    private const int MaxMembersWithButtons = 3;

    private const int BountyAimId = 25;

    /// <summary>
    /// The rows on display by member name. The player's own name has no entry, so lookups must
    /// allow for a missing row.
    /// </summary>
    private readonly Dictionary<string, TeamMemberInfo> _teamMemberDic = [];
    /// <summary>
    /// Seconds until the next summons, written by the timer; 0 when the button is free.
    /// </summary>
    private int _summonCd;
    private double _lastUpdate;

    /// <summary>Members have joined or left since the rows were built.</summary>
    private bool _isStale;

    private static TeamMemberRecord? Team => Role?.Get<Teams>().teamMemberRecordData;

    /// <summary>
    /// The player's own entry in the team record. It is null without a role or a team, and also
    /// while the record does not contain the player yet.
    /// </summary>
    private static TeamMemeberRecordItem? Self => Role is { } role ? Team?.QueryMemByName(role.Name) : null;

    /// <summary>Disbands the team, after a confirmation.</summary>
    public static void DismissTeam() => SystemPrompt.ShowMsgBox(
        TextManager.GetUIString("TeamPanel_Title"), TextManager.GetUIString("TeamPanel_DismissTeamConfirm"), PromptType.Style.CANCEL_OK,
        static _ => Following.Send(TeamPanel.SubMessageId.DestoryTeam));

    /// <inheritdoc cref="Following.SetFollowState"/>
    public void SetFollowState(bool follows) => Role?.Get<Following>().SetFollowState(follows);

    /// <summary>Shows a member's chat line beside the member's row.</summary>
    public void SetMemberSpeak(string memberName, string text) => _teamMemberDic.GetValueOrDefault(memberName).OrNull()?.Speak(text);

    protected internal override void OnInit()
    {
        // The pool must exist before the first rebuild takes rows from it.
        UIManager.CreateUIPrefabPool<TeamMemberInfo>(RowPool, Need("TeamMemberInfo"));
        BindButton(Need<Button>("dismissBtn"), DismissTeam);
        BindButton(Need<Button>("inviteBtn"), static () => UIManager.CreatePanel<TeamInviteListPanel>());
        BindButton(Need<Button>("FollowLeader"), () => SetFollowState(!CRoleObject.followState));
        BindButton(Need<Button>("QuickCreateTeam"), static () => Following.Send(TeamPanel.SubMessageId.CreateTeam, 0));
        BindButton(Need<Button>("SummonBtn"), SummonMembers);
    }

    protected internal override void OnReady(CRoleObject role)
    {
        var team = role.Get<Teams>().teamMemberRecordData;
        // The rebuild waits for the next frame, so several joins between two frames cost one
        // rebuild.
        team.MemberAdd_RemoveCallBack.Add(this, _ => _isStale = true);
        team.MemberChangeDelegate.Add(this, TeamMemberChangeCallBack);
        role.Get<Following>().Changed.Add(this, _ => ShowButtons());
        Observe(role, ObjPropDefine.PropTeamID, TeamChangeCallBack);
        Observe(role, ObjPropDefine.PropLevel, SetTeamTabShow);
        TeamMemberAddCallBack();
        // Following is switched off in single-player scenes other than the guild station.
        // Elsewhere an active follow state is applied again for the scene just entered.
        if (GameSceneManager.sceneType == SceneType.Single && GameSceneManager.GetSceneMode() != SceneMode.GuildStation)
            SetFollowState(false);
        else if (CRoleObject.followState)
            SetFollowState(true);
    }

    protected internal override void OnLeave() => RecycleTeamMember();

    protected override void OnFrame()
    {
        if (_isStale)
            TeamMemberAddCallBack();
        // Distances change as members move, without any record event, so the rows are checked
        // again about once a second rather than in each frame.
        if (_teamMemberDic.Count == 0 || World.Clock.RealTime < _lastUpdate + 1)
            return;
        _lastUpdate = World.Clock.RealTime;
        foreach (var row in _teamMemberDic.Values)
            row.UpdateFollowState();
    }

    protected override void OnDestroyed()
    {
        // The timer's callback changes a sprite of this block, so it must not outlive the block.
        TimerManager.Destroy(SummonTimer);
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_SET_TEAM_FOLLOW, 0);
    }

    private void TeamChangeCallBack()
    {
        if (Role is not { } role)
            return;
        bool hasTeam = role.IntOf(ObjPropDefine.PropTeamID, 0) != 0;
        Need("TeamMemberContainer").Active = hasTeam;
        Need("Button_Group").Active = !hasTeam;
        Need("QuickCreateTeam").Active = !hasTeam;
        // Following needs a leader other than the player. The pattern also fails while the
        // player's own entry is missing, so following stops in that case too.
        if (!hasTeam || Self is not { IsLeader: false })
            SetFollowState(false);
        ShowButtons();
        const int TipSceneId = 401;
        Need("TeamTip").Active = !hasTeam && (GameSceneManager.sceneID == TipSceneId || GameSceneManager.bInNightCity());
    }

    /// <summary>The leader can summon the members, and they can follow the leader.</summary>
    private void ShowButtons()
    {
        bool isMember = Self != null, isLeader = Self is { IsLeader: true };
        Need("FollowLeader").Active = isMember && !isLeader;
        Need("FollowLeader/Lock").Active = CRoleObject.followState;
        Need("FollowLeader/Free").Active = !CRoleObject.followState;
        Need("SummonBtn").Active = isLeader;
        var group = Need("ButtonGroup");
        // Team cannot be null here: isLeader requires an entry from it and is tested first. The
        // count includes the player, so a leader with two others sees the buttons and one with
        // three does not.
        group.Active = isLeader && GameSceneManager.GetSceneMode() != SceneMode.TeamWork
            && Team!.GetAllData().Count <= MaxMembersWithButtons;
        // The last index is ChildCount - 1, which places the buttons after their siblings.
        group.SiblingIndex = group.Parent!.ChildCount - 1;
    }

    /// <summary>
    /// Rebuilds the rows from nothing instead of comparing old and new members. The flag is cleared
    /// first, so a change reported from here on causes another rebuild.
    /// </summary>
    private void TeamMemberAddCallBack()
    {
        _isStale = false;
        RecycleTeamMember();
        if (Role is not { } role || Team is not { } team)
            return;
        foreach (var member in team.GetAllData().Values)
            if (member.memName != role.Name && UIManager.PopPrefab<TeamMemberInfo>(RowPool).OrNull() is { } row)
            {
                row.Node.AttachTo(Need("TeamMemberContainer"));
                row.Open();
                row.Show(member);
                _teamMemberDic[member.memName] = row;
            }

        ShowButtons();
        // Offers a leader with an open offer quest to look for more members if the team is too
        // small. With a limit of 3, a team of 2 is asked and a team of 3 is not.
        if (Self is { IsLeader: true } && team.GetAllData().Count < GameConfigManager.GetIntVal("OfferLimitPeople")
            && role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_OFFER).Count > 0)
            SystemPrompt.ShowPlayerQuestion("TeamOffer_LimitPeolpe", TextManager.GetUIString("TeamOffer_LimitPeolpe") ?? "",
                static () => Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_AUTO_MATCH, 1, BountyAimId));
    }

    private void TeamMemberChangeCallBack(TeamMemeberRecordItem member)
    {
        _teamMemberDic.GetValueOrDefault(member.memName).OrNull()?.Show(member);
        // The player may have become leader while following, and a leader has nobody to follow.
        if (Self is { IsLeader: true } && CRoleObject.followState)
            SetFollowState(false);
        ShowButtons();
    }

    private void RecycleTeamMember()
    {
        foreach (var row in _teamMemberDic.Values)
            UIManager.RecycleCommonUI<TeamMemberInfo>(RowPool, row.OrNull()?.Node);
        _teamMemberDic.Clear();
    }

    private void SummonMembers()
    {
        // The first branch turns away ordinary members and players without a team. If the role has
        // a team ID but no entry in the record yet, no branch applies and nothing happens.
        if (Self is { IsLeader: false } || Role is not { teamID: not 0 })
            SystemText.ShowNoneSystemText(TextManager.GetUIString("TeamConvene"), true);
        else if (_summonCd > 0)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("SummonCD"), _summonCd), true);
        else if (Self != null)
        {
            // The callback keeps _summonCd up to date and dims the button until less than 1 second
            // is left. A press with 7 seconds left shows the text with 7 and sends nothing.
            TimerManager.AddTimerCount(SummonTimer, SummonCooldownSeconds, (secondsLeft, _) =>
            {
                _summonCd = secondsLeft;
                var banner = Need<UISprite>("SummonBtn/Free");
                banner.Color = banner.Color with { A = secondsLeft < 1 ? 1 : CooldownOpacity };
            });
            Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_CONVENE);
        }
    }

    /// <summary>
    /// The level must exceed the limit: with a limit of 10, the tab appears at level 11. Without a
    /// role the comparison with null is false, which hides the tab.
    /// </summary>
    private void SetTeamTabShow() => Need("GroupTab").Active =
        GameSceneManager.GetSceneMode() != SceneMode.CrossBattle
            && Role?.IntOf(ObjPropDefine.PropLevel, 1) > GameConfigManager.GetIntVal("TeamLevelLimit");
}
