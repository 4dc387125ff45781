namespace Orrin.Data.Tables;

public class PushTimeTpl : ITemplate<string>
{
    public string ID { get; set; } = "";
    public string Title { get; set; } = "";
    public string Content { get; set; } = "";
    public int Style { get; set; }
    public string Time { get; set; } = "";

    public string GetKey() => ID;
}

/// <summary>Notices for the time while the game is closed. Not used.</summary>
[Asset("PushTime")]
public class PushTimeData : TemplateDict<string, PushTimeTpl>;
