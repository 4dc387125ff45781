using Orrin.Engine.Drawing;
using Orrin.Engine.Tweens;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Scene.Weather;

/// <summary>Lightning: the sun flickers along a curve, an effect shows the flash, and thunder rolls.</summary>
public sealed class LightningCurve : Component
{
    private const string TimerName = "LightningTimer";
    private const string EffectName = "EScene_Lightning01";
    private const string SoundName = "Thunder";

    /// <summary>Brightness of the sun at the start and at the end of a flash.</summary>
    public float startValue;
    public float endValue;

    /// <summary>Seconds of one flash.</summary>
    public float singletime;

    /// <summary>Flashes again, for up to twice that time.</summary>
    public bool loop;

    /// <summary>How the sun changes meanwhile; evenly when it has no keys.</summary>
    public Curve curve = new();

    private Light? _sun;
    private float _usualBrightness;
    private Tween? _flash;

    /// <summary>Plays a sound on a node; true when it belongs to a cutscene.</summary>
    public static Action<Node, string, bool>? PlayerSound { get; set; }

    public void StartLighning()
    {
        EndLightning();
        Shader.SetGlobalSwitch("MAIN_LIGHT", true);
        ShowEffect(true);
        float seconds = loop ? singletime * (1 + Random.Shared.NextSingle()) : singletime;
        TimerManager.AddTimer(TimerName, seconds, EndLightning);
        _sun = World.Find("sunLight")?.GetComponent<Light>();
        _usualBrightness = _sun.OrNull()?.Intensity ?? 0;
        _flash = Tween.Value(startValue, endValue, singletime, SetBrightness, this);
        if (curve.Keys.Count > 0)
            _flash.WithCurve(curve.Evaluate);
        if (loop)
            _flash.Loop();
        PlayerSound?.Invoke(Node, SoundName, false);
    }

    public void EndLightning(params object?[] args)
    {
        if (_flash is null)
            return;
        _flash.Stop();
        _flash = null;
        TimerManager.Destroy(TimerName);
        Shader.SetGlobalSwitch("MAIN_LIGHT", false);
        SetBrightness(_usualBrightness);
        ShowEffect(false);
    }

    protected override void OnDestroyed() => EndLightning();

    private void SetBrightness(float brightness)
    {
        if (_sun != null)
            _sun.Intensity = brightness;
    }

    private void ShowEffect(bool isShown)
    {
        if (Node.Find(EffectName) is { } effect)
            effect.Active = isShown;
    }
}
