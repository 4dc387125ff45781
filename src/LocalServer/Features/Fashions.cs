using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Tools;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features;

/// <summary>Fashions, which players own for good or borrow for a while. A worn fashion is shown in place of the equipment.</summary>
public sealed class Fashions : IFeature
{
    private const int IdColumn = 0;
    private const int StartColumn = 2;
    private const int DurationColumn = 3;

    /// <summary>
    /// When the player has to return a borrowed fashion, in calendar time. The start of the duration is counted by
    /// <see cref="SteadyClock"/> instead, as clients expect it.
    /// </summary>
    private const int EndColumn = 4;
    private const int AllNations = 12;
    private const long MaxCheckDelayMilliseconds = 24 * 3600 * 1000;

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FASHION, C2S_Fashion_SubMsg.C2S_FASHION_SUBMSG_UNLOCK, Unlock);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FASHION, C2S_Fashion_SubMsg.C2S_FASHION_SUBMSG_PUTON, PutOn);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FASHION, C2S_Fashion_SubMsg.C2S_FASHION_SUBMSG_TAKEOFF, TakeOff);
        features.OnEntering(UpdateTimes);
        features.OnSceneLoaded(ReturnExpired);
        features.AddAttributes(static player => Owned(player).Rows.Select(row => Find(player, (string)row[IdColumn]))
            .Select(fashion => fashion is null ? null : player.World.Tables.Get<FashionBasePackData>().Find(fashion.AddPackage))
            .OfType<PropPackNew>());
    }

    /// <summary>The model of the fashion that is shown in place of a piece of equipment; null if none is worn.</summary>
    public static string? LookOf(Player player, FashionType type)
    {
        string worn = player.Record(FashionRecord).ValueOf((int)type, 1, "");
        return Find(player, worn) is { } fashion ? FashionMainData.GetModelStr(fashion, player.Sex) : null;
    }

    /// <summary>The fashion that an item lends to the player; null if there is none, or the player owns it.</summary>
    public static FashionMainTpl? LentBy(Player player, string item) => player.World.Tables.Get<FashionMainData>().GetAll()
        .FirstOrDefault(
            fashion => Suits(player, fashion) && IsNotOwned(player, fashion) && Price(fashion.TUnlockItems) is { } price
                && price.Id == item);

    /// <summary>Lends a fashion for some time, or extends the time. A fashion that the player owns isn't changed.</summary>
    public static void Lend(Player player, FashionMainTpl fashion, TimeSpan duration)
    {
        Record owned = Owned(player);
        long milliseconds = (long)duration.TotalMilliseconds;
        int row = owned.Find(IdColumn, fashion.ConfigID);
        if (row < 0)
        {
            owned.Add(fashion.ConfigID, fashion.Type, SteadyClock.Milliseconds, milliseconds, Now(player) + milliseconds);
        }
        else if (owned.Get<long>(row, DurationColumn) > 0)
        {
            owned.Set(row, EndColumn, owned.Get<long>(row, EndColumn) + milliseconds);
            owned.Set(row, DurationColumn, owned.Get<long>(row, DurationColumn) + milliseconds);
        }
        Attributes.Recalculate(player);
        ReturnExpired(player);
    }

    private static long Now(Player player) => player.World.Now.ToUnixTimeMilliseconds();

    private static Record Owned(Player player) => player.Record(FashionUnLockRecord);

    private static FashionMainTpl? Find(Player player, string id) => player.World.Tables.Get<FashionMainData>().Find(id);

    private static void Unlock(Player player, Request request)
    {
        if (!Functions.IsUnlocked(player, "Fashion") || Find(player, request.Text()) is not { } fashion || !Suits(player, fashion)
            || !IsNotOwned(player, fashion) || Price(fashion.UnlockItems) is not { } price
            || (fashion.PreFashionID.Length > 0 && Owned(player).Find(IdColumn, fashion.PreFashionID) < 0)
            || Bag.CountOf(player, price.Id) < price.Count
            || (Price(fashion.UnlockFee) is { } fee
                && !Purse.Pay(player, (Currency)int.Parse(fee.Id, CultureInfo.InvariantCulture), fee.Count)))
            return;
        Bag.TakeItems(player, price.Id, price.Count);

        // If the player has borrowed the fashion until now, this replaces the row of the loan.
        Owned(player).Put(fashion.ConfigID, fashion.Type, SteadyClock.Milliseconds, 0L, 0L);
        Attributes.Recalculate(player);
    }

    private static bool IsNotOwned(Player player, FashionMainTpl fashion) =>
        Owned(player).ValueOf(fashion.ConfigID, DurationColumn, 1L) > 0;

    private static void PutOn(Player player, Request request)
    {
        if (Find(player, request.Text()) is not { } fashion || Owned(player).Find(IdColumn, fashion.ConfigID) < 0
            || player.Get(ObjPropDefine.PropFightState, 0) == 1)
            return;
        player.Record(FashionRecord).Put(fashion.Type, fashion.ConfigID);
        WornEquipment.UpdateLook(player);
    }

    private static void TakeOff(Player player, Request request) => TakeOff(player, request.Text());

    private static void TakeOff(Player player, string id)
    {
        Record worn = player.Record(FashionRecord);
        if (id.Length == 0 || worn.Find(1, id) is not (>= 0 and var row))
            return;
        worn.Set(row, 1, "");
        WornEquipment.UpdateLook(player);
    }

    private static void UpdateTimes(Player player)
    {
        Record owned = Owned(player);
        for (int row = 0; row < owned.Count; row++)
        {
            if (owned.Get<long>(row, DurationColumn) <= 0)
                continue;
            owned.Set(row, StartColumn, SteadyClock.Milliseconds);
            owned.Set(row, DurationColumn, Math.Max(1, owned.Get<long>(row, EndColumn) - Now(player)));
        }
    }

    /// <summary>
    /// Takes back fashions whose time is over, and plans the next check. Players who are offline lose them when they return.
    /// </summary>
    private static void ReturnExpired(Player player)
    {
        if (!player.HasLoadedScene)
            return;
        Record owned = Owned(player);
        long? nextDelay = null;
        for (int row = owned.Count - 1; row >= 0; row--)
        {
            long remaining = owned.Get<long>(row, EndColumn) - Now(player);
            if (owned.Get<long>(row, DurationColumn) <= 0)
                continue;
            if (remaining <= 0)
                TakeBack(player, row);
            else
                nextDelay = Math.Min(nextDelay ?? MaxCheckDelayMilliseconds, remaining);
        }

        int check = ++player.State<ExpiryChecks>().Count;
        if (nextDelay is { } delay)
        {
            player.World.At(player.World.Now.AddMilliseconds(delay), () =>
            {
                if (player.State<ExpiryChecks>().Count == check)
                    ReturnExpired(player);
            });
        }
    }

    private static void TakeBack(Player player, int row)
    {
        string id = Owned(player).Get<string>(row, IdColumn);
        Owned(player).RemoveAt(row);
        TakeOff(player, id);
        Attributes.Recalculate(player);
        player.Send(CallbackDefine.SERVER_COSTOMMSG_FACADE, S2C_Fashion_SubMsg.S2C_FASHION_SUBMSG_VALID_TIME_END, id);
    }

    private static bool Suits(Player player, FashionMainTpl fashion) =>
        $"{fashion.SexLimit}".Contains($"{player.Sex}", StringComparison.Ordinal)
        && $"{fashion.ClassLimit}".Contains($"{player.Career}", StringComparison.Ordinal)
        && (fashion.CampLimit == AllNations || fashion.CampLimit == player.Get(ObjPropDefine.PropNation, 0));

    private static (string Id, int Count)? Price(string column) =>
        column.Split(',')[0].Split(':') is [{ Length: > 0 } id, var count] ? (id, int.Parse(count, CultureInfo.InvariantCulture)) : null;

    /// <summary>Counts the checks, so that only the timer of the last one has an effect.</summary>
    private sealed class ExpiryChecks
    {
        public int Count { get; set; }
    }
}
