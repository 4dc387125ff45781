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

    /// <summary>Repeats the flash, for between one and two times <see cref="singletime"/>.</summary>
    public bool loop;

    /// <summary>Leads from the first brightness to the last one, and back a part of the way twice.</summary>
    public Curve curve = new() { Keys = [new(0, 0), new(0.2f, 0.95f), new(0.3f, 0.2f), new(0.5f, 0.8f), new(0.6f, 0.4f), new(1, 1)] };

    private static readonly Color s_flashColor = new(0.78f, 0.86f, 1);

    /// <summary>The latest lightning. The next one ends it first, or the sun would keep the wrong light.</summary>
    private static LightningCurve? s_current;

    private Light? _sun;
    private (Color Color, float Brightness) _usualLight;
    private Tween? _flash;

    /// <summary>Plays the sound with an id on a node. The last argument lets it start during a cutscene, too.</summary>
    public static Action<Node, string, bool>? PlayerSound { get; set; }

    public void StartLighning()
    {
        s_current.OrNull()?.EndLightning();
        s_current = this;
        Shader.SetGlobalSwitch("MAIN_LIGHT", true);
        ShowEffect(true);
        float seconds = loop ? singletime * (1 + Random.Shared.NextSingle()) : singletime;
        TimerManager.AddTimer(TimerName, seconds, EndLightning);
        _sun = World.Find("sunLight")?.GetComponent<Light>();
        if (_sun != null)
            (_usualLight, _sun.Color) = ((_sun.Color, _sun.Intensity), s_flashColor);
        _flash = Tween.Value(startValue, endValue, singletime, SetBrightness, this).WithCurve(curve.Evaluate);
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
        if (_sun != null)
            (_sun.Color, _sun.Intensity) = _usualLight;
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
