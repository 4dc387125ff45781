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
/// Books that open by themselves, and page by page when their reader wants it and is ready. Each page has an attribute, which can be
/// written anew; the player sees what comes of it, and keeps it or not. Clients hear of all this by the tables alone.
/// </summary>
internal sealed class MysticalBooks : IFeature
{
    private const int ByLevel = 1;
    private const int ByPower = 2;

    public void Register(FeatureTable features)
    {
        features.OnEntering(Open);
        features.OnChanged(ObjPropDefine.PropLevel, Open);
        features.OnChanged(ObjPropDefine.PropBattleAbility, Open);
        features.AddAttributes(Granted);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MYSTICAL_BOOK, MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE,
            (player, request) => Write(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MYSTICAL_BOOK, MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE_SAVE,
            (player, request) => Keep(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MYSTICAL_BOOK, MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE_ACTIVATE,
            (player, request) => OpenPage(player, request.Int(), request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MYSTICAL_BOOK, MysticalBooKBaptiseType.MYSTICAL_BOOK_BAPTISE_LOOK,
            (player, request) => Look(player, request.Int()));
    }

    private static TplMysticalBookActivity? Page(Player player, int book, int level) =>
        player.World.Tables.Get<MysticalBookActivityData>().GetTpl($"{book}_{level}");

    /// <summary>Up to which page a book has been opened; 0 while it is closed.</summary>
    private static int LevelOf(Player player, int book) => player.Record(MysticalBook).ValueOf(book, 1, 0);

    private static bool IsReady(Player player, TplMysticalBookActivity page) => page.ActivityType switch
    {
        ByLevel => player.Level >= page.ActivityValue,
        ByPower => player.Get(ObjPropDefine.PropBattleAbility, 0) >= page.ActivityValue,
        _ => false,
    };

    /// <summary>Counts the pages for which the player is ready. Once counted they stay, also when he gets weaker.</summary>
    private static void Open(Player player)
    {
        foreach (int book in player.World.Tables.Get<MysticalBookActivityData>().MysticalBookActivityDic.Keys)
        {
            int ready = 0;
            while (Page(player, book, ready + 1) is { } next && IsReady(player, next))
                ready++;
            if (ready == 0)
                continue;
            Record can = player.Record(MysticalBookActive);
            can.Put(book, Math.Max(ready, can.ValueOf(book, 1, 0)));
            if (LevelOf(player, book) > 0)
                continue;
            player.Record(MysticalBook).Add(book, 1, 0);
            AddLine(player, book);
        }
    }

    private static void OpenPage(Player player, int book, int level)
    {
        int before = LevelOf(player, book);
        if (before == 0 || level <= before || player.Record(MysticalBookActive).ValueOf(book, 1, 0) < level)
            return;
        Forget(player, MysticalBookBaptiseResult, book);
        Record books = player.Record(MysticalBook);
        books.Set(books.Find(0, book), 1, level);
        for (int page = before; page < level; page++)
            AddLine(player, book);
    }

    private static void Write(Player player, int book)
    {
        int level = LevelOf(player, book);
        if (Page(player, book, level) is not { } page || Price.Pay(player, Currency.Copper, 0, page.BookBaptiseCost) != Payment.Done)
            return;
        Forget(player, MysticalBookBaptiseResult, book);
        List<int> drawn = [];
        for (int line = 0; line < level; line++)
        {
            drawn.Add(Draw(player, page.PackLibID, line, drawn));
            player.Record(MysticalBookBaptiseResult).Add(book, drawn[line]);
        }
    }

    private static void Keep(Player player, int book)
    {
        int[] found = LinesOf(player, MysticalBookBaptiseResult, book);
        if (found.Length == 0)
            return;
        Forget(player, MysticalBookBaptiseResult, book);
        Forget(player, MysticalBookBaptise, book);
        foreach (int line in found)
            player.Record(MysticalBookBaptise).Add(book, line);
        Attributes.Recalculate(player);
    }

    private static void Look(Player player, int book)
    {
        Record books = player.Record(MysticalBook);
        if (books.Find(0, book) is >= 0 and var row && books.Get<int>(row, 2) == 0)
            books.Set(row, 2, 1);
    }

    private static void AddLine(Player player, int book)
    {
        int[] written = LinesOf(player, MysticalBookBaptise, book);
        player.Record(MysticalBookBaptise).Add(book, Draw(player, Page(player, book, 1)!.PackLibID, written.Length, written));
        Attributes.Recalculate(player);
    }

    /// <summary>An attribute that the book doesn't have yet. Its first line can become the best, each later one a little less.</summary>
    private static int Draw(Player player, int library, int line, IReadOnlyCollection<int> written)
    {
        IGrouping<int, TplBianstoneRandomPakLib>[] kinds =
        [
            .. player.World.Tables.Get<BianstoneRandomPakLibData>().GetAll().Where(row => row.Libid == library)
                .GroupBy(static row => row.MinPakId / PropAnalysisTpl.AmountRange)
                .Where(kind => !written.Any(known => known / PropAnalysisTpl.AmountRange == kind.Key)),
        ];
        TplBianstoneRandomPakLib[] ranks =
            [.. kinds[player.Random.Next(kinds.Length)].OrderByDescending(static rank => rank.MinPakId).Skip(line)];
        int roll = player.Random.Next(ranks.Sum(static rank => rank.RandomRate));
        TplBianstoneRandomPakLib drawn = ranks.First(rank => (roll -= rank.RandomRate) < 0);
        return player.Random.Next(drawn.MinPakId, int.Parse(drawn.MaxPakId, CultureInfo.InvariantCulture) + 1);
    }

    private static int[] LinesOf(Player player, string table, int book)
    {
        Record lines = player.Record(table);
        return [.. Enumerable.Range(0, lines.Count).Where(row => lines.Get<int>(row, 0) == book).Select(row => lines.Get<int>(row, 1))];
    }

    private static void Forget(Player player, string table, int book)
    {
        Record lines = player.Record(table);
        for (int row = lines.Count - 1; row >= 0; row--)
        {
            if (lines.Get<int>(row, 0) == book)
                lines.RemoveAt(row);
        }
    }

    /// <summary>What the books teach, and what is written into them.</summary>
    private static IEnumerable<PropPackNew> Granted(Player player)
    {
        foreach (int book in player.World.Tables.Get<MysticalBookActivityData>().MysticalBookActivityDic.Keys)
        {
            if (Page(player, book, LevelOf(player, book)) is not { } page)
                continue;
            if (TemplateUtilTools.ParseKeyNumber(page.Property) is ({ Length: > 0 } taught, var much))
                yield return PackOf(taught, much);
            foreach (int line in LinesOf(player, MysticalBookBaptise, book))
            {
                if (Attributes.PackOf(player, line) is { } written)
                    yield return written;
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
