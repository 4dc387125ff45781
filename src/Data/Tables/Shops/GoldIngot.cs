/*
 * Keeps a price, a number and an additional amount under each text key, just as they are read.
 */
namespace Orrin.Data.Tables;

public class GoldIngot : ITemplate<string>
{
    public string ID { get; set; } = "";
    public int Additional { get; set; }
    public int Price { get; set; }
    public int Num { get; set; }

    public string GetKey() => ID;
}

[Asset("GoldIngot")]
public class GoldIngotData : TemplateDict<string, GoldIngot>;
