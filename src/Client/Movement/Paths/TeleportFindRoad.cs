using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;

namespace Orrin.Client.Movement;

/// <summary>
/// A walk across the islands of one scene. Doors take the role to the next island in a cutscene or in leaps; then the walk is planned
/// again.
/// </summary>
public sealed class TeleportFindRoad : FindRoadBase
{
    /// <summary>The type of a door that leads only to other scenes.</summary>
    private const int DoorToOtherScenes = 1;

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

    /// <summary>Continues on the next island.</summary>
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
            if (_islands?.FindPathThroughDoors(island, _findTargetIslandID) is not [var first, ..])
            {
                GiveUp();
                return;
            }
            next = first.Position;
        }
        SequenceControl.onCGCompleteCallbacks.AppendCalls(FindRoadAfterTeleport);
        MoveTargetPoint(next);
    }

    protected override void StartFirstLeg(string sceneId, bool transfer)
    {
        if (FinishIfThere())
            return;
        _doorList = TemplateManager.GetTemplateData<CrossSceneInfoData>()?.Find(CurrentScene)?.Doors
            .FindAll(static door => door.Type != DoorToOtherScenes) ?? [];
        _islands = new(_doorList.Select(static door => (door.IslandID, door.ToIslandID, door.Position)));
        TryCrossFindRoad();
    }

    /// <summary>A position belongs to the island of the nearest door.</summary>
    private string IslandOf(Vector3 position) => _doorList.MinBy(door => GameScene.FlatDistance(door.Position, position))?.IslandID ?? "";
}
