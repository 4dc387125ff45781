using Orrin.Client.Objects;
using Orrin.Engine;
using Orrin.Engine.Animation;

namespace Orrin.Client.Units;

/// <summary>
/// Drives the animations of a body. What its state machine doesn't know is loaded as a clip and takes the place of one that it does.
/// </summary>
public sealed partial class AnimatorProxy : Component
{
    /// <summary>The state machine runs. Before that, <see cref="RegisterAnimatorCall"/> keeps a call for later.</summary>
    public bool bAnimatorInited => Unbuilt.Here(false);

    public void RegisterAnimatorCall(Action? call) => Unbuilt.Here();

    [LiveResult]
    public Animator? GetAnimator() => Node.GetComponentBelow<Animator>(includeInactive: true);

    /// <summary>Back to the usual speed.</summary>
    public void ResetAnimator() => Unbuilt.Here();

    /// <summary>Plays an action.</summary>
    public void PlayAnim(int animHash, ParameterKind parameterT, CGameObject? cobj) => Unbuilt.Here();

    public void PlayAnim(int animHash, ParameterKind parameterT, bool bValue) => Unbuilt.Here();

    /// <summary>Chooses the way in which a body stands or runs.</summary>
    public void PlayAnim(int animHash, ParameterKind parameterT, int ivalue, CGameObject? cobj) => Unbuilt.Here();

    public bool IsPlayingAnimTag(string stateTag) => Unbuilt.Here(false);
}
