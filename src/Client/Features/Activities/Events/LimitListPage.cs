using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The awards of an event that ends soon. Some have a shop beside them.</summary>
[Page(typeof(LimitActivityPanel), 1, "Event", Last = 38, Order = 5)]
public sealed class LimitListPage() : EventPage(BelongType.BELONG_TYPE_LimitActivity)
{
    private const int Ranked = (int)DynamicActType.DYNAMIC_ACT_TYPE_BATTLE_RANK;

    private ButtonGroup _awards;
    private ButtonGroup _goods;

    /// <summary>The event of the shop that the player looks at; 0 for the awards.</summary>
    private int _shop;

    /// <summary>His place, which stands for his progress in the event of the mightiest; empty until the server has told.</summary>
    private string _place = "";

    private protected override int Shown => _shop == 0 ? base.Shown : _shop;

    protected internal override bool IsThere(CRoleObject role) =>
        Number is not ((int)DynamicActType.DYNAMIC_ACT_TYPE_WISH or (int)DynamicActType.DYNAMIC_ACT_TYPE_PRINCESS_BLESS)
        && !Messages.MessageDefine.IsLimitTimeShopActivity(Number)
        && !Messages.MessageDefine.IsPlayerMainActivity(Number) && base.IsThere(role);

    protected override void OnInit()
    {
        base.OnInit();
        (_awards, _goods) = (GetButtonGroup("WorldRPBtn", "WorldRPBtn/Text"), GetButtonGroup("CampRPBtn", "CampRPBtn/Text"));
        BindButton(_awards.button, () => Turn(0), soundIndex: TabSound);
        BindButton(_goods.button, () => Turn(ObjectManager.mRole?.Get<Welfare>().ShopOf(Number) ?? 0), soundIndex: TabSound);
        BindButton("HelpBtn", static () => UIManager.CreatePanel<HelpPromotePanel>(static help => help.ShowHelp("BattleRank_HelpText")));
    }

    protected override void OnRole(CRoleObject role)
    {
        var welfare = role.Get<Welfare>();
        (_shop, _place) = (0, "");
        Need("Tabs").Active = welfare.ShopOf(Number) != 0;
        welfare.ShowActivityAwardCallBack.Add(this, ShowTime);
        welfare.RankCallBack.Add(this, ShowRankMySelf);
        base.OnRole(role);
        Mark();
        string title = Find(role)?.Title ?? "";
        BindText(_awards.text, title + TextManager.GetUIString("LimitActivitPanel_Tab01"));
        BindText(_goods.text, title + TextManager.GetUIString("LimitActivitPanel_Tab02"));
        if (Number == Ranked)
            Welfare.AskForRank(Ranked);
    }

    private protected override string ProgressOf(WelfareInfo info) => Number == Ranked ? _place : base.ProgressOf(info);

    private void Turn(int shop)
    {
        _shop = shop;
        Mark();
        if (shop == 0)
            Welfare.OnLogicRequestWelfareAwards(Number);
        else
            Welfare.AskForGoods(shop);
    }

    private void Mark() => (_awards.button!.IsChosen, _goods.button!.IsChosen) = (_shop == 0, _shop != 0);

    /// <summary>One without an end takes the place of one that has some.</summary>
    private void ShowTime(WelfareInfo info)
    {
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
        _place = own.Rank == 0
            ? TextManager.GetUIString("NoRank")
            : UtilTools.FormatWith(TextManager.GetUIString("LimitActivityPanel_Rank"), own.Rank);
        Need<Text>("totalProgress").Content = _place;
    }
}
