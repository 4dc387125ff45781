/*
 * Shows one rank at a time, lets the player browse upwards from the own rank, and sends the
 * requests for promotion and for the daily wage. OnRole stores the role, subscribes to the values
 * on display and draws the page; later changes come back through Show and ShowWage. Requests
 * change nothing locally: a promotion is answered through Offices.Answered, and a paid wage is
 * noticed when its property drops to 0. _shownLevel is the rank being browsed, which may be above
 * OwnLevel.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Partners;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Achievements;

/// <summary>The player's rank among the nine grades, the requirements of the next one, and the wage of the day.</summary>
[Page(typeof(AchievementPanel), AchievementPanel.AchieveTotalTab.PeerageTab, "Deeds_Peerage", Order = 3, NodePath = "OfficerMiddle",
    RedDot = Kind.PeerageRedPointTipper)]
public sealed class PeeragePage : Page
{
    private const int PromotionSound = 112;
    private const int GradeCount = 9;

    private CRoleObject? _role;
    private int _shownLevel;
    /// <summary>
    /// The last seen wage ID, kept apart from the property so that OnWage can compare the old value
    /// with the new one. Above 0, it is the level whose wage can be taken.
    /// </summary>
    private int _wage;

    private int OwnLevel => _role!.IntOf(ObjPropDefine.PropPeerageLevel, 0);

    protected internal override bool MayOpen(CRoleObject role) => role.Get<Functions>().CheckFuncActivity(FuncType.Peerage, true);

    protected override void OnInit()
    {
        BindButton("UpgradeBtn", RequestPromotion);
        BindButton("leftBtn", () => Show(_shownLevel - 1));
        BindButton("rightBtn", () => Show(_shownLevel + 1));
        BindButton("awardBtn", static () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PUBLIC_OFFICE,
            CSPublicOfficeMsg.C2S_PEERAGE_SUBMSG_RECEIVE_WAGE));
    }

    protected override void OnRole(CRoleObject role)
    {
        _role = role;
        _wage = role.IntOf(ObjPropDefine.PropDailyWageID, 0);
        // A new level moves the page back to the player's own rank, whereas changes of power and
        // merit redraw the rank being browsed.
        role.Changes(ObjPropDefine.PropPeerageLevel).Add(this, ShowOwn);
        role.Changes(ObjPropDefine.PropHighestBattleAbility).Add(this, Refresh);
        role.Changes(ObjPropDefine.PropDailyWageID).Add(this, OnWage);
        role.Changes(ObjPropDefine.WageRate).Add(this, _ => ShowWage());
        role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_PUBLIC_OFFICE).Add(this, Refresh);
        role.Get<Offices>().Answered.Add(this, OnAnswer);
        ShowOwn(role);
    }

    protected override void OnClose() => AwardCells.Recycle(Need("itemContainer"));

    private static void ShowAnnouncement(string key) => SystemText.ShowNoneSystemText(TextManager.GetUIString(key), true);

    private void Refresh<T>(T changed) => Show(_shownLevel);

    private void ShowOwn(CGameObject role)
    {
        Show(OwnLevel);
        ShowWage();
    }

    /// <summary>Shows a rank. The player's own is the lowest one that can be shown.</summary>
    private void Show(int level)
    {
        // Levels start at 0, so 20 rows make 19 the highest. With own level 5, a request for 4
        // then shows 5 and one for 25 shows 19. Math.Max keeps the upper bound from falling below
        // the lower one, for which Math.Clamp would throw: an empty table gives -1 as the highest.
        int highest = Peerage.rankMaxCnt - 1;
        _shownLevel = Math.Clamp(level, OwnLevel, Math.Max(highest, OwnLevel));
        if (Peerage.GetRankClientByLv(_shownLevel) is not { } rank)
            return;
        ShowGrades();
        Need<Text>("RankName").Content = _shownLevel == 0
            ? TextManager.GetUIString("PearageNoOwn") ?? ""
            : Peerage.NameOf(_role!.Nation, _shownLevel);
        string back = Peerage.GetRankBack(_role!.Nation, _shownLevel) ?? "";
        Need("juewei_di").Active = back.Length > 0;
        Need<UISprite>("juewei_di").spriteName = back;
        Need("leftBtn").Active = _shownLevel > OwnLevel;
        Need("rightBtn").Active = _shownLevel < highest;
        Need<Text>("Now").Content = DescribeAttributes(rank);
        var next = Peerage.GetRankClientByLv(_shownLevel + 1);
        Need("Next").Active = Need("Needs").Active = next is not null;
        Need("maxLv").Active = next is null;
        // Promotion is offered only on the player's own rank, since the request names no level.
        Need("UpgradeBtn").Active = next is not null && _shownLevel == OwnLevel;
        Need<Text>("nextRankContent").Content = next is null ? "" : DescribeAttributes(next);
        // The requirements come from the shown rank's row, not from the next one: each row states
        // what it takes to leave that rank.
        Need<Text>("nextRankNeed").Content = FormatProgress(_role!.Get<Purse>().moneyData.MArmyContrib, rank.Contrib);
        Need("Power").Active = rank.HighestBA > 0;
        Need<Text>("nextCostItem").Content = FormatProgress(_role.maxPower, rank.HighestBA);
    }

    private static string DescribeAttributes(RankClient rank) => PropManager.GetRankPropPack(rank.PropPack) is { } pack
        ? PartnerPanelLogic.AttributesOf(pack, 4, "\n") : TextManager.GetUIString("TitleNoHave") ?? "";

    /// <summary>
    /// Reaching the needed value counts as met: 200 of 200 is green, 180 of 200 is red.
    /// </summary>
    private static string FormatProgress(long value, long needed) =>
        $"{(value >= needed ? LabelTool.GreenString($"{value:N0}") : LabelTool.RedString($"{value:N0}"))} / {needed:N0}";

    private void ShowGrades()
    {
        // Grades run from 1 and the buttons from child 0, so Officers needs at least nine children
        // with a Button. A missing rank counts as grade 0, which marks no button.
        int grade = Peerage.GetRankClientByLv(_shownLevel)?.rankLevel ?? 0, ownGrade = Peerage.GetRankClientByLv(OwnLevel)?.rankLevel ?? 0;
        for (int i = 1; i <= GradeCount; i++)
        {
            var button = Need("Officers").GetChild(i - 1).GetComponent<Button>()!;
            var first = TemplateManager.GetTemplateData<RankClientData>()?.GetAll().FirstOrDefault(rank => rank.rankLevel == i);
            button.IsChosen = i == grade;
            // Grades below the player's own can't be chosen, nor can those without a rank. This
            // also protects the handler below, which relies on first not being null.
            button.Usable = i >= ownGrade && first is not null;
            button.Node.Find("Text")!.GetComponent<Text>()!.Content = first is null ? "" : Peerage.NameOf(_role!.Nation, first.Lv);
            // The variable first belongs to one pass of the loop, so each handler keeps its own
            // rank; i would be shared by them all. If a grade covers levels 4 to 6 and the player
            // has 5, its button asks for 4 and Show raises that to 5.
            BindButton(button, () => Show(first!.Lv));
        }
    }

    private void ShowWage()
    {
        Need("awardBtn").Active = _wage > 0;
        Need("awardHaveGet").Active = _wage == 0;
        BindText(Need<Text>("awardHaveGet"), OwnLevel == 0 ? "Deeds_NoWage" : "Deeds_WageTomorrow");
        // A waiting wage is shown for the level stored in _wage, which can differ from the current
        // one. Otherwise the wage of the own level is shown as a preview.
        AwardCells.Show(Need("itemContainer"), WageOf(_wage > 0 ? _wage : OwnLevel));
    }

    /// <summary>The wage of a rank. The bonus is only added to a wage that can be taken now, since it may be different tomorrow.</summary>
    private List<PackDataViewBaseItem> WageOf(int level) => Peerage.GetRankClientByLv(level)?.awardItem.Trim(',') is { Length: > 0 } award
        ? AwardManager.ConvertToList(award, ratio: _wage > 0 ? 1 + _role!.Get<Offices>().WageRate : 1) : [];

    /// <summary>When the server has paid the wage, this property becomes 0.</summary>
    private void OnWage(CGameObject role)
    {
        int wage = _role!.IntOf(ObjPropDefine.PropDailyWageID, 0);
        // This must run before _wage is overwritten, because WageOf also reads the field to decide
        // on the bonus. When the value goes from 5 to 0 with a WageRate of 0.2, the award shown is
        // that of level 5 with a ratio of 1.2.
        if (_wage > 0 && wage == 0)
            TaskAwardPanel.Show(WageOf(_wage), TaskAwardPanel.AwardType.rank);
        _wage = wage;
        ShowWage();
    }

    private void RequestPromotion()
    {
        // The first unmet condition decides the message: no higher rank, then merit, then power.
        // The request itself is sent only from the callback of the message box.
        if (Peerage.GetRankClientByLv(OwnLevel) is not { } rank || Peerage.GetRankClientByLv(OwnLevel + 1) is null)
            ShowAnnouncement("Rank_Max");
        else if (_role!.Get<Purse>().moneyData.MArmyContrib < rank.Contrib)
            ShowMissingMerit();
        else if (_role.maxPower < rank.HighestBA)
            ShowAnnouncement("MountPanel_NeedMorePower");
        else
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("rank_title"), TextManager.GetUIString("rank_server_callback_0"),
                PromptType.Style.CANCEL_OK,
                static _ => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PUBLIC_OFFICE,
                    CSPublicOfficeMsg.C2S_PEERAGE_SUBMSG_UPGRADE), owner: UIManager.GetPanelScript<AchievementPanel>());
    }

    /// <summary>Tells the player that merit is missing, and shows where to get it.</summary>
    private static void ShowMissingMerit()
    {
        ShowAnnouncement("Not_EnoughCribe");
        if (UtilsProp.GetItemInfo(CurrencyInfo.All[CapitalType.CAPITAL_PUBLIC_OFFICE].Item, 0) is { } merit)
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(merit, withTip: true));
    }

    private void OnAnswer((SCPublicOfficeMsg Result, int Flag, int Number) answer)
    {
        if (answer.Result == SCPublicOfficeMsg.SC_PUBLIC_OFFICE_UPGRADE_RES_STRING_1)
            SoundControl.PlayUIAudio(PromotionSound);
        // Flag and Number are 0 when the message leaves them out. (MAX, 1, 3) puts 3 into the
        // first text, while MAX with flag 0 falls through to the default text below.
        if (answer is (SCPublicOfficeMsg.SC_PUBLIC_OFFICE_MAX, not 0, var holders))
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("rank_server_prompt2"), holders), true);
        else
            ShowAnnouncement(answer.Result switch
            {
                SCPublicOfficeMsg.SC_PUBLIC_OFFICE_UPGRADE_RES_STRING_1 => "rank_server_callback_1",
                SCPublicOfficeMsg.SC_PUBLIC_OFFICE_UPGRADE_RES_STRING_2 => "MountPanel_NeedMorePower",
                SCPublicOfficeMsg.SC_PUBLIC_OFFICE_UPGRADE_RES_STRING_3 => "rank_server_callback_3",
                _ => "rank_server_prompt1",
            });
    }
}
