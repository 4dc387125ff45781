/*
 * Keeps each boss as a flat row under its number; MonsterId and AwardId have no KeyOf, so nothing
 * here declares which tables they point to.
 */
namespace Orrin.Data.Tables;

/// <summary>A boss with a bounty. Not used.</summary>
public class WorldWanted : ITemplate<int>
{
    public int ID { get; set; }
    public int Level { get; set; }
    public string MonsterId { get; set; } = "";
    public string AwardId { get; set; } = "";
    public string recommendPower { get; set; } = "";
    public string bossDes { get; set; } = "";
    public string Resource { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("WorldWanted")]
public class WorldWantedData : TemplateDict<int, WorldWanted>;
