/*
 * Runs a prize wheel from a few player properties and a list of the slots already won.
 * GrantFreeSpins turns elapsed time into spins when a player enters, at a new day and every second
 * while online; Spin uses them up or takes a payment. UpdateWheel chooses the wheel by level, and
 * Row and Prizes look up its settings and prizes from the stored wheel number. The list of won
 * slots is only valid for that wheel, so a change of wheel clears it.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.EmRouletteResult;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>
/// A wheel of prizes. Prizes that a player has won leave the wheel until all are gone, or until the player's level brings another wheel.
/// Players get free spins with time, up to a maximum.
/// </summary>
public sealed class Roulettes : IFeature
{
    private const int CommonPrizeWeight = 5;

    /// <summary>The slots whose prizes the player has won.</summary>
    private sealed class Wheel
    {
        /// <summary>
        /// Slots are numbered from 1, in the order of the wheel's prize list.
        /// </summary>
        public List<int> Gone { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player => player.Set(ObjPropDefine.RouletteCount, 0));
        features.OnEntering(static player =>
        {
            // The wheel comes first, because the free spins depend on the settings of the stored
            // wheel.
            UpdateWheel(player);
            GrantFreeSpins(player);
        });
        features.OnChanged(ObjPropDefine.PropLevel, UpdateWheel);
        features.OnNewDay(static player =>
        {
            // Paid spins start again at the first price, and the daily allowance of free spins is
            // renewed.
            player.Set(ObjPropDefine.RouletteCount, 0);
            player.Set(ObjPropDefine.RouletteDayMax, 0);

            // The time since midnight counts even if the player was offline. Yesterday's time counts for at most one spin.
            if (Row(player) is { } row)
                player.Set(ObjPropDefine.RouletteLastTime,
                    Math.Max(player.Get(ObjPropDefine.RouletteLastTime, 0L),
                        ((DateTimeOffset)player.World.Now.Date).ToUnixTimeSeconds() - row.ReverTime));
            GrantFreeSpins(player);
        });
        features.OnStart(static world => world.Every(TimeSpan.FromSeconds(1), () =>
        {
            foreach (Player player in world.Players.Where(static player => player.IsOnline))
                GrantFreeSpins(player);
            return true;
        }));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ROULETTE, EmMsgRouletteCS.EM_MSG_CS_ROULETTE_DISABLE_QUERY, static (player, _) =>
            Send(player, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_DISABLE_LIST, [EmptySlots(player).Count, .. EmptySlots(player)]));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ROULETTE, EmMsgRouletteCS.EM_MSG_CS_ROULETTE_PICK, static (player, request) =>
        {
            int slot = 0;
            EmRouletteResult result = Spin(player, isFree: request.Int() == (int)EmRoulettePickType.Free, ref slot);
            // The slot is sent only after a success; otherwise it is still 0. The answer goes out
            // before a possible reset, so the client hears of the last prize before the wheel
            // fills up again.
            Send(player, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_PICK, result == EM_ROULETTE_RESULT_SUCCEED ? [result, slot] : [result]);
            if (EmptySlots(player).Count == Prizes(player).Count)
                Refill(player);
        });
    }

    /// <summary>
    /// Returns the stored list itself, not a copy: Spin adds to it and Refill clears it.
    /// </summary>
    private static List<int> EmptySlots(Player player) => player.Notes<Wheel>().Gone;

    /// <summary>The wheel of the player's level; null below the level of the first wheel.</summary>
    private static RouletteBaseTpl? Row(Player player)
        => player.World.Tables.Get<RouletteBaseData>().Find(player.Get(ObjPropDefine.RouletteLevel, 1)) is { } row
            && row.LowerLevel <= player.Level
            ? row
            : null;

    private static List<RouletteRewardTpl> Prizes(Player player)
        => player.World.Tables.Get<RouletteRewardsData>().rewardPools.GetValueOrDefault(player.Get(ObjPropDefine.RouletteLevel, 1)) ?? [];

    private static void Send(Player player, EmMsgRouletteSC message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ROULETTE, [message, .. values]);

    private static void Refill(Player player)
    {
        EmptySlots(player).Clear();
        Send(player, EmMsgRouletteSC.EM_MSG_SC_ROULETTE_DISABLE_RESET);
    }

    private static void UpdateWheel(Player player)
    {
        // Takes the highest ID whose level the player has reached. With wheel 1 from level 30 and
        // wheel 2 from level 50, level 49 gives 1 and level 50 gives 2. Level 10 falls back to 1,
        // but Row then returns null, so the wheel stays closed.
        int wheel = player.World.Tables.Get<RouletteBaseData>().GetAll()
            .Where(row => row.LowerLevel <= player.Level)
            .Select(static row => row.ID).DefaultIfEmpty(1).Max();
        if (wheel == player.Get(ObjPropDefine.RouletteLevel, 1))
            return;
        Refill(player);
        player.Set(ObjPropDefine.RouletteLevel, wheel);
    }

    /// <summary>Grants the free spins earned by now, up to the maximum. The first one is there at once.</summary>
    private static void GrantFreeSpins(Player player)
    {
        if (Row(player) is not { } row)
            return;
        long now = player.World.UnixTime, last = player.Get(ObjPropDefine.RouletteLastTime, 0L);
        // With no usable start time, one full interval is taken as elapsed, which makes one spin
        // due.
        if (last == 0 || last > now)
            last = now - row.ReverTime;
        int freeSpins = player.Get(ObjPropDefine.RouletteNum, 0), grantedToday = player.Get(ObjPropDefine.RouletteDayMax, 0);
        // Whole intervals count, limited by the room below the maximum and by what is left of the
        // daily allowance. With an interval of 3600 seconds, 9000 elapsed seconds earn 2 spins if
        // both limits allow it.
        int earned = (int)Math.Min((now - last) / row.ReverTime, Math.Min(row.MaxFreeNum - freeSpins, row.MaxTotalNuim - grantedToday));
        if (earned <= 0)
            return;
        player.Set(ObjPropDefine.RouletteNum, freeSpins + earned);
        player.Set(ObjPropDefine.RouletteDayMax, grantedToday + earned);
        // Below the maximum, only the intervals paid out are used up: of 9000 seconds, 7200 are,
        // and 1800 count towards the next spin. At the maximum, the remainder is dropped.
        player.Set(ObjPropDefine.RouletteLastTime, freeSpins + earned < row.MaxFreeNum ? last + ((long)earned * row.ReverTime) : now);
    }

    private static EmRouletteResult Spin(Player player, bool isFree, ref int slot)
    {
        if (Row(player) is not { } row)
            return EM_ROULETTE_RESULT_NO_OPEN;
        (int Slot, RouletteRewardTpl Prize)[] remaining = [.. Prizes(player)
            .Select(static (prize, index) => (index + 1, prize))
            .Where(entry => !EmptySlots(player).Contains(entry.Item1))];
        if (remaining.Length == 0 || row.ArrCost.Length == 0)
            return EM_ROULETTE_RESULT_NO_CONFIG;
        // The price rises with the day's paid spins and stays at the last entry: with 4 prices, a
        // count of 6 gives index 3.
        int freeSpins = player.Get(ObjPropDefine.RouletteNum, 0), count = player.Get(ObjPropDefine.RouletteCount, 0),
            priceIndex = Math.Min(count, row.ArrCost.Length - 1);
        if (isFree && freeSpins < 1)
            return EM_ROULETTE_RESULT_NO_FREE;
        if (Bag.FreeSlotCount(player) < 1)
            return EM_ROULETTE_RESULT_NO_SPACE;
        // Payment is the last check, so no refusal can follow a charge.
        if (!isFree && !Purse.Pay(player, (Currency)row.ArrCostType[priceIndex], row.ArrCost[priceIndex]))
            return EM_ROULETTE_RESULT_NO_GOLD;

        (slot, RouletteRewardTpl won) = Draws.Pick(remaining, static entry => entry.Prize.Unusual ? 1 : CommonPrizeWeight);
        EmptySlots(player).Add(slot);
        Bag.Give(player, won.Rewards);
        if (!isFree)
        {
            player.Set(ObjPropDefine.RouletteCount, count + 1);
            return EM_ROULETTE_RESULT_SUCCEED;
        }
        // The local freeSpins keeps the number from before this spin, which the check below needs
        // to tell whether the player was at the maximum.
        player.Set(ObjPropDefine.RouletteNum, freeSpins - 1);

        // No time counts at the maximum, so the next free spin's time starts now.
        if (freeSpins >= row.MaxFreeNum)
            player.Set(ObjPropDefine.RouletteLastTime, player.World.UnixTime);
        return EM_ROULETTE_RESULT_SUCCEED;
    }
}
