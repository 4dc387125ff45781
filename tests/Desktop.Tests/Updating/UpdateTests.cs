using System.IO;
using System.Linq;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Resources;
using Orrin.Engine;
using Orrin.Engine.Assets;
using Orrin.Engine.Platform;

namespace Orrin.Desktop.Tests.Updating;

/// <summary>New content at the start, and what can go wrong with it.</summary>
public sealed class UpdateTests : StartFixture
{
    private const string News = "<!-- news -->";

    [Fact]
    public void AChangedBundleIsDownloadedWithProgressAndUsed()
    {
        var bundle = ChangeBundle(megaBytes: 8);
        Store.StopSendingAt(5 * MegaByte);
        Start("update");
        WaitForText($"{5.0:0.00} MB / {8.0:0.00} MB");
        Player.TakeScreenshot("1-progress");
        Assert.False(File.Exists(Local(bundle.Path)));

        Store.ContinueSending();
        Player.WaitFor<LoginPanel>();
        AssertFetched(bundle);
        Assert.Equal([(bundle.Path, 0)], Store.Sent);
        Assert.Equal((Store.Version, Store.Version), (PlatformUtils.LastCachedABVersion("rvl"), PlatformUtils.LastCachedABVersion("all")));

        object? loaded = null;
        ResourceManager.LoadAsset("Config/CacheAsset.xml", answer => loaded = answer[0], LoadedWeight.High);
        Player.WaitUntil(() => loaded != null, "the changed asset");
        Assert.EndsWith(News, ((TextAsset)loaded!).Text);
    }

    [Fact]
    public void AnInterruptedDownloadContinuesWhereItStopped()
    {
        var bundle = ChangeBundle(megaBytes: 4);
        Store.StopSendingAt(MegaByte, breaksConnection: true);
        Start("broken-off");
        WaitForText("DownloadError");
        Player.TakeScreenshot("1-question");
        Assert.Equal(0, PlatformUtils.LastCachedABVersion("rvl"));

        Store.ContinueSending();
        ClickButton("ReTryBtn");
        Player.WaitFor<LoginPanel>();
        AssertFetched(bundle);
        Assert.Equal([0, MegaByte], Store.Sent.Select(sent => sent.Start));
    }

    [Fact]
    public void ValidFilesOfAnEarlierStartAreUsed()
    {
        VersionAssetData whole = Store.Add("whole", 900), half = Store.Add("half", 1000),
            invalid = Store.Add("wrong", 1100), last = Store.Add("last", 1200);
        Start("leftovers");
        File.Copy(Store.FileOf(whole), Local(whole.Path));
        File.WriteAllBytes(Local(half.Path + ".tmp"), File.ReadAllBytes(Store.FileOf(half))[..400]);
        File.WriteAllBytes(Local(invalid.Path + ".tmp"), new byte[500]);
        File.Copy(Store.FileOf(last), Local(last.Path + ".tmp"));

        Player.WaitFor<LoginPanel>();
        Assert.All([whole, half, invalid, last], AssertFetched);
        Assert.Equal([(half.Path, 400), (invalid.Path, 0), (invalid.Path, 500)], Store.Sent.Order());
    }

    [Theory]
    [InlineData(1000)]
    [InlineData(MegaByte)]
    public void AnInvalidFileReplacesNothing(int sentSize)
    {
        var bundle = Store.Add("coast", 1000);
        File.WriteAllBytes(Store.FileOf(bundle), new byte[sentSize]);
        Start("wrong-file");
        File.WriteAllText(Local(bundle.Path), "as it was");
        File.WriteAllText(Local(bundle.Path + ".ing"), "");

        WaitForText("DownloadError");
        ClickButton("ExitBtn");
        Player.Wait(0.2);
        Assert.True(HasQuit);
        Assert.Equal("as it was", File.ReadAllText(Local(bundle.Path)));
        Assert.Equal([bundle.Path, bundle.Path + ".ing"], Directory.GetFiles(Local("")).Select(Path.GetFileName).Order());
    }

