using System.Linq;
using System.Net;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Tasks;

namespace Orrin.Framework.Net.Transport;

public static class IPHelper
{
    /// <summary>
    /// A host with the fixed IPv4 addresses 192.0.0.170 and 192.0.0.171. A network with NAT64 also has an IPv6 address for it, which shows
    /// how the network embeds IPv4 addresses.
    /// </summary>
    private const string Nat64Host = "ipv4only.arpa";

    /// <summary>The possible offsets of the IPv4 address in an IPv6 address.</summary>
    private static readonly int[] s_ipv4Offsets = [12, 9, 7, 6, 5, 4];

    /// <summary>The address of a host given by name or number, preferably IPv4 if there is a route to it. Null if none is found.</summary>
    public static async Task<IPAddress?> GetIpAddress(string host, CancellationToken cancel = default)
    {
        IPAddress[] addresses = IPAddress.TryParse(host, out IPAddress? number) ? [number]
            : await Find(host, AddressFamily.Unspecified, cancel).ConfigureAwait(false);
        IPAddress? best = addresses.FirstOrDefault(a => a.AddressFamily == AddressFamily.InterNetwork) ?? addresses.FirstOrDefault();
        if (best == null || HasRouteTo(best))
            return best;
        if (addresses.FirstOrDefault(a => a.AddressFamily == AddressFamily.InterNetworkV6) is { } ipv6)
            return ipv6;

        IPAddress[] samples = await Find(Nat64Host, AddressFamily.InterNetworkV6, cancel).ConfigureAwait(false);
        return samples.Select(sample => GetIPv6(best, sample)).FirstOrDefault(found => found != null) ?? best;
    }

    /// <summary>
    /// The NAT64 address of an IPv4 address, built like the sample. Null if the sample contains no IPv4 address of <see cref="Nat64Host"/>.
    /// </summary>
    public static IPAddress? GetIPv6(IPAddress address, IPAddress sample)
    {
        byte[] bytes = sample.GetAddressBytes();
        foreach (int start in s_ipv4Offsets)
        {
            // Byte 8 is reserved.
            int[] positions = [.. Enumerable.Range(start, 5).Where(position => position != 8).Take(4)];
            if (positions.Select(position => bytes[position]).ToArray() is not [192, 0, 0, 170 or 171])
                continue;
            foreach (var (i, part) in address.GetAddressBytes().Index())
                bytes[positions[i]] = part;
            return new IPAddress(bytes);
        }
        return null;
    }

    /// <summary>Whether the system has a route to the address. Nothing is sent.</summary>
    private static bool HasRouteTo(IPAddress address)
    {
        try
        {
            using var probe = new Socket(address.AddressFamily, SocketType.Dgram, ProtocolType.Udp);
            probe.Connect(address, 1);
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }

    private static async Task<IPAddress[]> Find(string host, AddressFamily family, CancellationToken cancel)
    {
        try
        {
            return await Dns.GetHostAddressesAsync(host, family, cancel).ConfigureAwait(false);
        }
        catch (Exception e) when (e is SocketException or ArgumentException)
        {
            return [];
        }
    }
}
