/*
 * Tests the mount's window and the rules of the server behind it: feeding, steps, skills, skins,
 * riding and the red dot. Prepare unlocks the functions, adds items and waits for the list of
 * skins, which tells that the client knows its mount. Open then shows the window, with or without
 * the food. Requests to the server are answered in order, so several tests send a request that may
 * be refused and then wait for the answer to a later one. SetStep changes the server's mount
 * directly where feeding would take too long.
 */
using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Shop;
using Orrin.Client.Reddot;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Tests;
using Orrin.LocalServer.World;
using Bag = Orrin.LocalServer.Features.Shared.Bag;
using Mounts = Orrin.Client.Features.Mounts;
using Stable = Orrin.LocalServer.Features.Mounts;

namespace Orrin.Client.Tests.Growth;

public sealed class MountWindowTests : RoleFixture
{
    private const string Window = nameof(MountPanel);
    private const string Hay = "Item3110001";
    private const string RidersNotes = "Item3120001";
    private const string FirstSkill = "7001";
    private const string SecondSkill = "7002";

    /// <summary>
    /// Null without a mount, so it may only be used after Prepare or GiveHorse.
    /// </summary>
    private static MountDataViewObjectItem Mount => View<MountDataView>().GetActiveRemoteMount()!;

    private static Mounts Mounts => Role.Get<Mounts>();

    [Fact]
    public void AFedMountReachesTheNextStepAndTeachesSkills()
    {
        // The notes pay for the three skill levels that are learned below.
        Prepare((RidersNotes, 20));
        Open(showsFood: true);
        Assert.Equal(1, Mount.stepLevel);

        // A new role's hay is enough for the second step.
        Click(Window, $"FeedsContainer/{Hay}/useBtn");
        WaitUntil(() => View<PackageDataView>().GetPackItemCountByItemId(Hay) == 0 && Mount.stepLevel == 2);
        // The second step brings a second skin, which arrives separately from the step.
        WaitUntil(() => Mounts.mountSkinItemDatas.Count == 2);
        FinishLoading();
        Assert.Equal("Second Step", TextOf("Prop/ExpPanel/Image/LevelBg/Text_Step"));
        Assert.Equal($"{Mounts.mFeedVal}/{Mount.upgradeFeeding}", TextOf("Prop/ExpPanel/FeedSlider/FeedValue"));

        // Without hay, the shop opens.
        Wait(0.5);
        Click(Window, $"FeedsContainer/{Hay}/useBtn");
        FinishLoading();
        Assert.True(UIManager.HasPanel<FastShopPanel>());

        // The number pad closes with the shop.
        Click(nameof(FastShopPanel), "Num/InputField");
        FinishLoading();
        Assert.True(UIManager.HasPanel<NumInputPanel>());
        UIManager.HidePanel<FastShopPanel>();
        FinishLoading();
        Assert.False(UIManager.HasPanel<NumInputPanel>());

        // The cell is translucent while there is no hay. Other windows that reuse the cell reset that.
        Node food = Find($"FeedsContainer/{Hay}/normalItemContainer").Children[0];
        Assert.Equal(0.5f, food.GetComponent<OpacityGroup>()!.Opacity);
        food.GetComponent<NormalItem>()!.Init();
        Assert.Equal(1, food.GetComponent<OpacityGroup>()!.Opacity);

        // Read before any skill is learned, to show that the passive skills really change the
        // role's attack.
        int attack = Role.IntOf(ObjPropDefine.PropMinAttack, 0);
        Click(Window, "Tabs/Button_Skill");
        FinishLoading();
        // The first skill is already selected when the tab opens. For the second one, its slot is
        // clicked first.
        Learn(FirstSkill, 1);
        Click(Window, "Skill/Slots/Skill2/SkillIconBG");
        FinishLoading();
        Learn(SecondSkill, 1);
        Learn(SecondSkill, 2);
        WaitUntil(() => Role.IntOf(ObjPropDefine.PropMinAttack, 0) > attack);

        // The mount's step limits its skills.
        FinishLoading();
        Assert.Contains("reached step 3", TextOf("Skill/SkillUpgradeTip"));
        // Sent without the window, which shows the limit itself. The server must refuse a third
        // level at step 2 as well.
        Mounts.OnMountSkillUpgrade(SecondSkill);
        WaitForServer();
        Assert.Equal(2, LevelOf(SecondSkill));
    }

