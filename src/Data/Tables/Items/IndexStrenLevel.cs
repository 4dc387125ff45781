namespace Orrin.Data.Tables;

public class IndexStrenLevel : ITemplate<string>
{
    public string Id { get; set; } = "";
    public string Weapon { get; set; } = "";
    public string Necklace { get; set; } = "";
    public string Ring { get; set; } = "";
    public string Glove { get; set; } = "";
    public string Helmet { get; set; } = "";
    public string Cloth { get; set; } = "";
    public string Pants { get; set; } = "";
    public string Shoes { get; set; } = "";

    /// <summary>The columns of the eight slots in their order.</summary>
    [Derived] public string[] Pos { get; set; } = [];

    public string GetKey() => Id;

    public void Init()
    {
        Pos = [Weapon, Necklace, Ring, Glove, Helmet, Cloth, Pants, Shoes];
    }
}

[Asset("IndexStrenLevel")]
public class IndexStrenLevelData : TemplateDict<string, IndexStrenLevel>
{
    /// <summary>The entry of a slot, counted from 1; empty when the level has no row.</summary>
    public string GetRefineIDInfo(string strengthLv, int index) => Find(strengthLv)?.Pos[index - 1] ?? "";
}
