/*
 * Handles the part of the nation window with the officials, the king's notice and the paid
 * activities. InitOfficials binds the buttons, OpenOfficials subscribes and asks for the data, and
 * CloseOfficials stops the countdown and ends the editing. Requests go to the server through
 * Officials, and its events lead back to ShowOfficialInfo and ShowActivity. FinishBtn also serves
 * as the flag for the notice being edited. The methods that read the role need _role to be set
 * first.
 */
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Social;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.EmOfficialActivityOpenResult;

namespace Orrin.Client.Features.Nations;

// The officials, the king's notice, and the activities that officials open for gold.
public sealed partial class CampPanel
{
    /// <summary>
    /// The king gets the button to appoint or remove for offices up to this value, compared by
    /// their number.
    /// </summary>
    private const ENationOfficialType HighestAppointed = ENationOfficialType.NATION_OFFICIAL_ZhFSh;

    /// <summary>When the list of officials was last shown. Its cooldowns count from then.</summary>
    private double _listTime;

    private Officials Offices => _role!.Get<Officials>();

    private void InitOfficials()
    {
        BindButton("HelpBtn", () =>
        {
            Need<Text>("HelpText").Content = TextManager.GetUIString($"CampPanel_Help{_role!.Nation}");
            Need("HelpPanel").Active = true;
        });
        BindButton("HelpShade", () => Need("HelpPanel").Active = false, ButtonAniType.none);
        BindButton("HelpCloseBtn", () => Need("HelpPanel").Active = false);
        BindButton("AuthorityBtn", static () => UIManager.CreatePanel<CampAuthorityPanel>());
        BindButton("SelectionBtn", static () => UIManager.CreatePanel<CampSelectionPanel>());
        // Asks for the state of the activities. The part itself opens in ShowActivity, when the
        // results arrive.
        BindButton("ActivityBtn", Officials.OnLogicQueryActivity);
        BindButton("ActivityCloseBtn", () => Need("ActivityPart").Active = false);
        BindButton("EditBtn", () =>
        {
            // The cooldown is checked before editing starts, so the king does not write a notice
            // that cannot be sent.
            if (CanChangeNotice())
                Edit(true);
        });
        BindButton("FinishBtn", FinishNotice);

        // Without a change, leaving the field ends the editing.
        Need<InputField>("Notice").Ended.Add(this, text =>
        {
            // An active FinishBtn means that the notice is being edited. A changed text stays in
            // the field until FinishBtn is pressed.
            if (Need("FinishBtn").Active && text == Offices.Notice)
                Edit(false);
        });
    }

    /// <summary>
    /// Subscribes first, then shows the officials already known, and then asks for the current
    /// ones, so the window is not empty while it waits.
    /// </summary>
    private void OpenOfficials(CRoleObject role)
    {
        Offices.OfficialsChanged.Add(this, _ => ShowOfficialInfo());
        Offices.Activities.Add(this, ShowActivity);
        Offices.StateChanged.Add(this, _ => RequestOfficials());
        role.Changes(ObjPropDefine.PropNationPost).Add(this, _ => ShowButtons());
        Need("HelpPanel").Active = Need("ActivityPart").Active = false;
        ShowOfficialInfo();
        RequestOfficials();
    }

    /// <summary>Each period of the election can change the officials, the buttons and the countdown.</summary>
    private void RequestOfficials()
    {
        ShowButtons();
        ShowElectionCountdown();
        Officials.OnLogicLookupOfficial();
    }

    private void ShowElectionCountdown()
    {
        // Calls itself again when the count ends, to count towards the next time in the calendar.
        // Without a calendar no countdown starts.
        if (ElectionCalendar.Of(TemplateManager.GetTemplateData<GameConfigData>()) is { } calendar)
            CountDown.Start(Need<Text>("CountDown"), calendar.SecondsToCount(UtilTools.GetLocalDataTime()), static seconds =>
                UtilTools.FormatWith(TextManager.GetUIString("CampPanel_CountDown"), UtilTools.ChangeSecsToTime(seconds)),
                ShowElectionCountdown);
    }

    private void CloseOfficials()
    {
        CountDown.Stop(Need<Text>("CountDown"));
        // Turning FinishBtn off also drops the editing state, so the next opening shows the notice
        // afresh.
        Need("EditBtn").Active = Need("FinishBtn").Active = false;
    }

    /// <summary>
    /// Shows what the role may do now: authority for the king, activities for a role with an
    /// office, and the selection while candidates apply or are voted on.
    /// </summary>
    private void ShowButtons()
    {
        Need("AuthorityBtn").Active = Offices.IsKing;
        Need("ActivityBtn").Active = _role!.mOfficial > 0;
        Need("SelectionBtn").Active = Offices.officialState is ENationOfficialState.NATION_OFFICIAL_apply
            or ENationOfficialState.NATION_OFFICIAL_vote;
    }

