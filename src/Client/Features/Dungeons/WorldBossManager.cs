namespace Orrin.Client.Features.Dungeons;

/// <summary>The bosses of the world.</summary>
public static partial class WorldBossManager
{
    /// <summary>Forgets who waits for news of them.</summary>
    public static void ClearCallBack() => Unbuilt.Here();
}
