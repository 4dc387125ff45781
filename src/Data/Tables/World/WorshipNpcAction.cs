namespace Orrin.Data.Tables;

/// <summary>The pose of a statue that shows a role of one career and sex.</summary>
public class WorshipNpcAction : ITemplate<string>
{
    public int Job { get; set; }
    public int Sex { get; set; }

    /// <summary>The animation that it is taken from.</summary>
    public string Action { get; set; } = "";

    /// <summary>The moment in it, from 0 to 1.</summary>
    public float Time { get; set; }

    public string GetKey() => $"{Job}_{Sex}";
}

[Asset("WorshipNpcAction")]
public class WorshipNpcActionData : TemplateDict<string, WorshipNpcAction>;