    private void ShowOfficialInfo()
    {
        _listTime = World.Clock.RealTime;
        ShowButtons();

        // Keeps what the king may be writing.
        if (!Need("FinishBtn").Active || !Offices.IsKing)
            Edit(false);
        // An office missing from the list gets an empty entry that still carries its post, so that
        // it shows as vacant and Change knows which office to fill.
        foreach (var post in Officials.Posts)
            ShowOffice(post, Offices.officialDic.GetValueOrDefault(post) ?? new() { officail = post });
    }

    /// <summary>
    /// An empty name marks a vacant office. It decides the head, the name text and whether the
    /// button appoints or removes.
    /// </summary>
    private void ShowOffice(ENationOfficialType post, OfficialInfoData official)
    {
        string slot = $"Office{(int)post}";
        Need<Text>($"{slot}/Title").Content = Offices.GetOfficialName(post);
        string head = official.name.Length > 0 ? UtilTools.GetSpriteName(official.job, official.sex) : "";
        Need($"{slot}/Head/Icon").Active = head.Length > 0;
        Need<UISprite>($"{slot}/Head/Icon").spriteName = head;
        Need<Text>($"{slot}/Name").Content = official.name.Length > 0
            ? Text.Escape(official.name)
            : TextManager.GetUIString("CampPanel_Vacant");
        BindButton(Need<Button>(slot), () => ShowMenu(official), ButtonAniType.none);
        Need($"{slot}/ActBtn").Active = Offices.IsKing && post <= HighestAppointed;
        Need<Text>($"{slot}/ActBtn/Label").Content = TextManager.GetUIString(
            official.name.Length > 0 ? "CampPanel_Remove" : "CampPanel_Appoint");
        BindButton(Need<Button>($"{slot}/ActBtn"), () => Change(official));
    }

    private void ShowMenu(OfficialInfoData official)
    {
        // A vacant office and the player's own have no menu.
        if (official.name.Length == 0 || official.name == _role!.Name)
            return;
        List<SystemBtnItem> actions = [.. PlayerMenu.ForPlayer(official.name)];
        if (_role.Get<Friendships>().IsInFriendList(official.name))
            actions.Add(new(TextManager.GetUIString("FriendPanel_Title_DeleteFriend"), () => Friendships.DeleteFriend(official.name)));
        UIManager.CreatePanel<SystemBtnList>(menu => menu.Show(actions, new(official.name, 0, "", official.sex, official.job)));
    }

    /// <summary>The remaining seconds of a cooldown from the last list.</summary>
    private int SecondsLeft(long seconds) => (int)Math.Clamp(seconds - (World.Clock.RealTime - _listTime), 0, int.MaxValue);

    private void Change(OfficialInfoData official)
    {
        // The cooldown blocks both appointing and removing. With a cooldown of 3600 seconds and a
        // list shown 600 seconds ago, 3000 are left. From 3600 seconds on the result is 0 and the
        // change goes ahead.
        if (SecondsLeft(official.cd) is > 0 and var left)
            SystemText.ShowMsgTips(
                UtilTools.FormatWith(TextManager.GetUIString("CampPanel_CantAppointInCD"), UtilTools.ConvertSecsToHours(left)),
                PromptType.Style.FAILED);
        else if (official.name.Length == 0)
            UIManager.CreatePanel<CampAppointmentPanel>(window => window.Appoint(official.officail));
        else
            SystemPrompt.ShowMsgBox("SystemPrompt_UI00031",
                UtilTools.FormatWith(TextManager.GetUIString("CampPanel_RemoveTip"), Text.Escape(official.name)),
                PromptType.Style.CANCEL_OK,
                _ => Officials.OnLogicAppoint("", official.officail), owner: this);
    }

    /// <summary>
    /// Switches the notice between reading and writing, and overwrites the field either way.
    /// Reading an empty notice shows a default text for the nation, while writing starts from the
    /// real notice, so the default text does not become part of it.
    /// </summary>
    private void Edit(bool isOn)
    {
        var notice = Need<InputField>("Notice");
        if (isOn)
            notice.Text = Offices.Notice;
        else
            notice.Text = Offices.Notice.Length > 0
                ? Offices.Notice
                : TextManager.GetUIString($"CampPanel_NoticeNone1_{_role!.Nation}") ?? "";
        notice.IsReadOnly = !isOn;
        Need("EditBtn").Active = !isOn && Offices.IsKing;
        Need("FinishBtn").Active = isOn;
        if (isOn)
            notice.Focus();
    }

