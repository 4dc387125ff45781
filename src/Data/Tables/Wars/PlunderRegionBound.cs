/*
 * Lists the cities with their nation, sprites, price and position. The key is ID; worldId is a
 * separate text, so finding a city by it means going through the rows.
 */
namespace Orrin.Data.Tables;

public class PlunderRegionBound : ITemplate<int>
{
    public int ID { get; set; }
    public string worldId { get; set; } = "";
    public string Name { get; set; } = "";
    public int Nation { get; set; }
    public int IsChief { get; set; }
    public string spriteNormal { get; set; } = "";
    public string spriteGray { get; set; } = "";
    public string SpritePress { get; set; } = "";
    public int FixPrice { get; set; }
    public float posX { get; set; }
    public float posY { get; set; }

    public int GetKey() => ID;
}

/// <summary>The cities that guilds fight for.</summary>
[Asset("PlunderRegionBound")]
public class PlunderRegionBoundData : TemplateDict<int, PlunderRegionBound>;
