/*
 * Holds the groups that TitleList rows name in subType, so an ID must change in both tables
 * together.
 */
namespace Orrin.Data.Tables;

/// <summary>A group of titles.</summary>
public class TitleMainType : ITemplate<int>
{
    public int ID { get; set; }
    [KeyOf(typeof(UiStringData))] public string nameText { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("TitleMainType")]
public class TitleMainTypeData : TemplateDict<int, TitleMainType>;
