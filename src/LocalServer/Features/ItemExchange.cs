using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features;

/// <summary>Takes things, and gives others for them, as the table of exchanges says.</summary>
internal sealed class ItemExchange : IFeature
{
    private const int Ask = 1;
    private const int Succeeded = 0;
    private const int TooFew = 1;
    private const int Unknown = 3;

    public void Register(FeatureTable features) => features.On(CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_ACTIVITY, (player, request) =>
    {
        if (request.Int() == Ask)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_EXCHANGE, Ask, Exchange(player, request.Int()));
    });

    private static int Exchange(Player player, int id)
    {
        if (player.World.Tables.Get<ExchangeData>().Find(id) is not { } row)
            return Unknown;
        var prices = Read(row.ExchangeItems);
        if (prices.Exists(price => Bag.CountOf(player, price.Id) < price.Count))
            return TooFew;
        prices.ForEach(price => Bag.TakeKind(player, price.Id, price.Count));
        Read(row.Awards).ForEach(award => Bag.Give(player, award.Id, award.Count));
        return Succeeded;
    }

    private static List<(string Id, int Count)> Read(string things)
        => [.. things.Split(',').Select(thing => thing.Split(':')).Select(parts => (parts[0], int.Parse(parts[1], CultureInfo.InvariantCulture)))];
}
