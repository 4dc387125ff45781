namespace Orrin.Client.App;

/// <summary>The settings and switches of the running program.</summary>
public static partial class Config
{
    /// <summary>Keeps the start-up from going on.</summary>
    public static bool bGameInitFailed { get; set; }
}
