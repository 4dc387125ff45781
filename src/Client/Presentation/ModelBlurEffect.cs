/*
 * Copies a body's skinned meshes as it moves and lets the copies fade out. Init must run before
 * any sampling, because the copies of all bodies share one static list, which Release ends and
 * drops. Each component takes its look from Enable, and OnLateFrame decides when to sample.
 * MineUpdate ages the shared list, so copies outlive the component that made them.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Leaves after-images of a body. The number of after-images of all bodies is limited.</summary>
public sealed class ModelBlurEffect : Component
{
    private const float IntervalSeconds = 0.06f;

    /// <summary>How far the body must have moved since the last after-image before the next one is due, in metres.</summary>
    private const float MinDistance = 0.3f;

    /// <summary>The after-images of all bodies; null outside a scene.</summary>
    private static List<AfterImage>? s_afterImageList;
    private static int s_maxSampleNum;

    private readonly List<SkinnedMeshRenderer> _skinnedMeshRenderers = [];
    private Color _blurColor = Color.Black;
    private float _survivalTime = 1;
    private float _scaleVal = 1;
    private bool _followRole;
    private float _followRoleDis = 0.5f;
    private Node? _followParent;
    private int _sampleCount;
    private bool _immediatelySample;
    private bool _autoSample;
    private Vector3 _lastPosition;
    private double _secondsSinceLast;

    private readonly record struct AfterImage(Node Node, Mesh Mesh, Material Material, double StartTime, float Seconds);

    public static void Init()
    {
        SystemSetting.imageQualityCallback.Add(UpdateMaxNum);
        UpdateMaxNum(SystemSetting.ImageQuality);
        // A list that already exists is kept, so its images go on fading.
        s_afterImageList ??= [];
    }

    public static void Release()
    {
        SystemSetting.imageQualityCallback.Remove(UpdateMaxNum);
        s_afterImageList?.ForEach(End);
        s_afterImageList = null;
    }

    /// <summary>Fades the after-images.</summary>
    public static void MineUpdate()
    {
        if (s_afterImageList is not { Count: > 0 } images)
            return;
        double now = World.Current.Clock.Time;
        // Runs backwards because RemoveAt moves the later entries down by one.
        for (int i = images.Count - 1; i >= 0; i--)
        {
            var image = images[i];
            double elapsed = now - image.StartTime;
            if (elapsed > image.Seconds || image.Node == null)
            {
                images.RemoveAt(i);
                End(image);
            }
            else
            {
                // Passes the share of life that is left: 0.25 seconds into a life of 1 second,
                // that is 0.75.
                BodyCopy.Fade(image.Material, (image.Seconds - elapsed) / image.Seconds);
            }
        }
    }

    /// <summary>Sets how the after-images look. <see cref="SampleAuto"/> or <see cref="SampleImmediately"/> starts them.</summary>
    /// <param name="bFollow">The after-images move beside the body instead of staying behind.</param>
    public void Enable(CGameObject cObj, Color color, float time, bool bFollow, float followDistance, float scale)
    {
        // If the body has no model, the list stays empty and OnLateFrame does nothing. The two
        // sampling flags aren't touched, so automatic sampling that is already running goes on
        // with the new look.
        _skinnedMeshRenderers.Clear();
        cObj.mFBX.OrNull()?.GetComponentsBelow(_skinnedMeshRenderers);
        (_followParent, _blurColor, _survivalTime) = (cObj.mVisualTrans, color, time);
        (_followRole, _followRoleDis, _scaleVal, _sampleCount) = (bFollow, followDistance, scale > 0 ? scale : 1, 0);
    }

    public void Disable()
    {
        _skinnedMeshRenderers.Clear();
        _immediatelySample = _autoSample = false;
    }

    public void SampleImmediately() => (_immediatelySample, _autoSample) = (true, false);

    /// <summary>
    /// The time starts at the full interval, so only the distance from here holds back the first
    /// after-image.
    /// </summary>
    public void SampleAuto() =>
        (_immediatelySample, _autoSample, _secondsSinceLast, _lastPosition) = (false, true, IntervalSeconds, Node.Position);

    /// <summary>
    /// With a limit of 5, five images still allow another sample and six don't. One sample can add
    /// an image for each skinned mesh. Without a list the comparison is false.
    /// </summary>
    public static bool IsAboveMax() => s_maxSampleNum < s_afterImageList?.Count;

    protected override void OnLateFrame()
    {
        if (s_afterImageList == null || _skinnedMeshRenderers.Count == 0)
            return;
        bool isDue = _autoSample && _secondsSinceLast >= IntervalSeconds && Vector3.Distance(_lastPosition, Node.Position) > MinDistance;
        // The time also restarts when the limit prevents the sample. The last position then stays,
        // so the next try needs only the interval, not another 0.3 metres.
        _secondsSinceLast = isDue ? 0 : _secondsSinceLast + World.Clock.FrameTime;
        if ((_immediatelySample || isDue) && !IsAboveMax())
            Sample();
        // A request that met the limit is dropped, not kept for a later frame.
        _immediatelySample = false;
    }

    protected override void OnDestroyed() => Disable();

    private static void UpdateMaxNum(GameQuality _) => s_maxSampleNum = SystemSetting.modelBlurSampleMaxNum;

    private static void End(AfterImage image) => BodyCopy.End(image.Node, image.Mesh);

    private void Sample()
    {
        _lastPosition = Node.Position;
        foreach (var body in _skinnedMeshRenderers)
        {
            var image = BodyCopy.Make(body, _blurColor, _followRole ? _followParent : null,
                BodyCopy.SideOffset(_sampleCount + 1, _followRoleDis), _scaleVal);
            if (image == null)
                continue;
            // Only successful copies count, so the numbers passed to SideOffset have no gaps. They
            // start at 1 after each Enable.
            _sampleCount++;
            // The list can't be null here, because OnLateFrame returns early without one.
            s_afterImageList!.Add(new(image.Node, image.Mesh!, image.Material!, World.Clock.Time, _survivalTime));
        }
    }
}
