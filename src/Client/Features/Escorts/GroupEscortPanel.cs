/*
 * Runs the two windows of a team escort: the one before the start, and the one for the award at
 * the end. GroupEscortPanel has one layout for two views; ShowLeader or ShowMember sets _isLeader
 * and _cart, binds the two shared buttons and then fills in awards and members. Afterwards changes
 * in the team record or in the answers record redraw the member slots. The leader's choices go out
 * as team messages or escort requests, a member's answer as an escort request.
 * GroupEscortRewardPanel shows the award with its bonus and sends one answer per showing, even if
 * the player just closes it.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Team;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>A team before the escort of the best cart. The leader sees the members' answers; the members accept or decline.</summary>
public sealed class GroupEscortPanel : PanelLogic
{
    /// <summary>
    /// The layout's slots are named teamMember0 to teamMember3, so a higher number needs more slots
    /// there too.
    /// </summary>
    private const int MaxMembers = 4;
    private const int Orange = (int)EscortColors.ESCORT_COLOR_ORANGE;
    private const int EscortTeamAim = 17;
    /// <summary>
    /// Sent to the server by Answer, and compared with the reply that comes back in the answers
    /// record.
    /// </summary>
    private const int Agrees = 1, Refuses = 2;
    /// <summary>
    /// Values of state in the answers record. Only Offline greys a portrait and leads to the
    /// warning in Start; FarAway shows the State mark.
    /// </summary>
    private const int FarAway = 1, Offline = 2;
    private const int SummonCooldownSeconds = 15;
    private const string SummonTimer = "SummonCD";

    private bool _isLeader;
    private Escort? _cart;
    private int _lowerLevel;
    /// <summary>
    /// Stays 0 until ShowTeamInfo has run; Invite looks up its aim by this number.
    /// </summary>
    private int _teamAim;
    private int _summonCd;

    public enum GroupEscortPanelType
    {
        leader = 0,
        munber = 1,
        award = 2,
    }

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>
    /// The leader comes first, because true sorts before false in descending order; the others keep
    /// the record's order. Without a role the array is empty.
    /// </summary>
    private static TeamMemeberRecordItem[] Members => [.. Role?.Get<Teams>().teamMemberRecordData.GetAllData().Values
        .OrderByDescending(static member => member.IsLeader) ?? Enumerable.Empty<TeamMemeberRecordItem>()];

    /// <summary>The leader's view, with the chosen cart.</summary>
    public void ShowLeader(Escort cart)
    {
        (_isLeader, _cart) = (true, cart);
        // The deposit is the part after the first colon: "7:500" shows 500, and a text without a
        // colon shows 0.
        ShowTexts("GroupEscortPanel_Tip", "GroupEscortPanel_LeaderC", "GroupEscortPanel_LeaderI",
            cart.EscortDeposit.Split(':').ElementAtOrDefault(1) ?? "0");
        // ShowMember uses the same two buttons for other actions, so they are bound with the view
        // and not in OnInit.
        BindButton(Need<Button>("ConfirmBtn"), Start, isClear: true, coolTime: 1);
        BindButton(Need<Button>("InviteBtn"), Invite, isClear: true, coolTime: 1);
        Fill();
    }

    /// <summary>A member's view: whether to come along.</summary>
    public void ShowMember()
    {
        // Both ends of the level range count: a cart for 40 to 49 fits level 49, but not 50. If no
        // orange cart fits, _cart is null and Fill shows no award.
        int level = Role?.mLevel ?? 0;
        (_isLeader, _cart) = (false, TemplateManager.GetTemplateData<EscortData>()?.GetAll()
            .FirstOrDefault(cart => cart.EscortColor == Orange && cart.LowerLvl <= level && level <= cart.UpperLvl));
        ShowTexts("GroupEscortPanel_Tip3", "GroupEscortPanel_MumberC", "GroupEscortPanel_MumberI");
        BindButton(Need<Button>("ConfirmBtn"), () => Answer(Agrees), isClear: true);
        BindButton(Need<Button>("InviteBtn"), () => Answer(Refuses), isClear: true);
        Fill();
    }

    /// <summary>Called with the server's answer, which has the minimum level for joining the team.</summary>
    public void ShowTeamInfo(ValueList args) => (_teamAim, _lowerLevel) = (EscortTeamAim, args.GetInt32(5));

    internal override bool AwaitsOtherPlayers => true;

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("SummonBtn", Summon);
        // The answer reaches ShowTeamInfo, which stores the level limit that Invite passes on.
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_INFO);
    }

    protected override void OnRole(CRoleObject role)
    {
        // A slot combines team data with the member's answer, so a change in either record redraws
        // the slots.
        role.Get<Teams>().teamMemberRecordData.GroupEscortMemberChangeCallBack.Add(this, _ => ShowMembers());
        role.Get<Escorts>().groupEscortTeamMemberRecordData.GroupEscortMemberChangeCallBack.Add(this, _ => ShowMembers());
    }

    protected override void OnClose(bool forceClose)
    {
        // The countdown writes to this panel's button, so it must not outlive the panel.
        TimerManager.Destroy(SummonTimer);
        AwardCells.Recycle(Need("Awards"));
    }

    /// <summary>Enter doesn't answer for members, since the question may appear while they write in the chat.</summary>
    protected override Button? FindEnterButton() => _isLeader ? Need<Button>("ConfirmBtn") : null;

    /// <summary>
    /// Reads _isLeader for the summon button, so both views set that field before they call this.
    /// </summary>
    private void ShowTexts(string tip, string confirm, string invite, params object?[] values)
    {
        BindText(Need<Text>("NeedText"), UtilTools.FormatWith(TextManager.GetString(tip), values), translate: false);
        BindText("ConfirmBtnText", confirm);
        BindText("InviteBtnText", invite);
        Need("SummonBtn").Active = _isLeader;
    }

    private void Fill()
    {
        // The leader sees the award for success, a member the one for helping, both without a
        // bonus. Without a cart or a role the list is empty.
        AwardCells.Show(Need("Awards"),
            _cart == null ? [] : Role?.Get<Escorts>().AwardOf(_isLeader ? _cart.SucceedReward : _cart.HelpReward) ?? []);
        ShowMembers();
    }

    private void ShowMembers()
    {
        var members = Members;
        // With three members, slots 0 to 2 are filled and slot 3 is hidden. Members beyond the
        // fourth aren't shown.
        for (int i = 0; i < MaxMembers; i++)
        {
            var slot = Need($"teamMember{i}");
            slot.Active = i < members.Length;
            if (i < members.Length)
                ShowMember(slot, members[i]);
        }
    }

    private void ShowMember(Node slot, TeamMemeberRecordItem member)
    {
        // Null if the record has no row for this name; the marks for ready, not ready and far away
        // then stay off, except that the leader always counts as ready.
        var answer = Role?.Get<Escorts>().groupEscortTeamMemberRecordData.QueryMemByName(member.memName);
        var portrait = slot.FindBelow("headPic")!.GetComponent<UISprite>()!;
        portrait.spriteName = UtilTools.GetSpriteName(member.job, member.sex);
        // The answer's state takes precedence over the team's online flag, which is used only
        // while there is no answer. A member with state 1 is therefore not grey, even if online is
        // 0.
        portrait.Grey(_isLeader && (answer == null ? member.online == 0 : answer.state == Offline));
        slot.FindBelow("roleJob")!.GetComponent<UISprite>()!.spriteName = UtilTools.GetJobIconSpriteName(member.job);
        BindText(slot.FindBelow("Name")!.GetComponent<Text>(), Text.Escape(member.memName), translate: false);
        BindText(slot.FindBelow("roleLevel")!.GetComponent<Text>(), $"Lv.{member.level}", translate: false);
        slot.FindBelow("ready")!.Active = _isLeader && (member.IsLeader || answer?.reply == Agrees);
        slot.FindBelow("notready")!.Active = _isLeader && answer?.reply == Refuses;
        slot.FindBelow("State")!.Active = _isLeader && answer?.state == FarAway;
        slot.FindBelow("OutBtn")!.Active = _isLeader && !member.IsLeader;
        // After a redraw the slot may belong to someone else, so the handler is bound again with
        // the name of the member now shown.
        BindButton(slot.FindBelow("OutBtn")!.GetComponent<Button>(), () => SystemPrompt.ShowMsgBox("UI_Tips",
            UtilTools.FormatWith(TextManager.GetUIString("TeamPanel_RemoveMember"), Text.Escape(member.memName)),
            PromptType.Style.CANCEL_OK, _ => Following.Send(TeamPanel.SubMessageId.KickOffMember, WideStr.Make(member.memName)),
            owner: this), isClear: true, coolTime: 1);
    }

    private void Answer(int reply)
    {
        // Set for both answers: a refusal also clears a flag that was still true from before.
        GetOnAutomatically(reply == Agrees);
        Escorts.SendRequest(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_RES, reply);
        HideSelf();
    }

    /// <summary>Sets whether the role gets on by itself when the cart waits.</summary>
    private static void GetOnAutomatically(bool isComing) => Role?.Get<Escorts>().followConvoy = isComing;

    private void Start()
    {
        var answers = Role?.Get<Escorts>().groupEscortTeamMemberRecordData;
        // Members without a row in the answers record aren't listed, since a missing state doesn't
        // equal Offline.
        string away = string.Join(", ", Members
            .Where(member => answers?.QueryMemByName(member.memName)?.state == Offline)
            .Select(static member => Text.Escape(member.memName)));
        // Only a warning: the start is requested even if somebody is offline.
        if (away.Length > 0)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("GroupEscortTipsOffline"), away), isSystem: true);
        SystemText.ShowNoneSystemText(TextManager.GetUIString("GroupEscortTipsInvite"), isSystem: true);
        GetOnAutomatically(true);
        Escorts.SendRequest(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_START, _cart?.ID ?? 0);
    }

    private void Invite()
    {
        if (TeamAims.Find(_teamAim) is { } aim)
            TeamAims.Recruit(aim, _lowerLevel, ChatType.TeamInvite);
    }

    /// <summary>Calls the members to the leader's position.</summary>
    private void Summon()
    {
        // During the countdown a click shows the seconds left and sends nothing.
        if (_summonCd > 0)
        {
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("SummonCD"), _summonCd), isSystem: true);
            return;
        }
        TimerManager.AddTimerCount(SummonTimer, SummonCooldownSeconds, (left, _) =>
        {
            // The value 0 puts the normal label back and lets the next click through.
            _summonCd = left;
            BindText(Need<Text>("SummonBtn/Text"), left > 0 ? $"{left}" : TextManager.GetString("TeamSummon"), translate: false);
        });
        Following.Send(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_CONVENE);
    }
}

/// <summary>The award after the escort of the best cart. Each member takes it now or gets it by letter.</summary>
public sealed class GroupEscortRewardPanel : PanelLogic
{
    private const int TakeNow = 1, SendLater = 2;

    /// <summary>
    /// Makes sure that closing the panel doesn't send a second answer after the player's own.
    /// </summary>
    private bool _hasAnswered;

    /// <param name="percent">The bonus on the award, such as 0.25.</param>
    public void Show(Escort cart, int members, float percent)
    {
        // Cleared for each award; otherwise closing the panel after a second one would send
        // nothing.
        _hasAnswered = false;
        // A bonus of 0.25 is shown as 25%, and 0.1234 as 12.3%, with a point in every language.
        // The award below is then calculated with the ratio 1.25.
        BindText(Need<Text>("NeedText"), UtilTools.FormatWith(TextManager.GetString("GroupEscortPanel_Tip4"), members,
            FormattableString.Invariant($"{MathF.Round(percent * 100, 1)}%")), translate: false);
        BindText("ConfirmBtnText", "GroupEscortPanel_AwardC");
        BindText("InviteBtnText", "GroupEscortPanel_AwardI");
        bool isHelper = ObjectManager.mRole?.Get<Teams>().MyselfIsTeamLeader() == false;
        AwardCells.Show(Need("Awards"),
            ObjectManager.mRole?.Get<Escorts>().AwardOf(isHelper ? cart.HelpReward : cart.SucceedReward, 1 + percent) ?? []);
    }

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("ConfirmBtn", () => Answer(TakeNow));
        // Sends nothing itself: OnClose finds no answer and chooses the award by letter, just as
        // for the close button.
        BindButton("InviteBtn", HideSelf);
    }

    protected override void OnClose(bool forceClose)
    {
        AwardCells.Recycle(Need("Awards"));
        if (!_hasAnswered)
            Send(SendLater);
    }

    protected override Button FindEnterButton() => Need<Button>("ConfirmBtn");

    private void Answer(int answer)
    {
        // Must come before HideSelf, or OnClose would see no answer and send SendLater first.
        Send(answer);
        HideSelf();
    }

    private void Send(int answer)
    {
        _hasAnswered = true;
        Escorts.SendRequest(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_SUBMIT, answer);
    }
}
