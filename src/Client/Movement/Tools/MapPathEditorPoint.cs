using System.Numerics;

namespace Orrin.Client.Movement.Tools;

/// <summary>A waypoint of a scene in the editor. Its node is named after its number.</summary>
public sealed class MapPathEditorPoint : Component
{
    public const string TITLE = "Point_";

    /// <summary>Returns the ground's height; if set, keeps all points on it.</summary>
    public static Func<Vector3, bool, float>? getHeight { get; set; }

    public int index { get; set; }

    /// <summary>The numbers of the points that are linked from here.</summary>
    public List<string> endPoints { get; set; } = [];

    public static MapPathEditorPoint create(CustomMapPoint data)
    {
        var point = new Node(TITLE + data.Index) { Position = data.position }.AddComponent<MapPathEditorPoint>();
        (point.index, point.endPoints) = (data.Index, [.. data.weightDic.Keys]);
        return point;
    }

    public void setPosition(Vector3 p) => Node.Position = p;

    public Vector3 getPosition() => Node.Position;

    protected override void OnFrame()
    {
        if (getHeight != null)
            Node.Position = Node.Position with { Y = getHeight(Node.Position, true) };
    }
}
