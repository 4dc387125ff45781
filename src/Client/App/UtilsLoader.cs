namespace Orrin.Client.App;

/// <summary>Runs the steps of a start.</summary>
public sealed partial class UtilsLoader
{
    /// <summary>Drops what still waits.</summary>
    public static void ClearAnsycCalls() => Unbuilt.Here();
}
