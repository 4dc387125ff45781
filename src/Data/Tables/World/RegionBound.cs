/*
 * Keeps the buttons in a table by scene, so that a button is found from the number of its scene.
 */
namespace Orrin.Data.Tables;

/// <summary>A scene's button on the world map.</summary>
public class RegionBound : ITemplate<int>
{
    public string ID { get; set; } = "";
    [KeyOf(typeof(SceneClientData))] public int SceneID { get; set; }
    public int Nation { get; set; }
    public string spriteNormal { get; set; } = "";
    public string SpritePress { get; set; } = "";
    [TextKey] public string Name { get; set; } = "";
    public float posX { get; set; }
    public float posY { get; set; }
    public float PVP { get; set; }

    /// <summary>
    /// ID is not the key: two rows with the same SceneID share a key even if their IDs differ.
    /// </summary>
    public int GetKey() => SceneID;
}

[Asset("RegionBound")]
public class RegionBoundData : TemplateDict<int, RegionBound>;
