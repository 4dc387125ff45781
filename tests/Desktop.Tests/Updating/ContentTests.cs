/*
 * Plays the launch against a Store whose added bundles need a higher level than the stored
 * DLC_LEVEL, and checks when the game fetches them, asks the player or makes the role wait.
 * Bundles are added before StartAt, since the first wait on Player is what runs the game.
 * Store.Sent notes the first byte of each bundle request, so it shows both the order of downloads
 * and where one resumed.
 */
using System.Linq;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine.Platform;

namespace Orrin.Desktop.Tests.Updating;

/// <summary>Content for higher levels, which is downloaded while the game runs.</summary>
public sealed class ContentTests : StartFixture
{
    [Fact]
    public void ContentForHigherLevelsIsDownloadedSilentlyInOrder()
    {
        // Coast is added first but needs the higher level, so the order checked below, peaks at 40
        // before coast at 50, can't come from the order of adding.
        var (coast, peaks) = (Store.Add("coast", 1000, level: 50), Store.Add("peaks", 2000, level: 40));
        StartAt(30, "content-silent");
        Player.WaitFor<LoginPanel>();
        Player.WaitUntil(DLCManager.IsClientDLCCompleted, "all content");

        Assert.Equal([peaks.Path, coast.Path], Store.Sent.Select(sent => sent.File));
        Assert.Equal(50, Preferences.GetInt("DLC_LEVEL"));
        Assert.False(UIManager.HasPanel<DownloadPanel>());

        // The award is offered in the world.
        Player.EnterWorld();
        Player.Click<DownloadPanel>("DownloadBtn");
        WaitForText("This is for your patience");
    }

    [Fact]
    public void ARoleThatNeedsNewContentIsAskedAndRewarded()
    {
        var coast = Store.Add("coast", 6 * MegaByte, level: 40);
        Device.NetworkKind = NetworkReachability.ReachableViaCarrierDataNetwork;
        StartAt(30, "content");
        Player.EnterWorld();
        Player.WaitFor<DownloadPanel>();
        Assert.True(DLCManager.CanRoleContinueGame());

        // Level 30 reaches the stored DLC_LEVEL of 30, so the role now needs the content for level
        // 40 and can't go on without it.
        SetLevel(30);
        WaitForText("You are on mobile data");
        Player.Wait(2);
        Player.TakeScreenshot("1-question");
        Assert.False(DLCManager.CanRoleContinueGame());
        Assert.Empty(Store.Sent);

        Store.StopSendingAt(2 * MegaByte, breaksConnection: true);
        ClickButton("Fetch them");
        Player.WaitUntil(() => !Store.Sent.IsEmpty && DLCManager.dlcState == DLC_STATE.PAUSE, "the line to break");
        // This limit holds the connection open instead of breaking it, so the progress stands
        // still at 4 of 6 MB, which is 66.7 percent.
        Store.StopSendingAt(4 * MegaByte);
        ClickButton("Fetch them");
        WaitForText($"{4.0:N}/{6.0:N}");
        Player.TakeScreenshot("2-progress");
        Player.Click<DownloadPanel>("CloseBtn");
        WaitForText($"{66.7:F1}");
        Player.TakeScreenshot("3-small");

        // A role that has to wait sees the reason, even while the download runs.
        Device.NetworkKind = NetworkReachability.ReachableViaLocalAreaNetwork;
        SetLevel(31);
        WaitForText("are being fetched");
        Store.ContinueSending();
        WaitForText("This is for your patience");
        Player.TakeScreenshot("4-reward");
        AssertFetched(coast);
        Assert.True(DLCManager.CanRoleContinueGame());

        ClickButton("Take the reward");
        Player.WaitUntil(() => !UIManager.HasPanel<DownloadPanel>(), "the window to go");
        // The second request starts at 2 MB, where the first broke off, so the part already
        // received was kept.
        Assert.Equal([0, 2 * MegaByte], Store.Sent.Select(sent => sent.Start));
    }

    [Fact]
    public void APlayerWithoutSpaceIsAskedOnlyOnce()
    {
        Store.Add("coast", 1000, level: 40);
        Device.FreeSpace = 10;
        StartAt(3, "content-no-room");
        ClickButton("CancleBtn");
        Player.WaitFor<LoginPanel>();
        Player.FrameTime = 0.25;
        Player.Wait(40);
        Assert.False(IsTextShown("LessFreeStorage"));
        Assert.Equal(DLC_STATE.PAUSE, DLCManager.dlcState);
    }

    private void StartAt(int level, string folder)
    {
        Start(folder);
        Preferences.Set("DLC_LEVEL", level);
    }

    private void SetLevel(int level)
    {
        // The server's world changes first and the client's role follows, hence the wait. Single
        // needs exactly one player, so call this after EnterWorld.
        Services.Game.Change(world => world.Players.Single().Set(ObjPropDefine.PropLevel, level));
        Player.WaitUntil(() => ObjectManager.mRole!.mLevel == level, "the new level");
    }
}
