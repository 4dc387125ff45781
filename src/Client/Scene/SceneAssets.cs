using Orrin.Client.Resources;

namespace Orrin.Client.Scene;

/// <summary>The assets of one scene. They are unloaded when the scene ends. Assets that arrive later are unloaded at once.</summary>
internal sealed class SceneAssets
{
    private readonly List<object> _loaded = [];
    private int _pending;
    private bool _isReleased;

    public bool IsLoading => _pending > 0;

    /// <summary>
    /// Passes the asset on, or null when it is missing or of another type. One that arrives after the scene's end isn't passed on.
    /// </summary>
    public void Load<T>(string name, TYPERES kind, Action<T?> onLoaded, LoadedWeight weight = LoadedWeight.High) where T : EngineObject
    {
        if (name.Length == 0)
        {
            onLoaded(null);
            return;
        }

        _pending++;
        ResourceManagerEx.LoadRes(name, args =>
        {
            _pending--;
            if (_isReleased)
            {
                ResourceManager.UnloadAsset(args[0]);
                return;
            }
            if (args[0] is { } asset)
                _loaded.Add(asset);
            onLoaded((args[0] as T).OrNull());
        }, weight, kind);
    }

    public void Release()
    {
        _isReleased = true;
        _loaded.ForEach(ResourceManager.UnloadAsset);
        _loaded.Clear();
    }
}
