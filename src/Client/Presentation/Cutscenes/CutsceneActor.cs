using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Animation;

namespace Orrin.Client.Presentation;

/// <summary>
/// An actor in a cutscene. It stays on the ground wherever the cutscene moves it, and acts as soon as its animator is ready.
/// </summary>
public sealed class CutsceneActor : Component
{
    private const string RunAction = "Run";
    private const string IdleAction = "Idle";
    private const string IdlePosePrefix = "IdleT";

    /// <param name="speed">Metres per second while running.</param>
    public void Act(string action, float speed)
    {
        if (Node.GetComponentBelow<Animator>(includeInactive: true) is not { } animator)
            return;
        animator.WhenInitialized(() =>
        {
            var body = Node.GetOrAddComponent<AnimatorProxy>();
            if (action is RunAction or IdleAction)
                animator.SetBool(ActionName.AC_MoveState, action == RunAction);
            else if (action.StartsWith(IdlePosePrefix, StringComparison.Ordinal))
                body.PlayAnim(
                    ActionName.AC_IdleT, ParameterKind.Int, UtilTools.IntParse(action[IdlePosePrefix.Length..]), ObjectManager.mRole);
            else
                body.PlayAnim(Animator.Hash(action), ParameterKind.Trigger, ObjectManager.mRole);
            if (action == RunAction)
                Gait.Match(animator, speed / Node.LocalScale.Y);
        });
    }

    protected override void OnLateFrame()
    {
        if (GameScene.mainScene is { terrainWalkableData: not null } scene)
            Node.Position = Node.Position with { Y = scene.SampleHeight(Node.Position with { Y = 1000 }, out _,
                canMoveHeight: 1, interpolation: true) };
    }
}
