namespace Orrin.Data.Tables;

public class BorderHelpTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string Title { get; set; } = "";
    public string Desc { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>The texts that explain the border battle.</summary>
[Asset("BorderHelp")]
public class BorderHelpData : TemplateDict<int, BorderHelpTpl>;
