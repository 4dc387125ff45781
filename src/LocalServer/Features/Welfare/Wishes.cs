using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>A place of the wishing wheel.</summary>
public sealed class WishRule : ITemplate<int>
{
    /// <summary>From 1, clockwise.</summary>
    public int Id { get; set; }
    [ItemKey] public string Prize { get; set; } = "";

    /// <summary>0, or 1 for something good, or 2 for the best.</summary>
    public int Worth { get; set; }

    /// <summary>What weighs twice as much comes twice as often.</summary>
    public int Weight { get; set; } = 10;

    public int GetKey() => Id;
}

/// <summary>Only the server reads this table.</summary>
public sealed class WishRules : TemplateDict<int, WishRule>;

/// <summary>The wishing wheel, while its event is on: one wish a day is free, and each leaves points for the wishing well's shop.</summary>
public sealed class Wishes : IFeature
{
    /// <summary>Of one wish, in gold.</summary>
    public const int Price = 20;

    private const int Ten = 10;
    private const int Points = 10;
    private const int FreeEachDay = 1;

    private sealed class Wished
    {
        public int Free { get; set; } = FreeEachDay;
    }

    public void Register(FeatureTable features)
    {
        features.OnNewDay(static player =>
        {
            player.Notes<Wished>().Free = FreeEachDay;
            if (player.SeesOthers)
                TellInfo(player);
        });

        void On(WishC2SMsg about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_ACT_WISH, about, (player, request) =>
            {
                if (Events.IsOn(player.World, DynamicActType.DYNAMIC_ACT_TYPE_WISH))
                    answer(player, request);
                else
                    Tell(player, WishS2CMsg.WP_S2C_WISH_STATE, 0);
            });
        On(WishC2SMsg.WP_C2S_QUERY_INFO, static (player, _) => TellInfo(player));
        On(WishC2SMsg.WP_C2S_QUERY_REWARD_ITEM_LIST, static (player, _) =>
            Tell(player, WishS2CMsg.WP_S2C_REWARD_ITEM_LIST,
                [Price, Wheel(player).Count, .. Wheel(player).SelectMany(static place => (object[])[place.Prize, place.Worth, place.Id])]));
        On(WishC2SMsg.WP_C2S_BUY_WISH, static (player, request) =>
        {
            if (!Wish(player, request.Int() == 0 ? 1 : Ten))
                TellInfo(player);
        });
    }

    private static IReadOnlyList<WishRule> Wheel(Player player) => player.World.Rules.Get<WishRules>().GetAll();

    private static void Tell(Player player, WishS2CMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ACT_WISH, [about, .. values]);

    private static void TellInfo(Player player) =>
        Tell(player, WishS2CMsg.WP_S2C_WISH_INFO, player.Notes<Wished>().Free, (int)Purse.Of(player, Currency.Wish));

    private static bool Wish(Player player, int times)
    {
        Wished wished = player.Notes<Wished>();
        bool isFree = times == 1 && wished.Free > 0;
        if (Bag.PlacesLeft(player) < times || (!isFree && !Purse.Change(player, Currency.Gold, -Price * times)))
            return false;
        if (isFree)
            wished.Free--;
        string won = string.Join(',',
            Enumerable.Range(0, times).Select(_ => Draws.OneOf(Wheel(player), static place => place.Weight).Prize));
        Bag.SetAside(player, won);
        Purse.Gain(player, Points * times, Currency.Wish);
        Events.Count(player, DynamicActType.DYNAMIC_ACT_TYPE_WISH, times);
        Tell(player, WishS2CMsg.WP_S2C_WISH_RESULT, wished.Free, won, Points * times);
        return true;
    }
}
