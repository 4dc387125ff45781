using System.Linq;
using Orrin.Engine.Animation;

namespace Orrin.Packer.Movement;

/// <summary>
/// The camera before the roles of the login. It rests at a career, named by its letter, goes to the next one, and comes
/// closer while "In" holds.
/// </summary>
public static class StageCamera
{
    private const string Careers = "pxq";
    private const string Start = "start";
    private const float SecondsToNext = 1.5f;
    private const float SecondsToClose = 0.8f;
    private const float Blend = 0.15f;

    /// <param name="keep">Makes an asset of a clip.</param>
    /// <param name="isFollowingNumbers">Goes to the career whose number is set; otherwise by the trigger of the way, such as "p2x".</param>
    public static AnimatorController Make(
        IReadOnlyList<StagePlace> roles, Framing whole, Framing close, bool isFollowingNumbers, Func<AnimationClip, AnimationClip> keep)
    {
        var layer = new AnimatorLayer();
        var controller = new AnimatorController { Layers = [layer], Parameters = [new() { Name = "In", Kind = ParameterKind.Bool }] };
        if (isFollowingNumbers)
        {
            controller.Parameters.AddRange(
            [
                new() { Name = "Career", Kind = ParameterKind.Int }, new() { Name = "Sex", Kind = ParameterKind.Int },
                new() { Name = "ChangeCareer", Kind = ParameterKind.Trigger },
            ]);
            var far = roles[0].ViewOf(whole with { Distance = whole.Distance * 1.9f, Height = whole.Height * 1.5f });
            Add(Start, CameraPaths.Rest(Start, far), [.. roles.Select((_, to) => To($"{Start}{to}", IsCareer(to)))]);
            for (int to = 0; to < roles.Count; to++)
                Add($"{Start}{to}", CameraPaths.Go($"{Start}{to}", far, roles[to].ViewOf(whole), SecondsToNext), After(Name(to)));
        }

        for (int i = 0; i < roles.Count; i++)
            AddRole(i);
        return controller;

        void AddRole(int role)
        {
            string name = Name(role);
            var (far, near) = (roles[role].ViewOf(whole), roles[role].ViewOf(close));
            var others = Enumerable.Range(0, roles.Count).Where(other => other != role).ToArray();
            var ways = isFollowingNumbers
                ? others
                    .Select(other => To(Way(role, other), IsCareer(other)))
                    .Append(To(name + "again", new AnimatorCondition { Parameter = "ChangeCareer" }))
                : [];
            Add(name, CameraPaths.Rest(name, far), [To(name + "in", new AnimatorCondition { Parameter = "In" }), .. ways]);
            Add(name + "in", CameraPaths.Go(name + "in", far, near, SecondsToClose), After(name + "near"));
            Add(name + "near", CameraPaths.Rest(name + "near", near),
                To(name + "out", new AnimatorCondition { Parameter = "In", Kind = ConditionKind.IsFalse }));
            Add(name + "out", CameraPaths.Go(name + "out", near, far, SecondsToClose), After(name));
            if (isFollowingNumbers)
                Add(name + "again", CameraPaths.Go(name + "again", far, far, SecondsToNext, arc: 0.9f), After(name));
            foreach (int other in others)
                AddWay(role, other);
        }

        void AddWay(int from, int to)
        {
            string way = Way(from, to);
            Add(way, CameraPaths.Go(way, roles[from].ViewOf(whole), roles[to].ViewOf(whole), SecondsToNext, arc: 1.4f), After(Name(to)));
            if (isFollowingNumbers)
                return;
            controller.Parameters.Add(new() { Name = way, Kind = ParameterKind.Trigger });
            layer.FromAny.Add(To(way, new AnimatorCondition { Parameter = way }));
        }

        void Add(string state, AnimationClip clip, params AnimatorTransition[] transitions)
        {
            controller.Clips.Add(keep(clip));
            layer.States.Add(new() { Name = state, Clip = clip.Name, Transitions = [.. transitions] });
        }
    }

    private static string Name(int role) => Careers[role].ToString();

    private static string Way(int from, int to) => $"{Careers[from]}2{Careers[to]}";

    private static AnimatorCondition IsCareer(int role) => new() { Parameter = "Career", Kind = ConditionKind.Equal, Value = role + 1 };

    private static AnimatorTransition To(string state, AnimatorCondition condition) =>
        new() { To = state, Duration = Blend, Conditions = [condition] };

    private static AnimatorTransition After(string state) => new() { To = state, Duration = Blend, ExitTime = 1 };
}
