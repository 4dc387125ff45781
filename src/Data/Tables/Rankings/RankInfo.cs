/*
 * Describes each ranking list in one row under a text key: its names and titles, its numbers and
 * its link. Nothing is derived, so the columns keep what was read and there is no step to run
 * after loading.
 */
namespace Orrin.Data.Tables;

public class RankInfo : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string Name { get; set; } = "";
    public string Title1 { get; set; } = "";
    public string Title2 { get; set; } = "";
    public string Title3 { get; set; } = "";
    public string RankName { get; set; } = "";
    public int Index { get; set; }
    public int Count { get; set; }
    public int Show { get; set; }
    public int History { get; set; }
    public string Link { get; set; } = "";
    public string UpBtnName { get; set; } = "";
    public int SubUnits { get; set; }

    public string GetKey() => ID;
}

/// <summary>The ranking lists.</summary>
[Asset("RankInfo")]
public class RankInfoData : TemplateDict<string, RankInfo>;
