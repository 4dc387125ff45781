/*
 * Keeps the welfare entries by Type, which serves as their key because the rows have no separate
 * id.
 */
namespace Orrin.Data.Tables;

public class GuildWelfareItemTpl : ITemplate<int>
{
    public int Type { get; set; }
    public string Name { get; set; } = "";
    public string Icon { get; set; } = "";

    public int GetKey() => Type;
}

/// <summary>The entries of the guild's welfare.</summary>
[Asset("GuildWelfareItem")]
public class GuildWelfareItemData : TemplateDict<int, GuildWelfareItemTpl>;
