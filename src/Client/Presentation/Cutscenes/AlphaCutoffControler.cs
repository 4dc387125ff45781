/*
 * Raises the cutoff of a renderer's first material along a curve, frame by frame, then deactivates
 * the node and removes itself. It works on its own copy of the material, made in the first frame
 * that has one, and releases that copy when destroyed.
 */
using Orrin.Engine.Drawing;
using Orrin.Framework;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Presentation;

/// <summary>Dissolves its node from the moment it appears, and then hides it.</summary>
public sealed class AlphaCutoffControler : Component
{
    private const string Cutoff = "_Cutoff";

    private Material? _material;

    /// <summary>The dissolved part over the progress, both 0 to 1.</summary>
    public Curve mAnimationCurve { get; set; } = new() { Keys = [new(0, 0, 0, 1), new(1, 1, 1, 0)] };

    /// <summary>The duration in seconds.</summary>
    public float mCurveTimes { get; set; } = 1;

    /// <summary>The seconds since it appeared.</summary>
    [NotStored]
    public float mFactor { get; private set; }

    public static void SetAlphaCutoff(Material mat, float fAlphaCutoff)
    {
        if (mat.Has(Cutoff))
            mat.Set(Cutoff, fAlphaCutoff);
    }

    public static float GetAlphaCutoff(Material mat) => mat.Has(Cutoff) ? mat.GetFloat(Cutoff) : 0;

    protected override void OnFrame()
    {
        // Without a renderer or a first material nothing happens and no time passes, so the
        // dissolve starts late rather than partly done.
        if (Node.GetComponent<Renderer>() is not { } renderer || renderer.Materials is not [{ } shared, ..])
            return;
        // The copy keeps the change away from other users of the material. The remaining materials
        // stay as they are.
        if (_material == null)
            renderer.Materials = [_material = new(shared), .. renderer.Materials[1..]];
        mFactor += (float)World.Clock.FrameTime;
        // With 2 seconds, 0.5 elapsed gives 0.25. A duration of zero or less counts as complete
        // and ends in the first frame.
        float progress = mCurveTimes > 0 ? Math.Clamp(mFactor / mCurveTimes, 0, 1) : 1;
        SetAlphaCutoff(_material, mAnimationCurve.Evaluate(progress));
        if (progress < 1)
            return;
        Node.Active = false;
        Destroy();
    }

    protected override void OnDestroyed() => _material.OrNull()?.Release();
}
