/*
 * Opens the guild's evening windows with sample data, so each can be seen without a real guild.
 * Each stage first enters the sample guild, then registers the answers its window will ask for, if
 * any, and creates the window last. Some windows get their data directly through a call in the
 * creation callback instead.
 */
using Orrin.Client.Objects.Stages;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Guild;

public sealed class GuildDrinkPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        UIManager.CreatePanel<GuildDrinkPanel>();
    }
}

public sealed class GuildDancerPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        UIManager.CreatePanel<GuildDancerPanel>();
    }
}

/// <summary>
/// The answer is registered before the window is created, because the window asks for the boss
/// state as soon as it has its role. One fight is marked as used, so the text shows one less than
/// the maximum.
/// </summary>
public sealed class GuildBossPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleServer.Set(SampleGuild.Enter(), ObjPropDefine.GuildBossTimes, 1);
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_GUILD_BOSS, CS_GUILD_BOSS.CS_GUILD_BOSS_STATE,
            static _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BOSS, SC_GUILD_BOSS.SC_GUILD_BOSS_STATE, 2, 64, 3));
        UIManager.CreatePanel<GuildBossPanel>();
    }
}

/// <summary>
/// No server answer is needed, as the result is passed in. Grade 3 selects the text
/// GuildBossStep_3, and the award string holds three items, separated by commas, each with its
/// amount.
/// </summary>
public sealed class GuildBossOverPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        UIManager.CreatePanel<GuildBossOverPanel>(
            static window => window.OnShowGuildBossResult(18_240, 3, "CapitalCopper:1600,Item2010001:4,Item2020003:1"));
    }
}

public sealed class GuildTeachPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        // Registered before the window is created, so that its request for the list finds an
        // answer.
        SampleGuild.Answer(CSGuildMsg.CS_GUILD_TEACH_LIST, SCGuildMsg.SC_GUILD_TEACH_LIST,
            2, "1", SampleGuild.Wide("Sera Wren"), 2, 2, 44, 18_100, "2", SampleGuild.Wide("<b>Anwen</b>"), 2, 1, 41, 16_700, 1, "3",
            SampleGuild.Wide("Quill"), 1, 3, 9, 900);
        UIManager.CreatePanel<GuildTeachPanel>();
    }
}

/// <summary>
/// Adds one request of either kind. Both end at the same moment, counted from the window's own
/// clock, so they run out together.
/// </summary>
public sealed class GuildTeachRequestsStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        UIManager.CreatePanel<GuildTeachPanel>(static window =>
        {
            double end = window.World.Clock.RealTime + GuildTeaching.RequestSeconds;
            window.AddInviteItem("Sera Wren", GuildBeTeachType.BeGet, end);
            window.AddInviteItem("Quill", GuildBeTeachType.BeSend, end);
        });
    }
}

/// <summary>
/// Shows the waiting state for two members who differ in sex, job and level.
/// </summary>
public sealed class GuildTeachInvitePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        UIManager.CreatePanel<GuildTeachInvitePanel>(static window =>
            window.Wait(new() { name = "Sera Wren", sex = 2, job = 2, level = 44 }, new() { name = "Quill", sex = 1, job = 3, level = 9 }));
    }
}

/// <summary>A member offers the player a lesson.</summary>
public sealed class GuildTeachQuestionStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        UIManager.CreatePanel<GuildTeachInvitePanel>(static window => window.Invite("Sera Wren", GuildBeTeachType.BeGet));
    }
}
