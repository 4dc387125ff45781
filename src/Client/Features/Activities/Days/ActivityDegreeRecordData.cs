using Orrin.Client.Records;

namespace Orrin.Client.Features.Activities;

/// <summary>The boxes for activity points, by the points that they need.</summary>
public sealed class ActivityDegreeRecordData()
    : RowRecordData<int, ActivityDegreeRecordItem>(DataViewRecordNameDefine.ActivityDegreeRecordName,
        cols: 2, static row => row.GetInt32(0))
{
    /// <summary>Tells of the item of a box that has changed.</summary>
    public Listeners<ActivityDegreeRecordItem> boxStateChangeCallBack { get; } = new();

    /// <summary>Tells of any change.</summary>
    public Listeners<ActivityDegreeRecordData> ActivityDegreeChange { get; } = new();

    /// <summary>The points that open the last box.</summary>
    public int GetMaxValue() => datas.Values.Select(box => box.value).DefaultIfEmpty().Max();

    /// <summary>Whether a box can be opened.</summary>
    public bool OnActivityDegreeChange() => datas.Values.Any(box => box.state == 1);

    protected override void OnItemAdded(int key, ActivityDegreeRecordItem item)
    {
        base.OnItemAdded(key, item);
        ActivityDegreeChange.Raise(this);
    }

    protected override void OnItemChanged(int key, ActivityDegreeRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        boxStateChangeCallBack.Raise(item);
        ActivityDegreeChange.Raise(this);
    }
}

public struct ActivityDegreeRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int value => Values.Int(0);

    /// <summary>1 can be opened.</summary>
    public readonly int state => Values.Int(1);

    public readonly ActivityDegree? activityDegree => TemplateManager.GetTemplateData<ActivityDegreeData>()?.Find(value);
}
