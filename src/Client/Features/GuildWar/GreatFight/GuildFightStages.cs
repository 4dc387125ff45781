/*
 * Stages that show the great fight's panels with sample data in place of a server's. The panel
 * stages enter a sample guild and then open their window; GuildFightPanelStage registers its
 * answers before that, because the panel sends requests as soon as it has a role. GreatFightStage
 * works the other way round: it enters the fighting block first and then pushes messages with Say,
 * since the block only adds its listeners in Enter.
 */
using Orrin.Client.Features.Guild;
using Orrin.Client.MainView;
using Orrin.Client.Objects.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

/// <summary>A guild that arranges its groups. The player is its master.</summary>
public sealed class GuildFightPanelStage : PanelStage
{
    internal static void Answer()
    {
        // Values stand in the order in which GuildMatch.OnMainInfo reads them: state 2 with 280
        // seconds left, five numbers for GuildMatchData, 2 fights, 1 help and 96 for
        // ownIntegration.
        Answer(GVGActivityC2SMessage.GVGA_C2S_REQUEST_MAIN_INFO, GVGActivityS2CMessage.GVGA_S2C_MAIN_INFO_REPLY,
            2, 280, 12, 7, 4, 1, 1480, 2, 1, 96);
        // Starts with an empty lock holder, 2 open groups and a list of 4 members with their group
        // index; a list of 1 member without a group follows. One name contains markup, which shows
        // whether a panel escapes it.
        Answer(GVGActivityC2SMessage.GVGA_C2S_REQUEST_SIGNUP_INFO, GVGActivityS2CMessage.GVGA_S2C_SIGNUP_INFO_REPLY,
            SampleGuild.Wide(""), 2, 4, SampleGuild.Wide("Wei Lan"), 0, 1, 2, 1, 0, 46, 18_200, SampleGuild.Wide("Anwen"),
            0, 1, 2, 3, 1, 43, 16_700, SampleGuild.Wide("<b>Quill</b>"), 0, 2, 1, 2, 4, 34, 12_400, SampleGuild.Wide("Sera Wren"),
            1, 1, 2, 1, 2, 40, 15_300, 1, SampleGuild.Wide("Dunstan Pike"), 1, 1, 1, 4, 31, 10_950);
        // OnCallList compares the leading 3 with the message type and ignores the list if they
        // differ. The 2 is the number of candidates, each a name and seven numbers.
        Answer(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_LIST, GVGActivityS2CMessage.GVGA_S2C_CALL_LIST_REPLY,
            3, 2, SampleGuild.Wide("Ada Fairweather"), 2, 1, 2, 1, 41, 4, 9_800, SampleGuild.Wide("Doran Pike"), 1, 0, 1, 2, 40, 4, 8_100);
    }

    protected override void Open()
    {
        SampleGuild.Enter();
        Answer();
        GuildFightPanel.Show();
    }

    /// <summary>
    /// The reply type goes in front of the values, as the handlers are chosen by it and read only
    /// what comes after.
    /// </summary>
    private static void Answer(GVGActivityC2SMessage request, GVGActivityS2CMessage reply, params object[] values) =>
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_GVG_BATTLE, request,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_GVG_BATTLE, [reply, .. values]));
}

public sealed class GuildFightCallPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        UIManager.CreatePanel<GuildFightCallPanel>(static window => window.UpdateInfo());
    }
}

public sealed class GuildFightOverPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleGuild.Enter();
        UIManager.CreatePanel<GuildFightOverPanel>(static window => window.Show(34, 21, 1, "CapitalCopper:4000,Item3110001:4"));
    }
}

/// <summary>In the middle of the great fight, with two auras to choose from.</summary>
public class GreatFightStage : PlayerMainPanelStage
{
    protected override void Open()
    {
        Scene.GameSceneManager.sceneID = GameConfigManager.GetIntVal("CrossGuildSceneID");
        base.Open();
        var role = ObjectManager.mRole!;
        // Set before Enter, so the aura is already there when the block starts to observe the
        // property.
        SampleServer.Set(role, ObjPropDefine.PropGVGGloryAura, "aura_attack_1");
        PlayerMainPanel.Get<GuildFightingPanel>()!.Enter(role, MainMode.GuildFight);
        Say(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_COUNTDOWN, 1, 754);
        Say(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_CAMP, role.Camp, 34, 0, 21);
        Say(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_DATA_PLAYER, 6, 2);
        Say(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_BUILDING,
            Packed(2, 1, 0, 1), Packed(2, 3, 1, 1), Packed(2, 7, 0, 2), Packed(3, 13, 0, 1), Packed(3, 14, 0, 2));
        Say(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_BUFF, "buff_pine", 1 << 16, 0, "buff_moon", (2 << 16) | 1, 42);
        Say(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_AURA, "aura_defend_1", "aura_life_2");
        Say(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_MAP_CLICK, "BUILDING-7");
        Say(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_KILL,
            GVGKillPrompts.GVG_KILL_PROMPT_END, 1, 1, WideStr.Make("Sera Wren"), 1, 2, WideStr.Make("Rook"));
        Say(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_KILL,
            GVGKillPrompts.GVG_KILL_PROMPT_DESTORY, 1, 2, WideStr.Make("Quill"), 2, 1, WideStr.Make("border_south_gate"));
        Say(S2C_GVGLogic_SubMsg.S2C_GVGLOGIC_SUBMSG_TIPS_ADDSCORE, 20);
    }

    /// <summary>
    /// Puts four numbers into one, a byte each: 2, 3, 1, 1 becomes 0x02030101. A value above 255
    /// would spill into its neighbour.
    /// </summary>
    private static int Packed(int type, int id, int dead, int camp) => type << 24 | id << 16 | dead << 8 | camp;

    protected static void Say(S2C_GVGLogic_SubMsg message, params object[] values) =>
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_GVG_LOGIC, [message, .. values]);
}

/// <summary>The large map. A click on a building asks the server to mark it for the role's side, but this stage has no answer.</summary>
public sealed class GreatFightMapStage : GreatFightStage
{
    /// <summary>
    /// The fight has to be set up first, so that the map opens over a running battle.
    /// </summary>
    protected override void Open()
    {
        base.Open();
        UIManager.CreatePanel<MainView.Maps.MapPanel>();
    }
}
