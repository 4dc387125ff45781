namespace Orrin.Client.Movement;

/// <summary>A walk into another scene that ends behind the last door.</summary>
public sealed class MapFindRoad : CrossSceneFindRoad
{
    protected override bool IsLastLeg => false;

    protected override bool EndsBehindDoor => true;

    public override bool RefreshMovePath()
    {
        if (!base.RefreshMovePath() || mPathList.Count <= 2)
            return false;
        mPathList.RemoveAt(mPathList.Count - 1);
        return true;
    }
}
