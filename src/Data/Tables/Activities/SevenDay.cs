using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A goal for one of a role's first seven days.</summary>
public class TplSevenDay : ITemplate<string>
{
    public int ID { get; set; }
    public int AwardStar { get; set; }
    [ItemKey] public string AwardItem { get; set; } = "";

    /// <summary>The day, from 1.</summary>
    public int IndexDay { get; set; }

    /// <summary>Where its button leads.</summary>
    public string Param { get; set; } = "";
    public int FuncType { get; set; }
    [TextKey] public string ConditionDes { get; set; } = "";
    public int Condition { get; set; }

    /// <summary>What the goal counts. A day has at most one goal of each type.</summary>
    public int Type { get; set; }

    /// <summary>Not used.</summary>
    [RunTime] public int state { get; set; }

    public string GetKey() => $"{IndexDay}_{Type}";
}

[Asset("SevenDay")]
public class SevenDayData : TemplateDict<string, TplSevenDay>
{
    public List<TplSevenDay> GetDayList(int day) => [.. data.Where(goal => goal.IndexDay == day)];

    public List<int> GetTotalDayList() => [.. data.Select(goal => goal.IndexDay).Distinct()];
}
