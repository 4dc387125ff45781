using System.Linq;

namespace Orrin.Data.Tables;

public class GVGMapConfigTpl : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string Number { get; set; } = "";
    public int Big { get; set; }
    public string Path { get; set; } = "";
    public float XScale { get; set; }
    public float YScale { get; set; }
    public float XOffest { get; set; }
    public float YOffest { get; set; }
    public float Angle { get; set; }

    public string GetKey() => ID;
}

/// <summary>How the small map lies over the scenes of the war of guilds. The game doesn't load this table.</summary>
public class GVGMapConfigData : TemplateDict<string, GVGMapConfigTpl>
{
    public GVGMapConfigTpl? GetGCFMapConfig(int number, int big) =>
        data.FirstOrDefault(row => TemplateUtilTools.IntParse(row.Number, -1) == number && row.Big == big);
}
