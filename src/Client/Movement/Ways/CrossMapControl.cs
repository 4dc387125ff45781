using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>Knows the ways from scene to scene.</summary>
public sealed class CrossMapControl : Component
{
    /// <summary>A door between islands of one scene, which leads into no other.</summary>
    private const int IslandDoor = 2;

    private DoorGraph? _scenes;
    private string _from = "";
    private Vector3 _rolePos;

    /// <summary>A step on a way: where to walk in a scene, or on an island.</summary>
    public sealed class CrossPathInfo
    {
        public string toSceneID = "";
        public Vector3 toPos;
    }

    private DoorGraph? Scenes => _scenes ??= TemplateManager.GetTemplateData<CrossSceneInfoData>() is { } table
        ? new(from scene in table.GetAll()
              from door in scene.Doors
              where door.Type != IslandDoor
              select (door.SceneID, door.ToSceneID, door.Position))
        : null;

    /// <summary>Where the next way begins.</summary>
    public void SetRolePos(Vector3 pos) => _rolePos = pos;

    /// <summary>In which scene it begins.</summary>
    public void OnEnterScene(string sceneID) => _from = sceneID;

    public void OnLeaveScene() => _from = "";

    /// <summary>
    /// The steps to a place that may lie in another scene, or null when no doors lead there. The first step of a way through
    /// doors is where one is now.
    /// </summary>
    public List<CrossPathInfo>? FindCrossPath(string toSceneID, Vector3 toPos)
    {
        if (_from.Length == 0)
            return null;
        var goal = new CrossPathInfo { toSceneID = toSceneID, toPos = toPos };
        if (toSceneID.Length == 0 || toSceneID == _from)
            return [goal];
        return Scenes?.FindWay(_from, toSceneID) is { } doors ? Join(_from, _rolePos, doors, goal) : null;
    }

    internal static List<CrossPathInfo> Join(string from, Vector3 start, List<(string Area, Vector3 Place)> doors, CrossPathInfo goal) =>
    [
        new() { toSceneID = from, toPos = start },
        .. doors.Select(static door => new CrossPathInfo { toSceneID = door.Area, toPos = door.Place }),
        goal,
    ];

    protected override void OnCreated() => Instance.Set(this);
}
