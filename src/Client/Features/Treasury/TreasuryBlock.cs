using Orrin.Client.Features.Activities;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Treasury;

/// <summary>The main window in the treasury: the way out, and its auction.</summary>
public sealed class TreasuryBlock() : ModeBlock(MainMode.BorderAuction)
{
    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        Hide(Need("BorderAuction"), Need("ride"));
        Node.GetComponent<WayOut>()!.Begin(this, leave: TreasuryGoods.OnLogicExitAuction);
        SetInAuctionEvent(role.Get<TreasuryGoods>());
        role.Get<TreasuryGoods>().StateChanged.Add(this, SetInAuctionEvent);
    }

    protected override void Exit()
    {
        Need("Auction").Active = false;
        UIManager.HidePanel<BorderAuctionPanel>();
        UIManager.HidePanel<AuctionDropPanel>();
    }

    /// <summary>Before the auction one can look at what is there.</summary>
    private void SetInAuctionEvent(TreasuryGoods goods)
    {
        Need("Auction").Active = goods.curBorderState != EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_CLOSED;
        bool sells = goods.curBorderState == EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_AUCTION;
        BindButton(Need<Button>("Auction"), () =>
        {
            if (sells)
                UIManager.CreatePanel<BorderAuctionPanel>();
            else
                UIManager.CreatePanel<AuctionDropPanel>();
        });
        if (goods.curBorderState == EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_CLOSED)
            UIManager.HidePanel<BorderAuctionPanel>();
        if (!sells || goods.curAuctionDic.Count == 0)
            return;
        UIManager.HidePanel<AuctionDropPanel>();
        UIManager.CreatePanel<BorderAuctionPanel>();
    }
}

/// <summary>Elsewhere: the way into the treasury while it is open, and what the player has won there.</summary>
public sealed class TreasuryEntry : MainBlock
{
    private const string Won = "AuctionTip";
    private const string Question = "treasury";

    /// <summary>Longer than it is ever open: the server says when it closes.</summary>
    private const double Patience = 3600;

    /// <summary>This has opened the entry in the list of activities, which others use as well.</summary>
    private bool _isOpen;

    protected internal override void OnInit() => BindButton(Need<Button>("BorderAuction"), TreasuryGoods.OnLogicEnterAuction);

    protected internal override void OnReady(CRoleObject role)
    {
        var goods = role.Get<TreasuryGoods>();
        goods.StateChanged.Add(this, SetOutAuctionEvent);
        goods.Changed.Add(this, ShowWon);
        ShowWon(goods);
    }

    protected internal override void OnLeave() => SystemPrompt.Withdraw(Question);

    private void ShowWon(TreasuryGoods goods) =>
        Node.GetComponent<NpcButtons>()!.SetFastBtnState(Won, goods.curAuctionAwardItems.Count > 0);

    private void SetOutAuctionEvent(TreasuryGoods goods)
    {
        bool isNew = goods.IsOpen && !_isOpen, isOver = !goods.IsOpen && _isOpen;
        _isOpen = goods.IsOpen;
        if (goods.IsOpen || isOver)
            goods.Role.Get<TimedActivities>().ForceUpdateTimedActivity(
                ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS, goods.IsOpen ? 1 : 0, goods.IsOpen ? TAState.Open : TAState.Close,
                onClick: goods.IsOpen ? goods.OnEnterBorderAuction : null, otherTitle: goods.IsOpen ? "BorderAuctionPanel_Title" : null);
        if (isOver)
            SystemPrompt.Withdraw(Question);
        if (GameSceneManager.GetSceneMode() != SceneMode.Normal || GameSceneManager.bInJailScene())
            return;
        Need("BorderAuction").Active = goods.IsOpen;
        if (isNew)
            SystemPrompt.AskFor(Question, TextManager.GetString("BorderBattlePanel_BorderOpenTip"), TreasuryGoods.OnLogicEnterAuction,
                sureText: "BorderBattlePanel_Join", cancelText: "BorderBattlePanel_Leave", patience: Patience);
    }
}
