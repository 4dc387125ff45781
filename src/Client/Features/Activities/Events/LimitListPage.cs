/*
 * Adds two buttons, for awards and goods, to the list that EventPage draws. _shop decides which
 * event's answers the base accepts, because Shown gives the page's own number while it is 0 and
 * the shop's number otherwise. A click sets _shop and then requests the data, which comes back
 * through the callbacks that OnRole subscribes. In the ranked event the progress text is the
 * player's rank, which is requested separately and kept in _rankText, so that redrawing the list
 * doesn't lose it.
 */
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The awards of a limited-time event. Some events also have a shop.</summary>
[Page(typeof(LimitActivityPanel), 1, "Event", LastNumber = 38, Order = 5)]
public sealed class LimitListPage() : EventPage(BelongType.BELONG_TYPE_LimitActivity)
{
    private const int RankedEvent = (int)DynamicActType.DYNAMIC_ACT_TYPE_BATTLE_RANK;

    private ButtonGroup _awards;
    private ButtonGroup _goods;

    /// <summary>The shop that is shown; 0 shows the awards.</summary>
    private int _shop;

    /// <summary>The progress in the ranked event: the player's rank. Empty until the server has sent it.</summary>
    private string _rankText = "";

    private protected override int Shown => _shop == 0 ? base.Shown : _shop;

    protected internal override bool IsAvailable(CRoleObject role) =>
        Number is not ((int)DynamicActType.DYNAMIC_ACT_TYPE_WISH or (int)DynamicActType.DYNAMIC_ACT_TYPE_PRINCESS_BLESS)
        && !Messages.MessageDefine.IsLimitTimeShopActivity(Number)
        && !Messages.MessageDefine.IsPlayerMainActivity(Number) && base.IsAvailable(role);

    protected override void OnInit()
    {
        base.OnInit();
        (_awards, _goods) = (GetButtonGroup("WorldRPBtn", "WorldRPBtn/Text"), GetButtonGroup("CampRPBtn", "CampRPBtn/Text"));
        BindButton(_awards.button, () => ShowTab(0), soundIndex: TabSound);
        // The shop is looked up at the click, since Number may have changed since OnInit. Without
        // a role or a shop the result is 0, which shows the awards.
        BindButton(_goods.button, () => ShowTab(ObjectManager.mRole?.Get<Welfare>().ShopOf(Number) ?? 0), soundIndex: TabSound);
        BindButton("HelpBtn", static () => UIManager.CreatePanel<HelpPromotePanel>(static help => help.ShowHelp("BattleRank_HelpText")));
    }

    protected override void OnRole(CRoleObject role)
    {
        var welfare = role.Get<Welfare>();
        (_shop, _rankText) = (0, "");
        Need("Tabs").Active = welfare.ShopOf(Number) != 0;
        welfare.ShowActivityAwardCallBack.Add(this, ShowTime);
        welfare.RankCallBack.Add(this, ShowRankMySelf);
        // The base draws an event that is already known at once, and reads Shown and ProgressOf
        // while doing so. _shop and _rankText must therefore be reset before this call, or values
        // of the tab shown earlier would be used.
        base.OnRole(role);
        MarkTab();
        string title = Find(role)?.Title ?? "";
        BindText(_awards.text, title + TextManager.GetUIString("LimitActivitPanel_Tab01"));
        BindText(_goods.text, title + TextManager.GetUIString("LimitActivitPanel_Tab02"));
        if (Number == RankedEvent)
            Welfare.RequestRank(RankedEvent);
    }

    private protected override string ProgressOf(WelfareInfo info) => Number == RankedEvent ? _rankText : base.ProgressOf(info);

    private void ShowTab(int shop)
    {
        _shop = shop;
        MarkTab();
        if (shop == 0)
            Welfare.OnLogicRequestWelfareAwards(Number);
        else
            Welfare.RequestGoods(shop);
    }

    private void MarkTab() => (_awards.button!.IsChosen, _goods.button!.IsChosen) = (_shop == 0, _shop != 0);

    /// <summary>Events without an end show no time.</summary>
    private void ShowTime(WelfareInfo info)
    {
        // Compared with Number and not with Shown, so the time is that of the page's event even
        // while its shop is listed.
        if (!IsOpened || info.ID != Number)
            return;
        var time = Need<Text>("surplusTime");
        time.Node.Active = info.closeYear != 0;
        if (time.Node.Active)
            CountDown.Start(time, info.surplusTime,
                static left => UtilTools.ChangeSecsToTime(left) + TextManager.GetUIString("LimitActivityOver"));
    }

    private void ShowRankMySelf((int Activity, int Rank) own)
    {
        if (!IsOpened || own.Activity != Number)
            return;
        _rankText = own.Rank == 0
            ? TextManager.GetUIString("NoRank")
            : UtilTools.FormatWith(TextManager.GetUIString("LimitActivityPanel_Rank"), own.Rank);
        // Written directly as well as kept, because the list may have been drawn before the rank
        // arrived.
        Need<Text>("totalProgress").Content = _rankText;
    }
}
