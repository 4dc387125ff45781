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
    public void TheBetterOneStandsAboveThePlayer()
    {
        using var other = ConnectPlayer("Lan");
        ChangePlayer(player =>
        {
            player.Set("FunctionState", -1L);
            player.World.Players.First(one => one.Name == "Lan").Set("Level", 300);
        });
        UIManager.CreatePanel<RankPanel>();
        FinishLoading();
        WaitUntil(() => TextOf("MyRankText") is { Length: > 0 } own && own != "1");
        Node? first = null;
        WaitUntil(() =>
        {
            FinishLoading();
            return (first = NodeOf(nameof(RankPanel))!.FindBelow("Who")?.FindBelow("Title1")) != null;
        });
        Assert.Equal("Lan", first!.GetComponent<Orrin.Engine.Windows.Text>()!.Content);
    }

    [Fact]
    public void EachQuestionAboutAListHearsItsOwnAnswer()
    {
        ChangePlayer(static player =>
        {
            player.Set("Nation", 1);
            player.World.Role("Quill")!.Set("Nation", 2);
        });
        var ranks = Role.Get<RankLists>();
        List<RankRow>? all = null, rivers = null, partners = null;
        ranks.QueryRankProp(RankDefine.PLAYER_LEVEL_RANK, 1, 50, rows =>
        {
            all = rows;
            ranks.QueryRankProp(RankDefine.PET_RANK, 1, 50, found => partners = found);
        });
        ranks.QueryRankProp(RankDefine.PLAYER_LEVEL_RANK, 1, 50, rows => rivers = rows, "player_nation", 1);
        WaitUntil(() => partners != null && rivers != null);

        Assert.Contains(all!, static row => row.nation != 1);
        Assert.All(rivers!, static row => Assert.Equal(1, row.nation));
        Assert.Equal(Enumerable.Range(1, rivers!.Count), rivers.Select(static row => row.localNum));
    }

    [Fact]
    public void EachQuestionAboutAllServersHearsItsOwnAnswer()
    {
        var ranks = Role.Get<GlobalRanks>();
        Assert.False(ranks.GetGlobalData("a"));

        using var service = new HttpListener();
        string address = $"http://127.0.0.1:{FreePort()}/";
        service.Prefixes.Add(address);
        service.Start();
        Config.SetHttpInfo($$"""{ "httpInfoList": [{ "Key": "GlobalRank", "Value": "{{address}}" }] }""");
        (string Answer, Func<Action<ValueList>, bool> Ask)[] questions =
        [
            ("0 5 $levels 11 60 $/levels/", heard => ranks.GetGlobalRank("levels", 10, 80, heard)),
            ("0 4 $levels $a $/levels/", heard => ranks.GetGlobalRank("levels", "a", heard)),
            ("0 2 $levels $a $/levels/", heard => ranks.GetGlobalScore("levels", "a", heard)),
            ("0 2 $levels $b $/levels/", heard => ranks.GetGlobalScore("levels", "b", heard)),
            ("0 3 $levels $a $/levels/", heard => ranks.GetGlobalExtra("levels", "a", heard)),
            ("0 9 $a $/Global/", heard => ranks.GetGlobalData("a", heard)),
        ];
        _ = Task.Run(() => AnswerTheLastFirst(service, questions.Length));
        string[] answers = new string[questions.Length];
        int told = 0;
        ranks.global_rank_callbacks.Add(_ => told++);
        foreach (var (index, question) in questions.Index())
            Assert.True(question.Ask(values => TextProtocal.EncodeMessage(values, out answers[index])));
        WaitUntil(() =>
        {
            FinishLoading();
            return told == questions.Length;
        });
        Assert.Equal(questions.Select(static question => question.Answer), answers);
        Config.SetHttpInfo("""{ "httpInfoList": [{ "Key": "GlobalRank", "Value": "" }] }""");
    }

    /// <summary>With the question itself, and the place where it was asked.</summary>
    private static async Task AnswerTheLastFirst(HttpListener service, int questions)
    {
        var waiting = new Stack<HttpListenerContext>();
        while (waiting.Count < questions)
            waiting.Push(await service.GetContextAsync());
        foreach (var one in waiting)
        {
            string question = await new StreamReader(one.Request.InputStream).ReadToEndAsync();
            one.Response.Close(Encoding.UTF8.GetBytes(question.Replace("\0", $" {one.Request.RawUrl}\0")), willBlock: true);
        }
    }

    private static int FreePort()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }

    private static string TextOf(string node) =>
        NodeOf(nameof(RankPanel))!.FindBelow(node)!.GetComponent<Orrin.Engine.Windows.Text>()!.Content;
}
