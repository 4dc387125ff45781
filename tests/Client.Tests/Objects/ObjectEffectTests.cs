using Orrin.Client.Combat;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Tests.Util;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Drawing.Effects;
using static Orrin.Client.Objects.Stages.SampleServer;

namespace Orrin.Client.Tests.Objects;

public sealed class ObjectEffectTests : SceneFixture
{
    [Theory]
    [InlineData("BuffDisplayID", "buff_pine", 1)]
    [InlineData("SoulCloth", "soul_cloth_1", 2)]
    [InlineData("SoulWeapon", "soul_weapon_1", 1)]
    public void AnEffectComesWithEachModelAndStaysWithNone(string property, string effect, int count)
    {
        var player = Show(AddPlayer((property, effect)));
        var model = player.mFBX!;
        Assert.Equal(count, EffectsOn(model));
        player.OnDestroyFBX();
        Assert.Equal(0, EffectsOn(model));
        Assert.Equal(count, EffectsOn(Show(player).mFBX!));

        // Taken back before it has come.
        foreach (string value in (string[])["", effect, ""])
            Set(player, property, value);
        FinishLoading();
        Assert.Equal(0, EffectsOn(player.mFBX!));
    }

    /// <summary>All together may only be so heavy, and nobody ends them.</summary>
    [Fact]
    public void SixtyFireworksOneAfterTheOtherAllShow()
    {
        const string fireworks = "EModel_Fireworks";
        var player = Show(AddPlayer());
        for (int i = 0; i < 60; i++)
        {
            EffectControl.PlayEffect(fireworks, player, -1, 1, 0, null);
            FinishLoading();
            Assert.True(EffectControl.GetEffectObj(fireworks) is { ActiveInTree: true }, $"number {i + 1}");
            for (int tenth = 0; tenth < 40; tenth++)
                World.Step(0.1);
        }
        Assert.Equal(0, EffectControl.miEffectWeight);
    }

    [Fact]
    public void TheMarkOfAGuildWarIsTheLastOneAskedFor()
    {
        using var effects = new TestTable<EffectsData>(
            new EffectInfo { strName = "GVG_SkillEffect1", strEffectPath = "Prefabs/Effect/Model/buff_pine", OffsetY = 1 },
            new EffectInfo { strName = "GVG_SkillEffect2", strEffectPath = "Prefabs/Effect/Model/buff_mist", OffsetY = 2 });
        var player = Show(AddPlayer(("GVG_SkillEffect", 0)));
        foreach (int number in (int[])[2, 1, 2])
            Set(player, "GVG_SkillEffect", number);
        FinishLoading();
        Assert.Equal((1, 2f), (EffectsOn(player.mVisualTrans!), EffectControl.GetEffectObj("GVG_SkillEffect2")!.LocalPosition.Y));
        player.mDynamicUnit!.Invisible();
        Assert.Equal(0, EffectsOn(player.mVisualTrans!));
    }

    [Fact]
    public void AnEffectIsAsLargeAsItsRowSays()
    {
        const string answer = "strike_down+SpecRpl", inTheWorld = "leaf_wheel+SpecRpl";
        EffectControl.PlayEffect(answer, Show(AddPlayer()), -1, 1, 0, null);
        EffectControl.PlayPosEffect(inTheWorld, default);
        FinishLoading();
        Assert.Equal(1.3f, EffectControl.GetEffectObj(answer)!.LocalScale.X);
        Assert.Equal(1.3f, EffectControl.GetEffectObj(inTheWorld)!.LocalScale.X);
    }

    [Fact]
    public void ABlowThatASoulAnswersIsHeard()
    {
        const int sound = 1;
        World.Sound.HasOutput = true;
        new Node("sounds").AddComponent<SoundControl>();
        var fighter = Show(AddPlayer(("PSAddEffect", 0b10)));
        PlayEffectContorl.OnPlayEffect(sound, PlayEffectContorl.GetEffectInfo("11101"), fighter, null);
        Assert.True(SoundControl.Isplaying(fighter.mVisualTrans, "skill_11101"));
    }

    [Fact]
    public void AMonsterWarnsWhileItLivesAndDoesNotFight()
    {
        var chief = Show(AddNpc("EliteNpc", "bandit_chief", ("IsFighting", 1), ("Dead", 0)));
        Assert.False(Warns(chief));
        Set(chief, "IsFighting", 0);
        Assert.True(Warns(chief));
        Set(chief, "Dead", 1);
        Assert.False(Warns(chief));
        Assert.False(Warns(Show(AddNpc("MonsterNpc", "bandit"))));

        static bool Warns(CGameObject monster) => monster.mVisualTrans!.GetComponentBelow<ParticleSystem>() != null;
    }

    private static int EffectsOn(Node node)
    {
        var found = new List<ParticleSystem>();
        node.GetComponentsBelow(found, includeInactive: true);
        return found.Count;
    }
}
