using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Social;

/// <summary>A letter. The server's list of letters has neither its text nor its attachments.</summary>
public sealed class MailData
{
    private const char EntrySeparator = '&';
    private const char FieldSeparator = '|';
    private const int EquipFieldCount = 5;

    public string index = "";
    public string sender = "";

    /// <summary>How many seconds after <see cref="sendTime"/> the letter expires; 0 until the text has arrived.</summary>
    public long existTime;

    /// <summary>When the letter came, in seconds since 1970. After a long absence, it can count as having come later.</summary>
    public long listTime;

    /// <summary>When it was written. Before the text has arrived, the same as <see cref="listTime"/>.</summary>
    public long sendTime;
    public int type;

    /// <summary>The key of a text.</summary>
    public string title = "";

    /// <summary>The key of a text and its arguments, separated by commas.</summary>
    public string text = "";

    /// <summary>Money, as "name:amount,name:amount".</summary>
    public string capital = "";

    /// <summary>
    /// Items, as "id|count&amp;id|count". Equipment has its quality in place of the count, then two packs of attributes and its stars.
    /// </summary>
    public string items = "";
    public int isRead;
    public int hasAttachment;
    public int isReceived;

    public bool IsUnread => isRead == 0;

    /// <summary>There are attachments that the player can still take.</summary>
    public bool HasItemsLeft => hasAttachment == 1 && isReceived == 0;

    /// <summary>The complete text. Arguments are escaped, since players write some of them.</summary>
    public string Words
    {
        get
        {
            string format = TextManager.GetString(text.Split(',')[0]);
            int arguments = Enumerable.Range(0, 10).TakeWhile(i => format.Contains($"{{{i}}}", StringComparison.Ordinal)).Count();
            string[] parts = text.Split(',', arguments + 1);
            string words = TextManager.GetString(parts[0], [.. parts[1..].Select(static part => (object)Text.Escape(part))]);
            return words.Contains("{#", StringComparison.Ordinal)
                ? TextManager.TranslateItem(words)
                : words.Replace("[n]", "\n", StringComparison.Ordinal);
        }
    }

    /// <summary>Money first, then items. Incomplete entries and unknown items are left out.</summary>
    public List<PackDataViewBaseItem> GetAttachments() =>
        [.. AwardManager.ConvertToList(capital, ""), .. items.Split(EntrySeparator).Select(Read).OfType<PackDataViewBaseItem>()];

    private static PackDataViewBaseItem? Read(string entry)
    {
        if (entry.Split(FieldSeparator) is not [var id, var number, ..] fields
            || UtilsProp.GetItemInfo(id, UtilTools.IntParse(number)) is not { } item)
            return null;
        if (item is not EquipItemInfo piece)
            return new() { itemInfo = item, stackNumber = UtilTools.IntParse(number) };
        if (fields.Length == EquipFieldCount)
        {
            piece.iColorLevel = UtilTools.IntParse(number);
            (piece.AddPackageModify, piece.SpecialPackage, piece.StarLevel) = (fields[2], fields[3], UtilTools.IntParse(fields[4]));
        }
        return new() { itemInfo = piece, stackNumber = 1 };
    }
}
