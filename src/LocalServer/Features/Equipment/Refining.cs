/*
 * Rerolls the extra attributes of the piece in an equipment slot, in two steps. Refine and Recast
 * check the slot and its locks, take the price, and keep the new attributes as a Result in the
 * player's notes; the piece itself stays as it was. Save writes that result into the piece only if
 * the piece and its attributes are still those the result was made from. Locks are kept apart for
 * refining and recasting, in two records with one row for each slot.
 */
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
/// Refining changes the amounts of a piece's extra attributes, recasting replaces the attributes. The player sees the result first, and
/// keeps it or not. Locked attributes don't change.
/// </summary>
internal sealed class Refining : IFeature
{
    private const int SeniorRefining = 2;
    /// <summary>
    /// Locks exist only for the first five properties. Later ones always count as unlocked, and
    /// each use of the lock array must check this bound first.
    /// </summary>
    private const int LockableProperties = 5;

    /// <summary>How much refining changes an attribute, in percent of its maximum.</summary>
    private const int MinChangePercent = -12;
    private const int MaxChangePercent = 21;

    public void Register(FeatureTable features)
    {
        // Arguments are evaluated from left to right, so the order of the reads is the order in
        // the message: first the kind, then the slot.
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

    /// <summary>Removes a slot's locks.</summary>
    public static void ForgetLocks(Player player, int number)
    {
        // A slot without locks may have no row yet, so the row is removed only if it is found.
        foreach (string table in (string[])[RefineStrengthenID, EquipRecastLockRec])
            if (player.Record(table) is var locks && locks.Find(0, number) is >= 0 and var row)
                locks.RemoveAt(row);
    }

    private static void Refine(Player player, int kind, int number)
    {
        TableSource tables = player.World.Tables;
        bool[] locked = LocksOf(player, RefineStrengthenID, number);
        // Only orange or better pieces can be refined, and red ones need a slot of a minimum level
        // too. HasUnlocked also tells the player why it refuses, so it runs only once the slot is
        // known to qualify.
        if (EquipSlot.Find(player, number) is not { Quality: >= (int)ItemQuality.Orange } slot || !HasUnlocked(slot, locked)
            || (slot.Quality == (int)ItemQuality.Red && slot.Level < player.World.Constant("RefineStengthLv"))
            || tables.Get<RefineConsumeData>().GetRefineCousume(kind, slot.Info.iLimitLevel, slot.Quality) is not { } price)
            return;
        (string Id, int Amount)[] properties = Read(slot.Piece);
        // Stays in step with the properties by index. Null means that the property is locked or
        // has no row, and both the check and the loop below skip it.
        EquipAddPackTpl?[] unlocked =
            [.. properties.Select((property, i) => i < LockableProperties && locked[i]
                ? null
                : tables.Get<EquipAddPackData>().Find(property.Id))];
        // Refuses before payment when every changeable property has reached the maximum for this
        // kind of refining.
        if (!properties.Where((property, i) => unlocked[i] is { } row && property.Amount < MaxOf(row)).Any())
        {
            Refusals.Note(player, "RefinePanel_Best");
            return;
        }
        if (Price.Pay(player, (Currency)price.CapitalType, price.CapitalNum, price.Items) != Payment.Done)
            return;
        // With a maximum of 200 the change is -24 to 42, so 190 can become 166 or stop at 200. The
        // upper limit is never below the present amount: 250 from senior refining isn't cut to 200
        // by the ordinary kind, though a bad roll can still lower it.
        for (int i = 0; i < properties.Length; i++)
        {
            if (unlocked[i] is { } row && MaxOf(row) is var max)
                properties[i].Amount = Math.Clamp(
                    properties[i].Amount + (int)MathF.Round(max * Random.Shared.Next(MinChangePercent, MaxChangePercent + 1) / 100f),
                    row.oriMin, Math.Max(max, properties[i].Amount));
        }
        // The properties are a parsed copy, so the piece is still unchanged here and SetResult can
        // record its old state.
        player.Notes<Refined>().SetResult(slot, properties);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_BAPTISE_RESULT,
            [properties.Length, .. properties.Select(property => (object)property.Amount)]);

        int MaxOf(EquipAddPackTpl row) => kind == SeniorRefining ? row.seniorMax : row.oriMax;
    }

    private static void Recast(Player player, int number)
    {
        bool[] locked = LocksOf(player, EquipRecastLockRec, number);
        TableSource tables = player.World.Tables;
        // The price depends on the number of locks as well as on level and quality.
        if (EquipSlot.Find(player, number) is not { Quality: >= (int)ItemQuality.Orange } slot || !HasUnlocked(slot, locked)
            || tables.Get<RecastConsumeData>().GetRecastCousume(slot.Info.iLimitLevel, slot.Quality, locked
                .Count(static isLocked => isLocked)) is not { } price)
            return;
        // Unlike Refine, this answers a failed payment too, with the Payment value that the client
        // knows.
        Payment payment = Price.Pay(player, (Currency)price.CapitalType, price.CapitalNum, price.Items);
        if (payment != Payment.Done)
        {
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_RECAST, S2C_RECAST_SUBMSG.S2C_RECAST_SUBMSG_RECAST, payment);
            return;
        }

