using System.Linq;
using System.Numerics;

namespace Orrin.Data.Tables;

public class TplNightCityPoint : ITemplate<int>
{
    public int ID { get; set; }
    public int SceneID { get; set; }
    public int Index { get; set; }
    public string MonsterLevel { get; set; } = "";
    public string Pos { get; set; } = "";
    [Derived] public Vector3 flagPos { get; set; }

    public int GetKey() => ID;

    public void Init() => flagPos = TemplateUtilTools.ParseVector3(Pos);
}

/// <summary>Where guilds can plant their flags in the night cities.</summary>
[Asset("NightCityPoint")]
public class NightCityPointData : TemplateDict<int, TplNightCityPoint>
{
    public Dictionary<int, List<TplNightCityPoint>> GetScenePointDic() =>
        data.GroupBy(static point => point.SceneID).ToDictionary(static scene => scene.Key, static scene => scene.ToList());

    public List<TplNightCityPoint> GetScenePointList(int sceneID) => [.. data.Where(point => point.SceneID == sceneID)];

    /// <summary>
    /// The last place whose monsters aren't above the role's level, or else the first one. The monsters' levels rise from place to place.
    /// </summary>
    public TplNightCityPoint? GetSuitPoint(int sceneID, int level)
    {
        var points = GetScenePointList(sceneID);
        return points.FindLast(point => int.Parse(point.MonsterLevel, null) <= level) ?? points.FirstOrDefault();
    }
}
