namespace Orrin.Client.Presentation;

/// <summary>Plays cutscenes.</summary>
public static partial class SequenceControl
{
    /// <summary>A cutscene runs.</summary>
    public static bool isTotlePlaying => Unbuilt.Here(false);

    /// <summary>Forgets the cutscenes that wait.</summary>
    public static void ClearCGQuery() => Unbuilt.Here();

    public static void StopAllCG(bool resetCam) => Unbuilt.Here();
}
