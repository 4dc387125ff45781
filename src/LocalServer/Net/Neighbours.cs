using System.IO;
using System.Net;

namespace Orrin.LocalServer.Net;

/// <summary>
/// Which users of this machine have their programs at both ends of a connection. Linux lists that; elsewhere nobody tells.
/// </summary>
public static class Neighbours
{
    private const string Connections = "/proc/net/tcp";

    // Columns of that list.
    private const int Near = 1;
    private const int Far = 2;
    private const int User = 7;

    /// <summary>May do everything anyway. It also stands for a program that has let go of its end.</summary>
    private const string Root = "0";

    /// <summary>Whether another user is at the far end, as far as the system tells.</summary>
    public static bool IsStranger(EndPoint? here, EndPoint? there)
    {
        try
        {
            return IsStranger(File.ReadLines(Connections), Write(here), Write(there), Environment.GetEnvironmentVariable("SUDO_UID"));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>The same by such a list. Whoever isn't in it is no stranger.</summary>
    /// <param name="self">The user who has started this program as somebody else, if there is one.</param>
    public static bool IsStranger(IEnumerable<string> connections, string here, string there, string? self)
    {
        string? own = null, other = null;
        foreach (string line in connections)
        {
            string[] columns = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (columns.Length <= User)
                continue;
            if (columns[Near] == here && columns[Far] == there)
                own = columns[User];
            else if (columns[Near] == there && columns[Far] == here)
                other = columns[User];
        }
        return own is not null && other is not (null or Root) && other != own && other != self;
    }

    /// <summary>The four bytes of the address stand there as one number of this machine.</summary>
    private static string Write(EndPoint? end) => end is IPEndPoint { Address: var address, Port: var port }
        ? $"{BitConverter.ToUInt32(address.GetAddressBytes()):X8}:{port:X4}"
        : "";
}
