namespace Orrin.Client.Records;

/// <summary>The player's score in the asura battle. There is at most one row.</summary>
public sealed class AsuraFightRecordData()
    : RowRecordData<int, AsuraFightRecordItem>("asura_fight_rec", cols: 4, static row => row.GetInt32(0));

public struct AsuraFightRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int score => Values.Int(0);
    public readonly int kill => Values.Int(1);
    public readonly int dead => Values.Int(2);
    public readonly int assist => Values.Int(3);
}
