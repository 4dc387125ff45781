using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.Features.Welfare;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Takes things, and gives others for them, as the table of exchanges says.</summary>
internal sealed class ItemExchange : IFeature
{
    /// <summary>The exchanges that are there all year.</summary>
    internal const int Always = 2;

    private const int OfNewYear = 1;

    public void Register(FeatureTable features) =>
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_ACTIVITY, CSMsgExchange.NET_MSG_CS_EXCHANGE_ITEM_REQ, (player, request) =>
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_EXCHANGE,
                SCMsgExchange.NET_MSG_SC_EXCHANGE_ITEM_RSP, Exchange(player, request.Int())));

    private static EmExchangeResult Exchange(Player player, int id)
    {
        if (player.World.Tables.Get<ExchangeData>().Find(id) is not { } row
            || (row.Type == OfNewYear && !Events.IsOn(player.World, MessageDefine.DynamicActType.DYNAMIC_ACT_TYPE_NEWYEAR)))
            return EmExchangeResult.EM_EXCHANGE_RESULT_ID_ERROR;
        if (!Bag.CanGive(player, row.Awards, row.ExchangeItems, notice: null))
            return EmExchangeResult.EM_EXCHANGE_RESULT_BAG_LACK_SPACE;
        if (Price.Pay(player, Currency.Copper, 0, row.ExchangeItems) != Payment.Done)
            return EmExchangeResult.EM_EXCHANGE_RESULT_LACK_RES;
        Bag.Give(player, row.Awards);
        return EmExchangeResult.EM_EXCHANGE_RESULT_SUCCEED;
    }
}
