using Orrin.Engine;

namespace Orrin.Client.App;

/// <summary>Fetches the configuration documents.</summary>
public sealed partial class ConfigUpdater : Component
{
    /// <summary>Fetches the list of servers anew.</summary>
    public IEnumerator<Wait?> LoadServerList(Action? callback)
    {
        Unbuilt.Here();
        callback?.Invoke();
        yield break;
    }
}
