using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>
/// A way over the islands of one scene. Its doors carry the role from one to the next, in a film or in leaps; then the way is planned anew.
/// </summary>
public sealed class TeleportFindRoad : FindRoadBase
{
    /// <summary>A door that leads to other scenes only.</summary>
    private const int SceneDoor = 1;

    private List<Door> _doorList = [];
    private DoorGraph? _islands;
    private string _findTargetIslandID = "";

    protected override bool IsLastLeg => _doorList.Count == 0 || IslandOf(mCurPos) == _findTargetIslandID;

    public override void Clear()
    {
        SequenceControl.onCGCompleteCallbacks.RemoveCalls(FindRoadAfterTeleport);
        base.Clear();
        (_doorList, _islands, _findTargetIslandID) = ([], null, "");
    }

    /// <summary>The role stands on the next island.</summary>
    public void FindRoadAfterTeleport(params object?[] args) => TryCrossFindRoad();

    public void TryCrossFindRoad()
    {
        if (findTargetPos == NullVector.NULL_VECTOR3)
            return;
        _findTargetIslandID = IslandOf(findTargetPos);
        string island = IslandOf(mCurPos);
        var next = findTargetPos;
        if (island.Length > 0 && island != _findTargetIslandID)
        {
            if (_islands?.FindWay(island, _findTargetIslandID) is not [var first, ..])
            {
                GiveUp();
                return;
            }
            next = first.Place;
        }
        SequenceControl.onCGCompleteCallbacks.AppendCalls(FindRoadAfterTeleport);
        MoveTargetPoint(next);
    }

    protected override void SetOut(string sceneId, bool transfer)
    {
        if (FinishAtOnce())
            return;
        _doorList = TemplateManager.GetTemplateData<CrossSceneInfoData>()?.Find(CurrentScene)?.Doors
            .FindAll(static door => door.Type != SceneDoor) ?? [];
        _islands = new(_doorList.Select(static door => (door.IslandID, door.ToIslandID, door.Position)));
        TryCrossFindRoad();
    }

    /// <summary>A place belongs to the island of the nearest door.</summary>
    private string IslandOf(Vector3 place) => _doorList.MinBy(door => GameScene.FlatDistance(door.Position, place))?.IslandID ?? "";
}
