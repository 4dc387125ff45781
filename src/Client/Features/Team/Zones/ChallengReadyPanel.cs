using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Team.Zones;

/// <summary>Asks all members whether they are ready. Whoever follows the leader is; whoever doesn't answer isn't.</summary>
public sealed class ChallengReadyPanel : PanelLogic
{
    private readonly Dictionary<string, Node> readyDic = [];
    private TplTeamType? curTeamZone;
    private double _length;

    /// <summary>When the answer has to be there; 0 once it is given.</summary>
    private double _end;

    private static CRoleObject? Role => ObjectManager.mRole;

    private static TeamMemberRecord? Team => Role?.Get<Teams>().teamMemberRecordData;

    private static bool Leads => Team?.QueryMemByName(Role?.Name ?? "") is { IsLeader: true };

    [OpenWith]
    public void Ask(int zone)
    {
        if (GameSceneManager.GetSceneMode() == SceneMode.TeamWork)
        {
            HideSelf();
            return;
        }

        curTeamZone = TeamAims.Find(zone);
        BindText("teamTarget", UtilTools.FormatWith(TextManager.GetUIString("TeamSceneTarget"), TextManager.GetUIString(curTeamZone?.Name ?? "")));
        _length = GameConfigManager.GetIntVal(Leads ? "LeaderTime" : "MemberTime");
        _end = World.Clock.RealTime + Math.Max(_length, 5);
        ShowMemberState();
        ShowQuestion(!Leads);
        if (CRoleObject.followState && !Leads)
            Accept();
    }

    /// <summary>A member has answered.</summary>
    public void RefreshReadyState(string name, int result)
    {
        if (result == 0)
        {
            if (name != Role?.Name)
                SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("TeamHaveRefuse"), Text.Escape(name)), isSystem: true);
            HideSelf();
        }
        else if (readyDic.TryGetValue(name, out Node? mark))
        {
            mark.Active = true;
        }
    }

    protected override void OnInit()
    {
        BindButton("ChallengeBtn", Accept);
        BindButton("TeamOfferBtn", Refuse);
        BindButton("closeBtn", Refuse);
    }

    protected override Button? FindEscapeButton() => Need("TeamOfferBtn").Active ? Need<Button>("TeamOfferBtn") : base.FindEscapeButton();

    protected override void OnRole(CRoleObject role) => role.Changes(ObjPropDefine.PropTeamID).Add(this, changed =>
    {
        if (Role is not { teamID: not 0 })
            HideSelf();
    });

    protected override void OnFrame()
    {
        double left = _end - World.Clock.RealTime;
        Need<Slider>("time").Value = _end == 0 ? 0 : (float)(left / Math.Max(_length, 5));
        if (_end > 0 && left < 0 && !Leads)
            Refuse();
    }

    private void ShowMemberState()
    {
        readyDic.Clear();
        Node list = Need("Members");
        foreach (Node old in list.Children)
            old.Destroy();
        if (Team is not { } team)
            return;
        foreach (TeamMemeberRecordItem member in team.GetAllData().Values)
        {
            Node one = Need("teamMember").Copy(list);
            one.Active = true;
            one.FindBelow("name")!.GetComponent<Text>()!.Content = Text.Escape(member.memName);
            one.FindBelow("headPic")!.GetComponent<UISprite>()!.spriteName = UtilTools.GetSpriteName(member.job, member.sex);
            Node ready = readyDic[member.memName] = one.FindBelow("ready")!;
            ready.Active = member.IsLeader;
        }
    }

    private void ShowQuestion(bool isAsked)
    {
        Need("ChallengeBtn").Active = Need("TeamOfferBtn").Active = isAsked;
        Need("closeBtn").Active = Leads;
    }

    private void Accept()
    {
        _end = 0;
        ShowQuestion(false);
        Role?.Get<TeamZones>().ShowMsgBoxUseTickt(curTeamZone, leader: false);
    }

    private void Refuse()
    {
        _end = 0;
        Role?.Get<TeamZones>().OnLogicReplyTeamSecret(agrees: false);
        HideSelf();
    }
}