        (string Id, int Amount)[] properties = Read(slot.Piece);
        // The ids of locked properties are left out of the draw, so that a new property can't
        // repeat one that stays.
        string[] kept = [.. properties.Where((_, i) => i < LockableProperties && locked[i]).Select(property => property.Id)];
        EquipAddPackTpl[] possible =
            [.. tables.Get<EquipAddPackData>().GetAll().Where(row => row.EquipLevel == slot.Info.iLimitLevel && !kept.Contains(row.ID))];
        Random.Shared.Shuffle(possible);
        // Taking rows from the front of the shuffled array uses each row at most once. If the rows
        // run out, the remaining properties stay as they are.
        for (int i = 0, next = 0; i < properties.Length && next < possible.Length; i++)
        {
            // The increment stands at the last use, so the id and both limits come from the same
            // row. Random's upper limit is exclusive, hence the + 1: limits 10 and 20 give 10 to
            // 20.
            if (i >= LockableProperties || !locked[i])
                properties[i] = (possible[next].ID, Random.Shared.Next(possible[next].oriMin, possible[next++].oriMax + 1));
        }
        player.Notes<Recasted>().SetResult(slot, properties);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_RECAST, S2C_RECAST_SUBMSG.S2C_RECAST_SUBMSG_RECAST, payment, Write(properties));
    }

    /// <summary>
    /// Serves both kinds of result. Clearing it afterwards means that one payment can be saved only
    /// once.
    /// </summary>
    private static void Save(Player player, Result result, int number)
    {
        if (EquipSlot.Find(player, number) is not { } slot || !result.IsFor(slot))
            return;
        slot.Piece.Set("AddPackageModify", result.Properties);
        result.Clear();
        Attributes.Recalculate(player);
    }

    /// <summary>Locks or unlocks one of the piece's properties. The VIP level limits the number of locks.</summary>
    private static void Lock(Player player, string table, string vipRight, Request request)
    {
        (int number, int property, int isLocked) = (request.Int(), request.Int(), request.Int());
        if (EquipSlot.Find(player, number) is null || property is < 1 or > LockableProperties || isLocked is not (0 or 1))
            return;
        string[] maxLocks = player.World.Tables.Get<VipRightData>().Find(vipRight)?.valueArray ?? [];
        // VIP levels past the end of the list use its last entry: with "1,2,3", level 5 allows 3
        // locks. Without a list this is -1, which refuses new locks below but still lets the
        // player unlock.
        int vip = Math.Min(player.Get(ObjPropDefine.PropVipLevel, 0), maxLocks.Length - 1);
        if (isLocked == 1
            && (vip < 0
                || LocksOf(player, table, number).Count(static other => other) >= int.Parse(maxLocks[vip], CultureInfo.InvariantCulture)))
            return;
        Record locks = player.Record(table);
        // The row is made at the first lock, with the slot's number in column 0 and no locks in
        // columns 1 to 5. It is looked up again afterwards to get its place.
        if (locks.Find(0, number) < 0)
            locks.Add(number, 0, 0, 0, 0, 0);
        locks.Set(locks.Find(0, number), property, isLocked);
    }

    /// <summary>
    /// Index 0 stands for property 1, in column 1. A slot without a row has no locks.
    /// </summary>
    private static bool[] LocksOf(Player player, string table, int number)
    {
        Record locks = player.Record(table);
        int row = locks.Find(0, number);
        return [.. Enumerable.Range(1, LockableProperties).Select(property => row >= 0 && locks.Get<int>(row, property) == 1)];
    }

    /// <summary>Whether any property isn't locked. Tells the player if all are.</summary>
    private static bool HasUnlocked(EquipSlot slot, bool[] locked)
    {
        // A piece without extra properties also gives false and the same message.
        bool hasUnlocked = Read(slot.Piece).Where((_, i) => i >= LockableProperties || !locked[i]).Any();
        if (!hasUnlocked)
            Refusals.Note(slot.Player, "RefinePanel_AllLocked");
        return hasUnlocked;
    }

    /// <summary>
    /// Parses text such as "12:30,15:8" into (12, 30) and (15, 8). A piece without properties gives
    /// an empty array; an entry without a number throws. Write makes the same format.
    /// </summary>
    private static (string Id, int Amount)[] Read(Item piece) =>
    [
        .. piece.Get("AddPackageModify", "").Split(',', StringSplitOptions.RemoveEmptyEntries).Select(static entry => entry.Split(':'))
            .Select(static parts => (parts[0], int.Parse(parts[1], CultureInfo.InvariantCulture))),
    ];

    private static string Write((string Id, int Amount)[] properties) =>
        string.Join(',', properties.Select(static property => $"{property.Id}:{property.Amount}"));

    /// <summary>The last result, which the player can keep. It is paid for, so it is saved.</summary>
    private abstract class Result
    {
        /// <summary>The piece and its properties before the change. If they are different by now, the result is void.</summary>
        public string Piece { get; set; } = "";
        /// <summary>
        /// The new properties in the format of Write. Save puts this text into the piece as it is.
        /// </summary>
        public string Properties { get; set; } = "";

        /// <summary>
        /// Replaces an earlier unsaved result of the same kind. The piece must not have been
        /// changed yet, because its present state is what IsFor compares with later.
        /// </summary>
        public void SetResult(EquipSlot slot, (string Id, int Amount)[] properties) =>
            (Piece, Properties) = (StateOf(slot), Write(properties));

        public bool IsFor(EquipSlot slot) => Piece == StateOf(slot);

        public void Clear() => Piece = "";

        private static string StateOf(EquipSlot slot) => $"{slot.Piece.Get("UniqueID", "")} {slot.Piece.Get("AddPackageModify", "")}";
    }

    /// <summary>
    /// Notes are kept by type, so a refining result and a recasting result can wait side by side.
    /// Saving one that changes the piece voids the other.
    /// </summary>
    private sealed class Refined : Result;

    private sealed class Recasted : Result;
}
