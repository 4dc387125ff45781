namespace Orrin.Client.Features.Dungeons;

/// <summary>The gates of a dungeon.</summary>
public static partial class SecretPassControl
{
    public static void DestoryInfo() => Unbuilt.Here();

    /// <summary>A film has ended: the fight goes on.</summary>
    public static void StopCG() => Unbuilt.Here();
}
