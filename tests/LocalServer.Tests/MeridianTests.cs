using Orrin.Data.Protocol;

namespace Orrin.LocalServer.Tests;

/// <summary>What the stones in the acupoints are good for.</summary>
public sealed class MeridianTests : ServerFixture
{
    /// <summary>Eleven points of attack.</summary>
    private const int Drawn = 1600011;

    [Fact]
    public void WhatAStoneHasByChanceStrengthensThePlayer()
    {
        int before = AttackAt(level: 3);
        Change(player => player.Container(DataViewRecordNameDefine.VIEWPORT_MERIDIAN_BOX)[1]!.Record("random_pak_rec").Add(Drawn, 0));
        AttackAt(level: 2);
        Assert.Equal(before + 11, AttackAt(level: 3));
    }

    private int AttackAt(int level)
    {
        Change(player => player.Set(ObjPropDefine.PropLevel, level));
        return Read(static player => player.Get(ObjPropDefine.PropMinAttack, 0));
    }
}
