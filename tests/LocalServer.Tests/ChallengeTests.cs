/*
 * Lets two clients fight a challenge on one server and checks what happens when one of them
 * disconnects. The constructor brings Wei and Lan into the game and prepares them. The test then
 * goes through the steps in the order the server needs: request, answer, both clients ready,
 * fight, end, list and exit. Read and Change find a player on the server by name.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>A challenge between two players with a client each.</summary>
public sealed class ChallengeTests : IDisposable
{
    private readonly GameServer _server = new(TestServerOptions.MondayMorning with { ShowsCutscenes = false });
    private readonly GameClient _wei = new();
    private readonly GameClient _lan = new();

    public ChallengeTests()
    {
        foreach ((GameClient client, string name) in ((GameClient, string)[])[(_wei, "Wei"), (_lan, "Lan")])
        {
            client.Connect(_server.ListAddress);
            client.Play(name);
            Change(name, static player =>
            {
                player.Set(ObjPropDefine.PropLevel, 20);
                Bag.Add(player, "Item8020003", 1);
            });
        }
    }

    public void Dispose()
    {
        // The test has already disposed the loser's client, so disposing a client twice must be
        // harmless.
        _wei.Dispose();
        _lan.Dispose();
        _server.Dispose();
    }

    /// <summary>
    /// Wei is the challenger in both cases, so the challenger and the challenged player each win
    /// once.
    /// </summary>
    [Theory]
    [InlineData("Wei", "Lan")]
    [InlineData("Lan", "Wei")]
    public void ADisconnectedPlayerLosesAndTheWinnerIsListed(string winner, string loser)
    {
        const int columnsPerFight = 13, winnerColumn = 1, loserColumn = 5;
        GameClient remaining = winner == "Wei" ? _wei : _lan;
        // The collectors must exist before the challenge is sent. If Lan wins, both names stand
        // for the same collector.
        ServerMessages toLan = new(_lan, CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA),
            toWinner = winner == "Wei" ? new(_wei, CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA) : toLan;
        Send(_wei, RevengeArenaC2SMsg.RRM_REQUEST_CHALLENGE, new WideStr("Lan"));
        _lan.WaitUntil(() => toLan.Has(RevengeArenaS2CMsg.RAS_REQUEST_CHALLENGE));
        Send(_lan, RevengeArenaC2SMsg.RRM_ARENA_ANSWER_CHALLENGE, 1);
        foreach ((GameClient client, string name) in ((GameClient, string)[])[(_wei, "Wei"), (_lan, "Lan")])
        {
            // The server must have moved the player into the battle, and the client must know its
            // own player there, before it can report that it is ready.
            client.WaitUntil(() => Read(name, static player => player.Scene!.Run is Battle)
                && client.Player?.GetIdent() == Read(name, static player => player.Id).ToString());
            // Checked before each client reports. In the second round Wei is already ready, so
            // this shows that one ready player doesn't start the fight.
            Assert.False(toWinner.Has(RevengeArenaS2CMsg.RAS_FIGHT_READY));
            client.Requester.OnReady();
        }
        remaining.WaitUntil(() => toWinner.Count(RevengeArenaS2CMsg.RAS_FIGHT_READY) == 1);
        (loser == "Wei" ? _wei : _lan).Dispose();
        remaining.WaitUntil(() => toWinner.Has(RevengeArenaS2CMsg.RAS_FIGHT_END));
        Assert.Equal((winner, 0, "Wei"), toWinner.Last<(string Winner, int, string Challenger)>(RevengeArenaS2CMsg.RAS_FIGHT_END));
        Send(remaining, RevengeArenaC2SMsg.RRM_REQUEST_ARENA_INFO);
        // The first value is the number of fights. The wait skips empty lists.
        remaining.WaitUntil(() => toWinner.All<int>(RevengeArenaS2CMsg.RAS_REV_ARENA_LIST).Any(static count => count > 0));
        // Each fight takes 13 values, so the last 13 are the last fight listed.
        string[] fight = toWinner.Last<string[]>(RevengeArenaS2CMsg.RAS_REV_ARENA_LIST)[^columnsPerFight..];
        Assert.Equal((winner, loser), (fight[winnerColumn], fight[loserColumn]));

        // The winner is back, and no longer belongs to a side.
        Send(remaining, RevengeArenaC2SMsg.RRM_ARENA_EXIT_CHALLENGE);
        remaining.WaitUntil(() => Read(winner, static player => player.Scene!.Run is null && player.Get(ObjPropDefine.PropCamp, 0) == 0));

        static void Send(GameClient client, RevengeArenaC2SMsg message, params object[] values) =>
            client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, [(int)message, .. values]);
    }

    /// <summary>
    /// The role must exist under this name, as the lookup isn't checked for null.
    /// </summary>
    private T Read<T>(string name, Func<Player, T> read) => _server.Read(world => read(world.Role(name)!));

    private void Change(string name, Action<Player> change) => _server.Change(world => change(world.Role(name)!));
}
