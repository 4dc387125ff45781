using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Shop;

/// <summary>The buttons in the main window for gifts and offers. They are hidden if the game has no window for them.</summary>
public sealed class GiftButtons : MainBlock
{
    private const string LimitGiftTimeKey = nameof(LimitGiftTimeKey);
    private const string DeathGiftTimeKey = nameof(DeathGiftTimeKey);

    /// <summary>The scene in which no offers are shown.</summary>
    private const int QuietScene = 403;

    /// <summary>The seconds until the sale ends.</summary>
    public int limitGiftSurplusTime { get; private set; }

    protected internal override void OnReady(CRoleObject role)
    {
        Observe(role, ObjPropDefine.OpenCharge, () => role.Get<Payments>().OnPlayerTotalPayReal());
        role.Get<Gifts>().UnseenChanged.Add(this, ShowReceived);
        ShowReceived(role.Get<Gifts>());
        Need("LimitGift").Active = limitGiftSurplusTime > 0 && MayShow("LimitGift");
        ShowChargePayBackBtnState(Payments.payRebateType != PayRebateType.NONE);
        role.Get<DeathGifts>().CorrectDeathGiftTime();
        UtilTools.CorrectionTime.Add(this, OnClockMoved);
    }

    private static void ShowReceived(Gifts gifts) =>
        PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState("GiftReceive", gifts.HasUnseenGifts);

    protected override void OnDestroyed()
    {
        TimerManager.Destroy(LimitGiftTimeKey);
        TimerManager.Destroy(DeathGiftTimeKey);
    }

    /// <summary>Shows the button for the first payment or, after that, the one for all payments together.</summary>
    public void SetFirstPayBtn(bool show)
    {
        bool sells = Role?.Get<Purse>().OpenCharge == true;
        Need("firstcharge").Active = sells && show;
        Need("firstcharge/redPoint").Active = Role?.Get<Payments>().HasFirstGift == true;
        Need("cumulatecharge").Active = sells && !show;
    }

    /// <summary>Shows the remaining seconds of the offer after several deaths. 0 hides the button.</summary>
    public void SetDeathGiftBtnState(int time) => Offer("DeathGift", DeathGiftTimeKey, time, static _ => { });

    /// <summary>Shows the remaining seconds of the sale.</summary>
    public void SetLimitGiftBtnState(int time) => Offer("LimitGift", LimitGiftTimeKey, time, left => limitGiftSurplusTime = left);

    /// <summary>Shows the button for gold that is paid back.</summary>
    public void ShowChargePayBackBtnState(bool show) => Need("ChargePayBack").Active = show;

    private void OnClockMoved(long now)
    {
        Role?.Get<DeathGifts>().CorrectDeathGiftTime();
        if (limitGiftSurplusTime > 0)
            SetLimitGiftBtnState((int)Math.Clamp(Payments.saleEnd - now, 0, int.MaxValue));
    }

    private static bool MayShow(string button) => button != "LimitGift" || GameSceneManager.sceneID != QuietScene;

    private void Offer(string name, string timer, int time, Action<int> tell)
    {
        TimerManager.Destroy(timer);
        tell(time);
        var button = Need(name);
        button.Active = time > 0 && MayShow(name);
        if (time <= 0)
            return;
        var label = Need<Text>($"{name}/time");
        TimerManager.AddTimerCount(timer, time, (left, _) =>
        {
            tell(left);
            label.Content = UtilTools.ConvertSecsToHours(left);
            if (left < 1)
                button.Active = false;
        });
    }
}
