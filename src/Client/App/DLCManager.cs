namespace Orrin.Client.App;

/// <summary>Fetches the content that the player needs next, and single bundles anew.</summary>
public static class DLCManager
{
    /// <summary>
    /// Downloads a damaged bundle again. True when it will; then the callback always comes, with whether the bundle is sound now.
    /// </summary>
    public static bool RepairBundle(string bundleName, Action<bool> onFinish) => Unbuilt.Here(false);
}
