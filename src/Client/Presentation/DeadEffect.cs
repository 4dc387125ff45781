namespace Orrin.Client.Presentation;

/// <summary>Fades the picture when the player's role dies.</summary>
public static partial class DeadEffect
{
    public static void Clear() => Unbuilt.Here();
}
