namespace Orrin.Data.Tables;

/// <summary>A scripted flight of the role.</summary>
public class QingGongConfigTpl : ITemplate<string>
{
    public string Id { get; set; } = "";
    public int Job { get; set; }

    /// <summary>1 for a flight of up to six stages, 0 for one of up to four.</summary>
    public int IsSpec { get; set; }
    public int IsAuto { get; set; }

    /// <summary>The seconds that each stage lasts, between commas. A negative number ends the flight.</summary>
    public string TimeList { get; set; } = "";
    public string StartPos { get; set; } = "";
    public string EndPos { get; set; } = "";

    public string GetKey() => Id;
}

[Asset("QingGongConfig")]
public class QingGongConfigData : TemplateDict<string, QingGongConfigTpl>
{
    public QingGongConfigTpl? GetDataByID(string id) => Find(id);
}
