namespace Orrin.Client.MainView;

/// <summary>The quick buttons of the main window.</summary>
public static partial class FastFunctionManager
{
    /// <summary>Begins with none.</summary>
    public static void Init() => Unbuilt.Here();
}
