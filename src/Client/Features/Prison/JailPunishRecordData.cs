using Orrin.Client.Records;

namespace Orrin.Client.Features.Prison;

/// <summary>The reasons for the player's sentence, by time.</summary>
public sealed class JailPunishRecordData()
    : RowRecordData<long, JailPunishRecordItem>(DataViewRecordNameDefine.JailPunishRec, cols: 4, static row => row.GetInt64(3))
{
    public JailPunishRecordItem? GetFirstReson() => datas.Values.FirstOrDefault();
}

public sealed class JailPunishRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>0 for the player's own crimes, 1 if another player has delivered the player for a bounty.</summary>
    public int type => Values.Int(0);

    public string name => Values.Text(1);

    /// <summary>Seconds.</summary>
    public int addTime => Values.Int(2);

    public long time => Values.Long(3);
}
