namespace Orrin.Client.Movement;

/// <summary>A walk within the scene: a single leg.</summary>
public sealed class SameSceneFindRoad : FindRoadBase
{
    protected override bool IsLastLeg => true;

    protected override void StartFirstLeg(string sceneId, bool transfer)
    {
        if (!FinishIfThere())
            MoveTargetPoint(findTargetPos);
    }
}
