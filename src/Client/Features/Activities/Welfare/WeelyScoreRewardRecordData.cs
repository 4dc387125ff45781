using Orrin.Client.Records;

namespace Orrin.Client.Features.Activities;

/// <summary>The awards for points of the week, by type and step.</summary>
public sealed class WeelyScoreRewardRecordData()
    : RowRecordData<string, WeeklyScoreRewardRecordItem>(
        DataViewRecordNameDefine.WeeklyScoreRewardRec, cols: 4, static row => $"{row.GetInt32(1)}_{row.GetInt32(2)}")
{
    public WeeklyScoreRewardRecordItem? GetRecordItem(string key) => GetValue(key);

    public WeeklyScoreRewardRecordItem? GetRecordItem(int type, int step) => GetValue($"{type}_{step}");

    public string[] GetRecordItemKeys(int type) => [.. datas.Where(item => item.Value.type == type).Select(item => item.Key)];

    /// <summary>Whether an award waits.</summary>
    public bool HasRedPoint() => datas.Values.Any(item => item.rewardState == 1);

    public bool HasRedPoint(int type) => datas.Values.Any(item => item.type == type && item.rewardState == 1);
}

public sealed class WeeklyScoreRewardRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>The server's own name of the award, which is not the key of the view.</summary>
    public string key => Values.Text(0);

    public int type => Values.Int(1);
    public int step => Values.Int(2);

    /// <summary>0 not earned, 1 waits, 2 taken.</summary>
    public int rewardState => Values.Int(3);
}
