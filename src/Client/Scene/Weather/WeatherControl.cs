using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Framework.Objects;

namespace Orrin.Client.Scene.Weather;

/// <summary>
/// Shows the scene's weather, at high quality only. The scene's file names the usual weather; another one that the server names takes
/// precedence.
/// </summary>
public sealed class WeatherControl : Component
{
    private Node? _effect;

    /// <summary>An earlier shower that is still fading.</summary>
    private Node? _endingShower;

    /// <summary>The weather that is shown or loading.</summary>
    private WeatherTpl? _current;

    /// <summary>The number of the last request; the results of earlier ones are dropped.</summary>
    private int _lastRequest;

    private static int Wanted
    {
        get
        {
            if (GameSceneManager.mScene is { } scene && scene.QueryPropInt(ObjPropDefine.PropWeather, out int weather) && weather > 0)
                return weather;
            return GameScene.mainScene?.terrainConfig.weather ?? 0;
        }
    }

    /// <summary>Shows a weather of the table; 0 and unknown ids stand for fair weather. An earlier shower fades meanwhile.</summary>
    public void SetWeather(int id)
    {
        if (SystemSetting.ImageQuality < GameQuality.HIGH || TemplateManager.GetTemplateData<WeatherData>() is not { } table)
            return;
        var wanted = table.HasTemplate(id) ? table.GetTemplate(id) : null;
        if (wanted == _current)
            return;
        EndCurrent();
        _current = wanted;
        int request = ++_lastRequest;
        if (wanted == null)
            return;
        ResourceManagerEx.LoadRes(wanted.Path, args =>
        {
            if (IsDestroyed || _current == null || request != _lastRequest)
                ResourceManager.UnloadAsset(args[0]);
            else if (CacheObjects.Instantiate(args[0]) is { } effect)
                Show(effect, wanted);
        }, LoadedWeight.Low, TYPERES.ETE_PREFAB);
    }

    /// <summary>Removes all weather at once.</summary>
    public void ClearWeather()
    {
        End(ref _effect);
        End(ref _endingShower);
        _current = null;
    }

    /// <summary>Shows the weather of the current scene and follows the server's changes.</summary>
    public void FollowScene()
    {
        (GameSceneManager.mScene?.GetDataListener() as GameSceneListener)?.RegistPropChange(ObjPropDefine.PropWeather, OnWeatherChanged);
        SetWeather(Wanted);
    }

    /// <summary>Applies another picture quality.</summary>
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

    private void OnWeatherChanged(string property) => SetWeather(Wanted);

    private void EndCurrent()
    {
        if (_effect.OrNull()?.GetComponent<Shower>() is not { } shower)
        {
            End(ref _effect);
            return;
        }

        End(ref _endingShower);
        (_endingShower, _effect) = (_effect, null);
        shower.End(() => End(ref _endingShower));
    }

    private void Show(Node effect, WeatherTpl weather)
    {
        // Two showers would both set the clouds of the one sky.
        if (effect.GetComponent<Shower>() != null)
            End(ref _endingShower);
        _effect = effect;
        effect.SetParent(Node);
        effect.LocalPosition = weather.Position;
        effect.LocalEulerAngles = weather.Rotation;
        effect.LocalScale = weather.Scale;
    }
}
