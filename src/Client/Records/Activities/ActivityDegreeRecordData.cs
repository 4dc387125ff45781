namespace Orrin.Client.Records;

/// <summary>The boxes for activity points, by the points that they need.</summary>
public sealed class ActivityDegreeRecordData()
    : RowRecordData<int, ActivityDegreeRecordItem>(DataViewRecordNameDefine.ActivityDegreeRecordName, cols: 2, static row => row.GetInt32(0))
{
    private readonly UserDelegate boxStateChangeCallBack = new();

    /// <summary>Called after any change.</summary>
    public readonly UserDelegate ActivityDegreeChange = new();

    /// <summary>Adds a listener that hears of the item of a box that has changed.</summary>
    public void RegistBoxStateChangeCallBack(UserDelegate.OnCallBack callback) => boxStateChangeCallBack.AppendCalls(callback);

    public void UnRegistBoxStateChangeCallBack(UserDelegate.OnCallBack callback) => boxStateChangeCallBack.RemoveCalls(callback);

    /// <summary>The points that open the last box.</summary>
    public int GetMaxValue() => datas.Values.Select(box => box.value).DefaultIfEmpty().Max();

    /// <summary>Whether a box can be opened.</summary>
    public bool OnActivityDegreeChange() => datas.Values.Any(box => box.state == 1);

    protected override void OnItemAdded(int key, ActivityDegreeRecordItem item)
    {
        base.OnItemAdded(key, item);
        ActivityDegreeChange.ExecuteCalls();
    }

    protected override void OnItemChanged(int key, ActivityDegreeRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        boxStateChangeCallBack.ExecuteCalls(item);
        ActivityDegreeChange.ExecuteCalls();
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
