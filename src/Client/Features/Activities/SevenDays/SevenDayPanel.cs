using Orrin.Client.Features.Character;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Activities;

/// <summary>The aims of each of the first seven days. What they bring in stars opens chests.</summary>
[Page(typeof(SevenDayAwardPanel), SevenDayAwardPanel.SubPanelType.SevenDay, "SevenDayPanel_Title")]
public sealed class SevenDayPanel : Page
{
    /// <summary>Who stands on the first floor has climbed none.</summary>
    private const int Floors = 10;
    private const int Waits = 1, Taken = 2;

    private NodeCopies _days = null!;
    private NodeCopies _sevenDayItemList = null!;
    private NodeCopies _chests = null!;
    private ModelUIFactory.UIModelInfo? _uiModel;
    private int _curSelectDay = 1;

    /// <summary>In which order aims stand.</summary>
    private enum AimState
    {
        Waits = 1,
        Runs = 2,
        NotOpen = 3,
        Taken = 4,
    }

    private static SevenDayData? Aims => TemplateManager.GetTemplateData<SevenDayData>();

    private static TplSevenDayAward[] Chests => [.. TemplateManager.GetTemplateData<SevenDayAwardData>()?.GetAll() ?? []];

    protected override void OnInit()
    {
        _days = new(Need("dayItem"), Need("dayItemContainer"));
        _sevenDayItemList = new(Need("sevenDayItem"), Need("prefabContainer"));
        _chests = new(Need("sevenDayAwardItem"), Need("sevenDayAwardContainer"));
    }

    protected override void OnRole(CRoleObject role)
    {
        var first = role.Get<SevenDays>();
        first.sevenDayRecordData.Changed.Add(this, _ => StateCallBack());
        role.Changes(ObjPropDefine.SevenDayObjStarNum).Add(this, _ => TotalStarsChanged());
        role.Changes(ObjPropDefine.SevenDayObjStarAward).Add(this, _ => TotalStarsChanged());
        var days = Aims?.GetTotalDayList() ?? [];
        _curSelectDay = days.Find(day => day <= role.OnCreateDay && first.sevenDayRecordData.IsHaveAawrd(day)) is > 0 and var waiting
            ? waiting : (int)Math.Clamp(role.OnCreateDay, 1, Math.Max(1, days.Count));
        StateCallBack();
        TotalStarsChanged();
        ShowPartnerInfo();
    }

    protected override void OnHide()
    {
        ModelUIFactory.GiveBack(ref _uiModel);
        foreach (var row in _sevenDayItemList.All)
            AwardCells.TakeBack(row.Find("normalItemContainer")!);
    }

    protected override void OnClose() => OnHide();

    private static AimState StateOf(TplSevenDay aim, SevenDayRecordItem reached, CRoleObject role)
        => role.OnCreateDay < aim.IndexDay
            ? AimState.NotOpen
            : reached.state switch { Waits => AimState.Waits, Taken => AimState.Taken, _ => AimState.Runs };

