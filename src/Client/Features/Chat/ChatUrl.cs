namespace Orrin.Client.Features.Chat;

/// <summary>A link in a line.</summary>
/// <param name="content">The text around the link, with "{0}" for the link itself; empty for the link alone.</param>
/// <param name="urlContent">The link's text.</param>
/// <param name="url">What a click does: the number of a <see cref="UrlType"/>, a comma, and what this type needs.</param>
public sealed record ChatUrl(UrlType mType, string content, string urlContent, string url, string urlColor)
{
    /// <summary>The link as the input shows it.</summary>
    public string WarpName() => $"{content}[{urlContent}]";

    /// <summary>The link as it stands in a line of the chat, with the text around it.</summary>
    public string Format()
    {
        string link = UtilTools.FormatWith(TextManager.GetUIString("ChatUrlFormat"), urlColor, Escape(url), urlContent);

        // Names may hold braces, so this can't be a format.
        return content.Length == 0 ? link : content.Replace("{0}", link);
    }

    public override string ToString() => Format();

    internal static string Unescape(string url) => url.Replace("%3C", "<").Replace("%3E", ">");

    /// <summary>Names may hold the characters around a tag.</summary>
    private static string Escape(string url) => url.Replace("<", "%3C").Replace(">", "%3E");
}
