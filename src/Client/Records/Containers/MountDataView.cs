using Orrin.Data.Protocol;

namespace Orrin.Client.Records;

/// <summary>The player's mounts.</summary>
public sealed class MountDataView() : DataViewListener(DataViewRecordNameDefine.MOUNT)
{
    /// <summary>The mount that the player uses, or null.</summary>
    public object? GetActiveRemoteMount() => Unbuilt.Here<object?>(null);
}
