using System.Linq;
using Orrin.Client.App;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine.Platform;

namespace Orrin.Desktop.Tests.Updating;

/// <summary>Content that comes level by level while the player plays.</summary>
public sealed class ContentTests : StartFixture
{
    [Fact]
    public void Far_ahead_of_the_role_levels_come_one_after_the_other_in_silence()
    {
        var (coast, peaks) = (Store.Add("coast", 1000, level: 50), Store.Add("peaks", 2000, level: 40));
        StartAt(30, "content-silent");
        Player.WaitFor<LoginPanel>();
        Player.WaitUntil(DLCManager.IsClientDLCCompleted, "all content");

        Assert.Equal([peaks.Path, coast.Path], Store.Sent.Select(sent => sent.File));
        Assert.Equal(50, Preferences.GetInt("DLC_LEVEL"));
        Assert.False(UIManager.HasPanel<DownloadPanel>());

        // The reward has waited for him.
        Player.EnterWorld();
        Player.Press<DownloadPanel>("DownloadBtn");
        Read("This is for your patience");
    }

    [Fact]
    public void A_role_that_catches_up_is_asked_watches_and_is_rewarded()
    {
        var coast = Store.Add("coast", 6 * MegaByte, level: 40);
        Device.Kind = NetworkReachability.ReachableViaCarrierDataNetwork;
        StartAt(30, "content");
        Player.EnterWorld();
        Player.WaitFor<DownloadPanel>();
        Assert.True(DLCManager.CanRoleContinueGame());

        GrowTo(30);
        Read("You are on mobile data");
        Player.Watch(2);
        Player.Photograph("1-question");
        Assert.False(DLCManager.CanRoleContinueGame());
        Assert.Empty(Store.Sent);

        Store.StopAt(2 * MegaByte, breaks: true);
        Choose("Fetch them");
        Player.WaitUntil(() => !Store.Sent.IsEmpty && DLCManager.dlcState == DLC_STATE.PAUSE, "the line to break");
        Store.StopAt(4 * MegaByte);
        Choose("Fetch them");
        Read($"{4.0:N}/{6.0:N}");
        Player.Photograph("2-progress");
        Player.Press<DownloadPanel>("CloseBtn");
        Read($"{66.7:F1}");
        Player.Photograph("3-small");

        // Whoever is held back sees why, also while the download runs.
        Device.Kind = NetworkReachability.ReachableViaLocalAreaNetwork;
        GrowTo(31);
        Read("are being fetched");
        Store.GoOn();
        Read("This is for your patience");
        Player.Photograph("4-reward");
        AssertFetched(coast);
        Assert.True(DLCManager.CanRoleContinueGame());

        Choose("Take the reward");
        Player.WaitUntil(() => !UIManager.HasPanel<DownloadPanel>(), "the window to go");
        Assert.Equal([0, 2 * MegaByte], Store.Sent.Select(sent => sent.Start));
    }

    [Fact]
    public void Who_says_no_for_want_of_room_is_asked_once()
    {
        Store.Add("coast", 1000, level: 40);
        Device.Room = 10;
        StartAt(3, "content-no-room");
        Choose("CancleBtn");
        Player.WaitFor<LoginPanel>();
        Player.FrameTime = 0.25;
        Player.Watch(40);
        Assert.False(Shows("LessFreeStorage"));
        Assert.Equal(DLC_STATE.PAUSE, DLCManager.dlcState);
    }

    private void StartAt(int level, string album)
    {
        Start(album);
        Preferences.Set("DLC_LEVEL", level);
    }

    private void GrowTo(int level)
    {
        Services.Game.Change(world => world.Players.Single().Set(ObjPropDefine.PropLevel, level));
        Player.WaitUntil(() => ObjectManager.mRole!.mLevel == level, "his level");
    }
}
