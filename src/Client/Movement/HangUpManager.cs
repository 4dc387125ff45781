namespace Orrin.Client.Movement;

/// <summary>Plays for the player while he is away.</summary>
public static partial class HangUpManager
{
    /// <summary>Rests while the player steers.</summary>
    public static void ArtificialSleep() => Unbuilt.Here();

    /// <summary>Ends playing by itself.</summary>
    public static void UnInit() => Unbuilt.Here();
}
