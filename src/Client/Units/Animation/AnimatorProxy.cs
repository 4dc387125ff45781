using Orrin.Client.Resources;
using Orrin.Engine.Animation;

namespace Orrin.Client.Units;

/// <summary>
/// Drives the animations of a body. Its state machine knows one way to stand, one to run and one free action; others take their places as
/// clips, out of the model's own or out of the folder of its career.
/// </summary>
public sealed class AnimatorProxy : Component
{
    /// <summary>By <see cref="StateT"/>: the clips that the state machine names.</summary>
    private static readonly string[] s_slots = ["IdleT0", "RunT0", "default"];

    private static readonly int s_idle = Animator.Hash("Idle");

    private readonly string[] _shown = [.. s_slots];
    private readonly string?[] _awaited = new string?[s_slots.Length];
    private Animator? _animator;

    private enum StateT
    {
        Idle = 0,
        Run = 1,
        Action = 2,
    }

    /// <summary>The state machine runs. Before that, <see cref="RegisterAnimatorCall"/> keeps a call for later.</summary>
    public bool bAnimatorInited => GetAnimator() is { IsInitialized: true };

    public void RegisterAnimatorCall(Action call) => GetAnimator()?.WhenInitialized(call);

    [LiveResult]
    public Animator? GetAnimator()
    {
        if (_animator == null)
            _animator = Node.GetComponentBelow<Animator>(includeInactive: true);
        return _animator.OrNull();
    }

    /// <summary>Back to the usual speed.</summary>
    public void ResetAnimator()
    {
        if (GetAnimator() is { } animator)
            animator.Speed = 1;
    }

    /// <summary>Puts the model's own clips back, and forgets those that are on their way.</summary>
    public void Clear()
    {
        Array.Clear(_awaited);
        s_slots.CopyTo(_shown, 0);
        foreach (string slot in s_slots)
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
            Exchange(StateT.Action, ActionName.GetClipName(animHash), cobj);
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

    /// <summary>Chooses the way in which a body stands or runs.</summary>
    public void PlayAnim(int animHash, ParameterKind parameterT, int ivalue, CGameObject? cobj) =>
        Exchange(animHash == ActionName.AC_IdleT ? StateT.Idle : StateT.Run, ActionName.GetClipName(animHash, ivalue), cobj);

    /// <summary>Whether a state of that tag is on. "MoveTag" asks whether the body shall run.</summary>
    public bool IsPlayingAnimTag(string stateTag) =>
        GetAnimator() is { } animator
        && (stateTag == ActionName.ANIMTAG_MOVE ? animator.GetBool(ActionName.AC_MoveState) : animator.GetState().Tag == stateTag);

    /// <summary>Lets a model stand as if it had just been made.</summary>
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

    private void Exchange(StateT state, string clip, CGameObject? cobj)
    {
        int slot = (int)state;
        if (clip.Length == 0 || GetAnimator() is not { } animator)
            return;
        if (_shown[slot] == clip)
        {
            // What was asked for meanwhile is no longer wanted.
            _awaited[slot] = null;
            Begin(animator, state);
        }
        else
        {
            Fetch(animator, state, clip, cobj);
        }
    }

    /// <summary>Apart from <see cref="Exchange"/>, which runs in every frame of a walk and must not allocate these closures.</summary>
    private void Fetch(Animator animator, StateT state, string clip, CGameObject? cobj)
    {
        int slot = (int)state;
        if (animator.Controller.OrNull()?.Clips.Find(known => known.Name == clip).OrNull() is { } own)
        {
            Show(state, clip, own);
        }
        else if (_awaited[slot] != clip && cobj != null && GetAnimationPath(cobj.job, cobj.sex) is { Length: > 0 } folder)
        {
            _awaited[slot] = clip;
            ResourceManagerEx.LoadAnimationClip(folder, clip, loaded =>
            {
                if (_awaited[slot] == clip)
                    Show(state, clip, loaded[0] as AnimationClip);
            });
        }
    }

    /// <summary>A clip that is missing changes nothing.</summary>
    private void Show(StateT state, string name, AnimationClip? clip)
    {
        int slot = (int)state;
        _awaited[slot] = null;
        if (clip == null || GetAnimator() is not { } animator)
            return;
        _shown[slot] = name;
        animator.ReplaceClip(s_slots[slot], clip);
        Begin(animator, state);
    }

    private static void Begin(Animator animator, StateT state)
    {
        if (state == StateT.Action)
            animator.SetTrigger(ActionName.AC_INTERACTIVE);
    }
}
