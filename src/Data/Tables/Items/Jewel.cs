using System.Linq;
using Orrin.Framework;

namespace Orrin.Data.Tables;

/// <summary>A gem. The gem of the next level has the same <see cref="ItemInfo.iItemType"/>.</summary>
public class JewelItemInfo : ItemInfo
{
    /// <summary>The colour of the dot that shows it on the player's equipment.</summary>
    public string strColorIcon { get; set; } = "";
    [KeyOf(typeof(JewelBasePackData))] public string strBasePackage { get; set; } = "";

    /// <summary>The copper for composing it from gems of lower levels.</summary>
    public int iUpMoney { get; set; }
    public int iMountCost { get; set; }
    public int iExtirpateCost { get; set; }
    public int iUpLevel { get; set; }
    public int iLevel { get; set; }

    /// <summary>Its value when gems are composed.</summary>
    public int PointValue { get; set; }

    /// <summary>Its number in messages.</summary>
    public int Index { get; set; }
}

[Asset("Jewel")]
public class JewelData : TemplateDict<string, JewelItemInfo>
{
    /// <summary>One gem for each level from 1 on, all of the first kind in the table.</summary>
    [NotStored] public List<JewelItemInfo> limitLevelList { get; } = [];

    public override void Init()
    {
        base.Init();
        limitLevelList.Clear();
        foreach (var gem in data)
        {
            if (gem.iItemType == data[0].iItemType && gem.iLevel == limitLevelList.Count + 1)
                limitLevelList.Add(gem);
        }
    }

    /// <summary>The highest level of gems that a role may mount.</summary>
    public int GetGemMountMaxLv(int roleLv) => limitLevelList.TakeWhile(gem => gem.iLimitLevel <= roleLv).LastOrDefault()?.iLevel ?? 0;
}
