using Orrin.Client.Records;

namespace Orrin.Client.Presentation;

/// <summary>The scenes whose cutscene or title card the player has seen, and the night cities that the role has visited.</summary>
public sealed class CGRecordData()
    : RowRecordData<int, CGRecordItem>(DataViewRecordNameDefine.PlayCGRecord, cols: 1, static row => row.GetInt32(0));

public struct CGRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int sceneId => Values.Int(0, -1);
}
