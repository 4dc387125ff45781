/*
 * Signs in one real client, creates a role and then makes the server handle thousands of requests
 * with random values, called directly on the player instead of sent over the connection. The test
 * runs twice, ending once with a healed and once with a jailed player. SendRandom builds the
 * values from a RequestKind and then reads the server's log to correct the value types of that
 * kind, so that later tries get further into a handler. Problems gather in _log and _silent, which
 * the test checks after the last request.
 */
using System.Linq;
using System.Text.RegularExpressions;
using System.Threading.Tasks;
using Orrin.Data.Protocol;
using Orrin.Framework.Net.Messages;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Sends random requests. Learns from the server's log which types of values a request has.</summary>
public sealed partial class RandomRequestTests : IDisposable
{
    private const int RequestCount = 12_000;

    /// <summary>How often each request is sent by a new role.</summary>
    private const int TriesAsNewRole = 5;

    /// <summary>These leave the world, or use the console.</summary>
    private static readonly CustomHeader[] s_excluded = [CustomHeader.CLIENT_CUSTOMMSG_CHECKED_SELECTROLE,
        CustomHeader.CLIENT_CUSTOMMSG_GM];

    private readonly List<string> _log = [];
    private readonly HashSet<string> _silent = [];
    /// <summary>
    /// The fixed seed yields the same sequence of numbers in each run, which helps to repeat a
    /// failure.
    /// </summary>
    private readonly Random _random = new(7);
    private readonly GameServer _server;
    private readonly RawClient _client;

    public RandomRequestTests()
    {
        _server = new GameServer(TestServerOptions.MondayMorning with { Log = _log.Add });
        _client = new RawClient(_server.GameAddress);
    }

    private sealed record RequestKind(CustomHeader Message, int? SubMessage)
    {
        public List<string> ValueTypes { get; } = [];
    }

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    [Theory]
    [InlineData("heal", 0)]
    [InlineData("jail 60", 450)]
    public async Task RandomRequestsNeitherFailNorStayUnansweredNorLeadOutOfJail(string state, int jailScene)
    {
        _client.SignIn("wei", "secret");
        await _client.Receive(GlobalServerMsg.SERVER_LOGIN_SUCCEED);
        _client.CreateRole(0, "Wei");
        await _client.Receive(GlobalServerMsg.SERVER_LOGIN_SUCCEED);
        _client.ChooseRole("Wei");
        await _client.Receive(GlobalServerMsg.SERVER_ADD_OBJECT);
        // Keeps reading in the background, because messages that nobody reads would in the end
        // fill the connection's buffers. No Receive may run from here on, as both would share the
        // client's chunk and frame state.
        _ = _client.WaitForClose();

        RequestKind[] known = _server.Read(static world => (RequestKind[])
            [.. world.Features.Requests
                .Where(static request => !s_excluded.Contains(request.Message))
                .Select(static request => new RequestKind(request.Message, request.SubMessage))]);
        // A short list would let the loops below pass while testing next to nothing.
        Assert.True(known.Length > 300, $"only {known.Length} requests are known");
        foreach (RequestKind request in known)
        {
            // The first try sends no values except the sub-message, if there is one. If a handler
            // logs one wrong value per try, each try learns one more type.
            _server.Change(world =>
            {
                for (int i = 0; i < TriesAsNewRole; i++)
                    SendRandom(world.Players.Single(), request);
            });
        }

        // Raises level and money only after the tries as a new role, so that requests are tested
        // both with and without them. The state comes last.
        foreach (string line in (string[])["level 60", "money Gold 100000", "money Copper 1000000", state])
            new DeveloperConsole(_server).Execute(line);
        for (int i = 0; i < RequestCount; i += 100)
        {
            _server.Change(world =>
            {
                for (int j = 0; j < 100; j++)
                    SendRandom(world.Players.Single(), known[_random.Next(known.Length)]);
            });
        }
        // An InvalidDataException is an accepted reaction to malformed values. A log line that
        // mentions an exception without that name fails the test.
        Assert.Empty(
            _server.Read(_ => _log.Where(static line => line.Contains("Exception") && !line.Contains("InvalidDataException")).ToArray()));
        Assert.Empty(_silent);
        if (jailScene > 0)
            Assert.Equal(jailScene, _server.Read(static world => world.Players.Single().Scene!.Number));
    }

    [GeneratedRegex("value ([0-9]+) should be (\\w+)")]
    private static partial Regex ExpectedType { get; }

    /// <summary>
    /// Relies on Request finishing its work before it returns: the two counts taken first tell
    /// which messages and log lines this one request caused.
    /// </summary>
    private void SendRandom(Player player, RequestKind request)
    {
        int logged = _log.Count, sent = player.SentMessageCount;
        object[] values = [.. request.SubMessage is { } about ? [about] : (object[])[],
            .. request.ValueTypes.Select(kind => RandomValue(kind, player))];
        player.Request(request.Message, values);

        // The server doesn't answer each of several quick requests of a dead player.
        if (player.SentMessageCount == sent && !player.IsDead
            && !AutomaticRequests.Contains(request.Message, values.FirstOrDefault() as int?))
            _silent.Add($"{request.Message} {request.SubMessage}");
        foreach (Match match in _log.Skip(logged).Select(static line => ExpectedType.Match(line)).Where(static match => match.Success))
        {
            // The log counts values from one and includes the sub-message. So "value 3" means
            // index 1 if there is a sub-message, and index 2 if there is none.
            int index = int.Parse(match.Groups[1].Value) - (request.SubMessage is null ? 1 : 2);
            // Positions that the log skipped get Int32 as a first guess. With no types known and
            // index 1, two entries are added and the second is then replaced.
            while (request.ValueTypes.Count <= index)
                request.ValueTypes.Add("Int32");
            request.ValueTypes[index] = match.Groups[2].Value;
        }
    }

    /// <summary>
    /// Mixes plausible values with limits and nonsense. An Int32 comes from the fixed list in about
    /// one of four cases, otherwise it lies between 0 and 19. Kinds without a case of their own get
    /// a string, possibly the unique id of an item that the player owns.
    /// </summary>
    private object RandomValue(string kind, Player player) => kind switch
    {
        "Int32" => _random.Next(4) == 0 ? Choose(int.MinValue, int.MaxValue, -1, 100, 501) : _random.Next(0, 20),
        "Int64" => Choose(0L, -1L, long.MaxValue, player.Uid),
        "Single" => Choose(0f, -1f, float.NaN, 1e30f, player.Position.X),
        "ObjectID" => Choose((Entity[])[.. player.Scene!.Entities]).Id,
        _ => Choose((string[])["", "-1", "2", "Quill", "Wei", "a,b", "Item1010001", "Item1010001:-5",
            .. player.Containers.SelectMany(static container => container.Items).Select(static item => item.Get("UniqueID", ""))]),
    };

    private T Choose<T>(params T[] from) => from[_random.Next(from.Length)];
}
