/*
 * Holds the food of mounts in a table keyed by id, not by itemId, so an item alone is no key to
 * its row.
 */
namespace Orrin.Data.Tables;

/// <summary>An item that mounts eat.</summary>
public class MountFeedingConfig : ITemplate<string>
{
    public string id { get; set; } = "";
    [ItemKey] public string itemId { get; set; } = "";
    public int feed { get; set; }
    public int sumWeight { get; set; }
    public string rateWeight { get; set; } = "";

    public string GetKey() => id;
}

[Asset("MountFeedingConfig")]
public class MountFeedingConfigData : TemplateDict<string, MountFeedingConfig>;
