/*
 * Checks the ways in which the player is led on: whom the talk key reaches, which window a link or
 * event opens, how timed activities change state, and which tips and tags are offered. Most tests
 * change the player on the server with ChangePlayer or a command, trigger the client, let loading
 * finish and look at the open panel and its content. What comes from the server arrives with a
 * delay, so activities are polled with WaitUntil. The states of an activity and the reading of
 * progress texts are checked as plain calculations.
 */
using System.Linq;
using Orrin.Client.Features;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Partners;
using Orrin.Client.Objects;
using Orrin.Client.Quests;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Units.Stages;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Windows;
using ServerBag = Orrin.LocalServer.Features.Shared.Bag;

namespace Orrin.Client.Tests.Quests;

/// <summary>Links, hints and hours that lead the player on.</summary>
public sealed class WhatLeadsOnTests : RoleFixture
{
    /// <summary>The key finds whoever has a quest behind those who only pass by, but not at the other end of the village.</summary>
    [Theory]
    [InlineData(5, "npc_wei")]
    [InlineData(20, "npc_passer")]
    public void Whoever_has_something_for_the_player_is_spoken_to_before_others(float distance, string answers)
    {
        // The passer-by stands at 1 and is the nearer one in both cases. At 5, npc_wei is still
        // preferred; at 20 he is out of reach and the passer-by answers.
        foreach (var (person, place) in ((string, float)[])[("npc_passer", 1), ("npc_wei", distance)])
        {
            var one = SampleFolk.AddNpc(person, person, CNpcObject.NpcType.FunctionNpc, "FuncNpc", new(place, 0, 0));
            ObjectManager.mObjects[one.mstrIdent] = one;
        }
        Assert.Equal(answers, People.FindPartner(default)?.mNpcInfo!.ID);
    }

    [Fact]
    public void A_link_opens_its_window_and_an_unknown_one_says_so()
    {
        Role.GoToEvent(null, "CharacterPanel", "", "1");
        FinishLoading();
        Assert.True(UIManager.HasPanel<CharacterMainPanel>());

        // -1 has all 64 bits set, so a check for any single bit of this state passes and the
        // window isn't held back.
        ChangePlayer(static player => player.Set(ObjPropDefine.PropFunctionState, -1L));
        Role.GotoLinkTarget("link_skill");
        FinishLoading();
        Assert.True(UIManager.HasPanel<SkillPanel>());

        // An unknown target must not throw. Its name has to be in the log, so that a wrong link
        // can be traced.
        Role.GotoLinkTarget("link_to_the_moon");
        Assert.Contains(Log.Texts, static line => line.Contains("link_to_the_moon", StringComparison.Ordinal));
    }

