/*
 * Shows seven login awards as a row of days, with the items and the button of the chosen day
 * below. ShowActivityAward takes in the award list, and RefreshTopBtns follows later changes of
 * state; both move the choice to the next day through OnClickTopBtn. The states are not stored
 * here but read from the role's record each time, so a claim only sends a request and the view
 * changes when the record does.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Activities;

/// <summary>The awards for the first seven days on which the role is played.</summary>
[Page(typeof(SevenDayAwardPanel), SevenDayAwardPanel.SubPanelType.CycleAward, "CycleAwardPanel_Title")]
public sealed class CycleAwardPanel : Page
{
    internal const int Activity = (int)Data.Protocol.MessageDefine.DynamicActType.DYNAMIC_ACT_TYPE_LOGIN_DAY_TOTAL;
    private const int Days = 7;
    private const int MaxItems = 4;
    private const int Taken = 2, Available = 3;

    private List<WelfareAward> _awards = [];
    private ModelUIFactory.UIModelInfo? _uiModel;
    private string _shownModel = "";
    private int _curSelectDay = -1;

    protected override void OnInit()
    {
        BindButton(Need<Button>("BtnGet"), OnClickGetAwardBtn, coolTime: 0.5f);
        for (int day = 0; day < Days; day++)
        {
            // The loop variable is shared by the handlers, so each needs its own copy; otherwise a
            // click on any day would pass 7. Days count from 0 here and from 1 in the node names.
            int chosen = day;
            BindButton(Need<Button>($"Day{day + 1}"), () => OnClickTopBtn(chosen));
            Need($"Day{day + 1}").Find("Index")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(
                TextManager.GetUIString("SevenDayIndex"), day + 1);
        }
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Welfare>().ShowActivityAwardCallBack.Add(this, ShowActivityAward);
        role.Get<Welfare>().dynamicActivityRecordData.StateChangedCallBack.Add(this, _ => RefreshTopBtns());
        // Known awards are drawn at once, and the request then asks for the current state.
        if (role.Get<Welfare>().Find(Activity) is { } known)
            ShowActivityAward(known);
        Welfare.OnLogicRequestWelfareState(Activity);
    }

    protected override void OnHide()
    {
        Tween.Stop(Need<Slider>("Slider"));
        AwardCells.Recycle(Need("AwardItems"));
        // Forgetting the day and the model matters for the next opening: OnClickTopBtn skips the
        // day already chosen, and GenerateAwardList skips the model already shown.
        ModelUIFactory.DestroryUIModel(_uiModel, entire: true);
        (_uiModel, _shownModel, _curSelectDay) = (null, "", -1);
    }

    protected override void OnClose() => OnHide();

    private static int StateOf(WelfareAward award) =>
        ObjectManager.mRole?.Get<Welfare>().dynamicActivityRecordData.GetAwardState(Activity, award.ID) ?? 0;

    private void ShowActivityAward(WelfareInfo info)
    {
        // The page has nodes for exactly seven days, so a list of another length is ignored.
        if (!IsOpened || info.ID != Activity || info.awardList.Count != Days)
            return;
        _awards = info.awardList;
        Need<Slider>("Slider").Value = Progress;
        ShowMarks();
        OnClickTopBtn(Next);
    }

    /// <summary>
    /// Counts on awards being taken in order: three taken give index 3, the fourth day. With all
    /// seven taken it stays at 6.
    /// </summary>
    private int Next => Math.Min(_awards.Count(static award => StateOf(award) == Taken), Days - 1);

    /// <summary>
    /// The bar runs between the first and the last day, so there are six steps: 1 taken gives 0, 4
    /// give 0.5 and 7 give 1. With none taken the negative result is raised to 0.
    /// </summary>
    private float Progress => Math.Max(0, (_awards.Count(static award => StateOf(award) == Taken) - 1) / (Days - 1f));

    private void ShowMarks()
    {
        foreach (var (day, award) in _awards.Index())
        {
            int state = StateOf(award);
            Need($"Day{day + 1}/HadGotBg").Active = state == Taken;
            Need($"Day{day + 1}/EUI_Waits").Active = state == Available;
        }
    }

    private void RefreshTopBtns()
    {
        if (!IsOpened || _awards.Count == 0)
            return;
        Need<Slider>("Slider").TweenValue(Progress, 1);
        ShowMarks();
        OnClickTopBtn(Next);
        // OnClickTopBtn returns early if the day stays the same, as when the seventh award is
        // taken, so the button needs its own refresh.
        RefreshGetBtnState();
    }

    private void OnClickTopBtn(int day)
    {
        if (day == _curSelectDay || _awards.ElementAtOrDefault(day) is not { } award)
            return;
        _curSelectDay = day;
        for (int other = 0; other < Days; other++)
            Need($"Day{other + 1}/Selected").Active = other == day;
        BindText("Tip", TextManager.GetUIString("SevenDaysAward_AwardDesc0") + (day + 1));
        GenerateAwardList(award);
        RefreshGetBtnState();
    }

    private void GenerateAwardList(WelfareAward award)
    {
        var items = AwardManager.ConvertToList(award.awardItems, bSort: false);
        AwardCells.Show(Need("AwardItems"), items.Take(MaxItems));
        string featuredItems = GameConfigManager.GetStrVal("showModelID") ?? "";
        // Takes the last item whose id occurs in the text of the setting, also beyond the four
        // cells shown. The id is then itself the name of the setting that holds the model.
        string model = items
            .Select(static item => item.itemInfo?.strID ?? "")
            .LastOrDefault(id => id.Length > 0 && featuredItems.Contains(id, StringComparison.Ordinal)) is { } id
            ? GameConfigManager.GetStrVal(id) ?? "" : "";
        Need("Left").Active = model.Length > 0;
        Need("Plain").Active = model.Length == 0;
        if (model.Length == 0 || model == _shownModel)
            return;
        _shownModel = model;
        // The callback keeps the new model's info, which OnHide needs to destroy it.
        FeaturedModel.Show("RenderTextureModel_SevenDay", Need<RawImage>("Left"), model, _uiModel, info => _uiModel = info);
    }

    private void RefreshGetBtnState()
    {
        if (_awards.ElementAtOrDefault(_curSelectDay) is not { } award)
            return;
        int state = StateOf(award);
        Need("BtnGet").Active = state == Available;
        Need("Had").Active = state == Taken;
        Need("Day").Active = state is not (Taken or Available);
        BindTextFormat(Need<Text>("Day"), "CycleAwardPanel_AwardTips", _curSelectDay + 1);
    }

    private void OnClickGetAwardBtn()
    {
        if (_awards.ElementAtOrDefault(_curSelectDay) is { } award)
            ObjectManager.mRole?.Get<Welfare>().OnLogicRequestGetWelfareAward(Activity, award.ID);
    }
}
