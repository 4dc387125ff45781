namespace Orrin.Data.Tables;

public class TplMarkModel : ITemplate<string>
{
    /// <summary>The mark.</summary>
    [KeyOf(typeof(MarkData))] public string ID { get; set; } = "";
    public int Level { get; set; }
    public string Resource { get; set; } = "";
    public string Effect { get; set; } = "";
    public string Icon { get; set; } = "";

    public string GetKey() => $"{ID}_{Level}";
}

[Asset("MarkModel")]
public class MarkModelData : TemplateDict<string, TplMarkModel>;
