namespace Orrin.Desktop;

internal static class Program
{
    private static int Main()
    {
        Console.WriteLine("Orrin");
        return 0;
    }
}
