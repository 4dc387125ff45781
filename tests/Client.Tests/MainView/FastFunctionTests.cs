/*
 * Checks that a new listener first hears of the functions that are already open and then of later
 * changes.
 */
using static Orrin.Client.MainView.FastFunctionManager;

namespace Orrin.Client.Tests.MainView;

public sealed class FastFunctionTests
{
    [Fact]
    public void ListenersGetTheCurrentStatesAndLaterChanges()
    {
        Init();
        SetFunctionOpenOrClose(FunctionType.GIFT, 0);
        List<string> received = [];
        // GIFT was opened before this, so its first entry comes from the registration itself; TEAM
        // and HELP aren't open yet and give none.
        AddFunctionPromptCallback(
            change => received.Add($"{change.Function} {change.State switch { 0 => "open", < 0 => "closed", _ => "for a time" }}"));
        SetFunctionOpenOrClose(FunctionType.TEAM, 60);
        SetFunctionOpenOrClose(FunctionType.GIFT, -1);

        Assert.Equal(["GIFT open", "TEAM for a time", "GIFT closed"], received);
        Assert.Equal((true, false, false),
            (GetFunctionActive(FunctionType.TEAM), GetFunctionActive(FunctionType.GIFT), GetFunctionActive(FunctionType.HELP)));
        // The manager is static, so its state would otherwise reach other tests.
        Init();
    }
}
