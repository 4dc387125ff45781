/*
 * Opens the night city panels and the main window's night city mode on sample data.
 * SampleFlags.Enter makes a role with a guild and registers prepared answers to the two flag
 * requests, which the panels send as they open. Each stage must therefore prepare its data before
 * it creates its panel or enters the mode.
 */
using Orrin.Client.Features.Guild;
using Orrin.Client.MainView;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

/// <summary>A sample guild with a damaged flag in the night city, and three boxes.</summary>
internal static class SampleFlags
{
    public static CRoleObject Enter(int position = 0)
    {
        CRoleObject role = SampleGuild.Enter(position);
        // The level is set as a property and as the field mLevel. The panels read the field when
        // they pick a city or check a level.
        SampleServer.Set(role, ObjPropDefine.PropLevel, 32);
        role.mLevel = 32;
        Answer(role);
        return role;
    }

    /// <summary>
    /// Only registers the answers; nothing is sent until a panel asks.
    /// </summary>
    public static void Answer(CRoleObject role)
    {
        Answer(GuildFlagC2SMsg.GF_C2S_MSG_QUERY_GUILD_FLAG, GuildFlagS2CMsg.GF_S2C_MSG_REV_GUILD_FLAG,
            3, 2, 2, 0, 0, 50_000L, 31_000L, 412, 0, 1, 245, 1L, 1L, 0);
        // The first owner is the role's own guild and the others are foreign, so the map shows
        // both kinds of marks.
        Answer(GuildFlagC2SMsg.GF_C2S_MSG_QUERY_SCENE_FLAG, GuildFlagS2CMsg.GF_S2C_MSG_REV_SCENE_FLAG,
            3, 2, SampleGuild.Wide(role.GuildName), 0, 3, SampleGuild.Wide("River Guard"), 0, 5, SampleGuild.Wide("Cloud Ferry"), 1);
    }

    /// <summary>
    /// The reply's number goes first in the message, followed by the values in the given order.
    /// </summary>
    private static void Answer(GuildFlagC2SMsg request, GuildFlagS2CMsg reply, params object[] values) =>
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_GUILD_FLAG, request,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_FLAG, [reply, .. values]));
}

public sealed class NightCitySelectPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleFlags.Enter();
        UIManager.CreatePanel<NightCitySelectPanel>();
    }
}

/// <summary>
/// Position 3 makes the role an ordinary member, so a missing flag offers to ask the master instead
/// of planting it.
/// </summary>
public sealed class NightCityTransformPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleFlags.Enter(position: 3);
        UIManager.CreatePanel<NightCityTransformPanel>();
    }
}

/// <summary>
/// Puts five pieces of one item into the bag and answers the request for the quest count, so that
/// the list and the progress have something to show.
/// </summary>
public sealed class NightCitySelectItemPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleFlags.Enter();
        SampleServer.AddItem<Character.PackageDataView>(0, ("Config", "Item8020011"), ("Amount", 5));
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_DETAIL_INFO_REQ, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, TASK_SERVER_SECOND.SERVER_QUEST_SUB_DETAIL_INFO,
                TaskType.Type.QUEST_TYPE_RECOVER, 2, 5));
        UIManager.CreatePanel<NightCitySelectItemPanel>();
    }
}

/// <summary>The main window in the night city, seen by a member whose guild has one flag there.</summary>
public sealed class NightHuntStage : PlayerMainPanelStage
{
    protected override void Open()
    {
        // Set before the base stage opens the window, so that it already opens in this scene.
        GameSceneManager.sceneID = 1010;
        base.Open();
        var role = ObjectManager.mRole!;
        // Name and position are set as properties and as fields, because the block observes the
        // properties while IsMaster reads the field.
        SampleServer.Set(role, ObjPropDefine.PropGuildName, "Nine Lanterns");
        SampleServer.Set(role, ObjPropDefine.PropGuildPosition, 3);
        (role.mstrGuildName, role.miGuildPosition) = ("Nine Lanterns", 3);
        SampleFlags.Answer(role);
        // Both records must exist before EnterMode, as the block draws the loot on entry.
        SampleServer.AddRow(DataViewRecordNameDefine.DropLimit, 0, 84);
        SampleServer.AddRow(DataViewRecordNameDefine.DcDropData, 0, 36_300, 6_050, 12_096, 2_016);
        Panel.EnterMode(role, MainMode.NightCity);
    }
}
