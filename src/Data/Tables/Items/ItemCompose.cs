using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A recipe that turns several pieces of one item into another.</summary>
public class ItemCompose : ITemplate<string>
{
    /// <summary>The item that comes out.</summary>
    [ItemKey] public string ID { get; set; } = "";
    public int ConsumeNum { get; set; }
    [ItemKey] public string ConsumeItem { get; set; } = "";

    /// <summary>The price in copper.</summary>
    public int ConsumeCapital { get; set; }
    public int FastCompose { get; set; }

    public string GetKey() => ConsumeItem;
}

[Asset("ItemCompose")]
public class ItemComposeData : TemplateDict<string, ItemCompose>
{
    public bool IsCanBeComposed(string itemId) => data.Any(recipe => recipe.ID == itemId);
}
