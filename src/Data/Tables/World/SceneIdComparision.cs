namespace Orrin.Data.Tables;

/// <summary>A scene as the maps show it.</summary>
public class SceneIdComparision : ITemplate<string>
{
    [KeyOf(typeof(SceneClientData))] public string ID { get; set; } = "";
    [KeyOf(typeof(NameStringData))] public string Name { get; set; } = "";

    /// <summary>The map, a row of <see cref="MapPropertyData"/>.</summary>
    public string RegionId { get; set; } = "";

    /// <summary>The page buttons of the map window: 1 for the scene, 2 for the world.</summary>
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

/// <summary>A place or character on the map of a scene.</summary>
public class SpecialPoint
{
    public float PosX { get; set; }
    public float PosZ { get; set; }
    public float PosY { get; set; }
    public int Type { get; set; }

    /// <summary>The key of its type's name.</summary>
    [KeyOf(typeof(UiStringData))] public string Tag { get; set; } = "";

    /// <summary>The sprite that marks it; empty for none.</summary>
    public string Sprite { get; set; } = "";

    /// <summary>The key of its name, which is also the id of a monster. For a player the name itself.</summary>
    [KeyOf(typeof(NameStringData))] public string REM2 { get; set; } = "";
    public int Level { get; set; }
}

[Asset("SceneIdComparision")]
public class SceneIdComparisionData : TemplateDict<string, SceneIdComparision>;
