namespace Orrin.Data.Tables;

/// <summary>The role level that opens a gem slot on a piece of equipment.</summary>
public class GemLockTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int EquipIndex { get; set; }
    public int GemIndex { get; set; }
    public int UnLockLevel { get; set; }

    public int GetKey() => ID;
}

[Asset("GemLock")]
public class GemLockData : TemplateDict<int, GemLockTpl>;
