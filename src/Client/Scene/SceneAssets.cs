using Orrin.Client.Resources;

namespace Orrin.Client.Scene;

/// <summary>What one scene has loaded. All of it is given back when the scene ends, and what arrives after that at once.</summary>
internal sealed class SceneAssets
{
    private readonly List<object> _held = [];
    private int _awaited;
    private bool _isOver;

    /// <summary>An answer is still missing.</summary>
    public bool IsLoading => _awaited > 0;

    /// <summary>Answers the asset, or null when it is missing or of another kind. After the scene's end there is no answer.</summary>
    public void Load<T>(string name, TYPERES kind, Action<T?> answer, LoadedWeight weight = LoadedWeight.High) where T : EngineObject
    {
        if (name.Length == 0)
        {
            answer(null);
            return;
        }

        _awaited++;
        ResourceManagerEx.LoadRes(name, args =>
        {
            _awaited--;
            if (_isOver)
            {
                ResourceManager.UnloadAsset(args[0]);
                return;
            }
            if (args[0] is { } asset)
                _held.Add(asset);
            answer((args[0] as T).OrNull());
        }, weight, kind);
    }

    public void Release()
    {
        _isOver = true;
        _held.ForEach(ResourceManager.UnloadAsset);
        _held.Clear();
    }
}
