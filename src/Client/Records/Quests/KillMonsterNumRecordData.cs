namespace Orrin.Client.Records;

/// <summary>How many creatures the player has killed where drops are limited.</summary>
public sealed class KillMonsterNumRecordData()
    : RowRecordData<int, TplKillMonsterNumItem>("drop_limit_rec", cols: 3, static row => row.GetInt32(0));

public struct TplKillMonsterNumItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int type => Values.Int(0);
    public readonly int killMonsterNum => Values.Int(1);
    public readonly int killBossNum => Values.Int(2);
}
