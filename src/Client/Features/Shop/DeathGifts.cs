using Orrin.Client.App;
using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;
using DeathGift = Orrin.Client.Messages.MessageDefine.DeathGift;

namespace Orrin.Client.Features.Shop;

/// <summary>The offer of cheap potions after several deaths. It ends after a while.</summary>
public sealed class DeathGifts : RoleFeature
{
    /// <summary>In seconds. What is left of a cart shows up to three seconds after its loss, and the offer must not lie below it.</summary>
    private const float OfferDelay = 4;

    public DeathGift? deathGift { get; private set; }

    /// <summary>Raised when the remaining time has been recalculated. It is 0 after a purchase.</summary>
    public Listeners<DeathGift> Changed { get; } = new();

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_DEAD_SYSTEM, EmMsgDeadSC.EM_MSG_SC_BUY_LIMIT_GIFT_SYNC, OnMsgDeathGift);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_DEAD_SYSTEM, EmMsgDeadSC.EM_MSG_SC_BUY_LIMIT_GIFT_RSP, OnMsgBuyDeathGift);
    }

    public static void OnLogicBuyDeathGift() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_DEAD_SYSTEM, EmMsgDeadCS.EM_MSG_CS_BUY_LIMIT_GIFT_REQ);

    /// <summary>Recalculates the remaining time. The server's time may not have been known before.</summary>
    public void CorrectDeathGiftTime()
    {
        if (deathGift is not { } gift)
        {
            PlayerMainPanel.Get<GiftButtons>()?.SetDeathGiftBtnState(0);
            return;
        }
        gift.lastTime = (int)Math.Clamp(gift.endTime - UtilTools.GetUTCTime(), 0, int.MaxValue);
        PlayerMainPanel.Get<GiftButtons>()?.SetDeathGiftBtnState(gift.lastTime);
        Changed.Raise(gift);
    }

    private void OnMsgDeathGift(MessageValues message)
    {
        deathGift = new() { giftId = message.Text(), curPrice = message.Int(), prevPrice = message.Int(), endTime = message.Long() };
        deathGift.itemsList.AddRange(
            message.List(() => new PackDataViewBaseItem { itemInfo = UtilsProp.GetItemInfo(message.Text(), 0),
                stackNumber = message.Int() }));
        CorrectDeathGiftTime();

        // Only the first offer opens its window. Later ones only show their button.
        if (deathGift.lastTime <= 0 || Config.GetDeathGiftState(Role.Name))
            return;
        Config.SetDeathGiftState(Role.Name);
        TimerManager.AddDelayTimer(nameof(DeathGiftPanel), OfferDelay, _ =>
            Interruptions.Open<DeathGiftPanel>(Speech.Window, isStillTrue: () => deathGift is { lastTime: > 0 }));
    }

    private void OnMsgBuyDeathGift(MessageValues message)
    {
        var result = (EmDeadSysResult)message.Int();
        SystemText.ShowNoneSystemText(TextManager.GetUIString(result switch
        {
            EmDeadSysResult.EM_DEAD_SYS_RESULT_SUCCEED => "WelfarePanel_BuySuccessTip",
            EmDeadSysResult.EM_DEAD_SYS_RESULT_LIMIT_GIFT_EXPIRED => "DeathGift_Over",
            _ => "DeathGift_Failed",
        }), isSystem: true);
        if (result != EmDeadSysResult.EM_DEAD_SYS_RESULT_LACK_SLIVER && deathGift is not null)
            deathGift.endTime = 0;
        CorrectDeathGiftTime();
    }
}
