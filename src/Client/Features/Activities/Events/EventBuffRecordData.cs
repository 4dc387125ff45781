using Orrin.Client.Records;

namespace Orrin.Client.Features.Activities;

/// <summary>Has one row during the hours of double experience, and is empty otherwise.</summary>
public sealed class EventBuffRecordData()
    : RowRecordData<string, EventBuffRecordItem>(DataViewRecordNameDefine.EventBuffRecord, cols: 2, static _ => BuffKey)
{
    internal const string BuffKey = "Buff_DoubleEXP_001";

    public string buffKey => BuffKey;
}

public struct EventBuffRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int type => Values.Int(0);

    /// <summary>Server time in seconds.</summary>
    public readonly long endTime => Values.Long(1);

    /// <summary>The seconds left, below 0 once it has ended.</summary>
    public readonly float remianTime => endTime - UtilTools.tick;

    public readonly BufferClinet? buffClient => TemplateManager.GetTemplateData<BufferClientData>()?.Find(EventBuffRecordData.BuffKey);
}
