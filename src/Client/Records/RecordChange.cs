namespace Orrin.Client.Records;

public enum RecordMode
{
    ADD = 0,
    REMOVE = 1,
    UPDATE = 2,
}

/// <summary>
/// A change of a row. If the item reads its values from the row, a removed item has them only during the call, and has none if the whole
/// table was cleared.
/// </summary>
public readonly record struct RecordChange<K, V>(RecordMode Mode, K Key, V Item);
