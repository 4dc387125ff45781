using Orrin.Framework.Values;

namespace Orrin.Client.Features.Dungeons;

public static partial class WorldBossManager
{
    public static void RespondBossListen(int id, ValueList args, object? context) => Unbuilt.Here();
}
