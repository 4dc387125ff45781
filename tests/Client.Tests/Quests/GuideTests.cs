/*
 * Runs guides step by step between the client's windows and the local server, which keeps each
 * guide's current step in a record. Begin makes the role ready, replaces that record with one
 * guide at step 1 and waits until GuidePanel shows a node. The tests then click, turn the camera
 * or let time pass, and read the progress from Rows, the client's copy of the record. Since
 * answers take a while to arrive, they poll with WaitUntil, or call WaitForServer before asserting
 * that nothing has changed.
 */
using System.Numerics;
using System.Threading;
using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Tests.Role;
using Orrin.Client.Tests.Util;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Quests;

/// <summary>Guides of the local server, over the game's windows.</summary>
public sealed class GuideTests : RoleFixture
{
    private const int BagGuide = 3;

    private static GuideRecordData Rows => Role.Get<Guide>().guideRecordData;

    [Theory]
    [InlineData(1136, 640)]
    [InlineData(2560, 1080)]
    public void TheFrameSurroundsTheButtonAndItsKeyAtAnySize(int width, int height)
    {
        Screen.Resize(width, height);
        Begin(BagGuide);

        var (from, to) = CornersOf(nameof(GuidePanel), "ClickTarget");
        var button = CornersOf(nameof(PlayerMainPanel), "RightTopPanel/Tools/bag");
        var key = CornersOf(nameof(PlayerMainPanel), "RightTopPanel/Tools/bag/Key");
        var (left, right) = (Vector2.Min(button.From, key.From), Vector2.Max(button.To, key.To));
        // Each sum of two opposite corners is twice a centre, so a distance of up to 1 means that
        // the centres lie at most half a pixel apart.
        Assert.InRange(Vector2.Distance(from + to, left + right), 0, 1);
        // The frame must be at least as wide as the button and its key together, and at most 40
        // percent wider.
        Assert.InRange((to.X - from.X) / (right.X - left.X), 1, 1.4f);
    }

    [Fact]
    public void AStepCanPositionItsText()
    {
        // Replaces the guide steps for this test only; the table is disposed at the end of the
        // method.
        using var steps = new TestTable<GuideData>(new GuideStep
        {
            ID = 1, GuideID = BagGuide, Step = 1, PanelName = nameof(PlayerMainPanel), ComponentPath = "RightTopPanel/Tools/bag",
            GirlText = "Guide_wei", Anchors = "0,0,0.5,1", TextPosi = "10,-20,0", BtnEffect = "EUI_SkillCD02", NeedAdapt = "1",
        });
        Begin(BagGuide);

        var window = NodeOf(nameof(GuidePanel))!;
        // The anchors "0,0,0.5,1" span the left half of the window, whose middle lies a quarter of
        // the width left of the window's middle. The text position then adds 10 and -20.
        Assert.Equal(new(-window.Area!.Rect.Width / 4 + 10, -20), window.FindChild("Box")!.Area!.AnchoredPosition);
        Assert.True(window.FindChild("ClickTarget/Glow(Clone)")?.ActiveInTree);
    }

    [Theory]
    [InlineData(nameof(GuidePanel), "StepOverButton")]
    [InlineData(nameof(CharacterMainPanel), "ClosedBtn")]
    public void StepsFollowThePlayersActionsAndTheNextGuideWaits(string window, string button)
    {
        Begin(BagGuide);
        // Guide 4 is added at step 0, not yet begun. It must reach step 1 only when guide 3 has
        // left the record.
        ChangePlayer(static player => player.Record(DataViewRecordNameDefine.GuideRecordId).Add(4, 0));

        Click(nameof(PlayerMainPanel), "RightTopPanel/Tools/bag");
        WaitUntil(static () => Rows.GetValue(BagGuide).guideStep == 2);
        WaitFor("StepOverButton");
        // Three seconds of game time, 300 frames of 0.01 seconds, pass before the click.
        for (int i = 0; i < 300; i++)
            Pass();
        Click(window, button);
        WaitUntil(() =>
        {
            Pass();
            // Both conditions are read in the same frame: the finished guide is gone and the
            // waiting one has started.
            return !Rows.HasKey(BagGuide) && Rows.GetValue(4).guideStep == 1;
        });
    }

