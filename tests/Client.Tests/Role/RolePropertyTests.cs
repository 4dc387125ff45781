/*
 * Checks what the client's role and its windows make of changes on the server side. Most tests go
 * through ChangePlayer, which hands them the server's player to modify, and then read the result
 * from Role, its features or the open panels. Where windows take part, they are created first and
 * FinishLoading is called before the change, so that their nodes exist when it arrives. The last
 * test needs no server and calls the safe areas of the role directly.
 */
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Features;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Framework.Tools.Maths;
using Orrin.LocalServer.Features.Shared;

namespace Orrin.Client.Tests.Role;

/// <summary>How the role applies changes of the server.</summary>
public sealed class RolePropertyTests : RoleFixture
{
    /// <summary>
    /// The expected values that read Role are evaluated while the array is built, before any row is
    /// applied. They therefore hold the old values, which is how a row proves that lastPower or
    /// lastHP keeps what was there before the change. Some rows also convert: a TotalPay of 6.5
    /// reads as 6, and CantAttackNpc set to 1 turns mbCantAttackNpc false.
    /// </summary>
    [Fact]
    public void AppliesChangedProperties()
    {
        (string Property, object Value, Func<CRoleObject, object> Read, object Expected)[] changes =
        [
            ("PlayerExp", 5_000_000_000, role => role.mcurExp, 5_000_000_000),
            ("TotalPay", 6.5f, role => role.Get<Payments>().TotalPay, 6),
            ("CantAttackNpc", 1, role => role.mbCantAttackNpc, false),
            ("BattleAbility", 900, role => (role.lastPower, role.power), (Role.power, 900)),
            ("MaxAttack", 70, role => (role.mRoleInfo.minATK, role.mRoleInfo.maxATK), (Role.mRoleInfo.minATK, 70)),
            ("MaxHP", 1500, role => (role.lastHP, role.mRoleInfo.maxHP), (Role.mRoleInfo.maxHP, 1500L)),
            ("FlyEnergy", 40, role => (role.LastQinggongEnergy, role.MaxQinggongEnergy), (40, 100)),
            ("WeeklyScoreSwitch", 1, role => role.Get<WeeklyScore>().weeklyScoreSwitch, true),
            ("VipLevel", 1, role => role.Get<Payments>().vipDayPickItem, true),
        ];
        // The rows run in order on the same role, so each starts from what the earlier ones have
        // left. The property name is part of both tuples to show in a failure which row it was.
        foreach (var (property, value, read, expected) in changes)
        {
            ChangePlayer(player => player.Set(property, value));
            Assert.Equal((property, expected), (property, read(Role)));
        }
    }

    /// <summary>For example which channels the chat shows, and which news the player has already read.</summary>
    [Fact]
    public void PreferencesFollowANewName()
    {
        // The setting is stored under the name of the role, so after the rename it is found under
        // the new name only if the client has carried it over.
        Config.SetChatChannelStates(Role.Name, 5);
        ChangePlayer(static player => player.World.Rename(player, "Wren"));
        Assert.Equal(("Wren", 5), (Role.Name, Config.GetChatChannelStates("Wren")));
    }

    [Fact]
    public void OnlyDamageShowsTheAlarmAboveAWindow()
    {
        UIManager.CreatePanel<SystemText>();
        UIManager.CreatePanel<CharacterMainPanel>();
        FinishLoading();
        // Health and its maximum fall by the same 50 in one change, which mustn't count as damage.
        // Below, only the health falls, and the alarm appears.
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.PropMaxHP, player.MaxHP - 50);
            player.Set(ObjPropDefine.PropHP, player.HP - 50);
        });
        Assert.False(NodeOf(nameof(SystemText))!.FindChild("Alarm")!.Active);
        ChangePlayer(static player => player.Set(ObjPropDefine.PropHP, player.HP - 50));
        Assert.True(NodeOf(nameof(SystemText))!.FindChild("Alarm")!.Active);
    }

    /// <summary>The first battle hides the corner with the player's health, and somebody tells its story meanwhile.</summary>
    [Fact]
    public void NoAlarmCoversAFightInSight()
    {
        UIManager.CreatePanel<PlayerMainPanel>();
        UIManager.CreatePanel<SystemText>();
        FinishLoading();
        // The health corner is hidden and the story window is open before the damage arrives,
        // since the alarm is decided when the health changes.
        UIManager.GetPanelScript<PlayerMainPanel>()!.SetLeftTopElemState(false);
        UIManager.CreatePanel<TaskTipPanel>(static window => window.Play("tale_skill", closed: null, auto: true));
        FinishLoading();
        ChangePlayer(static player => player.Set(ObjPropDefine.PropHP, player.HP - 50));
        Assert.False(NodeOf(nameof(SystemText))!.FindChild("Alarm")!.Active);
    }

    [Fact]
    public void GemsFitTheSocketsThatTheLevelHasUnlocked()
    {
        // An index of -1 means that no owned gem fits.
        Assert.Equal((-1, false), (Role.Get<Gems>().GetOwnGemIndex(1), Role.Get<Gems>().IsOwnGemByIndex(1, 1)));

        ChangePlayer(player => player.Set("Level", 20));
        Assert.Equal([1, 2], Role.Get<Gems>().GetUnLockGemIndex(1));
        Assert.Equal((1, true), (Role.Get<Gems>().GetOwnGemIndex(1), Role.Get<Gems>().IsOwnGemByIndex(1, 1)));

        // Subtracting the whole balance leaves no copper. The gem still fits, so fitting doesn't
        // depend on money, while upgrading the socket does.
        ChangePlayer(player => Purse.Change(player, Currency.Copper, -Purse.BalanceOf(player, Currency.Copper)));
        Assert.Equal((true, false), (Role.Get<Gems>().IsOwnGemByIndex(1, 1), Role.Get<Gems>().CanUpgradeSocket(1, 1)));

        // With a jewel in socket 1, the search moves on to socket 2, and the owned gem no longer
        // counts for socket 1.
        ChangePlayer(player => player.Record("EquStrengthenRec").Set(player.Record("EquStrengthenRec").Find(0, 1), 4, "Jewel20101"));
        Assert.Equal((2, false), (Role.Get<Gems>().GetOwnGemIndex(1), Role.Get<Gems>().IsOwnGemByIndex(1, 1)));
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void OnlyASuccessWithTheTemporaryBagIsReported(int result, bool isReported)
    {
        ChangePlayer(player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_TOOL_BOX, 9, result, 2));
        FinishLoading();
        Assert.Equal(isReported, UIManager.HasPanel<SystemPrompt>());
    }

    [Fact]
    public void TheEdgeOfASafeAreaIsSafe()
    {
        // The circle lies in the ground plane, with its Y as the z of the world. (13, 24) is 3 and
        // 4 away from the centre, exactly the radius of 5; z = 24.1 makes it about 5.08. The
        // height of 99 makes no difference.
        Role.AddSafeArea("npc", new Cricle2D { pos = new Vector2(10, 20), radius = 5 });
        Assert.Equal((true, false), (Role.CheckSafeArea(new(13, 99, 24)), Role.CheckSafeArea(new(13, 0, 24.1f))));
        Assert.True(Role.RemoveSafeArea("npc"));
        Assert.False(Role.CheckSafeArea(new(10, 0, 20)));
    }
}
