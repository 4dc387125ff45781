/*
 * Holds the start-up call that WorldBosses makes in OnReady, and a scene check.
 */
namespace Orrin.Client.Features.Dungeons;

public static partial class WorldBossManager
{
    public static bool BInWorldBossScene() => Unbuilt.Here(false);

    /// <summary>A role is ready.</summary>
    public static void Init() => Unbuilt.Here();
}
