namespace Orrin.Client.Features.Character;

/// <summary>An item with its count: in a bag, worn, as an award, as a price …</summary>
public class PackDataViewBaseItem
{
    public int stackNumber;
    public string uniqueId = "";

    /// <summary>The power of equipment and of bian stones.</summary>
    public int battleAbility;
    public int endTime;

    /// <summary>The slot in its container, from 1.</summary>
    public int index;

    /// <summary>Multiplies the count of an award.</summary>
    public float ratio = 1;

    /// <summary>The item's template with the values of this piece; null for an unknown item or an empty slot.</summary>
    public ItemInfo? itemInfo;

    /// <summary>The item is bound to the player. Not set for worn pieces.</summary>
    public bool bLock;
    public bool bTrade;

    // Bian stones only.
    public int level;
    public int bianStoneExp;

    /// <summary>The ids of random attributes by group.</summary>
    public Dictionary<int, List<int>> packageDic = [];

    public int StackNumber => ratio < 0 ? stackNumber : (int)(ratio * stackNumber + 0.5f);

    /// <summary>The id of a bian stone's attributes, or 0.</summary>
    public int basePackage => BianStone is { } stone ? stone.BasePackage + level : 0;

    /// <summary>The experience that another bian stone gains from this one.</summary>
    public int totalExp => Enumerable.Range(1, level).Sum(step => LevelExp(step) ?? 0) + (BianStone?.AddExp ?? 0) + bianStoneExp;

    /// <summary>The experience that a bian stone needs for its next level; at the last level, what it has.</summary>
    public int NeedExp => LevelExp(level + 1) ?? bianStoneExp;

    /// <summary>The table row for a bian stone of this quality.</summary>
    public TplBianStoneMain? BianStone
        => itemInfo == null ? null : TemplateManager.GetTemplateData<BianstoneMainData>()?.Find($"{itemInfo.strID}{itemInfo.iColorLevel}");

    private static int? LevelExp(int step) => TemplateManager.GetTemplateData<BianstoneLevelData>()?.Find(step)?.NeedExp;
}

/// <summary>A piece of equipment. The upgrades of its slot are only set in the details of another player.</summary>
public class PackDataViewEquipmentItem : PackDataViewBaseItem
{
    /// <summary>The strengthening level of its slot.</summary>
    public int strLevel;
    public int equipPos;

    /// <summary>The gems by socket; null in an empty one.</summary>
    public List<ItemInfo>? mountInfos;
    public int enchantBasePack;
    public string enchantId = "";
}

/// <summary>A gem in the bag or in the equipment.</summary>
public class PackDataViewJewelItem : PackDataViewBaseItem
{
    /// <summary>The equipment slot that holds it; 0 for a gem in the bag.</summary>
    public int partIndex;

    /// <summary>Its socket there, from 1.</summary>
    public int gemIndex;
}
