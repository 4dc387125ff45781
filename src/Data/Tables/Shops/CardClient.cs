namespace Orrin.Data.Tables;

/// <summary>A card of the paid shop, which pays out every day.</summary>
public class CardTpl : ITemplate<string>
{
    /// <summary>The product's id at the store.</summary>
    public string ID { get; set; } = "";
    public string Name { get; set; } = "";
    public string CardDesc { get; set; } = "";
    public string GetDesc { get; set; } = "";
    public string CardSprite { get; set; } = "";
    public int IsRecommend { get; set; }
    public int HasLimitTime { get; set; }

    /// <summary>1 for a month, 2 for ever.</summary>
    public int CardType { get; set; }

    public string GetKey() => ID;
}

[Asset("CardClient")]
public class CardClientData : TemplateDict<string, CardTpl>;
