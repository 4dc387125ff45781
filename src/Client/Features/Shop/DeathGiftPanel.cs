/*
 * Shows the current offer of DeathGifts with its prices, contents and countdown. The panel draws
 * the offer when the role is there and again whenever DeathGifts raises Changed, and closes if
 * there is no offer or no time left. Buying only sends a request; the result reaches DeathGifts,
 * not this panel.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using DeathGift = Orrin.Client.Messages.MessageDefine.DeathGift;

namespace Orrin.Client.Features.Shop;

/// <summary>Offers cheap potions to a player who has died often.</summary>
public sealed class DeathGiftPanel : PanelLogic
{
    /// <summary>
    /// Kept between calls of Show, and given back when the panel closes.
    /// </summary>
    private NormalItem? _giftItem;

    protected override void OnInit()
    {
        BindButton(Need<Button>("CloseBtn"), HideSelf);
        BindButton(Need<Button>("BuyGiftBtn"), Buy, coolTime: 1);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<DeathGifts>().Changed.Add(this, Show);
        if (role.Get<DeathGifts>().deathGift is { } gift)
            Show(gift);
        else
            HideSelf();
    }

    protected override void OnClose(bool forceClose)
    {
        NormalItem.Recycle(ref _giftItem);
        AwardCells.Recycle(Need("Awards/Scroll View"));
    }

    private void Show(DeathGift gift)
    {
        // DeathGifts also reports 0 after a purchase, so this closes the window then too.
        if (gift.lastTime <= 0)
        {
            HideSelf();
            return;
        }
        NormalItem.Show(ref _giftItem, Need("GiftItemIcon"),
            new() { itemInfo = AwardManager.ConvertToList(gift.giftId).FirstOrDefault()?.itemInfo });
        Need<Text>("OldPrice").Content = $"{gift.prevPrice}";
        Need<Text>("CurrentPrice/Cost").Content = $"{gift.curPrice}";
        Need("Tag").Active = gift.prevPrice > 0;
        // The check prevents a division by zero, and 100L an overflow. The division rounds down:
        // 30 instead of 90 gives 100 - 33 = 67.
        if (gift.prevPrice > 0)
            BindTextFormat(Need<Text>("Tag/discount"), "VipRight_Discount", 100 - (100L * gift.curPrice / gift.prevPrice));
        AwardCells.Show(Need("Awards/Scroll View"), gift.itemsList);
        CountDown.Start(Need<Text>("ShowBuyLimited/Time"), gift.lastTime, UtilTools.ChangeSecsToTime, HideSelf);
    }

    private void Buy()
    {
        // Too little money sends nothing, but the window closes in either case.
        if (ObjectManager.mRole is { } role && role.Get<DeathGifts>().deathGift is { } gift
            && role.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, gift.curPrice))
            DeathGifts.OnLogicBuyDeathGift();
        HideSelf();
    }
}
