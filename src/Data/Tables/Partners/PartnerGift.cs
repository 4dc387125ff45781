using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A talent that a partner can learn. Talents stand in pairs: one of grade 0, then its better twin.</summary>
public class PartnerGiftTpl : ITemplate<string>
{
    public string GiftID { get; set; } = "";
    public int Icon { get; set; }
    public int Grade { get; set; }

    /// <summary>The book that teaches it.</summary>
    [ItemKey] public string Book { get; set; } = "";
    public int Type { get; set; }
    public int PartnerScore { get; set; }

    public string GetKey() => GiftID;
}

[Asset("PartnerGift")]
public class PartnerGiftData : TemplateDict<string, PartnerGiftTpl>
{
    /// <summary>The number of talent types. A partner has at most one talent of each type.</summary>
    public int Kinds => data.DistinctBy(static gift => gift.Type).Count();

    public PartnerGiftTpl? GetTpl(string giftId) => Find(giftId);

    public PartnerGiftTpl? GetTplByBookID(string bookId) => data.FirstOrDefault(gift => gift.Book == bookId);

    /// <summary>The talent that a book teaches and its twin; null when the book teaches nothing.</summary>
    public string[]? GetGiftsByBookID(string bookId)
    {
        int index = Array.FindIndex(data, gift => gift.Book == bookId);
        if (index < 0)
            return null;

        int twin = data[index].Grade == 0 ? index + 1 : index - 1;
        return [data[index].GiftID, data.ElementAtOrDefault(twin)?.GiftID ?? ""];
    }

    public List<PartnerGiftTpl> GetGiftsByGrade(int grade) => [.. data.Where(gift => gift.Grade == grade)];
}
