namespace Orrin.Client.Scene;

/// <summary>Objects that are shown or hidden by other rules than the rest.</summary>
public static partial class SpecialCullingManager
{
    /// <summary>Makes the statues of the worshipped anew.</summary>
    public static void RefreshWorshipNpc() => Unbuilt.Here();
}
