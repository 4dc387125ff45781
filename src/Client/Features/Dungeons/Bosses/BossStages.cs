/*
 * Opens the boss windows and the main window's boss modes with sample data. The panel stages enter
 * a sample role and then create a window, send a server message through SampleServer, or do both;
 * the two main window stages build on the base stage instead. The values sent must keep the order
 * and types in which the handlers in WorldBosses read them, so a change to a message there needs
 * the same change here.
 */
using Orrin.Client.MainView;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Dungeons;

public sealed class BossPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        // One entry follows the count: scene 3005, the killer's name and state 0. It is sent
        // before the window is created, so the boss can already be known when it opens.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_BOSS_ACTIVE, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_BASE_INFO,
            1, 3005, WideStr.Make("Sera Wren"), 0);
        UIManager.CreatePanel<BossPanel>();
    }
}

public sealed class BossSoloPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<BossSoloPanel>(true, TemplateManager.GetTemplateData<BossClientData>()!.Find("beast_tiger"));
        // WorldBosses raises nothing for this message, as it only reacts to sub-message 2 of this
        // callback.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO, 1, 1, "beast_tiger", 95L, 0);
    }
}

public sealed class BossPopPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<BossPopPanel>(static window => window.RequestBoss("old_boar"));
        FinishLoading();
        // WorldBosses passes these values on without storing them, so the window has to exist
        // before they are sent.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO, 2, "old_boar", 2);
    }
}

public sealed class WorldBossSettlementPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        // No window is created here, because the handler in WorldBosses opens it with rank 2 and
        // damage 48,200.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_BOSS_ACTIVE, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_ACTOR_AWARD, 2, 48_200,
            "CapitalCopper:4000,Item2010001:12,Jewel20201:2");
    }
}

/// <summary>The main window in the world boss's scene, with one of the elites dead.</summary>
public sealed class WorldBossStage : PlayerMainPanelStage
{
    protected override void Open()
    {
        base.Open();
        Say(SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_BASE_INFO, 1, 3005, WideStr.Make(""), 0);
        // A list of one id, 3, which sets monsterState[2] to false.
        Say(SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_LIVE_ELITE_NPC, 1, 3);
        Panel.EnterMode(ObjectManager.mRole!, MainMode.WorldBoss);
        // Three entries of rank, name, damage and nation follow the count.
        Say(SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_HURT_RANK, 3, 1, WideStr.Make("Sera Wren"), 52_000, 1, 2, WideStr.Make("Wei Lan"),
            48_200, 1, 3, WideStr.Make("Quill"), 30_100, 2);
        Say(SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_SELF_HURT_INFO, 2, 48_200);

        static void Say(SC_WORLD_BOSS_MSG subMessage, params object[] values) =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_BOSS_ACTIVE, [subMessage, .. values]);
    }
}

/// <summary>The main window in the sparring courts.</summary>
public sealed class SparringCourtsStage : PlayerMainPanelStage
{
    protected override void Open()
    {
        base.Open();
        // The first boss comes before the count, with an int as its state; the two after the count
        // have long states, of which 48 starts a countdown.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_PRACTICE_SCENE, SC_PracticeSecret.SC_PRACTICE_SCENE_BOSS_INFO, "practice_1", 0, 2,
            "practice_2", 48L, "practice_3", 0L);
    }
}
