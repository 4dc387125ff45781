using System.IO;
using System.Linq;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Resources;
using Orrin.Engine;
using Orrin.Engine.Assets;
using Orrin.Engine.Platform;

namespace Orrin.Desktop.Tests.Updating;

/// <summary>New content at the start, and what can come between.</summary>
public sealed class UpdateTests : StartFixture
{
    private const string News = "<!-- news -->";

    [Fact]
    public void A_changed_bundle_is_fetched_with_progress_and_used()
    {
        var bundle = ChangeBundle(megaBytes: 8);
        Store.StopAt(5 * MegaByte);
        Start("update");
        Read($"{5.0:0.00} MB / {8.0:0.00} MB");
        Player.Photograph("1-progress");
        Assert.False(File.Exists(Local(bundle.Path)));

        Store.GoOn();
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
    public void A_download_that_breaks_off_goes_on_where_it_stopped()
    {
        var bundle = ChangeBundle(megaBytes: 4);
        Store.StopAt(MegaByte, breaks: true);
        Start("broken-off");
        Read("DownloadError");
        Player.Photograph("1-question");
        Assert.Equal(0, PlatformUtils.LastCachedABVersion("rvl"));

        Store.GoOn();
        Choose("ReTryBtn");
        Player.WaitFor<LoginPanel>();
        AssertFetched(bundle);
        Assert.Equal([0, MegaByte], Store.Sent.Select(sent => sent.Start));
    }

    [Fact]
    public void What_an_earlier_start_left_is_used_as_far_as_it_is_right()
    {
        VersionAssetData whole = Store.Add("whole", 900), half = Store.Add("half", 1000),
            wrong = Store.Add("wrong", 1100), last = Store.Add("last", 1200);
        Start("leftovers");
        File.Copy(Store.FileOf(whole), Local(whole.Path));
        File.WriteAllBytes(Local(half.Path + ".tmp"), File.ReadAllBytes(Store.FileOf(half))[..400]);
        File.WriteAllBytes(Local(wrong.Path + ".tmp"), new byte[500]);
        File.Copy(Store.FileOf(last), Local(last.Path + ".tmp"));

        Player.WaitFor<LoginPanel>();
        Assert.All([whole, half, wrong, last], AssertFetched);
        Assert.Equal([(half.Path, 400), (wrong.Path, 0), (wrong.Path, 500)], Store.Sent.Order());
    }

    [Theory]
    [InlineData(1000)]
    [InlineData(MegaByte)]
    public void A_wrong_file_replaces_nothing(int sentSize)
    {
        var bundle = Store.Add("coast", 1000);
        File.WriteAllBytes(Store.FileOf(bundle), new byte[sentSize]);
        Start("wrong-file");
        File.WriteAllText(Local(bundle.Path), "as it was");
        File.WriteAllText(Local(bundle.Path + ".ing"), "");

        Read("DownloadError");
        Choose("ExitBtn");
        Player.Watch(0.2);
        Assert.True(HasLeft);
        Assert.Equal("as it was", File.ReadAllText(Local(bundle.Path)));
        Assert.Equal([bundle.Path, bundle.Path + ".ing"], Directory.GetFiles(Local("")).Select(Path.GetFileName).Order());
    }

    [Fact]
    public void No_name_in_a_list_leads_out_of_the_folder()
    {
        Start("names");
        foreach (string name in (string[])["../beside", "a/../../beside", "../ABVersions2/beside",
            Path.Combine(Folders.UserData, "beside"), "c:beside"])
            Store.Add(name, 10);

        Read("DownloadError");
        Assert.Empty(Directory.GetFileSystemEntries(Folders.UserData, "*beside*", SearchOption.AllDirectories));
    }

    [Fact]
    public void Without_a_network_on_mobile_data_and_without_room_the_player_is_told_and_gets_on()
    {
        var bundle = ChangeBundle(megaBytes: 3);
        (Device.Kind, Device.Room) = (NetworkReachability.NotReachable, MegaByte);
        Start("hard-start");
        Read("netError");
        Player.Photograph("1-no-network");

        Device.Kind = NetworkReachability.ReachableViaCarrierDataNetwork;
        Choose("ReTryBtn");
        Read($"{3.0:0.00} MB of new content");
        Player.Photograph("2-size");
        Choose("DownLoadBtn");
        Read("LessFreeStorage");
        Player.Photograph("3-no-room");

        Device.Room = 4 * MegaByte;
        Choose("ReTryBtn");
        Read("CellularAuthorationRequired");
        Assert.Empty(Store.Sent);
        Choose("SureBtn");
        Player.WaitFor<LoginPanel>();
        AssertFetched(bundle);
    }

    [Fact]
    public void A_disk_that_fills_up_meanwhile_is_named_as_such()
    {
        // Only Linux has a file that is always full.
        if (!OperatingSystem.IsLinux())
            return;
        var bundle = ChangeBundle(megaBytes: 1);
        Start("disk-full");
        File.CreateSymbolicLink(Local(bundle.Path + ".tmp"), "/dev/full");
        Read("LessFreeStorage");

        File.Delete(Local(bundle.Path + ".tmp"));
        Directory.CreateDirectory(Local($"{Store.Version}.rvl.new"));
        Choose("ReTryBtn");
        Read("SaveError");

        Directory.Delete(Local($"{Store.Version}.rvl.new"));
        Choose("ReTryBtn");
        Player.WaitFor<LoginPanel>();
    }

    [Theory]
    [InlineData("https://games.example/orrin", true)]
    [InlineData("file:///bin/sh", false)]
    public void A_program_that_is_too_old_leads_to_the_new_one_or_out(string address, bool opens)
    {
        Start("too-old", options => options with { AppVersion = "2", AppUrl = address });
        Read("AppVersionMissingMatch");
        Player.Photograph("1-question");
        if (opens)
            Choose("DownloadBtn");
        Assert.Equal(opens ? [address] : [], Device.Pages);
        Choose("ExitBtn");
        Assert.True(HasLeft);
    }

    [Fact]
    public void A_list_of_small_files_keeps_only_those_that_are_right()
    {
        VersionAssetData right = Store.Add("right", 10), wrong = Store.Add("wrong", 20);
        Start("small-files");
        Player.WaitFor<LoginPanel>();
        File.WriteAllText(Store.FileOf(wrong), "something else");

        bool isDone = false;
        new Node("files").AddComponent<GameDownLoader>().AddTaskQueue([wrong, right],
            Config.GetRemotedABUrl("").TrimEnd('/'), _ => isDone = true, null, null);
        Player.WaitUntil(() => isDone, "the files");
        Assert.Equal((true, false, true), (File.Exists(Local("right")), File.Exists(Local("wrong")), wrong.bLoadError));
    }

    private VersionAssetData ChangeBundle(int megaBytes) => Store.Change("config", "cacheasset.xml", News, megaBytes);
}
