using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shops;

/// <summary>The mall sells rarer things for gold.</summary>
internal sealed class Mall : IFeature
{
    private const long Version = 1;
    private const int Category = 1;

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_REQUEST_PLUS_ITEM, (player, request) => List(player, request.Long()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SHOP, ActivitType.CS_SHOP_BUY_PLUS_ITEM, (player, request) => Buy(player, request.Text(), request.Int()));
    }

    /// <summary>Who knows the goods already hears only that they are still the same.</summary>
    private static void List(Player player, long known)
    {
        IReadOnlyList<MallGood> goods = player.World.Rules.Get<MallGoods>().GetAll();
        object[] list = known == Version ? [] : [1, Category, new WideStr("Materials"), goods.Count, .. goods.SelectMany(Describe)];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, [ActivityMessage.SC_SHOP_UPDATE_PLUS_ITEM, Version, .. list]);
    }

    private static object[] Describe(MallGood good) =>
    [
        good.Id, new WideStr(""), new WideStr(""), "", 0, good.Price, 0, 0, good.Daily, 1, 0, 0, Category, 0L, DateTimeOffset.MaxValue.ToUnixTimeSeconds(), 0, 0,
    ];

    private static void Buy(Player player, string id, int count)
    {
        if (count is < 1 or > 9999 || player.World.Rules.Get<MallGoods>().Find(id) is not { } good || !Bag.HasRoomAfter(player, "", id, count)
            || !Purse.PayGold(player, (long)good.Price * count))
            return;
        Bag.Add(player, id, count);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SHOP, ActivityMessage.SC_BUY_PLUS_ITEM_SUCCEED, id, count);
    }
}

/// <summary>Something for sale in the mall.</summary>
public sealed class MallGood : ITemplate<string>
{
    /// <summary>The item.</summary>
    public string Id { get; set; } = "";

    /// <summary>In gold.</summary>
    public int Price { get; set; }

    /// <summary>How many a player should buy in a day; 0 for any number.</summary>
    public int Daily { get; set; }

    public string GetKey() => Id;
}

/// <summary>What the mall sells. Only the server reads this table.</summary>
public sealed class MallGoods : TemplateDict<string, MallGood>;
