/*
 * Keeps the points of auto combat by ID, with the text of each position parsed into a vector, and
 * selects them by scene.
 */
using System.Linq;
using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>A position at which auto combat finds enemies.</summary>
public class HangUpPointTpl : ITemplate<int>
{
    public int ID { get; set; }
    [KeyOf(typeof(SceneClientData))] public int SceneID { get; set; }

    /// <summary>x, y and z.</summary>
    public string Position { get; set; } = "";
    [Derived] public Vector3 PositionVec { get; set; }

    public int GetKey() => ID;

    /// <summary>
    /// Until this has run, PositionVec is zero.
    /// </summary>
    public void Init() => PositionVec = TemplateUtilTools.ParseVector3(Position);
}

[Asset("HangUpPoint")]
public class HangUpPointData : TemplateDict<int, HangUpPointTpl>
{
    /// <summary>
    /// Scans the rows at each call; the new list is empty for a scene without points.
    /// </summary>
    public List<HangUpPointTpl> GetPointsByScene(int sceneId) => [.. data.Where(point => point.SceneID == sceneId)];
}
