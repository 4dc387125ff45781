/*
 * Feeds texts as services send them to the parsers of version data, profile, server list, notices
 * and words, then reads the result from static state. Most of that state is in Config and outlives
 * a test, so each test sets the values it compares.
 */
using System.Linq;
using Orrin.Client.App;

namespace Orrin.Client.Tests.App;

/// <summary>The documents that services send at the start.</summary>
public sealed class ServiceDocumentTests
{
    /// <summary>
    /// Mixes numbers, texts and booleans on purpose; the server list test shows what each is
    /// converted to.
    /// </summary>
    private const string Server =
        """{ "id": 7, "name": "Lake", "ip": "host", "port": "7000", "state": 1, "recommend": true, "new": false, "charged": true }""";

    [Theory]
    [InlineData("")]
    [InlineData("<html>Sign in to this network</html>")]
    [InlineData("[]")]
    [InlineData("""{ "rvlVersion": 3 }""")]
    public void VersionDataIsAnObjectOfTexts(string text) => Assert.False(VersionData.TryParseFromJson(text, out _));

    [Theory]
    [InlineData("", "17", true)]
    [InlineData(null, "17", true)]
    [InlineData("x", "17", false)]
    [InlineData("1", "", false)]
    public void OnlyTheContentVersionIsOptional(string? level, string list, bool isAccepted)
    {
        Assert.Equal(isAccepted, new VersionData { LvlVersion = level, RvlVersion = list, AllVersion = "0", AppVersion = "0" }.Apply());
        // The versions are only compared for accepted data. An empty or absent level version does
        // not stop the others from being applied.
        Assert.True(!isAccepted || (Config.remotedRVLVersion, Config.remotedALLVersion) == (17, Config.lastALLVersion));
    }

    [Fact]
    public void WebServicesCannotNameFilesOrUnencryptedAddresses()
    {
        Config.configLoadFrom = ConfigLoadFrom.Web;
        // The path and the plain http address end up empty. The https address is kept whatever its
        // case, and so is http to the local machine.
        Assert.True(new VersionData { RvlVersion = "0", AllVersion = "0", AppVersion = "0", ServersUrl = "/dev/zero",
            ProfileUrl = "http://host/profile", NoticeUrl = "HTTPS://host/notices", ResUrl = "http://127.0.0.1:7" }.Apply());
        // Set before the comparison, so that a mismatch there does not leave Web behind in static
        // state.
        Config.configLoadFrom = ConfigLoadFrom.Local;
        Assert.Equal(("", "", "HTTPS://host/notices", "http://127.0.0.1:7"),
            (Config.mstrServersUrl, Config.mstrProfileUrl, Config.mstrNoticeUrl, Config.mstrRemotedABRootUrl));
    }

    [Fact]
    public void TheProfileFillsInPlaceholdersOfAddresses()
    {
        (Config.mstrServersUrl, Config.mstrNoticeUrl) = ("s/{channelId}/{envId}", "n/{nspId}");
        // The expected addresses show the sources: channelId is the channel, nspId the group, and
        // envId is 2, from testEnv and not from env.
        Assert.True(
            Config.SetProfileInfo("""{ "chargeUrl": "uc", "group": "g", "channel": "c", "gameId": 5, "env": "1", "testEnv": "2" }"""));
        // The placeholder occurs twice because both occurrences must be replaced.
        Assert.True(Config.SetHttpInfo("""{ "httpInfoList": [{ "Key": "Twice", "Value": "{ucServerIP}/{ucServerIP}" }] }"""));
        Assert.Equal(("s/c/2", "n/g", "uc/uc"), (Config.mstrServersUrl, Config.mstrNoticeUrl, Config.GetStringHttpVal("Twice")));
    }

    [Theory]
    [InlineData("")]
    [InlineData("{}")]
    [InlineData("""[{ "group": 2, "servers": [{ "name": "without an id" }] }]""")]
    [InlineData("""[{ "group": 2, "group": 3 }]""")]
    public void AnInvalidServerListLeavesTheOldOne(string text)
    {
        // The number 5 and the null are skipped without rejecting the list around them.
        Assert.True(Config.SetServerList($$"""[5, { "group": "1", "name": "East", "servers": [null, {{Server}}] }]"""));
        Assert.False(Config.SetServerList(text));
        var server = Assert.Single(Config.mDictServerList);
        // The id 7 became a text, the port "7000" a number, and the true values of recommend and
        // charged became 1.
        Assert.Equal(("7", 7000, 1, 1, "East"),
            (server.ID, server.Port, server.Recommend, server.IsHttp, Config.mServerGroupDic[server.AreaGroupId]));
    }

    [Fact]
    public void InvalidNoticesAreSkipped()
    {
        // Left out are the id that is no number, the entry that is no object, and the state "a".
        // An id may be a text, and the state "A" is accepted.
        NoticeDataManager.SetNotice("""
            [{ "id": "1", "title": "a", "content": "" }, { "id": "x", "title": "b", "content": "" }, 3,
             { "id": 4, "title": "c", "content": "", "state": "a" }, { "id": 5, "title": "d", "content": "", "state": "A" }]
            """);
        Assert.Equal([1, 5], NoticeDataManager.NoticeInfos.Select(notice => notice.index));
    }

    [Fact]
    public void TheFirstTextOfAKeyIsKept()
    {
        // Lines may end with or without a carriage return. Only the first equals sign separates
        // key and text, [n] becomes a line break, and WordC without a separator yields its own
        // name.
        Config.SetWordsInfo("WordA=1\r\nWordA=2\nWordB=x[n]y=z\r\n=z\r\nWordC");
        Assert.Equal(["1", "x\ny=z", "WordC"], ((string[])["WordA", "WordB", "WordC"]).Select(Config.GetUdpateLangage));
    }
}
