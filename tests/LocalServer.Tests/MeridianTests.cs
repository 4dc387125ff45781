/*
 * Checks that a random attribute of a stone raises the player's attack, by comparing the attack at
 * level 3 before and after.
 */
using Orrin.Data.Protocol;

namespace Orrin.LocalServer.Tests;

/// <summary>The stones in acupoints.</summary>
public sealed class MeridianTests : ServerFixture
{
    /// <summary>A random attribute with 11 points of attack.</summary>
    private const int AttackBonus = 1600011;

    [Fact]
    public void RandomAttributesOfStonesCount()
    {
        int attack = AttackAt(level: 3);
        Change(player => player.Container(DataViewRecordNameDefine.VIEWPORT_MERIDIAN_BOX)[1]!.Record("random_pak_rec").Add(AttackBonus, 0));
        // Leaves level 3, so that the last reading follows a real change of level.
        AttackAt(level: 2);
        Assert.Equal(attack + 11, AttackAt(level: 3));
    }

    private int AttackAt(int level)
    {
        Change(player => player.Set(ObjPropDefine.PropLevel, level));
        return Read(static player => player.Get(ObjPropDefine.PropMinAttack, 0));
    }
}
