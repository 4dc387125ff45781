namespace Orrin.Engine.Windows.Typography;

/// <summary>The tags of texts.</summary>
public static class Markup
{
    /// <summary>The text with its tags switched off, so that it shows literally: names, chat.</summary>
    public static string Escape(string text) => text.Replace("<", "<\u200B", StringComparison.Ordinal);
}
