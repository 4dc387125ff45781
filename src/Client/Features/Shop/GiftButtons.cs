using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Shop;

/// <summary>The buttons in the main window for gifts and offers.</summary>
public sealed class GiftButtons : MainBlock
{
    private const string LimitGiftTimer = nameof(LimitGiftTimer);
    private const string DeathGiftTimer = nameof(DeathGiftTimer);

    /// <summary>The scene in which the button for the sale is hidden.</summary>
    private const int SceneWithoutSale = 403;

    /// <summary>The seconds until the sale ends.</summary>
    public int limitGiftSurplusTime { get; private set; }

    protected internal override void OnReady(CRoleObject role)
    {
        Observe(role, ObjPropDefine.OpenCharge, () => role.Get<Payments>().OnPlayerTotalPayReal());
        role.Get<Gifts>().UnseenChanged.Add(this, ShowReceived);
        ShowReceived(role.Get<Gifts>());
        Need("LimitGift").Active = limitGiftSurplusTime > 0 && CanShow("LimitGift");
        ShowChargePayBackBtnState(Payments.payRebateType != PayRebateType.NONE);
        role.Get<DeathGifts>().CorrectDeathGiftTime();
        UtilTools.CorrectionTime.Add(this, OnTimeCorrected);
    }

    private static void ShowReceived(Gifts gifts) =>
        PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState("GiftReceive", gifts.HasUnseenGifts);

    protected override void OnDestroyed()
    {
        TimerManager.Destroy(LimitGiftTimer);
        TimerManager.Destroy(DeathGiftTimer);
    }

    /// <summary>
    /// Shows the button for the first payment or the one for all payments together. Both are hidden while players can't pay with real
    /// money.
    /// </summary>
    public void SetFirstPayBtn(bool show)
    {
        bool isShopOpen = Role?.Get<Purse>().OpenCharge == true;
        Need("firstcharge").Active = isShopOpen && show;
        Need("firstcharge/redPoint").Active = Role?.Get<Payments>().HasFirstGift == true;
        Need("cumulatecharge").Active = isShopOpen && !show;
    }

    /// <summary>Shows the remaining seconds of the offer after several deaths. 0 hides the button.</summary>
    public void SetDeathGiftBtnState(int time) => ShowOffer("DeathGift", DeathGiftTimer, time, static _ => { });

    /// <summary>Shows the remaining seconds of the sale. 0 hides the button.</summary>
    public void SetLimitGiftBtnState(int time) => ShowOffer("LimitGift", LimitGiftTimer, time,
        remaining => limitGiftSurplusTime = remaining);

    /// <summary>Shows or hides the button for the rebate of gold.</summary>
    public void ShowChargePayBackBtnState(bool show) => Need("ChargePayBack").Active = show;

    private void OnTimeCorrected(long now)
    {
        Role?.Get<DeathGifts>().CorrectDeathGiftTime();
        if (limitGiftSurplusTime > 0)
            SetLimitGiftBtnState((int)Math.Clamp(Payments.saleEnd - now, 0, int.MaxValue));
    }

    private static bool CanShow(string button) => button != "LimitGift" || GameSceneManager.sceneID != SceneWithoutSale;

    private void ShowOffer(string name, string timer, int time, Action<int> setRemaining)
    {
        TimerManager.Destroy(timer);
        setRemaining(time);
        var button = Need(name);
        button.Active = time > 0 && CanShow(name);
        if (time <= 0)
            return;
        var label = Need<Text>($"{name}/time");
        TimerManager.AddTimerCount(timer, time, (remaining, _) =>
        {
            setRemaining(remaining);
            label.Content = UtilTools.ConvertSecsToHours(remaining);
            if (remaining < 1)
                button.Active = false;
        });
    }
}
