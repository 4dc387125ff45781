using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Friends;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Team;

/// <summary>The player's own team: who is in it, what it sets out for, and what its leader decides.</summary>
public sealed class MyTeamPanel : PanelLogic
{
    private const int Places = 4;
    private const string Stage = "RenderTextureModelWithFour";

    private ModelUIFactory.UIModelsInfo? _bodies;
    private string _shownBodies = "";

    /// <summary>How those look who are elsewhere; null until the server has told.</summary>
    private readonly Dictionary<string, RoleModel?> _away = [];

    private ThirdRoleBaseInfo _told = new();
    private TeamAimEditor _editor = null!;
    private bool _agreesAtOnce;

    /// <summary>What the server said of the team.</summary>
    public sealed record TeamInfo(int Target, bool IsMatching, int LowestLevel, int HighestLevel);

    private static TeamMemberRecord? Team => ObjectManager.mRole?.Get<Teams>().teamMemberRecordData;

    /// <summary>Whoever is complete looks for nobody.</summary>
    private static bool HasRoom => Team?.Count < Places;

    private static bool Leads => Team?.QueryMemByName(ObjectManager.mRole?.Name ?? "") is { IsLeader: true };

    private TeamInfo _info = new(0, false, 1, 1);

    /// <summary>The server tells what the team is up to.</summary>
    public void ShowTeamInfo(ValueList args)
    {
        var read = new MessageValues(args, start: 1);
        _agreesAtOnce = read.Int() == 1;
        int target = read.Skip().Int();
        _info = new(target, read.Int() == 1, read.Int(), read.Int());
        ShowTeamTarget();
    }

    internal override bool AwaitsOthers => true;

