/*
 * Describes the buildings of battles and finds them by ID, by NPC or by kind. Only the search by
 * ID uses the key; the others go through the rows in order. AreaBattleData uses the same row type,
 * so a changed column affects both tables.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class BattleBuilding : ITemplate<string>
{
    public string ID { get; set; } = "";
    public byte Type { get; set; }
    public string NpcID { get; set; } = "";
    public string Name { get; set; } = "";
    public int BuildingType { get; set; }
    public float PosX { get; set; }
    public float PosZ { get; set; }
    public string SpriteName { get; set; } = "";
    public int BeAttactedPRI { get; set; }
    public string BrokenModel { get; set; } = "";
    public string DestoryNpcID { get; set; } = "";
    public int Nation { get; set; }

    public string GetKey() => ID;
}

[Asset("BattleBuilding")]
public class BattleBuildingData : TemplateDict<string, BattleBuilding>
{
    /// <summary>
    /// The text may be just a part of NpcID. The first hit wins, and "-1" means none.
    /// </summary>
    public string GetBuildingId(string npcID) => data.FirstOrDefault(row => row.NpcID.Contains(npcID))?.ID ?? "-1";

    public List<BattleBuilding> GetBuildsByType(byte type) => [.. data.Where(row => row.Type == type)];

    public BattleBuilding? GetBuildingTpl(int buildType, int nation, byte battleType) =>
        data.FirstOrDefault(row => row.Nation == nation && row.BuildingType == buildType && row.Type == battleType);

    public BattleBuilding? GetBuildingTpl(string id) => Find(id);
}
