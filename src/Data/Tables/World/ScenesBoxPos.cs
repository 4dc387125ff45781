using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A chest that stands in a scene.</summary>
public class TplSceneBoxPos : ITemplate<int>
{
    public int ID { get; set; }
    public int boxType { get; set; }
    public float X { get; set; }
    public float Y { get; set; }
    public float Z { get; set; }
    public int SceneID { get; set; }

    public int GetKey() => ID;
}

/// <summary>The chests of all scenes. The game doesn't load them.</summary>
public class ScenesBoxPosData : TemplateDict<int, TplSceneBoxPos>
{
    public List<TplSceneBoxPos> GetSceneBoxList(int sceneID) => [.. data.Where(box => box.SceneID == sceneID)];
}
