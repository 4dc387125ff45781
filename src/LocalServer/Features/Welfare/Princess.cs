/*
 * Sells blessings in cycles of half an hour that follow the clock, and draws which of them win.
 * The state lies in one Book for each world. UpdateCycle brings it up to date every second and
 * before each request, so handlers find the right cycle and phase. Purchases are added until
 * DrawWinners settles the book, and from then on awards can be collected. When the cycle changes,
 * the awards left over go out by letter and the book starts empty.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.PrincessBlessActivityState;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>
/// The princess's blessing: while its event is on, players buy blessings for twenty minutes and then collect their awards for ten. Some win
/// the great award. Awards that weren't collected are sent by letter.
/// </summary>
public sealed class Princess : IFeature
{
    private const int BuyingSeconds = 20 * 60;
    private const int CycleSeconds = BuyingSeconds + (10 * 60);
    private const int MaxBlessingsPerPlayer = 20;
    private const int PriceInGold = 10;
    private const int MaxListedWinners = 5;

    /// <summary>One in this many blessings wins the great award, and at least one in each cycle.</summary>
    private const int WinOdds = 15;

    /// <summary>Average seconds between two purchases by travellers.</summary>
    private const int TravellerIntervalSeconds = 240;

    private const string GreatAward = "Item9190005:1";
    private const string NormalAward = "CapitalCopper:400,Item2010001:2,Item1010001:2";

    private sealed class Purchase
    {
        public int Bought { get; set; }
        public int Won { get; set; }
        public bool IsTaken { get; set; }
    }

    /// <summary>The purchases of the current cycle, by player.</summary>
    private sealed class Book
    {
        /// <summary>Below 0 while the event is off.</summary>
        public long Cycle { get; set; } = -1;
        /// <summary>
        /// True once the winners are drawn. This ends the buying, allows collecting and prevents a
        /// second draw.
        /// </summary>
        public bool IsSettled { get; set; }
        public Dictionary<long, Purchase> Shares { get; set; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(static world => world.Every(TimeSpan.FromSeconds(1), () =>
        {
            Book book = UpdateCycle(world);
            // Next leaves out its upper bound, so the chosen traveller asks for one to three
            // blessings. None does so while no player is online.
            if (book is { Cycle: >= 0, IsSettled: false } && Random.Shared.Next(TravellerIntervalSeconds) == 0
                && world.Players.Any(static player => player.IsOnline)
                && world.Roles.Where(static role => role.Traveller is not null).ToArray() is { Length: > 0 } travellers)
                travellers[Random.Shared.Next(travellers.Length)].Request(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS,
                    PrincessBlessCustomC2S.PBS_C2S_APPLY_BLESS, Random.Shared.Next(1, 4));
            return true;
        }));

        void On(PrincessBlessCustomC2S message, Action<Player, Request, Book> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS, message, (player, request) =>
                handler(player, request, UpdateCycle(player.World)));
        On(PrincessBlessCustomC2S.PBS_C2S_QUERY_CONFIG, static (player, _, book) => SendConfig(player, book));
        On(PrincessBlessCustomC2S.PBS_C2S_QUERY_BLESS, static (player, _, book) => SendPurchase(player, book));
        On(PrincessBlessCustomC2S.PBS_C2S_APPLY_BLESS, static (player, request, book) => Buy(player, request.Int(), book));
        On(PrincessBlessCustomC2S.PBS_C2S_GET_REWARDS, static (player, _, book) => CollectAward(player, book));
        On(PrincessBlessCustomC2S.PBS_C2S_QUERY_BIG_REWARD_LIST, static (player, request, book) =>
        {
            // The request holds how many names to skip and then how many to take, so the two reads
            // must stay in this order.
            string[] winners = [.. WinnerNames(player.World, book)
                .Skip(Math.Max(0, request.Int()))
                .Take(Math.Clamp(request.Int(), 0, MaxListedWinners))];
            Send(player, PrincessBlessCustomS2C.PBS_S2C_BIG_REWARD_LIST, [winners.Length, .. winners]);
        });
    }

    /// <summary>Updates the cycle to the current time, however far the clock has moved.</summary>
    private static Book UpdateCycle(GameWorld world)
    {
        Book book = world.Notes<Book>();
        // A time of 5000 seconds gives cycle 2 and lies 1400 seconds into it, past the 1200 for
        // buying.
        long cycle = Events.IsOn(world, DynamicActType.DYNAMIC_ACT_TYPE_PRINCESS_BLESS) ? world.UnixTime / CycleSeconds : -1;
        if (book.Cycle != cycle)
        {
            // Does nothing if the book is already settled. If the event went off during the
            // buying, or the clock jumped past the award phase, the winners are drawn here, since
            // the letters below depend on them.
            DrawWinners(book);
            foreach (var (buyer, purchase) in book.Shares)
            {
                if (!purchase.IsTaken && world.RoleOrDeleted(buyer) is { } role)
                    Letters.Send(role, "letter_blessing", awards: AwardOf(purchase));
            }
            (book.Cycle, book.IsSettled, book.Shares) = (cycle, false, []);
            SendState(world, cycle < 0 ? PB_ACT_STATE_CLOSE : PB_ACT_STATE_APPLY);
        }
        if (cycle >= 0 && !book.IsSettled && world.UnixTime % CycleSeconds >= BuyingSeconds)
        {
            DrawWinners(book);
            SendState(world, PB_ACT_STATE_AWARD);
        }
        return book;
    }

    private static void DrawWinners(Book book)
    {
        if (book.IsSettled)
            return;
        book.IsSettled = true;
        foreach (Purchase purchase in book.Shares.Values)
            purchase.Won = Enumerable.Range(0, purchase.Bought).Count(static _ => Random.Shared.Next(WinOdds) == 0);
        // With 20 blessings in all, about one cycle in four has no winner by chance, as (14/15)^20
        // is 0.25. Then one purchase is picked by its number of blessings and wins once.
        if (book.Shares.Count > 0 && book.Shares.Values.All(static purchase => purchase.Won == 0))
            Draws.Pick([.. book.Shares.Values], static purchase => purchase.Bought).Won = 1;
    }

    /// <summary>
    /// Each blessing gives one award, great or normal: 5 bought with 2 won give two great and three
    /// normal ones. Trim removes the comma left over if one part is empty.
    /// </summary>
    private static string AwardOf(Purchase purchase) =>
        $"{Awards.Multiply(GreatAward, purchase.Won)},{Awards.Multiply(NormalAward, purchase.Bought - purchase.Won)}".Trim(',');

    /// <summary>
    /// Buyers whose role isn't found are left out, and those with the most wins come first. Three
    /// wins add ×3 to the name.
    /// </summary>
    private static IEnumerable<string> WinnerNames(GameWorld world, Book book) => from purchase in book.Shares
        where purchase.Value.Won > 0 && world.Role(purchase.Key) is not null
        orderby purchase.Value.Won descending
        select purchase.Value.Won == 1 ? world.Role(purchase.Key)!.Name : $"{world.Role(purchase.Key)!.Name} ×{purchase.Value.Won}";

    private static void Send(Player player, PrincessBlessCustomS2C message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ACT_PRINCESS_BLESS, [message, .. values]);

    private static void SendState(GameWorld world, PrincessBlessActivityState state)
    {
        foreach (Player player in world.Players)
            Send(player, PrincessBlessCustomS2C.PBS_S2C_STATE_NOTICE, state);
    }

    private static void SendConfig(Player player, Book book)
    {
        // The time left runs to the end of the current phase: 1000 seconds into a cycle, 200 are
        // left for buying, and at 1400, 400 are left for collecting.
        long elapsed = player.World.UnixTime % CycleSeconds;
        (PrincessBlessActivityState state, long remaining) = book.Cycle < 0 ? (PB_ACT_STATE_CLOSE, 0)
            : book.IsSettled ? (PB_ACT_STATE_AWARD, CycleSeconds - elapsed)
            : (PB_ACT_STATE_APPLY, BuyingSeconds - elapsed);
        Send(player, PrincessBlessCustomS2C.PBS_S2C_CONFIG_INFO, state, (int)remaining, 0, 0, book.Shares.Count,
            GreatAward, NormalAward, PriceInGold);
    }

    private static void SendPurchase(Player player, Book book)
    {
        const int Collected = 2;
        // A player without a purchase gets an empty one that isn't stored, and so sees 0 bought
        // and 20 left. Three wins are sent as 1,1,1.
        Purchase purchase = book.Shares.GetValueOrDefault(player.Uid) ?? new Purchase();
        Send(player, PrincessBlessCustomS2C.PBS_S2C_BLESS_INFO,
            purchase.Bought, MaxBlessingsPerPlayer - purchase.Bought, string.Join(',', Enumerable.Repeat(1, purchase.Won)),
            NormalAward, purchase.IsTaken ? Collected : 1);
    }

    private static void Buy(Player player, int count, Book book)
    {
        int boughtBefore = book.Shares.GetValueOrDefault(player.Uid)?.Bought ?? 0;
        // PayGold stands last, so only a valid order costs gold. An order above the limit is
        // refused as a whole: after 18 blessings, 3 more buy nothing.
        if (book is { Cycle: >= 0, IsSettled: false } && count >= 1 && count <= MaxBlessingsPerPlayer - boughtBefore
            && Purse.PayGold(player, count * PriceInGold))
        {
            // The old purchase can be replaced, since Won and IsTaken keep their defaults until
            // the book is settled.
            book.Shares[player.Uid] = new Purchase { Bought = boughtBefore + count };
            foreach (Player receiver in player.World.Players)
                Send(receiver, PrincessBlessCustomS2C.PBS_S2C_APPLY_SUCCESS, player.Nation,
                    player.Get(ObjPropDefine.PropVipLevel, 0), count, new WideStr(player.Name));
        }
        SendPurchase(player, book);
    }

    private static void CollectAward(Player player, Book book)
    {
        // If the bag can't take the award, the purchase stays uncollected. The player can try
        // again until the cycle changes, and then the award goes out by letter.
        if (!book.IsSettled || book.Shares.GetValueOrDefault(player.Uid) is not { IsTaken: false } purchase
            || !Bag.CanGive(player, AwardOf(purchase)))
            return;
        purchase.IsTaken = true;
        Bag.Give(player, AwardOf(purchase));
        SendPurchase(player, book);
    }
}
