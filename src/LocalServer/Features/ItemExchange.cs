/*
 * Answers a request to exchange items by looking up its row, checking that the exchange is
 * available and that the awards fit, taking the price and giving the awards. Each failed step
 * returns its own result code.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.Features.Welfare;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Exchanges items for others, by the table of exchanges.</summary>
internal sealed class ItemExchange : IFeature
{
    /// <summary>The type of exchanges that are always available.</summary>
    internal const int PermanentType = 2;

    private const int NewYearType = 1;

    public void Register(FeatureTable features) =>
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_ACTIVITY, CSMsgExchange.NET_MSG_CS_EXCHANGE_ITEM_REQ, (player, request) =>
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_EXCHANGE,
                SCMsgExchange.NET_MSG_SC_EXCHANGE_ITEM_RSP, Exchange(player, request.Int())));

    private static EmExchangeResult Exchange(Player player, int id)
    {
        // An unknown id and a New Year exchange outside its event get the same error.
        if (player.World.Tables.Get<ExchangeData>().Find(id) is not { } row
            || (row.Type == NewYearType && !Events.IsOn(player.World, MessageDefine.DynamicActType.DYNAMIC_ACT_TYPE_NEWYEAR)))
            return EmExchangeResult.EM_EXCHANGE_RESULT_ID_ERROR;
        // Room is checked before payment, because after Pay the player's items are gone and a full
        // bag could no longer stop the exchange.
        if (!Bag.CanGive(player, row.Awards, row.ExchangeItems, notice: null))
            return EmExchangeResult.EM_EXCHANGE_RESULT_BAG_LACK_SPACE;
        if (Price.Pay(player, Currency.Copper, 0, row.ExchangeItems) != Payment.Done)
            return EmExchangeResult.EM_EXCHANGE_RESULT_LACK_RES;
        Bag.Give(player, row.Awards);
        return EmExchangeResult.EM_EXCHANGE_RESULT_SUCCEED;
    }
}
