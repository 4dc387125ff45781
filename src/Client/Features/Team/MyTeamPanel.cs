/*
 * Shows the role's team and the actions on it. Two sources feed the panel: the team record drives
 * ShowTeam, which draws the slots, the friendship bonus and the models, and the server's settings
 * reach ShowTeamInfo, which fills _info and _autoAccepts. The buttons for matching and automatic
 * acceptance only send requests; the fields change with the next settings message. Models of
 * members out of sight take a longer way: CreateModel requests a page, OnPage parses it, and
 * SetRemoteModel stores the model and draws again.
 */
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

/// <summary>The player's own team: its members, its target, and the leader's settings.</summary>
public sealed class MyTeamPanel : PanelLogic
{
    private const int MaxMembers = 4;
    private const string ModelStage = "RenderTextureModelWithFour";

    private ModelUIFactory.UIModelsInfo? _models;
    /// <summary>
    /// Names of the members whose models were loaded last, leader first, one per line. ShowModels
    /// compares the current names with it.
    /// </summary>
    private string _shownMembers = "";

    /// <summary>The models of members that were requested from the server; null until they arrive.</summary>
    private readonly Dictionary<string, RoleModel?> _remoteModels = [];

    private ThirdRoleBaseInfo _receivedInfo = new();
    private TeamAimEditor _editor = null!;
    private bool _autoAccepts;

    public sealed record TeamInfo(int Target, bool IsMatching, int MinLevel, int MaxLevel);

    private static TeamMemberRecord? Team => ObjectManager.mRole?.Get<Teams>().teamMemberRecordData;

    /// <summary>
    /// Without a role the count is null, which makes the comparison false.
    /// </summary>
    private static bool HasFreeSlot => Team?.Count < MaxMembers;

    private static bool IsLeader => Team?.QueryMemByName(ObjectManager.mRole?.Name ?? "") is { IsLeader: true };

    /// <summary>
    /// Until the first settings message there is no target, which Recruit recognizes by Target 0.
    /// </summary>
    private TeamInfo _info = new(0, false, 1, 1);

    /// <summary>Shows the settings from the server's message.</summary>
    public void ShowTeamInfo(ValueList args)
    {
        var message = new MessageValues(args, start: 1);
        _autoAccepts = message.Int() == 1;
        int target = message.Skip().Int();
        // The arguments are evaluated from left to right, so their order must be that of the
        // message. If 7 was read as target and 0, 10 and 60 follow, the team isn't matching and
        // takes levels 10 to 60.
        _info = new(target, message.Int() == 1, message.Int(), message.Int());
        ShowTeamTarget();
    }

    internal override bool AwaitsOtherPlayers => true;

