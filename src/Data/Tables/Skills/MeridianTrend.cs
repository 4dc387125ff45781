namespace Orrin.Data.Tables;

/// <summary>What a meridian strengthens for a career.</summary>
public class TplMeridianTrend : ITemplate<string>
{
    public int ID { get; set; }
    public int Job { get; set; }

    /// <summary>The meridian, from 0 to 2.</summary>
    public int Type { get; set; }
    [TextKey] public string Des { get; set; } = "";

    public string GetKey() => $"{Job}_{Type}";
}

[Asset("MeridianTrend")]
public class MeridianTrendData : TemplateDict<string, TplMeridianTrend>;
