using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Equipment;

/// <summary>
/// Refining changes how much a piece has of its extra attributes, recasting which ones it has. The player sees what comes of it first, and keeps it or
/// not. What he has locked stays as it is.
/// </summary>
internal sealed class Refining : IFeature
{
    private const int Senior = 2;
    private const int Properties = 5;
    private const int Worse = -12;
    private const int Better = 22;

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_Click, (player, request) => Refine(player, request.Int(), request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_SAVE_Click, (player, request) => Save(player, player.State<Refined>(), request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_LOCK_Click, (player, request) => Lock(player, RefineStrengthenID, "baptise_vip_lock_num", request));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, C2S_RECAST_SUBMSG.C2S_RECAST_SUBMSG_RECAST, (player, request) => Recast(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, C2S_RECAST_SUBMSG.C2S_RECAST_SUBMSG_SAVE,
            (player, request) => Save(player, player.State<Recasted>(), request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, C2S_RECAST_SUBMSG.C2S_RECAST_SUBMSG_LOCK,
            (player, request) => Lock(player, EquipRecastLockRec, "recast_vip_lock_num", request));
    }

    /// <summary>Another piece has come into the slot, or none: its properties were never locked.</summary>
    public static void ForgetLocks(Player player, int number)
    {
        foreach (string table in (string[])[RefineStrengthenID, EquipRecastLockRec])
            if (player.Record(table) is var locks && locks.Find(0, number) is >= 0 and var row)
                locks.RemoveAt(row);
    }

    private static void Refine(Player player, int kind, int number)
    {
        TableSource tables = player.World.Tables;
        bool[] locked = LocksOf(player, RefineStrengthenID, number);
        if (EquipSlot.Find(player, number) is not { Quality: >= (int)ItemQuality.Orange } slot || !HasOpen(slot.Piece, locked)
            || (slot.Quality == (int)ItemQuality.Red && slot.Level < player.World.Constant("RefineStengthLv"))
            || tables.Get<RefineConsumeData>().GetRefineCousume(kind, slot.Info.iLimitLevel, slot.Quality) is not { } price
            || Price.Pay(player, (Currency)price.CapitalType, price.CapitalNum, price.Items) != Payment.Done)
            return;
        (string Id, int Amount)[] now = Read(slot.Piece);
        for (int i = 0; i < now.Length; i++)
        {
            if (tables.Get<EquipAddPackData>().Find(now[i].Id) is not { } row || (i < Properties && locked[i]))
                continue;
            int most = kind == Senior ? row.seniorMax : row.oriMax;
            now[i].Amount = Math.Clamp(now[i].Amount + (most * Random.Shared.Next(Worse, Better) / 100), row.oriMin, Math.Max(most, now[i].Amount));
        }
        player.State<Refined>().Keep(slot, now);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_BAPTISE_RESULT, [now.Length, .. now.Select(property => (object)property.Amount)]);
    }

    private static void Recast(Player player, int number)
    {
        bool[] locked = LocksOf(player, EquipRecastLockRec, number);
        TableSource tables = player.World.Tables;
        if (EquipSlot.Find(player, number) is not { Quality: >= (int)ItemQuality.Orange } slot || !HasOpen(slot.Piece, locked)
            || tables.Get<RecastConsumeData>().GetRecastCousume(slot.Info.iLimitLevel, slot.Quality, locked.Count(static isLocked => isLocked)) is not { } price)
            return;
        Payment payment = Price.Pay(player, (Currency)price.CapitalType, price.CapitalNum, price.Items);
        if (payment != Payment.Done)
        {
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_RECAST, S2C_RECAST_SUBMSG.S2C_RECAST_SUBMSG_RECAST, payment);
            return;
        }

        (string Id, int Amount)[] now = Read(slot.Piece);
        string[] kept = [.. now.Where((_, i) => i < Properties && locked[i]).Select(property => property.Id)];
        EquipAddPackTpl[] possible = [.. tables.Get<EquipAddPackData>().GetAll().Where(row => row.EquipLevel == slot.Info.iLimitLevel && !kept.Contains(row.ID))];
        Random.Shared.Shuffle(possible);
        for (int i = 0, next = 0; i < now.Length && next < possible.Length; i++)
        {
            if (i >= Properties || !locked[i])
                now[i] = (possible[next].ID, Random.Shared.Next(possible[next].oriMin, possible[next++].oriMax + 1));
        }
        player.State<Recasted>().Keep(slot, now);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_RECAST, S2C_RECAST_SUBMSG.S2C_RECAST_SUBMSG_RECAST, payment, Write(now));
    }

    private static void Save(Player player, Result result, int number)
    {
        if (EquipSlot.Find(player, number) is not { } slot || !result.IsOf(slot))
            return;
        slot.Piece.Set("AddPackageModify", Write(result.Properties));
        result.Forget();
        Attributes.Count(player);
    }

    /// <summary>Locks or opens one of the piece's properties; how many may be locked depends on the VIP level.</summary>
    private static void Lock(Player player, string table, string right, Request request)
    {
        (int number, int property, int isLocked) = (request.Int(), request.Int(), request.Int());
        if (EquipSlot.Find(player, number) is null || property is < 1 or > Properties || isLocked is not (0 or 1))
            return;
        string[] most = player.World.Tables.Get<VipRightData>().Find(right)?.valueArray ?? [];
        int vip = Math.Min(player.Get(ObjPropDefine.PropVipLevel, 0), most.Length - 1);
        if (isLocked == 1 && (vip < 0 || LocksOf(player, table, number).Count(static other => other) >= int.Parse(most[vip], CultureInfo.InvariantCulture)))
            return;
        Record locks = player.Record(table);
        if (locks.Find(0, number) < 0)
            locks.Add(number, 0, 0, 0, 0, 0);
        locks.Set(locks.Find(0, number), property, isLocked);
    }

    private static bool[] LocksOf(Player player, string table, int number)
    {
        Record locks = player.Record(table);
        int row = locks.Find(0, number);
        return [.. Enumerable.Range(1, Properties).Select(property => row >= 0 && locks.Get<int>(row, property) == 1)];
    }

    /// <summary>Whether anything can change.</summary>
    private static bool HasOpen(Item piece, bool[] locked) => Read(piece).Where((_, i) => i >= Properties || !locked[i]).Any();

    private static (string Id, int Amount)[] Read(Item piece) =>
    [
        .. piece.Get("AddPackageModify", "").Split(',', StringSplitOptions.RemoveEmptyEntries).Select(static entry => entry.Split(':'))
            .Select(static parts => (parts[0], int.Parse(parts[1], CultureInfo.InvariantCulture))),
    ];

    private static string Write((string Id, int Amount)[] properties) => string.Join(',', properties.Select(static property => $"{property.Id}:{property.Amount}"));

    /// <summary>What came of it, until the player decides.</summary>
    private abstract class Result
    {
        private string piece = "";

        public (string Id, int Amount)[] Properties { get; private set; } = [];

        public void Keep(EquipSlot slot, (string Id, int Amount)[] properties) => (piece, Properties) = (StateOf(slot), properties);

        public bool IsOf(EquipSlot slot) => piece == StateOf(slot);

        public void Forget() => piece = "";

        /// <summary>The piece as it is: once it has other properties, the result is void.</summary>
        private static string StateOf(EquipSlot slot) => $"{slot.Piece.Get("UniqueID", "")} {slot.Piece.Get("AddPackageModify", "")}";
    }

    private sealed class Refined : Result;

    private sealed class Recasted : Result;
}
