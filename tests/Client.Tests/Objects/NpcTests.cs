/*
 * Checks how NPCs look and react when the server adds them, changes their properties or removes
 * them. AddNpc names a row of _npcs by its ID, Show brings up the model, and Set then changes one
 * property as the server would. Effects and models load later, so a test calls FinishLoading
 * before it looks for them, and Advance where timers or animations must run. Tests that depend on
 * the player's own role enter it through SampleRole before they show the NPC.
 */
using Orrin.Client.Features.Guild;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Role.Stages;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Util;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;
using static Orrin.Client.Objects.Stages.SampleServer;
using GameScene = Orrin.Client.Scene.GameScene;

namespace Orrin.Client.Tests.Objects;

public sealed class NpcTests : SceneFixture
{
    /// <summary>
    /// The rows differ in Script and NpcType, which select the behaviour under test. Rows without a
    /// Resource need one from the test's properties or, for the spy, from its damage table.
    /// </summary>
    private readonly TestTable<NpcClientData> _npcs = new(
        new NpcClientTpl { ID = "worker", Script = "BattleNpc", NpcType = 260 },
        new NpcClientTpl { ID = "beggar", Script = "MonsterNpc", NpcType = 258, Resource = "Prefabs/Npc/farmer" },
        new NpcClientTpl { ID = "trap", Script = "TrapNpc", NpcType = 1 },
        new NpcClientTpl { ID = "bomb", Script = "MonsterNpc", NpcType = 123, Resource = "Prefabs/Npc/hen" },
        new NpcClientTpl { ID = "altar", Script = "FrontierAltarBoss", NpcType = 3, Resource = "Prefabs/Npc/hen" },
        new NpcClientTpl { ID = "npc0003011", Script = "CommonNpc", NpcType = 5, Resource = "Prefabs/Npc/farmer" },
        new NpcClientTpl { ID = "spy", Script = "SpyNpc", NpcType = 1 },
        new NpcClientTpl { ID = "herb", Script = "MonsterNpc", NpcType = 203, Resource = "Prefabs/Npc/hen" });

    public override void Dispose()
    {
        // Runs after tests that never entered a role too. The role and the table rows go before
        // the base class takes down the scene.
        SampleRole.Leave();
        _npcs.Dispose();
        base.Dispose();
    }

    [Fact]
    public void WorkersAppearWorking()
    {
        // The worker's row has no model, so the Resource property supplies it. State 3 is set
        // before the model exists and must still give the pose Offact3, while 9 gives the normal
        // idle.
        var worker = Show(AddNpc("BattleNpc", "worker", ("Resource", "11"), ("WorkState", 3)));
        Assert.Equal(IdleType.Offact3, worker.idleT);
        Set(worker, "WorkState", 9);
        Assert.Equal(IdleType.NormalIdle, worker.idleT);
    }

    /// <summary>The player's sentences name no speaker. A partner, who has no name either, must not appear for them.</summary>
    [Fact]
    public void DialoguesOnlyShowThoseWhoTakePart()
    {
        SampleRole.Enter();
        // The dialogue needs the scene's camera, which is set by reflection to the one tagged
        // MainCamera before the panel is created.
        typeof(GameScene).GetProperty(nameof(GameScene.mainCamera))!
            .SetValue(GameScene.mainScene, World.FindByTag("MainCamera")!.GetComponent<Camera>());
        CNpcObject speaker = Show(AddNpc("CommonNpc", "npc0003011")), partner = Show(AddNpc("MonsterNpc", "beggar"));
        UIManager.CreatePanel<TaskDialoguePanel>(window => window.Play(new() { talkId = "task_101_talk", npcId = speaker.mConfig }));
        FinishLoading();
        // Both models are visible in the scene, but just the speaker's may move to the dialogue
        // layer.
        Assert.Equal((true, false),
            (speaker.mFBX!.Layer == GameLayer.Layer_Dialogue, partner.mFBX!.Layer == GameLayer.Layer_Dialogue));
    }

    [Fact]
    public void KneelingNpcsKeepKneeling()
    {
        var beggar = Show(AddNpc("MonsterNpc", "beggar"));
        // Six seconds leave time for another idle animation to replace the kneeling, which must
        // not happen.
        Advance(6);
        Assert.True(beggar.IsPlayingAnimState("kneel"));
    }

    [Fact]
    public void SpiesChangeTheirModelWithTheirDamage()
    {
        // The bounds are inclusive: damage 0 to 9 shows the farmer and 10 to 99 the bandit. Hence
        // 9 must keep the very same model node, and 10 must replace it.
        using var disguises = new TestTable<SpyNpcModelData>(new SpyNpcModel
        {
            ID = "spy",
            SpyDamageValues = [new() { Max = 9, ModelPath = "Prefabs/Npc/farmer" },
                new() { Min = 10, Max = 99, ModelPath = "Prefabs/Npc/bandit" }],
        });
        var spy = Show(AddNpc("SpyNpc", "spy", ("SpyDamageValue", 0)));
        var disguise = spy.mFBX;
        Set(spy, "SpyDamageValue", 9);
        Assert.Same(disguise, spy.mFBX);
        Set(spy, "SpyDamageValue", 10);
        FinishLoading();
        Advance(0.1);
        Assert.NotSame(disguise, spy.mFBX);
        // The animator must move to the new model too, or it would go on driving the old one.
        Assert.Same(spy.mFBX, spy.mAnimator!.Node);
    }

    [Fact]
    public void TrapsAppearOnceTheirOwnerIsKnown()
    {
        // The zero Master means that the owner is still unknown, so even Show yields no model. The
        // model can load once Master names a player.
        var trap = Show(AddNpc("TrapNpc", "trap", ("Resource", "Prefabs/Npc/hen"), ("Master", ObjectID.zero)));
        Assert.Null(trap.mFBX);
        Set(trap, "Master", IdOf(AddPlayer()));
        Assert.True(Show(trap).mFBX.OrNull()?.ActiveInTree);
    }

