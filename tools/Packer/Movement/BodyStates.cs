using System.Linq;
using Orrin.Client.Units;
using Orrin.Engine.Animation;

namespace Orrin.Packer.Movement;

/// <summary>
/// The animation state machine of people and animals: idle, run, and one state for each action, which the trigger of its name starts.
/// The trigger "Interactive" plays the clip "default", which the game replaces by any other.
/// </summary>
public static class BodyStates
{
    private const string HeightParameter = "JumpHeight";
    private const string InteractiveTrigger = "Interactive";

    /// <summary>The beginnings of names: these clips last until another trigger. "JumpDown" also ends when the body lands.</summary>
    private static readonly string[] s_lasting = ["Die", "leave", "Float", "Fly", "Jump", "SpeJump"];

    /// <summary>The beginnings of names: these clips end as soon as the person walks.</summary>
    private static readonly string[] s_interruptible = ["default", "Collection", "Animation_", "Win", "Defeat", "Show_01", "Put", "Throw"];

    /// <param name="moveParameter">The name of the bool that is set while the body moves.</param>
    /// <param name="resets">Whether all triggers and bools are reset when the body comes to rest.</param>
    public static AnimatorController Make(IEnumerable<AnimationClip> clips, string moveParameter, bool resets)
    {
        var layer = new AnimatorLayer();
        var controller = new AnimatorController { Layers = [layer], Clips = [.. clips] };
        controller.Parameters.AddRange(
        [
            new() { Name = moveParameter, Kind = ParameterKind.Bool },
            new() { Name = HeightParameter, Kind = ParameterKind.Float, Start = 100 },
            new() { Name = "RunSpeed", Kind = ParameterKind.Float, Start = 1 }, new() { Name = "Time", Kind = ParameterKind.Float },
        ]);
        layer.States.Add(new() { Name = "Idle", Tag = "IdleTag", Clip = "IdleT0", Behaviours = resets ? [nameof(IdleBehaviour)] : [],
            Transitions = [To("Run", 0.12f, When(moveParameter))] });
        layer.States.Add(new()
        {
            Name = "Run",
            Tag = "MoveTag",
            Clip = "RunT0",
            SpeedParameter = "RunSpeed",
            Behaviours = [nameof(RunBehaviour)],
            Transitions = [To("Idle", 0.2f, Unless(moveParameter))],
        });
        foreach (var clip in controller.Clips.Where(clip => !clip.Name.StartsWith("IdleT") && !clip.Name.StartsWith("RunT")))
            AddAction(controller, layer, clip.Name, moveParameter);
        return controller;
    }

    private static void AddAction(AnimatorController controller, AnimatorLayer layer, string clip, string moveParameter)
    {
        string name = clip == "default" ? InteractiveTrigger : clip;
        controller.Parameters.Add(new() { Name = name, Kind = ParameterKind.Trigger });
        layer.FromAny.Add(To(name, clip.StartsWith("Jump") || clip.StartsWith("Hurt") ? 0.06f : 0.09f, When(name)));
        var state = new AnimatorState { Name = name, Clip = clip, Tag = TagOf(clip), Behaviours = [.. BehavioursOf(clip)] };
        layer.States.Add(state);
        if (clip.StartsWith("JumpDown"))
            state.Transitions.AddRange([To("Run", 0.12f, Landed, When(moveParameter)), To("Idle", 0.2f, Landed)]);
        else if (clip is "kneel" or "Showstreets" or "Yinji2_CG" or "Yinji3_CG")
            state.Transitions.Add(To("Run", 0.15f, When(moveParameter)));
        else if (clip == "Splashing")
            state.Transitions.Add(To("Showstreets", 0.15f, exit: 0.97f));
        else if (!s_lasting.Any(clip.StartsWith))
            state.Transitions.AddRange(
                [To("Run", 0.15f, s_interruptible.Any(clip.StartsWith) ? 0.02f : 0.8f, When(moveParameter)),
                    To("Idle", 0.22f, exit: 0.97f)]);
    }

    private static AnimatorCondition Landed => new() { Parameter = HeightParameter, Kind = ConditionKind.Less, Value = 0.15f };

    private static string TagOf(string clip) =>
        clip.StartsWith("Hurt") || clip.StartsWith("Hit_") || clip is "Down" or "Fly" or "Float" ? "HurtTag"
        : clip.StartsWith("Jump") || clip.StartsWith("SpeJump") ? "QinggongTag" : "";

    private static IEnumerable<string> BehavioursOf(string clip)
    {
        if (clip == "Die")
            yield return nameof(DeadBehaviour);
        if (clip.StartsWith("attack") || clip.StartsWith("skill") || clip == "RushAttack")
            yield return nameof(AttackBehaviour);
        if (clip.StartsWith("ReadyRide"))
            yield return nameof(RideUpBehaviour);
        if (clip == "Collection")
            yield return nameof(CollectionBehaviour);
    }

    private static AnimatorTransition To(string state, float seconds, params AnimatorCondition[] conditions) =>
        new() { To = state, Duration = seconds, Conditions = [.. conditions] };

    private static AnimatorTransition To(string state, float seconds, float exit, params AnimatorCondition[] conditions) =>
        new() { To = state, Duration = seconds, ExitTime = exit, Conditions = [.. conditions] };

    private static AnimatorCondition When(string parameter) => new() { Parameter = parameter };

    private static AnimatorCondition Unless(string parameter) => new() { Parameter = parameter, Kind = ConditionKind.IsFalse };
}
