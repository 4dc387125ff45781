using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.PrincessBlessActivityState;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>
/// The princess's blessing, while its event is on: for twenty minutes players buy blessings, and for ten they collect what has come of
/// them. Some win the great award. What nobody has collected by then comes as a letter.
/// </summary>
public sealed class Princess : IFeature
{
    private const int Buying = 20 * 60;
    private const int Cycle = Buying + (10 * 60);
    private const int Most = 20;
    private const int Price = 10;
    private const int LongestList = 5;

    /// <summary>One blessing in so many wins, and at least one of all.</summary>
    private const int Odds = 15;

    /// <summary>So many seconds pass on average until a traveller buys.</summary>
    private const int Rarity = 240;

    private const string Great = "Item9190005:1";
    private const string Usual = "CapitalCopper:400,Item2010001:2,Item1010001:2";

    private sealed class Share
    {
        public int Bought { get; set; }
        public int Won { get; set; }
        public bool IsTaken { get; set; }
    }

    /// <summary>Who takes part in the cycle that goes on.</summary>
    private sealed class Book
    {
        /// <summary>Below 0 while there is none.</summary>
        public long Cycle { get; set; } = -1;
        public bool IsSettled { get; set; }
        public Dictionary<long, Share> Shares { get; set; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(static world => world.Every(TimeSpan.FromSeconds(1), () =>
        {
            Book book = GoOn(world);
            if (book is { Cycle: >= 0, IsSettled: false } && Random.Shared.Next(Rarity) == 0
                && world.Players.Any(static player => player.IsPlayed)
                && world.Roles.Where(static role => role.Traveller is not null).ToArray() is { Length: > 0 } travellers)
                travellers[Random.Shared.Next(travellers.Length)].Ask(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS,
                    PrincessBlessCustomC2S.PBS_C2S_APPLY_BLESS, Random.Shared.Next(1, 4));
            return true;
        }));

        void On(PrincessBlessCustomC2S about, Action<Player, Request, Book> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_ACT_PRINCESS_BLESS, about, (player, request) =>
                answer(player, request, GoOn(player.World)));
        On(PrincessBlessCustomC2S.PBS_C2S_QUERY_CONFIG, static (player, _, book) => TellRules(player, book));
        On(PrincessBlessCustomC2S.PBS_C2S_QUERY_BLESS, static (player, _, book) => TellShare(player, book));
        On(PrincessBlessCustomC2S.PBS_C2S_APPLY_BLESS, static (player, request, book) => Buy(player, request.Int(), book));
        On(PrincessBlessCustomC2S.PBS_C2S_GET_REWARDS, static (player, _, book) => Collect(player, book));
        On(PrincessBlessCustomC2S.PBS_C2S_QUERY_BIG_REWARD_LIST, static (player, request, book) =>
        {
            string[] winners = [.. Winners(player.World, book)
                .Skip(Math.Max(0, request.Int()))
                .Take(Math.Clamp(request.Int(), 0, LongestList))];
            Tell(player, PrincessBlessCustomS2C.PBS_S2C_BIG_REWARD_LIST, [winners.Length, .. winners]);
        });
    }

    /// <summary>Brings the cycle to the present moment, however far the clock has moved meanwhile.</summary>
    private static Book GoOn(GameWorld world)
    {
        Book book = world.Notes<Book>();
        long cycle = Events.IsOn(world, DynamicActType.DYNAMIC_ACT_TYPE_PRINCESS_BLESS) ? world.Seconds / Cycle : -1;
        if (book.Cycle != cycle)
        {
            Settle(book);
            foreach (var (buyer, share) in book.Shares)
            {
                if (!share.IsTaken && world.RoleOrDeleted(buyer) is { } role)
                    Letters.Send(role, "letter_blessing", awards: AwardOf(share));
            }
            (book.Cycle, book.IsSettled, book.Shares) = (cycle, false, []);
            Announce(world, cycle < 0 ? PB_ACT_STATE_CLOSE : PB_ACT_STATE_APPLY);
        }
        if (cycle >= 0 && !book.IsSettled && world.Seconds % Cycle >= Buying)
        {
            Settle(book);
            Announce(world, PB_ACT_STATE_AWARD);
        }
        return book;
    }

    private static void Settle(Book book)
    {
        if (book.IsSettled)
            return;
        book.IsSettled = true;
        foreach (Share share in book.Shares.Values)
            share.Won = Enumerable.Range(0, share.Bought).Count(static _ => Random.Shared.Next(Odds) == 0);
        if (book.Shares.Count > 0 && book.Shares.Values.All(static share => share.Won == 0))
            Draws.OneOf([.. book.Shares.Values], static share => share.Bought).Won = 1;
    }

    private static string AwardOf(Share share) =>
        $"{Awards.Times(Great, share.Won)},{Awards.Times(Usual, share.Bought - share.Won)}".Trim(',');

    private static IEnumerable<string> Winners(GameWorld world, Book book) => from share in book.Shares
        where share.Value.Won > 0 && world.Role(share.Key) is not null
        orderby share.Value.Won descending
        select share.Value.Won == 1 ? world.Role(share.Key)!.Name : $"{world.Role(share.Key)!.Name} ×{share.Value.Won}";

    private static void Tell(Player player, PrincessBlessCustomS2C about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ACT_PRINCESS_BLESS, [about, .. values]);

    private static void Announce(GameWorld world, PrincessBlessActivityState state)
    {
        foreach (Player player in world.Players)
            Tell(player, PrincessBlessCustomS2C.PBS_S2C_STATE_NOTICE, state);
    }

    private static void TellRules(Player player, Book book)
    {
        long passed = player.World.Seconds % Cycle;
        (PrincessBlessActivityState state, long left) = book.Cycle < 0 ? (PB_ACT_STATE_CLOSE, 0)
            : book.IsSettled ? (PB_ACT_STATE_AWARD, Cycle - passed)
            : (PB_ACT_STATE_APPLY, Buying - passed);
        Tell(player, PrincessBlessCustomS2C.PBS_S2C_CONFIG_INFO, state, (int)left, 0, 0, book.Shares.Count, Great, Usual, Price);
    }

    private static void TellShare(Player player, Book book)
    {
        const int Collected = 2;
        Share share = book.Shares.GetValueOrDefault(player.Uid) ?? new Share();
        Tell(player, PrincessBlessCustomS2C.PBS_S2C_BLESS_INFO,
            share.Bought, Most - share.Bought, string.Join(',', Enumerable.Repeat(1, share.Won)), Usual, share.IsTaken ? Collected : 1);
    }

    private static void Buy(Player player, int count, Book book)
    {
        int had = book.Shares.GetValueOrDefault(player.Uid)?.Bought ?? 0;
        if (book is { Cycle: >= 0, IsSettled: false } && count >= 1 && count <= Most - had && Purse.PayGold(player, count * Price))
        {
            book.Shares[player.Uid] = new Share { Bought = had + count };
            foreach (Player other in player.World.Players)
                Tell(other, PrincessBlessCustomS2C.PBS_S2C_APPLY_SUCCESS, player.Nation,
                    player.Get(ObjPropDefine.PropVipLevel, 0), count, new WideStr(player.Name));
        }
        TellShare(player, book);
    }

    private static void Collect(Player player, Book book)
    {
        if (!book.IsSettled || book.Shares.GetValueOrDefault(player.Uid) is not { IsTaken: false } share
            || !Bag.CanGive(player, AwardOf(share)))
            return;
        share.IsTaken = true;
        Bag.Give(player, AwardOf(share));
        TellShare(player, book);
    }
}
