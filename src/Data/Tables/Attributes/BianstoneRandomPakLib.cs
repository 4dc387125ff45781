namespace Orrin.Data.Tables;

/// <summary>A possible random attribute of a bian stone or a mystical book.</summary>
public class TplBianstoneRandomPakLib : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>The library to which the row belongs.</summary>
    public int Libid { get; set; }
    public int MinPakId { get; set; }

    /// <summary>The strongest outcome, as an encoded attribute.</summary>
    public string MaxPakId { get; set; } = "";
    public int RandomRate { get; set; }
    public string IExtractRateD { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("BianstoneRandomPakLib")]
public class BianstoneRandomPakLibData : TemplateDict<int, TplBianstoneRandomPakLib>;
