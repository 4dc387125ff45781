using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>What a bian stone of one quality grants.</summary>
public class TplBianStoneMain : ITemplate<string>
{
    /// <summary>The item's id and the quality.</summary>
    public string ID { get; set; } = "";

    /// <summary>The number in <see cref="BianstoneAttributePackData"/> to which the stone's level is added.</summary>
    public int BasePackage { get; set; }
    public string ModifyAddPackage { get; set; } = "";
    public int SpecialPackage { get; set; }

    /// <summary>The extra experience for a stone that consumes it.</summary>
    public int AddExp { get; set; }
    public string Photo { get; set; } = "";

    /// <summary>The library of its soul's attributes; 0 for a stone without a soul.</summary>
    public int ExtractionLib { get; set; }

    /// <summary>The kind of soul; 0 for none.</summary>
    public int SoulType { get; set; }

    /// <summary>The slots that may hold it, between commas.</summary>
    public string StonePos { get; set; } = "";
    [Derived] public List<int> posList { get; set; } = [];

    public string GetKey() => ID;

    public void Init() => posList = [.. StonePos.Split(',').Select(slot => TemplateUtilTools.IntParse(slot))];
}

[Asset("BianstoneMain")]
public class BianstoneMainData : TemplateDict<string, TplBianStoneMain>
{
    public List<TplBianStoneMain> GetPosBianStoneList(int slot) => [.. data.Where(stone => stone.posList.Contains(slot))];
}
