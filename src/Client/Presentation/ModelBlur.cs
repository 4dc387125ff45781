using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>
/// Leaves pictures of a body behind it, each of which fades by itself. Skills use <see cref="ModelBlurEffect"/>; this one is for models
/// that ask for it by name.
/// </summary>
public sealed class ModelBlur : Component
{
    /// <summary>How many are left, of all bodies.</summary>
    private static int sampleNum;

    private readonly List<SkinnedMeshRenderer> skinnedMeshRenderers = [];
    private Color color = new(1, 1, 1, 0.25f);
    private float lifeCycle = 2;
    private float scaleVal = 1;
    private float followDistance = 0.5f;
    private Node? followParent;
    private int sampleCount;
    private double lastCombinedTime;

    /// <summary>One picture in the next frame.</summary>
    public bool immediatelySample { get; set; }

    /// <summary>One after the other, so many seconds apart.</summary>
    public bool autoSample { get; set; }

    public float interval { get; set; }

    public static void AddSampleNum() => sampleNum++;

    public static void DelSampleNum() => sampleNum = Math.Max(sampleNum - 1, 0);

    public static bool IsAboveMax() => SystemSetting.modelBlurSampleMaxNum < sampleNum;

    /// <param name="bFollow">They stay beside the body instead.</param>
    public void Enable(CGameObject cObj, Color color, float time, bool bFollow, float followDistance, float scale)
    {
        skinnedMeshRenderers.Clear();
        cObj.mFBX.OrNull()?.GetComponentsBelow(skinnedMeshRenderers);
        (this.color, lifeCycle, this.followDistance, scaleVal, sampleCount) = (color, time, followDistance, scale == 0 ? 1 : scale, 0);
        followParent = bFollow ? cObj.mVisualTrans : null;
        Enabled = true;
    }

    public void Disable()
    {
        skinnedMeshRenderers.Clear();
        Enabled = false;
    }

    protected override void OnDisabled() => immediatelySample = false;

    protected override void OnLateFrame()
    {
        bool isDue = autoSample && World.Clock.Time - lastCombinedTime > interval;
        if (isDue)
            lastCombinedTime = World.Clock.Time;
        if ((immediatelySample || isDue) && !IsAboveMax())
            Sample();
        immediatelySample = false;
    }

    private void Sample()
    {
        foreach (var body in skinnedMeshRenderers)
            if (BodyCopy.Make(body, color, followParent, BodyCopy.Sideways(sampleCount + 1, followDistance), scaleVal).OrNull() is { } copy)
            {
                sampleCount++;
                copy.Node.AddComponent<FadeIn>().lifeCycle = lifeCycle;
            }
    }
}