    /// <summary>Whether the king can change the notice now. If not, a message shows the remaining time.</summary>
    private bool CanChangeNotice()
    {
        // A positive rest is bound to left for the message below. At 0 the pattern does not match
        // and the change is allowed.
        if (SecondsLeft(Offices.NoticeCooldown) is not (> 0 and var left))
            return true;
        SystemText.ShowMsgTips(
            UtilTools.FormatWith(TextManager.GetUIString("CampPanel_CantModifyNoticeInCD"), UtilTools.ConvertSecsToHours(left)),
            PromptType.Style.FAILED);
        return false;
    }

    private void FinishNotice()
    {
        // Read before Edit(false), which puts the stored notice back into the field.
        string text = Need<InputField>("Notice").Text.Trim();
        Edit(false);
        // Checked again, because the cooldown may have changed while the king was writing.
        if (!CanChangeNotice())
            return;
        if (text.Length == 0)
            ShowFailureText("CampPanel_CantEmptyNotice");
        else
            Officials.OnLogicNotice(text);
    }

    private void ShowActivity(Dictionary<int, EmOfficialActivityOpenResult> results)
    {
        Need("ActivityPart").Active = true;
        // Takes the first two rows of the table. A row without a result is treated as GRANT, which
        // shows it as closed and leaves its button unusable.
        foreach (var row in TemplateManager.GetTemplateData<NationOfficialActivityData>()?.GetAll().Take(2) ?? [])
            SetActivityInfo(row, results.GetValueOrDefault(row.ID, EM_OFFICIAL_ACTIVITY_RESULT_GRANT));
    }

    private void SetActivityInfo(NationOfficialActivityTpl row, EmOfficialActivityOpenResult result)
    {
        string part = $"Activity{row.ID}";
        // Colours the price and nothing more. OpenActivity makes its own check of the gold.
        bool isRich = _role!.Get<Purse>().moneyData.MGold >= row.Gold;
        Need<Text>($"{part}/Name").Content = TextManager.GetUIString(row.Name);
        Need<Text>($"{part}/Desc").Content = TextManager.GetUIString(row.Desc);
        Need<Text>($"{part}/Cost/CostNum").Content = isRich ? $"{row.Gold:N0}" : LabelTool.RedString($"{row.Gold:N0}");
        // SUCCEED and GOLD have no case of their own and take the default label. They are also the
        // two results that keep the button usable, so a player short of gold can still press it
        // and be told.
        Need<Text>($"{part}/OpenBtn/Label").Content = TextManager.GetUIString(result switch
        {
            EM_OFFICIAL_ACTIVITY_RESULT_OPENED or EM_OFFICIAL_ACTIVITY_RESULT_MAX_TIMES => "CampPanel_HasOpen",
            EM_OFFICIAL_ACTIVITY_RESULT_GRANT => "CampPanel_Closed",
            EM_OFFICIAL_ACTIVITY_RESULT_NOT_TIME => "CampPanel_OutTime",
            _ => "CampPanel_Open",
        });
        var open = Need<Button>($"{part}/OpenBtn");
        open.Usable = result is EM_OFFICIAL_ACTIVITY_RESULT_SUCCEED or EM_OFFICIAL_ACTIVITY_RESULT_GOLD;
        BindButton(open, () => OpenActivity(row));
        var time = Need<Text>($"{part}/Time");
        time.Node.Active = result == EM_OFFICIAL_ACTIVITY_RESULT_NOT_TIME;
        // Counts down to the opening time and then asks for the results again, which repaints the
        // activity with its new state.
        if (time.Node.Active)
            CountDown.Start(time, LeftSeconds(row.OpenRange, UtilTools.GetLocalTotleSecond()), onEnd: Officials.OnLogicQueryActivity);
    }

    /// <summary>The seconds until a range of hours like "08:00:00-22:00:00" begins.</summary>
    /// <param name="now">Seconds since midnight.</param>
    public static int LeftSeconds(string range, int now)
    {
        const int day = 24 * 60 * 60;
        // A start that does not have three parts gives 0, so there is no waiting time.
        if (range.Split('-')[0].Split(':') is not { Length: 3 } parts)
            return 0;
        int start = (UtilTools.IntParse(parts[0]) * 3600) + (UtilTools.IntParse(parts[1]) * 60) + UtilTools.IntParse(parts[2]);
        // For a start at 08:00:00, which is 28800, a time of 07:00:00 gives 3600. At 23:00:00 the
        // start lies behind, so a day is added: 28800 - 82800 + 86400 = 32400, or nine hours.
        // Exactly at the start the result is a whole day.
        return start - now + (now < start ? 0 : day);
    }

    private void OpenActivity(NationOfficialActivityTpl row)
    {
        // The part closes whether or not the gold suffices, before the check can lead the player
        // elsewhere.
        Need("ActivityPart").Active = false;
        if (_role!.Get<Purse>().HaveEnoughMoney(MoneyRecordData.CapitalType.CAPITAL_Gold, row.Gold, jumpTo: true, showTip: true))
            Officials.OnLogicOpenActivity(row.ID);
    }
}
