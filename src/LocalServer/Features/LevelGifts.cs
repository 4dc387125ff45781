using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features;

/// <summary>Gifts for roles of some levels, which clients offer to those who have paid for something. Who asks for one gets it.</summary>
internal sealed class LevelGifts : IFeature
{
    private const int CountColumn = 1;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Offer);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GIFT, C2S_Gift_SubMsg.C2S_BUY_GIFT, Give);
    }

    private static Record Bought(Player player) => player.Record(DataViewRecordNameDefine.LevelGiftRecordName);

    private static void Offer(Player player)
    {
        foreach (LevelGiftTpl gift in player.World.Tables.Get<LevelGiftData>().GetAll())
            Bought(player).Add(gift.GiftId, 0);
    }

    private static void Give(Player player, Request request)
    {
        if ((GiftType)request.Int() != GiftType.LevelGift || Find(player, request.Text()) is not { } gift)
            return;
        int had = Bought(player).Of(gift.GiftId, CountColumn, 0);
        if (had >= gift.LimitCount || !Bag.CanGive(player, gift.Award))
            return;
        Bag.Give(player, gift.Award);
        Bought(player).Put(gift.GiftId, had + 1);
    }

    private static LevelGiftTpl? Find(Player player, string id)
    {
        int level = player.Get(ObjPropDefine.PropLevel, 0);
        LevelGiftTpl? gift = player.World.Tables.Get<LevelGiftData>().GetAll().FirstOrDefault(gift => gift.GiftId == id);
        return gift?.MinLevel <= level && level < gift.MaxLevel ? gift : null;
    }
}
