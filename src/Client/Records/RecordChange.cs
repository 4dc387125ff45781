namespace Orrin.Client.Records;

public enum RecordMode
{
    ADD = 0,
    REMOVE = 1,
    UPDATE = 2,
}

/// <summary>
/// A change of a row. A removed item that reads its values from the row still has them during the call, but not afterwards. If the whole
/// table was cleared, the values are gone already.
/// </summary>
public readonly record struct RecordChange<K, V>(RecordMode Mode, K Key, V Item);
