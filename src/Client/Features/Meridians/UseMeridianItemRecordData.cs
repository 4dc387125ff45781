using Orrin.Client.Records;

namespace Orrin.Client.Features;

/// <summary>How often the player has used each item that helps the meridians.</summary>
public sealed class UseMeridianItemRecordData()
    : RowRecordData<string, MeridianUseItem>(DataViewRecordNameDefine.UseMeridianItemRec, cols: 2, static row => row.GetString(0))
{
    public int GetUseNumById(string id) => GetValue(id).useNum;
}

public struct MeridianUseItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly string itemId => Values.Text(0);
    public readonly int useNum => Values.Int(1);
}
