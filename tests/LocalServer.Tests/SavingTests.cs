using System.IO;
using System.Linq;
using System.Net.Http;
using System.Threading.Tasks;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Web;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>What players have outlasts the server.</summary>
public sealed class SavingTests : IDisposable
{
    private const int WrongPassword = 51002;
    private const int NameTaken = 21101;

    private readonly string folder = Directory.CreateTempSubdirectory("orrin").FullName;
    private readonly List<string> log = [];
    private GameServer server;

    public SavingTests() => server = Start();

    public void Dispose()
    {
        server.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void ARoleComesBackWithAllItHad()
    {
        Play(role =>
        {
            role.Set(ObjPropDefine.PropLevel, 7);
            role.Set(ObjPropDefine.PropHP, 123L);
            role.Set("Half", 0.5f);
            role.Set("Motto", new WideStr("Ohé"));
            role.Record("Friends").Add("Lan", new WideStr("Ohé"), 5L);
            role.Record("capital_rec").Set(0, 2, 77L);
            role.Container(17).Remove(1);
            role.Container(17).Put(9, ("Config", "Sword")).Record("Gems").Add("Ruby");
            role.GoTo(role.World.Scene(12)!, new Place(3, 4, 5, 1));
        });
        Restart();
        Play(role =>
        {
            Assert.Equal((7, 123L, 0.5f, "Ohé"),
                (role.Get(ObjPropDefine.PropLevel, 0), role.Get(ObjPropDefine.PropHP, 0L), role.Get("Half", 0f), role.Get("Motto", "")));
            Assert.Equal(("Lan", "Ohé", 5L), (role.Record("Friends").Get<string>(0, 0), role.Record("Friends").Get<string>(0, 1), role.Record("Friends").Get<long>(0, 2)));
            Assert.Equal(77L, role.Record("capital_rec").Get<long>(0, 2));
            Assert.Null(role.Container(17)[1]);
            Assert.Equal("Ruby", role.Container(17)[9]!.Record("Gems").Get<string>(0, 0));
            Assert.Equal((12, new Place(3, 4, 5, 1)), (role.Scene!.Number, role.Place));
        });
        Assert.Empty(log);
    }

    [Fact]
    public void WhoLeavesTheGameInAZoneComesBackOutsideOfIt()
    {
        const int zone = 501;
        Play(role => role.GoTo(role.World.Scene(zone)!));
        Restart();
        Play(role => Assert.Equal(role.World.FirstScene, role.Scene));
    }

    [Fact]
    public async Task OnlyItsPasswordOpensAnAccount()
    {
        Play(_ => { });
        Restart();
        using var thief = new RawClient(server.GameAddress);
        thief.SignIn("Wei", "guess");
        Assert.Equal(WrongPassword, await thief.ReceiveError());
        thief.SignIn("thief", "own");
        thief.CreateRole(0, "Wei");
        Assert.Equal(NameTaken, await thief.ReceiveError());
        thief.CreateRole(0, "Quill");
        Assert.Equal(NameTaken, await thief.ReceiveError());
        Assert.DoesNotContain(Files(), file => File.ReadAllText(file).Contains("secret", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData("")]
    [InlineData("{}")]
    [InlineData("{\"Name\": \"Wei\", \"Sec")]
    public void ADamagedFileIsSetAside(string content)
    {
        Play(_ => { });
        server.Dispose();
        string file = Files().Single();
        File.WriteAllText(file, content);
        server = Start();
        Play(_ => { });
        Assert.Equal(content, File.ReadAllText(Files().Single(other => other.Contains("damaged", StringComparison.Ordinal))));
        Assert.Single(log);
    }

    [Fact]
    public void WhoIsKilledLosesOnlyTheLastSeconds()
    {
        using var client = new GameClient();
        client.Connect(server.ListAddress);
        client.Play("Wei");
        server.Change(world => world.Players.Single().Set(ObjPropDefine.PropLevel, 9));
        client.Until(() => Files().Any(file => File.ReadAllText(file).Contains("\"Level\":9", StringComparison.Ordinal)));
    }

    [Fact]
    public async Task AGuestsAccountOpensOnHisDevice()
    {
        string guest = await Ask("guest", []), wei = await Ask("login", new() { ["username"] = "wei", ["password"] = "secret" });
        Assert.Equal(guest, await Ask("guest", []));
        Assert.Equal(wei, await Ask("login", new() { ["username"] = "wei", ["password"] = "secret" }));
        Assert.NotEqual(wei, await Ask("login", new() { ["username"] = "wei", ["password"] = "guess" }));

        async Task<string> Ask(string service, Dictionary<string, string> form)
        {
            using var web = new WebServer(new WebOptions { Saves = folder });
            using var http = new HttpClient { DefaultRequestHeaders = { { "X-QV-Id", "device" } } };
            using var content = new FormUrlEncodedContent(form);
            using HttpResponseMessage answer = await http.PostAsync(new Uri(new Uri(web.VersionAddress), $"/account/{service}"), content);
            return await answer.Content.ReadAsStringAsync();
        }
    }

    /// <summary>Without those that are still being written.</summary>
    private string[] Files() => [.. Directory.GetFiles(folder, "account-*").Where(file => !file.EndsWith(".new", StringComparison.Ordinal))];

    private GameServer Start() => new(new ServerOptions { Saves = folder, Log = log.Add });

    private void Restart()
    {
        server.Dispose();
        server = Start();
    }

    private void Play(Action<Player> action)
    {
        using var client = new GameClient();
        client.Connect(server.ListAddress);
        client.Play("Wei");
        server.Change(world => action(world.Players.Single()));
    }
}
