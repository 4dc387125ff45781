using Orrin.Client.Records;

namespace Orrin.Client.Features.Activities;

/// <summary>The boxes for activity points. The key is the points that a box needs.</summary>
public sealed class ActivityDegreeRecordData()
    : RowRecordData<int, ActivityDegreeRecordItem>(DataViewRecordNameDefine.ActivityDegreeRecordName,
        cols: 2, static row => row.GetInt32(0))
{
    /// <summary>Raised with a box that the server has updated.</summary>
    public Listeners<ActivityDegreeRecordItem> boxStateChangeCallBack { get; } = new();

    /// <summary>Raised when a box is added or updated.</summary>
    public Listeners<ActivityDegreeRecordData> ActivityDegreeChange { get; } = new();

    /// <summary>The points for the last box.</summary>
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

    /// <summary>0 locked, 1 can be opened, 2 opened.</summary>
    public readonly int state => Values.Int(1);

    public readonly ActivityDegree? activityDegree => TemplateManager.GetTemplateData<ActivityDegreeData>()?.Find(value);
}
