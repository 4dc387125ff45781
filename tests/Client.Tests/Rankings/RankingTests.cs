/*
 * Checks rankings from two sources: lists from the game server, read through RankPanel and
 * RankLists, and global ones that GlobalRanks fetches over HTTP. Answers come later than the
 * calls, so callbacks store them and WaitUntil polls until they are there. Two tests keep several
 * similar requests open at once and check that each callback gets the answer to its own. For HTTP
 * the test itself plays the service on a loopback port and answers in reverse order.
 */
using System.IO;
using System.Linq;
using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Threading.Tasks;
using Orrin.Client.App;
using Orrin.Client.Features.Rankings;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Framework.Net.Text;
using Orrin.Framework.Values;

namespace Orrin.Client.Tests.Rankings;

public sealed class RankingTests : RoleFixture
{
    [Fact]
    public void BetterPlayersAreListedFirst()
    {
        // Lan has to be connected before the change below, where First throws if she isn't among
        // the players, and she stays until the test ends.
        using var other = ConnectPlayer("Lan");
        ChangePlayer(player =>
        {
            player.Set("FunctionState", -1L);
            player.World.Players.First(candidate => candidate.Name == "Lan").Set("Level", 300);
        });
        UIManager.CreatePanel<RankPanel>();
        FinishLoading();
        // Empty means that no answer has come, and "1" that Lan's new level isn't counted yet.
        // Only another rank shows that she is ahead.
        WaitUntil(() => TextOf("MyRankText") is { Length: > 0 } own && own != "1");
        Node? first = null;
        // The rows may appear later than the own rank, so each round finishes loading and looks
        // for the first title again.
        WaitUntil(() =>
        {
            FinishLoading();
            return (first = NodeOf(nameof(RankPanel))!.FindBelow("Who")?.FindBelow("Title1")) != null;
        });
        Assert.Equal("Lan", first!.GetComponent<Orrin.Engine.Windows.Text>()!.Content);
    }

    [Fact]
    public void EachRankingRequestGetsItsOwnAnswer()
    {
        // Two nations make the answers differ: the filtered list may hold only nation 1, while the
        // full one must also show someone else.
        ChangePlayer(static player =>
        {
            player.Set("Nation", 1);
            player.World.Role("Quill")!.Set("Nation", 2);
        });
        var ranks = Role.Get<RankLists>();
        List<RankRow>? all = null, ownNation = null, partners = null;
        ranks.QueryRankProp(RankDefine.PLAYER_LEVEL_RANK, 1, 50, rows =>
        {
            all = rows;
            // Sent from within a callback, while the filtered request may still be open, so
            // handling an answer must allow for new requests being added.
            ranks.QueryRankProp(RankDefine.PET_RANK, 1, 50, found => partners = found);
        });
        // Same ranking and range as the first request; only the filter differs, so matching
        // answers by ranking alone would mix them up.
        ranks.QueryRankProp(RankDefine.PLAYER_LEVEL_RANK, 1, 50, rows => ownNation = rows, "player_nation", 1);
        WaitUntil(() => partners != null && ownNation != null);

        Assert.Contains(all!, static row => row.nation != 1);
        Assert.All(ownNation!, static row => Assert.Equal(1, row.nation));
        // localNum counts within the filtered list, as 1, 2, 3 and so on, without gaps for players
        // of other nations.
        Assert.Equal(Enumerable.Range(1, ownNation!.Count), ownNation.Select(static row => row.localNum));
    }

    [Fact]
    public void EachGlobalRankingRequestGetsItsOwnAnswer()
    {
        var ranks = Role.Get<GlobalRanks>();
        // Before an address is configured the request is turned down with false; with one, each
        // request below has to return true.
        Assert.False(ranks.GetGlobalData("a"));

        using var service = new HttpListener();
        // HttpListener accepts only prefixes that end in a slash.
        string address = $"http://127.0.0.1:{FreePort()}/";
        service.Prefixes.Add(address);
        service.Start();
        Config.SetHttpInfo($$"""{ "httpInfoList": [{ "Key": "GlobalRank", "Value": "{{address}}" }] }""");
        (string Answer, Func<Action<ValueList>, bool> Ask)[] requests =
        [
            ("0 5 $levels 11 60 $/levels/", callback => ranks.GetGlobalRank("levels", 10, 80, callback)),
            ("0 4 $levels $a $/levels/", callback => ranks.GetGlobalRank("levels", "a", callback)),
            ("0 2 $levels $a $/levels/", callback => ranks.GetGlobalScore("levels", "a", callback)),
            ("0 2 $levels $b $/levels/", callback => ranks.GetGlobalScore("levels", "b", callback)),
            ("0 3 $levels $a $/levels/", callback => ranks.GetGlobalExtra("levels", "a", callback)),
            ("0 9 $a $/Global/", callback => ranks.GetGlobalData("a", callback)),
        ];
        // Runs in the background because this thread goes on to send the requests and then polls
        // for their answers.
        _ = Task.Run(() => AnswerInReverseOrder(service, requests.Length));
        string[] answers = new string[requests.Length];
        int callCount = 0;
        // Called for the answer to any request, beside the request's own callback, so the count
        // tells when all are in.
        ranks.global_rank_callbacks.Add(_ => callCount++);
        // index is a new variable in each round, so each callback fills the slot of its own
        // request, in whatever order the answers arrive.
        foreach (var (index, request) in requests.Index())
            Assert.True(request.Ask(values => TextProtocal.EncodeMessage(values, out answers[index])));
        WaitUntil(() =>
        {
            FinishLoading();
            return callCount == requests.Length;
        });
        // The answers echo what was sent, so they also show the range: 10 and 80 go out as 11 and
        // 60, which is 50 ranks. Some requests differ only in a number or a name, such as the
        // scores of "a" and "b".
        Assert.Equal(requests.Select(static request => request.Answer), answers);
        // Config is static, so the address would otherwise outlive this test and its service.
        Config.SetHttpInfo("""{ "httpInfoList": [{ "Key": "GlobalRank", "Value": "" }] }""");
    }

    /// <summary>Each answer repeats the request and its address.</summary>
    private static async Task AnswerInReverseOrder(HttpListener service, int count)
    {
        // A stack is enumerated from the last one pushed, which gives the reverse order. Nothing
        // is answered until all requests are in, so they really are open together.
        var contexts = new Stack<HttpListenerContext>();
        while (contexts.Count < count)
            contexts.Push(await service.GetContextAsync());
        foreach (var context in contexts)
        {
            string request = await new StreamReader(context.Request.InputStream).ReadToEndAsync();
            // The address goes in before the closing zero character and so is read as one more
            // value, the "/levels/" or "/Global/" at the end of the expected texts. Blocking sends
            // each answer before the next one.
            context.Response.Close(Encoding.UTF8.GetBytes(request.Replace("\0", $" {context.Request.RawUrl}\0")), willBlock: true);
        }
    }

    private static int FreePort()
    {
        // Port 0 lets the system choose a free port. The listener is disposed on return, so that
        // the service can take the port.
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }

    private static string TextOf(string node) =>
        NodeOf(nameof(RankPanel))!.FindBelow(node)!.GetComponent<Orrin.Engine.Windows.Text>()!.Content;
}
