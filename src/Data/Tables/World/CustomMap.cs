using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>The roads of a scene, as a graph of points. The pathfinder prefers them.</summary>
public class CustomMapInfoTpl : ITemplate<int>
{
    /// <summary>The scene's resource.</summary>
    public int ID { get; set; }
    public int PointNum { get; set; }
    public List<CustomMapPoint> PointList { get; set; } = [];

    public int GetKey() => ID;

    public void Init() => PointList.ForEach(point => point.Init());
}

public class CustomMapPoint
{
    public int Index { get; set; }

    /// <summary>x, y and z.</summary>
    [Source] public string Pos { get; set; } = "";

    /// <summary>The points that can be reached from here, with the cost of the path, as "index:cost;index:cost".</summary>
    [Source] public string Weights { get; set; } = "";
    [Derived] public Vector3 position { get; set; }
    [Derived] public Dictionary<string, int> weightDic { get; set; } = [];

    internal void Init()
    {
        position = TemplateUtilTools.ParseVector3(Pos);
        weightDic = TemplateUtilTools.FormatKeyNumberDot3(Weights);
    }
}

[Asset("CustomMap")]
public class CustomMapData : TemplateDict<int, CustomMapInfoTpl>;
