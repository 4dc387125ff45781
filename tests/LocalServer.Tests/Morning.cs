namespace Orrin.LocalServer.Tests;

/// <summary>
/// Options for servers that start on a Monday at nine, whatever the time is now. So no event that starts at a certain hour disturbs a test.
/// </summary>
internal static class Morning
{
    public static ServerOptions Options { get; } = new()
    {
        Begins = (DayOfWeek.Monday, new(9, 0)),
        BeginsInBattle = false,
        Log = Console.WriteLine
    };
}
