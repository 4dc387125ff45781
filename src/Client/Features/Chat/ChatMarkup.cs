using System.Text;
using System.Text.RegularExpressions;

namespace Orrin.Client.Features.Chat;

/// <summary>Makes chat lines safe to show. Cuts long ones, and escapes all tags except links in the chat's own format.</summary>
internal static partial class ChatMarkup
{
    /// <summary>More than any client lets its player type.</summary>
    private const int MaxLength = 240;

    private const int MaxRawLength = 2000;

    public static string Clean(string text)
    {
        text = text[..Math.Min(text.Length, MaxRawLength)];
        var clean = new StringBuilder();
        int next = 0, remaining = MaxLength;
        foreach (Match link in Link().Matches(text))
        {
            Add(text[next..link.Index]);
            if (remaining < link.Groups["shown"].Length)
                return clean.ToString();
            clean.Append(link.Value);
            remaining -= link.Groups["shown"].Length;
            next = link.Index + link.Length;
        }
        Add(text[next..]);
        return clean.ToString();

        void Add(string part)
        {
            part = part[..Math.Min(part.Length, remaining)];
            remaining -= part.Length;
            clean.Append(Text.Escape(string.Concat(part.Where(static letter => !char.IsControl(letter)))));
        }
    }

    /// <summary>Links in the format of the text "ChatUrlFormat".</summary>
    [GeneratedRegex("<url=[0-9]{1,2},[^<>]{1,600}><color=#[0-9A-Fa-f]{6}(?:[0-9A-Fa-f]{2})?>(?<shown>[^<>]{1,80})</color></url>")]
    private static partial Regex Link();
}
