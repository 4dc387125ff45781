namespace Orrin.Client.Movement;

/// <summary>Plays for the player while he is away.</summary>
public static partial class HangUpManager
{
    /// <summary>Ends playing by itself.</summary>
    public static void UnInit() => Unbuilt.Here();
}
