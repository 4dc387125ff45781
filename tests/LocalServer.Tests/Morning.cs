namespace Orrin.LocalServer.Tests;

/// <summary>For servers whose day has just begun, so that nothing comes between that happens by the hour.</summary>
internal static class Morning
{
    public static ServerOptions Options { get; } = new() { Begins = new(9, 0), Log = Console.WriteLine };
}
