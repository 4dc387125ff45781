using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.EmRouletteResult;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>
/// The wheel of twelve prizes. What somebody has won leaves his wheel until all are gone, or until he has grown into the next one. Each
/// hour brings a free turn.
/// </summary>
public sealed class Roulettes : IFeature
{
    private const int CommonWeight = 5;

    /// <summary>The places of the wheel that are empty for a player.</summary>
    private sealed class Wheel
    {
        public List<int> Gone { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player => player.Set(ObjPropDefine.RouletteCount, 0));
        features.OnArriving(static player =>
        {
            FindWheel(player);
            Earn(player);
        });
        features.OnChange(ObjPropDefine.PropLevel, FindWheel);
        features.OnNewDay(static player =>
        {
            player.Set(ObjPropDefine.RouletteCount, 0);
            player.Set(ObjPropDefine.RouletteDayMax, 0);

            // The hours since midnight count, also when nobody played, and those of yesterday are good for one turn.
            if (Row(player) is { } row)
                player.Set(ObjPropDefine.RouletteLastTime,
                    Math.Max(player.Get(ObjPropDefine.RouletteLastTime, 0L),
                        ((DateTimeOffset)player.World.Now.Date).ToUnixTimeSeconds() - row.ReverTime));
            Earn(player);
        });
        features.OnStart(static world => world.Every(TimeSpan.FromSeconds(1), () =>
        {
            foreach (Player player in world.Players.Where(static player => player.IsPlayed))
                Earn(player);
            return true;
        }));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ROULETTE, EmMsgRouletteCS.EM_MSG_CS_ROULETTE_DISABLE_QUERY, static (player, _) =>
            Tell(player, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_DISABLE_LIST, [Gone(player).Count, .. Gone(player)]));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ROULETTE, EmMsgRouletteCS.EM_MSG_CS_ROULETTE_PICK, static (player, request) =>
        {
            int place = 0;
            EmRouletteResult result = Turn(player, isFree: request.Int() == (int)EmRoulettePickType.Free, ref place);
            Tell(player, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_PICK, result == EM_ROULETTE_RESULT_SUCCEED ? [result, place] : [result]);
            if (Gone(player).Count == Prizes(player).Count)
                Refill(player);
        });
    }

    private static List<int> Gone(Player player) => player.Notes<Wheel>().Gone;

    /// <summary>The wheel of his level; null for somebody who is too young for any.</summary>
    private static RouletteBaseTpl? Row(Player player)
        => player.World.Tables.Get<RouletteBaseData>().Find(player.Get(ObjPropDefine.RouletteLevel, 1)) is { } row
            && row.LowerLevel <= player.Level
            ? row
            : null;

    private static List<RouletteRewardTpl> Prizes(Player player)
        => player.World.Tables.Get<RouletteRewardsData>().rewardPools.GetValueOrDefault(player.Get(ObjPropDefine.RouletteLevel, 1)) ?? [];

    private static void Tell(Player player, EmMsgRouletteSC about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, [about, .. values]);

    private static void Refill(Player player)
    {
        Gone(player).Clear();
        Tell(player, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_DISABLE_RESET);
    }

    private static void FindWheel(Player player)
    {
        int wheel = player.World.Tables.Get<RouletteBaseData>().GetAll()
            .Where(row => row.LowerLevel <= player.Level)
            .Select(static row => row.ID).DefaultIfEmpty(1).Max();
        if (wheel == player.Get(ObjPropDefine.RouletteLevel, 1))
            return;
        Refill(player);
        player.Set(ObjPropDefine.RouletteLevel, wheel);
    }

    /// <summary>Gives the free turns that he has earned by now, as many as he may keep. The first one is there at once.</summary>
    private static void Earn(Player player)
    {
        if (Row(player) is not { } row)
            return;
        long now = player.World.Seconds, last = player.Get(ObjPropDefine.RouletteLastTime, 0L);
        if (last == 0 || last > now)
            last = now - row.ReverTime;
        int free = player.Get(ObjPropDefine.RouletteNum, 0), today = player.Get(ObjPropDefine.RouletteDayMax, 0);
        int earned = (int)Math.Min((now - last) / row.ReverTime, Math.Min(row.MaxFreeNum - free, row.MaxTotalNuim - today));
        if (earned <= 0)
            return;
        player.Set(ObjPropDefine.RouletteNum, free + earned);
        player.Set(ObjPropDefine.RouletteDayMax, today + earned);
        player.Set(ObjPropDefine.RouletteLastTime, free + earned < row.MaxFreeNum ? last + ((long)earned * row.ReverTime) : now);
    }

    private static EmRouletteResult Turn(Player player, bool isFree, ref int place)
    {
        if (Row(player) is not { } row)
            return EM_ROULETTE_RESULT_NO_OPEN;
        (int Place, RouletteRewardTpl Prize)[] left = [.. Prizes(player)
            .Select(static (prize, index) => (index + 1, prize))
            .Where(one => !Gone(player).Contains(one.Item1))];
        if (left.Length == 0 || row.ArrCost.Length == 0)
            return EM_ROULETTE_RESULT_NO_CONFIG;
        int free = player.Get(ObjPropDefine.RouletteNum, 0), count = player.Get(ObjPropDefine.RouletteCount, 0),
            price = Math.Min(count, row.ArrCost.Length - 1);
        if (isFree && free < 1)
            return EM_ROULETTE_RESULT_NO_FREE;
        if (Bag.PlacesLeft(player) < 1)
            return EM_ROULETTE_RESULT_NO_SPACE;
        if (!isFree && !Purse.Pay(player, (Currency)row.ArrCostType[price], row.ArrCost[price]))
            return EM_ROULETTE_RESULT_NO_GOLD;

        (place, RouletteRewardTpl won) = Draws.OneOf(left, static one => one.Prize.Unusual ? 1 : CommonWeight);
        Gone(player).Add(place);
        Bag.Give(player, won.Rewards);
        if (!isFree)
        {
            player.Set(ObjPropDefine.RouletteCount, count + 1);
            return EM_ROULETTE_RESULT_SUCCEED;
        }
        player.Set(ObjPropDefine.RouletteNum, free - 1);

        // Who had as many as he may keep earns the next from now on.
        if (free >= row.MaxFreeNum)
            player.Set(ObjPropDefine.RouletteLastTime, player.World.Seconds);
        return EM_ROULETTE_RESULT_SUCCEED;
    }
}
