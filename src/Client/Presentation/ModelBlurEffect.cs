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
    private static List<AfterImage>? afterImageList;
    private static int maxSampleNum;

    private readonly List<SkinnedMeshRenderer> skinnedMeshRenderers = [];
    private Color blurColor = Color.Black;
    private float survivalTime = 1;
    private float scaleVal = 1;
    private bool followRole;
    private float followRoleDis = 0.5f;
    private Node? followParent;
    private int sampleCount;
    private bool immediatelySample;
    private bool autoSample;
    private Vector3 _last;
    private double time;

    private readonly record struct AfterImage(Node Shape, Mesh Mesh, Material Material, double Begun, float Lasts);

    public static void Init()
    {
        SystemSetting.imageQualityCallback.Add(UpdateMaxNum);
        UpdateMaxNum(SystemSetting.ImageQuality);
        afterImageList ??= [];
    }

    public static void Release()
    {
        SystemSetting.imageQualityCallback.Remove(UpdateMaxNum);
        afterImageList?.ForEach(End);
        afterImageList = null;
    }

    /// <summary>Lets them fade. In every frame.</summary>
    public static void MineUpdate()
    {
        if (afterImageList is not { Count: > 0 } images)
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
        skinnedMeshRenderers.Clear();
        cObj.mFBX.OrNull()?.GetComponentsBelow(skinnedMeshRenderers);
        (followParent, blurColor, survivalTime) = (cObj.mVisualTrans, color, time);
        (followRole, followRoleDis, scaleVal, sampleCount) = (bFollow, followDistance, scale > 0 ? scale : 1, 0);
    }

    public void Disable()
    {
        skinnedMeshRenderers.Clear();
        immediatelySample = autoSample = false;
    }

    public void SampleImmediately() => (immediatelySample, autoSample) = (true, false);

    public void SampleAuto() => (immediatelySample, autoSample, time, _last) = (false, true, Interval, Node.Position);

    public static bool IsAboveMax() => maxSampleNum < afterImageList?.Count;

    protected override void OnLateFrame()
    {
        if (afterImageList == null || skinnedMeshRenderers.Count == 0)
            return;
        bool isDue = autoSample && time >= Interval && Vector3.Distance(_last, Node.Position) > LeastWay;
        time = isDue ? 0 : time + World.Clock.FrameTime;
        if ((immediatelySample || isDue) && !IsAboveMax())
            Sample();
        immediatelySample = false;
    }

    protected override void OnDestroyed() => Disable();

    private static void UpdateMaxNum(GameQuality _) => maxSampleNum = SystemSetting.modelBlurSampleMaxNum;

    private static void End(AfterImage image) => BodyCopy.End(image.Shape, image.Mesh);

    private void Sample()
    {
        _last = Node.Position;
        foreach (var body in skinnedMeshRenderers)
        {
            var image = BodyCopy.Make(body, blurColor, followRole ? followParent : null,
                BodyCopy.Sideways(sampleCount + 1, followRoleDis), scaleVal);
            if (image == null)
                continue;
            sampleCount++;
            afterImageList!.Add(new(image.Node, image.Mesh!, image.Material!, World.Clock.Time, survivalTime));
        }
    }
}
