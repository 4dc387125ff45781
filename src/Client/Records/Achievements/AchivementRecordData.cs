/*
 * Rows of achievement_dst_rec are keyed by their first column, and the item reads all four columns
 * as integers by position, so the indexes must match the record's column order.
 */
namespace Orrin.Client.Records;

/// <summary>The achievements that the player has reached.</summary>
public sealed class AchivementRecordData()
    : RowRecordData<int, AchivementRecordItem>("achievement_dst_rec", cols: 4, static row => row.GetInt32(0));

public sealed class AchivementRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public int uid => Values.Int(0);
    public int achievementGet => Values.Int(1);
    public int stateAchievement => Values.Int(2);
    public int timeAchievement => Values.Int(3);
}
