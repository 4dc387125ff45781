namespace Orrin.Client.App;

/// <summary>Runs loads that wait for something.</summary>
public static partial class UtilsLoader
{
    /// <summary>Drops what still waits.</summary>
    public static void ClearAnsycCalls() => Unbuilt.Here();
}
