/*
 * Checks the window that shows short messages over the game: tips, broadcasts, speakers, banners
 * and changes of the power. The constructor opens the window, the tests add messages through the
 * static methods of SystemText or through ChatModule, and Texts reads what is visible below one of
 * the window's nodes. Most of the tests depend on durations: each Wait is chosen so that one
 * message has ended or the next has begun, and must be adapted if those times change.
 */
using System.Linq;
using Orrin.Client.Features.Chat;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Ui;

public sealed class SystemTextTests : PanelFixture
{
    public SystemTextTests()
    {
        UIManager.CreatePanel<SystemText>();
        FinishLoading();
    }

    private static Node Window => NodeOf(nameof(SystemText))!;

    [Fact]
    public void TipsAreShownOneAfterTheOtherAndOnlyOnce()
    {
        foreach (string tip in (string[])["one", "two", "one", "three"])
            SystemText.ShowMsgTips(tip);
        // This repeats a tip that is still waiting, so it adds nothing, neither here nor in
        // gameTipLocation.
        SystemText.ShowNoneSystemText("one");
        Assert.Empty(Texts("systemTipLocation"));
        // Tips appear with the frames, one at a time, but stay for a while. So after 0.4 seconds
        // there is one, and after a full second all three are visible together.
        Wait(0.4);
        Assert.Equal(["one"], Texts("systemTipLocation"));
        Wait(0.6);
        Assert.Equal(["one", "two", "three"], Texts("systemTipLocation"));
        Assert.Empty(Texts("gameTipLocation"));
        Wait(3);
        Assert.Empty(Texts("systemTipLocation"));
    }

    [Fact]
    public void BroadcastsAreShownInTurn()
    {
        SystemText.AddBroadcast("first");
        // The same text is already being shown, so this is ignored. Otherwise it would take the
        // turn of "second" after 9 seconds.
        SystemText.AddBroadcast("first");
        SystemText.AddBroadcast("second");
        Assert.Equal(["first"], Texts("BroadcastBG"));
        Wait(9);
        Assert.Equal(["second"], Texts("BroadcastBG"));
        Wait(9);
        Assert.False(Window.Find("BroadcastBG")!.Active);
    }

    /// <summary>A busy server sends more than can be read.</summary>
    [Fact]
    public void OldBroadcastsAreDroppedExceptThoseOfGameMasters()
    {
        SystemText.AddBroadcast("first");
        SystemText.AddBroadcast("notice", mustShow: true);
        for (int i = 0; i < 100; i++)
            SystemText.AddBroadcast($"news {i}");
        Wait(9);
        Assert.Equal(["notice"], Texts("BroadcastBG"));
        Wait(9);
        // "news 0" to "news 95" were dropped as newer ones came in. "notice" is older than all of
        // them but was kept because of mustShow.
        Assert.Equal(["news 96"], Texts("BroadcastBG"));
    }

    [Fact]
    public void BroadcastsDoNotCoverTheTitleOfAWindow()
    {
        SystemText.AddBroadcast("first");
        Area line = Window.Find("BroadcastBG")!.Area!;
        Assert.Equal(0, line.AnchoredPosition.X);
        SystemPrompt.ShowMsgBox("", "Shall we?");
        Wait(0.2);
        // The line has moved to the left by more than its own width, which leaves the title free.
        Assert.True(-line.AnchoredPosition.X > line.Width);
    }

    [Fact]
    public void OnlyMessagesOfGameMastersAreNeverCutShort()
    {
        SystemText.AddSpeaker(new("one", SystemText.SpeakerType.Normal));
        SystemText.AddSpeaker(new("two", SystemText.SpeakerType.Gmcc));
        SystemText.AddSpeaker(new("three", SystemText.SpeakerType.Normal));
        Wait(1.2);
        Assert.Equal(["one"], Texts("Speaker"));
        // After about 4 seconds, "one" has made room because others are waiting. "two" may run to
        // its end although "three" waits, hence the long wait below.
        Wait(3);
        Assert.Equal(["two"], Texts("Speaker"));
        Wait(14);
        Assert.Equal(["three"], Texts("Speaker"));
    }

    [Fact]
    public void ABannerIsOnlyRepeatedAfterTheLastHasDisappeared()
    {
        SystemText.AddSysText("open");
        SystemText.AddSysText("open");
        Assert.Equal(["open"], Texts("SysFuncBG"));
        Wait(2.2);
        Assert.Empty(Texts("SysFuncBG"));
        SystemText.AddSysText("open");
        Assert.Equal(["open"], Texts("SysFuncBG"));

        // Here, the first banner disappears while the last one is still there.
        Wait(1);
        // "open" is one second old now. After another 1.2 seconds it is gone while "closed" is
        // still visible, so the second "closed" must be ignored even though a banner has just
        // ended.
        SystemText.AddSysText("closed");
        Wait(1.2);
        SystemText.AddSysText("closed");
        Assert.Equal(["closed"], Texts("SysFuncBG"));
    }

    [Fact]
    public void ChangesOfThePowerDuringAChangeAreShownTogether()
    {
        SystemText.ShowBattleAbility(1000, 1200);
        // Both of these arrive while +200 is being shown. They are joined into one change from
        // 1200 to 1100, so the next number is 100 and not 50 or 150.
        SystemText.ShowBattleAbility(1200, 1250);
        SystemText.ShowBattleAbility(1250, 1100);
        Assert.Contains("200", Window.FindBelow("Add")!.GetComponent<Text>()!.Content);
        Wait(1.2);
        Assert.Contains("100<", Window.FindBelow("Add")!.GetComponent<Text>()!.Content);
        Wait(1.2);
        Assert.Equal("1100", Window.FindBelow("Fight")!.GetComponent<Text>()!.Content);
        Assert.False(Window.Find("FightBg")!.Active);
    }

    /// <summary>Without the server's time, the client doesn't know when a notice ends.</summary>
    [Fact]
    public void NoticesWaitForTheServersTimeAndAreShownOnce()
    {
        // The property is static and may still be true from an earlier test. It is set by
        // reflection to get back to the state before the server has sent its time.
        typeof(UtilTools).GetProperty(nameof(UtilTools.SynTimer))!.SetValue(null, false);
        ChatModule.AddGMCCInfos(Notice(1, "one"));
        ChatModule.AddGMCCInfos(Notice(2, "two"));
        Wait(1.2);
        Assert.Empty(Texts("Speaker"));
        UtilTools.CorrectLocalTime(1_700_000_000, 0);
        Wait(1.2);
        Assert.Equal(["one"], Texts("Speaker"));
        Wait(15);
        Assert.Equal(["two"], Texts("Speaker"));
        Wait(18);
        // ChatModule still has both notices, but they aren't shown again. They are deleted
        // afterwards so that they don't reach other tests.
        Assert.Empty(Texts("Speaker"));
        ChatModule.DelGMCCInfo(1);
        ChatModule.DelGMCCInfo(2);

        static GMCCInfo Notice(long id, string text) => new(id, text, BLoop: 1, DTime: 1000, Type: 4, StartDTime: 0, EndTime: 0);
    }

    /// <summary>
    /// Returns the contents of all texts below a node of the window, or an empty array if there are
    /// none.
    /// </summary>
    private static string[] Texts(string node)
    {
        var texts = new List<Text>();
        Window.Find(node)!.GetComponentsBelow(texts);
        return [.. texts.Select(text => text.Content)];
    }
}
