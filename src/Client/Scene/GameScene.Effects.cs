using Orrin.Client.Presentation;
using Orrin.Client.Scene.Files;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene;

/// <summary>The scene's post effects, as far as the picture quality allows them. They are components of the camera.</summary>
public partial class GameScene
{
    private readonly Dictionary<string, PEBase> _effects = [];
    private readonly HashSet<string> _wantedEffects = [];
    private readonly PostEffectLists _effectLists = PostEffectLists.Current;
    private bool _hasEffects;

    /// <summary>The scene's settings of each effect, by its class name.</summary>
    public Dictionary<string, byte[]> peConfig { get; } = [];

    /// <summary>Applies another picture quality.</summary>
    public void UpdateImageEffectQuality(GameQuality quality) => ActivePostEffect(quality, SystemSetting.ImageEffectSwitch);

    /// <summary>Applies the player's switch for post effects. The basic ones don't depend on it.</summary>
    public void UpdateImageEffectSwitch(bool isOn) => ActivePostEffect(SystemSetting.ImageQuality, isOn);

    /// <summary>Turns on the effects that the scene has and the quality allows, or turns all off. Basic ones stay as they are.</summary>
    public void ActivePostEffect(GameQuality quality, bool isOn)
    {
        var allowed = _effectLists.AllowedAt(quality);
        foreach (var (name, effect) in _effects)
        {
            if (effect != null && !IsBasic(name))
                effect.Enabled = isOn && allowed.Contains(name) && _wantedEffects.Contains(name);
        }
        UpdateLensFlare();
    }

    /// <summary>Fits the fog to the view distance of the ground.</summary>
    public void UpdateFog()
    {
        float factor = terrainConfig.tileCullingFactor;
        if (_fog is { } fog)
            (Atmosphere.FogStart, Atmosphere.FogEnd) = (fog.Start * factor, fog.End * factor);
        if (mainCamera.OrNull()?.Node.GetComponent<Fog>() is { } effect)
            (effect.fogStart, effect.fogEnd) = (effect.defaultFogStart * factor, effect.defaultFogEnd * factor);
    }

    /// <summary>The sun has either rays or a flare.</summary>
    public void UpdateLensFlare()
    {
        if (sunIns.OrNull()?.GetComponent<LensFlare>() is { } flare)
            flare.Enabled = mainCamera.OrNull()?.Node.GetComponent<SunShafts>() is not { Enabled: true };
    }

    /// <summary>
    /// Adds the effects to the camera, with the scene's settings. Effects without settings are off, except for the basic ones.
    /// </summary>
    private void LoadPostEffectConfig()
    {
        if (_hasEffects)
            return;
        _hasEffects = true;
        foreach (string name in _effectLists.All)
        {
            if (FindEffect(name) is not { } effect)
                continue;
            _effects.Add(name, effect);
            if (peConfig.TryGetValue(name, out byte[]? settings))
                ReadSettings(name, effect, settings);
            else
                effect.Enabled = IsBasic(name);
        }
        ActivePostEffect(SystemSetting.ImageQuality, SystemSetting.ImageEffectSwitch);
        UpdateFog();
    }

    private bool IsBasic(string name) => _effectLists.Basic.Contains(name);

    [LiveResult]
    private PEBase? FindEffect(string name)
    {
        if (ComponentTypes.Find(name) is not { } type || !type.IsAssignableTo(typeof(PEBase)))
            return null;
        var present = new List<PEBase>();
        mainCamera!.Node.GetComponents(present);
        return present.Find(effect => effect.GetType() == type).OrNull() ?? (PEBase)mainCamera.Node.AddComponent(type);
    }

    private void ReadSettings(string name, PEBase effect, byte[] settings)
    {
        try
        {
            using var reader = new SceneReader(settings);
            effect.Enabled = reader.ReadBoolean();
            if (effect.Enabled)
                _wantedEffects.Add(name);
            effect.varData.Clear();
            for (int remaining = reader.ReadCount(5); remaining > 0; remaining--)
                ReadValue(reader, effect.varData);
            effect.LoadParams();
        }
        catch (Exception error)
        {
            LogSystem.LogError("the scene's settings of ", name, " can't be read: ", error);
        }
    }

    private static void ReadValue(SceneReader reader, VarParamData values)
    {
        var (kind, name) = (reader.ReadInt32(), reader.ReadString());
        switch (kind)
        {
            case 0: values.SetInt(name, reader.ReadInt32()); break;
            case 1: values.SetFloat(name, reader.ReadSingle()); break;
            case 2: values.SetColor(name, reader.ReadColor4()); break;
            case 3: values.SetVector(name, reader.ReadVector4()); break;
        }
    }

    private void EndEffects()
    {
        foreach (var effect in _effects.Values)
        {
            if (effect != null)
                effect.Enabled = false;
        }
        _effects.Clear();
    }
}
