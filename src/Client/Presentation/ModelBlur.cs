using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>
/// Leaves after-images behind a body, each of which fades by itself. Skills use <see cref="ModelBlurEffect"/> instead.
/// </summary>
public sealed class ModelBlur : Component
{
    /// <summary>The number of these after-images that exist now, for all bodies together.</summary>
    private static int s_sampleNum;

    private readonly List<SkinnedMeshRenderer> _skinnedMeshRenderers = [];
    private Color _color = new(1, 1, 1, 0.25f);
    private float _lifeCycle = 2;
    private float _scaleVal = 1;
    private float _followDistance = 0.5f;
    private Node? _followParent;
    private int _sampleCount;
    private double _lastCombinedTime;

    /// <summary>Requests a single after-image.</summary>
    public bool immediatelySample { get; set; }

    /// <summary>Takes one every <see cref="interval"/> seconds.</summary>
    public bool autoSample { get; set; }

    public float interval { get; set; }

    public static void AddSampleNum() => s_sampleNum++;

    public static void DelSampleNum() => s_sampleNum = Math.Max(s_sampleNum - 1, 0);

    public static bool IsAboveMax() => SystemSetting.modelBlurSampleMaxNum < s_sampleNum;

    /// <param name="bFollow">The after-images move beside the body instead of staying behind.</param>
    public void Enable(CGameObject cObj, Color color, float time, bool bFollow, float followDistance, float scale)
    {
        _skinnedMeshRenderers.Clear();
        cObj.mFBX.OrNull()?.GetComponentsBelow(_skinnedMeshRenderers);
        (_color, _lifeCycle, _followDistance, _scaleVal, _sampleCount) = (color, time, followDistance, scale == 0 ? 1 : scale, 0);
        _followParent = bFollow ? cObj.mVisualTrans : null;
        Enabled = true;
    }

    public void Disable()
    {
        _skinnedMeshRenderers.Clear();
        Enabled = false;
    }

    protected override void OnDisabled() => immediatelySample = false;

    protected override void OnLateFrame()
    {
        bool isDue = autoSample && World.Clock.Time - _lastCombinedTime > interval;
        if (isDue)
            _lastCombinedTime = World.Clock.Time;
        if ((immediatelySample || isDue) && !IsAboveMax())
            Sample();
        immediatelySample = false;
    }

    private void Sample()
    {
        foreach (var body in _skinnedMeshRenderers)
            if (BodyCopy.Make(body, _color, _followParent, BodyCopy.SideOffset(_sampleCount + 1, _followDistance), _scaleVal).OrNull()
                is { } copy)
            {
                _sampleCount++;
                copy.Node.AddComponent<FadeIn>().lifeCycle = _lifeCycle;
            }
    }
}
