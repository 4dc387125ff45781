using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>Finds paths from scene to scene.</summary>
public sealed class CrossMapControl : Component
{
    /// <summary>The type of a door between islands of the same scene.</summary>
    private const int DoorBetweenIslands = 2;

    private DoorGraph? _scenes;
    private string _startScene = "";
    private Vector3 _startPosition;

    /// <summary>A step of a path: a position in a scene.</summary>
    public sealed class CrossPathInfo
    {
        public string toSceneID = "";
        public Vector3 toPos;
    }

    private DoorGraph? Scenes => _scenes ??= TemplateManager.GetTemplateData<CrossSceneInfoData>() is { } table
        ? new(from scene in table.GetAll()
              from door in scene.Doors
              where door.Type != DoorBetweenIslands
              select (door.SceneID, door.ToSceneID, door.Position))
        : null;

    /// <summary>Sets the start of the next path.</summary>
    public void SetRolePos(Vector3 pos) => _startPosition = pos;

    /// <summary>Sets the scene in which the next path starts.</summary>
    public void OnEnterScene(string sceneID) => _startScene = sceneID;

    public void OnLeaveScene() => _startScene = "";

    /// <summary>
    /// The steps to a position that may lie in another scene; null if no path is known. If the path leads through doors, its first step is
    /// the start.
    /// </summary>
    public List<CrossPathInfo>? FindCrossPath(string toSceneID, Vector3 toPos)
    {
        if (_startScene.Length == 0)
            return null;
        var goal = new CrossPathInfo { toSceneID = toSceneID, toPos = toPos };
        if (toSceneID.Length == 0 || toSceneID == _startScene)
            return [goal];
        return Scenes?.FindPathThroughDoors(_startScene, toSceneID) is { } doors
            ? BuildPath(_startScene, _startPosition, doors, goal)
            : null;
    }

    internal static List<CrossPathInfo> BuildPath(
        string from, Vector3 start, List<(string Area, Vector3 Position)> doors, CrossPathInfo goal) =>
    [
        new() { toSceneID = from, toPos = start },
        .. doors.Select(static door => new CrossPathInfo { toSceneID = door.Area, toPos = door.Position }),
        goal,
    ];

    protected override void OnCreated() => Instance.Set(this);
}
