/*
 * Sells the fund for gold to players with a high enough VIP level, and then pays out each row of
 * its table once. Both requests work on one number of flags kept with the player: its lowest bit
 * marks the purchase, and the bits above it mark the rows already paid.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.EmFundResult;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>A fund that players buy once. It pays out gold at certain levels, more than it cost in all.</summary>
internal sealed class Funds : IFeature
{
    private const long BoughtFlag = 1;
    private const int FlagBits = 64;

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FUND, EmCSMsgFund.EM_CS_FUND_BUY, static (player, _) =>
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_FUND, EmSCMsgFund.EM_SC_FUND_BUY_RSP, Buy(player)));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FUND, EmCSMsgFund.EM_CS_FUND_DRAW, static (player, request) =>
        {
            int row = request.Int();
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_FUND, EmSCMsgFund.EM_SC_FUND_DRAW_RSP, PayOut(player, row), row);
        });
    }

    private static EmFundResult Buy(Player player)
    {
        long flags = player.Get(ObjPropDefine.PlayerFundFlag, 0L);
        if ((flags & BoughtFlag) != 0)
            return EM_FUND_RESULT_BOUNGHT;
        if (player.Get(ObjPropDefine.PropVipLevel, 0) < player.World.Constant("VipLevelFund"))
            return EM_FUND_RESULT_LACK_VIP;
        // The price is taken only after the other checks have passed, and the flag is set only if
        // the gold was really taken.
        if (!Purse.Change(player, Currency.Gold, -player.World.Constant("FundPrice")))
            return EM_FUND_RESULT_LACK_GOLD;
        player.Set(ObjPropDefine.PlayerFundFlag, flags | BoughtFlag);
        return EM_FUND_RESULT_SUCCEED;
    }

    private static EmFundResult PayOut(Player player, int id)
    {
        // The row's id picks its bit: row 3 gives 8, so flags of 1 become 9 once it is paid. Ids
        // in the table need different remainders by 64, and none of 0, since that bit marks the
        // purchase.
        long flags = player.Get(ObjPropDefine.PlayerFundFlag, 0L), bit = 1L << (id % FlagBits);
        if (player.World.Tables.Get<FundItemData>().Find(id) is not { } row)
            return EM_FUND_RESULT_PARAM_ERR;
        if ((flags & BoughtFlag) == 0)
            return EM_FUND_RESULT_NO_FUND;
        if ((flags & bit) != 0)
            return EM_FUND_RESULT_DRAW;
        if (player.Level < row.Level)
            return EM_FUND_RESULT_LACK_LEVEL;
        player.Set(ObjPropDefine.PlayerFundFlag, flags | bit);
        // Without a notice, since the client shows the amount by itself.
        Purse.Change(player, Currency.Gold, row.Gold);
        return EM_FUND_RESULT_SUCCEED;
    }
}
