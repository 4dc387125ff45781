using Orrin.Client.Features.Activities;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Treasury;

/// <summary>The main window in the treasury, with the buttons to the exit and the auction.</summary>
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

    /// <summary>Before the auction, the button leads to a list of the items.</summary>
    private void SetInAuctionEvent(TreasuryGoods goods)
    {
        Need("Auction").Active = goods.curBorderState != EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_CLOSED;
        bool isAuction = goods.curBorderState == EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_AUCTION;
        BindButton(Need<Button>("Auction"), () =>
        {
            if (isAuction)
                UIManager.CreatePanel<BorderAuctionPanel>();
            else
                UIManager.CreatePanel<AuctionDropPanel>();
        });
        if (goods.curBorderState == EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_CLOSED)
            UIManager.HidePanel<BorderAuctionPanel>();
        if (!isAuction || goods.curAuctionDic.Count == 0)
            return;
        UIManager.HidePanel<AuctionDropPanel>();
        UIManager.CreatePanel<BorderAuctionPanel>();
    }
}

/// <summary>The button to enter the treasury while it is open, and the button to the player's won items.</summary>
public sealed class TreasuryEntry : MainBlock
{
    private const string AwardButton = "AuctionTip";
    private const string PromptId = "treasury";

    /// <summary>Longer than the treasury is ever open: the prompt is withdrawn when it closes.</summary>
    private const double PromptSeconds = 3600;

    /// <summary>Whether this class has opened the entry in the list of activities. Others use that entry as well.</summary>
    private bool _wasOpen;

    /// <summary>Whether the player has got the prompt since the treasury opened, and no scene change has withdrawn it.</summary>
    private bool _wasAsked;

    protected internal override void OnInit() => BindButton(Need<Button>("BorderAuction"), TreasuryGoods.OnLogicEnterAuction);

    protected internal override void OnReady(CRoleObject role)
    {
        var goods = role.Get<TreasuryGoods>();
        goods.StateChanged.Add(this, SetOutAuctionEvent);
        goods.Changed.Add(this, ShowAwardButton);
        ShowAwardButton(goods);
    }

    protected internal override void OnLeave()
    {
        _wasAsked &= !Interruptions.IsAsked(PromptId);
        SystemPrompt.Withdraw(PromptId);
    }

    private void ShowAwardButton(TreasuryGoods goods) =>
        Node.GetComponent<NpcButtons>()!.SetFastBtnState(AwardButton, goods.curAuctionAwardItems.Count > 0);

    private void SetOutAuctionEvent(TreasuryGoods goods)
    {
        bool isOver = !goods.IsOpen && _wasOpen;
        (_wasOpen, _wasAsked) = (goods.IsOpen, goods.IsOpen && _wasAsked);
        if (goods.IsOpen || isOver)
            goods.Role.Get<TimedActivities>().ForceUpdateTimedActivity(
                ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS, goods.IsOpen ? 1 : 0, goods.IsOpen ? TAState.Open : TAState.Close,
                onClick: goods.IsOpen ? goods.OnEnterBorderAuction : null, otherTitle: goods.IsOpen ? "BorderAuctionPanel_Title" : null);
        if (isOver)
            SystemPrompt.Withdraw(PromptId);
        if (GameSceneManager.GetSceneMode() != SceneMode.Normal || GameSceneManager.bInJailScene())
            return;
        Need("BorderAuction").Active = goods.IsOpen;
        if (!goods.IsOpen || _wasAsked)
            return;
        _wasAsked = true;
        SystemPrompt.ShowPlayerQuestion(PromptId, TextManager.GetString("BorderBattlePanel_BorderOpenTip"),
            TreasuryGoods.OnLogicEnterAuction,
            sureText: "BorderBattlePanel_Join", cancelText: "BorderBattlePanel_Leave", answerSeconds: PromptSeconds);
    }
}
