using System.Globalization;

namespace Orrin.Engine.Windows;

/// <summary>A caret in a text, and where the marking that it drags along began. The two are equal when nothing is marked.</summary>
internal readonly record struct Selection(int Anchor, int Caret)
{
    public Selection(int caret) : this(caret, caret)
    {
    }

    public int Start => Math.Min(Anchor, Caret);

    public int End => Math.Max(Anchor, Caret);

    public bool IsEmpty => Anchor == Caret;

    public Selection MoveTo(int caret, bool marks) => new(marks ? Anchor : caret, caret);

    /// <summary>The whole word at a place, or the blanks between two.</summary>
    public static Selection WordAt(string text, int place)
    {
        int start = place, end = place;
        bool isWord = place < text.Length && IsWord(text[place]);
        while (start > 0 && IsWord(text[start - 1]) == isWord)
            start--;
        while (end < text.Length && IsWord(text[end]) == isWord)
            end++;
        return new(start, end);
    }

    /// <summary>The place after the next character, which may consist of several signs, or after the next word.</summary>
    public static int After(string text, int place, bool wholeWord)
    {
        if (place >= text.Length)
            return text.Length;
        if (!wholeWord)
            return place + StringInfo.GetNextTextElementLength(text, place);
        while (place < text.Length && IsWord(text[place]))
            place++;
        while (place < text.Length && !IsWord(text[place]))
            place++;
        return place;
    }

    public static int Before(string text, int place, bool wholeWord)
    {
        if (!wholeWord)
        {
            int last = 0;
            for (int next = 0; next < place; next += StringInfo.GetNextTextElementLength(text, next))
                last = next;
            return last;
        }

        while (place > 0 && !IsWord(text[place - 1]))
            place--;
        while (place > 0 && IsWord(text[place - 1]))
            place--;
        return place;
    }

    private static bool IsWord(char letter) => char.IsLetterOrDigit(letter) || char.IsSurrogate(letter) || letter == '_';
}
