/*
 * Opens the mystical book window on sample data in three situations: the overview, an open book
 * with unsaved refining results, and the tip for a locked book. Each stage calls SampleBooks.Enter
 * before it creates the panel, so that the rows exist when the panel first paints.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Objects.Stages;

namespace Orrin.Client.Features.Books;

/// <summary>A role with one book open at its third page, and another one still locked.</summary>
internal static class SampleBooks
{
    public const int OpenBookId = 2;
    public const int LockedBookId = 1;

    public static void Enter()
    {
        SampleBag.Enter();
        SampleServer.AddItem<PackageDataView>(42, ("Config", "Item8070001"), ("Amount", 9), ("ColorLevel", 3), ("UniqueID", "ink"));
        // Level 4 can be opened while the next row puts the book at level 3, so IsCanActive(2, 4)
        // returns 1 and the red dot shows.
        SampleServer.AddRow(DataViewRecordNameDefine.MysticalBookActive, OpenBookId, 4);
        SampleServer.AddRow(DataViewRecordNameDefine.MysticalBook, OpenBookId, 3, 1);
        foreach (int line in (int[])[1500064, 1600031, 2200018])
            SampleServer.AddRow(DataViewRecordNameDefine.MysticalBookBaptise, OpenBookId, line);
    }
}

public sealed class MysticalBookPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBooks.Enter();
        UIManager.CreatePanel<MysticalBookPanel>();
    }
}

/// <summary>An open book with refined attributes that aren't saved yet.</summary>
public sealed class OpenBookStage : PanelStage
{
    protected override void Open()
    {
        SampleBooks.Enter();
        // These rows go to the result table, so they don't count in the totals of
        // GetMysticalBookAttr.
        foreach (int line in (int[])[1900083, 1500055, 2100011])
            SampleServer.AddRow(DataViewRecordNameDefine.MysticalBookBaptiseResult, SampleBooks.OpenBookId, line);
        UIManager.CreatePanel<MysticalBookPanel>(static window => window.Show(SampleBooks.OpenBookId));
    }
}

public sealed class ClosedBookStage : PanelStage
{
    protected override void Open()
    {
        SampleBooks.Enter();
        // Enter adds no row for this book, so Show takes the locked branch.
        UIManager.CreatePanel<MysticalBookPanel>(static window => window.Show(SampleBooks.LockedBookId));
    }
}
