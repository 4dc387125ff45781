namespace Orrin.LocalServer.Tests;

internal static class TestServerOptions
{
    /// <summary>The server's clock starts on a Monday at nine, so that no event with fixed hours disturbs a test.</summary>
    public static ServerOptions MondayMorning { get; } = new()
    {
        StartTime = (DayOfWeek.Monday, new(9, 0)),
        StartsInFirstBattle = false,
        Log = Console.WriteLine
    };
}
