/*
 * Receives the complete boss info message that WorldBosses passes on.
 */
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Dungeons;

public static partial class WorldBossManager
{
    public static void RespondBossListen(ValueList args) => Unbuilt.Here();
}
