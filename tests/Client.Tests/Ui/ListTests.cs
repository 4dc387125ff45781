/*
 * Tests the reusable parts of windows through PartsPanel, which the constructor opens once the
 * tables and the sample role are ready. The tests set up a part through the window's script, then
 * click, type or wait, and read the outcome from the nodes. What the player chose in a list
 * appears in the text that Message reads. Dispose removes the role before the fixture cleans up.
 */
using System.Linq;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Tests.Util;
using Orrin.Client.Ui;
using Orrin.Client.Ui.Gallery;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using static Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Tests.Ui;

/// <summary>Lists, countdowns and quantity pickers, in a window made of such parts.</summary>
public sealed class ListTests : PanelFixture
{
    /// <summary>
    /// Receives the name of each countdown that ran to its end, which shows both which one ended
    /// and how often.
    /// </summary>
    private readonly List<string> _endings = [];

    public ListTests()
    {
        AuthoredTables.Register();
        SampleRole.Enter();
        UIManager.CreatePanel<PartsPanel>();
        FinishLoading();
    }

    private static string Message => Find("Said").GetComponent<Text>()!.Content;

    private static PartsPanel Window => UIManager.GetPanelScript<PartsPanel>()!;

    public override void Dispose()
    {
        SampleRole.Leave();
        base.Dispose();
    }

    [Fact]
    public void AFoldingListOpensOneGroupAndShowsTheChosenEntry()
    {
        var (view, list) = (Find("Groups").GetComponent<ScrollView>()!, Window.Groups);
        // Group n gets n % 3 entries, so 17 has two of them, 17.0 and 17.1, while 3 has none.
        // Choosing a group with entries chooses its first one.
        list.Show(Enumerable.Range(0, 20).Select(static group =>
            new FoldingEntry<string>($"{group}", "",
                [.. Enumerable.Range(0, group % 3).Select(entry => new FoldingEntry<string>($"{group}.{entry}", ""))])));
        list.Choose("17");
        Wait(0.1);
        Assert.Equal("17.0", Message);
        Node[] groups = [.. view.Content!.Children];
        var group = Assert.Single(groups, static group => group.Active && group.Find("Entries")!.Active);
        // The second entry is the last of its group. If it is in view, the list has scrolled far
        // enough to show the whole group.
        Assert.True(Contains(view.Node, group.Find("Entries")!.GetChild(1)));

        // Folded groups show the dots of their entries, and removed entries can't be chosen.
        list.SetDot("17.1", true);
        list.Choose("3");
        Assert.True(group.Find("Head/RedPoint")!.Active);
        list.Show([new("3", "")]);
        // This entry is gone since the last Show, so the request is ignored and the message still
        // names group 3.
        list.Choose("17.1");
        Assert.Equal("3", Message);
    }

    [Fact]
    public void ACountDownCatchesUpAndOnlyTheLastStartCounts()
    {
        var text = Find("Left").GetComponent<Text>()!;
        CountDown.Start(text, 2, onEnd: () => _endings.Add("first"));
        CountDown.Start(text, 3, static left => $"{left} s", () => _endings.Add("second"));
        Assert.Equal("3 s", text.Content);
        // The time runs out while the text is hidden, but the end is only reported once the text
        // is active again.
        text.Node.Active = false;
        Wait(5);
        Assert.Empty(_endings);
        text.Node.Active = true;
        Wait(0.1);
        Assert.Equal(("0 s", "second"), (text.Content, Assert.Single(_endings)));
    }

    [Fact]
    public void ACountDownToATimeFollowsTheServersClock()
    {
        using var device = new TestDevice();
        device.SetLocalTime("2024-03-07 19:58:00");
        var text = Find("Left").GetComponent<Text>()!;
        // The clock must be set first, because the target is 120 s after the current tick. Moving
        // the clock on by 90 s leaves 30 s, although hardly any time passes in the world.
        CountDown.Until(text, UtilTools.tick + 120, static left => $"{left} s");
        device.SetLocalTime("2024-03-07 19:59:30");
        Wait(0.1);
        Assert.Equal("30 s", text.Content);
    }

    /// <summary>Prices beyond 32 bits, two currencies at once, and an empty range.</summary>
    [Fact]
    public void AQuantityPickerKeepsItsRangeAndShowsThePrice()
    {
        var (picker, cost) = (Window.Number, Find("Cost"));
        picker.SetPrices(cost, (CAPITAL_Gold, 2), (CAPITAL_COPPER, 2_000_000));
        picker.SetRange(5, int.MaxValue);
        // The number is cut to the upper limit of 2,147,483,647. At 2,000,000 copper each, this
        // costs 4,294,967,294,000,000, which needs 64 bits.
        picker.Choose(long.MaxValue);
        Assert.Equal(int.MaxValue, picker.Value);
        Assert.Contains("4,294,967,294,000,000", cost.GetChild(1).Find("Num")!.GetComponent<Text>()!.Content);
        Assert.False(picker.CanPay);
        Click(nameof(PartsPanel), "Number/btnSubTen");
        Assert.Equal(int.MaxValue - 10, picker.Value);
        picker.Choose(-3);
        Assert.Equal(5, picker.Value);

        // Typing replaces the number.
        foreach (Key key in (Key[])[Key.D2, Key.Pad5, Key.Enter])
        {
            PressKey(key);
            FinishLoading();
        }
        Assert.Equal(25, picker.Value);

        // With nothing to choose, Plus has no effect and CanPay is false, even though the price of
        // 0 pieces is 0.
        picker.SetRange(0, 0);
        Click(nameof(PartsPanel), "Number/Plus");
        Assert.Equal((0, false), (picker.Value, picker.CanPay));
    }

    private static Node Find(string name) => Window.Node.FindBelow(name)!;

    /// <summary>
    /// Compares only the vertical edges, after bringing both into the local space of the outer
    /// node. One unit of tolerance absorbs rounding.
    /// </summary>
    private static bool Contains(Node outer, Node inner)
    {
        var (view, rect) = (outer.Area!.Rect, inner.Area!.Rect);
        float low = outer.ToLocalPoint(inner.ToWorldPoint(new(0, rect.Y, 0))).Y,
            high = outer.ToLocalPoint(inner.ToWorldPoint(new(0, rect.Top, 0))).Y;
        return low >= view.Y - 1 && high <= view.Top + 1;
    }
}
