using System.Linq;
using System.Net;
using System.Net.Sockets;
using System.Threading;
using System.Threading.Tasks;

namespace Orrin.Framework.Net.Transport;

public static class IPHelper
{
    /// <summary>
    /// Everywhere, this host has the IPv4 addresses 192.0.0.170 and 192.0.0.171, and no others. A network that leads to such hosts by IPv6
    /// gives it an address of that kind, too, and so shows how it makes them.
    /// </summary>
    private const string SampleHost = "ipv4only.arpa";

    /// <summary>Where the IPv4 address may begin in one of IPv6.</summary>
    private static readonly int[] s_places = [12, 9, 7, 6, 5, 4];

    /// <summary>The address of a host given by name or number, IPv4 if one can be reached; null when there is none.</summary>
    public static async Task<IPAddress?> GetIpAddress(string host, CancellationToken cancel = default)
    {
        IPAddress[] addresses = IPAddress.TryParse(host, out IPAddress? number) ? [number]
            : await Find(host, AddressFamily.Unspecified, cancel).ConfigureAwait(false);
        IPAddress? best = addresses.FirstOrDefault(a => a.AddressFamily == AddressFamily.InterNetwork) ?? addresses.FirstOrDefault();
        if (best == null || HasWayTo(best))
            return best;
        if (addresses.FirstOrDefault(a => a.AddressFamily == AddressFamily.InterNetworkV6) is { } other)
            return other;

        IPAddress[] samples = await Find(SampleHost, AddressFamily.InterNetworkV6, cancel).ConfigureAwait(false);
        return samples.Select(sample => GetIPv6(best, sample)).FirstOrDefault(found => found != null) ?? best;
    }

    /// <summary>The IPv6 address of an IPv4 host, made as that of the sample was; null when that has none in it.</summary>
    public static IPAddress? GetIPv6(IPAddress address, IPAddress sample)
    {
        byte[] bytes = sample.GetAddressBytes();
        foreach (int start in s_places)
        {
            // The ninth byte is never part of it.
            int[] places = [.. Enumerable.Range(start, 5).Where(place => place != 8).Take(4)];
            if (places.Select(place => bytes[place]).ToArray() is not [192, 0, 0, 170 or 171])
                continue;
            foreach (var (i, part) in address.GetAddressBytes().Index())
                bytes[places[i]] = part;
            return new IPAddress(bytes);
        }
        return null;
    }

    /// <summary>Whether the system knows a way to the address. Nothing is sent there.</summary>
    private static bool HasWayTo(IPAddress address)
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
