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

/// <summary>
/// Players own fashions for good, or borrow them for a while. What they wear of these hides their equipment from everybody's eyes.
/// </summary>
public sealed class Fashions : IFeature
{
    private const int IdColumn = 0;
    private const int BoughtColumn = 2;
    private const int LastsColumn = 3;

    /// <summary>By the calendar: the other times count from this machine's last start, as all that clients hear.</summary>
    private const int EndsColumn = 4;
    private const int EveryNation = 12;
    private const long LongestWait = 24 * 3600 * 1000;

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FASHION, C2S_Fashion_SubMsg.C2S_FASHION_SUBMSG_UNLOCK, Unlock);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FASHION, C2S_Fashion_SubMsg.C2S_FASHION_SUBMSG_PUTON, PutOn);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_FASHION, C2S_Fashion_SubMsg.C2S_FASHION_SUBMSG_TAKEOFF, TakeOff);
        features.OnEntering(SetClocks);
        features.OnSceneLoaded(WaitForEnds);
        features.AddAttributes(static player => Owned(player).Rows.Select(row => Find(player, (string)row[IdColumn]))
            .Select(fashion => fashion is null ? null : player.World.Tables.Get<FashionBasePackData>().Find(fashion.AddPackage))
            .OfType<PropPackNew>());
    }

    /// <summary>What a player shows in place of a piece of equipment, or null.</summary>
    public static string? LookOf(Player player, FashionType type)
    {
        string worn = player.Record(FashionRecord).ValueOf((int)type, 1, "");
        return Find(player, worn) is { } fashion ? FashionMainData.GetModelStr(fashion, player.Sex) : null;
    }

    /// <summary>The fashion that an item lends to a player like this one; null when there is none, or it is his for good.</summary>
    public static FashionMainTpl? LentBy(Player player, string item) => player.World.Tables.Get<FashionMainData>().GetAll()
        .FirstOrDefault(
            fashion => Suits(player, fashion) && IsNew(player, fashion) && Price(fashion.TUnlockItems) is { } price && price.Id == item);

    /// <summary>Gives a fashion for a while, or for so much longer. One that the player owns stays his.</summary>
    public static void Lend(Player player, FashionMainTpl fashion, TimeSpan time)
    {
        Record owned = Owned(player);
        long more = (long)time.TotalMilliseconds;
        int row = owned.Find(IdColumn, fashion.ConfigID);
        if (row < 0)
        {
            owned.Add(fashion.ConfigID, fashion.Type, SteadyClock.Milliseconds, more, Now(player) + more);
        }
        else if (owned.Get<long>(row, LastsColumn) > 0)
        {
            owned.Set(row, EndsColumn, owned.Get<long>(row, EndsColumn) + more);
            owned.Set(row, LastsColumn, owned.Get<long>(row, LastsColumn) + more);
        }
        Attributes.Recalculate(player);
        WaitForEnds(player);
    }

    private static long Now(Player player) => player.World.Now.ToUnixTimeMilliseconds();

    private static Record Owned(Player player) => player.Record(FashionUnLockRecord);

    private static FashionMainTpl? Find(Player player, string id) => player.World.Tables.Get<FashionMainData>().Find(id);

    private static void Unlock(Player player, Request request)
    {
        if (!Functions.IsUnlocked(player, "Fashion") || Find(player, request.Text()) is not { } fashion || !Suits(player, fashion)
            || !IsNew(player, fashion) || Price(fashion.UnlockItems) is not { } price
            || (fashion.PreFashionID.Length > 0 && Owned(player).Find(IdColumn, fashion.PreFashionID) < 0)
            || Bag.CountOf(player, price.Id) < price.Count
            || (Price(fashion.UnlockFee) is { } fee
                && !Purse.Pay(player, (Currency)int.Parse(fee.Id, CultureInfo.InvariantCulture), fee.Count)))
            return;
        Bag.TakeItems(player, price.Id, price.Count);

        // It may have been borrowed until now.
        Owned(player).Put(fashion.ConfigID, fashion.Type, SteadyClock.Milliseconds, 0L, 0L);
        Attributes.Recalculate(player);
    }

    private static bool IsNew(Player player, FashionMainTpl fashion) =>
        Owned(player).ValueOf(fashion.ConfigID, LastsColumn, 1L) > 0;

    private static void PutOn(Player player, Request request)
    {
        if (Find(player, request.Text()) is not { } fashion || Owned(player).Find(IdColumn, fashion.ConfigID) < 0
            || player.Get(ObjPropDefine.PropFightState, 0) == 1)
            return;
        player.Record(FashionRecord).Put(fashion.Type, fashion.ConfigID);
        WornEquipment.Dress(player);
    }

    private static void TakeOff(Player player, Request request) => TakeOff(player, request.Text());

    private static void TakeOff(Player player, string id)
    {
        Record worn = player.Record(FashionRecord);
        if (id.Length == 0 || worn.Find(1, id) is not (>= 0 and var row))
            return;
        worn.Set(row, 1, "");
        WornEquipment.Dress(player);
    }

    private static void SetClocks(Player player)
    {
        Record owned = Owned(player);
        for (int row = 0; row < owned.Count; row++)
        {
            if (owned.Get<long>(row, LastsColumn) <= 0)
                continue;
            owned.Set(row, BoughtColumn, SteadyClock.Milliseconds);
            owned.Set(row, LastsColumn, Math.Max(1, owned.Get<long>(row, EndsColumn) - Now(player)));
        }
    }

    /// <summary>
    /// Takes back what was borrowed for long enough, and comes again when the next is due. Who is away hears of it once he is back.
    /// </summary>
    private static void WaitForEnds(Player player)
    {
        if (!player.HasLoadedScene)
            return;
        Record owned = Owned(player);
        long? next = null;
        for (int row = owned.Count - 1; row >= 0; row--)
        {
            long left = owned.Get<long>(row, EndsColumn) - Now(player);
            if (owned.Get<long>(row, LastsColumn) <= 0)
                continue;
            if (left <= 0)
                TakeBack(player, row);
            else
                next = Math.Min(next ?? LongestWait, left);
        }

        int look = ++player.State<Loans>().Looks;
        if (next is { } time)
        {
            player.World.At(player.World.Now.AddMilliseconds(time), () =>
            {
                if (player.State<Loans>().Looks == look)
                    WaitForEnds(player);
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
        && $"{fashion.ClassLimit}".Contains($"{player.Job}", StringComparison.Ordinal)
        && (fashion.CampLimit == EveryNation || fashion.CampLimit == player.Get(ObjPropDefine.PropNation, 0));

    private static (string Id, int Count)? Price(string column) =>
        column.Split(',')[0].Split(':') is [{ Length: > 0 } id, var count] ? (id, int.Parse(count, CultureInfo.InvariantCulture)) : null;

    /// <summary>How often was looked for ends, so that only the last look's clock counts.</summary>
    private sealed class Loans
    {
        public int Looks { get; set; }
    }
}
