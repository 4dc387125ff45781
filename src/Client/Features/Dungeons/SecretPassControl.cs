namespace Orrin.Client.Features.Dungeons;

/// <summary>The gates of a dungeon.</summary>
public static partial class SecretPassControl
{
    public static void DestoryInfo() => Unbuilt.Here();
}
