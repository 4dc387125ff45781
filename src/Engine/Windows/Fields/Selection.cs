using System.Globalization;

namespace Orrin.Engine.Windows;

/// <summary>The selected part of a text, from where the selection began to the caret. Both are equal if nothing is selected.</summary>
internal readonly record struct Selection(int Anchor, int Caret)
{
    public Selection(int caret) : this(caret, caret)
    {
    }

    public int Start => Math.Min(Anchor, Caret);

    public int End => Math.Max(Anchor, Caret);

    public bool IsEmpty => Anchor == Caret;

    public Selection MoveTo(int caret, bool extends) => new(extends ? Anchor : caret, caret);

    /// <summary>The whole word around an index or at its side, or else everything between two words.</summary>
    public static Selection WordAt(string text, int index)
    {
        int start = index, end = index;
        bool isWord = (index < text.Length && IsWord(text[index])) || (index > 0 && IsWord(text[index - 1]));
        while (start > 0 && IsWord(text[start - 1]) == isWord)
            start--;
        while (end < text.Length && IsWord(text[end]) == isWord)
            end++;
        return new(start, end);
    }

    /// <summary>The index after the next character, which may consist of several code points, or the start of the next word.</summary>
    public static int NextIndex(string text, int index, bool wholeWord)
    {
        if (index >= text.Length)
            return text.Length;
        if (!wholeWord)
            return index + StringInfo.GetNextTextElementLength(text, index);
        while (index < text.Length && IsWord(text[index]))
            index++;
        while (index < text.Length && !IsWord(text[index]))
            index++;
        return index;
    }

    public static int PreviousIndex(string text, int index, bool wholeWord)
    {
        if (!wholeWord)
        {
            int last = 0;
            for (int next = 0; next < index; next += StringInfo.GetNextTextElementLength(text, next))
                last = next;
            return last;
        }

        while (index > 0 && !IsWord(text[index - 1]))
            index--;
        while (index > 0 && IsWord(text[index - 1]))
            index--;
        return index;
    }

    private static bool IsWord(char letter) => char.IsLetterOrDigit(letter) || char.IsSurrogate(letter) || letter == '_';
}
