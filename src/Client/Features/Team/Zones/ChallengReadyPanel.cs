/*
 * Runs a member's side of a team's ready check. Ask resolves the zone, stores the deadline, builds
 * one row per member and shows the answer buttons, while MarkReady lights a mark when a later
 * acceptance arrives. OnFrame drains the time bar and refuses once the deadline passes without an
 * answer. Both answers go out through TeamZones, whose Ready set says who has accepted.
 */
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Team.Zones;

/// <summary>The ready check of a team. Members who follow the leader accept automatically; no answer counts as a refusal.</summary>
public sealed class ChallengReadyPanel : PanelLogic
{
    /// <summary>
    /// Maps a member's name to the mark in that member's row, so MarkReady needn't search the list.
    /// ShowMemberState refills it whenever it rebuilds the rows.
    /// </summary>
    private readonly Dictionary<string, Node> _readyDic = [];
    private TplTeamType? _curTeamZone;
    private double _answerSeconds;
    private double _deadline;

    private static CRoleObject? Role => ObjectManager.mRole;

    private static TeamMemberRecord? Team => Role?.Get<Teams>().teamMemberRecordData;

    private static bool IsLeader => Team?.QueryMemByName(Role?.Name ?? "") is { IsLeader: true };

    private static bool HasAnswered => TeamZones.Ready.Contains(Role?.Name ?? "");

    /// <param name="deadline">The latest time for an answer.</param>
    [OpenWith]
    public void Ask(int zone, double deadline)
    {
        if (GameSceneManager.GetSceneMode() == SceneMode.TeamWork)
        {
            HideSelf();
            return;
        }

        _curTeamZone = TeamAims.Find(zone);
        BindText("teamTarget",
            UtilTools.FormatWith(TextManager.GetUIString("TeamSceneTarget"), TextManager.GetUIString(_curTeamZone?.Name ?? "")));
        _answerSeconds = GameConfigManager.GetIntVal(IsLeader ? "LeaderTime" : "MemberTime");
        _deadline = deadline;
        ShowMemberState();
        // This must come before the automatic Accept, which hides the buttons; in the reverse
        // order they would show again and OnFrame could still refuse.
        ShowAnswerButtons(!HasAnswered);
        if (CRoleObject.followState && !HasAnswered)
            Accept();
    }

    public void MarkReady(string name)
    {
        // A name without a row is ignored.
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
        double secondsLeft = _deadline - World.Clock.RealTime;
        // The bar shows the fraction left: 5 of 20 seconds gives 0.25. The minimum of 1 prevents a
        // division by zero.
        Need<Slider>("time").Value = (float)(secondsLeft / Math.Max(_answerSeconds, 1));
        // A visible accept button means that no answer was given, so a member who has accepted
        // isn't refused at the deadline.
        if (secondsLeft < 0 && Need("ChallengeBtn").Active)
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
            Node row = Need("teamMember").Copy(list);
            row.Active = true;
            row.FindBelow("name")!.GetComponent<Text>()!.Content = Text.Escape(member.memName);
            row.FindBelow("headPic")!.GetComponent<UISprite>()!.spriteName = UtilTools.GetSpriteName(member.job, member.sex);
            Node ready = _readyDic[member.memName] = row.FindBelow("ready")!;
            ready.Active = TeamZones.Ready.Contains(member.memName);
        }
    }

    private void ShowAnswerButtons(bool isVisible)
    {
        Need("ChallengeBtn").Active = Need("TeamOfferBtn").Active = isVisible;
        Need("closeBtn").Active = IsLeader;
    }

    private void Accept()
    {
        ShowAnswerButtons(false);
        // With leader set to false, the call skips the ticket check and sends an agreeing reply.
        Role?.Get<TeamZones>().ShowMsgBoxUseTickt(_curTeamZone, leader: false);
    }

    private void Refuse()
    {
        Role?.Get<TeamZones>().OnLogicReplyTeamSecret(agrees: false);
        HideSelf();
    }
}
