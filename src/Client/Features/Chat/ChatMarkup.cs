using System.Text;
using System.Text.RegularExpressions;

namespace Orrin.Client.Features.Chat;

/// <summary>Makes harmless what other players send. Links of the chat's own form stay; any other tag shows as it is written.</summary>
internal static partial class ChatMarkup
{
    /// <summary>More than any client lets its player write.</summary>
    private const int MostLetters = 240;

    private const int MostRead = 2000;

    public static string Clean(string text)
    {
        text = text[..Math.Min(text.Length, MostRead)];
        var clean = new StringBuilder();
        int next = 0, left = MostLetters;
        foreach (Match link in Link().Matches(text))
        {
            Add(text[next..link.Index]);
            if (left < link.Groups["shown"].Length)
                return clean.ToString();
            clean.Append(link.Value);
            left -= link.Groups["shown"].Length;
            next = link.Index + link.Length;
        }
        Add(text[next..]);
        return clean.ToString();

        void Add(string words)
        {
            words = words[..Math.Min(words.Length, left)];
            left -= words.Length;
            clean.Append(Text.Escape(string.Concat(words.Where(static letter => !char.IsControl(letter)))));
        }
    }

    /// <summary>As "ChatUrlFormat" writes them.</summary>
    [GeneratedRegex("<url=[0-9]{1,2},[^<>]{1,600}><color=#[0-9A-Fa-f]{6}(?:[0-9A-Fa-f]{2})?>(?<shown>[^<>]{1,80})</color></url>")]
    private static partial Regex Link();
}
