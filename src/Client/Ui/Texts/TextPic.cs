using System.Text.RegularExpressions;

namespace Orrin.Client.Ui;

/// <summary>A text of the chat, with faces and links.</summary>
public sealed partial class TextPic : Text
{
    /// <summary>Hands over the value of the link that was pressed.</summary>
    public Listeners<string> onHrefClick => LinkClicked;

    public void Close() => Content = "";

    /// <summary>The room that a line of the chat or the barrage takes, without showing it.</summary>
    /// <param name="orgWidth">Lines wrap here.</param>
    /// <param name="orgHeight">The height of one line.</param>
    /// <param name="expressSize">The width of a picture.</param>
    /// <param name="fWidth">Grows by the length of the text in one line.</param>
    /// <param name="bChatPanel">Without the margin that floating lines have.</param>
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
