/*
 * Keeps a row per chest type with the draws since the last better prize, the free draws used and
 * the time of the next free one. Draw serves both single and tenfold requests: it checks room and
 * payment, picks the prizes, saves the row and sends the list. Both kinds of request advance the
 * same counter.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>Two chests from which players draw, once or ten times. After a fixed number of draws, one is from the better prizes.</summary>
internal sealed class SnatchTreasures : IFeature
{
    private const int MultiDrawCount = 10;
    private const int SecondsPerDay = 24 * 60 * 60;
    private const int DrawnColumn = 1, FreeColumn = 2, NextFreeColumn = 3;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            // A next free time of 0 has already passed, so a chest with free draws offers one at
            // once.
            foreach (SnatchTresureTpl chest in player.World.Tables.Get<SnatchTresureData>().GetAll())
                player.Record(SnatchTreasureRecord).Put(chest.Type, 0, 0, 0L);
        });
        features.OnEntering(static player =>
        {
            Record drawn = player.Record(SnatchTreasureRecord);
            // One day is the longest wait that Draw can set, reached with one free draw a day.
            for (int row = 0; row < drawn.Count; row++)
                drawn.Set(row, NextFreeColumn, player.World.ClampTime(drawn.Get<long>(row, NextFreeColumn), SecondsPerDay));
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SNATCH_TREASURE, SnatchTreasureC2SMsg.SNATCH_TREASURE_ONE,
            static (player, request) => Draw(player, request.Int(), 1));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SNATCH_TREASURE, SnatchTreasureC2SMsg.SNATCH_TREASURE_TEN,
            static (player, request) => Draw(player, request.Int(), MultiDrawCount));
    }

    private static void Draw(Player player, int type, int times)
    {
        if (player.World.Tables.Get<SnatchTresureData>().GetAll().FirstOrDefault(row => row.Type == type) is not { } chest)
            return;
        Record drawn = player.Record(SnatchTreasureRecord);
        long nextFree = drawn.ValueOf(type, NextFreeColumn, 0L);
        int count = drawn.ValueOf(type, DrawnColumn, 0), free = drawn.ValueOf(type, FreeColumn, 0);
        // Only single draws can be free. The check for more than 0 also protects the division by
        // DailyFreeTimes below.
        bool isFree = times == 1 && chest.DailyFreeTimes > 0 && player.World.UnixTime >= nextFree;

        // Clients wait for an answer, so a refusal is sent as an empty prize.
        if (Bag.FreeSlotCount(player) < times
            || (!isFree && !Purse.Pay(player, (Currency)chest.SpendType, times == 1 ? chest.OneSpendValue : chest.TenSpendValue)))
        {
            SendPrizes(player, "");
            return;
        }
        // A fixed extra of 5 per draw, so ten draws bring 50.
        var prizes = new List<string> { $"CapitalSmelt:{5 * times}" };
        for (int i = 0; i < times; i++)
        {
            // With SuperTimes at 10, a count of 9 becomes 0 and the better package is used. The
            // lower bound of 1 prevents a division by zero; at 0 or 1, each draw is from the
            // better package.
            count = (count + 1) % Math.Max(1, chest.SuperTimes);
            prizes.Add(Draws.Pick(count == 0 ? chest.SuperOnePackage : chest.OnePackage));
        }
        // The wait starts at the draw itself: 3 free draws a day mean 28,800 seconds. Paid draws
        // leave the free count and time as they were.
        drawn.Put(type, count, isFree ? free + 1 : free,
            isFree ? player.World.UnixTime + (SecondsPerDay / chest.DailyFreeTimes) : nextFree);
        string prizeList = string.Join(',', prizes);
        Bag.GiveToTemporaryBag(player, prizeList);
        SendPrizes(player, prizeList);
    }

    private static void SendPrizes(Player player, string prizeList) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SNATCH_TREASURE, SnatchTreasureS2CMsg.SNATCH_TREASURE_AWARD, prizeList);
}