    protected override void OnInit()
    {
        (_editor = Need("TeamConditonPanel").GetOrAddComponent<TeamAimEditor>()).Init();
        for (int i = 1; i <= MaxMembers; i++)
            Need($"teamMemberPrefab0{i}").GetOrAddComponent<TeamSlot>().Init();
        BindButton("backBtn", HideSelf);
        BindButton("LeaveTeamBtn", static () => Following.Send(TeamPanel.SubMessageId.LeaveTeam));
        BindButton("DissmissTeamBtn", TeamBlock.DismissTeam);
        BindButton("InviteListBtn", static () => UIManager.CreatePanel<TeamInviteListPanel>());
        BindButton("AutoAgree", () => Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_SET_AUTO_JOIN, _autoAccepts ? 0 : 1));
        BindButton("EditBtn", () => _editor.Edit(_info));
        BindButton("teamMatchBtn", () => SetMatching(true));
        BindButton("teamCancelMatchBtn", () => SetMatching(false));
        BindButton("TeamChatBtn", () => Recruit(ChatType.TeamInvite));
        BindButton("GuildChatBtn", () => Recruit(ChatType.Guild));
        BindButton("GoBtn", GoToTarget);
    }

    protected override void OnRole(CRoleObject role)
    {
        TeamMemberRecord team = role.Get<Teams>().teamMemberRecordData;
        team.MemberAdd_RemoveCallBack.Add(this, _ => ShowTeam());
        team.MemberChangeDelegate.Add(this, _ => ShowTeam());
        // The target doesn't depend on friends, so ShowMembers is enough.
        role.Get<Friendships>().friendRecord.Changed.Add(this, _ => ShowMembers());
        role.Changes(ObjPropDefine.PropTeamID).Add(this, _ => CloseWithoutTeam());
        role.Get<Profiles>().PageArrived.Add(this, OnPage);
        // The settings come later through ShowTeamInfo, while ShowTeam below draws what is known
        // by now.
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_INFO);
        ShowTeam();
    }

    protected override void OnClose(bool forceClose) => ModelUIFactory.DestroyAndClear(ref _models);

    /// <summary>
    /// While the conditions are being edited, Escape presses the editor's back button, so that it
    /// doesn't close the whole panel.
    /// </summary>
    protected override Button? FindEscapeButton() => Need<Button>(_editor.Node.Active ? "conditionBackBtn" : "backBtn");

    private void CloseWithoutTeam()
    {
        // A missing role counts as having no team.
        if (ObjectManager.mRole is not { teamID: not 0 })
            HideSelf();
    }

    private void ShowTeam()
    {
        ShowMembers();
        ShowTeamTarget();
    }

    private void ShowMembers()
    {
        // True sorts above false, so the leader comes first; the sort is stable and keeps the
        // others in the record's order.
        TeamMemeberRecordItem[] members = Team is { } team
            ? [.. team.GetAllData().Values.OrderByDescending(static member => member.IsLeader).Take(MaxMembers)]
            : [];
        // Slots without a member get null. With two members, these are teamMemberPrefab03 and
        // teamMemberPrefab04.
        for (int i = 0; i < MaxMembers; i++)
            Need($"teamMemberPrefab0{i + 1}").GetComponent<TeamSlot>()!.Show(members.ElementAtOrDefault(i));
        Need("TeamLeaderContainer").Active = Need("EditBtn").Active = IsLeader;
        Need("InviteListBtn").Active = Need("TeamChatBtn").Active = HasFreeSlot;
        CheckFriendAddBuff(members);
        ShowModels(members);
    }

    /// <summary>Loads the members' models, unless they are shown already.</summary>
    private void ShowModels(TeamMemeberRecordItem[] members)
    {
        string shown = string.Join('\n', members.Select(static member => member.memName));
        if (members.Length == 0 || shown == _shownMembers)
            return;
        _shownMembers = shown;
        // Hands over the old models, and keeps the new ones for the next call and for OnClose.
        ModelUIFactory.CreateUIModels(ModelStage, Need<RawImage>("SceneModelRT"), [.. members.Select(CreateModel)],
            lastInfo: _models, callback: info => _models = info);
    }

    /// <summary>The member's model. A member out of sight wears default clothes until the server has sent the real ones.</summary>
    private RoleModel CreateModel(TeamMemeberRecordItem member)
    {
        CGameObject? player = member.memName == ObjectManager.mRole?.Name
            ? ObjectManager.mRole
            : ObjectManager.FindObjectByName(member.memName);
        // TryAdd succeeds just once per name, so drawing again sends no second request.
        if (player == null && _remoteModels.TryAdd(member.memName, null))
            Profiles.RequestPage(SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER, member.memName);
        // The key exists here, because TryAdd ran under the same condition. While its value is
        // still null, the code goes on to the default clothes below.
        if (player == null && _remoteModels[member.memName] is { } model)
            return model;
        return new()
        {
            modelId = TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(member.job, member.sex)?.Id ?? "11",
            gender = member.sex,
            clothModel = player?.TextOf(ObjPropDefine.PropCloth) ?? "",
            weapenModel = player?.TextOf(ObjPropDefine.PropWeapon) ?? "",
            markId = player?.TextOf(ObjPropDefine.MarkerSkinID) ?? "",
        };
    }

    private void OnPage((SNS_DATA_Em About, ValueList Page) message)
    {
        if (message.About == SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER)
            _receivedInfo.UpdataInfo(message.Page, SetRemoteModel);
    }

    private void SetRemoteModel()
    {
        (string name, RoleModel model) = (_receivedInfo.mRoleInfo.name, _receivedInfo.mRoleModel);
        // The next page gets a fresh object, so that nothing of this member is carried over. The
        // name and the model had to be taken from the old one first.
        _receivedInfo = new();
        // Ignores a page about a player whom this panel hasn't asked for.
        if (!_remoteModels.ContainsKey(name))
            return;
        _remoteModels[name] = model;
        // The names are unchanged, so without this reset ShowModels would skip the loading.
        _shownMembers = "";
        ShowMembers();
    }

    /// <summary>Friends in a team bring a bonus, which grows with their number and the player's highest friendship level.</summary>
    private void CheckFriendAddBuff(TeamMemeberRecordItem[] members)
    {
        FriendRecordData? friends = ObjectManager.mRole?.Get<Friendships>().friendRecord;
        TeamFriendGainData? gains = TemplateManager.GetTemplateData<TeamFriendGainData>();
        // A missing friend record gives a count of 0, so friends can't be null where GainOf is
        // called.
        int count = members.Count(member => friends?.IsMyFriend(member.memName) == true);
        (int health, int experience) = count == 0 || gains is null ? default : gains.GainOf(count, friends!.GetMaxIntimacyLevel());
        Need("FriendAddBuff").Active = health + experience > 0;
        BindText("FriendAddBuff/Value", UtilTools.FormatWith(TextManager.GetUIString("Buff_Exp_FriendTeam"), health, experience));
    }

    private void ShowTeamTarget()
    {
        Need("autoMark").Active = _autoAccepts;
        // Matching can be started only with a free slot, but cancelled in a full team as well.
        Need("teamMatchBtn").Active = IsLeader && HasFreeSlot && !_info.IsMatching;
        Need("teamCancelMatchBtn").Active = IsLeader && _info.IsMatching;
        Need("GuildChatBtn").Active = HasFreeSlot && ObjectManager.mRole?.IsJionGuild() == true;
        // An unknown target leaves the earlier text in place.
        if (TeamAims.Find(_info.Target) is { } target)
            BindText("teamTarget", UtilTools.FormatWith(
                TextManager.GetUIString("TeamPanel_TeamTarget"), TextManager.GetUIString(target.Name), _info.MinLevel, _info.MaxLevel));
    }

    private void SetMatching(bool isOn) =>
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_AUTO_MATCH, isOn ? 1 : 0, _info.Target);

    /// <summary>Invites players in a chat channel to join the team.</summary>
    private void Recruit(ChatType channel)
    {
        if (_info.Target == 0 || TeamAims.Find(_info.Target) is not { } target)
            AskForTarget();
        else
            TeamAims.Recruit(target, _info.MinLevel, channel);
    }

    /// <summary>Only the leader can choose a target.</summary>
    private void AskForTarget() => ShowTipText(IsLeader ? "SwitchTeamTarget" : "TeamLeaderChooses");

    /// <summary>Opens the target's zone or activity. With bounties as target, continues a bounty quest that has begun.</summary>
    private void GoToTarget()
    {
        TplTeamType? target = TeamAims.Find(_info.Target);
        // The list pattern needs at least one bounty quest and takes the first. Without one,
        // bounties are handled below like the other targets.
        if (target?.Type == Teams.BountyTeam && ObjectManager.mRole is { } role
            && role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_OFFER) is [var quest, ..])
        {
            HideSelf();
            role.Get<QuestRoad>().DoTask(quest.taskNo, byServer: false);
            return;
        }
        var activity = TemplateManager.GetTemplateData<ActivityData>()?.Find(target?.ActivityID ?? 0);
        // A null target passes the first test, as null differs from 1.
        if (target?.IsTeamZone != 1 && activity is null)
        {
            AskForTarget();
            return;
        }
        HideSelf();
        if (target?.IsTeamZone == 1)
            UIManager.CreatePanel<Zones.TeamSecretPanel>(window => window.ShowZone(target.ID));
        else
            ObjectManager.mRole?.Get<DailyActivities>().OnClickActivity(activity);
    }
}
