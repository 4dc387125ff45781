using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A skin that a mark can wear.</summary>
public class TplMarkApperance : ITemplate<string>
{
    [KeyOf(typeof(MarkData))] public string MarkID { get; set; } = "";

    /// <summary>Its rank among the mark's skins.</summary>
    public int ID { get; set; }
    [KeyOf(typeof(FashionBasePackData))] public int PropPackage { get; set; }

    /// <summary>The model.</summary>
    public string SkinID { get; set; } = "";

    /// <summary>The price as "id:count".</summary>
    [ItemKey] public string ItemCost { get; set; } = "";
    public int NeedMarkLv { get; set; }

    /// <summary>A skin that must be owned first.</summary>
    [KeyOf(typeof(MarkApperanceData))] public string NeedSkinID { get; set; } = "";

    /// <summary>The effect on the model, or two with a comma between them.</summary>
    public string Effect { get; set; } = "";

    /// <summary>The sprite of its badge.</summary>
    public string MarkSkinLevel { get; set; } = "";

    public string GetKey() => SkinID;
}

[Asset("MarkApperance")]
public class MarkApperanceData : TemplateDict<string, TplMarkApperance>
{
    public List<TplMarkApperance> GetMarkApperanceList(string markId) => [.. data.Where(skin => skin.MarkID == markId)];

    /// <summary>The skin of the highest rank; the last of several.</summary>
    public static TplMarkApperance? GetMaxMark(List<TplMarkApperance> skins) =>
        skins.Where(skin => skin.ID >= 0).Reverse().MaxBy(skin => skin.ID);
}
