namespace Orrin.Client.Records;

/// <summary>The awards for points of the week, by type and step.</summary>
public sealed class WeelyScoreRewardRecordData()
    : RowRecordData<string, WeeklyScoreRewardRecordItem>("weekly_score_reward_rec", cols: 4, static row => $"{row.GetInt32(1)}_{row.GetInt32(2)}");

public sealed class WeeklyScoreRewardRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public string key => Values.Text(0);
    public int type => Values.Int(1);
    public int step => Values.Int(2);
    public int rewardState => Values.Int(3);
}
