namespace Orrin.Client.Records;

/// <summary>The instances that are open to the player.</summary>
public sealed class CloneSceneRecordData()
    : RowRecordData<int, CloneSceneRecordItem>("clone_scene_rec", cols: 8, static row => row.GetInt32(0));

public sealed class CloneSceneRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public int id => Values.Int(0);
    public int type => Values.Int(1);

    /// <summary>At best 3.</summary>
    public int maxScore => Values.Int(2);

    /// <summary>1 while the award for the first full score waits.</summary>
    public int firstPass => Values.Int(3);

    public int firstEntry => Values.Int(4);

    /// <summary>Runs left today.</summary>
    public int lastTimes => Values.Int(5);

    public int maxTimes => Values.Int(6);
    public int beBuyNum => Values.Int(7);
}
