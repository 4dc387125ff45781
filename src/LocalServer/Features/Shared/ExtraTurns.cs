using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// Sells extra turns of what is limited each day, such as fights in the arena. The price can rise with each purchase, and the number of
/// purchases is limited, too. The table "TimesForSale" says which turns are for sale.
/// </summary>
[SavedAs("MoreTimes")]
public sealed class ExtraTurns : IFeature
{
    /// <summary>How many extra turns a role has bought today, by kind.</summary>
    private sealed class Bought
    {
        public Dictionary<int, int> Times { get; } = [];
    }

    public void Register(FeatureTable features) => features.OnNewDay(static player => player.Notes<Bought>().Times.Clear());

    /// <summary>Lets players buy extra turns of a kind.</summary>
    /// <param name="canUse">Whether the player could use one now. Otherwise it isn't sold.</param>
    /// <param name="grant">Gives the extra turn after it was paid for.</param>
    public static void Sell(FeatureTable features, ShopBuyCountType kind, Func<Player, bool> canUse, Action<Player> grant)
        => features.On(CustomHeader.CLIENT_CUSTOMMSG_BUY_INFO, kind, (player, _) =>
        {
            if (canUse(player) && Buy(player, kind))
                grant(player);
        });

    /// <summary>How many extra turns of this kind the player has bought today.</summary>
    public static int BoughtToday(Player player, ShopBuyCountType kind) => player.Notes<Bought>().Times.GetValueOrDefault((int)kind);

    /// <summary>How many extra turns of this kind the player may buy each day.</summary>
    public static int LimitOf(Player player, ShopBuyCountType kind) => FindRow(player, kind) is not { } row ? 0
        : row.Limit + player.World.Tables.Get<VipRightData>().GetVipMaxTimes(row.VipRight, player.Get(ObjPropDefine.PropVipLevel, 0));

    /// <summary>The price of the next extra turn of this kind.</summary>
    public static int PriceOf(Player player, ShopBuyCountType kind)
        => FindRow(player, kind) is { Prices: { Length: > 0 } prices } ? prices[Math.Min(BoughtToday(player, kind), prices.Length - 1)] : 0;

    /// <summary>Asks the player whether to buy an extra turn.</summary>
    public static void Offer(Player player, ShopBuyCountType kind)
        => player.Send(CallbackDefine.SERVER_CUSTOMMSG_BUY_INFO, kind, PriceOf(player, kind), BoughtToday(player, kind),
            LimitOf(player, kind));

    private static bool Buy(Player player, ShopBuyCountType kind)
    {
        if (FindRow(player, kind) is not { } row || Purse.CurrencyNamed(row.Currency) is not { } currency)
            return false;
        if (BoughtToday(player, kind) >= LimitOf(player, kind))
        {
            Refusals.Note(player, Refusals.EnoughToday);
            return false;
        }
        int price = PriceOf(player, kind);
        if (!Purse.Pay(player, currency, price))
            return false;
        player.Notes<Bought>().Times[(int)kind] = BoughtToday(player, kind) + 1;
        return true;
    }

    private static TimeForSale? FindRow(Player player, ShopBuyCountType kind) => player.World.Rules.Get<TimesForSale>().Find((int)kind);
}

/// <summary>Extra turns of one kind that are for sale. The id is a <see cref="ShopBuyCountType"/>.</summary>
public sealed class TimeForSale : ITemplate<int>
{
    public int Id { get; set; }

    /// <summary>How many a player may buy each day. VIPs may get more.</summary>
    public int Limit { get; set; }

    /// <summary>The right that lets VIPs buy more: a name in the table of their rights.</summary>
    public string VipRight { get; set; } = "";

    /// <summary>The currency of the prices, as tables name it. Prices in bound gold can also be paid with free gold.</summary>
    public string Currency { get; set; } = "CapitalBindGold";

    /// <summary>The prices of the day's first extra turn, the second and so on. The last price also counts for all further turns.</summary>
    public int[] Prices { get; set; } = [];

    public int GetKey() => Id;
}

/// <summary>All extra turns that are for sale. Only the server reads this table.</summary>
public sealed class TimesForSale : TemplateDict<int, TimeForSale>;
