using Orrin.Client.Presentation;
using Orrin.Client.Resources;

namespace Orrin.Client.Scene.Weather;

/// <summary>Shows the weather of the scene below its node, at high quality alone.</summary>
public sealed class WeatherControl : Component
{
    private Node? _effect;

    /// <summary>The weather that is shown or on its way.</summary>
    private WeatherTpl? _current;

    /// <summary>Shows a weather of the table; 0 and unknown ones are fair weather.</summary>
    public void SetWeather(int id)
    {
        if (SystemSetting.ImageQuality < GameQuality.HIGH || TemplateManager.GetTemplateData<WeatherData>() is not { } table)
            return;
        var wanted = table.HasTemplate(id) ? table.GetTemplate(id) : null;
        if (wanted == _current)
            return;
        ClearWeather();
        if (wanted == null)
            return;
        _current = wanted;
        ResourceManagerEx.LoadRes(wanted.Path, args =>
        {
            if (IsDestroyed || _current != wanted)
                ResourceManager.UnloadAsset(args[0]);
            else if (CacheObjects.Instantiate(args[0]) is { } effect)
                Show(effect, wanted);
        }, LoadedWeight.Low, TYPERES.ETE_PREFAB);
    }

    public void ClearWeather()
    {
        ResourceManager.DestroyModel(_effect, bCacheObject: false, poolName: null);
        _effect = null;
        _current = null;
    }

    /// <summary>Follows the quality of the picture.</summary>
    public void QualityChange()
    {
        if (SystemSetting.ImageQuality < GameQuality.HIGH)
            ClearWeather();
        else if (GameScene.mainScene is { } scene)
            SetWeather(scene.terrainConfig.weather);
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

    private void Show(Node effect, WeatherTpl weather)
    {
        _effect = effect;
        effect.SetParent(Node);
        effect.LocalPosition = weather.Position;
        effect.LocalEulerAngles = weather.Rotation;
        effect.LocalScale = weather.Scale;
    }
}
