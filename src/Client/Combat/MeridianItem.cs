namespace Orrin.Client.Combat;

/// <summary>A bian stone in one of the player's acupoints.</summary>
public sealed class MeridianItem
{
    /// <summary>The number of the attributes that it grants by itself.</summary>
    public int basePackage;

    /// <summary>The numbers of its random attributes by their group.</summary>
    public Dictionary<int, List<int>> packageDic = [];
    public int curExp;
    public int totalLevel;
    public string itemID = "";
    public string itemUID = "";

    /// <summary>The acupoint.</summary>
    public int pos;

    /// <summary>Its quality.</summary>
    public int color;
    public int battleAbility;

    /// <summary>What mixing has brought, until the player takes or leaves it.</summary>
    public string TempExtractPakList = "";
}