    /// <summary>There are beasts in the field, and one of the world: each leaves something else.</summary>
    [Fact]
    public void An_item_leads_to_the_beast_that_leaves_it()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropFunctionState, -1L));
        Role.GotoLinkTarget("link_beast_tiger");
        FinishLoading();
        // The expected name is taken from TextManager and not written out, so the check follows
        // the texts in use. Contains leaves room for more in the label.
        Assert.Contains(TextManager.GetNameString("beast_tiger")!,
            NodeOf(nameof(ActivityPanel))!.FindBelow("BossName")!.GetComponent<Text>()!.Content);
    }

    [Fact]
    public void An_item_leads_to_the_partner_who_needs_it()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropFunctionState, -1L));
        Role.GoToEvent(null, nameof(PartnerPanel), "Item9020002", "");
        FinishLoading();
        // The item is all the event gets, so the choice of Pet002 has to come from who needs
        // Item9020002.
        Assert.Equal("Pet002", UIManager.GetPanelScript<PartnerPanel>()!.ChosenPartner);
    }

    /// <summary>Who has nothing to make it of gets to know what that would be.</summary>
    [Fact]
    public void What_is_made_of_others_leads_to_these()
    {
        // With this in the bag there is something to compose, just not the item asked for. The tip
        // must open all the same, so the choice hangs on the materials of Item9010002 and not on
        // whether anything can be made.
        ChangePlayer(static player => ServerBag.Add(player, "Item2020001", 2)); // something else can be composed
        Role.GoToEvent(null, "BeComposePanel", "Item9010002", "");
        FinishLoading();
        Assert.Equal((false, true), (UIManager.HasPanel<ComposePanel>(), UIManager.HasPanel<ItemTipPanel>()));

        // A single Item9010001 turns the result round. The tip from the first call was not closed
        // by the test, so it also has to be gone once ComposePanel opens.
        ChangePlayer(static player => ServerBag.Add(player, "Item9010001", 1));
        Role.GoToEvent(null, "BeComposePanel", "Item9010002", "");
        FinishLoading();
        Assert.Equal((true, false), (UIManager.HasPanel<ComposePanel>(), UIManager.HasPanel<ItemTipPanel>()));
    }

    /// <summary>The seconds at which something begins and ends still belong to what was before.</summary>
    [Theory]
    [InlineData(99, TAState.NotOpen, 0)]
    [InlineData(100, TAState.PreOpen, 100)]
    [InlineData(200, TAState.PreOpen, 0)]
    [InlineData(201, TAState.Open, 0)]
    [InlineData(300, TAState.Open, 0)]
    [InlineData(301, TAState.Close, 0)]
    public void An_activity_with_hours_opens_and_closes(long now, TAState state, long left) =>
        Assert.Equal((state, left),
            TimedActivities.StateAt(new ActivityUnit { activityPrepare = 100, activityStart = 200, activityEnd = 300 }, now));

    [Fact]
    public void What_opens_on_the_server_opens_here()
    {
        ChangePlayer(static player => player.Set("Level", 60));
        MakeRoleReady();
        var activities = Role.Get<TimedActivities>();
        // Closing first gives a known start, as the activity may already be open on the server.
        // Otherwise the wait below could succeed without the command having done anything.
        Execute("close 26");
        Execute("open 26");
        // The open flag and the list for today are separate views of the same activity, and both
        // have to follow the server, here and after closing.
        WaitUntil(() => UtilTools.ActivityIsOpen(26) && activities.TimedActivitiesForToday.Exists(IsOn));
        Execute("close 26");
        WaitUntil(() => !UtilTools.ActivityIsOpen(26) && !activities.TimedActivitiesForToday.Exists(IsOn));

        // Others may have begun meanwhile.
        static bool IsOn(TimedActivities.TimedActivityUnit unit) => unit.type == (ActivityKind)26 && unit.state == TAState.Open;
    }

    [Fact]
    public void What_a_hint_led_to_doesnt_come_again()
    {
        ChangePlayer(static player => player.Set("Level", 20));
        MakeRoleReady();
        var tips = Role.Get<ActivityTips>();
        // Needs at least one tip at level 20, or the index throws. The tip has to be gone directly
        // after CompleteActivity, without any wait.
        var tip = tips.Showing[0];
        tips.CompleteActivity(tip);
        Assert.DoesNotContain(tip, tips.Showing);
    }

    /// <summary>The story waits for a level now and then, and its quest leads to the list of the day.</summary>
    [Fact]
    public void Whoever_has_to_reach_a_level_finds_first_what_brings_experience()
    {
        MakeRoleReady();
        // The tag is recognised by its displayed text, so the texts must be loaded before the
        // panel is filled.
        LoadTexts();
        var waits = TemplateManager.GetTemplateData<TaskData>()!.GetAll()
            .Where(static quest => quest.CriteriaType == TaskType.SubType.CRITERIA_TYPE_LEVEL_UPGRADE);
        Assert.All(waits, quest =>
        {
            // One level short of the goal: for a quest that asks for level 30 the player is set to
            // 29, the last level at which it still waits.
            ChangePlayer(player => player.Set("Level", quest.Count - 1));
            ActivityPanel.Show();
            FinishLoading();
            Node tags = NodeOf(nameof(ActivityPanel))!.FindBelow("activityContainer")!.FindBelow("tagContainer")!;

            // Before them stands what they are copied from.
            Assert.Equal("Experience", tags.GetChild(1).Find("Text")!.GetComponent<Text>()!.Content);
            // Closed so that the next quest opens the panel afresh and its tags are built for the
            // new level.
            UIManager.HidePanel<ActivityPanel>();
        });
    }

    /// <summary>
    /// Of "3,10" the part after the comma counts, which gives 10; without a comma the whole text is
    /// the number. An empty text gives 0 and doesn't throw.
    /// </summary>
    [Theory]
    [InlineData("3,10", 10)]
    [InlineData("7", 7)]
    [InlineData("", 0)]
    public void Progress_is_one_number_or_the_second_of_two(string progress, int count) =>
        Assert.Equal(count, TaskPanel.GetTaskCount(progress));
}
