namespace Orrin.Data.Protocol;

/// <summary>Client messages about mystical books. The server answers with changes of their four record tables.</summary>
public enum MysticalBooKBaptiseType
{
    MYSTICAL_BOOK_BAPTISE = 0,
    MYSTICAL_BOOK_BAPTISE_SAVE = 1,
    MYSTICAL_BOOK_BAPTISE_ACTIVATE = 2,
    MYSTICAL_BOOK_BAPTISE_LOOK = 3,
}
