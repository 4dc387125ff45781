using Orrin.Client.Features.Friends;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team;

/// <summary>Teams around the player, who would let him in, and people around him, who would come along.</summary>
public sealed class TeamNearByPanel : PanelLogic
{
    /// <summary>Whom the player has asked since the list came.</summary>
    private readonly HashSet<string> _asked = [];

    private List<Action> _tabs = [];
    private NearType _curSelectType;
    private List<TeamNearByRecordItem> _nearTeamList = [];
    private List<FriendRecordItem> _nearPlayerList = [];

    public enum NearType
    {
        NearTeam = 0,
        NearPlayer = 1,
    }

    internal override bool AwaitsOthers => true;

    protected override void OnInit()
    {
        PoolRows<TeamNearByRow>(Need("TeamInfoPrefab"));
        BindButton("backBtn", HideSelf);
        BindButton(Need<Button>("freshBtn"), Refresh, coolTime: 1);
        BindButton("oneKeyApplyBtn", AskAll);
        _tabs = BindTab(
        [
            new() { m_TabBtn = Need<Button>("Tab01"), m_ToggleAction = () => Choose(NearType.NearTeam) },
            new() { m_TabBtn = Need<Button>("Tab02"), m_ToggleAction = () => Choose(NearType.NearPlayer) },
        ]);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Teams>().teamNearByRecordData.nearTeamCallBack.Add(this, _ => Show(NearType.NearTeam));
        role.Get<Friendships>().nearRecommendRecord.FriendRecordchange.Add(this, _ => Show(NearType.NearPlayer));
        role.Changes(ObjPropDefine.PropTeamID).Add(this, _ => LeaveForTeam());
        _tabs[(int)_curSelectType]();
    }

    /// <summary>Who has found a team looks at that one.</summary>
    private void LeaveForTeam()
    {
        if (ObjectManager.mRole is { teamID: not 0 })
            HideSelf();
    }

    private void Choose(NearType type)
    {
        _curSelectType = type;
        LoopScrollManager.Clear(Need<RecyclingList>("nearByItemContainer"));
        BindText("oneKeyApplyBtn/Text", TextManager.GetUIString(type == NearType.NearTeam ? "OneKeyApply" : "OneKeyInvite"));
        Refresh();
    }

    /// <summary>Shows what is known already; the server tells what has changed since.</summary>
    private void Refresh()
    {
        _asked.Clear();
        Show(_curSelectType);
        if (_curSelectType == NearType.NearTeam)
            Following.Send(TeamPanel.SubMessageId.NearbyTeam);
        else
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_FriendNearby);
    }

    private void Show(NearType type)
    {
        if (type != _curSelectType || ObjectManager.mRole is not { } role)
            return;
        RecyclingList list = Need<RecyclingList>("nearByItemContainer");
        if (type == NearType.NearTeam)
        {
            _nearTeamList = [.. role.Get<Teams>().teamNearByRecordData.GetAllData().Values];
            ShowRows<TeamNearByRow>(list, _nearTeamList.Count,
                (row, index) => row.Show(_nearTeamList[index], _asked.Contains(_nearTeamList[index].name), Ask));
        }
        else
        {
            _nearPlayerList = [.. role.Get<Friendships>().nearRecommendRecord.GetAllData().Values];
            ShowRows<TeamNearByRow>(list, _nearPlayerList.Count,
                (row, index) => row.Show(_nearPlayerList[index], _asked.Contains(_nearPlayerList[index].name), Ask));
        }

        int count = type == NearType.NearTeam ? _nearTeamList.Count : _nearPlayerList.Count;
        Need("Nobody").Active = count == 0;
        Need<Button>("oneKeyApplyBtn").Usable = count > 0;
        BindText("Nobody", TextManager.GetUIString(type == NearType.NearTeam ? "NearTeamNone" : "NearPlayerNone"));
    }

    private void Ask(string name)
    {
        if (!_asked.Add(name))
            return;
        if (_curSelectType == NearType.NearTeam)
            TeamPanel.AskToJoin(name);
        else
            TeamPanel.InviteFriendCreateTeam(name);
    }

    private void AskAll()
    {
        foreach (string name in _curSelectType == NearType.NearTeam
            ? _nearTeamList.Select(static team => team.name)
            : _nearPlayerList.Select(static player => player.name))
            Ask(name);
        Show(_curSelectType);
    }
}

/// <summary>A team by its leader, or somebody who could come along.</summary>
[Layout("TeamNearByPanel/TeamInfoPrefab")]
public sealed class TeamNearByRow : SubPanelLogic
{
    private const int Places = 4;

    public void Show(TeamNearByRecordItem team, bool isAsked, Action<string> ask)
    {
        for (int i = 1; i <= Places; i++)
            Need<UISprite>($"TeamMember/Image0{i}").spriteName = i <= team.memNum ? "ren_02" : "ren_01";
        string aim = TeamAims.Find(team.teamTarget) is { } row
            ? UtilTools.FormatWith(TextManager.GetUIString("NearTeamTarget"), TextManager.GetUIString(row.Name))
            : "";
        Show(team.name, team.level, team.job, team.sex, team.power, aim, isTeam: true);
        BindAsking(team.name, isAsked, ask, "GuildListPanel_Apply", "HaveApply");
    }

    public void Show(FriendRecordItem player, bool isAsked, Action<string> ask)
    {
        Show(player.name, player.level, player.job, player.sex, player.power, "", isTeam: false);
        BindAsking(player.name, isAsked, ask, "TeamPanel_Invite", "HaveInvite");
    }

    private void Show(string name, int level, int job, int sex, int power, string aim, bool isTeam)
    {
        Open();
        Need("TeamMember").Active = isTeam;
        BindText("teamTarget", aim);
        Need<UISprite>("headIcon").spriteName = UtilTools.GetSpriteName(job, sex);
        Need<UISprite>("JobIcon").spriteName = UtilTools.GetJobIconSpriteName(job);
        BindText("PlayerName", Text.Escape(name));
        BindText("PlayerLevel", UtilTools.FormatWith(TextManager.GetUIString("TeamPanel_Level"), level));
        BindText("PlayerPower", $"{power:N0}");
    }

    private void BindAsking(string name, bool isAsked, Action<string> ask, string question, string asked)
    {
        BindText("btnText", TextManager.GetUIString(isAsked ? asked : question));
        BindButton(Need<Button>("applyBtn"), () =>
        {
            ask(name);
            BindText("btnText", TextManager.GetUIString(asked));
        });
    }
}
