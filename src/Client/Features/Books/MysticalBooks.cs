using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Books;

/// <summary>The player's mystical books.</summary>
public sealed class MysticalBooks : RoleFeature
{
    public readonly MysticalBookRecordData mysticalBookRecordData = new();
    public readonly MysticalBookActiveRecordData mysticalBookActiveData = new();
    public readonly MysticalBookBaptiseRecordData mysticalBookBaptiseData = new();
    public readonly MysticalBookBaptiseResultRecordData mysticalBookResultBaptiseData = new();

    /// <summary>Asks for other attributes in a book, to be kept or not.</summary>
    public static void Refine(int book) => Ask(MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE, book);

    /// <summary>Keeps what the last refining gave.</summary>
    public static void Save(int book) => Ask(MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE_SAVE, book);

    /// <summary>Opens a book's next level.</summary>
    public static void Activate(int book, int level) => Ask(MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE_ACTIVATE, book, level);

    /// <summary>The player has seen a book that is new.</summary>
    public static void Look(int book) => Ask(MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE_LOOK, book);

    public override void OnEnter()
    {
        Mirror(mysticalBookRecordData);
        Mirror(mysticalBookActiveData);
        Mirror(mysticalBookBaptiseData);
        Mirror(mysticalBookResultBaptiseData);
    }

    private static void Ask(MysticalBooKBaptiseType what, params ReadOnlySpan<object> values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_MYSTICAL_BOOK, [what, .. values]);
}
