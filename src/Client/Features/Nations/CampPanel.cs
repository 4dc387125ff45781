/*
 * Draws the nation window from the role's data and redraws its parts when their listeners fire.
 * OnInit binds the buttons; OnRole stores the role, subscribes, draws what is already known and
 * then asks the server for the balance and the quest counts, which come back through CampValue and
 * taskInfoCallBack. _done and _total hold the last reported counts, while _taskId and _left
 * describe the running quest that the buttons act on. GotoPanel, a layer above, lists activities
 * and has a timer that must end with it.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Shop;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Tables.TaskType.Type;

namespace Orrin.Client.Features.Nations;

/// <summary>
/// The player's nation: the player's honour, the weekly quest, and the officials, who are in CampPanel.Officials.cs.
/// </summary>
public sealed partial class CampPanel : PanelLogic
{
    private const string GotoTimer = "CampPanelGoto";
    private const int TimedActivityType = 1;
    private const int EvenShare = 50;

    private CRoleObject? _role;

    /// <summary>The id of the weekly quest, and what is still missing for it.</summary>
    private int _taskId, _left;

    /// <summary>How many of this week's quests are finished, and how many there are.</summary>
    private int _done, _total;

    protected override void OnInit()
    {
        CreateRowPool<HonourRow>(Need("HonourRow"));
        BindButton("CloseBtn", HideSelf);
        BindButton("GotoBtn", ShowGoto);
        BindButton("GotoShade", CloseGoto, ButtonAniType.none);
        BindButton("GiftBtn", () =>
        {
            // The gift is read at the click, not when binding, because the role may not be set yet
            // and the gift can change while the window exists.
            if (_role?.Get<Citizenship>().Gift is { } gift)
                UIManager.CreatePanel<CampRewardPanel>(window => window.Show(gift));
        });
        BindButton("ShopBtn", () =>
        {
            HideSelf();
            ShopPanel.Show(ShopTab.SilverShop);
        });
        BindButton("CompleteBtn", () => QuestLog.OnLogicSubmitTask(_taskId));
        BindButton("NotCompleteBtn",
            () => SystemText.ShowMsgTips(UtilTools.FormatWith(TextManager.GetUIString("Need_to_Kill"), _left), PromptType.Style.OK));
        InitOfficials();
    }

    protected override void OnRole(CRoleObject role)
    {
        // Must be set before anything below, since the Show methods and the listeners read _role
        // without a null check.
        _role = role;
        role.Get<Citizenship>().CampValue.Add(this, RefreshCampRatio);
        role.Get<Citizenship>().GiftChanged.Add(this, ShowGift);
        role.Get<Purse>().moneyData.Amounts(MoneyRecordData.CapitalType.CAPITAL_CAMPVALUE).Add(this, _ => ShowHonour());
        role.Changes(ObjPropDefine.CurCampValue).Add(this, _ => ShowHonour());
        role.Changes(ObjPropDefine.PropNation).Add(this, _ => ShowNation());
        role.Get<QuestLog>().taskRecordData.Changed.Add(this, _ => ShowTask());
        role.Get<QuestLog>().taskInfoCallBack.Add(this, OnTaskInfoReceive);
        ShowNation();
        ShowGift(role.Get<Citizenship>().Gift);
        ShowHonour();
        ShowTask();
        // Comes after the listeners are added, so that the replies find them. The balance is drawn
        // only when CampValue is raised.
        RequestState();
        OpenOfficials(role);
    }

    private static void RequestState()
    {
        Citizenship.OnLogicQueryCamp();
        QuestLog.OnLogicRequestDetialInfo(QUEST_TYPE_WEEK_CAMP);
    }

    /// <summary>
    /// While GotoPanel is open, escape uses the button bound to CloseGoto and so closes only that
    /// layer, not the window.
    /// </summary>
    protected override Button? FindEscapeButton() => Need("GotoPanel").Active ? Need<Button>("GotoShade") : base.FindEscapeButton();

    protected override void OnHide()
    {
        CloseGoto();
        CloseOfficials();
    }

    protected override void OnClose(bool forceClose) => OnHide();

    private void ShowNation()
    {
        Need<Text>("NationName").Content = Citizenship.NameOf(_role!.Nation);
        Need<UISprite>("Emblem").spriteName = UtilTools.GetNationSpriteName(_role.Nation);
    }

    private void ShowGift(Citizenship.CampGift? gift) => Need("GiftBtn").Active = gift != null;

    private void ShowHonour()
    {
        BindTextFormat(Need<Text>("CampValue"), "CampPanel_CampValue", $"{_role!.IntOf(ObjPropDefine.CurCampValue, 0):N0}");
        Need<Text>("HonourNum").Content = $"{_role.Get<Purse>().moneyData.MCampValue:N0}";
    }

    /// <param name="shares">The shares of both nations in percent.</param>
    private void RefreshCampRatio(Dictionary<int, float> shares)
    {
        if (!shares.TryGetValue(1, out float first) || !shares.TryGetValue(2, out float second))
            return;
        Need<Text>("LeftShare").Content = Label(1, first);
        Need<Text>("RightShare").Content = Label(2, second);
        // The slider takes nation 1's share as a fraction, so 62.5 gives 0.625. If both shares are
        // 0, it would sit at one end, so it is put in the middle: 50 / 100 = 0.5.
        Need<Slider>("Tug").Value = (first == 0 && second == 0 ? EvenShare : first) / 100;

        string Label(int nation, float share) =>
            $"{(nation == _role!.Nation ? TextManager.GetUIString("CampPanel_Mine") : Citizenship.NameOf(nation))} {share:0.#}%";
    }

    private void ShowTask()
    {
        bool isOpen = _role!.mLevel >= GameConfigManager.GetIntVal("WeeklyCampTaskOpenLevel");
        var quests = _role.Get<QuestLog>().taskRecordData.GetTaskList(QUEST_TYPE_WEEK_CAMP);
        Need("WeekOpen").Active = quests.Count > 0;
        // Before the first report both counts are 0 and thus equal, so _total > 0 keeps that case
        // from showing as done; WeekClosed is shown instead.
        Need("WeekDone").Active = quests.Count == 0 && isOpen && _done == _total && _total > 0;
        Need("WeekClosed").Active = quests.Count == 0 && !Need("WeekDone").Active;
        Need<Text>("WeekTotal").Content = _total > 0 ? $"{_done}/{_total}" : "";
        if (quests.Count == 0)
        {
            (int reported, _taskId) = (_taskId, 0);
            // A nonzero old id means that the quest has just left the list, so balance and counts
            // are asked for again. The field is already 0 by now, so the reply, which leads back
            // to ShowTask, can't start an endless chain of requests.
            if (reported != 0)
                RequestState();
            return;
        }
        _taskId = quests[0].taskNo;
        (int now, int all) = (UtilTools.IntParse(quests[0].curProgress), UtilTools.IntParse(quests[0].totalProgress));
        // With progress 7 of 10, _left is 3, the bar stands at 0.7 and NotCompleteBtn shows. At 0
        // or below, CompleteBtn takes its place.
        _left = all - now;
        BindTextFormat(Need<Text>("WeekTarget"), "WeeklyTaskSympleDesc", now, all);
        Need<Slider>("WeekBar").Value = all > 0 ? (float)now / all : 0;
        Need("CompleteBtn").Active = _left <= 0;
        Need("NotCompleteBtn").Active = _left > 0;
        var award = HonourFor(quests[0].Template);
        Need("WeekAward").Active = award > 0;
        Need<Text>("AwardNum").Content = $"+{award}";
    }

    /// <summary>
    /// Splits the award's item list at commas into entries and at colons into key and number, so
    /// "CapitalCampvalue:200" gives 200. Without that key the result is 0, and ShowTask hides
    /// WeekAward.
    /// </summary>
    private static int HonourFor(Data.Tables.Task? quest) =>
        TemplateUtilTools.FormatKeyNumber(TemplateManager.GetTemplateData<AwardData>()?.Find(quest?.AwardID)?.ItemList ?? "", [','], [':'])
            .GetValueOrDefault("CapitalCampvalue");

    private void OnTaskInfoReceive(QuestLog.QuestCount count)
    {
        if (count.Type != QUEST_TYPE_WEEK_CAMP)
            return;
        (_done, _total) = (count.Done, count.Total);
        ShowTask();
    }

    /// <summary>
    /// Keeps only links whose activity is in both activity tables, because a row needs the activity
    /// and its ActivityType. The array is built once per opening; the timer only redraws the rows,
    /// so that buttons of timed activities can appear or vanish.
    /// </summary>
    private void ShowGoto()
    {
        (HonerLinkTpl Link, Activity Activity, bool IsTimed)[] links =
        [
            .. from link in TemplateManager.GetTemplateData<HonerLinkData>()?.GetAll() ?? []
               let activity = TemplateManager.GetTemplateData<ActivityData>()?.Find(link.ActivityId)
               let daily = TemplateManager.GetTemplateData<DailyActivityData>()?.Find(link.ActivityId)
               where activity != null && daily != null
               select (link, activity, daily.ActivityType == TimedActivityType),
        ];
        Need("GotoPanel").Active = true;
        ShowRowsFromStart<HonourRow>(Need<RecyclingList>("GotoList"), links.Length,
            (row, index) => row.Show(links[index].Link, links[index].Activity, links[index].IsTimed, () =>
            {
                CloseGoto();
                _role?.Get<DailyActivities>().OnClickActivity(links[index].Activity);
            }));
        TimerManager.AddTimerRepeat(GotoTimer, 1, _ => LoopScrollManager.RefreshData(Need<RecyclingList>("GotoList")));
    }

    private void CloseGoto()
    {
        // The timer is found by the name that ShowGoto gave it, and stops before the list it
        // refreshes is cleared.
        TimerManager.Destroy(GotoTimer);
        LoopScrollManager.Clear(Need<RecyclingList>("GotoList"));
        Need("GotoPanel").Active = false;
    }
}

/// <summary>
/// An activity that brings honour. Battles always have a button. Other activities with fixed hours only have one while they are on.
/// </summary>
[Layout("CampPanel/HonourRow")]
public sealed class HonourRow : SubPanelLogic
{
    public void Show(HonerLinkTpl link, Activity activity, bool isTimed, Action onClick)
    {
        Open();
        // An activity without fixed hours is open at once. A timed one needs IsOn to be true;
        // without a role the comparison gives false, so the row shows OpenTime instead of the
        // button.
        bool isOpen = !isTimed || ObjectManager.mRole?.Get<TimedActivities>().IsOn((ActivityKind)activity.ID) == true;
        Need<Text>("Name").Content = TextManager.GetUIString(link.Name);
        BindTextFormat(Need<Text>("Gain"), "CampPanel_HonerAdd", link.Num);
        Need<Text>("Time").Content = isOpen ? "" : TextManager.GetUIString(activity.OpenTime);
        Need("GoBtn").Active = isOpen;
        BindButton(Need<Button>("GoBtn"), onClick);
    }
}
