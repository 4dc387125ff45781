using Orrin.Engine.Animation;

namespace Orrin.Engine.Tests.Animation;

/// <summary>
/// Builds a state machine for clips with known names: models stand in "IdleT0", run in "RunT0" while the bool "MoveState" is set, and play
/// any other clip once when the trigger with its name is set. "Die" doesn't end by itself.
/// </summary>
internal static class GeneratedController
{
    public const string IdleClip = "IdleT0";
    public const string RunClip = "RunT0";
    public const string MoveParameter = "MoveState";

    private const string DeathClip = "Die";

    public static AnimatorController From(IEnumerable<AnimationClip> clips, Action<AnimatorState>? configure = null)
    {
        var layer = new AnimatorLayer();
        var controller = new AnimatorController { Layers = [layer] };
        controller.Clips.AddRange(clips);
        controller.Parameters.Add(new AnimatorParameter { Name = MoveParameter, Kind = ParameterKind.Bool });
        layer.States.Add(new()
        {
            Name = "Idle", Tag = "IdleTag", Clip = IdleClip, Transitions = [TransitionTo("Run", ConditionKind.IsTrue)],
        });
        layer.States.Add(new()
        {
            Name = "Run", Tag = "MoveTag", Clip = RunClip, Transitions = [TransitionTo("Idle", ConditionKind.IsFalse)],
        });
        foreach (var clip in controller.Clips)
            if (clip.Name is not (IdleClip or RunClip))
                AddAction(controller, layer, clip);
        if (configure != null)
            layer.States.ForEach(configure);
        return controller;
    }

    private static void AddAction(AnimatorController controller, AnimatorLayer layer, AnimationClip clip)
    {
        controller.Parameters.Add(new AnimatorParameter { Name = clip.Name, Kind = ParameterKind.Trigger });
        layer.FromAny.Add(new AnimatorTransition
        {
            To = clip.Name,
            Duration = 0.08f,
            Conditions = [new AnimatorCondition { Parameter = clip.Name }],
        });
        var state = new AnimatorState { Name = clip.Name, Clip = clip.Name };
        if (clip.Name != DeathClip)
            state.Transitions.Add(new AnimatorTransition { To = "Idle", ExitTime = 1, Duration = 0.2f });
        layer.States.Add(state);
    }

    private static AnimatorTransition TransitionTo(string to, ConditionKind kind) =>
        new() { To = to, Conditions = [new AnimatorCondition { Parameter = MoveParameter, Kind = kind }] };
}
