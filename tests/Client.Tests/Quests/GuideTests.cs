using System.Numerics;
using System.Threading;
using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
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
    private const int Bag = 3;

    private static GuideRecordData Rows => Role.Get<Guide>().guideRecordData;

    [Theory]
    [InlineData(1136, 640)]
    [InlineData(2560, 1080)]
    public void The_frame_lies_around_the_button_and_its_key_at_every_size(int width, int height)
    {
        Screen.Resize(width, height);
        Begin(Bag);

        var (from, to) = CornersOf(nameof(GuidePanel), "ClickTarget");
        var button = CornersOf(nameof(PlayerMainPanel), "RightTopPanel/Tools/bag");
        var key = CornersOf(nameof(PlayerMainPanel), "RightTopPanel/Tools/bag/Key");
        var (left, right) = (Vector2.Min(button.From, key.From), Vector2.Max(button.To, key.To));
        Assert.InRange(Vector2.Distance(from + to, left + right), 0, 1);
        Assert.InRange((to.X - from.X) / (right.X - left.X), 1, 1.4f);
    }

    [Fact]
    public void A_step_can_say_where_its_words_stand()
    {
        using var steps = new TestTable<GuideData>(new GuideStep
        {
            ID = 1, GuideID = Bag, Step = 1, PanelName = nameof(PlayerMainPanel), ComponentPath = "RightTopPanel/Tools/bag",
            GirlText = "Guide_wei", Anchors = "0,0,0.5,1", TextPosi = "10,-20,0", BtnEffect = "EUI_SkillCD02", NeedAdapt = "1",
        });
        Begin(Bag);

        var window = NodeOf(nameof(GuidePanel))!;
        Assert.Equal(new(-window.Area!.Rect.Width / 4 + 10, -20), window.FindChild("Box")!.Area!.AnchoredPosition);
        Assert.True(window.FindChild("ClickTarget/Glow(Clone)")?.ActiveInTree);
    }

    [Theory]
    [InlineData(nameof(GuidePanel), "StepOverButton")]
    [InlineData(nameof(CharacterMainPanel), "ClosedBtn")]
    public void What_the_player_has_done_leads_on_and_the_next_guide_waits_for_the_end(string window, string button)
    {
        Begin(Bag);
        ChangePlayer(static player => player.Record(DataViewRecordNameDefine.GuideRecordId).Add(4, 0));

        Click(nameof(PlayerMainPanel), "RightTopPanel/Tools/bag");
        WaitUntil(static () => Rows.GetValue(Bag).guideStep == 2);
        WaitFor("StepOverButton");
        for (int i = 0; i < 300; i++)
            Pass();
        Click(window, button);
        WaitUntil(() =>
        {
            Pass();
            return !Rows.HasKey(Bag) && Rows.GetValue(4).guideStep == 1;
        });
    }

    /// <summary>The menu stays open behind the window.</summary>
    [Fact]
    public void A_guide_goes_on_in_the_window_to_which_the_menu_has_led()
    {
        const int Equipment = 4;
        Execute("quest 108");
        Begin(Equipment);
        Click(nameof(PlayerMainPanel), "headbg");
        WaitUntil(static () => Rows.GetValue(Equipment).guideStep == 2);
        WaitFor("ClickTarget");
        Click(nameof(PlayerMainPanel), "melt");
        WaitUntil(static () => Rows.GetValue(Equipment).guideStep == 3);
        WaitFor("StepOverButton");
        Assert.True(NodeOf(nameof(GuidePanel))!.FindChild("StepOverButton")!.ActiveInTree);
    }

    /// <summary>Talks and walks turn it, too, and what they did was taken for the player's own.</summary>
    [Fact]
    public void The_view_counts_as_turned_once_the_player_can_read_of_it()
    {
        const int Look = 6;
        var view = new Node("View").AddComponent<FirstPersonCameraControl>();
        Begin(Look, "Box");
        UIManager.GetPanelScript<PlayerMainPanel>()!.SetFunctionState(true);
        Turn();
        WaitForServer();
        Assert.True(Rows.HasKey(Look));

        UIManager.GetPanelScript<PlayerMainPanel>()!.SetFunctionState(false);
        WaitFor("Box");
        Turn();
        WaitUntil(static () => !Rows.HasKey(Look));

        void Turn()
        {
            for (int i = 0; i < 300; i++)
                Pass();
            view.Rotation += 90;
            for (int i = 0; i < 300; i++)
                Pass();
        }
    }

    [Fact]
    public void A_guide_can_be_left()
    {
        Begin(Bag);
        Click(nameof(GuidePanel), "LeaveButton");
        WaitUntil(static () => Rows.GetAllData().Count == 0);
        FinishLoading();
        Assert.False(UIManager.HasPanel<GuidePanel>());
    }

    [Fact]
    public void A_guide_comes_back_when_all_windows_were_closed()
    {
        Begin(Bag);
        UIManager.HideAllPanelAboveNormal(true);

        // Once more, while it is on its way back.
        WaitUntil(() =>
        {
            Wait(0.01);
            return UIManager.IsPending<GuidePanel>() || UIManager.HasPanel<GuidePanel>();
        });
        UIManager.HideAllPanelAboveNormal(true);
        Assert.False(UIManager.HasPanel<GuidePanel>());
        WaitFor("ClickTarget");
        Assert.True(UIManager.HasPanel<GuidePanel>());
    }

    [Fact]
    public void What_the_player_could_put_on_waits_for_the_end_of_a_guide()
    {
        Begin(Bag);
        Role.Get<FastUse>().OnResetFastUse();
        Wait(0.1);
        Assert.Equal((true, false), (UIManager.HasPanel<FastUsePanel>(), IsOffered()));

        PressKey(Key.Escape);
        WaitUntil(static () => Rows.GetAllData().Count == 0);
        Wait(5);
        Assert.False(IsOffered());

        // News of a function may come first.
        for (int second = 0; second < 60 && !IsOffered(); second++)
            Wait(1);
        Assert.True(IsOffered());

        // Unanswered it goes, and comes again.
        for (int second = 0; second < 30 && IsOffered(); second++)
            Wait(1);
        Assert.False(IsOffered());
        for (int second = 0; second < 120 && !IsOffered(); second++)
            Wait(1);
        Assert.True(IsOffered());

        // Each lies beside the world, and is declined before the settings open.
        for (int offers = 0; offers < 9 && IsOffered(); offers++)
        {
            Wait(1);
            PressKey(Key.Escape);
            FinishLoading();
            Assert.False(UIManager.HasPanel<PlayerSettingPanel>());
        }
        Assert.False(IsOffered());
        PressKey(Key.Escape);
        FinishLoading();
        Assert.True(UIManager.HasPanel<PlayerSettingPanel>());

        static bool IsOffered() => NodeOf(nameof(FastUsePanel))?.FindChild("Root")?.ActiveInTree == true;
    }

    [Fact]
    public void A_flight_by_hand_goes_on_with_its_button()
    {
        using var flights = new TestTable<QingGongConfigData>(
            new QingGongConfigTpl { Id = "by hand", IsSpec = 1, TimeList = "-1", StartPos = "0,0,0", EndPos = "9,0,0" });
        _ = new Node("GameControl");
        MakeRoleReady();
        int endings = 0;
        Role.Get<FirstBattle>().InitQGShow();
        Instance.Get<QinggongShowControl>()!.SetDatas("by hand", QinggongShowControl.QingGongMode.Guide);
        Instance.Get<QinggongShowControl>()!.Showtime(() => endings++);
        FinishLoading();
        Assert.Equal(0, endings);
        Click(nameof(PlayerMainPanel), "QingGongShow");
        Assert.Equal((1, false), (endings, NodeOf(nameof(PlayerMainPanel))!.FindChild("QingGongShow")!.ActiveInTree));
    }

    private void Begin(int guide, string shown = "ClickTarget")
    {
        MakeRoleReady();
        ChangePlayer(player =>
        {
            player.Record(DataViewRecordNameDefine.GuideRecordId).Clear();
            player.Record(DataViewRecordNameDefine.GuideRecordId).Add(guide, 1);
        });
        WaitFor(shown);
    }

    /// <summary>Guides take their time in real seconds.</summary>
    private void WaitFor(string node)
    {
        for (int i = 0; i < 4000 && NodeOf(nameof(GuidePanel))?.FindChild(node)?.ActiveInTree != true; i++)
            Pass();
    }

    private void Pass()
    {
        Wait(0.01);
        Thread.Sleep(2);
    }

    private static (Vector2 From, Vector2 To) CornersOf(string panel, string node)
    {
        Area area = NodeOf(panel)!.FindChild(node)!.Area!;
        var rect = area.Rect;
        return (area.ToScreen(new(rect.X, rect.Y)), area.ToScreen(new(rect.Right, rect.Top)));
    }
}