    /// <summary>The menu stays open behind the window.</summary>
    [Fact]
    public void AGuideContinuesInAWindowOpenedFromTheMenu()
    {
        const int EquipmentGuide = 4;
        Execute("quest 108");
        Begin(EquipmentGuide);
        Click(nameof(PlayerMainPanel), "headbg");
        WaitUntil(static () => Rows.GetValue(EquipmentGuide).guideStep == 2);
        WaitFor("ClickTarget");
        Click(nameof(PlayerMainPanel), "melt");
        WaitUntil(static () => Rows.GetValue(EquipmentGuide).guideStep == 3);
        WaitFor("StepOverButton");
        Assert.True(NodeOf(nameof(GuidePanel))!.FindChild("StepOverButton")!.ActiveInTree);
    }

    /// <summary>Before the step is shown, dialogues and walks may turn the camera.</summary>
    [Fact]
    public void TurningTheCameraOnlyCountsWhileTheStepIsShown()
    {
        const int CameraGuide = 6;
        var camera = new Node("View").AddComponent<FirstPersonCameraControl>();
        Begin(CameraGuide, "Box");
        // The open menu keeps the step from being shown, so the first turn must not count.
        UIManager.GetPanelScript<PlayerMainPanel>()!.SetFunctionState(true);
        Turn();
        // Without this wait, the assertion could pass merely because a wrongly reported step had
        // not come back from the server yet.
        WaitForServer();
        Assert.True(Rows.HasKey(CameraGuide));

        UIManager.GetPanelScript<PlayerMainPanel>()!.SetFunctionState(false);
        WaitFor("Box");
        Turn();
        WaitUntil(static () => !Rows.HasKey(CameraGuide));

        void Turn()
        {
            for (int i = 0; i < 300; i++)
                Pass();
            // A quarter turn in a single frame, with three seconds of frames before and after it,
            // so that the guide can see both the old and the new direction.
            camera.Rotation += 90;
            for (int i = 0; i < 300; i++)
                Pass();
        }
    }

    [Fact]
    public void AGuideCanBeCancelled()
    {
        Begin(BagGuide);
        Click(nameof(GuidePanel), "LeaveButton");
        WaitUntil(static () => Rows.GetAllData().Count == 0);
        FinishLoading();
        Assert.False(UIManager.HasPanel<GuidePanel>());
    }

    [Fact]
    public void AnIgnoredGuideEndsButTheNextRoleHasItsOwnTime()
    {
        Begin(BagGuide);
        Wait(30);
        // By the next check 60 seconds have passed, but only 30 since the session ended, and the
        // guide is still there. Another 11 seconds make 41, which is enough to end it. The time
        // from before the session's end therefore doesn't count.
        Session.End();
        Wait(30);
        WaitForServer();
        Assert.True(Rows.HasKey(BagGuide));
        Wait(11);
        WaitUntil(static () => !Rows.HasKey(BagGuide));
    }

