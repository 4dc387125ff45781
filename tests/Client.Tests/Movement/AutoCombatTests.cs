/*
 * Checks auto combat and automatic walks, which exclude each other, on the role of RoleFixture.
 * ChangePlayer alters properties of the player, and the role follows some time later, so the tests
 * wait before they look. HangUpManager keeps its state statically, so a test that leaves auto
 * combat running closes it at the end.
 */
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Movement;
using Orrin.Client.Objects;
using Orrin.Client.Tests.Role;
using Orrin.Client.Units;
using Orrin.Data.Protocol;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Client.Tests.Movement;

/// <summary>Auto combat, and automatic walks.</summary>
public sealed class AutoCombatTests : RoleFixture
{
    [Fact]
    public void AutoCombatAndAutomaticWalksEndEachOther()
    {
        HangUpManager.SetHangUp();
        Assert.True(HangUpManager.Hangup);
        // The walk stays pending because the role has no unit, so its timer shows whether it was
        // requested or cancelled.
        FindRoadTool.FindPath("11", new Vector3(60, 0, 78), 2, null, null, 0, bTransfer: false);
        Assert.Equal((false, true), (HangUpManager.Hangup, IsAboutToWalk));
        HangUpManager.SetHangUp();
        Assert.Equal((true, false), (HangUpManager.Hangup, IsAboutToWalk));
        HangUpManager.CloseHangup();
    }

    [Fact]
    public void SilencedRolesRepeatTheirCombo()
    {
        HangUpManager.SetHangUp();
        // Seven calls in a row must each give a skill, so a shorter combo has to start again when
        // it runs out.
        for (int i = 0; i < 7; i++)
            Assert.NotEmpty(HangUpManager.Skill!.GetSimpleNor_Skill(0, first: false));
        HangUpManager.CloseHangup();
    }

    /// <summary>Only a role with a unit in the scene can drink.</summary>
    [Fact]
    public void AutoCombatDrinksPotionsBelowHalfHealth()
    {
        Role.mDynamicUnit = new DynamicUnit(1);
        int potions = SkillControl.RemainingPotions;
        Assert.True(potions > 0, "a new role has potions");
        HangUpManager.SetHangUp();
        ChangePlayer(static player => player.Set(ObjPropDefine.PropHP, player.MaxHP * 3 / 5));
        Wait(2);
        Assert.Equal(potions, SkillControl.RemainingPotions);

        ChangePlayer(static player => player.Set(ObjPropDefine.PropHP, player.MaxHP / 3));
        Wait(2);
        // From a third of the health, one potion must lead above half. A second drink during the 2
        // seconds before would leave fewer than potions - 1, and this condition would not come
        // true.
        WaitUntil(() => SkillControl.RemainingPotions == potions - 1 && Role.mHp > Role.mMaxHP / 2);
        HangUpManager.CloseHangup();
    }

    /// <summary>Otherwise the role would walk away on the player's own screen, while others see it on the cart.</summary>
    [Fact]
    public void GuardsOnACartCannotWalkAway()
    {
        const int Helper = (int)CGameObject.EscortWork.ESCORT_WORK_HELPER;
        Assert.True(Role.RoleJoyControl);
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.EscortWork, Helper);
            player.Set(ObjPropDefine.PropLinkNpc, player.Id);
        });
        WaitUntil(() => !Role.RoleJoyControl);
        FindRoadTool.FindPath("11", new Vector3(60, 0, 78), 2, null, null, 0, bTransfer: false);
        Assert.False(IsAboutToWalk);

        // Only the link is removed while the role remains a helper, and that is enough to give
        // control back.
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLinkNpc, ObjectID.zero));
        WaitUntil(() => Role.RoleJoyControl);
    }

    /// <summary>Walks of a role without a unit wait for one.</summary>
    private static bool IsAboutToWalk => TimerManager.IsHaveTimer("FindRoadTimerKey");
}
