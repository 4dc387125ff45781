using System.Linq;

namespace Orrin.Data.Tables;

public class TplPromoteStage : ITemplate<int>
{
    public int id { get; set; }
    public int Level { get; set; }
    public string Des { get; set; } = "";

    public int GetKey() => id;
}

/// <summary>Advice for a stage of growth. Not used.</summary>
[Asset("PromoteStage")]
public class PromoteStageData : TemplateDict<int, TplPromoteStage>
{
    /// <summary>
    /// Takes the first match in table order, so rows must ascend by Level. With levels 10, 20 and
    /// 30, 15 gives the row for 20, and 31 gives null.
    /// </summary>
    public TplPromoteStage? GetTplDataByLevel(int level) => data.FirstOrDefault(row => row.Level >= level);
}
