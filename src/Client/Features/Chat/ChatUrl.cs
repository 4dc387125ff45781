namespace Orrin.Client.Features.Chat;

/// <summary>A link in a line.</summary>
/// <param name="content">What stands around it, with "{0}" in its place; empty for the link alone.</param>
/// <param name="urlContent">What is shown.</param>
/// <param name="url">The number of its type, a comma, and what the type needs.</param>
public sealed record ChatUrl(UrlType mType, string content, string urlContent, string url, string urlColor)
{
    /// <summary>How it stands in what the player writes.</summary>
    public string WarpName() => $"{content}[{urlContent}]";

    /// <summary>How it is sent.</summary>
    public string Format()
    {
        string link = UtilTools.FormatWith(TextManager.GetUIString("ChatUrlFormat"), urlColor, url, urlContent);

        // Names may hold braces, so this can't be a format.
        return content.Length == 0 ? link : content.Replace("{0}", link);
    }

    public override string ToString() => Format();
}