    [Fact]
    public void EachStepOfAGuideHasTheWholeTime()
    {
        const int WalkingGuide = 1;
        Begin(WalkingGuide, "Box");
        Wait(30);
        // Moves the guide on without any action in the windows. The 30 seconds before this step
        // and the 30 after it would together exceed the time for one step.
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUIDE, Guide.GuideMsg.GUIDE_NEXT, WalkingGuide);
        WaitUntil(static () => Rows.GetValue(WalkingGuide).guideStep == 2);
        WaitFor("Box");
        Wait(30);
        WaitForServer();
        Assert.True(Rows.HasKey(WalkingGuide));
    }

    [Fact]
    public void AGuideReturnsAfterAllWindowsWereClosed()
    {
        Begin(BagGuide);
        UIManager.HideAllPanelAboveNormal(true);

        // Closed again while the guide is opening.
        WaitUntil(() =>
        {
            Wait(0.01);
            // Catches the guide while it is still loading or has just opened, so that the second
            // closing interrupts the reopening itself.
            return UIManager.IsPending<GuidePanel>() || UIManager.HasPanel<GuidePanel>();
        });
        UIManager.HideAllPanelAboveNormal(true);
        Assert.False(UIManager.HasPanel<GuidePanel>());
        WaitFor("ClickTarget");
        Assert.True(UIManager.HasPanel<GuidePanel>());
    }

    [Fact]
    public void OffersOfEquipmentWaitForTheEndOfAGuide()
    {
        Begin(BagGuide);
        Role.Get<FastUse>().OnResetFastUse();
        Wait(0.1);
        // The panel already exists during the guide, but its Root is inactive. IsOffered therefore
        // looks at Root and not at the panel.
        Assert.Equal((true, false), (UIManager.HasPanel<FastUsePanel>(), IsOffered()));

        // Escape cancels the guide here; the offer must then stay away for at least five more
        // seconds.
        PressKey(Key.Escape);
        WaitUntil(static () => Rows.GetAllData().Count == 0);
        Wait(5);
        Assert.False(IsOffered());

        // A newly unlocked function may be shown first.
        for (int second = 0; second < 60 && !IsOffered(); second++)
            Wait(1);
        Assert.True(IsOffered());

        // Without an answer, the offer disappears and is shown again.
        for (int second = 0; second < 30 && IsOffered(); second++)
            Wait(1);
        Assert.False(IsOffered());
        for (int second = 0; second < 120 && !IsOffered(); second++)
            Wait(1);
        Assert.True(IsOffered());

        // Escape declines one offer after the other before it opens the settings.
        for (int offers = 0; offers < 9 && IsOffered(); offers++)
        {
            Wait(1);
            PressKey(Key.Escape);
            FinishLoading();
            // As long as an offer is shown, Escape belongs to it. The loop allows for up to nine
            // offers, since their number depends on what the role owns.
            Assert.False(UIManager.HasPanel<PlayerSettingPanel>());
        }
        Assert.False(IsOffered());
        PressKey(Key.Escape);
        FinishLoading();
        Assert.True(UIManager.HasPanel<PlayerSettingPanel>());

        static bool IsOffered() => NodeOf(nameof(FastUsePanel))?.FindChild("Root")?.ActiveInTree == true;
    }

    [Fact]
    public void AManualFlightContinuesWithItsButton()
    {
        using var flights = new TestTable<QingGongConfigData>(
            new QingGongConfigTpl { Id = "by hand", IsSpec = 1, TimeList = "-1", StartPos = "0,0,0", EndPos = "9,0,0" });
        _ = new Node("GameControl");
        MakeRoleReady();
        int endCount = 0;
        Role.Get<FirstBattle>().InitQGShow();
        Instance.Get<QinggongShowControl>()!.SetDatas("by hand", QinggongShowControl.QingGongMode.Guide);
        Instance.Get<QinggongShowControl>()!.Showtime(() => endCount++);
        FinishLoading();
        // Loading has finished and the flight has not ended by itself; only the click on the
        // button below ends it.
        Assert.Equal(0, endCount);
        Click(nameof(PlayerMainPanel), "QingGongShow");
        Assert.Equal((1, false), (endCount, NodeOf(nameof(PlayerMainPanel))!.FindChild("QingGongShow")!.ActiveInTree));
    }

    /// <summary>
    /// Clearing the record first leaves this guide as the only one, so none from the role's own
    /// progress can come before it. A guide whose step has no button to click needs another node to
    /// wait for, such as "Box".
    /// </summary>
    private void Begin(int guide, string node = "ClickTarget")
    {
        MakeRoleReady();
        ChangePlayer(player =>
        {
            player.Record(DataViewRecordNameDefine.GuideRecordId).Clear();
            player.Record(DataViewRecordNameDefine.GuideRecordId).Add(guide, 1);
        });
        WaitFor(node);
    }

    /// <summary>Runs frames until the guide shows this node. Gives up after a while.</summary>
    private void WaitFor(string node)
    {
        // The limit is 4000 frames of 0.01 seconds, which is 40 seconds of game time. It returns
        // without an error when that runs out, so the caller's next click or assertion has to
        // notice the missing node.
        for (int i = 0; i < 4000 && NodeOf(nameof(GuidePanel))?.FindChild(node)?.ActiveInTree != true; i++)
            Pass();
    }

    /// <summary>
    /// Advances the game by a hundredth of a second, then lets two real milliseconds pass, so that
    /// work outside this thread can keep up with the game's time.
    /// </summary>
    private void Pass()
    {
        Wait(0.01);
        Thread.Sleep(2);
    }

    /// <summary>
    /// Converts two opposite corners of the node's rectangle to screen coordinates, which makes
    /// nodes of different panels comparable.
    /// </summary>
    private static (Vector2 From, Vector2 To) CornersOf(string panel, string node)
    {
        Area area = NodeOf(panel)!.FindChild(node)!.Area!;
        var rect = area.Rect;
        return (area.ToScreen(new(rect.X, rect.Y)), area.ToScreen(new(rect.Right, rect.Top)));
    }
}
