using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>Where a kind of gem fits.</summary>
public class JewelUsePosTpl : ITemplate<int>
{
    /// <summary>The kind: <see cref="ItemInfo.iItemType"/>.</summary>
    public int ID { get; set; }

    /// <summary>The equipment slots.</summary>
    public string UseEquipPos { get; set; } = "";

    /// <summary>The gem slot on each of them.</summary>
    public string UseJewelPos { get; set; } = "";
    [Derived] public List<int> UseEquipPosList { get; set; } = [];
    [Derived] public List<int> UseJewelPosList { get; set; } = [];

    public int GetKey() => ID;

    public void Init()
    {
        UseEquipPosList = [.. UseEquipPos.Split(',').Select(int.Parse)];
        UseJewelPosList = [.. UseJewelPos.Split(',').Select(int.Parse)];
    }
}

[Asset("JewelUsePos")]
public class JewelUsePosData : TemplateDict<int, JewelUsePosTpl>
{
    /// <summary>The gem slot that a kind of gem takes on a piece of equipment; 1 when the table doesn't say.</summary>
    public int GetGemIndexByTypeAndEquip(int equipIndex, int itemType)
    {
        if (GetTemplate(itemType) is not { } row)
            return 1;

        int index = row.UseEquipPosList.IndexOf(equipIndex);
        return index >= 0 && index < row.UseJewelPosList.Count ? row.UseJewelPosList[index] : 1;
    }
}
