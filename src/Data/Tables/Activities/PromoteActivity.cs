using System.Linq;

namespace Orrin.Data.Tables;

public class PromoteActivity : ITemplate<string>
{
    public int id { get; set; }
    public int Index { get; set; }
    public int Type { get; set; }
    public int Recommend { get; set; }
    public int LimitLevel { get; set; }
    public string Param { get; set; } = "";
    public string SpriteName { get; set; } = "";
    public int ActivityID { get; set; }
    public string ActivityName { get; set; } = "";
    public string ActivityDesc { get; set; } = "";

    public string GetKey() => $"{id}_{Index}";
}

/// <summary>Activities that make a role stronger, in groups. Not used.</summary>
[Asset("PromoteActivity")]
public class PromoteActivityData : TemplateDict<string, PromoteActivity>
{
    /// <summary>The groups, in the order of the rows.</summary>
    public List<int> GetTotalType() => [.. data.Select(static row => row.id).Distinct()];

    /// <summary>A group, sorted by <see cref="PromoteActivity.Recommend"/>.</summary>
    public List<PromoteActivity> GetActivityListByType(int type) =>
        [.. data.Where(row => row.id == type).OrderBy(static row => row.Recommend)];
}