    private static void Go(TplSevenDay aim)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        if ((aim.FuncType != 0 && !role.Get<Functions>().CheckFuncActivity((FuncType)aim.FuncType, showTip: false))
            || (aim.FuncType == (int)FuncType.Task && role.mLevel < GameConfigManager.GetIntVal("SecretTreasureOpenLevel")))
            Tell("SystemPrompt_FuncLock");
        else
            role.Get<DailyActivities>().GoParam(aim.Param);
    }

    private void StateCallBack()
    {
        if (!IsOpened || ObjectManager.mRole is not { } role)
            return;
        var record = role.Get<SevenDays>().sevenDayRecordData;
        _days.Show(Aims?.GetTotalDayList() ?? [], (node, day) =>
        {
            node.Find("Index")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(
                TextManager.GetUIString("SevenDayIndex"), UtilTools.ConvertNumToChar(day));
            node.Find("redPoint")!.Active = role.OnCreateDay >= day && record.IsHaveAawrd(day);
            node.GetComponent<Button>()!.IsChosen = day == _curSelectDay;
            BindButton(node.GetComponent<Button>(), () =>
            {
                _curSelectDay = day;
                StateCallBack();
            });
        });
        GenerateItems(_curSelectDay, role);
    }

    private void GenerateItems(int day, CRoleObject role)
    {
        var record = role.Get<SevenDays>().sevenDayRecordData;
        bool isOver = role.Get<SevenDays>().IsOver;
        Need("dayMask").Active = role.OnCreateDay < day;
        BindTextFormat(Need<Text>("dayIndex"), "SevenDayIndexOpen", UtilTools.ConvertNumToChar(day));
        var aims = (Aims?.GetDayList(day) ?? []).Select(aim => (Aim: aim, Reached: record.GetRecordItem(aim.IndexDay, aim.Type)))
            .Select(one => (one.Aim, one.Reached, State: StateOf(one.Aim, one.Reached, role))).OrderBy(static one => one.State).ToArray();
        _sevenDayItemList.Show(aims, (row, one) =>
        {
            int unseen = one.Aim.Type == Floors ? 1 : 0;
            row.Find("completeAward")!.GetComponent<Text>()!.Content = $"{one.Aim.AwardStar}";
            BindTextFormat(row.Find("condition")!.GetComponent<Text>(), one.Aim.ConditionDes, one.Aim.Condition - unseen);
            row.Find("progress")!.GetComponent<Text>()!.Content = UtilTools.BuildConsumeStringRed(
                Math.Max(0, one.Reached.curValue - unseen), one.Aim.Condition - unseen);
            row.Find("goBtn")!.Active = one.State == AimState.Runs && !isOver && one.Aim.Param.Length > 0;
            row.Find("awardBtn")!.Active = one.State == AimState.Waits;
            row.Find("haveAward")!.Active = one.State == AimState.Taken;
            row.Find("notOpen")!.Active = one.State == AimState.NotOpen || (one.State == AimState.Runs && isOver);
            BindText(row.Find("notOpen")!.GetComponent<Text>(), isOver ? "SevenDayPanel_Over" : "SevenDayPanel_Later");
            AwardCells.Show(row.Find("normalItemContainer")!, AwardManager.ConvertToList(one.Aim.AwardItem));
            BindButton(row.Find("goBtn")!.GetComponent<Button>(), () => Go(one.Aim));
            BindButton(row.Find("awardBtn")!.GetComponent<Button>(), () => SevenDays.TakeAward(one.Aim), coolTime: 0.5f);
        });
    }

    private void TotalStarsChanged()
    {
        if (!IsOpened || ObjectManager.mRole?.Get<SevenDays>() is not { } first)
            return;
        int stars = first.SevenDayObjStarNum, most = Math.Max(1, TemplateManager.GetTemplateData<SevenDayAwardData>()?.GetMaxStars() ?? 1);
        BindText("curDegree", $"{stars}");
        Need<Slider>("Slider").Value = Math.Min(1, (float)stars / most);
        _chests.Show(Chests, (node, chest) =>
        {
            bool isReached = stars >= chest.Stars, isOpened = (first.SevenDayObjStarAward & 1 << chest.ID) != 0;
            node.Area!.AnchoredPosition =
                node.Area!.AnchoredPosition with { X = (int)Need("sevenDayAwardContainer").Area!.Width * chest.Stars / most };
            node.Find("degree")!.GetComponent<Text>()!.Content = $"{chest.Stars}";
            node.Find("icon")!.Active = isReached && !isOpened;
            node.Find("icon01")!.Active = isReached && isOpened;
            node.Find("icon02")!.Active = !isReached;
            BindButton(node.Find("icon")!.GetComponent<Button>(), () => SevenDays.OpenChest(chest), coolTime: 0.5f);
            BindButton(node.Find("icon02")!.GetComponent<Button>(), () =>
                TaskAwardPanel.Show(AwardManager.ConvertToList(chest.ItemList), TaskAwardPanel.AwardType.activity, addToHeadFlow: false));
        });
    }

    /// <summary>Somebody whom the week may bring along.</summary>
    private void ShowPartnerInfo()
    {
        string partner = GameConfigManager.GetStrVal("SevenDayPartner") ?? "";
        if (UtilsProp.GetItemInfo(partner, 0) is { } info)
            BindText("modelName", UtilsProp.GetColorName(info));
        FeaturedModel.Show("RenderTextureModel_sevenDayPanel", Need<RawImage>("modelImage"),
            GameConfigManager.GetStrVal(partner) ?? "", _uiModel, info => _uiModel = info);
    }
}
