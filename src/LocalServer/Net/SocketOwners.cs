using System.IO;
using System.Linq;
using System.Net;

namespace Orrin.LocalServer.Net;

/// <summary>Compares the users who own the two ends of a connection on this computer. Only works on Linux.</summary>
public static class SocketOwners
{
    /// <summary>Stands before an IPv4 address in the list of IPv6 sockets.</summary>
    private const string MappedPrefix = "0000000000000000FFFF0000";

    // Columns of the system's lists of connections.
    private const int LocalColumn = 1;
    private const int RemoteColumn = 2;
    private const int UserColumn = 7;

    /// <summary>The administrator, who can do everything anyway. Also listed for connections whose program has closed them.</summary>
    private const string RootUser = "0";

    /// <summary>The system's lists of connections: those of IPv4 sockets, and those of IPv6 sockets.</summary>
    private static readonly string[] s_lists = ["/proc/net/tcp", "/proc/net/tcp6"];

    /// <summary>Whether the other end belongs to a different person, except the administrator. False if the system doesn't tell.</summary>
    public static bool IsOtherUser(EndPoint? local, EndPoint? remote)
    {
        try
        {
            return IsOtherUser(s_lists.Where(File.Exists).SelectMany(File.ReadLines), Format(local), Format(remote),
                Environment.GetEnvironmentVariable("SUDO_UID"));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>The same for a given list of connections. An end that isn't listed counts as the same user's.</summary>
    /// <param name="sudoUser">The user who has started this program under another account, if there is one.</param>
    public static bool IsOtherUser(IEnumerable<string> connections, string local, string remote, string? sudoUser)
    {
        string? own = null, other = null;
        foreach (string line in connections)
        {
            string[] columns = line.Replace(MappedPrefix, "", StringComparison.Ordinal).Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (columns.Length <= UserColumn)
                continue;
            if (columns[LocalColumn] == local && columns[RemoteColumn] == remote)
                own = columns[UserColumn];
            else if (columns[LocalColumn] == remote && columns[RemoteColumn] == local)
                other = columns[UserColumn];
        }
        return own is not null && other is not (null or RootUser) && other != own && other != sudoUser;
    }

    /// <summary>The list has the four bytes of an address as one number, in the computer's byte order.</summary>
    private static string Format(EndPoint? end) => end is IPEndPoint { Address: var address, Port: var port }
        ? $"{BitConverter.ToUInt32(address.GetAddressBytes()):X8}:{port:X4}"
        : "";
}
