namespace Orrin.Client.Presentation;

public static partial class SequenceControl
{
    /// <summary>Plays a cutscene, or keeps it until the present one is over.</summary>
    /// <param name="args">The first one is the number that the mode asks for.</param>
    public static void StarCG(CGMode mode, params object[] args) => Unbuilt.Here();
}
