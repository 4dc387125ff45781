namespace Orrin.Client.Features.Shop;

/// <summary>An amount of a currency or item.</summary>
public class CapitalInfo
{
    public ItemInfo? iteminfo;
    public string? name;
    public int count;
}
