using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Objects.Stages;

namespace Orrin.Client.Features.Books;

/// <summary>A role with one book open at its third page, and another one still locked.</summary>
internal static class SampleBooks
{
    public const int OpenBook = 2;
    public const int LockedBook = 1;

    public static void Enter()
    {
        SampleBag.Enter();
        SampleServer.AddItem<PackageDataView>(42, ("Config", "Item8070001"), ("Amount", 9), ("ColorLevel", 3), ("UniqueID", "ink"));
        SampleServer.AddRow(DataViewRecordNameDefine.MysticalBookActive, OpenBook, 4);
        SampleServer.AddRow(DataViewRecordNameDefine.MysticalBook, OpenBook, 3, 1);
        foreach (int line in (int[])[1500064, 1600031, 2200018])
            SampleServer.AddRow(DataViewRecordNameDefine.MysticalBookBaptise, OpenBook, line);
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
        foreach (int line in (int[])[1900083, 1500055, 2100011])
            SampleServer.AddRow(DataViewRecordNameDefine.MysticalBookBaptiseResult, SampleBooks.OpenBook, line);
        UIManager.CreatePanel<MysticalBookPanel>(static window => window.Show(SampleBooks.OpenBook));
    }
}

public sealed class ClosedBookStage : PanelStage
{
    protected override void Open()
    {
        SampleBooks.Enter();
        UIManager.CreatePanel<MysticalBookPanel>(static window => window.Show(SampleBooks.LockedBook));
    }
}
