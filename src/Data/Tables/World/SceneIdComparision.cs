namespace Orrin.Data.Tables;

/// <summary>A scene as the maps show it.</summary>
public class SceneIdComparision : ITemplate<string>
{
    /// <summary>The scene's id.</summary>
    [KeyOf(typeof(SceneClientData))] public string ID { get; set; } = "";
    [KeyOf(typeof(NameStringData))] public string Name { get; set; } = "";

    /// <summary>The map, a row of <see cref="MapPropertyData"/>.</summary>
    public string RegionId { get; set; } = "";

    /// <summary>The side buttons that the map window shows for the scene, from 1.</summary>
    [Derived] public List<int> btnList { get; set; } = [];
    [Source] public string MapBtn { get; set; } = "";

    /// <summary>The types of points that the map window lists.</summary>
    [Derived] public List<int> types { get; set; } = [];
    [Source] public string total { get; set; } = "";
    public List<SpecialPoint> SpecialPoints { get; set; } = [];

    public string GetKey() => ID;

    public void Init()
    {
        if (total == "")
            return;

        types = [.. TemplateUtilTools.Numbers(total)];
        btnList = [.. TemplateUtilTools.Numbers(MapBtn)];
    }
}

/// <summary>A marked point on the map of a scene.</summary>
public class SpecialPoint
{
    public float PosX { get; set; }
    public float PosZ { get; set; }
    public float PosY { get; set; }
    public int Type { get; set; }

    /// <summary>The name of its type in the scene.</summary>
    [KeyOf(typeof(UiStringData))] public string Tag { get; set; } = "";

    /// <summary>The sprite that marks it; empty for none.</summary>
    public string Sprite { get; set; } = "";

    /// <summary>The key of its name; for a monster its id.</summary>
    [KeyOf(typeof(NameStringData))] public string REM2 { get; set; } = "";
    public int Level { get; set; }
}

[Asset("SceneIdComparision")]
public class SceneIdComparisionData : TemplateDict<string, SceneIdComparision>;
