/*
 * Checks that effects appear on the right object, in the right number and at the right scale, and
 * that they go away again. Some tests set a property and let the object start its own effect,
 * others call EffectControl, PlayEffectContorl or CustomSelection directly. Effects load later
 * than they are requested, so many tests change their mind before FinishLoading, to catch effects
 * that arrive when they are no longer wanted. The results are read as particle systems below a
 * node or by the effect's name.
 */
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
    /// <summary>
    /// The last value is the number of particle systems, not of effects: the soul cloth alone has
    /// two.
    /// </summary>
    [Theory]
    [InlineData("BuffDisplayID", "buff_pine", 1)]
    [InlineData("SoulCloth", "soul_cloth_1", 2)]
    [InlineData("SoulWeapon", "soul_weapon_1", 1)]
    public void EffectsFollowTheCurrentModel(string property, string effect, int count)
    {
        var player = Show(AddPlayer((property, effect)));
        var model = player.mFBX!;
        Assert.Equal(count, CountEffects(model));
        // The property keeps its value while the model is gone, so the effects must leave the old
        // model and return with the next one.
        player.OnDestroyFBX();
        Assert.Equal(0, CountEffects(model));
        Assert.Equal(count, CountEffects(Show(player).mFBX!));

        // Set and removed within one frame.
        foreach (string value in (string[])["", effect, ""])
            Set(player, property, value);
        FinishLoading();
        // The last value set was empty, so a load begun for the middle value must not leave its
        // effect on the model.
        Assert.Equal(0, CountEffects(player.mFBX!));
    }

    /// <summary>Each must end by itself, because the total weight of all effects is limited.</summary>
    [Fact]
    public void SixtyFireworksInARowAreAllShown()
    {
        const string fireworks = "EModel_Fireworks";
        var player = Show(AddPlayer());
        for (int i = 0; i < 60; i++)
        {
            EffectControl.PlayEffect(fireworks, player, -1, 1, 0, null);
            FinishLoading();
            Assert.True(EffectControl.GetEffectObj(fireworks) is { ActiveInTree: true }, $"number {i + 1}");
            // Forty steps of 0.1 make four seconds, in which the fireworks must end. If they kept
            // their weight, later rounds would reach the limit and show nothing.
            for (int step = 0; step < 40; step++)
                World.Step(0.1);
        }
        // Weight that is left here would be taken from all later effects.
        Assert.Equal(0, EffectControl.miEffectWeight);
    }

    [Fact]
    public void OnlyTheLatestGuildWarEffectIsShown()
    {
        // The number in the property completes the row's name, so 2 selects GVG_SkillEffect2. The
        // offsets differ to show which row was used.
        using var effects = new TestTable<EffectsData>(
            new EffectInfo { strName = "GVG_SkillEffect1", strEffectPath = "Prefabs/Effect/Model/buff_pine", OffsetY = 1 },
            new EffectInfo { strName = "GVG_SkillEffect2", strEffectPath = "Prefabs/Effect/Model/buff_mist", OffsetY = 2 });
        var player = Show(AddPlayer(("GVG_SkillEffect", 0)));
        foreach (int number in (int[])[2, 1, 2])
            Set(player, "GVG_SkillEffect", number);
        FinishLoading();
        // Three changes came before any load finished, yet one effect may remain, at the height 2
        // of the latest row.
        Assert.Equal((1, 2f), (CountEffects(player.mVisualTrans!), EffectControl.GetEffectObj("GVG_SkillEffect2")!.LocalPosition.Y));
        player.mDynamicUnit!.Invisible();
        Assert.Equal(0, CountEffects(player.mVisualTrans!));
    }

    [Fact]
    public void EffectsAreScaledByTheirRow()
    {
        // One effect is played on an object and the other at a position. Both ways must apply the
        // scale of 1.3.
        const string objectEffect = "strike_down+SpecRpl", worldEffect = "leaf_wheel+SpecRpl";
        EffectControl.PlayEffect(objectEffect, Show(AddPlayer()), -1, 1, 0, null);
        EffectControl.PlayPosEffect(worldEffect, default);
        FinishLoading();
        Assert.Equal(1.3f, EffectControl.GetEffectObj(objectEffect)!.LocalScale.X);
        Assert.Equal(1.3f, EffectControl.GetEffectObj(worldEffect)!.LocalScale.X);
    }

    [Fact]
    public void AttacksWithASoulEffectAreAudible()
    {
        const int soundStep = 1;
        // The sound system needs an output and a SoundControl in the scene before the attack is
        // played.
        World.Sound.HasOutput = true;
        new Node("sounds").AddComponent<SoundControl>();
        // The value 0b10 sets the second bit alone, which gives the fighter a soul effect.
        var fighter = Show(AddPlayer(("PSAddEffect", 0b10)));
        PlayEffectContorl.OnPlayEffect(soundStep, PlayEffectContorl.GetEffectInfo("11101"), fighter, null);
        Assert.True(SoundControl.Isplaying(fighter.mVisualTrans, "skill_11101"));
    }

    [Fact]
    public void AnObjectSelectedAgainWhileItsMarkLoadsHasOneMark()
    {
        CPlayerObject first = Show(AddPlayer()), second = Show(AddPlayer());
        // No load finishes in between, so the first player's mark is requested twice. A duplicate
        // would outlive Clear and be found by the last lookup.
        foreach (var selected in (CPlayerObject[])[first, second, first])
            CustomSelection.ChanageSelect(selected);
        string mark = CustomSelection.GetEffectStr(first);
        FinishLoading();
        Assert.NotNull(EffectControl.GetEffectObj(mark));
        CustomSelection.Clear();
        Assert.Null(EffectControl.GetEffectObj(mark));
    }

    [Fact]
    public void AChangeOfShapeShowsItsEffect()
    {
        // The shape must change on a shown player, from 0 to 1, to set off the effect.
        Set(Show(AddPlayer(("ChangeSkin", 0))), "ChangeSkin", 1);
        FinishLoading();
        Assert.True(EffectControl.GetEffectObj("EModel_ChangeRole") is { ActiveInTree: true });
    }

    [Fact]
    public void EliteMonstersShowAWarningOutsideFights()
    {
        var chief = Show(AddNpc("EliteNpc", "bandit_chief", ("IsFighting", 1), ("Dead", 0)));
        Assert.False(ShowsWarning(chief));
        Set(chief, "IsFighting", 0);
        Assert.True(ShowsWarning(chief));
        Set(chief, "Dead", 1);
        Assert.False(ShowsWarning(chief));
        Assert.False(ShowsWarning(Show(AddNpc("MonsterNpc", "bandit"))));

        // Takes any particle system below the object for the warning. The plain bandit at the end
        // shows that a monster has none without it.
        static bool ShowsWarning(CGameObject monster) => monster.mVisualTrans!.GetComponentBelow<ParticleSystem>() != null;
    }

    /// <summary>
    /// Counts inactive particle systems too, so an effect that was merely hidden and not removed
    /// still makes a test fail.
    /// </summary>
    private static int CountEffects(Node node)
    {
        var found = new List<ParticleSystem>();
        node.GetComponentsBelow(found, includeInactive: true);
        return found.Count;
    }
}
