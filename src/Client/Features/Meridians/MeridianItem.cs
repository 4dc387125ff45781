using Orrin.Client.Features.Character;

namespace Orrin.Client.Features;

/// <summary>A bian stone in one of the player's acupoints.</summary>
public sealed class MeridianItem
{
    /// <summary>The id of its own attributes at level 0.</summary>
    public int basePackage;

    /// <summary>The ids of its random attributes, by group.</summary>
    public Dictionary<int, List<int>> packageDic = [];
    public int curExp;
    public int totalLevel;
    public string itemID = "";
    public string itemUID = "";

    /// <summary>The slot of its acupoint.</summary>
    public int pos;

    /// <summary>Its quality.</summary>
    public int color;

    /// <summary>The attributes that mixing has drawn, until the player accepts or rejects them.</summary>
    public string TempExtractPakList = "";

    public ItemInfo? itemInfo => UtilsProp.GetItemInfo(itemID, color);

    /// <summary>The power of what it grants.</summary>
    public int BattleAbility => UtilsProp.GetPackageBianStonePower(ToItem());

    /// <summary>The stone as if it lay in the bag.</summary>
    public PackDataViewBaseItem ToItem() =>
        new() { itemInfo = itemInfo, uniqueId = itemUID, level = totalLevel, bianStoneExp = curExp,
            packageDic = packageDic, stackNumber = 1 };
}
