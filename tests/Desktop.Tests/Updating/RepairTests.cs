using System.IO;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Resources;
using Orrin.Client.Ui;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools;

namespace Orrin.Desktop.Tests.Updating;

/// <summary>Content that is damaged on the player's disk.</summary>
public sealed class RepairTests : StartFixture
{
    [Fact]
    public void One_wrong_byte_inside_a_bundle_has_it_fetched_anew()
    {
        Start("repair");
        string windows = BundleOfWindows();
        Store.Offer(windows);
        Store.StopAt(Store[windows].Size / 2);
        Damage(windows);
        Read("Repairing");
        Read($"{Config.GetUdpateLangage("Repairing")}{Store[windows].Size / 2 / (float)MegaByte:0.00}");
        Player.Photograph("1-progress");

        Store.GoOn();
        Player.WaitFor<LoginPanel>();
        AssertFetched(Store[windows]);
        Assert.Single(Store.Sent);
    }

    [Fact]
    public void Without_his_windows_the_player_is_told_and_can_try_again()
    {
        Start("no-windows");
        string windows = BundleOfWindows();
        Damage(windows);
        Read("RepairError");
        Player.Photograph("1-question");
        Choose("ReTryBtn");
        Read("RepairError");

        Store.Offer(windows);
        Choose("ReTryBtn");
        Player.WaitFor<LoginPanel>();
        Assert.False(HasLeft);
    }

    [Fact]
    public void Later_he_may_go_on_without_and_is_not_asked_again()
    {
        var coast = Store.Add("coast", 1000);
        Start("later");
        Player.WaitFor<LoginPanel>();
        File.Delete(Store.FileOf(coast));
        File.WriteAllText(Local(coast.Path), "damaged");

        int answers = 0;
        Open();
        Open();
        Read("RepairError");
        Player.Watch(1);
        Player.Photograph("1-question");
        Choose("SkipBtn");
        Open();
        Player.WaitUntil(() => answers == 3, "the loader's answers");
        Assert.False(Shows("RepairError"));

        void Open() => Instance.Get<BundleLoader>()!.LoadAsset(coast.Path, coast.Name,
            answer => answers += answer[0] == null ? 1 : 0, LoadedWeight.High);
    }

    [Theory]
    [InlineData("rvl")]
    [InlineData("all")]
    public void A_damaged_list_is_fetched_anew_and_no_bundle_with_it(string kind)
    {
        Start("list");
        File.Copy(Config.GetStreamedRVLUrl(1), Local($"{Store.Version}.rvl"));
        File.Copy(Config.GetStreamedALLPath(1), Local($"{Store.Version}.all"));
        File.WriteAllText(Local($"{Store.Version}.{kind}"), "<Assets Vers");

        Player.WaitFor<LoginPanel>();
        Assert.Empty(Store.Sent);
    }

    [Fact]
    public void A_list_without_assets_is_none()
    {
        File.WriteAllText(Store.Assets, "<Assets />");
        Start("empty-list");
        Read("ContentDamaged");
    }

    private static string BundleOfWindows()
    {
        GameLoader.ReadLists(1, 1);
        return BundleManager.FindAssetInfo($"prefabs/ui/{nameof(SystemPrompt)}.prefab".ToLowerInvariant())!.mstrBundleName;
    }

    /// <summary>A downloaded copy goes before the packaged one, which other tests need.</summary>
    private void Damage(string bundle)
    {
        byte[] bytes = PackagedFiles.Read("ABVersions/" + Store[bundle].Path)!;
        bytes[bytes.Length / 2] ^= 1;
        File.WriteAllBytes(Local(Store[bundle].Path), bytes);
    }
}
