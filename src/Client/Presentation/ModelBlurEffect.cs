using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Leaves pictures of a body behind it where it moves fast. All bodies together may only leave so many.</summary>
public sealed class ModelBlurEffect : Component
{
    private const float Interval = 0.06f;

    /// <summary>A body that stands would only be covered.</summary>
    private const float LeastWay = 0.3f;

    /// <summary>All that are left, of all bodies; null outside a scene.</summary>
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
    private Vector3 _last;
    private double _time;

    private readonly record struct AfterImage(Node Shape, Mesh Mesh, Material Material, double Begun, float Lasts);

    public static void Init()
    {
        SystemSetting.imageQualityCallback.Add(UpdateMaxNum);
        UpdateMaxNum(SystemSetting.ImageQuality);
        s_afterImageList ??= [];
    }

    public static void Release()
    {
        SystemSetting.imageQualityCallback.Remove(UpdateMaxNum);
        s_afterImageList?.ForEach(End);
        s_afterImageList = null;
    }

    /// <summary>Lets them fade. In every frame.</summary>
    public static void MineUpdate()
    {
        if (s_afterImageList is not { Count: > 0 } images)
            return;
        double now = World.Current.Clock.Time;
        for (int i = images.Count - 1; i >= 0; i--)
        {
            var image = images[i];
            double elapsed = now - image.Begun;
            if (elapsed > image.Lasts || image.Shape == null)
            {
                images.RemoveAt(i);
                End(image);
            }
            else
            {
                BodyCopy.Fade(image.Material, (image.Lasts - elapsed) / image.Lasts);
            }
        }
    }

    /// <summary>Says what is left behind. It needs a word to begin.</summary>
    /// <param name="bFollow">They stay beside the body instead.</param>
    public void Enable(CGameObject cObj, Color color, float time, bool bFollow, float followDistance, float scale)
    {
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

    public void SampleAuto() => (_immediatelySample, _autoSample, _time, _last) = (false, true, Interval, Node.Position);

    public static bool IsAboveMax() => s_maxSampleNum < s_afterImageList?.Count;

    protected override void OnLateFrame()
    {
        if (s_afterImageList == null || _skinnedMeshRenderers.Count == 0)
            return;
        bool isDue = _autoSample && _time >= Interval && Vector3.Distance(_last, Node.Position) > LeastWay;
        _time = isDue ? 0 : _time + World.Clock.FrameTime;
        if ((_immediatelySample || isDue) && !IsAboveMax())
            Sample();
        _immediatelySample = false;
    }

    protected override void OnDestroyed() => Disable();

    private static void UpdateMaxNum(GameQuality _) => s_maxSampleNum = SystemSetting.modelBlurSampleMaxNum;

    private static void End(AfterImage image) => BodyCopy.End(image.Shape, image.Mesh);

    private void Sample()
    {
        _last = Node.Position;
        foreach (var body in _skinnedMeshRenderers)
        {
            var image = BodyCopy.Make(body, _blurColor, _followRole ? _followParent : null,
                BodyCopy.Sideways(_sampleCount + 1, _followRoleDis), _scaleVal);
            if (image == null)
                continue;
            _sampleCount++;
            s_afterImageList!.Add(new(image.Node, image.Mesh!, image.Material!, World.Clock.Time, _survivalTime));
        }
    }
}
