namespace Orrin.Client.Records;

/// <summary>The player's mounts.</summary>
public static class MountDataView
{
    /// <summary>The mount that the player uses, or null.</summary>
    public static object? GetActiveRemoteMount() => Unbuilt.Here<object?>(null);
}
