/*
 * Shows the windows of an escort on sample data. SampleEscort.Enter builds the role, its money,
 * items and team, and registers the answer to the request for carts. The stages for single windows
 * call it before they create their window, so that the data is there when the window opens.
 * EscortAttackStage instead opens the main window through its base class and then sends it a
 * server message.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Quests;
using Orrin.Client.Role.Stages;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>Sample data: the carts, and a team for an escort.</summary>
internal static class SampleEscort
{
    public static void Enter()
    {
        SampleRole.Enter();
        SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, "Copper", 0, 4200L);
        SampleServer.AddItem<PackageDataView>(0, ("Config", "Item2080001"), ("Amount", 3));
        // The last value of each tuple fills the column after 0L, so only the second member leads.
        // One name contains markup, which a window has to escape to show it as written.
        foreach (var (name, career, sex, leads) in ((string, int, int, int)[])[("Mo Chen", 1, 1, 0), ("Wei Lan", 3, 2, 1),
            ("<b>Odo</b> Marsh", 3, 1, 0), ("Sun Yue", 2, 2, 0)])
            SampleServer.AddRow(DataViewRecordNameDefine.TeamRecordName, name, name, 44, 1, career, sex, 90_000, 0L, leads, "", 11, "",
                900L, "", 1000L, 0, 0, 0, 1, 0f, 0f, 0, 0);
        // These rows cover the three members who don't lead.
        SampleServer.AddRow(DataViewRecordNameDefine.GroupEscortTeamRecordName, "Mo Chen", 1, 0);
        SampleServer.AddRow(DataViewRecordNameDefine.GroupEscortTeamRecordName, "<b>Odo</b> Marsh", 2, 2);
        SampleServer.AddRow(DataViewRecordNameDefine.GroupEscortTeamRecordName, "Sun Yue", 0, 1);
        // Has to be in place before EscortPanel opens, which asks for the carts in OnRole. The
        // handler in Escorts reads four numbers and then a list, here 5 entries with the ids 6 to
        // 10.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_REQ_ESCORT, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_ESCORT,
                S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_SELECT_ESCORT, 2, 3, 3, 3, 5, 6, 7, 8, 9, 10));
    }

    /// <summary>
    /// Needs Enter first, since it reads the role. The ratio is 1.2 and there are 6 coins, in the
    /// same argument order as in ShowEnd.
    /// </summary>
    public static List<PackDataViewBaseItem> Award => ObjectManager.mRole!.Get<Escorts>().AwardOf("escort_2_2", 1.2f, 6);
}

public sealed class EscortPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleEscort.Enter();
        UIManager.CreatePanel<EscortPanel>();
    }
}

public sealed class EscortLevelUpPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleEscort.Enter();
        // The frame stops on slot 2, and the text names the qualities 1 and 2.
        UIManager.CreatePanel<EscortLevelUpPanel>(static window => window.Draw(1, 2));
    }
}

public sealed class EscortAwardPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleEscort.Enter();
        UIManager.CreatePanel<EscortAwardPanel>(
            static window => window.Show(TaskAwardPanel.AwardType.escortSuccess, SampleEscort.Award, 2));
    }
}

public sealed class GroupEscortPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleEscort.Enter();
        // Cart 10 is the last id in the sample answer.
        UIManager.CreatePanel<GroupEscortPanel>(static window => window.ShowLeader(Escorts.Find(10)!));
    }
}

/// <summary>A member who is asked to come along.</summary>
public sealed class AskedToGuardStage : PanelStage
{
    protected override void Open()
    {
        SampleEscort.Enter();
        // Makes the same call as the message S2C_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM, but directly
        // and not through Interruptions.
        UIManager.CreatePanel<GroupEscortPanel>(static window => window.ShowMember());
    }
}

public sealed class GroupEscortRewardPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleEscort.Enter();
        // Four members and a share of 0.3, which S2C_ESCORT_SUB_MSG_SHOW_SUBMIT_ESCORT otherwise
        // delivers.
        UIManager.CreatePanel<GroupEscortRewardPanel>(static window => window.Show(Escorts.Find(10)!, 4, 0.3f));
    }
}

public sealed class AnswerPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleEscort.Enter();
        // The window is created in the callback, so it opens only when Init calls it.
        AnswerManager.Init(static () => UIManager.CreatePanel<AnswerPanel>(
            static window => window.SetAnswerInfo((int)Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_ESCORT, 101, 25)));
    }
}

public sealed class SpyPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleEscort.Enter();
        ObjectManager.mRole!.mDataObject!.SetPropInt(ObjPropDefine.SpyType, (int)TaskType.SubType.CRITERIA_TYPE_STEAL_INFO);
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_DETAIL_INFO_REQ, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, TASK_SERVER_SECOND.SERVER_QUEST_SUB_DETAIL_INFO,
                (int)TaskType.Type.QUEST_TYPE_SPY, 2, 5, 7, 20, 60, 3));
        UIManager.CreatePanel<SpyPanel>();
    }
}

/// <summary>Robbers have stopped the cart.</summary>
public sealed class EscortAttackStage : PlayerMainPanelStage
{
    protected override void Open()
    {
        // The main window has to exist first, so that it can react to the message.
        base.Open();
        // Read as kind 3, 90 seconds from 90_000 milliseconds, and a flag other than 1, so no
        // cutscene plays.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_ESCORT, S2C_Escort_Sub_Msg.S2C_ESCORT_SUB_MSG_EVENT_START, 3, 90_000, 0);
    }
}
