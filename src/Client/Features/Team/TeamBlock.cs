using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Team;

/// <summary>The team in the column at the left: its members, and what the player can do for all of them.</summary>
public sealed class TeamBlock : MainBlock
{
    private const string Rows = PoolManagerUtils.PoolKey.Prefab_CommenTeamItem;
    private const string SummonTimer = "TeamSummonCD";
    private const int SummonSeconds = 15;

    /// <summary>How much is seen of the banner until it can be raised again.</summary>
    private const float Resting = 0.4f;

    /// <summary>A leader of more has a window of his own for them.</summary>
    private const int SmallTeam = 3;

    private const int OfferTeam = 25;

    private readonly Dictionary<string, TeamMemberInfo> _teamMemberDic = [];
    private int _summonCd;
    private double _lookedAt;

    /// <summary>Somebody has come or gone since the rows were built.</summary>
    private bool _isStale;

    private static TeamMemberRecord? Team => Role?.Get<Teams>().teamMemberRecordData;

    private static TeamMemeberRecordItem? Self => Role is { } role ? Team?.QueryMemByName(role.Name) : null;

    /// <summary>Ends the team, after a question.</summary>
    public static void DismissTeam() => SystemPrompt.ShowMsgBox(
        TextManager.GetUIString("TeamPanel_Title"), TextManager.GetUIString("TeamPanel_DismissTeamConfirm"), PromptType.Style.CANCEL_OK,
        static _ => Following.Send(TeamPanel.SubMessageId.DestoryTeam));

    /// <inheritdoc cref="Following.SetFollowState"/>
    public void SetFollowState(bool follows) => Role?.Get<Following>().SetFollowState(follows);

    /// <summary>Shows what a member says over his row.</summary>
    public void SetMemberSpeak(string memberName, string text) => _teamMemberDic.GetValueOrDefault(memberName).OrNull()?.Speak(text);

    protected internal override void OnInit()
    {
        UIManager.CreateUIPrefabPool<TeamMemberInfo>(Rows, Need("TeamMemberInfo"));
        BindButton(Need<Button>("dismissBtn"), DismissTeam);
        BindButton(Need<Button>("inviteBtn"), static () => UIManager.CreatePanel<TeamInviteListPanel>());
        BindButton(Need<Button>("FollowLeader"), () => SetFollowState(!CRoleObject.followState));
        BindButton(Need<Button>("QuickCreateTeam"), static () => Following.Send(TeamPanel.SubMessageId.CreateTeam, 0));
        BindButton(Need<Button>("SummonBtn"), Convene);
    }

    protected internal override void OnReady(CRoleObject role)
    {
        var team = role.Get<Teams>().teamMemberRecordData;
        team.MemberAdd_RemoveCallBack.Add(this, _ => _isStale = true);
        team.MemberChangeDelegate.Add(this, TeamMemberChangeCallBack);
        role.Get<Following>().Changed.Add(this, _ => ShowDuties());
        Follow(role, ObjPropDefine.PropTeamID, TeamChangeCallBack);
        Follow(role, ObjPropDefine.PropLevel, SetTeamTabShow);
        TeamMemberAddCallBack();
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
        if (_teamMemberDic.Count == 0 || World.Clock.RealTime < _lookedAt + 1)
            return;
        _lookedAt = World.Clock.RealTime;
        foreach (var row in _teamMemberDic.Values)
            row.UpdateFollowState();
    }

    protected override void OnDestroyed()
    {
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
        if (!hasTeam || Self is not { IsLeader: false })
            SetFollowState(false);
        ShowDuties();
        const int Muster = 401;
        Need("TeamTip").Active = !hasTeam && (GameSceneManager.sceneID == Muster || GameSceneManager.bInNightCity());
    }

    /// <summary>Who leads can call the others, who doesn't can follow.</summary>
    private void ShowDuties()
    {
        bool isMember = Self != null, leads = Self is { IsLeader: true };
        Need("FollowLeader").Active = isMember && !leads;
        Need("FollowLeader/Lock").Active = CRoleObject.followState;
        Need("FollowLeader/Free").Active = !CRoleObject.followState;
        Need("SummonBtn").Active = leads;
        var group = Need("ButtonGroup");
        group.Active = leads && GameSceneManager.GetSceneMode() != SceneMode.TeamWork && Team!.GetAllData().Count <= SmallTeam;
        group.SiblingIndex = group.Parent!.ChildCount - 1;
    }

    private void TeamMemberAddCallBack()
    {
        _isStale = false;
        RecycleTeamMember();
        if (Role is not { } role || Team is not { } team)
            return;
        foreach (var member in team.GetAllData().Values)
            if (member.memName != role.Name && UIManager.PopPrefab<TeamMemberInfo>(Rows).OrNull() is { } row)
            {
                row.Node.AttachTo(Need("TeamMemberContainer"));
                row.Open();
                row.Show(member);
                _teamMemberDic[member.memName] = row;
            }

        ShowDuties();
        if (Self is { IsLeader: true } && team.GetAllData().Count < GameConfigManager.GetIntVal("OfferLimitPeople")
            && role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_OFFER).Count > 0)
            SystemPrompt.AskFor("TeamOffer_LimitPeolpe", TextManager.GetUIString("TeamOffer_LimitPeolpe") ?? "",
                static () => Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_AUTO_MATCH, 1, OfferTeam));
    }

    private void TeamMemberChangeCallBack(TeamMemeberRecordItem member)
    {
        _teamMemberDic.GetValueOrDefault(member.memName).OrNull()?.Show(member);
        if (Self is { IsLeader: true } && CRoleObject.followState)
            SetFollowState(false);
        ShowDuties();
    }

    private void RecycleTeamMember()
    {
        foreach (var row in _teamMemberDic.Values)
            UIManager.RecycleCommonUI<TeamMemberInfo>(Rows, row.OrNull()?.Node);
        _teamMemberDic.Clear();
    }

    private void Convene()
    {
        if (Self is { IsLeader: false } || Role is not { teamID: not 0 })
            SystemText.ShowNoneSystemText(TextManager.GetUIString("TeamConvene"), true);
        else if (_summonCd > 0)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("SummonCD"), _summonCd), true);
        else if (Self != null)
        {
            TimerManager.AddTimerCount(SummonTimer, SummonSeconds, (left, _) =>
            {
                _summonCd = left;
                var banner = Need<UISprite>("SummonBtn/Free");
                banner.Color = banner.Color with { A = left < 1 ? 1 : Resting };
            });
            Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_CONVENE);
        }
    }

    private void SetTeamTabShow() => Need("GroupTab").Active =
        GameSceneManager.GetSceneMode() != SceneMode.CrossBattle
            && Role?.IntOf(ObjPropDefine.PropLevel, 1) > GameConfigManager.GetIntVal("TeamLevelLimit");
}
