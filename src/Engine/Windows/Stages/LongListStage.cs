/*
 * Feeds a recycling list through callbacks: Spawn supplies a row, Fill writes the letter of an
 * index into it, and Despawn takes it back. Released rows wait on a stack that Spawn empties
 * before it copies the template again. The footer shows the visible range and jumps to the start,
 * middle or end.
 */
using System.Linq;

namespace Orrin.Engine.Windows.Stages;

/// <summary>A list of 10,000 rows of unequal heights, of which only those in or near the view need nodes.</summary>
public sealed class LongListStage : WindowStage
{
    private const int LetterCount = 10_000;

    private static readonly string[] s_sentences =
    [
        "The river rose again last night.", "The caravan waits below the bamboo hill until morning.", "Old Shen asks for his lantern back.",
        "桃李春风一杯酒，江湖夜雨十年灯。", "Bring wine, and leave the sword at home.",
        "Wolves were seen at the pass, three of them, and a grey one that leads.",
        "The ferry costs two coins now.",
    ];

    protected override void Fill(Node window)
    {
        var frame = window.Find("Frame")!;
        var list = frame.Find("Panel/List")!.GetComponent<RecyclingList>()!;
        var template = frame.Find("Letter")!;
        var where = frame.Find("Footer/Where")!.GetComponent<Text>()!;
        var free = new Stack<Node>();

        list.Count = LetterCount;
        list.Spawn = () => free.TryPop(out var row) ? row : template.Copy();
        // The row is hidden and moved out of the list to the frame before it becomes available to
        // Spawn.
        list.Despawn = (row, _) =>
        {
            row.Active = false;
            row.SetParent(frame);
            free.Push(row);
        };
        list.Fill = static (row, index, _) =>
        {
            row.Find("From")!.GetComponent<Text>()!.Content = $"Letter {index + 1}";
            row.Find("Words")!.GetComponent<Text>()!.Content = Write(index);
        };
        list.Moved.Add(_ => where.Content = $"Letters {list.FirstIndex + 1} to {list.EndIndex} of {LetterCount}");
        Listen(frame, "First", () => list.JumpTo(0));
        Listen(frame, "Middle", () => list.JumpTo(LetterCount / 2));
        Listen(frame, "Last", () => list.JumpTo(LetterCount));
    }

    private static void Listen(Node frame, string button, Action action) =>
        frame.Find("Footer/" + button)!.GetComponent<Button>()!.Clicked.Add(_ => action());

    /// <summary>
    /// Depends on the index alone, so a letter reads the same whenever its row is filled again. It
    /// has one to six sentences, and none twice, since a step of 1 to 5 can't repeat among seven
    /// that soon. Index 10 gives three: it starts at 10 % 7 = 3 with a step of 1 and takes 3, 4 and
    /// 5.
    /// </summary>
    private static string Write(int seed) =>
        string.Join(' ',
            Enumerable.Range(0, 1 + seed * 7919 % 6).Select(i => s_sentences[(seed + i * (1 + seed % 5)) % s_sentences.Length]));
}
