using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Team.Zones;

/// <summary>Asks all members whether they are ready. Whoever follows the leader is; whoever doesn't answer isn't.</summary>
public sealed class ChallengReadyPanel : PanelLogic
{
    private readonly Dictionary<string, Node> _readyDic = [];
    private TplTeamType? _curTeamZone;
    private double _length;
    private double _end;

    private static CRoleObject? Role => ObjectManager.mRole;

    private static TeamMemberRecord? Team => Role?.Get<Teams>().teamMemberRecordData;

    private static bool Leads => Team?.QueryMemByName(Role?.Name ?? "") is { IsLeader: true };

    private static bool HasAnswered => Leads || TeamZones.Ready.Contains(Role?.Name ?? "");

    /// <param name="end">Until then the answer has to be there.</param>
    [OpenWith]
    public void Ask(int zone, double end)
    {
        if (GameSceneManager.GetSceneMode() == SceneMode.TeamWork)
        {
            HideSelf();
            return;
        }

        _curTeamZone = TeamAims.Find(zone);
        BindText("teamTarget",
            UtilTools.FormatWith(TextManager.GetUIString("TeamSceneTarget"), TextManager.GetUIString(_curTeamZone?.Name ?? "")));
        _length = GameConfigManager.GetIntVal(Leads ? "LeaderTime" : "MemberTime");
        _end = end;
        ShowMemberState();
        ShowQuestion(!HasAnswered);
        if (CRoleObject.followState && !HasAnswered)
            Accept();
    }

    /// <summary>A member has said yes.</summary>
    public void MarkReady(string name)
    {
        if (_readyDic.TryGetValue(name, out Node? mark))
            mark.Active = true;
    }

    protected override void OnInit()
    {
        BindButton("ChallengeBtn", Accept);
        BindButton("TeamOfferBtn", Refuse);
        BindButton("closeBtn", Refuse);
    }

    protected override Button FindYesButton() => Need<Button>("ChallengeBtn");

    protected override Button? FindEscapeButton() => Need("TeamOfferBtn").Active ? Need<Button>("TeamOfferBtn") : base.FindEscapeButton();

    protected override void OnFrame()
    {
        double left = _end - World.Clock.RealTime;
        Need<Slider>("time").Value = (float)(left / Math.Max(_length, 1));
        if (left < 0 && Need("ChallengeBtn").Active)
            Refuse();
    }

    private void ShowMemberState()
    {
        _readyDic.Clear();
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
            Node ready = _readyDic[member.memName] = one.FindBelow("ready")!;
            ready.Active = member.IsLeader || TeamZones.Ready.Contains(member.memName);
        }
    }

    private void ShowQuestion(bool isAsked)
    {
        Need("ChallengeBtn").Active = Need("TeamOfferBtn").Active = isAsked;
        Need("closeBtn").Active = Leads;
    }

    private void Accept()
    {
        ShowQuestion(false);
        Role?.Get<TeamZones>().ShowMsgBoxUseTickt(_curTeamZone, leader: false);
    }

    private void Refuse()
    {
        Role?.Get<TeamZones>().OnLogicReplyTeamSecret(agrees: false);
        HideSelf();
    }
}
