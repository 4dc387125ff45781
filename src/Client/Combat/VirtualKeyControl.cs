namespace Orrin.Client.Combat;

/// <summary>The keys of skills.</summary>
public static partial class VirtualKeyControl
{
    /// <summary>The server's time has changed: cooldowns are counted anew.</summary>
    public static void SynTimeCallBack() => Unbuilt.Here();
}
