using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.Tests;

/// <summary>A game's own server shuts out other users of the machine, and never the player himself.</summary>
public sealed class NeighboursTests
{
    private const string Server = "0100007F:1B58", Game = "0100007F:C001";

    [Theory]
    [InlineData("1000", "1000", null, false)]
    [InlineData("1000", "1001", null, true)]
    [InlineData("0", "65534", null, true)]
    [InlineData("1000", "0", null, false)] // he plays as root, or has closed his end already
    [InlineData("0", "1000", "1000", false)] // he has started the server as root
    [InlineData("0", "1001", "1000", true)]
    [InlineData("1000", null, null, false)] // in another container, the other end isn't listed
    [InlineData(null, "1001", null, false)]
    public void OnlyAnotherUserIsAStranger(string? owner, string? guest, string? self, bool expected)
    {
        List<string> list =
        [
            "  sl  local_address rem_address   st tx_queue rx_queue tr tm->when retrnsmt   uid  timeout inode",
            Line(Server, "00000000:0000", "1000"),
            Line("0100007F:C002", Server, "1002"),
            "",
        ];
        if (guest is not null)
            list.Add(Line(Game, Server, guest));
        if (owner is not null)
            list.Add(Line(Server, Game, owner));
        Assert.Equal(expected, SocketOwners.IsOtherUser(list, Server, Game, self));
    }

    private static string Line(string near, string far, string user) =>
        $"   3: {near} {far} 01 00000000:00000000 00:00000000 00000000 {user,5}        0 83560 1 0000000000000000 20 4 30 10 -1";
}
