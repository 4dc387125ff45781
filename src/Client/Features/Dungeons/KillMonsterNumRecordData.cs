/*
 * Mirrors a table of kill counts keyed by its first column, and tells listeners the new count when
 * the kill column changes or the table is cleared.
 */
using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Dungeons;

/// <summary>Reads the same table as <see cref="DropLimitData"/>.</summary>
public sealed class KillMonsterNumRecordData()
    : RowRecordData<int, TplKillMonsterNumItem>(DataViewRecordNameDefine.KillMonsterNumRecord, cols: 3, static row => row.GetInt32(0))
{
    private const int KillColumn = 1;

    /// <summary>Raised with the new number of kills.</summary>
    public Listeners<int> killMonsterNumChanged { get; } = new();

    /// <summary>
    /// Takes the first row whatever its type; with no rows, the count is read from a default item.
    /// </summary>
    public int GetKillMonsterNum() => datas.Values.FirstOrDefault().killMonsterNum;

    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        killMonsterNumChanged.Raise(0);
    }

    protected override void OnItemChanged(int key, TplKillMonsterNumItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        // A change in another column, such as that of killBossNum, raises nothing.
        if (nCol == KillColumn)
            killMonsterNumChanged.Raise(item.killMonsterNum);
    }
}

public struct TplKillMonsterNumItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int type => Values.Int(0);
    public readonly int killMonsterNum => Values.Int(1);
    public readonly int killBossNum => Values.Int(2);
}
