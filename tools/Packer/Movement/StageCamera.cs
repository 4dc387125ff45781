/*
 * Builds an animator controller with a single layer whose states name one another, so a state can
 * point to one that is added later. Each role gets a loop of four states: a rest at the whole
 * view, a zoom in, a rest at the close view and a zoom out. Between each two roles runs a one-way
 * state for each direction. Career numbers add an opening view and a replay state per role, and
 * let the rest states choose the next role; without them, triggers do so from any state.
 */
using System.Linq;
using Orrin.Engine.Animation;

namespace Orrin.Packer.Movement;

/// <summary>
/// The state machine of the camera on the login stage. It moves from one career to another, and closer to one while "In" is set. A letter
/// stands for each career.
/// </summary>
public static class StageCamera
{
    /// <summary>
    /// Indexed by the position in the list of roles, so its order must match theirs, and a fourth
    /// role would throw. The letters end up in the names of states, clips and triggers.
    /// </summary>
    private const string CareerLetters = "pxq";
    private const string StartState = "start";
    private const float TransitionSeconds = 1.5f;
    private const float ZoomSeconds = 0.8f;
    private const float BlendSeconds = 0.15f;

    /// <param name="keep">Stores a clip as an asset.</param>
    /// <param name="usesCareerNumbers">Whether it moves to the career whose number is set. Otherwise it waits for a trigger that names the
    /// transition, such as "p2x".</param>
    public static AnimatorController Make(
        IReadOnlyList<StagePosition> roles, Framing whole, Framing close, bool usesCareerNumbers, Func<AnimationClip, AnimationClip> keep)
    {
        var layer = new AnimatorLayer();
        var controller = new AnimatorController { Layers = [layer], Parameters = [new() { Name = "In", Kind = ParameterKind.Bool }] };
        if (usesCareerNumbers)
        {
            controller.Parameters.AddRange(
            [
                new() { Name = "Career", Kind = ParameterKind.Int }, new() { Name = "Sex", Kind = ParameterKind.Int },
                new() { Name = "ChangeCareer", Kind = ParameterKind.Trigger },
            ]);
            // The opening view is taken from the first role's position, whichever career is chosen
            // afterwards.
            var far = roles[0].ViewOf(whole with { Distance = whole.Distance * 1.9f, Height = whole.Height * 1.5f });
            // Waits here until a career number matches: 2 leads to "start1", which then runs on to
            // "x".
            Add(StartState, CameraPaths.Rest(StartState, far), [.. roles.Select((_, to) => To($"{StartState}{to}", IsCareer(to)))]);
            for (int to = 0; to < roles.Count; to++)
                Add($"{StartState}{to}", CameraPaths.Transition($"{StartState}{to}", far, roles[to].ViewOf(whole), TransitionSeconds),
                    After(Name(to)));
        }

        for (int i = 0; i < roles.Count; i++)
            AddRole(i);
        return controller;

        void AddRole(int role)
        {
            string name = Name(role);
            var (far, near) = (roles[role].ViewOf(whole), roles[role].ViewOf(close));
            var others = Enumerable.Range(0, roles.Count).Where(other => other != role).ToArray();
            // Empty without career numbers, because AddTransition then makes the moves reachable
            // through triggers.
            var transitions = usesCareerNumbers
                ? others
                    .Select(other => To(TransitionName(role, other), IsCareer(other)))
                    .Append(To(name + "again", new AnimatorCondition { Parameter = "ChangeCareer" }))
                : [];
            Add(name, CameraPaths.Rest(name, far), [To(name + "in", new AnimatorCondition { Parameter = "In" }), .. transitions]);
            Add(name + "in", CameraPaths.Transition(name + "in", far, near, ZoomSeconds), After(name + "near"));
            // The only way out listed here is clearing "In", so with career numbers a change made
            // close up waits until the camera is back at rest.
            Add(name + "near", CameraPaths.Rest(name + "near", near),
                To(name + "out", new AnimatorCondition { Parameter = "In", Kind = ConditionKind.IsFalse }));
            Add(name + "out", CameraPaths.Transition(name + "out", near, far, ZoomSeconds), After(name));
            // Begins and ends at the same view, for a "ChangeCareer" that leaves the number as it
            // was.
            if (usesCareerNumbers)
                Add(name + "again", CameraPaths.Transition(name + "again", far, far, TransitionSeconds, arc: 0.9f), After(name));
            foreach (int other in others)
                AddTransition(role, other);
        }

        void AddTransition(int from, int to)
        {
            string transition = TransitionName(from, to);
            Add(transition, CameraPaths.Transition(transition, roles[from].ViewOf(whole), roles[to].ViewOf(whole), TransitionSeconds,
                arc: 1.4f), After(Name(to)));
            // With career numbers, the rest state of the first role already leads here.
            if (usesCareerNumbers)
                return;
            controller.Parameters.Add(new() { Name = transition, Kind = ParameterKind.Trigger });
            // Can interrupt a zoom too; the clip still begins at the whole view, so only the short
            // blend hides the jump.
            layer.FromAny.Add(To(transition, new AnimatorCondition { Parameter = transition }));
        }

        void Add(string state, AnimationClip clip, params AnimatorTransition[] transitions)
        {
            // The state below takes its clip name from the clip passed in, so the stored one must
            // keep that name.
            controller.Clips.Add(keep(clip));
            layer.States.Add(new() { Name = state, Clip = clip.Name, Transitions = [.. transitions] });
        }
    }

    private static string Name(int role) => CareerLetters[role].ToString();

    private static string TransitionName(int from, int to) => $"{CareerLetters[from]}2{CareerLetters[to]}";

    /// <summary>
    /// Career numbers start at 1: role 0 answers to 1, and 0 matches no role.
    /// </summary>
    private static AnimatorCondition IsCareer(int role) => new() { Parameter = "Career", Kind = ConditionKind.Equal, Value = role + 1 };

    private static AnimatorTransition To(string state, AnimatorCondition condition) =>
        new() { To = state, Duration = BlendSeconds, Conditions = [condition] };

    /// <summary>
    /// Has no condition, so the exit time alone ends the state, once its clip has played through.
    /// </summary>
    private static AnimatorTransition After(string state) => new() { To = state, Duration = BlendSeconds, ExitTime = 1 };
}
