using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Framework.Objects;

namespace Orrin.Client.Scene.Weather;

/// <summary>
/// Shows the weather of the scene below its node, at high quality alone. The scene's file names its usual weather; while the server names
/// another one, such as a shower, that holds.
/// </summary>
public sealed class WeatherControl : Component
{
    private Node? _effect;

    /// <summary>A shower that draws away.</summary>
    private Node? _leaving;

    /// <summary>The weather that is shown or on its way.</summary>
    private WeatherTpl? _current;

    /// <summary>How often weather was asked for: one that comes late is known by it.</summary>
    private int _requests;

    private static int Wanted
    {
        get
        {
            if (GameSceneManager.mScene is { } scene && scene.QueryPropInt(ObjPropDefine.PropWeather, out int weather) && weather > 0)
                return weather;
            return GameScene.mainScene?.terrainConfig.weather ?? 0;
        }
    }

    /// <summary>Shows a weather of the table; 0 and unknown ones are fair weather. A shower before it draws away meanwhile.</summary>
    public void SetWeather(int id)
    {
        if (SystemSetting.ImageQuality < GameQuality.HIGH || TemplateManager.GetTemplateData<WeatherData>() is not { } table)
            return;
        var wanted = table.HasTemplate(id) ? table.GetTemplate(id) : null;
        if (wanted == _current)
            return;
        LetGo();
        _current = wanted;
        int request = ++_requests;
        if (wanted == null)
            return;
        ResourceManagerEx.LoadRes(wanted.Path, args =>
        {
            if (IsDestroyed || _current == null || request != _requests)
                ResourceManager.UnloadAsset(args[0]);
            else if (CacheObjects.Instantiate(args[0]) is { } effect)
                Show(effect, wanted);
        }, LoadedWeight.Low, TYPERES.ETE_PREFAB);
    }

    /// <summary>Takes all weather away at once.</summary>
    public void ClearWeather()
    {
        End(ref _effect);
        End(ref _leaving);
        _current = null;
    }

    /// <summary>Shows the weather of the present scene, and follows the server from then on.</summary>
    public void FollowScene()
    {
        (GameSceneManager.mScene?.GetDataListener() as GameSceneListener)?.RegistPropChange(ObjPropDefine.PropWeather, Follow);
        SetWeather(Wanted);
    }

    /// <summary>Follows the quality of the picture.</summary>
    public void QualityChange()
    {
        if (SystemSetting.ImageQuality < GameQuality.HIGH)
            ClearWeather();
        else if (GameScene.mainScene is not null)
            SetWeather(Wanted);
    }

    protected override void OnCreated()
    {
        Instance.Set(this);
        SystemSetting.imageQualityCallback.Add(this, _ => QualityChange());
        QualityChange();
    }

    protected override void OnDestroyed()
    {
        ClearWeather();
    }

    private static void End(ref Node? effect)
    {
        ResourceManager.DestroyModel(effect, bCacheObject: false, poolName: null);
        effect = null;
    }

    private void Follow(string property) => SetWeather(Wanted);

    private void LetGo()
    {
        if (_effect.OrNull()?.GetComponent<Shower>() is not { } shower)
        {
            End(ref _effect);
            return;
        }

        End(ref _leaving);
        (_leaving, _effect) = (_effect, null);
        shower.End(() => End(ref _leaving));
    }

    private void Show(Node effect, WeatherTpl weather)
    {
        // There is one sky: the clouds of two showers would fight for it.
        if (effect.GetComponent<Shower>() != null)
            End(ref _leaving);
        _effect = effect;
        effect.SetParent(Node);
        effect.LocalPosition = weather.Position;
        effect.LocalEulerAngles = weather.Rotation;
        effect.LocalScale = weather.Scale;
    }
}
