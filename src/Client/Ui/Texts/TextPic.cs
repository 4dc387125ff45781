using System.Text.RegularExpressions;

namespace Orrin.Client.Ui;

/// <summary>A text that can contain faces and links, such as one of the chat.</summary>
public sealed partial class TextPic : Text
{
    /// <summary>Called with the value of a link that was clicked.</summary>
    public Listeners<string> onHrefClick => LinkClicked;

    public void Close() => Content = "";

    /// <summary>Measures a line of the chat or of the floating comments without showing it. Not used.</summary>
    /// <param name="orgWidth">The width at which lines wrap.</param>
    /// <param name="orgHeight">The height of a line.</param>
    /// <param name="expressSize">The width of a picture.</param>
    /// <param name="fWidth">The length of the text without wrapping is added to this.</param>
    /// <param name="bChatPanel">Leaves out the margin that floating comments have.</param>
    public static void GetPicTextContent(
        TextPic text, string content, float orgWidth, float orgHeight, float expressSize, ref float fWidth,
        ref float fHeight, bool bChatPanel)
    {
        string letters = Picture().Replace(content, "");
        int pictures = Picture().Count(content);
        fWidth += text.Measure(letters).X + pictures * expressSize + (bChatPanel ? 0 : 20);
        float line = orgHeight + (bChatPanel && letters.Length == 0 ? 0 : 2);
        fHeight = line * (1 + (int)(fWidth / orgWidth));
    }

    [GeneratedRegex("<quad [^>]*>", RegexOptions.IgnoreCase)]
    private static partial Regex Picture();
}
