namespace Orrin.Client.Features.Rankings;

/// <summary>Asks for rankings.</summary>
public static partial class RankManager
{
    /// <summary>Forgets what was asked before.</summary>
    public static void Init() => Unbuilt.Here();
}
