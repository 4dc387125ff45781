/*
 * Sends a running game server thousands of random requests through a raw client, and checks that
 * none throws, stays unanswered or gets a prisoner out of jail. The list of requests comes from
 * the server itself. Their values are learned: Ask sends a request, reads complaints about wrong
 * types from the log and keeps the types in the Question, from which Value makes the values of the
 * next attempt. A first pass over the whole list teaches the types, and a second one picks at
 * random.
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

/// <summary>
/// A client that asks for anything at any time, and is never left without an answer. It learns from the server's log
/// which values a request has.
/// </summary>
public sealed partial class RestlessTests : IDisposable
{
    private const int Requests = 12_000;

    /// <summary>So often each is asked for by a new role, who has nothing yet.</summary>
    private const int Tries = 5;

    /// <summary>These end the visit, or are the console.</summary>
    private static readonly CustomHeader[] s_leftOut = [CustomHeader.CLIENT_CUSTOMMSG_CHECKED_SELECTROLE, CustomHeader.CLIENT_CUSTOMMSG_GM];

    /// <summary>
    /// The server writes here through its Log option, so a request's own lines are those added
    /// since the count taken before it.
    /// </summary>
    private readonly List<string> _log = [];
    /// <summary>
    /// A set, so a request that stays silent a hundred times is listed once.
    /// </summary>
    private readonly HashSet<string> _silent = [];
    /// <summary>
    /// The fixed seed gives the same series of draws in each run.
    /// </summary>
    private readonly Random _random = new(7);
    private readonly GameServer _server;
    private readonly RawClient _client;

    public RestlessTests()
    {
        _server = new GameServer(TestServerOptions.MondayMorning with { Log = _log.Add });
        _client = new RawClient(_server.GameAddress);
    }

    private sealed record Question(CustomHeader Message, int? About)
    {
        /// <summary>
        /// The types learned so far, by position after the sub-message. Empty at first, so the
        /// first attempt sends no further values.
        /// </summary>
        public List<string> Kinds { get; } = [];
    }

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }

    [Theory]
    [InlineData("heal", 0)]
    [InlineData("jail 60", 450)]
    public async Task NoRequestFailsOrEndsInSilenceOrLeadsOutOfJail(string state, int prison)
    {
        _client.SignIn("wei", "secret");
        await _client.Receive(GlobalServerMsg.SERVER_LOGIN_SUCCEED);
        _client.CreateRole(0, "Wei");
        await _client.Receive(GlobalServerMsg.SERVER_LOGIN_SUCCEED);
        _client.ChooseRole("Wei");
        await _client.Receive(GlobalServerMsg.SERVER_ADD_OBJECT);
        _ = _client.WaitForClose();

        Question[] known = _server.Read(static world => (Question[])
            [.. world.Features.Requests
                .Where(static request => !s_leftOut.Contains(request.Message))
                .Select(static request => new Question(request.Message, request.SubMessage))]);
        Assert.True(known.Length > 300, $"only {known.Length} requests are known");
        foreach (Question question in known)
        {
            _server.Change(world =>
            {
                // Each try uses the types learned from the one before. A request that complains
                // about one value at a time thus gets a little further with each try.
                for (int i = 0; i < Tries; i++)
                    Ask(world.Players.Single(), question);
            });
        }

        // The second pass needs a rich, high-level role, so that requests aren't refused just for
        // lack of level or money.
        foreach (string line in (string[])["level 60", "money Gold 100000", "money Copper 1000000", state])
            new DeveloperConsole(_server).Execute(line);
        for (int i = 0; i < Requests; i += 100)
        {
            _server.Change(world =>
            {
                for (int j = 0; j < 100; j++)
                    Ask(world.Players.Single(), known[_random.Next(known.Length)]);
            });
        }
        // An InvalidDataException is allowed, since wrong values are sent on purpose.
        Assert.Empty(
            _server.Read(_ => _log.Where(static line => line.Contains("Exception") && !line.Contains("InvalidDataException")).ToArray()));
        Assert.Empty(_silent);
        // With "heal" the number is 0 and the scene doesn't matter. With "jail 60" the role must
        // still be in scene 450 after 12,000 requests.
        if (prison > 0)
            Assert.Equal(prison, _server.Read(static world => world.Players.Single().Scene!.Number));
    }

    [GeneratedRegex("value ([0-9]+) should be (\\w+)")]
    private static partial Regex WrongValue { get; }

    private void Ask(Player player, Question question)
    {
        int before = _log.Count, heard = player.SentMessageCount;
        object[] values = [.. question.About is { } about ? [about] : (object[])[], .. question.Kinds.Select(kind => Value(kind, player))];
        player.Request(question.Message, values);

        // The dead hear it once.
        if (player.SentMessageCount == heard && !player.IsDead
            && !AutomaticRequests.Contains(question.Message, values.FirstOrDefault() as int?))
            _silent.Add($"{question.Message} {question.About}");
        foreach (Match wrong in _log.Skip(before).Select(static line => WrongValue.Match(line)).Where(static match => match.Success))
        {
            // The log counts from 1 and includes the sub-message. "value 2 should be Int64" is
            // place 0 if there is a sub-message (2 - 2), and place 1 if there is none (2 - 1).
            int place = int.Parse(wrong.Groups[1].Value) - (question.About is null ? 1 : 2);
            // Places before the named one may be unknown yet. They are filled with Int32, and
            // corrected when the log complains about them.
            while (question.Kinds.Count <= place)
                question.Kinds.Add("Int32");
            question.Kinds[place] = wrong.Groups[2].Value;
        }
    }

    /// <summary>
    /// Mixes plausible values with extreme ones. A quarter of the integers come from the list of
    /// extremes, the others are 0 to 19, where many valid indexes lie.
    /// </summary>
    private object Value(string kind, Player player) => kind switch
    {
        "Int32" => _random.Next(4) == 0 ? Any(int.MinValue, int.MaxValue, -1, 100, 501) : _random.Next(0, 20),
        "Int64" => Any(0L, -1L, long.MaxValue, player.Uid),
        "Single" => Any(0f, -1f, float.NaN, 1e30f, player.Position.X),
        "ObjectID" => Any((Entity[])[.. player.Scene!.Entities]).Id,
        _ => Any((string[])["", "-1", "2", "Quill", "Wei", "a,b", "Item1010001", "Item1010001:-5",
            .. player.Containers.SelectMany(static one => one.Items).Select(static item => item.Get("UniqueID", ""))]),
    };

    private T Any<T>(params T[] from) => from[_random.Next(from.Length)];
}
