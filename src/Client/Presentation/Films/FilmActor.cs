using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Animation;

namespace Orrin.Client.Presentation;

/// <summary>
/// A body in a film: it stands on the ground wherever the film moves it, and does what it is told once its animation runs.
/// </summary>
public sealed class FilmActor : Component
{
    private const string Runs = "Run";
    private const string Stands = "Idle";
    private const string WayToStand = "IdleT";

    /// <param name="speed">Metres a second, for who runs.</param>
    public void Act(string action, float speed)
    {
        if (Node.GetComponentBelow<Animator>(includeInactive: true) is not { } animator)
            return;
        animator.WhenInitialized(() =>
        {
            var body = Node.GetOrAddComponent<AnimatorProxy>();
            if (action is Runs or Stands)
                animator.SetBool(ActionName.AC_MoveState, action == Runs);
            else if (action.StartsWith(WayToStand, StringComparison.Ordinal))
                body.PlayAnim(ActionName.AC_IdleT, ParameterKind.Int, UtilTools.IntParse(action[WayToStand.Length..]), ObjectManager.mRole);
            else
                body.PlayAnim(Animator.Hash(action), ParameterKind.Trigger, ObjectManager.mRole);
            if (action == Runs)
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
