using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>A slot of the wishing wheel.</summary>
public sealed class WishRule : ITemplate<int>
{
    /// <summary>From 1, clockwise.</summary>
    public int Id { get; set; }
    [ItemKey] public string Prize { get; set; } = "";

    /// <summary>The prize's quality: 0 for a common one, 1 for a good one, 2 for the best.</summary>
    public int Worth { get; set; }

    /// <summary>The chance of the slot, in proportion to the others.</summary>
    public int Weight { get; set; } = 10;

    public int GetKey() => Id;
}

/// <summary>Only the server reads this table.</summary>
public sealed class WishRules : TemplateDict<int, WishRule>;

/// <summary>
/// The wishing wheel, while its event is on. One wish a day is free, and each wish earns points for the wishing well's shop.
/// </summary>
public sealed class Wishes : IFeature
{
    /// <summary>The price of one wish, in gold.</summary>
    public const int Price = 20;

    private const int MultiWishCount = 10;
    private const int PointsPerWish = 10;
    private const int FreeWishesPerDay = 1;

    private sealed class Wished
    {
        public int Free { get; set; } = FreeWishesPerDay;
    }

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player =>
        {
            player.Notes<Wished>().Free = FreeWishesPerDay;
            if (player.HasLoadedScene)
                SendInfo(player);
        });

        void On(WishC2SMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_ACT_WISH, message, (player, request) =>
            {
                if (Events.IsOn(player.World, DynamicActType.DYNAMIC_ACT_TYPE_WISH))
                    handler(player, request);
                else
                    Send(player, WishS2CMsg.WP_S2C_WISH_STATE, 0);
            });
        On(WishC2SMsg.WP_C2S_QUERY_INFO, static (player, _) => SendInfo(player));
        On(WishC2SMsg.WP_C2S_QUERY_REWARD_ITEM_LIST, static (player, _) =>
            Send(player, WishS2CMsg.WP_S2C_REWARD_ITEM_LIST,
                [Price, Wheel(player).Count, .. Wheel(player).SelectMany(static slot => (object[])[slot.Prize, slot.Worth, slot.Id])]));
        On(WishC2SMsg.WP_C2S_BUY_WISH, static (player, request) =>
        {
            if (!MakeWishes(player, request.Int() == 0 ? 1 : MultiWishCount))
                SendInfo(player);
        });
    }

    private static IReadOnlyList<WishRule> Wheel(Player player) => player.World.Rules.Get<WishRules>().GetAll();

    private static void Send(Player player, WishS2CMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ACT_WISH, [message, .. values]);

    private static void SendInfo(Player player) =>
        Send(player, WishS2CMsg.WP_S2C_WISH_INFO, player.Notes<Wished>().Free, (int)Purse.BalanceOf(player, Currency.Wish));

    private static bool MakeWishes(Player player, int times)
    {
        Wished wished = player.Notes<Wished>();
        bool isFree = times == 1 && wished.Free > 0;
        if (Bag.FreeSlotCount(player) < times || (!isFree && !Purse.Change(player, Currency.Gold, -Price * times)))
            return false;
        if (isFree)
            wished.Free--;
        string prizes = string.Join(',',
            Enumerable.Range(0, times).Select(_ => Draws.Pick(Wheel(player), static slot => slot.Weight).Prize));
        Bag.GiveToTemporaryBag(player, prizes);
        Purse.Gain(player, PointsPerWish * times, Currency.Wish);
        Events.Count(player, DynamicActType.DYNAMIC_ACT_TYPE_WISH, times);
        Send(player, WishS2CMsg.WP_S2C_WISH_RESULT, wished.Free, prizes, PointsPerWish * times);
        return true;
    }
}
