namespace Orrin.LocalServer.Tests;

/// <summary>
/// For servers whose week has just begun, whatever day it is here, so that nothing comes between that happens by the hour.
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
