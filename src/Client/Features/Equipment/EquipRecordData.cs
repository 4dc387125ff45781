using Orrin.Client.Records;

namespace Orrin.Client.Features.Equipment;

/// <summary>The upgrades of each equipment slot. They stay when the piece changes.</summary>
public sealed class EquipRecordData()
    : RowRecordData<int, EquipRecordItem>(DataViewRecordNameDefine.EquStrengthenRecordId, cols: 8, static row => row.GetInt32(0));

public struct EquipRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>The slot, from 1.</summary>
    public readonly int index => Values.Int(0);

    public readonly int strengthenLv => Values.Int(1);

    /// <summary>Empty without a soul.</summary>
    public readonly string enchantingId => Values.Text(2);

    public readonly int enchantingCount => Values.Int(3);
    public readonly string gemId_1 => Values.Text(4);
    public readonly string gemId_2 => Values.Text(5);
    public readonly string gemId_3 => Values.Text(6);
    public readonly string gemId_4 => Values.Text(7);
}
