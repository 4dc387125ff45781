/*
 * Covers the ways that lead a player onward: the talk key, links of quests and items, the schedule
 * of activities, hints and the progress shown for quests. The tests set up the role through
 * ChangePlayer or commands of the local server, follow a link or query a feature, and check which
 * window opens or what is listed. MakeRoleReady comes after the change of level where a feature's
 * state depends on it.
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

public sealed class LinkAndHintTests : RoleFixture
{
    [Theory]
    [InlineData(5, "npc_wei")]
    [InlineData(20, "npc_passer")]
    public void TheTalkKeyPrefersNearbyNpcsWithAQuest(float distance, string expected)
    {
        // The passer always stands 1 away. At a distance of 5, npc_wei is chosen although he is
        // farther off; at 20 he is too far and the nearest NPC wins.
        foreach (var (npcId, x) in ((string, float)[])[("npc_passer", 1), ("npc_wei", distance)])
        {
            var npc = SampleFolk.AddNpc(npcId, npcId, CNpcObject.NpcType.FunctionNpc, "FuncNpc", new(x, 0, 0));
            ObjectManager.mObjects[npc.mstrIdent] = npc;
        }
        Assert.Equal(expected, People.FindPerson(default)?.mNpcInfo!.ID);
    }

    [Fact]
    public void LinksOpenTheirWindowAndUnknownOnesAreLogged()
    {
        Role.GoToEvent(null, "CharacterPanel", "", "1");
        FinishLoading();
        Assert.True(UIManager.HasPanel<CharacterMainPanel>());

        // Sets all 64 bits of the function state, so that no function is still locked when the
        // link is followed.
        ChangePlayer(static player => player.Set(ObjPropDefine.PropFunctionState, -1L));
        Role.GotoLinkTarget("link_skill");
        FinishLoading();
        Assert.True(UIManager.HasPanel<SkillPanel>());

        Role.GotoLinkTarget("link_to_the_moon");
        // A link without a target must not throw; its name in the log is the only trace it leaves.
        Assert.Contains(Log.Texts, static line => line.Contains("link_to_the_moon", StringComparison.Ordinal));
    }

    [Fact]
    public void AnItemsLinkShowsTheBeastThatDropsIt()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropFunctionState, -1L));
        Role.GotoLinkTarget("link_beast_tiger");
        FinishLoading();
        Assert.Contains(TextManager.GetNameString("beast_tiger")!,
            TextOf(nameof(ActivityPanel), "BossName"));
    }

    [Fact]
    public void AnItemsLinkShowsThePartnerWhoNeedsIt()
    {
        ChangePlayer(static player => player.Set(ObjPropDefine.PropFunctionState, -1L));
        Role.GoToEvent(null, nameof(PartnerPanel), "Item9020002", "");
        FinishLoading();
        // The link names only the item; the window has to find the partner that goes with it.
        Assert.Equal("Pet002", UIManager.GetPanelScript<PartnerPanel>()!.ChosenPartner);
    }

    /// <summary>Without any ingredient, the player sees what is needed.</summary>
    [Fact]
    public void TheLinkOfAComposedItemLeadsToItsIngredients()
    {
        ChangePlayer(static player => ServerBag.Add(player, "Item2020001", 2)); // something else can be composed
        Role.GoToEvent(null, "BeComposePanel", "Item9010002", "");
        FinishLoading();
        // Without Item9010001 there is nothing to compose, so the tip for the item opens instead
        // of the window for composing.
        Assert.Equal((false, true), (UIManager.HasPanel<ComposePanel>(), UIManager.HasPanel<ItemTipPanel>()));

        ChangePlayer(static player => ServerBag.Add(player, "Item9010001", 1));
        Role.GoToEvent(null, "BeComposePanel", "Item9010002", "");
        FinishLoading();
        // One piece of the ingredient is enough to change the target, and the tip from the first
        // link is no longer open.
        Assert.Equal((true, false), (UIManager.HasPanel<ComposePanel>(), UIManager.HasPanel<ItemTipPanel>()));
    }

    /// <summary>At the exact second of its start and end, an activity still has its previous state.</summary>
    [Theory]
    [InlineData(99, TAState.NotOpen, 0)]
    [InlineData(100, TAState.PreOpen, 100)]
    [InlineData(200, TAState.PreOpen, 0)]
    [InlineData(201, TAState.Open, 0)]
    [InlineData(300, TAState.Open, 0)]
    [InlineData(301, TAState.Close, 0)]
    public void ActivitiesOpenAndCloseAtTheirHours(long now, TAState state, long left) =>
        Assert.Equal((state, left),
            TimedActivities.StateAt(new ActivityUnit { activityPrepare = 100, activityStart = 200, activityEnd = 300 }, now));

    [Fact]
    public void ActivitiesOpenAndCloseWithTheServer()
    {
        ChangePlayer(static player => player.Set("Level", 60));
        MakeRoleReady();
        var activities = Role.Get<TimedActivities>();
        // Closing first makes the opening a real change, whatever state the activity had at this
        // hour.
        Execute("close 26");
        Execute("open 26");
        // The general query and today's list are kept separately, so both have to follow the
        // server.
        WaitUntil(() => UtilTools.ActivityIsOpen(26) && activities.TimedActivitiesForToday.Exists(IsOpen));
        Execute("close 26");
        WaitUntil(() => !UtilTools.ActivityIsOpen(26) && !activities.TimedActivitiesForToday.Exists(IsOpen));

        // Other activities may have started meanwhile.
        static bool IsOpen(TimedActivities.TimedActivityUnit unit) => unit.type == (ActivityKind)26 && unit.state == TAState.Open;
    }

    [Fact]
    public void ACompletedHintIsNotShownAgain()
    {
        ChangePlayer(static player => player.Set("Level", 20));
        MakeRoleReady();
        var tips = Role.Get<ActivityTips>();
        // Needs at least one hint at level 20; with an empty list this line would fail.
        var tip = tips.Showing[0];
        tips.CompleteActivity(tip);
        Assert.DoesNotContain(tip, tips.Showing);
    }

    /// <summary>Some quests of the story require a level, and lead to the list of activities.</summary>
    [Fact]
    public void QuestsForALevelListExperienceFirst()
    {
        MakeRoleReady();
        LoadTexts();
        var levelQuests = TemplateManager.GetTemplateData<TaskData>()!.GetAll()
            .Where(static quest => quest.CriteriaType == TaskType.SubType.CRITERIA_TYPE_LEVEL_UPGRADE);
        Assert.All(levelQuests, quest =>
        {
            // One level short of the goal: for a quest that asks for level 20, the role is at 19
            // and still needs experience.
            ChangePlayer(player => player.Set("Level", quest.Count - 1));
            ActivityPanel.Show();
            FinishLoading();
            Node tags = NodeOf(nameof(ActivityPanel))!.FindBelow("activityContainer")!.FindBelow("tagContainer")!;

            // The first child is the template of the tags.
            Assert.Equal("Experience", tags.GetChild(1).Find("Text")!.GetComponent<Text>()!.Content);
            // The next quest opens the window again, so that its tags are made for the new level.
            UIManager.HidePanel<ActivityPanel>();
        });
    }

    /// <summary>
    /// An empty progress counts as 0, so a quest without any progress text doesn't fail to parse.
    /// </summary>
    [Theory]
    [InlineData("3,10", 10)]
    [InlineData("7", 7)]
    [InlineData("", 0)]
    public void ProgressIsOneNumberOrTheSecondOfTwo(string progress, int count) =>
        Assert.Equal(count, TaskPanel.GetTaskCount(progress));
}