    [Fact]
    public void TheWindowShowsTheCurrentRolesMount()
    {
        Prepare();
        Open(showsFood: false);
        Assert.Equal("Chestnut Horse", TextOf("Prop/Base/Text_Name"));

        // A change of scene closes the window.
        ReplaceRole();
        Open(showsFood: false);
        // The third step also provides the skin that is requested next.
        ChangePlayer(player => SetStep(player, step: 3));
        Mounts.OnLogicMountChhngeSkin("MountSkin004", 1);
        WaitUntil(() => Mounts.GetNoActiveSkin()?.id == "MountSkin004");
        FinishLoading();
        Assert.Equal(("Dappled Stag", "Third Step"), (TextOf("Prop/Base/Text_Name"), TextOf("Prop/ExpPanel/Image/LevelBg/Text_Step")));
        Assert.False(Mounts.mountSkinItemDatas["MountSkin004"].IsNew); // a skin in use isn't new

        // The open window changes to the food. It is closed before the next skin has arrived.
        Open(showsFood: true);
        Assert.True(Find("FeedsContainer").ActiveInTree);
        Mounts.OnLogicMountChhngeSkin("MountSkin001", 1);
        // The answer arrives while no window is open. When it opens again, it must show the skin
        // of that moment and not the one it showed last.
        UIManager.HidePanel<MountPanel>();
        WaitUntil(() => Mounts.GetNoActiveSkin()?.id == "MountSkin001");
        FinishLoading();
        Open(showsFood: false);
        // The food was visible when the window was closed, so this also checks that opening it
        // without food hides it again.
        Assert.Equal((false, "Chestnut Horse"), (Find("FeedsContainer").ActiveInTree, TextOf("Prop/Base/Text_Name")));
    }

    [Fact]
    public void TheServerChecksStepsAndPrices()
    {
        Prepare();
        // The role has neither notes nor the skin's material, so none of these four requests may
        // succeed. The one skin counted below is the horse's first.
        Mounts.OnMountSkillUnlock(FirstSkill);
        Mounts.OnLockMountSkin("MountSkin003");
        Mounts.OnLogicMountChhngeSkin("MountSkin003", 1);
        Mounts.Feed(3, 5);
        WaitForServer();
        Assert.Equal((0, 1, 0), (LevelOf(FirstSkill), Mounts.mountSkinItemDatas.Count, Mounts.mFeedVal));

        Prepare((RidersNotes, 20), ("Item8860001", 1), (Hay, 200));
        Mounts.OnMountSkillUnlock(SecondSkill); // needs the second step
        Mounts.OnLockMountSkin("MountSkin005"); // needs another skin, and a bell
        Mounts.OnLockMountSkin("MountSkin003");
        // The answers come in order, so once this skin has arrived, the two requests before it
        // have been refused.
        WaitUntil(() => Mounts.mountSkinItemDatas.ContainsKey("MountSkin003"));
        // Two skins: the first one and the one just unlocked. Its material is used up, so no
        // further skin can be unlocked.
        Assert.Equal((0, 2, false), (LevelOf(SecondSkill), Mounts.mountSkinItemDatas.Count, Mounts.CanHaveNewSkin()));

        // A mount only eats a limited amount of hay per day.
        Mounts.Feed(1, 150);
        WaitUntil(() => Mounts.MealsToday(1) is { Left: 0 });
        WaitForServer();
        // A new role has 30 hay and got 200. Of the 150 offered, only the 100 of the daily limit
        // were eaten: 230 - 100 = 130.
        Assert.Equal(130, View<PackageDataView>().GetPackItemCountByItemId(Hay));

        // The next day, it eats again.
        ChangePlayer(player => player.World.AdvanceTo(player.World.Now.AddDays(1)));
        Mounts.OnLogicMountQuerySkinList(1);
        WaitUntil(() => Mounts.MealsToday(1) is { Left: 100 });
    }

    [Fact]
    public void RidersHaveTheSpeedOfTheirMountAndOthersSeeIt()
    {
        ChangePlayer(Stable.GiveHorse);
        // The second step provides the second skin of the loop below.
        ChangePlayer(player => SetStep(player, step: 2));
        using GameClient other = ConnectPlayer("Lan");
        foreach (var (skin, speed) in new[] { ("MountSkin001", 11.2f), ("MountSkin002", 12.5f) })
        {
            Mounts.OnLogicMountChhngeSkin(skin, 1);
            // The ride uses the chosen skin, so the change must have arrived before the role
            // mounts.
            WaitUntil(() => Mounts.GetNoActiveSkin()?.id == skin);
            // 0 mounts and 1 dismounts.
            Mounts.OnMountRideUPDown(0);
            WaitUntil(() => Role.TextOf(ObjPropDefine.PropActivatedRide) == skin);
            Assert.Equal(speed, ReadPlayer(player => player.Speed), 0.01f);
            // The other client may not have the role's object yet. The result is null then, and
            // the comparison with true keeps it waiting.
            other.WaitUntil(
                () => other.Core.GetSceneObject(Role.mstrIdent)?.QueryPropString(ObjPropDefine.PropActivatedRide, out string seen) == true
                    && seen == skin);
            Mounts.OnMountRideUPDown(1);
            WaitUntil(() => Role.TextOf(ObjPropDefine.PropActivatedRide) == "");
            // The speed on foot. It must return after each ride, so that the speeds of two skins
            // don't add up.
            Assert.Equal(8, ReadPlayer(player => player.Speed));
        }
    }

