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

/// <summary>The player's rank among the nine grades, what the next one asks for, and the wage of the day.</summary>
[Page(typeof(AchievementPanel), AchievementPanel.AchieveTotalTab.PeerageTab, "Deeds_Peerage", Order = 3, NodePath = "OfficerMiddle",
    RedDot = Kind.PeerageRedPointTipper)]
public sealed class PeeragePage : Page
{
    private const int RiseSound = 112;
    private const int Grades = 9;

    private CRoleObject? _role;
    private int _shown;
    private int _wage;

    private int Own => _role!.IntOf(ObjPropDefine.PropPeerageLevel, 0);

    protected internal override bool MayOpen(CRoleObject role) => role.Get<Functions>().CheckFuncActivity(FuncType.Peerage, true);

    protected override void OnInit()
    {
        BindButton("UpgradeBtn", AskToRise);
        BindButton("leftBtn", () => Show(_shown - 1));
        BindButton("rightBtn", () => Show(_shown + 1));
        BindButton("awardBtn", static () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PUBLIC_OFFICE,
            CSPublicOfficeMsg.C2S_PEERAGE_SUBMSG_RECEIVE_WAGE));
    }

    protected override void OnRole(CRoleObject role)
    {
        _role = role;
        _wage = role.IntOf(ObjPropDefine.PropDailyWageID, 0);
        role.Changes(ObjPropDefine.PropPeerageLevel).Add(this, ShowOwn);
        role.Changes(ObjPropDefine.PropHighestBattleAbility).Add(this, ShowAgain);
        role.Changes(ObjPropDefine.PropDailyWageID).Add(this, OnWage);
        role.Changes(ObjPropDefine.WageRate).Add(this, _ => ShowWage());
        role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_PUBLIC_OFFICE).Add(this, ShowAgain);
        role.Get<Offices>().Answered.Add(this, OnAnswer);
        ShowOwn(role);
    }

    protected override void OnClose() => AwardCells.Recycle(Need("itemContainer"));

    private static void ShowAnnouncement(string key) => SystemText.ShowNoneSystemText(TextManager.GetUIString(key), true);

    private void ShowAgain<T>(T news) => Show(_shown);

    private void ShowOwn(CGameObject role)
    {
        Show(Own);
        ShowWage();
    }

    /// <summary>Looks at a rank from the player's own on.</summary>
    private void Show(int level)
    {
        int highest = Peerage.rankMaxCnt - 1;
        _shown = Math.Clamp(level, Own, Math.Max(highest, Own));
        if (Peerage.GetRankClientByLv(_shown) is not { } rank)
            return;
        ShowGrades();
        Need<Text>("RankName").Content = _shown == 0
            ? TextManager.GetUIString("PearageNoOwn") ?? ""
            : Peerage.NameOf(_role!.Nation, _shown);
        string back = Peerage.GetRankBack(_role!.Nation, _shown) ?? "";
        Need("juewei_di").Active = back.Length > 0;
        Need<UISprite>("juewei_di").spriteName = back;
        Need("leftBtn").Active = _shown > Own;
        Need("rightBtn").Active = _shown < highest;
        Need<Text>("Now").Content = Grants(rank);
        var next = Peerage.GetRankClientByLv(_shown + 1);
        Need("Next").Active = Need("Needs").Active = next is not null;
        Need("maxLv").Active = next is null;
        Need("UpgradeBtn").Active = next is not null && _shown == Own;
        Need<Text>("nextRankContent").Content = next is null ? "" : Grants(next);
        Need<Text>("nextRankNeed").Content = OwnOf(_role!.Get<Purse>().moneyData.MArmyContrib, rank.Contrib);
        Need("Power").Active = rank.HighestBA > 0;
        Need<Text>("nextCostItem").Content = OwnOf(_role.maxPower, rank.HighestBA);
    }

    private static string Grants(RankClient rank) => PropManager.GetRankPropPack(rank.PropPack) is { } pack
        ? PartnerPanelLogic.AttributesOf(pack, 4, "\n") : TextManager.GetUIString("TitleNoHave") ?? "";

    private static string OwnOf(long own, long needed) =>
        $"{(own >= needed ? LabelTool.GreenString($"{own:N0}") : LabelTool.RedString($"{own:N0}"))} / {needed:N0}";

    private void ShowGrades()
    {
        int grade = Peerage.GetRankClientByLv(_shown)?.rankLevel ?? 0, own = Peerage.GetRankClientByLv(Own)?.rankLevel ?? 0;
        for (int i = 1; i <= Grades; i++)
        {
            var button = Need("Officers").GetChild(i - 1).GetComponent<Button>()!;
            var first = TemplateManager.GetTemplateData<RankClientData>()?.GetAll().FirstOrDefault(rank => rank.rankLevel == i);
            button.IsChosen = i == grade;
            button.Usable = i >= own && first is not null;
            button.Node.Find("Text")!.GetComponent<Text>()!.Content = first is null ? "" : Peerage.NameOf(_role!.Nation, first.Lv);
            BindButton(button, () => Show(first!.Lv));
        }
    }

    private void ShowWage()
    {
        Need("awardBtn").Active = _wage > 0;
        Need("awardHaveGet").Active = _wage == 0;
        BindText(Need<Text>("awardHaveGet"), Own == 0 ? "Deeds_NoWage" : "Deeds_WageTomorrow");
        AwardCells.Show(Need("itemContainer"), WageOf(_wage > 0 ? _wage : Own));
    }

    /// <summary>The rate belongs to the wage that waits; tomorrow's may be another.</summary>
    private List<PackDataViewBaseItem> WageOf(int level) => Peerage.GetRankClientByLv(level)?.awardItem.Trim(',') is { Length: > 0 } award
        ? AwardManager.ConvertToList(award, ratio: _wage > 0 ? 1 + _role!.Get<Offices>().WageRate : 1) : [];

    /// <summary>Once the server has paid it, nothing is left to take.</summary>
    private void OnWage(CGameObject role)
    {
        int left = _role!.IntOf(ObjPropDefine.PropDailyWageID, 0);
        if (_wage > 0 && left == 0)
            TaskAwardPanel.Show(WageOf(_wage), TaskAwardPanel.AwardType.rank);
        _wage = left;
        ShowWage();
    }

    private void AskToRise()
    {
        if (Peerage.GetRankClientByLv(Own) is not { } rank || Peerage.GetRankClientByLv(Own + 1) is null)
            ShowAnnouncement("Rank_Max");
        else if (_role!.Get<Purse>().moneyData.MArmyContrib < rank.Contrib)
            TellWhatIsMissing();
        else if (_role.maxPower < rank.HighestBA)
            ShowAnnouncement("MountPanel_NeedMorePower");
        else
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("rank_title"), TextManager.GetUIString("rank_server_callback_0"),
                PromptType.Style.CANCEL_OK,
                static _ => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PUBLIC_OFFICE,
                    CSPublicOfficeMsg.C2S_PEERAGE_SUBMSG_UPGRADE), owner: UIManager.GetPanelScript<AchievementPanel>());
    }

    /// <summary>Merit, and where there is more.</summary>
    private static void TellWhatIsMissing()
    {
        ShowAnnouncement("Not_EnoughCribe");
        if (UtilsProp.GetItemInfo(CurrencyInfo.All[CapitalType.CAPITAL_PUBLIC_OFFICE].Item, 0) is { } merit)
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(merit, withTip: true));
    }

    private void OnAnswer((SCPublicOfficeMsg Result, int Flag, int Number) answer)
    {
        if (answer.Result == SCPublicOfficeMsg.SC_PUBLIC_OFFICE_UPGRADE_RES_STRING_1)
            SoundControl.PlayUIAudio(RiseSound);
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