    [Fact]
    public void NamesInAListCannotLeadOutOfTheFolder()
    {
        Start("names");
        foreach (string name in (string[])["../beside", "a/../../beside", "../ABVersions2/beside",
            Path.Combine(Folders.UserData, "beside"), "c:beside"])
            Store.Add(name, 10);

        WaitForText("DownloadError");
        Assert.Empty(Directory.GetFileSystemEntries(Folders.UserData, "*beside*", SearchOption.AllDirectories));
    }

    [Fact]
    public void MissingNetworkMobileDataAndMissingSpaceAreReportedAndCanBeContinued()
    {
        var bundle = ChangeBundle(megaBytes: 3);
        (Device.NetworkKind, Device.FreeSpace) = (NetworkReachability.NotReachable, MegaByte);
        Start("hard-start");
        WaitForText("netError");
        Player.TakeScreenshot("1-no-network");

        Device.NetworkKind = NetworkReachability.ReachableViaCarrierDataNetwork;
        ClickButton("ReTryBtn");
        WaitForText($"{3.0:0.00} MB of new content");
        Player.TakeScreenshot("2-size");
        ClickButton("DownLoadBtn");
        WaitForText("LessFreeStorage");
        Player.TakeScreenshot("3-no-room");

        Device.FreeSpace = 4 * MegaByte;
        ClickButton("ReTryBtn");
        WaitForText("CellularAuthorationRequired");
        Assert.Empty(Store.Sent);
        ClickButton("SureBtn");
        Player.WaitFor<LoginPanel>();
        AssertFetched(bundle);
    }

    [Fact]
    public void AFullDiskIsReported()
    {
        // The test needs /dev/full, a file that is always full.
        if (!OperatingSystem.IsLinux())
            return;
        var bundle = ChangeBundle(megaBytes: 1);
        Start("disk-full");
        File.CreateSymbolicLink(Local(bundle.Path + ".tmp"), "/dev/full");
        WaitForText("LessFreeStorage");

        File.Delete(Local(bundle.Path + ".tmp"));
        Directory.CreateDirectory(Local($"{Store.Version}.rvl.new"));
        ClickButton("ReTryBtn");
        WaitForText("SaveError");

        Directory.Delete(Local($"{Store.Version}.rvl.new"));
        ClickButton("ReTryBtn");
        Player.WaitFor<LoginPanel>();
    }

    [Theory]
    [InlineData("https://games.example/orrin", true)]
    [InlineData("file:///bin/sh", false)]
    public void AnOutdatedProgramLeadsToTheNewOneOrQuits(string address, bool canOpen)
    {
        Start("too-old", options => options with { AppVersion = "2", AppUrl = address });
        WaitForText("AppVersionMissingMatch");
        Player.TakeScreenshot("1-question");
        if (canOpen)
            ClickButton("DownloadBtn");
        Assert.Equal(canOpen ? [address] : [], Device.OpenedPages);
        ClickButton("ExitBtn");
        Assert.True(HasQuit);
    }

    [Fact]
    public void OnlyValidFilesOfAListAreKept()
    {
        VersionAssetData valid = Store.Add("right", 10), invalid = Store.Add("wrong", 20);
        Start("small-files");
        Player.WaitFor<LoginPanel>();
        File.WriteAllText(Store.FileOf(invalid), "something else");

        bool isDone = false;
        new Node("files").AddComponent<GameDownLoader>().AddTaskQueue([invalid, valid],
            Config.GetRemotedABUrl("").TrimEnd('/'), _ => isDone = true, null, null);
        Player.WaitUntil(() => isDone, "the files");
        Assert.Equal((true, false, true), (File.Exists(Local("right")), File.Exists(Local("wrong")), invalid.bLoadError));
    }

    private VersionAssetData ChangeBundle(int megaBytes) => Store.Change("config", "cacheasset.xml", News, megaBytes);
}
