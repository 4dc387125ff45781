namespace Orrin.Engine.Windows.Typography;

/// <summary>The kinds of characters, and the rules for line breaks.</summary>
internal static class Script
{
    /// <summary>A line can break after it all the same.</summary>
    public const char NoBreakSpace = '\u00A0';

    /// <summary>An invisible character without width. Behind a bracket it keeps a tag from being parsed.</summary>
    public const char Joiner = '\u200B';

    private const string NeverFirst = "!%),.:;?]}¢°’”‰′″℃、。々〉》」』】〕〗〞︰︱︳﹐﹑﹒﹔﹕﹖﹗﹚﹜﹞！％），．：；？｜］｝～…—·";
    private const string NeverLast = "$([{£¥‘“〈《「『【〔〖〝﹙﹛﹝＄（［｛￡￥";

    public static bool IsSpace(int character) => character is ' ' or NoBreakSpace or '\t' or '\u3000';

    /// <summary>Chinese and Japanese characters. Lines may break between most of them.</summary>
    public static bool IsIdeograph(int character) =>
        character is (>= 0x2E80 and <= 0x312F) or (>= 0x3190 and <= 0xA4CF) or (>= 0xF900 and <= 0xFAFF) or (>= 0xFE30 and <= 0xFE4F)
            or (>= 0xFF00 and <= 0xFFEF) or (>= 0x20000 and <= 0x3FFFF);

    /// <summary>Whether a line may break between two characters.</summary>
    public static bool CanBreak(int left, int right)
    {
        if (IsSpace(right))
            return false;
        if (IsSpace(left))
            return true;
        if (Contains(NeverFirst, right) || Contains(NeverLast, left))
            return false;
        return IsIdeograph(left) || IsIdeograph(right) || left == '-';
    }

    private static bool Contains(string characters, int character) => character <= char.MaxValue && characters.Contains((char)character);
}
