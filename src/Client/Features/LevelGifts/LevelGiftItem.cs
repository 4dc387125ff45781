/*
 * Fills a pooled row with a gift's texts, its buy button and its award cells. ShowGiftItem places
 * the cells in Content and OnClose gives them back, so the two must stay a pair.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.LevelGifts;

/// <summary>A row with a gift that can be bought.</summary>
[Layout("LevelGiftPanel/GiftItem")]
public sealed class LevelGiftItem : SubPanelLogic
{
    private const float OrderCooldownSeconds = 10;

    /// <param name="bought">How often the player has bought it.</param>
    public void ShowGiftItem(LevelGiftTpl gift, int bought)
    {
        Open();
        BindText("TitleText", TextManager.GetUIString(gift.Title));
        Need<UISprite>("GiftItemIcon").spriteName = gift.Icon;
        BindText("BuyLimitedDesc",
            UtilTools.FormatWith(TextManager.GetUIString("LevelGiftPanel_Item_Limit_Count_Tips"), bought, gift.LimitCount));
        BindText("BuyGiftBtn/Text", UtilTools.FormatWith(TextManager.GetUIString("LevelGiftPanel_Item_Price_Tips"), gift.Price));
        // The cooldown holds back repeated orders of a gift. Its ID is passed along because the
        // pool may use this row for another gift later.
        BindButton(Need<Button>("BuyGiftBtn"), () => GiftOffers.OnLogicBuyLevelGift(gift.GiftId), coolTime: OrderCooldownSeconds,
            subject: gift.GiftId);
        AwardCells.Show(Need("Content"), AwardManager.ConvertToList(gift.Award));
    }

    protected override void OnClose() => AwardCells.Recycle(Need("Content"));
}
