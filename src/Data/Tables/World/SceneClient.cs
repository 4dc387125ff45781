using System.Linq;
using System.Numerics;

namespace Orrin.Data.Tables;

/// <summary>A scene, with the levels for which it is meant and the position of arrival.</summary>
public class SceneClient : ITemplate<int>
{
    /// <summary>Where a role arrives if no other place is given.</summary>
    [Derived] public Vector3 bornPos { get; set; }
    public int id { get; set; }
    public string resource { get; set; } = "";

    /// <summary>The kind of scene, such as "TeamScene".</summary>
    public string script { get; set; } = "";
    public int LowLevel { get; set; }
    public int HighLevel { get; set; }

    /// <summary>x, y, z and a direction in radians.</summary>
    [Source] public string BornPos { get; set; } = "";

    public int GetKey() => id;

    public void Init()
    {
        if (BornPos.Split(',') is [.. var coordinates, _])
            bornPos = TemplateUtilTools.ParseVector3(string.Join(',', coordinates));
    }
}

[Asset("SceneClient")]
public class SceneClientData : TemplateDict<int, SceneClient>
{
    /// <summary>The resource of all night cities.</summary>
    public const string NightCity = "1010";

    /// <summary>The night city for a role of the level; 0 when the level is too low for any.</summary>
    public int GetSuitScene(int level) =>
        data.Where(scene => scene.resource == NightCity && scene.LowLevel <= level).MaxBy(scene => scene.LowLevel)?.id ?? 0;

    public bool IsNightCity(int scene) => Find(scene)?.resource == NightCity;

    public List<string> GetSceneResList() => [.. data.Select(scene => scene.resource).Distinct()];
}
