using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Objects.Stages;

namespace Orrin.Client.Features.Books;

/// <summary>A reader on the third page of one book, who can't read the other one yet.</summary>
internal static class SampleBooks
{
    public const int Read = 2;
    public const int Unread = 1;

    public static void Enter()
    {
        SampleBag.Enter();
        SampleServer.Put<PackageDataView>(42, ("Config", "Item8070001"), ("Amount", 9), ("ColorLevel", 3), ("UniqueID", "ink"));
        SampleServer.AddRow(DataViewRecordNameDefine.MysticalBookActive, Read, 4);
        SampleServer.AddRow(DataViewRecordNameDefine.MysticalBook, Read, 3, 1);
        foreach (int line in (int[])[1500064, 1600031, 2200018])
            SampleServer.AddRow(DataViewRecordNameDefine.MysticalBookBaptise, Read, line);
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

/// <summary>New lines wait for the reader's word.</summary>
public sealed class OpenBookStage : PanelStage
{
    protected override void Open()
    {
        SampleBooks.Enter();
        foreach (int line in (int[])[1900083, 1500055, 2100011])
            SampleServer.AddRow(DataViewRecordNameDefine.MysticalBookBaptiseResult, SampleBooks.Read, line);
        UIManager.CreatePanel<MysticalBookPanel>(static window => window.Show(SampleBooks.Read));
    }
}

public sealed class ClosedBookStage : PanelStage
{
    protected override void Open()
    {
        SampleBooks.Enter();
        UIManager.CreatePanel<MysticalBookPanel>(static window => window.Show(SampleBooks.Unread));
    }
}
