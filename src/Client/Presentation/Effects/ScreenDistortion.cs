using Orrin.Engine.Drawing;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Presentation;

/// <summary>Sends a shock wave through the picture, from its centre outwards.</summary>
public sealed class ScreenDistortion : PEBase
{
    /// <summary>For phases of the story: slow and soft.</summary>
    private static readonly SDData s_slowWave = new(orgScale: 0.8f, orgDensity: 0.3f, endScale: 3.8f,
        endDensity: 0, endTime: 1.1f, strength: 0.16f);

    /// <summary>For strong attacks: short.</summary>
    private static readonly SDData s_shortWave = new(orgScale: 0.58f, orgDensity: 4.32f, endScale: 4.47f,
        endDensity: 0, endTime: 0.3f, strength: 0.015f);

    private Material? _material;
    private Tween? _wave;

    public float density;
    public float scale = 1;

    public override int Order => (int)PictureOrder.Distortion;

    protected override bool ChangesPicture => _wave != null;

    /// <summary>The main camera's effect.</summary>
    [LiveResult]
    public static ScreenDistortion? GetInstance() => World.Current.FindByTag("MainCamera")?.GetOrAddComponent<ScreenDistortion>();

    /// <summary>Called when the role enters or leaves a phase of the story.</summary>
    public void StartDistortion() => Play(s_slowWave);

    /// <summary>Called by the animations of strong attacks.</summary>
    public void StartQGDistortion() => Play(s_shortWave);

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!Prepare(ref _material, "Vururodidi/Effect/Distortion"))
            return;
        _material!.Set("_Scale", 1 / scale);
        _material.Set("_Density", density);
        Pictures.Draw(source, destination, _material);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        _wave?.Stop();
        _wave = null;
    }

    /// <summary>Replaces a wave that is still running.</summary>
    private void Play(SDData data)
    {
        _wave?.Stop();
        _wave = null;
        if (!SystemSetting.ShowsMomentaryEffects || !Prepare(ref _material, "Vururodidi/Effect/Distortion"))
            return;
        _material!.Set("_Strength", data.strength);
        _wave = Tween.Value(0f, 1f, data.endTime, Step, this).WithEase(Ease.Linear).OnEnd(() => _wave = null);
        Step(0);

        void Step(float progress)
        {
            scale = float.Lerp(data.orgScale, data.endScale, progress);
            density = float.Lerp(data.orgDensity, data.endDensity, progress);
        }
    }

    /// <summary>The values of a wave at its start and end, and its duration in seconds.</summary>
    private sealed record SDData(float orgScale, float orgDensity, float endScale, float endDensity, float endTime, float strength);
}
