/*
 * Holds the draw settings of treasure chests as plain rows, which the table class keys by their
 * ID. Nothing here parses the package and item texts or checks the numbers, so code that reads a
 * row has to interpret those strings itself.
 */
namespace Orrin.Data.Tables;

public class SnatchTresureTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int Type { get; set; }
    public int SpendType { get; set; }
    public int OneSpendValue { get; set; }
    public int TenSpendValue { get; set; }
    public int DailyFreeTimes { get; set; }
    public string OnePackage { get; set; } = "";
    public string TenPackage { get; set; } = "";
    public string SuperOnePackage { get; set; } = "";
    public string SuperTenPackage { get; set; } = "";
    public int SuperTimes { get; set; }
    public string WillFallItem { get; set; } = "";
    public string PreviewItems { get; set; } = "";
    public string Model { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>The treasure chests from which players draw.</summary>
[Asset("SnatchTresure")]
public class SnatchTresureData : TemplateDict<int, SnatchTresureTpl>;