    [Fact]
    public void DeadOrFightingRolesCannotRide()
    {
        ChangePlayer(Stable.GiveHorse);
        Ride();
        WaitUntil(() => IsRiding());
        ChangePlayer(player => player.Set(ObjPropDefine.PropDead, 1));
        // Death ends the ride together with its speed, without a request by the client.
        Assert.Equal((false, 8f), (IsRiding(), ReadPlayer(player => player.Speed)));
        Ride();
        Assert.False(IsRiding());

        ChangePlayer(player =>
        {
            player.Set(ObjPropDefine.PropDead, 0);
            player.Set(ObjPropDefine.PropFightState, 1);
        });
        // The role is alive again but fights, so this refusal is due to the fight alone.
        Ride();
        Assert.False(IsRiding());
        ChangePlayer(player => player.Set(ObjPropDefine.PropFightState, 0));
        Ride();
        Assert.True(IsRiding());

        // A rider who requests to ride again changes to the new skin.
        ChangePlayer(player => SetStep(player, step: 2));
        Mounts.OnLogicMountChhngeSkin("MountSkin002", 1);
        Ride();
        WaitUntil(() => Role.TextOf(ObjPropDefine.PropActivatedRide) == "MountSkin002");

        static bool IsRiding() => Role.TextOf(ObjPropDefine.PropActivatedRide).Length > 0;

        // The list of skins is answered after the request to ride.
        void Ride()
        {
            Mounts.OnMountRideUPDown(0);
            // Emptied before the query, so the wait can only end with its answer. By then the
            // request to ride has been handled too, and callers can check a refusal without a
            // delay.
            Mounts.mountSkinItemDatas.Clear();
            Mounts.OnLogicMountQuerySkinList(1);
            WaitUntil(() => Mounts.mountSkinItemDatas.Count > 0);
        }
    }

    [Fact]
    public void TheRedDotShowsWhileTheMountCanBeImproved()
    {
        Prepare();
        MakeRoleReady();
        (Action<Player> Change, bool IsShown)[] steps =
        [
            (_ => { }, true), // a new role has hay
            (player => Bag.TakeItems(player, Hay, 30), false),
            (player => Bag.Add(player, RidersNotes, 2), true),
            (player => Bag.TakeItems(player, RidersNotes, 2), false),
            (player => SetStep(player, step: 2), true), // a new skin
        ];
        // Each step builds on the one before. The hay is taken first, as it would keep the dot
        // visible and hide the effect of the notes.
        foreach (var (change, isShown) in steps)
        {
            ChangePlayer(change);
            UpdateRedDots();
            Assert.Equal(isShown,
                RedPointTiperManager.GetRedPointTipper(RedPointTiperManager.RedPointTippperKind.MountRedPointTipper)!.ShowRed);
        }
    }

    /// <summary>
    /// Sets the step as if the mount had been fed. GiveSkins has to follow, because the skins
    /// depend on the step. The player must have a mount.
    /// </summary>
    private static void SetStep(Player player, int step)
    {
        Stable.Of(player)!.Set(ObjPropDefine.PropRideStep, step);
        Stable.GiveSkins(player);
    }

    /// <summary>
    /// Returns the skill's level in spite of the method's name, and 0 while it isn't learned.
    /// </summary>
    private static int LevelOf(string skill) => Role.Get<Skills>().passiveSkillRecordData.IsActiveMountSkill(skill);

    private static Node Find(string path) => NodeOf(Window)!.FindChild(path)!;

    private static string TextOf(string path) => Find(path).GetComponent<Text>()!.Content;

    /// <summary>
    /// Upgrades the skill that is selected in the window. The parameter doesn't select it, but only
    /// tells whose level to wait for, so the caller must have clicked its slot.
    /// </summary>
    private void Learn(string skill, int level)
    {
        Click(Window, "Skill/UpgradeNeedInfo/skillUpgradeBtn");
        WaitUntil(() => LevelOf(skill) == level);
        Wait(0.6);
    }

    /// <summary>
    /// The value -1 has all bits set and so unlocks all functions. A second call adds its items to
    /// those the role already has.
    /// </summary>
    private void Prepare(params (string Item, int Count)[] items)
    {
        LoadTexts();
        ChangePlayer(player =>
        {
            player.Set(ObjPropDefine.PropFunctionState, -1L);
            foreach (var (item, count) in items)
                Bag.Add(player, item, count);
        });
        Mounts.OnLogicMountQuerySkinList(1);
        WaitUntil(() => Mounts.mountSkinItemDatas.Count > 0);
    }

    /// <summary>
    /// Also works while the window is open, which then changes between its views.
    /// </summary>
    private void Open(bool showsFood)
    {
        UIManager.PresentMountPanel(0, showsFood ? 1 : 0);
        FinishLoading();
    }
}
