/*
 * Holds the top level of the achievement groups, keyed by ID. AchivementType rows name that ID in
 * mainType, so changing one here detaches its groups.
 */
namespace Orrin.Data.Tables;

/// <summary>A main group of achievements.</summary>
public class AchivementMainType : ITemplate<int>
{
    public int ID { get; set; }
    public string name { get; set; } = "";
    [KeyOf(typeof(UiStringData))] public string nameText { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("AchivementMainType")]
public class AchivementMainTypeData : TemplateDict<int, AchivementMainType>;
