/*
 * Damages bundles and lists, mostly in the game's download folder, and checks whether the game
 * repairs them, asks the player or goes on without them. The damage is done before the first wait,
 * which runs the launch, except where a bundle breaks after the login panel has appeared. The
 * Store begins with its lists but none of the packaged bundles, so the repair of one can only
 * succeed after Offer.
 */
using System.IO;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Resources;
using Orrin.Client.Ui;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools;

namespace Orrin.Desktop.Tests.Updating;

/// <summary>What the game does about damaged content.</summary>
public sealed class RepairTests : StartFixture
{
    [Fact]
    public void ADamagedBundleIsDownloadedAgain()
    {
        Start("repair");
        string windows = BundleOfWindows();
        Store.Offer(windows);
        Store.StopSendingAt(Store[windows].Size / 2);
        Damage(windows);
        WaitForText("Repairing");
        // Half the bundle has arrived, shown in MB with two decimals: for a bundle of 3,000,000
        // bytes, 1,500,000 would read 1.43.
        WaitForText($"{Config.GetUdpateLangage("Repairing")}{Store[windows].Size / 2 / (float)MegaByte:0.00}");
        Player.TakeScreenshot("1-progress");

        Store.ContinueSending();
        Player.WaitFor<LoginPanel>();
        AssertFetched(Store[windows]);
        Assert.Single(Store.Sent);
    }

    [Fact]
    public void TheGameNeedsItsWindowsAndCanRepairThemLater()
    {
        Start("no-windows");
        string windows = BundleOfWindows();
        Damage(windows);
        WaitForText("RepairError");
        Player.TakeScreenshot("1-question");
        ClickButton("ReTryBtn");
        WaitForText("RepairError");

        Store.Offer(windows);
        ClickButton("ReTryBtn");
        Player.WaitFor<LoginPanel>();
        Assert.False(HasQuit);
    }

    [Fact]
    public void OtherDamagedBundlesCanBeSkippedForGood()
    {
        var coast = Store.Add("coast", 1000);
        Start("later");
        Player.WaitFor<LoginPanel>();
        // Without the file in the store the repair has to fail, which brings up the question.
        File.Delete(Store.FileOf(coast));
        File.WriteAllText(Local(coast.Path), "damaged");

        int answers = 0;
        Open();
        Open();
        WaitForText("RepairError");
        Player.Wait(1);
        Player.TakeScreenshot("1-question");
        ClickButton("SkipBtn");
        Open();
        Player.WaitUntil(() => answers == 3, "the loader's answers");
        Assert.False(IsTextShown("RepairError"));

        // Only a missing asset counts, so three answers mean that each Open ended with null: the
        // two before the question, and the one after the skip, which must not ask again.
        void Open() => Instance.Get<BundleLoader>()!.LoadAsset(coast.Path, coast.Name,
            answer => answers += answer[0] == null ? 1 : 0, LoadedWeight.High);
    }

    [Theory]
    [InlineData("rvl")]
    [InlineData("all")]
    public void ADamagedListIsDownloadedAgainWithoutItsBundles(string kind)
    {
        Start("list");
        File.Copy(Config.GetStreamedRVLUrl(1), Local($"{Store.Version}.rvl"));
        File.Copy(Config.GetStreamedALLPath(1), Local($"{Store.Version}.all"));
        File.WriteAllText(Local($"{Store.Version}.{kind}"), "<Assets Vers");

        Player.WaitFor<LoginPanel>();
        // Sent notes bundles but not lists, so it stays empty even when a list is fetched again.
        Assert.Empty(Store.Sent);
    }

    [Fact]
    public void AnEmptyListCountsAsDamaged()
    {
        File.WriteAllText(Store.Assets, "<Assets />");
        Start("empty-list");
        WaitForText("ContentDamaged");
    }

    private static string BundleOfWindows()
    {
        // FindAssetInfo looks in the lists, so they are read here, ahead of the launch.
        GameLoader.ReadLists(1, 1);
        return BundleManager.FindAssetInfo($"prefabs/ui/{nameof(SystemPrompt)}.prefab".ToLowerInvariant())!.mstrBundleName;
    }

    /// <summary>Writes a damaged download, which the game uses instead of the packaged bundle.</summary>
    private void Damage(string bundle)
    {
        byte[] bytes = PackagedFiles.Read("ABVersions/" + Store[bundle].Path)!;
        // One flipped bit keeps the size, so only the content gives the damage away.
        bytes[bytes.Length / 2] ^= 1;
        File.WriteAllBytes(Local(Store[bundle].Path), bytes);
    }
}
