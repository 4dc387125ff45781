using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shops;

/// <summary>The trading shop sells plain things for silver. Its goods come page by page.</summary>
internal sealed class Trading : IFeature
{
    private static readonly TimeSpan s_day = TimeSpan.FromDays(1);

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player => player.Record(CommerceRecordData).Clear());
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_COMMERCE_LIST, (player, request) => List(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_COMMERCE_BUY, (player, request) =>
        {
            (string id, int count) = (request.Text(), request.Int());
            EmCommerceResult result = Buy(player, id, count);
            object[] bought = result == EmCommerceResult.EM_COMMERCE_RESULT_SUCCEED ? [id, count] : [];
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, [ActivityMessage.SC_SHOP_COMMERCE_BUY_RESULT, result, .. bought]);
        });
    }

    /// <summary>Prices stay what the table says: their rate is always 0.</summary>
    private static void List(Player player, int page)
    {
        int size = Math.Max(1, player.World.Constant("CommerceItemPerPage"));
        object[][] goods = [.. player.World.Tables.Get<CommerceItemData>().GetAll().Skip(Math.Max(0, page) * size).Take(size).Select(static good => (object[])[good.ID, 0f])];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP,
            [ActivityMessage.SC_SHOP_COMMERCE_LIST_DATA, (player.World.Now + s_day).ToUnixTimeSeconds(), goods.Length, .. goods.SelectMany(static good => good)]);
    }

    private static EmCommerceResult Buy(Player player, string id, int count)
    {
        if (count <= 0 || player.World.Tables.Get<CommerceItemData>().Find(id) is not { } good)
            return EmCommerceResult.EM_COMMERCE_RESULT_INVAILD_ID;
        Record trades = player.Record(CommerceRecordData);
        int bought = trades.Of(id, 1, 0);
        if (count > good.SaleAbleNum - bought)
            return EmCommerceResult.EM_COMMERCE_RESULT_PURCHASE_OVER;
        if (!Bag.HasRoom(player, id, count))
            return EmCommerceResult.EM_COMMERCE_RESULT_BAG_FULL;
        if (!Purse.Change(player, Currency.TradeSilver, -good.ItemPrice * count))
            return EmCommerceResult.EM_COMMERCE_RESULT_LACK_MONEY;
        trades.Put(id, bought + count, 0);
        Bag.Add(player, id, count);
        return EmCommerceResult.EM_COMMERCE_RESULT_SUCCEED;
    }
}
