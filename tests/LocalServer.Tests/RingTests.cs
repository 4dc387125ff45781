/*
 * Lets two connected players fight a duel in which one loses the connection, once for each side.
 * Wei challenges, Lan accepts, and both report that they are ready. Then the loser's client is
 * closed, and the winner's client must hear the result, find it in the list of fights and get
 * home. Hear collects the server's messages in local variables, on which the test waits step by
 * step.
 */
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Two players meet in the ring, with a client each.</summary>
public sealed class RingTests : IDisposable
{
    private readonly GameServer _server = new(TestServerOptions.MondayMorning with { ShowsCutscenes = false });
    private readonly GameClient _wei = new();
    private readonly GameClient _lan = new();

    public RingTests()
    {
        // Both roles get the same level and one item each before the test, so either of them can
        // take part.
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

    /// <summary>
    /// The test has already closed the loser's client, so Dispose is called on it a second time
    /// here.
    /// </summary>
    public void Dispose()
    {
        _wei.Dispose();
        _lan.Dispose();
        _server.Dispose();
    }

    [Theory]
    [InlineData("Wei", "Lan")]
    [InlineData("Lan", "Wei")]
    public void WhoLosesHisConnectionHasLostTheFightAndTheOtherStandsOnTheStone(string winner, string loser)
    {
        const int valuesOfDeed = 13;
        // The client that stays. Only its messages count for the start, the end and the list, as
        // the other one is closed halfway.
        GameClient left = winner == "Wei" ? _wei : _lan;
        int begins = 0;
        string[] end = [];
        string deed = "";
        bool isAsked = false;
        // Both handlers must be set before the challenge is sent, or its message could be missed.
        _lan.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA, (_, values, _) => Hear(_lan, values));
        _wei.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA, (_, values, _) => Hear(_wei, values));
        Send(_wei, RevengeArenaC2SMsg.RRM_REQUEST_CHALLENGE, new WideStr("Lan"));
        _lan.WaitUntil(() => isAsked);
        Send(_lan, RevengeArenaC2SMsg.RRM_ARENA_ANSWER_CHALLENGE, 1);
        foreach ((GameClient client, string name) in ((GameClient, string)[])[(_wei, "Wei"), (_lan, "Lan")])
        {
            // The server moves the players first. The client is ready only when its own player has
            // the id that the server knows.
            client.WaitUntil(() => Ask(name, static player => player.Scene!.Run is Battle)
                && client.Player?.GetIdent() == Ask(name, static player => player.Id).ToString());
            // The fight must not have begun for the remaining client before this client reports
            // that it is ready.
            Assert.Equal(0, begins);
            client.Requester.OnReady();
        }
        left.WaitUntil(() => begins == 1);
        (loser == "Wei" ? _wei : _lan).Dispose();
        left.WaitUntil(() => end.Length > 0);
        // The second name is Wei in both cases, because Wei is the one who sent the challenge.
        Assert.Equal([winner, "Wei"], end);
        Send(left, RevengeArenaC2SMsg.RRM_REQUEST_ARENA_INFO);
        left.WaitUntil(() => deed.Length > 0);
        Assert.Equal($"{winner} {loser}", deed);

        // Both are home again, and nobody is marked by it.
        Send(left, RevengeArenaC2SMsg.RRM_ARENA_EXIT_CHALLENGE);
        // The fight's scene is left, and the camp it assigned is 0 again.
        left.WaitUntil(() => Ask(winner, static player => player.Scene!.Run is null && player.Get(ObjPropDefine.PropCamp, 0) == 0));

        static void Send(GameClient client, RevengeArenaC2SMsg about, params object[] values) =>
            client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, [(int)about, .. values]);

        void Hear(GameClient client, ValueList values)
        {
            var about = (RevengeArenaS2CMsg)values.GetInt32(0);
            // Stays true once set. It is noted before the check below, since Lan is asked even in
            // the case where Lan's client is the one to be closed.
            isAsked |= about == RevengeArenaS2CMsg.RAS_REQUEST_CHALLENGE;
            if (client != left)
                return;
            begins += about == RevengeArenaS2CMsg.RAS_FIGHT_READY ? 1 : 0;
            if (about == RevengeArenaS2CMsg.RAS_FIGHT_END)
                end = [values.GetWideStr(1), values.GetWideStr(3)];
            // The newest fight is the last entry, and each entry has 13 values. With two entries,
            // the winner's name is at 1 * 13 + 3 = 16 and the loser's at 20. An empty list leaves
            // the text as it is, so the wait goes on.
            if (about == RevengeArenaS2CMsg.RAS_REV_ARENA_LIST && values.GetInt32(1) is > 0 and var count)
                deed = $"{values.GetString((count - 1) * valuesOfDeed + 3)} {values.GetString((count - 1) * valuesOfDeed + 7)}";
        }
    }

    private T Ask<T>(string name, Func<Player, T> question) => _server.Read(world => question(world.Role(name)!));

    private void Change(string name, Action<Player> change) => _server.Change(world => change(world.Role(name)!));
}
