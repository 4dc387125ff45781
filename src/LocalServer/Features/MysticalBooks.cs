/*
 * Keeps a player's books in four records: MysticalBook has the opened page and a seen mark,
 * MysticalBookActive the number of pages whose conditions are met, MysticalBookBaptise the
 * attributes that count, and MysticalBookBaptiseResult a draw that waits to be kept. UnlockPages
 * opens page 1, and client requests do the rest. Redraw fills only the result record; KeepDrawn
 * then moves its rows over. An open book has as many counting attributes as the number of its
 * opened page, so code that changes one must change the other.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features;

/// <summary>
/// The mystical books. A book's first page opens by itself when the player fulfils its condition. The player opens the further pages. Each
/// page has an attribute that can be drawn again: the player sees the result, and can keep it.
/// </summary>
internal sealed class MysticalBooks : IFeature
{
    private const int LevelCondition = 1;
    private const int PowerCondition = 2;

    public void Register(FeatureTable features)
    {
        // IsReady reads only the level and the battle ability, so these two are watched. A
        // condition on another property needs its own OnChanged here.
        features.OnEntering(UnlockPages);
        features.OnChanged(ObjPropDefine.PropLevel, UnlockPages);
        features.OnChanged(ObjPropDefine.PropBattleAbility, UnlockPages);
        features.AddAttributes(GetAttributes);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MYSTICAL_BOOK, MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE,
            (player, request) => Redraw(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MYSTICAL_BOOK, MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE_SAVE,
            (player, request) => KeepDrawn(player, request.Int()));
        // Arguments are evaluated from left to right: the request's first number is the book, the
        // second the page.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MYSTICAL_BOOK, MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE_ACTIVATE,
            (player, request) => OpenPage(player, request.Int(), request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MYSTICAL_BOOK, MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE_LOOK,
            (player, request) => MarkAsSeen(player, request.Int()));
    }

    /// <summary>
    /// Page 2 of book 7 has the key "7_2". Null ends the count in UnlockPages and makes Redraw and
    /// GetAttributes pass over the book.
    /// </summary>
    private static TplMysticalBookActivity? Page(Player player, int book, int level) =>
        player.World.Tables.Get<MysticalBookActivityData>().GetTpl($"{book}_{level}");

    /// <summary>Up to which page a book has been opened; 0 while it is closed.</summary>
    private static int LevelOf(Player player, int book) => player.Record(MysticalBook).ValueOf(book, 1, 0);

    /// <summary>
    /// An unknown condition type is never fulfilled, so the count in UnlockPages stops at such a
    /// page.
    /// </summary>
    private static bool IsReady(Player player, TplMysticalBookActivity page) => page.ActivityType switch
    {
        LevelCondition => player.Level >= page.ActivityValue,
        PowerCondition => player.Get(ObjPropDefine.PropBattleAbility, 0) >= page.ActivityValue,
        _ => false,
    };

    /// <summary>
    /// Counts the pages whose conditions the player fulfils, and opens the first page of a book. Pages stay counted if the player gets
    /// weaker.
    /// </summary>
    private static void UnlockPages(Player player)
    {
        foreach (int book in player.World.Tables.Get<MysticalBookActivityData>().MysticalBookActivityDic.Keys)
        {
            int ready = 0;
            // Counts without gaps: if pages 1, 2 and 4 are fulfilled but 3 isn't, ready is 2.
            while (Page(player, book, ready + 1) is { } next && IsReady(player, next))
                ready++;
            if (ready == 0)
                continue;
            Record unlockedPages = player.Record(MysticalBookActive);
            unlockedPages.Put(book, Math.Max(ready, unlockedPages.ValueOf(book, 1, 0)));
            if (LevelOf(player, book) > 0)
                continue;
            player.Record(MysticalBook).Add(book, 1, 0);
            AddAttribute(player, book);
        }
    }

    private static void OpenPage(Player player, int book, int level)
    {
        int oldLevel = LevelOf(player, book);
        // A closed book is left to UnlockPages. Several pages can be opened at once, as long as
        // all of them have been counted.
        if (oldLevel == 0 || level <= oldLevel || player.Record(MysticalBookActive).ValueOf(book, 1, 0) < level)
            return;
        // A waiting draw has only as many attributes as the old page number. If it were kept
        // later, the book would lose those added below.
        RemoveRows(player, MysticalBookBaptiseResult, book);
        Record books = player.Record(MysticalBook);
        books.Set(books.Find(0, book), 1, level);
        // From page 1 to page 3, this runs for 1 and 2, so the book ends with three attributes.
        for (int page = oldLevel; page < level; page++)
            AddAttribute(player, book);
    }

    private static void Redraw(Player player, int book)
    {
        int level = LevelOf(player, book);
        // The page is looked up before the payment, so nothing is paid if it has no row.
        if (Page(player, book, level) is not { } page || Price.Pay(player, Currency.Copper, 0, page.BookBaptiseCost) != Payment.Done)
            return;
        RemoveRows(player, MysticalBookBaptiseResult, book);
        List<int> drawn = [];
        for (int i = 0; i < level; i++)
        {
            // The attributes drawn so far are passed to keep their kinds apart. Those that count
            // now aren't, so their kinds can come up again.
            drawn.Add(Draw(player, page.PackLibID, i, drawn));
            player.Record(MysticalBookBaptiseResult).Add(book, drawn[i]);
        }
    }

    private static void KeepDrawn(Player player, int book)
    {
        int[] drawn = AttributesOf(player, MysticalBookBaptiseResult, book);
        // Without a waiting draw, going on would delete the counting attributes and add none.
        if (drawn.Length == 0)
            return;
        RemoveRows(player, MysticalBookBaptiseResult, book);
        RemoveRows(player, MysticalBookBaptise, book);
        foreach (int attribute in drawn)
            player.Record(MysticalBookBaptise).Add(book, attribute);
        Attributes.Recalculate(player);
    }

    private static void MarkAsSeen(Player player, int book)
    {
        Record books = player.Record(MysticalBook);
        if (books.Find(0, book) is >= 0 and var row && books.Get<int>(row, 2) == 0)
            books.Set(row, 2, 1);
    }

    private static void AddAttribute(Player player, int book)
    {
        // The number of existing attributes is the index of the new one: the third is drawn with
        // index 2.
        int[] existing = AttributesOf(player, MysticalBookBaptise, book);
        player.Record(MysticalBookBaptise).Add(book, Draw(player, Page(player, book, 1)!.PackLibID, existing.Length, existing));
        Attributes.Recalculate(player);
    }

    /// <summary>
    /// Draws an attribute of another kind than those in <paramref name="existing"/>. A book's first attribute can get the best values, each
    /// later one a little less.
    /// </summary>
    private static int Draw(Player player, int library, int index, IReadOnlyCollection<int> existing)
    {
        // An attribute is a single number. Divided by AmountRange, it gives the kind, which is how
        // used kinds are left out. The library must still have an unused kind.
        IGrouping<int, TplBianstoneRandomPakLib>[] kinds =
        [
            .. player.World.Tables.Get<BianstoneRandomPakLibData>().GetAll().Where(row => row.Libid == library)
                .GroupBy(static row => row.MinPakId / PropAnalysisTpl.AmountRange)
                .Where(kind => !existing.Any(attribute => attribute / PropAnalysisTpl.AmountRange == kind.Key)),
        ];
        // Index 0 leaves all ranks, index 2 drops the best two. Each kind therefore needs more
        // ranks than the highest index.
        TplBianstoneRandomPakLib[] ranks =
            [.. kinds[player.Random.Next(kinds.Length)].OrderByDescending(static rank => rank.MinPakId).Skip(index)];
        int roll = player.Random.Next(ranks.Sum(static rank => rank.RandomRate));
        // Picks by weight, lowering the roll rank by rank. With rates 50, 30 and 20, a roll of 60
        // becomes 10, then -20, so the second rank is drawn.
        TplBianstoneRandomPakLib drawn = ranks.First(rank => (roll -= rank.RandomRate) < 0);
        // The upper bound of Next is exclusive; the 1 makes MaxPakId itself possible.
        return player.Random.Next(drawn.MinPakId, int.Parse(drawn.MaxPakId, CultureInfo.InvariantCulture) + 1);
    }

    private static int[] AttributesOf(Player player, string table, int book)
    {
        Record record = player.Record(table);
        // The result is an array, so KeepDrawn can still use it after removing the rows.
        return [.. Enumerable.Range(0, record.Count).Where(row => record.Get<int>(row, 0) == book).Select(row => record.Get<int>(row, 1))];
    }

    private static void RemoveRows(Player player, string table, int book)
    {
        Record record = player.Record(table);
        // Goes backwards, since a removal moves the later rows down and a forward loop would skip
        // one.
        for (int row = record.Count - 1; row >= 0; row--)
        {
            if (record.Get<int>(row, 0) == book)
                record.RemoveAt(row);
        }
    }

    /// <summary>The attributes of the books and of their pages.</summary>
    private static IEnumerable<PropPackNew> GetAttributes(Player player)
    {
        foreach (int book in player.World.Tables.Get<MysticalBookActivityData>().MysticalBookActivityDic.Keys)
        {
            // Only the opened page gives its property, not the pages before it, whereas all kept
            // attributes of the book count.
            if (Page(player, book, LevelOf(player, book)) is not { } page)
                continue;
            if (TemplateUtilTools.ParseKeyNumber(page.Property) is ({ Length: > 0 } attribute, var amount))
                yield return PackOf(attribute, amount);
            foreach (int drawn in AttributesOf(player, MysticalBookBaptise, book))
            {
                if (Attributes.PackOf(player, drawn) is { } pack)
                    yield return pack;
            }
        }
    }

    private static PropPackNew PackOf(string attribute, float amount)
    {
        var pack = new PropPackNew();
        pack.SetAmount(attribute, amount);
        return pack;
    }
}
