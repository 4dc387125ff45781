namespace Orrin.Data.Tables;

/// <summary>A level of bian stones.</summary>
public class TplBainStoneLevel : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>The experience that the previous level needs to reach this one.</summary>
    public int NeedExp { get; set; }

    public int GetKey() => ID;
}

[Asset("BianstoneLevel")]
public class BianstoneLevelData : TemplateDict<int, TplBainStoneLevel>;
