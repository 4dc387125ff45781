/*
 * Lists nearby teams or nearby players and sends join requests or invitations to them. Choosing a
 * tab runs Choose, then Refresh, which shows what the records hold and asks the server for new
 * entries. The answers come back as record changes, whose listeners call Show again for their own
 * kind. Both kinds share TeamNearByRow, which reports a click back through SendRequest. The
 * panel's _requestedNames links the two: it stops repeated requests and decides each row's label
 * until the next refresh.
 */
using Orrin.Client.Features.Friends;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team;

/// <summary>Nearby teams that the player can ask to join, and nearby players to invite.</summary>
public sealed class TeamNearByPanel : PanelLogic
{
    /// <summary>The players who got a request since the last refresh.</summary>
    private readonly HashSet<string> _requestedNames = [];

    private List<Action> _tabs = [];
    private NearType _curSelectType;
    /// <summary>
    /// Copies of the records' values, since rows are addressed by index. Show replaces the list and
    /// passes its new count together, so the indexes stay in range.
    /// </summary>
    private List<TeamNearByRecordItem> _nearTeamList = [];
    private List<FriendRecordItem> _nearPlayerList = [];

    /// <summary>
    /// The values serve as indexes into _tabs, so they must match the order of the tabs in OnInit.
    /// </summary>
    public enum NearType
    {
        NearTeam = 0,
        NearPlayer = 1,
    }

    internal override bool AwaitsOtherPlayers => true;

    protected override void OnInit()
    {
        CreateRowPool<TeamNearByRow>(Need("TeamInfoPrefab"));
        BindButton("backBtn", HideSelf);
        BindButton(Need<Button>("freshBtn"), Refresh, coolTime: 1);
        BindButton("oneKeyApplyBtn", SendAllRequests);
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
        role.Changes(ObjPropDefine.PropTeamID).Add(this, _ => CloseInTeam());
        // Runs the selected tab's action once the listeners are in place, which fills the list and
        // sends the first query.
        _tabs[(int)_curSelectType]();
    }

    private void CloseInTeam()
    {
        // Without a role, or with team id 0, the panel stays open. Any other id means the player
        // has a team and needs no nearby one.
        if (ObjectManager.mRole is { teamID: not 0 })
            HideSelf();
    }

    private void Choose(NearType type)
    {
        // Must be set before Refresh, which takes both the rows to show and the query to send from
        // it.
        _curSelectType = type;
        LoopScrollManager.Clear(Need<RecyclingList>("nearByItemContainer"));
        BindText("oneKeyApplyBtn/Text", TextManager.GetUIString(type == NearType.NearTeam ? "OneKeyApply" : "OneKeyInvite"));
        Refresh();
    }

    /// <summary>Shows the entries known so far, and asks the server for the current ones.</summary>
    private void Refresh()
    {
        // Cleared before Show, so that the rows get their plain labels back and the same names can
        // be asked again.
        _requestedNames.Clear();
        Show(_curSelectType);
        if (_curSelectType == NearType.NearTeam)
            Following.Send(TeamPanel.SubMessageId.NearbyTeam);
        else
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_FriendNearby);
    }

    private void Show(NearType type)
    {
        // Drops updates for the tab that isn't selected. Nothing is lost, because choosing that
        // tab reads its record afresh.
        if (type != _curSelectType || ObjectManager.mRole is not { } role)
            return;
        RecyclingList list = Need<RecyclingList>("nearByItemContainer");
        if (type == NearType.NearTeam)
        {
            _nearTeamList = [.. role.Get<Teams>().teamNearByRecordData.GetAllData().Values];
            ShowRows<TeamNearByRow>(list, _nearTeamList.Count,
                (row, index) => row.Show(_nearTeamList[index], _requestedNames.Contains(_nearTeamList[index].name), SendRequest));
        }
        else
        {
            _nearPlayerList = [.. role.Get<Friendships>().nearRecommendRecord.GetAllData().Values];
            ShowRows<TeamNearByRow>(list, _nearPlayerList.Count,
                (row, index) => row.Show(_nearPlayerList[index], _requestedNames.Contains(_nearPlayerList[index].name), SendRequest));
        }

        int count = type == NearType.NearTeam ? _nearTeamList.Count : _nearPlayerList.Count;
        Need("Nobody").Active = count == 0;
        // With no entries there is nobody to send to, so the button for all of them is unusable
        // while the Nobody text shows.
        Need<Button>("oneKeyApplyBtn").Usable = count > 0;
        BindText("Nobody", TextManager.GetUIString(type == NearType.NearTeam ? "NearTeamNone" : "NearPlayerNone"));
    }

    private void SendRequest(string name)
    {
        // Add returns false for a name already in the set, so a player gets one request between
        // refreshes, however often the row is clicked. After a click on one of five rows, the
        // button for all sends only the other four.
        if (!_requestedNames.Add(name))
            return;
        if (_curSelectType == NearType.NearTeam)
            TeamPanel.AskToJoin(name);
        else
            TeamPanel.InviteFriendCreateTeam(name);
    }

    private void SendAllRequests()
    {
        foreach (string name in _curSelectType == NearType.NearTeam
            ? _nearTeamList.Select(static team => team.name)
            : _nearPlayerList.Select(static player => player.name))
            SendRequest(name);
        // SendRequest doesn't redraw anything, so the rows are shown again here to pick up the
        // labels for requested names.
        Show(_curSelectType);
    }
}

