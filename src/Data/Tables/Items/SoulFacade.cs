using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>The effects of a class of souls on weapon and clothes.</summary>
public class SoulFacadeTpl : ITemplate<string>
{
    public string ID { get; set; } = "";

    /// <summary>The career.</summary>
    public int Professional { get; set; }
    public int Gender { get; set; }
    public int AllSoulLevel { get; set; }
    public int SoulClass { get; set; }

    /// <summary>The effect on the weapon.</summary>
    public string Weapoms { get; set; } = "";

    /// <summary>The effect on the clothes.</summary>
    public string Model { get; set; } = "";
    public string WeaponName { get; set; } = "";
    public string ClothName { get; set; } = "";

    public string GetKey() => ID;
}

[Asset("SoulFacade")]
public class SoulFacadeData : TemplateDict<string, SoulFacadeTpl>
{
    /// <summary>The effects on the weapon or the clothes for a career and sex, without consecutive duplicates.</summary>
    public List<SoulFacadeTpl> GetEnchEffs(int job, int gender, bool bWeapon)
    {
        var rows = new List<SoulFacadeTpl>();
        string last = "";
        foreach (var row in data.Where(row => row.Professional == job && row.Gender == gender))
        {
            string effect = bWeapon ? row.Weapoms : row.Model;
            if (effect != last)
                rows.Add(row);
            last = effect;
        }

        return rows;
    }
}
