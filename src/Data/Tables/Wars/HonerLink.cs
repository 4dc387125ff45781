namespace Orrin.Data.Tables;

public class HonerLinkTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string Name { get; set; } = "";
    public int Num { get; set; }
    public int ActivityId { get; set; }

    public int GetKey() => ID;
}

/// <summary>The activities that the nation's window suggests for gaining honour.</summary>
[Asset("HonerLink")]
public class HonerLinkData : TemplateDict<int, HonerLinkTpl>;
