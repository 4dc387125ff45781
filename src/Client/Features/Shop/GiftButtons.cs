using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Shop;

/// <summary>What the player can buy or fetch. An offer whose window the game doesn't have stays out of sight.</summary>
public sealed class GiftButtons : MainBlock
{
    private const string LimitGiftTimeKey = nameof(LimitGiftTimeKey);
    private const string DeathGiftTimeKey = nameof(DeathGiftTimeKey);

    /// <summary>Nothing is sold there.</summary>
    private const int QuietScene = 403;

    /// <summary>For how many seconds the gifts for a limited time are still sold.</summary>
    public int limitGiftSurplusTime { get; private set; }

    protected internal override void OnReady(CRoleObject role)
    {
        Follow(role, ObjPropDefine.OpenCharge, () => role.Get<Payments>().OnPlayerTotalPayReal());
        role.Get<Gifts>().News.Add(this, ShowReceived);
        ShowReceived(role.Get<Gifts>());
        Need("LimitGift").Active = limitGiftSurplusTime > 0 && MayShow("LimitGift");
        ShowChargePayBackBtnState(Payments.payRebateType != PayRebateType.NONE);
        role.Get<DeathGifts>().CorrectDeathGiftTime();
        UtilTools.CorrectionTime.Add(this, OnClockMoved);
    }

    private static void ShowReceived(Gifts gifts) =>
        PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState("GiftReceive", gifts.HasNews);

    protected override void OnDestroyed()
    {
        TimerManager.Destroy(LimitGiftTimeKey);
        TimerManager.Destroy(DeathGiftTimeKey);
    }

    /// <summary>The gift for the first payment, or else those for all payments together.</summary>
    public void SetFirstPayBtn(bool show)
    {
        bool sells = Role?.Get<Purse>().OpenCharge == true;
        Need("firstcharge").Active = sells && show;
        Need("firstcharge/redPoint").Active = Role?.Get<Payments>().HasFirstGift == true;
        Need("cumulatecharge").Active = sells && !show;
    }

    /// <summary>Shows for how many seconds the gift after a defeat is on sale; hides it at 0.</summary>
    public void SetDeathGiftBtnState(int time) => Offer("DeathGift", DeathGiftTimeKey, time, static _ => { });

    /// <summary>How long gifts are still sold.</summary>
    public void SetLimitGiftBtnState(int time) => Offer("LimitGift", LimitGiftTimeKey, time, left => limitGiftSurplusTime = left);

    /// <summary>Part of what was paid comes back.</summary>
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
