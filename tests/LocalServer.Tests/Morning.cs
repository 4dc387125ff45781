namespace Orrin.LocalServer.Tests;

/// <summary>
/// Options for servers that start on a Monday at nine, whatever the time is now. So no event that starts at a certain hour disturbs a test.
/// </summary>
internal static class Morning
{
    public static ServerOptions Options { get; } = new()
    {
        StartTime = (DayOfWeek.Monday, new(9, 0)),
        StartsInFirstBattle = false,
        Log = Console.WriteLine
    };
}
