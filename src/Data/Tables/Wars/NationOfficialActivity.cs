/*
 * Keeps what an activity costs in gold, its range, name and description as rows under their ID,
 * which is the key for finding one.
 */
namespace Orrin.Data.Tables;

public class NationOfficialActivityTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int Gold { get; set; }
    public string OpenRange { get; set; } = "";
    public string Name { get; set; } = "";
    public string Desc { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>The activities that officials can start for their nation.</summary>
[Asset("NationOfficialActivity")]
public class NationOfficialActivityData : TemplateDict<int, NationOfficialActivityTpl>;
