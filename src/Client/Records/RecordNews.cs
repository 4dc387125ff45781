namespace Orrin.Client.Records;

public enum RecordMode
{
    ADD = 0,
    REMOVE = 1,
    UPDATE = 2,
}

/// <summary>What has become of one row. A removed one can be read during the call, and not after.</summary>
public readonly record struct RecordNews<K, V>(RecordMode Mode, K Key, V Item);
