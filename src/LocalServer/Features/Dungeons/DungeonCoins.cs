using System.Globalization;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>
/// Coins that a player pays for the awards of a dungeon without entering it. They come back over time up to a limit. Further coins cost
/// gold, and their price rises with the purchases of the day.
/// </summary>
internal sealed class DungeonCoins : IFeature
{
    private static readonly TimeSpan s_checkInterval = TimeSpan.FromSeconds(20);

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.CloneCoin, LimitOf(player));
            player.Set(ObjPropDefine.CloneCoinRestoreTime, 0L);
            player.Set(ObjPropDefine.CloneCoinBuyTimes, 0);
        });
        features.OnNewDay(static player => player.Set(ObjPropDefine.CloneCoinBuyTimes, 0));
        features.OnEntering(static player =>
        {
            player.Set(ObjPropDefine.CloneCoinRestoreTime, player.World.ClampTime(player.Get(ObjPropDefine.CloneCoinRestoreTime, 0L)));
            Restore(player);
        });
        features.OnStart(static world => world.Every(s_checkInterval, () =>
        {
            foreach (Player player in world.Players)
                Restore(player);
            return true;
        }));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, MessageDefine.SecretSecondMsg.SECRET_SCENE_BUY_CLONE_COIN,
            static (player, _) =>
            {
                if (!Purse.Change(player, Currency.Gold, -PriceOf(player)))
                    return;
                CountBought(player);
                player.Set(ObjPropDefine.CloneCoin, player.Get(ObjPropDefine.CloneCoin, 0) + 1);
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, MessageDefine.SecretSecondMsg.SECRET_SCENE_BUY_CLONE_COIN, 0);
            });
    }

    /// <summary>Takes a coin, or its price in gold. False if the player has neither.</summary>
    public static bool Take(Player player)
    {
        int owned = player.Get(ObjPropDefine.CloneCoin, 0);
        if (owned > 0)
        {
            if (owned >= LimitOf(player))
                player.Set(ObjPropDefine.CloneCoinRestoreTime, player.World.UnixTime);
            player.Set(ObjPropDefine.CloneCoin, owned - 1);
            return true;
        }

        if (!Purse.PayGold(player, PriceOf(player)))
            return false;
        CountBought(player);
        return true;
    }

    private static int LimitOf(Player player) => player.World.Constant("JunLinMax")
        + player.World.Tables.Get<VipRightData>().GetVipMaxTimes("secret_coin_uplimit", player.Get(ObjPropDefine.PropVipLevel, 0));

    private static void CountBought(Player player) =>
        player.Set(ObjPropDefine.CloneCoinBuyTimes, player.Get(ObjPropDefine.CloneCoinBuyTimes, 0) + 1);

    private static int PriceOf(Player player)
    {
        string[] prices = player.World.Tables.Get<GameConfigData>().GetTemplate("SecretBuyCoin")!.Value.Split(',');
        return int.Parse(prices[Math.Min(player.Get(ObjPropDefine.CloneCoinBuyTimes, 0), prices.Length - 1)], CultureInfo.InvariantCulture);
    }

    private static void Restore(Player player)
    {
        int owned = player.Get(ObjPropDefine.CloneCoin, 0), limit = LimitOf(player),
            interval = player.World.Constant("SecretJunLinTimeDown");
        long last = player.Get(ObjPropDefine.CloneCoinRestoreTime, 0L),
            restored = interval > 0 ? (player.World.UnixTime - last) / interval : 0;
        if (restored < 1)
            return;

        // The time also moves on while the coins are full. Otherwise, a higher limit would be filled at once.
        player.Set(ObjPropDefine.CloneCoinRestoreTime, last + (restored * interval));
        if (owned < limit)
            player.Set(ObjPropDefine.CloneCoin, (int)Math.Min(limit, owned + restored));
    }
}