    [Fact]
    public void TheSlowMotionOfAnExplosionEndsWithoutTheBomb()
    {
        var bomb = Show(AddNpc("MonsterNpc", "bomb", ("Dead", 0), ("NpcDeadTime", 1)));
        // The change of Dead from 0 to 1 sets off the explosion, which slows the game's clock to
        // 0.3 of real time.
        Set(bomb, "Dead", 1);
        FinishLoading();
        Assert.NotNull(EffectControl.GetEffectObj("EModel_Boom01"));
        Assert.Equal(0.3f, World.Clock.FrameTime / World.Clock.RealFrameTime, 0.001);
        // With the bomb removed and the timers cleared, neither can restore the speed any more.
        // The slow motion has to end without them within 2.5 seconds.
        Remove(bomb);
        TimerManager.ClearTimer();
        Advance(2.5);
        Assert.Equal(World.Clock.RealFrameTime, World.Clock.FrameTime);
    }

    [Fact]
    public void BombsThatAppearExplodedDoNotExplodeAgain()
    {
        // Dead is 1 from the start, so there is no change from 0 to 1, and neither the effect nor
        // the slow motion may start.
        Show(AddNpc("MonsterNpc", "bomb", ("Dead", 1), ("NpcDeadTime", 1)));
        FinishLoading();
        Assert.Null(EffectControl.GetEffectObj("EModel_Boom01"));
        Assert.Equal(World.Clock.RealFrameTime, World.Clock.FrameTime);
    }

    [Fact]
    public void AFlagShowsTheNationThatHoldsIt()
    {
        SampleRole.Enter();
        var flag = Show(AddNpc("FrontierAltarBoss", "altar", ("Nation", 0)));
        // The index is the nation's number: 0 is bai, 1 is hong and 2 is lan. The nodes are added
        // to the loaded model, where the flag looks them up by name.
        Node[] cloths = [new("Zhanqi_bai", flag.mFBX), new("Zhanqi_hong", flag.mFBX), new("Zhanqi_lan", flag.mFBX)];
        // The flag starts at nation 0, so this order makes each step a real change, including the
        // one back to 0. Assert.Single also fails if an earlier cloth stays active.
        foreach (int nation in (int[])[1, 2, 0])
        {
            Set(flag, "Nation", nation);
            Assert.Same(cloths[nation], Assert.Single(cloths, cloth => cloth.Active));
        }
    }

    [Fact]
    public void TheHostOfAGuildFeastShowsItsBonus()
    {
        // The feast has level 2 and two players, which just meets the NeedNumber of this row.
        using var levels = new TestTable<GuildDineLevelData>(new GuildDineLevelTpl { ID = 2, NeedNumber = 2, DineAddProp = 15 });
        var role = SampleRole.Enter();
        var host = AddNpc("CommonNpc", "npc0003011");
        (role.Get<GuildLife>().curDrinkNpcUid, role.Get<GuildLife>().curDrinkLevel, role.Get<GuildLife>().curDrinkPlayerCount) =
            (host.mstrIdent, 2, 2);
        // The feast is known before the host appears, so the bonus and the effect must come with
        // its model and not wait for a later change.
        Show(host);
        Assert.True(UIManager.GetPanelScript<PlayerHeadPanel>()!.heroInfos[host.mstrIdent].Node.FindChild("GuildDrinkBuff")!.ActiveInTree);
        Assert.NotNull(EffectControl.GetEffectObjByEffectName(host, GameConfigManager.GetStrVal("GuildDineEffect1")));
    }

    [Fact]
    public void TheServerCanLightFireworksAtAnObject()
    {
        SampleRole.Enter();
        var beggar = Show(AddNpc("MonsterNpc", "beggar"));
        var message = new MessageServerCustom { Cmd = CallbackDefine.SERVER_CUSTOMMSG_EFFECT };
        // The order of the arguments matters: first the object, then the effect's name. Here
        // "yanhua" leads to EModel_Fireworks.
        message.Args.AddObject(IdOf(beggar));
        message.Args.AddString("yanhua");
        ((GameCore)Instance.Get<Game>()!.GetCore()).OnMessage((int)EmNetId.EM_NET_MAIN, (int)GlobalServerMsg.SERVER_CUSTOM, message);
        FinishLoading();
        Assert.NotNull(EffectControl.GetEffectObjByEffectName(beggar, "EModel_Fireworks"));
    }

    [Fact]
    public void GatheredObjectsHideBrieflyAndLeaveNoEffect()
    {
        // The quest log asks for the config ID "herb", so herbs that appear afterwards get the
        // quest item effect.
        SampleRole.Enter().Get<QuestLog>().collectItem.Add("herb");
        CNpcObject[] herbs = [Show(AddNpc("MonsterNpc", "herb")), Show(AddNpc("MonsterNpc", "herb"))];
        Assert.NotNull(EffectControl.GetEffectObj("EModel_TaskItem"));
        Array.ForEach(herbs, herb => herb.OnCollectOver(hideModel: true));
        Assert.All(herbs, herb => Assert.False(herb.mFBX!.Active));
        Advance(2.5);
        Assert.All(herbs, herb => Assert.True(herb.mFBX!.Active));

        // The herb is removed while its new effect may still be loading, so a late arrival must be
        // dropped. The lookup goes by name alone, so null also shows that the second herb kept no
        // effect after it was gathered.
        herbs[0].SetCollectEff();
        Remove(herbs[0]);
        FinishLoading();
        Assert.Null(EffectControl.GetEffectObj("EModel_TaskItem"));
    }
}
