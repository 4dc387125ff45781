using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tests.Util;
using Orrin.Data.Tables;
using static Orrin.Client.Objects.Stages.SampleServer;

namespace Orrin.Client.Tests.Objects;

/// <summary>The kinds of NPCs that show something of their own.</summary>
public sealed class NpcTests : ShownGround
{
    private readonly TestTable<NpcClientData> _npcs = new(
        new NpcClientTpl { ID = "worker", Script = "BattleNpc", NpcType = 260 },
        new NpcClientTpl { ID = "beggar", Script = "MonsterNpc", NpcType = 258, Resource = "Prefabs/Npc/farmer" },
        new NpcClientTpl { ID = "spy", Script = "SpyNpc", NpcType = 1 },
        new NpcClientTpl { ID = "herb", Script = "MonsterNpc", NpcType = 203, Resource = "Prefabs/Npc/hen" });

    public override void Dispose()
    {
        SampleRole.Leave();
        _npcs.Dispose();
        base.Dispose();
    }

    [Fact]
    public void AWorkerIsAtHisWorkWhenHeComesIntoView()
    {
        var worker = Show(Npc("BattleNpc", "worker", ("Resource", "11"), ("WorkState", 3)));
        Assert.Equal(IdleType.Offact3, worker.idleT);
        Set(worker, "WorkState", 9);
        Assert.Equal(IdleType.NormalIdle, worker.idleT);
    }

    [Fact]
    public void WhoKneelsStaysOnHisKnees()
    {
        var beggar = Show(Npc("MonsterNpc", "beggar"));
        Pass(6);
        Assert.True(beggar.IsPlayingAnimState("kneel"));
    }

    [Fact]
    public void ASpyWhoIsHurtEnoughShowsAnotherModel()
    {
        using var disguises = new TestTable<SpyNpcModelData>(new SpyNpcModel
        {
            ID = "spy",
            SpyDamageValues = [new() { Max = 9, ModelPath = "Prefabs/Npc/farmer" }, new() { Min = 10, Max = 99, ModelPath = "Prefabs/Npc/bandit" }],
        });
        var spy = Show(Npc("SpyNpc", "spy", ("SpyDamageValue", 0)));
        var disguise = spy.mFBX;
        Set(spy, "SpyDamageValue", 9);
        Assert.Same(disguise, spy.mFBX);
        Set(spy, "SpyDamageValue", 10);
        Settle();
        Pass(0.1);
        Assert.NotSame(disguise, spy.mFBX);
        Assert.Same(spy.mFBX, spy.mAnimator!.Node);
    }

    [Fact]
    public void WhatIsGatheredHidesForAMomentAndLeavesNoMark()
    {
        SampleRole.Enter().collectItem.Add("herb");
        CNpcObject[] herbs = [Show(Npc("MonsterNpc", "herb")), Show(Npc("MonsterNpc", "herb"))];
        Assert.NotNull(EffectControl.GetEffectObj("EModel_TaskItem"));
        Array.ForEach(herbs, herb => herb.OnCollectOver(hideModel: true));
        Assert.All(herbs, herb => Assert.False(herb.mFBX!.Active));
        Pass(2.5);
        Assert.All(herbs, herb => Assert.True(herb.mFBX!.Active));

        herbs[0].SetCollectEff();
        Remove(herbs[0]);
        Settle();
        Assert.Null(EffectControl.GetEffectObj("EModel_TaskItem"));
    }
}
