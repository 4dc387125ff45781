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
/// Refining changes how much a piece has of its extra attributes, recasting which ones it has. The player sees what comes of it first, and
/// keeps it or not. What he has locked stays as it is.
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
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_SAVE_Click,
            (player, request) => Save(player, player.Notes<Refined>(), request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_LOCK_Click,
            (player, request) => Lock(player, RefineStrengthenID, "baptise_vip_lock_num", request));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, C2S_RECAST_SUBMSG.C2S_RECAST_SUBMSG_RECAST,
            (player, request) => Recast(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, C2S_RECAST_SUBMSG.C2S_RECAST_SUBMSG_SAVE,
            (player, request) => Save(player, player.Notes<Recasted>(), request.Int()));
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
        if (EquipSlot.Find(player, number) is not { Quality: >= (int)ItemQuality.Orange } slot || !HasOpen(slot, locked)
            || (slot.Quality == (int)ItemQuality.Red && slot.Level < player.World.Constant("RefineStengthLv"))
            || tables.Get<RefineConsumeData>().GetRefineCousume(kind, slot.Info.iLimitLevel, slot.Quality) is not { } price)
            return;
        (string Id, int Amount)[] now = Read(slot.Piece);
        EquipAddPackTpl?[] open =
            [.. now.Select((property, i) => i < Properties && locked[i] ? null : tables.Get<EquipAddPackData>().Find(property.Id))];
        if (!now.Where((property, i) => open[i] is { } row && property.Amount < MostOf(row)).Any())
        {
            Refusals.Note(player, "RefinePanel_Best");
            return;
        }
        if (Price.Pay(player, (Currency)price.CapitalType, price.CapitalNum, price.Items) != Payment.Done)
            return;
        for (int i = 0; i < now.Length; i++)
        {
            if (open[i] is { } row && MostOf(row) is var most)
                now[i].Amount = Math.Clamp(now[i].Amount + (most * Random.Shared.Next(Worse, Better) / 100),
                    row.oriMin, Math.Max(most, now[i].Amount));
        }
        player.Notes<Refined>().Keep(slot, now);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_BAPTISE_RESULT, [now.Length, .. now.Select(property => (object)property.Amount)]);

        int MostOf(EquipAddPackTpl row) => kind == Senior ? row.seniorMax : row.oriMax;
    }

    private static void Recast(Player player, int number)
    {
        bool[] locked = LocksOf(player, EquipRecastLockRec, number);
        TableSource tables = player.World.Tables;
        if (EquipSlot.Find(player, number) is not { Quality: >= (int)ItemQuality.Orange } slot || !HasOpen(slot, locked)
            || tables.Get<RecastConsumeData>().GetRecastCousume(slot.Info.iLimitLevel, slot.Quality, locked
                .Count(static isLocked => isLocked)) is not { } price)
            return;
        Payment payment = Price.Pay(player, (Currency)price.CapitalType, price.CapitalNum, price.Items);
        if (payment != Payment.Done)
        {
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_RECAST, S2C_RECAST_SUBMSG.S2C_RECAST_SUBMSG_RECAST, payment);
            return;
        }

        (string Id, int Amount)[] now = Read(slot.Piece);
        string[] kept = [.. now.Where((_, i) => i < Properties && locked[i]).Select(property => property.Id)];
        EquipAddPackTpl[] possible =
            [.. tables.Get<EquipAddPackData>().GetAll().Where(row => row.EquipLevel == slot.Info.iLimitLevel && !kept.Contains(row.ID))];
        Random.Shared.Shuffle(possible);
        for (int i = 0, next = 0; i < now.Length && next < possible.Length; i++)
        {
            if (i >= Properties || !locked[i])
                now[i] = (possible[next].ID, Random.Shared.Next(possible[next].oriMin, possible[next++].oriMax + 1));
        }
        player.Notes<Recasted>().Keep(slot, now);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_RECAST, S2C_RECAST_SUBMSG.S2C_RECAST_SUBMSG_RECAST, payment, Write(now));
    }

    private static void Save(Player player, Result result, int number)
    {
        if (EquipSlot.Find(player, number) is not { } slot || !result.IsOf(slot))
            return;
        slot.Piece.Set("AddPackageModify", result.Properties);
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
        if (isLocked == 1
            && (vip < 0
                || LocksOf(player, table, number).Count(static other => other) >= int.Parse(most[vip], CultureInfo.InvariantCulture)))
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
    private static bool HasOpen(EquipSlot slot, bool[] locked)
    {
        bool hasOpen = Read(slot.Piece).Where((_, i) => i >= Properties || !locked[i]).Any();
        if (!hasOpen)
            Refusals.Note(slot.Player, "RefinePanel_AllLocked");
        return hasOpen;
    }

    private static (string Id, int Amount)[] Read(Item piece) =>
    [
        .. piece.Get("AddPackageModify", "").Split(',', StringSplitOptions.RemoveEmptyEntries).Select(static entry => entry.Split(':'))
            .Select(static parts => (parts[0], int.Parse(parts[1], CultureInfo.InvariantCulture))),
    ];

    private static string Write((string Id, int Amount)[] properties) =>
        string.Join(',', properties.Select(static property => $"{property.Id}:{property.Amount}"));

    /// <summary>What came of it, until the player decides. He has paid for it, so it is there after a restart, too.</summary>
    private abstract class Result
    {
        /// <summary>The piece as it was: once it has other properties, the result is void.</summary>
        public string Piece { get; set; } = "";
        public string Properties { get; set; } = "";

        public void Keep(EquipSlot slot, (string Id, int Amount)[] properties) => (Piece, Properties) = (StateOf(slot), Write(properties));

        public bool IsOf(EquipSlot slot) => Piece == StateOf(slot);

        public void Forget() => Piece = "";

        private static string StateOf(EquipSlot slot) => $"{slot.Piece.Get("UniqueID", "")} {slot.Piece.Get("AddPackageModify", "")}";
    }

    private sealed class Refined : Result;

    private sealed class Recasted : Result;
}
