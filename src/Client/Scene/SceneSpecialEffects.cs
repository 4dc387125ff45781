using System.Numerics;
using Orrin.Client.Presentation;

namespace Orrin.Client.Scene;

/// <summary>Lets copies of an effect appear around a place of the scene now and then: birds, falling leaves.</summary>
public sealed class SceneSpecialEffects : Component
{
    /// <summary>The effect, a child of this node.</summary>
    public Node? mGoEffect;

    // How far from the effect's own place a copy may appear.
    public float mfMinX;
    public float mfMaxX;
    public float mfMinY;
    public float mfMaxY;
    public float mfMinZ;
    public float mfMaxZ;

    // Seconds between two copies.
    public float mfMinTime;
    public float mfMaxTime;

    /// <summary>Seconds that a copy lives.</summary>
    public float mfLiveTime = 3;

    private float mfBornTime;

    protected override void OnFirstFrame()
    {
        if (mGoEffect == null)
        {
            LogSystem.LogWarning("SceneSpecialEffects::not find Gameobject");
            Destroy();
            return;
        }
        mGoEffect.Active = false;
        mfBornTime = Randow(mfMinTime, mfMaxTime);
    }

    protected override void OnFrame()
    {
        mfBornTime -= (float)World.Clock.FrameTime;
        if (mfBornTime >= 0)
            return;
        mfBornTime = Randow(mfMinTime, mfMaxTime);
        PlayObject();
    }

    public void PlayObject()
    {
        if (mGoEffect == null)
            return;
        var copy = mGoEffect.Copy();
        copy.AttachTo(Node);
        (copy.LocalRotation, copy.LocalScale) = (mGoEffect.LocalRotation, mGoEffect.LocalScale);
        copy.LocalPosition = mGoEffect.LocalPosition + new Vector3(Randow(mfMinX, mfMaxX), Randow(mfMinY, mfMaxY), Randow(mfMinZ, mfMaxZ));
        copy.AddComponent<DestroyForTime>().time = mfLiveTime;
        copy.Active = true;
    }

    private static float Randow(float min, float max) => float.Lerp(min, max, Random.Shared.NextSingle());
}
