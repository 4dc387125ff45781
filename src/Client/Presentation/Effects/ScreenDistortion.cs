using Orrin.Engine.Drawing;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Presentation;

/// <summary>Lets a wave run through the picture, from its middle outwards.</summary>
public sealed class ScreenDistortion : PEBase
{
    /// <summary>The world changes: slow and soft.</summary>
    private static readonly SDData s_groupData = new(orgScale: 0.8f, orgDensity: 0.3f, endScale: 3.8f,
        endDensity: 0, endTime: 1.1f, strength: 0.16f);

    /// <summary>Great leaps and great blows: a short shock.</summary>
    private static readonly SDData s_qinggongData = new(orgScale: 0.58f, orgDensity: 4.32f, endScale: 4.47f,
        endDensity: 0, endTime: 0.3f, strength: 0.015f);

    private Material? _material;
    private Tween? _wave;

    public float density;
    public float scale = 1;

    public override int Order => (int)PictureOrder.Wave;

    protected override bool ChangesPicture => _wave != null;

    /// <summary>That of the main camera.</summary>
    [LiveResult]
    public static ScreenDistortion? GetInstance() => World.Current.FindByTag("MainCamera")?.GetOrAddComponent<ScreenDistortion>();

    /// <summary>The wave after which the world looks different.</summary>
    public void StartDistortion() => Play(s_groupData);

    /// <summary>The wave of a great leap.</summary>
    public void StartQGDistortion() => Play(s_qinggongData);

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

    /// <summary>A new wave takes the place of one that still runs.</summary>
    private void Play(SDData data)
    {
        _wave?.Stop();
        _wave = null;
        if (!SystemSetting.ShowsMoments || !Prepare(ref _material, "Vururodidi/Effect/Distortion"))
            return;
        _material!.Set("_Strength", data.strength);
        _wave = Tween.Value(0f, 1f, data.endTime, Step, this).WithEase(Ease.Linear).OnEnd(() => _wave = null);
        Step(0);

        void Step(float part)
        {
            scale = float.Lerp(data.orgScale, data.endScale, part);
            density = float.Lerp(data.orgDensity, data.endDensity, part);
        }
    }

    /// <summary>A wave from its start to its end, in seconds.</summary>
    private sealed record SDData(float orgScale, float orgDensity, float endScale, float endDensity, float endTime, float strength);
}
