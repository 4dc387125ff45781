/*
 * Holds gifts looked up by id; Cost and Value stay unparsed text for their readers.
 */
namespace Orrin.Data.Tables;

public class FriendGift : ITemplate<int>
{
    public int id { get; set; }
    public string Cost { get; set; } = "";
    public string Value { get; set; } = "";

    public int GetKey() => id;
}

/// <summary>The gifts among friends.</summary>
[Asset("FriendGift")]
public class FriendGiftData : TemplateDict<int, FriendGift>;
