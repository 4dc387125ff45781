namespace Orrin.Client.Movement;

/// <summary>A way inside the scene: one leg.</summary>
public sealed class SameSceneFindRoad : FindRoadBase
{
    protected override bool IsLastLeg => true;

    protected override void SetOut(string sceneId, bool transfer)
    {
        if (!FinishAtOnce())
            MoveTargetPoint(findTargetPos);
    }
}
