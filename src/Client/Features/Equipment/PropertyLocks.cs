/*
 * Keeps which of a slot's five properties are locked, in one table for refining and one for
 * recasting. Both tables take their key, the slot, from column 0 of a row, and their items read
 * the columns through Values. The items of both leave the lock checks to PropertyLocks, so a
 * change there affects refining and recasting alike.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Equipment;

/// <summary>The properties of each slot that are locked while refining.</summary>
public sealed class RefineApplyRecordData()
    : RowRecordData<int, RefineApplyRecordItem>(DataViewRecordNameDefine.RefineStrengthenID, cols: 6, static row => row.GetInt32(0))
{
    /// <summary>
    /// Builds a new list at each call, so adding to it or removing from it leaves datas as it is.
    /// </summary>
    public List<RefineApplyRecordItem> Data => [.. datas.Values];
}

/// <summary>The properties of each slot that are locked while recasting.</summary>
public sealed class RecastRecordData()
    : RowRecordData<int, RecastRecordItem>(DataViewRecordNameDefine.EquipRecastLockRec, cols: 6, static row => row.GetInt32(0))
{
    public List<RecastRecordItem> Data => [.. datas.Values];
}

public struct RefineApplyRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int equIndex => Values.Int(0);

    /// <summary>
    /// Numbered from 1 like the columns, while GetRefineLockState counts from 0: lockData1 is its
    /// property 0.
    /// </summary>
    public readonly int lockData1 => Values.Int(1);
    public readonly int lockData2 => Values.Int(2);
    public readonly int lockData3 => Values.Int(3);
    public readonly int lockData4 => Values.Int(4);
    public readonly int lockData5 => Values.Int(5);

    /// <param name="nIndex">The property, from 0 to 4.</param>
    public readonly bool GetRefineLockState(int nIndex) => PropertyLocks.IsLocked(Values, nIndex);

    public readonly int GetLockNum() => PropertyLocks.Count(Values);
}

public struct RecastRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int equIndex => Values.Int(0);

    public readonly int lockData1 => Values.Int(1);
    public readonly int lockData2 => Values.Int(2);
    public readonly int lockData3 => Values.Int(3);
    public readonly int lockData4 => Values.Int(4);
    public readonly int lockData5 => Values.Int(5);

    /// <inheritdoc cref="RefineApplyRecordItem.GetRefineLockState"/>
    public readonly bool GetRecastLockState(int nIndex) => PropertyLocks.IsLocked(Values, nIndex);

    public readonly int GetLockNum() => PropertyLocks.Count(Values);
}

/// <summary>The columns after the first are flags for the five properties.</summary>
internal static class PropertyLocks
{
    /// <summary>
    /// With the slot's column this makes the 6 columns that both records declare, so the numbers
    /// must change together.
    /// </summary>
    private const int PropertyCount = 5;

    /// <summary>
    /// Column 0 holds the slot, hence the shift by one: property 0 is read from column 1, property
    /// 4 from column 5. Other indexes give false before any column is read, and a flag other than 1
    /// counts as unlocked.
    /// </summary>
    public static bool IsLocked(RecordItem values, int property) => property is >= 0 and < PropertyCount && values.Int(property + 1) == 1;

    /// <summary>
    /// Flags of 1, 0, 1, 0, 0 give 2.
    /// </summary>
    public static int Count(RecordItem values) => Enumerable.Range(0, PropertyCount).Count(property => IsLocked(values, property));
}
