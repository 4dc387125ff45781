namespace Orrin.Client.Records;

public enum RecordMode
{
    ADD = 0,
    REMOVE = 1,
    UPDATE = 2,
}

/// <summary>A change of a row. A removed row can only be read during the call.</summary>
public readonly record struct RecordChange<K, V>(RecordMode Mode, K Key, V Item);
