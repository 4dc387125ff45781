using System.Numerics;

namespace Orrin.Client.Movement.Tools;

/// <summary>Marks a point of a scene's net of ways, for whoever lays it out. Its node is named after its number.</summary>
public sealed class MapPathEditorPoint : Component
{
    public const string TITLE = "Point_";

    /// <summary>Keeps all marks on the ground, if it is set.</summary>
    public static Func<Vector3, bool, float>? getHeight { get; set; }

    public int index { get; set; }

    /// <summary>The numbers of the points that can be reached from here.</summary>
    public List<string> endPoints { get; set; } = [];

    public static MapPathEditorPoint create(CustomMapPoint data)
    {
        var mark = new Node(TITLE + data.Index) { Position = data.position }.AddComponent<MapPathEditorPoint>();
        (mark.index, mark.endPoints) = (data.Index, [.. data.weightDic.Keys]);
        return mark;
    }

    public void setPosition(Vector3 p) => Node.Position = p;

    public Vector3 getPosition() => Node.Position;

    protected override void OnFrame()
    {
        if (getHeight != null)
            Node.Position = Node.Position with { Y = getHeight(Node.Position, true) };
    }
}
