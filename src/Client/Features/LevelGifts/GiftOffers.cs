using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.LevelGifts;

/// <summary>Gifts for certain levels, which are sold for real money.</summary>
public sealed class GiftOffers : RoleFeature
{
    private const int WeeklyType = 1;

    public readonly LevelGiftRecordData levelGiftRecordData = new();

    public override void OnEnter()
    {
        Mirror(levelGiftRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CHARGE_GIFT, S2C_Gift_SubMsg.S2C_BUY_GIFT, OnGiftMsg);
    }

    /// <summary>Asks to buy a gift. The server answers with the product that the player has to pay.</summary>
    public static void OnLogicBuyLevelGift(string giftId) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GIFT, C2S_Gift_SubMsg.C2S_BUY_GIFT, GiftType.LevelGift, giftId);

    /// <summary>Gifts for the role's level and VIP level: first weekly ones, then the others, each group by price.</summary>
    /// <param name="type">A value of <see cref="LevelGiftTpl.Type"/>; -1 for all.</param>
    public List<LevelGiftTpl> GetLevelGiftList(int type) =>
    [
        .. (TemplateManager.GetTemplateData<LevelGiftData>()?.GetAll() ?? [])
            .Where(gift => gift.IsFor(Role.mLevel, Role.VipLevel))
            .Where(gift => (type == -1 || gift.Type == type) && (gift.Type != WeeklyType || levelGiftRecordData.HasKey(gift.GiftId)))
            .OrderByDescending(gift => gift.Type == WeeklyType).ThenBy(gift => gift.Price),
    ];

    public int CountPurchases(LevelGiftTpl gift) => levelGiftRecordData.GetValue(gift.GiftId)?.buyNum ?? 0;

    private static void OnGiftMsg(MessageValues message)
    {
        if ((GiftType)message.Int() == GiftType.LevelGift)
            Payments.OnLogicShopOrder(message.Text());
    }
}
