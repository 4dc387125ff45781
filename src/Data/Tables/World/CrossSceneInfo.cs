using System.Linq;
using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>The doors of a scene.</summary>
public class CrossSceneInfo : ITemplate<string>
{
    [KeyOf(typeof(SceneClientData))] public string ID { get; set; } = "";
    public List<Door> Doors { get; set; } = [];

    public string GetKey() => ID;

    public void Init()
    {
        foreach (var door in Doors)
        {
            door.SceneID = ID;
            door.Position = new Vector3(door.PosX, door.PosY, door.PosZ);
            door.ToPostion = new Vector3(door.TPosX, door.TPosY, door.TPosZ);
        }
    }
}

/// <summary>A way out of a scene, or from one island of it to another.</summary>
public class Door
{
    [Derived] public string SceneID { get; set; } = "";
    [Derived] public Vector3 Position { get; set; }

    /// <summary>The position of arrival.</summary>
    [Derived] public Vector3 ToPostion { get; set; }
    public string ID { get; set; } = "";
    public string Name { get; set; } = "";
    public float PosX { get; set; }
    public float PosY { get; set; }
    public float PosZ { get; set; }

    /// <summary>1 leads only to other scenes, 2 only to other islands, any other number to both.</summary>
    public int Type { get; set; }
    public float ay { get; set; }
    public string IslandID { get; set; } = "";
    public string ToIslandID { get; set; } = "";
    [KeyOf(typeof(SceneClientData))] public string ToSceneID { get; set; } = "";
    public float TPosX { get; set; }
    public float TPosY { get; set; }
    public float TPosZ { get; set; }
}

[Asset("CrossSceneInfo")]
public class CrossSceneInfoData : TemplateDict<string, CrossSceneInfo>
{
    /// <summary>The scenes that have a door to the given one, in ascending order and once for each door.</summary>
    public List<int> GetWorldBossScene(int sceneID) =>
        [.. from door in Doors
            where TemplateUtilTools.IntParse(door.ToSceneID) == sceneID
            let scene = TemplateUtilTools.IntParse(door.SceneID)
            orderby scene
            select scene];

    /// <summary>Where the door from one scene to another stands; zero when there is none.</summary>
    public Vector3 GetScenePos(string sceneId, string toSceneId) =>
        Doors.FirstOrDefault(door => door.SceneID == sceneId && door.ToSceneID == toSceneId)?.Position ?? Vector3.Zero;

    private IEnumerable<Door> Doors => data.SelectMany(scene => scene.Doors);
}
