using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>More experience for roles behind the world level.</summary>
public class TplWorldLevelExpRate : ITemplate<int>
{
    public int ID { get; set; }
    public int MinLevelDiff { get; set; }
    public int MaxLevelDiff { get; set; }
    public float AddExpRate { get; set; }

    public int GetKey() => ID;
}

[Asset("WorldLevelExpRate")]
public class WorldLevelExpRateData : TemplateDict<int, TplWorldLevelExpRate>
{
    /// <summary>The row for a role that is this many levels behind the world; null if none fits.</summary>
    public TplWorldLevelExpRate? GetRateData(int level) =>
        data.FirstOrDefault(row => row.MinLevelDiff <= level && level <= row.MaxLevelDiff);
}
