using System.Linq;

namespace Orrin.Data.Tables;

public enum FashionType
{
    FASHION_TYPE_WEAPON = 0,
    FASHION_TYPE_CLOTH = 1,
    FASHION_TYPE_HEAD = 2,

    /// <summary>The skin of a mount, which the wardrobe shows among the fashions.</summary>
    FASHION_TYPE_MOUNT = 99,
    FASHION_TYPE_NONE = 100,
}

/// <summary>A fashion: a look for weapon, clothes or head.</summary>
public class FashionMainTpl : ITemplate<string>
{
    public string ConfigID { get; set; } = "";

    /// <summary>A fashion that must be owned first.</summary>
    [KeyOf(typeof(FashionMainData))] public string PreFashionID { get; set; } = "";

    /// <summary>A <see cref="FashionType"/>.</summary>
    public int Type { get; set; }

    /// <summary>1 men, 2 women, 12 both.</summary>
    public int SexLimit { get; set; }
    public int ClassLimit { get; set; }

    /// <summary>The model. If a fashion for both sexes has a sixth character here, that is the sex.</summary>
    public string Model { get; set; } = "";
    public string UnlockFee { get; set; } = "";
    [ItemKey] public string UnlockItems { get; set; } = "";
    public string OutputDesc { get; set; } = "";
    public string Icon { get; set; } = "";
    public int ColorLevel { get; set; }
    public int CampLimit { get; set; }

    /// <summary>What owning it grants.</summary>
    [KeyOf(typeof(FashionBasePackData))] public int AddPackage { get; set; }
    public int AddFightValue { get; set; }
    [ItemKey] public string TUnlockItems { get; set; } = "";

    public string GetKey() => ConfigID;
}

[Asset("FashionMain")]
public class FashionMainData : TemplateDict<string, FashionMainTpl>
{
    private const int BothSexes = 12;
    private const int SexDigitIndex = 5;

    public FashionMainTpl? GetFashionTpl(string id) => Find(id);

    public FashionMainTpl? GetFashionTpl(string id, int color) => GetFashionTpl($"{id}{color}");

    public FashionMainTpl? GetFashionTplByModelID(string model) => data.FirstOrDefault(fashion => fashion.Model == model);

    /// <summary>The first fashion that an item unlocks or lends.</summary>
    public FashionMainTpl? GetFashionTplByItemId(string itemId) => data.FirstOrDefault(fashion =>
        fashion.UnlockItems.Contains(itemId, StringComparison.Ordinal) || fashion.TUnlockItems.Contains(itemId, StringComparison.Ordinal));

    /// <summary>The model that a man (1) or a woman wears; empty without a fashion.</summary>
    public static string GetModelStr(FashionMainTpl? fashion, int sex)
    {
        if (fashion is null)
            return "";
        if (fashion.SexLimit != BothSexes || fashion.Model.Length <= SexDigitIndex)
            return fashion.Model;
        return $"{fashion.Model.AsSpan(0, SexDigitIndex)}{(sex == 1 ? 1 : 2)}{fashion.Model.AsSpan(SexDigitIndex + 1)}";
    }
}
