/*
 * Places the buildings of the guild war on the map, one row for each ID, with their camp and
 * direction.
 */
namespace Orrin.Data.Tables;

public class GVGBuildingTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int Camp { get; set; }
    public string NpcID { get; set; } = "";
    public float PosX { get; set; }
    public float PosZ { get; set; }
    public float Orient { get; set; }
    public int BeAttactedPRI { get; set; }
    public int LineNum { get; set; }
    public string Desc { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>The buildings in the war of guilds.</summary>
[Asset("GuildCrossFight/GVGBuilding")]
public class GVGBuildingData : TemplateDict<int, GVGBuildingTpl>
{
    /// <summary>
    /// Gives the whole row, not just the position, or null if the ID is unknown.
    /// </summary>
    public GVGBuildingTpl? GetMapBuildingPositionData(int id) => GetTemplate(id);
}
