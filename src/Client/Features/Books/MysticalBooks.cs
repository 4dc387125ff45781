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

    /// <summary>Draws new attributes for a book. They count once they are saved.</summary>
    public static void Refine(int book) => Send(MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE, book);

    /// <summary>Saves the result of the last refining.</summary>
    public static void Save(int book) => Send(MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE_SAVE, book);

    /// <summary>Opens a book's pages up to this level.</summary>
    public static void Activate(int book, int level) => Send(MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE_ACTIVATE, book, level);

    public static void MarkAsSeen(int book) => Send(MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE_LOOK, book);

    public override void OnEnter()
    {
        Mirror(mysticalBookRecordData);
        Mirror(mysticalBookActiveData);
        Mirror(mysticalBookBaptiseData);
        Mirror(mysticalBookResultBaptiseData);
    }

    private static void Send(MysticalBooKBaptiseType message, params ReadOnlySpan<object> values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_MYSTICAL_BOOK, [message, .. values]);
}
