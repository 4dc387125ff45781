using System.Linq;
using Orrin.Framework.Tools;

namespace Orrin.Client.Records;

/// <summary>The player's score in the asura battle. There is one row.</summary>
public sealed class AsuraFightRecordData()
    : RowRecordData<int, AsuraFightRecordItem>("asura_fight_rec", cols: 4, static _ => 0)
{
    /// <summary>Called with the item, and with true when it has changed, false when it is new.</summary>
    public readonly UserDelegate OnRecordValueChange = new();

    public AsuraFightRecordItem GetCurItem() => datas.Values.FirstOrDefault();

    protected override void OnItemAdded(int key, AsuraFightRecordItem item)
    {
        base.OnItemAdded(key, item);
        OnRecordValueChange.ExecuteCalls(item, false);
    }

    protected override void OnItemChanged(int key, AsuraFightRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        OnRecordValueChange.ExecuteCalls(item, true);
    }
}

public struct AsuraFightRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int score => Values.Int(0);
    public readonly int kill => Values.Int(1);
    public readonly int dead => Values.Int(2);
    public readonly int assist => Values.Int(3);
}
