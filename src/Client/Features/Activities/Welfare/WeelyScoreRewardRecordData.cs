using Orrin.Client.Records;

namespace Orrin.Client.Features.Activities;

/// <summary>The awards for weekly points, by group and step.</summary>
public sealed class WeelyScoreRewardRecordData()
    : RowRecordData<string, WeeklyScoreRewardRecordItem>(
        DataViewRecordNameDefine.WeeklyScoreRewardRec, cols: 4, static row => $"{row.GetInt32(1)}_{row.GetInt32(2)}")
{
    public WeeklyScoreRewardRecordItem? GetRecordItem(string key) => GetValue(key);

    public WeeklyScoreRewardRecordItem? GetRecordItem(int type, int step) => GetValue($"{type}_{step}");

    public string[] GetRecordItemKeys(int type) => [.. datas.Where(item => item.Value.type == type).Select(item => item.Key)];

    /// <summary>Whether an award can be taken.</summary>
    public bool HasRedPoint() => datas.Values.Any(item => item.rewardState == 1);

    public bool HasRedPoint(int type) => datas.Values.Any(item => item.type == type && item.rewardState == 1);
}

public sealed class WeeklyScoreRewardRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>The server's name for the award, which isn't the key of this record.</summary>
    public string key => Values.Text(0);

    public int type => Values.Int(1);
    public int step => Values.Int(2);

    /// <summary>0 not earned, 1 can be taken, 2 taken.</summary>
    public int rewardState => Values.Int(3);
}
