namespace Orrin.Data.Protocol;

/// <summary>What is asked about a mystical book. The answers are changes of its four tables.</summary>
public enum MysticalBooKBaptiseType
{
    MYSTICAL_BOOK_BAPTISE = 0,
    MYSTICAL_BOOK_BAPTISE_SAVE = 1,
    MYSTICAL_BOOK_BAPTISE_ACTIVATE = 2,
    MYSTICAL_BOOK_BAPTISE_LOOK = 3,
}