/// <summary>A nearby team, shown by its leader, or a nearby player.</summary>
[Layout("TeamNearByPanel/TeamInfoPrefab")]
public sealed class TeamNearByRow : SubPanelLogic
{
    /// <summary>
    /// Matches the images Image01 to Image04 in the layout. A higher value needs more of these
    /// nodes, as Show looks each one up by its number.
    /// </summary>
    private const int MaxMembers = 4;

    public void Show(TeamNearByRecordItem team, bool isRequested, Action<string> sendRequest)
    {
        // Sets every image, as a reused row may still show another team. With memNum 3, images 1
        // to 3 get ren_02 and image 4 gets ren_01.
        for (int i = 1; i <= MaxMembers; i++)
            Need<UISprite>($"TeamMember/Image0{i}").spriteName = i <= team.memNum ? "ren_02" : "ren_01";
        // A target that TeamAims doesn't know leaves the text empty, but the row is still shown.
        string target = TeamAims.Find(team.teamTarget) is { } row
            ? UtilTools.FormatWith(TextManager.GetUIString("NearTeamTarget"), TextManager.GetUIString(row.Name))
            : "";
        Show(team.name, team.level, team.job, team.sex, team.power, target, isTeam: true);
        BindRequestButton(team.name, isRequested, sendRequest, "GuildListPanel_Apply", "HaveApply");
    }

    public void Show(FriendRecordItem player, bool isRequested, Action<string> sendRequest)
    {
        Show(player.name, player.level, player.job, player.sex, player.power, "", isTeam: false);
        BindRequestButton(player.name, isRequested, sendRequest, "TeamPanel_Invite", "HaveInvite");
    }

    /// <summary>
    /// Sets the parts that both kinds share. The team icons and the target must be set for players
    /// too, since the same row may have shown a team before.
    /// </summary>
    private void Show(string name, int level, int career, int sex, int power, string target, bool isTeam)
    {
        Open();
        Need("TeamMember").Active = isTeam;
        BindText("teamTarget", target);
        Need<UISprite>("headIcon").spriteName = UtilTools.GetSpriteName(career, sex);
        Need<UISprite>("JobIcon").spriteName = UtilTools.GetJobIconSpriteName(career);
        Need<Text>("PlayerName").Content = Text.Escape(name);
        BindText("PlayerLevel", UtilTools.FormatWith(TextManager.GetUIString("TeamPanel_Level"), level));
        BindText("PlayerPower", $"{power:N0}");
    }

    /// <summary>
    /// The handler keeps the name given here, so the row must be bound again whenever it shows
    /// another entry. On a click it changes the label itself, because sending a single request
    /// doesn't redraw the list. A second click is harmless to the label, and SendRequest ignores
    /// it.
    /// </summary>
    private void BindRequestButton(string name, bool isRequested, Action<string> sendRequest, string label, string requestedLabel)
    {
        BindText("btnText", TextManager.GetUIString(isRequested ? requestedLabel : label));
        BindButton(Need<Button>("applyBtn"), () =>
        {
            sendRequest(name);
            BindText("btnText", TextManager.GetUIString(requestedLabel));
        });
    }
}
