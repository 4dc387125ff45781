using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Two players meet in the ring, with a client each.</summary>
public sealed class RingTests : IDisposable
{
    private readonly GameServer _server = new(Morning.Options with { ShowsFilms = false });
    private readonly GameClient _wei = new();
    private readonly GameClient _lan = new();

    public RingTests()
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
        _wei.Dispose();
        _lan.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void WhoLosesHisConnectionHasLostTheFight()
    {
        int begins = 0;
        string[] end = [];
        bool isAsked = false;
        _lan.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA,
            (_, values, _) => isAsked |= values.GetInt32(0) == (int)RevengeArenaS2CMsg.RAS_REQUEST_CHALLENGE);
        _wei.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA, (_, values, _) =>
        {
            begins += values.GetInt32(0) == (int)RevengeArenaS2CMsg.RAS_FIGHT_READY ? 1 : 0;
            if (values.GetInt32(0) == (int)RevengeArenaS2CMsg.RAS_FIGHT_END)
                end = [values.GetWideStr(1), values.GetWideStr(3)];
        });
        _wei.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING,
            (int)RevengeArenaC2SMsg.RRM_REQUEST_CHALLENGE, new WideStr("Lan"));
        _lan.Until(() => isAsked);
        _lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, (int)RevengeArenaC2SMsg.RRM_ARENA_ANSWER_CHALLENGE, 1);
        foreach ((GameClient client, string name) in ((GameClient, string)[])[(_wei, "Wei"), (_lan, "Lan")])
        {
            client.Until(() => Ask(name, static player => player.Scene!.Run is Battle)
                && client.Player?.GetIdent() == Ask(name, static player => player.Id).ToString());
            Assert.Equal(0, begins);
            client.Requester.OnReady();
        }
        _wei.Until(() => begins == 1);
        _lan.Dispose();
        _wei.Until(() => end.Length > 0);
        Assert.Equal(["Wei", "Wei"], end);

        // Both are home again, and nobody is marked by it.
        _wei.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, (int)RevengeArenaC2SMsg.RRM_ARENA_EXIT_CHALLENGE);
        _wei.Until(() => Ask("Wei", static player => player.Scene!.Run is null && player.Get(ObjPropDefine.PropCamp, 0) == 0));
    }

    private T Ask<T>(string name, Func<Player, T> question) => _server.Ask(world => question(world.Role(name)!));

    private void Change(string name, Action<Player> change) => _server.Change(world => change(world.Role(name)!));
}
