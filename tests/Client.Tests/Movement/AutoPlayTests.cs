/*
 * Lets a role fight by itself through HangUpManager and sends it on walks with FindRoadTool.
 * Starting a walk stops the fighting, and starting to fight drops a waiting walk. Properties set
 * with ChangePlayer take a while to reach the role, hence the waits. CloseHangup at the end keeps
 * the static fighting state from reaching the next test.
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

/// <summary>A role that fights by itself drinks when it has to, and doesn't also walk somewhere by itself.</summary>
public sealed class AutoPlayTests : RoleFixture
{
    [Fact]
    public void The_last_wish_of_the_player_counts()
    {
        HangUpManager.SetHangUp();
        Assert.True(HangUpManager.Hangup);
        // Without a unit the walk can't start and remains as a timer, which the next SetHangUp has
        // to remove.
        FindRoadTool.FindPath("11", new Vector3(60, 0, 78), 2, null, null, 0, bTransfer: false);
        Assert.Equal((false, true), (HangUpManager.Hangup, IsAboutToWalk));
        HangUpManager.SetHangUp();
        Assert.Equal((true, false), (HangUpManager.Hangup, IsAboutToWalk));
        HangUpManager.CloseHangup();
    }

    /// <summary>Only a role that stands in the scene can drink.</summary>
    [Fact]
    public void Below_half_of_its_health_it_drinks()
    {
        Role.mDynamicUnit = new DynamicUnit(1);
        int potions = SkillControl.RemainingPotions;
        Assert.True(potions > 0, "a new role has potions");
        HangUpManager.SetHangUp();
        // Three fifths is above the limit and must cost no potion, while a third is below it. With
        // a maximum of 100 that means 60 and 33.
        ChangePlayer(static player => player.Set(ObjPropDefine.PropHP, player.MaxHP * 3 / 5));
        Wait(2);
        Assert.Equal(potions, SkillControl.RemainingPotions);

        ChangePlayer(static player => player.Set(ObjPropDefine.PropHP, player.MaxHP / 3));
        Wait(2);
        WaitUntil(() => SkillControl.RemainingPotions == potions - 1 && Role.mHp > Role.mMaxHP / 2);
        HangUpManager.CloseHangup();
    }

    /// <summary>He would walk off alone, while all others see him sit there.</summary>
    [Fact]
    public void Who_helps_to_guard_a_cart_stays_on_it()
    {
        const int Helps = (int)CGameObject.EscortWork.ESCORT_WORK_HELPER;
        Assert.True(Role.RoleJoyControl);
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.EscortWork, Helps);
            // The player's own id serves as the link here. Setting it back to zero later releases
            // the role, though its work stays that of a helper.
            player.Set(ObjPropDefine.PropLinkNpc, player.Id);
        });
        WaitUntil(() => !Role.RoleJoyControl);
        FindRoadTool.FindPath("11", new Vector3(60, 0, 78), 2, null, null, 0, bTransfer: false);
        Assert.False(IsAboutToWalk);

        ChangePlayer(static player => player.Set(ObjPropDefine.PropLinkNpc, ObjectID.zero));
        WaitUntil(() => Role.RoleJoyControl);
    }

    /// <summary>Its body is still to come.</summary>
    private static bool IsAboutToWalk => TimerManager.IsHaveTimer("FindRoadTimerKey");
}
