using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Social;

/// <summary>A letter. Its words and what lies in it are known once it has been read or emptied.</summary>
public sealed class MailData
{
    private const char Entry = '&';
    private const char Field = '|';
    private const int EquipFields = 5;

    public string index = "";
    public string sender = "";

    /// <summary>Comes with the letter's words; 0 before. Not every server means the same by it.</summary>
    public long existTime;

    /// <summary>From when on the letter's time runs out, in seconds since 1970.</summary>
    public long listTime;

    /// <summary>When it was written.</summary>
    public long sendTime;
    public int type;

    /// <summary>The key of a text.</summary>
    public string title = "";

    /// <summary>The key of a text and what stands in its places, between commas.</summary>
    public string text = "";

    /// <summary>Money, as "name:amount,name:amount".</summary>
    public string capital = "";

    /// <summary>
    /// Things, as "id|count&amp;id|count"; equipment has its quality for a count, and then its two packs of attributes and its stars.
    /// </summary>
    public string items = "";
    public int isRead;
    public int hasAttachment;
    public int isReceived;

    public bool IsUnread => isRead == 0;

    /// <summary>Something is in it that the player can still take.</summary>
    public bool HoldsSomething => hasAttachment == 1 && isReceived == 0;

    /// <summary>The letter's words. What others have written into it shows as it is.</summary>
    public string Words
    {
        get
        {
            string format = TextManager.GetString(text.Split(',')[0]);
            int places = Enumerable.Range(0, 10).TakeWhile(place => format.Contains($"{{{place}}}", StringComparison.Ordinal)).Count();
            string[] parts = text.Split(',', places + 1);
            string words = TextManager.GetString(parts[0], [.. parts[1..].Select(static part => (object)Text.Escape(part))]);
            return words.Contains("{#", StringComparison.Ordinal)
                ? TextManager.TranslateItem(words)
                : words.Replace("[n]", "\n", StringComparison.Ordinal);
        }
    }

    /// <summary>What comes with it: money first. Entries that say too little, or name nothing that exists, are left out.</summary>
    public List<PackDataViewBaseItem> GetAttachments() =>
        [.. AwardManager.ConvertToList(capital, ""), .. items.Split(Entry).Select(Read).OfType<PackDataViewBaseItem>()];

    private static PackDataViewBaseItem? Read(string entry)
    {
        if (entry.Split(Field) is not [var id, var number, ..] fields
            || UtilsProp.GetItemInfo(id, UtilTools.IntParse(number)) is not { } item)
            return null;
        if (item is not EquipItemInfo piece)
            return new() { itemInfo = item, stackNumber = UtilTools.IntParse(number) };
        if (fields.Length == EquipFields)
        {
            piece.iColorLevel = UtilTools.IntParse(number);
            (piece.AddPackageModify, piece.SpecialPackage, piece.StarLevel) = (fields[2], fields[3], UtilTools.IntParse(fields[4]));
        }
        return new() { itemInfo = piece, stackNumber = 1 };
    }
}
