using System.Globalization;

namespace Orrin.Data.Tables;

/// <summary>
/// A piece of equipment. The table has each piece once, with the quality "0" in its id. A copy of the row can also hold the server's data
/// of a single piece. The file only has the id and the picture.
/// </summary>
public class EquipItemInfo : ItemInfo
{
    private static readonly string[] s_slots = ["Weapon", "Necklace", "Ring", "Glove", "Helmet", "Cloth", "Pants", "Shoes"];

    public string strEquipType { get; set; } = "";
    public string strOriFemaleModel1 { get; set; } = "";

    /// <summary>The model that a woman wears.</summary>
    public string strOriFemaleModel2 { get; set; } = "";
    public string strOriMaleModel1 { get; set; } = "";

    /// <summary>The model that a man wears.</summary>
    public string strOriMaleModel2 { get; set; } = "";

    /// <summary>The careers that may wear it, a digit for each.</summary>
    public int iClasslimit { get; set; }

    /// <summary>The key of the base attributes, to which each step of quality adds a thousand.</summary>
    public string strBasePackage { get; set; } = "";
    public int strAddPackage { get; set; }
    public string strStrPackage { get; set; } = "";
    public string strModifyPackage { get; set; } = "";

    /// <summary>The extra attributes as "id:value,id:value".</summary>
    public string AddPackageModify { get; set; } = "";
    public int StarLevel { get; set; }
    public string SpecialPackage { get; set; } = "";
    public string strMalePhoto { get; set; } = "";
    public string strFemalePhoto { get; set; } = "";

    /// <summary>Derives the career, the slot and the level from the digits of the id, and the model from the name of the picture.</summary>
    public override void Init()
    {
        const int careerDigit = 5, slotDigit = 6, levelDigit = 7, noQuality = 0, itemTypeOffset = 100;

        (int forCareer, int inSlot) = (strID[careerDigit] - '0', strID[slotDigit] - '0');
        iLimitLevel = TemplateUtilTools.IntParse(strID[levelDigit..(levelDigit + 2)]);
        (strScript, BtnList, iMaxAmount, iSellPrice) = ("Equip", "5,3,4", 1, 20 + iLimitLevel);
        (strEquipType, iItemType, iClasslimit) = (s_slots[inSlot - 1], itemTypeOffset + inSlot, forCareer == 0 ? 123 : forCareer);
        (strBasePackage, strAddPackage) = ($"{inSlot}{iLimitLevel:00}{noQuality:0000}", 10001);
        (strMalePhoto, strFemalePhoto) = (strPhoto, strPhoto);
        (strOriMaleModel2, strOriFemaleModel2) = strEquipType switch
        {
            "Weapon" => (strPhoto, strPhoto),
            "Cloth" => ($"{strPhoto}_m", $"{strPhoto}_f"),
            _ => ("", ""),
        };
    }

    /// <summary>A copy for a single piece, without stars and special attributes.</summary>
    public EquipItemInfo CopyEquipInfo()
    {
        var copy = (EquipItemInfo)MemberwiseClone();
        copy.IsFrag = 0;
        copy.StarLevel = 0;
        copy.SpecialPackage = "";
        copy.itemContainerType = ItemContainerType.Bag;
        copy.isShowButtonList = true;
        copy.uniqueId = "";
        return copy;
    }
}

[Asset("EquipClient")]
public class EquipClientData : TemplateDict<string, EquipItemInfo>
{
    /// <summary>The index of the quality's digit in an id.</summary>
    private const int QualityDigit = 9;

    /// <summary>The index of the quality's digit in <see cref="EquipItemInfo.strAddPackage"/>.</summary>
    private const int PackageQualityDigit = 4;

    /// <summary>The row of a piece, whatever quality its id has, or null if there is no such piece.</summary>
    public EquipItemInfo? KindOf(string id) => Find(WithoutQuality(id));

    /// <summary>A new object for a piece of the quality that its id names; null when there is no such piece.</summary>
    public EquipItemInfo? GetEquipItemInfo(string strID)
    {
        if (KindOf(strID) is not { } row)
            return null;

        char digit = strID.Length > QualityDigit ? strID[QualityDigit] : '0';
        var equip = row.CopyEquipInfo();
        equip.iColorLevel = TemplateUtilTools.IntParse(digit.ToString());
        equip.strAddPackage = TemplateUtilTools.IntParse(
            WithDigit(equip.strAddPackage.ToString(CultureInfo.InvariantCulture), PackageQualityDigit, digit));
        return equip;
    }

    /// <summary>The model that a man (1) or a woman (2) wears; empty when there is none.</summary>
    public string GetEquipModelPath(string strID, int sex) => sex switch
    {
        1 => KindOf(strID)?.strOriMaleModel2 ?? "",
        2 => KindOf(strID)?.strOriFemaleModel2 ?? "",
        _ => "",
    };

    public override bool HasKey(string text) => HasTemplate(WithoutQuality(text));

    /// <summary>The id under which the table holds a piece of any quality.</summary>
    public static string WithoutQuality(string id) => WithDigit(id, QualityDigit, '0');

    /// <summary>The id of a piece in a quality.</summary>
    public static string WithQuality(string id, int quality) =>
        WithDigit(id, QualityDigit, quality.ToString(CultureInfo.InvariantCulture)[0]);

    private static string WithDigit(string text, int index, char digit) =>
        text.Length > index && text[index] != digit ? $"{text.AsSpan(0, index)}{digit}{text.AsSpan(index + 1)}" : text;
}
