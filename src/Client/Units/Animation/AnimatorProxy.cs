using Orrin.Client.Resources;
using Orrin.Engine.Animation;

namespace Orrin.Client.Units;

/// <summary>
/// Plays animations on a model. Those that its state machine lacks replace the clip for standing, for running or for actions. They come
/// from the model itself or from the folder of its career.
/// </summary>
public sealed class AnimatorProxy : Component
{
    /// <summary>The state machine's own clips, by <see cref="StateT"/>.</summary>
    private static readonly string[] s_slotClips = ["IdleT0", "RunT0", "default"];

    private static readonly int s_idle = Animator.Hash("Idle");

    private readonly string[] _currentClips = [.. s_slotClips];
    private readonly string?[] _requestedClips = new string?[s_slotClips.Length];
    private Animator? _animator;

    private enum StateT
    {
        Idle = 0,
        Run = 1,
        Action = 2,
    }

    /// <summary>Whether the state machine is running. Before that, <see cref="RegisterAnimatorCall"/> delays calls.</summary>
    public bool bAnimatorInited => GetAnimator() is { IsInitialized: true };

    public void RegisterAnimatorCall(Action call) => GetAnimator()?.WhenInitialized(call);

    [LiveResult]
    public Animator? GetAnimator()
    {
        if (_animator == null)
            _animator = Node.GetComponentBelow<Animator>(includeInactive: true);
        return _animator.OrNull();
    }

    /// <summary>Resets the speed.</summary>
    public void ResetAnimator()
    {
        if (GetAnimator() is { } animator)
            animator.Speed = 1;
    }

    /// <summary>Restores the state machine's own clips, and drops pending requests.</summary>
    public void Clear()
    {
        Array.Clear(_requestedClips);
        s_slotClips.CopyTo(_currentClips, 0);
        foreach (string slot in s_slotClips)
            GetAnimator()?.ReplaceClip(slot, null);
    }

    /// <summary>Plays an action.</summary>
    public void PlayAnim(int animHash, ParameterKind parameterT, CGameObject? cobj)
    {
        if (GetAnimator() is not { } animator)
            return;
        if (!animator.IsInitialized)
        {
            LogSystem.LogWarning($"animator is null or not initialized,so can't play animatinon {ActionName.GetClipName(animHash)}");
        }
        else if (!animator.HasParameter(animHash))
        {
            PlayClip(StateT.Action, ActionName.GetClipName(animHash), cobj);
        }
        else if (parameterT == ParameterKind.Trigger)
        {
            animator.ResetTrigger(ActionName.AC_INTERACTIVE);
            animator.SetTrigger(animHash);
        }
    }

    public void PlayAnim(int animHash, ParameterKind parameterT, bool bValue)
    {
        if (parameterT == ParameterKind.Bool)
            GetAnimator()?.SetBool(animHash, bValue);
    }

    /// <summary>Sets the idle or run animation.</summary>
    public void PlayAnim(int animHash, ParameterKind parameterT, int ivalue, CGameObject? cobj) =>
        PlayClip(animHash == ActionName.AC_IdleT ? StateT.Idle : StateT.Run, ActionName.GetClipName(animHash, ivalue), cobj);

    /// <summary>Whether a state with this tag is playing. For "MoveTag", whether the model is set to run.</summary>
    public bool IsPlayingAnimTag(string stateTag) =>
        GetAnimator() is { } animator
        && (stateTag == ActionName.ANIMTAG_MOVE ? animator.GetBool(ActionName.AC_MoveState) : animator.GetState().Tag == stateTag);

    /// <summary>Stops what a model plays, and lets it stand.</summary>
    internal static void Rewind(Node model)
    {
        if (model.GetComponentBelow<Animator>(includeInactive: true) is not { } animator)
            return;
        if (animator.GetBehaviour<DeadBehaviour>() is { } death)
            death.callAction = null;
        animator.Speed = 1;
        animator.ResetSwitches();
        animator.SetFloat(ActionName.RunSpeed, 1);
        animator.Play(s_idle);
    }

    private static string GetAnimationPath(int job, int sex) => (job, sex) switch
    {
        (1, 1) => ResourceDefine.AnimPathForVanguardM,
        (1, _) => ResourceDefine.AnimPathForVanguardW,
        (2, 1) => ResourceDefine.AnimPathForRecluseM,
        (2, _) => ResourceDefine.AnimPathForRecluseW,
        (3, 1) => ResourceDefine.AnimPathForSlayerM,
        (3, _) => ResourceDefine.AnimPathForSlayerW,
        _ => "",
    };

    private void PlayClip(StateT state, string clip, CGameObject? cobj)
    {
        int slot = (int)state;
        if (clip.Length == 0 || GetAnimator() is not { } animator)
            return;
        if (_currentClips[slot] == clip)
        {
            // A pending request for another clip is obsolete.
            _requestedClips[slot] = null;
            StartAction(animator, state);
        }
        else
        {
            LoadClip(animator, state, clip, cobj);
        }
    }

    /// <summary>Separate from <see cref="PlayClip"/>, which runs in every step of a walk and must not allocate these closures.</summary>
    private void LoadClip(Animator animator, StateT state, string clip, CGameObject? cobj)
    {
        int slot = (int)state;
        if (animator.Controller.OrNull()?.Clips.Find(existing => existing.Name == clip).OrNull() is { } clipOfModel)
        {
            ApplyClip(state, clip, clipOfModel);
        }
        else if (_requestedClips[slot] != clip && cobj != null && GetAnimationPath(cobj.job, cobj.sex) is { Length: > 0 } folder)
        {
            _requestedClips[slot] = clip;
            ResourceManagerEx.LoadAnimationClip(folder, clip, loaded =>
            {
                if (_requestedClips[slot] == clip)
                    ApplyClip(state, clip, loaded[0] as AnimationClip);
            });
        }
    }

    /// <summary>A clip that is missing changes nothing.</summary>
    private void ApplyClip(StateT state, string name, AnimationClip? clip)
    {
        int slot = (int)state;
        _requestedClips[slot] = null;
        if (clip == null || GetAnimator() is not { } animator)
            return;
        _currentClips[slot] = name;
        animator.ReplaceClip(s_slotClips[slot], clip);
        StartAction(animator, state);
    }

    private static void StartAction(Animator animator, StateT state)
    {
        if (state == StateT.Action)
            animator.SetTrigger(ActionName.AC_INTERACTIVE);
    }
}
