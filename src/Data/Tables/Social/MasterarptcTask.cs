namespace Orrin.Data.Tables;

public class MasterarptcTaskTpl : ITemplate<string>
{
    public int ID { get; set; }
    public string AcceptTaskID { get; set; } = "";
    public string NeedItemID { get; set; } = "";
    public string ApprenticeAward { get; set; } = "";
    public string ApprenticeEAward { get; set; } = "";
    public string MasterAward { get; set; } = "";
    public string MasterEAward { get; set; } = "";

    public string GetKey() => AcceptTaskID;
}

/// <summary>The lessons of an apprentice: the quest of each, the item that it needs, and its awards.</summary>
[Asset("MasterarptcTask")]
public class MasterarptcTaskData : TemplateDict<string, MasterarptcTaskTpl>;
