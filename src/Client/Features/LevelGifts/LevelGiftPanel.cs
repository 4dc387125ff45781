/*
 * Lists the gifts that the role can still buy. OnRole shows them once, and ShowGift runs again at
 * each change of the purchase records, taking the texts and rows anew from GiftOffers.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.LevelGifts;

/// <summary>Sells gifts for certain levels.</summary>
public sealed class LevelGiftPanel : PanelLogic
{
    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        CreateRowPool<LevelGiftItem>(Need("GiftItem"));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<GiftOffers>().levelGiftRecordData.Changed.Add(this, _ => ShowGift(role));
        ShowGift(role);
    }

    private void ShowGift(CRoleObject role)
    {
        var offers = role.Get<GiftOffers>();
        // The first gift of type 0 supplies the level range; with none, the text stays as it was.
        if (offers.GetLevelGiftList(0) is [var first, ..])
            BindText("TipsText", UtilTools.FormatWith(TextManager.GetUIString("LevelGiftPanel_TipsText"), first.MinLevel, first.MaxLevel));
        bool isOffered = offers.GetLevelGiftList(1).Count > 0;
        Need("TipsText2").Active = isOffered;
        if (isOffered)
            BindText("TipsText2", UtilTools.FormatWith(TextManager.GetUIString("LevelGiftPanel_TipsText2"),
                UtilTools.ConvertSecsToSecend(role.LongOf("LevelGiftRefreshDate"))));

        // Gifts bought up to their limit drop out: with a limit of 2, the second purchase removes
        // the row.
        var gifts = offers.GetLevelGiftList(-1).FindAll(gift => offers.CountPurchases(gift) < gift.LimitCount);
        Need("NoGifts").Active = gifts.Count == 0;
        ShowRowsFromStart<LevelGiftItem>(Need<RecyclingList>("GiftParent"), gifts.Count,
            (row, index) => row.ShowGiftItem(gifts[index], offers.CountPurchases(gifts[index])));
    }
}
