using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// More of what a day allows, such as fights in the arena: players buy one after the other, for a price that may grow, and only so many a
/// day. What is for sale stands in the table "TimesForSale".
/// </summary>
public sealed class MoreTimes : IFeature
{
    /// <summary>How many a role has bought today, by their kinds.</summary>
    private sealed class Bought
    {
        public Dictionary<int, int> Times { get; } = [];
    }

    public void Register(FeatureTable features) => features.OnNewDay(static player => player.Notes<Bought>().Times.Clear());

    /// <summary>Sells a kind to whoever asks for it.</summary>
    /// <param name="isOpen">Whether he can use it now; nobody pays for nothing.</param>
    /// <param name="bought">Gives him what he has paid for.</param>
    public static void Sell(FeatureTable features, ShopBuyCountType kind, Func<Player, bool> isOpen, Action<Player> bought)
        => features.On(CustomHeader.CLIENT_CUSTOMMSG_BUY_INFO, kind, (player, _) =>
        {
            if (isOpen(player) && Buy(player, kind))
                bought(player);
        });

    /// <summary>How many he has bought today.</summary>
    public static int Of(Player player, ShopBuyCountType kind) => player.Notes<Bought>().Times.GetValueOrDefault((int)kind);

    /// <summary>How many he can buy in a day.</summary>
    public static int LimitOf(Player player, ShopBuyCountType kind) => Row(player, kind) is not { } row ? 0
        : row.Limit + player.World.Tables.Get<VipRightData>().GetVipMaxTimes(row.VipRight, player.Get(ObjPropDefine.PropVipLevel, 0));

    /// <summary>What the next one costs.</summary>
    public static int PriceOf(Player player, ShopBuyCountType kind)
        => Row(player, kind) is { Prices: { Length: > 0 } prices } ? prices[Math.Min(Of(player, kind), prices.Length - 1)] : 0;

    /// <summary>Asks a player whether he wants one more; his answer is the same as if he had asked for it himself.</summary>
    public static void Offer(Player player, ShopBuyCountType kind)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_BUY_INFO, kind, PriceOf(player, kind), Of(player, kind), LimitOf(player, kind));

    /// <summary>Takes the price and counts it; false when there is none left for today, or too little in the purse.</summary>
    private static bool Buy(Player player, ShopBuyCountType kind)
    {
        if (Row(player, kind) is not { } row || Purse.Named(row.Currency) is not { } currency)
            return false;
        if (Of(player, kind) >= LimitOf(player, kind))
        {
            Refusals.Note(player, Refusals.EnoughToday);
            return false;
        }
        int price = PriceOf(player, kind);
        if (!Purse.Pay(player, currency, price))
            return false;
        player.Notes<Bought>().Times[(int)kind] = Of(player, kind) + 1;
        return true;
    }

    private static TimeForSale? Row(Player player, ShopBuyCountType kind) => player.World.Rules.Get<TimesForSale>().Find((int)kind);
}

/// <summary>What can be bought again and again, by its <see cref="ShopBuyCountType"/>.</summary>
public sealed class TimeForSale : ITemplate<int>
{
    public int Id { get; set; }

    /// <summary>How many a day. VIPs may buy more, by the row of that name in the table of their rights.</summary>
    public int Limit { get; set; }

    public string VipRight { get; set; } = "";

    /// <summary>By its name in tables; bound gold may be paid with the other as well.</summary>
    public string Currency { get; set; } = "CapitalBindGold";

    /// <summary>For the first, the second and so on. The last one holds for all that follow.</summary>
    public int[] Prices { get; set; } = [];

    public int GetKey() => Id;
}

/// <summary>What can be bought again and again, and for how much. Only the server reads this table.</summary>
public sealed class TimesForSale : TemplateDict<int, TimeForSale>;
