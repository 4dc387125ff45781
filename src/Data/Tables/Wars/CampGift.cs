namespace Orrin.Data.Tables;

public class CampGiftTpl : ITemplate<int>
{
    public int ID { get; set; }
    public string Items { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>The gifts that officials can give to their nation.</summary>
[Asset("CampGift")]
public class CampGiftData : TemplateDict<int, CampGiftTpl>;