    protected override void OnInit()
    {
        (_editor = Need("TeamConditonPanel").GetOrAddComponent<TeamAimEditor>()).Init();
        for (int i = 1; i <= Places; i++)
            Need($"teamMemberPrefab0{i}").GetOrAddComponent<TeamPlace>().Init();
        BindButton("backBtn", HideSelf);
        BindButton("LeaveTeamBtn", static () => Following.Send(TeamPanel.SubMessageId.LeaveTeam));
        BindButton("DissmissTeamBtn", TeamBlock.DismissTeam);
        BindButton("InviteListBtn", static () => UIManager.CreatePanel<TeamInviteListPanel>());
        BindButton("AutoAgree", () => Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_SET_AUTO_JOIN, _agreesAtOnce ? 0 : 1));
        BindButton("EditBtn", () => _editor.Edit(_info));
        BindButton("teamMatchBtn", () => SetMatching(true));
        BindButton("teamCancelMatchBtn", () => SetMatching(false));
        BindButton("TeamChatBtn", () => Call(ChatType.TeamInvite));
        BindButton("GuildChatBtn", () => Call(ChatType.Guild));
        BindButton("GoBtn", Go);
    }

    protected override void OnRole(CRoleObject role)
    {
        TeamMemberRecord team = role.Get<Teams>().teamMemberRecordData;
        team.MemberAdd_RemoveCallBack.Add(this, _ => ShowTeam());
        team.MemberChangeDelegate.Add(this, _ => ShowTeam());
        role.Get<Friendships>().friendRecord.Changed.Add(this, _ => ShowMembers());
        role.Changes(ObjPropDefine.PropTeamID).Add(this, _ => LeaveWithTeam());
        role.Get<Profiles>().PageArrived.Add(this, OnPage);
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_INFO);
        ShowTeam();
    }

    protected override void OnClose(bool forceClose) => ModelUIFactory.GiveBack(ref _bodies);

    protected override Button? FindEscapeButton() => Need<Button>(_editor.Node.Active ? "conditionBackBtn" : "backBtn");

    private void LeaveWithTeam()
    {
        if (ObjectManager.mRole is not { teamID: not 0 })
            HideSelf();
    }

    /// <summary>Whoever leads from now on can also look for members.</summary>
    private void ShowTeam()
    {
        ShowMembers();
        ShowTeamTarget();
    }

    private void ShowMembers()
    {
        TeamMemeberRecordItem[] members = Team is { } team
            ? [.. team.GetAllData().Values.OrderByDescending(static member => member.IsLeader).Take(Places)]
            : [];
        for (int i = 0; i < Places; i++)
            Need($"teamMemberPrefab0{i + 1}").GetComponent<TeamPlace>()!.Show(members.ElementAtOrDefault(i));
        Need("TeamLeaderContainer").Active = Need("EditBtn").Active = Leads;
        Need("InviteListBtn").Active = Need("TeamChatBtn").Active = HasRoom;
        CheckFriendAddBuff(members);
        ShowBodies(members);
    }

    /// <summary>Bodies come anew only when other people stand there.</summary>
    private void ShowBodies(TeamMemeberRecordItem[] members)
    {
        string shown = string.Join('\n', members.Select(static member => member.memName));
        if (members.Length == 0 || shown == _shownBodies)
            return;
        _shownBodies = shown;
        ModelUIFactory.CreateUIModels(Stage, Need<RawImage>("SceneModelRT"), [.. members.Select(LookOf)],
            lastInfo: _bodies, callback: info => _bodies = info);
    }

    /// <summary>As he is dressed. Whoever is too far away to be seen is asked about, and wears the usual until then.</summary>
    private RoleModel LookOf(TeamMemeberRecordItem member)
    {
        CGameObject? one = member.memName == ObjectManager.mRole?.Name
            ? ObjectManager.mRole
            : ObjectManager.FindObjectByName(member.memName);
        if (one == null && _away.TryAdd(member.memName, null))
            Profiles.RequestPage(SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER, member.memName);
        if (one == null && _away[member.memName] is { } look)
            return look;
        return new()
        {
            modelId = TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(member.job, member.sex)?.Id ?? "11",
            gender = member.sex,
            clothModel = one?.TextOf(ObjPropDefine.PropCloth) ?? "",
            weapenModel = one?.TextOf(ObjPropDefine.PropWeapon) ?? "",
            markId = one?.TextOf(ObjPropDefine.MarkerSkinID) ?? "",
        };
    }

    private void OnPage((SNS_DATA_Em About, ValueList Page) news)
    {
        if (news.About == SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER)
            _told.UpdataInfo(news.Page, Dress);
    }

    private void Dress()
    {
        (string name, RoleModel look) = (_told.mRoleInfo.name, _told.mRoleModel);
        _told = new();
        if (!_away.ContainsKey(name))
            return;
        _away[name] = look;
        _shownBodies = "";
        ShowMembers();
    }

    /// <summary>Friends in a team are good for each other, and old friends even more.</summary>
    private void CheckFriendAddBuff(TeamMemeberRecordItem[] members)
    {
        FriendRecordData? friends = ObjectManager.mRole?.Get<Friendships>().friendRecord;
        TeamFriendGainData? gains = TemplateManager.GetTemplateData<TeamFriendGainData>();
        int count = members.Count(member => friends?.IsMyFriend(member.memName) == true);
        (int health, int experience) = count == 0 || gains is null ? default : gains.GainOf(count, friends!.GetMaxIntimacyLevel());
        Need("FriendAddBuff").Active = health + experience > 0;
        BindText("FriendAddBuff/Value", UtilTools.FormatWith(TextManager.GetUIString("Buff_Exp_FriendTeam"), health, experience));
    }

    private void ShowTeamTarget()
    {
        Need("autoMark").Active = _agreesAtOnce;
        Need("teamMatchBtn").Active = Leads && HasRoom && !_info.IsMatching;
        Need("teamCancelMatchBtn").Active = Leads && _info.IsMatching;
        Need("GuildChatBtn").Active = HasRoom && ObjectManager.mRole?.IsJionGuild() == true;
        if (TeamAims.Find(_info.Target) is { } aim)
            BindText("teamTarget", UtilTools.FormatWith(TextManager.GetUIString("TeamPanel_TeamTarget"), TextManager.GetUIString(aim.Name),
                _info.LowestLevel, _info.HighestLevel));
    }

    private void SetMatching(bool begins) =>
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_AUTO_MATCH, begins ? 1 : 0, _info.Target);

    /// <summary>Tells others for what the team looks for members.</summary>
    private void Call(ChatType channel)
    {
        if (_info.Target == 0 || TeamAims.Find(_info.Target) is not { } aim)
            AskForAim();
        else
            TeamAims.CallFor(aim, _info.LowestLevel, channel);
    }

    /// <summary>Only the leader can choose it.</summary>
    private void AskForAim() => Tell(Leads ? "SwitchTeamTarget" : "TeamLeaderChooses");

    /// <summary>A hunt that has begun goes on; anything else begins where the calendar leads.</summary>
    private void Go()
    {
        TplTeamType? aim = TeamAims.Find(_info.Target);
        if (aim?.Type == Teams.BountyTeam && ObjectManager.mRole is { } role
            && role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_OFFER) is [var hunt, ..])
        {
            HideSelf();
            role.Get<QuestRoad>().DoTask(hunt.taskNo, byServer: false);
            return;
        }
        var activity = TemplateManager.GetTemplateData<ActivityData>()?.Find(aim?.ActivityID ?? 0);
        if (aim?.IsTeamZone != 1 && activity is null)
        {
            AskForAim();
            return;
        }
        HideSelf();
        if (aim?.IsTeamZone == 1)
            UIManager.CreatePanel<Zones.TeamSecretPanel>(window => window.ShowZone(aim.ID));
        else
            ObjectManager.mRole?.Get<DailyActivities>().OnClickActivity(activity);
    }
}
