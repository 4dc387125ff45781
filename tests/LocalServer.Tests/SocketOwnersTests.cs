using Orrin.LocalServer.Net;

namespace Orrin.LocalServer.Tests;

/// <summary>A game's own server refuses connections of other users of the machine.</summary>
public sealed class SocketOwnersTests
{
    private const string Server = "0100007F:1B58", Game = "0100007F:C001";

    [Theory]
    [InlineData("1000", "1000", null, false)]
    [InlineData("1000", "1001", null, true)]
    [InlineData("0", "65534", null, true)]
    [InlineData("1000", "0", null, false)] // the game runs as root, or has already closed its end
    [InlineData("0", "1000", "1000", false)] // the player has started the server as root
    [InlineData("0", "1001", "1000", true)]
    [InlineData("1000", null, null, false)] // in another container, the other end isn't listed
    [InlineData(null, "1001", null, false)]
    public void OnlyOtherUsersOfTheMachineAreRefused(string? owner, string? client, string? sudoUser, bool expected)
    {
        List<string> list =
        [
            "  sl  local_address rem_address   st tx_queue rx_queue tr tm->when retrnsmt   uid  timeout inode",
            Line(Server, "00000000:0000", "1000"),
            Line("0100007F:C002", Server, "1002"),
            "",
        ];
        if (client is not null)
            list.Add(Line(Game, Server, client));
        if (owner is not null)
            list.Add(Line(Server, Game, owner));
        Assert.Equal(expected, SocketOwners.IsOtherUser(list, Server, Game, sudoUser));
    }

    [Fact]
    public void AnotherUserIsAlsoRecognizedAtAnIPv6Socket()
    {
        const string mappedPrefix = "0000000000000000FFFF0000";
        Assert.True(SocketOwners.IsOtherUser(
            [Line(Server, Game, "1000"), Line(mappedPrefix + Game, mappedPrefix + Server, "1001")], Server, Game, sudoUser: null));
    }

    private static string Line(string local, string remote, string user) =>
        $"   3: {local} {remote} 01 00000000:00000000 00:00000000 00000000 {user,5}        0 83560 1 0000000000000000 20 4 30 10 -1";
}
