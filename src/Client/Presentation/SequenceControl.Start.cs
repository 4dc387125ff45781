namespace Orrin.Client.Presentation;

public static partial class SequenceControl
{
    /// <summary>Fired at the end of the film, and then forgotten. Beginning a film forgets them too.</summary>
    public static UserDelegate onCGCompleteCallbacks { get; } = new();

    /// <summary>Plays a cutscene, or keeps it until the present one is over.</summary>
    /// <param name="args">The first one is the number that the mode asks for.</param>
    public static void StarCG(CGMode mode, params object[] args) => Unbuilt.Here();
}
