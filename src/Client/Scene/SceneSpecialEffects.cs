using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Units;

namespace Orrin.Client.Scene;

/// <summary>Shows copies of an effect at random positions and times: birds, a boat that drifts by.</summary>
public sealed class SceneSpecialEffects : Component
{
    /// <summary>A copy fades out within this time.</summary>
    private const float FadeSeconds = 1;

    /// <summary>The effect to copy. Null stands for the first child of this node.</summary>
    public Node? mGoEffect;

    // The range of a copy's offset from the effect's own position.
    public float mfMinX;
    public float mfMaxX;
    public float mfMinY;
    public float mfMaxY;
    public float mfMinZ;
    public float mfMaxZ;

    // Seconds between two copies.
    public float mfMinTime;
    public float mfMaxTime;

    /// <summary>Seconds until a copy fades.</summary>
    public float mfLiveTime = 3;

    private readonly Queue<(Node Copy, double End)> _copies = [];
    private float _secondsToNextCopy;

    protected override void OnFirstFrame()
    {
        if (mGoEffect == null && Node.Children is [var first, ..])
            mGoEffect = first;
        if (mGoEffect == null)
        {
            LogSystem.LogWarning("SceneSpecialEffects::not find Gameobject");
            Destroy();
            return;
        }
        mGoEffect.Active = false;
        _secondsToNextCopy = RandomBetween(mfMinTime, mfMaxTime);
    }

    protected override void OnFrame()
    {
        while (_copies.TryPeek(out var oldest) && World.Clock.Time >= oldest.End)
        {
            _copies.Dequeue();
            if (oldest.Copy != null)
                SetAlphaForStaticUnit.Start(oldest.Copy, appears: false);
        }

        _secondsToNextCopy -= (float)World.Clock.FrameTime;
        if (_secondsToNextCopy >= 0)
            return;
        _secondsToNextCopy = RandomBetween(mfMinTime, mfMaxTime);
        PlayObject();
    }

    public void PlayObject()
    {
        if (mGoEffect == null)
            return;
        var copy = mGoEffect.Copy();
        copy.AttachTo(Node);
        (copy.LocalRotation, copy.LocalScale) = (mGoEffect.LocalRotation, mGoEffect.LocalScale);
        copy.LocalPosition = mGoEffect.LocalPosition
            + new Vector3(RandomBetween(mfMinX, mfMaxX), RandomBetween(mfMinY, mfMaxY), RandomBetween(mfMinZ, mfMaxZ));
        var end = copy.AddComponent<DestroyForTime>();
        (end.time, end.isPool) = (mfLiveTime + FadeSeconds, false);
        copy.Active = true;
        SetAlphaForStaticUnit.Start(copy, appears: true);
        _copies.Enqueue((copy, World.Clock.Time + mfLiveTime));
    }

    private static float RandomBetween(float min, float max) => float.Lerp(min, max, Random.Shared.NextSingle());
}
