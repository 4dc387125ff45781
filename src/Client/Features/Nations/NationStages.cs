/*
 * Opens the nation windows on sample data, with SampleServer answering in place of a real server.
 * Every stage calls SampleNation.Enter before it creates its window, because Enter provides the
 * role, its office and the answers to the requests that follow. Those answers must list their
 * values in the order in which the handlers of Officials read them, since the messages carry no
 * field names. The stages differ in the player's office, the state of the election and the window
 * they open, and some pass arguments to the window or send a request themselves.
 */
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.SCNationOfficialMsg;

namespace Orrin.Client.Features.Nations;

/// <summary>Sample data for a nation.</summary>
internal static class SampleNation
{
    /// <summary>
    /// The position in the array plus one is the office, so the empty first name leaves office 1
    /// vacant and Wei Lan, at index 4, holds office 5, the king's. The markup in the third name
    /// shows whether a window escapes names.
    /// </summary>
    private static readonly (string Name, int Career, int Sex)[] s_officials =
        [("", 0, 0), ("Tamsin Vale", 3, 2), ("<b>Odo</b> Marsh", 3, 1), ("Ivy Sorrel", 2, 2), ("Wei Lan", 3, 2)];

    /// <param name="post">The player's office. 5 is the king's.</param>
    public static CRoleObject Enter(int post = 0, ENationOfficialState state = ENationOfficialState.NATION_OFFICIAL_idl)
    {
        // The role has to exist before its office can be set and before the messages below can
        // reach its features.
        CRoleObject role = SampleRole.Enter();
        role.mOfficial = (ENationOfficialType)post;
        SampleServer.AddRow(DataViewRecordNameDefine.TaskRecordId, 701, 1, "13", "20", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", "");
        SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, "CapitalGold", 1, 340L);
        SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, "CapitalCampvalue", 8, 1240L);
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMSG_NATION, C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_VALUE, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_NATION,
                S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_VALUE, 2, 1, 56.4f, 2, 43.6f));
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMSG_NATION, C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_SELECT, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_NATION,
                S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_SELECT, 2, 1, 1, 47.5f, 2, 1, 52.5f));
        // After the message id come one value that the reader skips, the notice and its cooldown,
        // then four values per office: number, name, appearance and cooldown. Tamsin Vale at index
        // 1 becomes 2, her name, "sex=2,job=3,weapon=,…" and 0. Numbers that are read as long need
        // the L suffix here.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_POSITION_LIST, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, [S2C_Battle_Sub_Msg.MSG2_SC_GUILD_NATION_POSITION_LIST, 0,
                WideStr.Make("Border on Wednesday evening. Bring torches, and leave your quarrels at home."), 0L,
                .. s_officials.SelectMany(static (official, index) => (object[])[index + 1, WideStr.Make(official.Name),
                    $"sex={official.Sex},job={official.Career},weapon=,cloth=,weaponEffect=,clothEffect=", 0L])]));
        // Pairs of office and rights. 8 is the third right alone, 12 is 4 + 8 and so the second
        // and third, and 14 is 2 + 4 + 8, the first three.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE,
            CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_GET_AUTHORITY, static _ =>
                Say(SC_NATION_OFFICIAL_MODULE_GET_AUTHORITY, 1, 8L, 2, 8L, 3, 12L, 4, 14L, 5, 14L));
        // Pairs of activity id and result: activity 1 has the result 0 and activity 2 the result
        // 4.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE,
            CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_QUERY_ACTIVITY, static _ =>
                Say(SC_NATION_OFFICIAL_MODULE_LIST_ACTIVITY, 1, 0, 2, 4));
        // The leading 1, 1 mean one part in total and this is part 1, so the list is complete at
        // once. The 4 is the number of candidates, each with rank, name, votes, guild and two
        // values that the reader skips. Odo Marsh has no guild and Quill no votes.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE,
            CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_lookup_apply, static _ =>
                Say(SC_NATION_OFFICIAL_MODULE_apply_info, 1, 1, 4, 1, WideStr.Make("Ivy Sorrel"), 9, WideStr.Make("River Guard"),
                    0, 0, 2, WideStr.Make("<b>Odo</b> Marsh"), 6, WideStr.Make(""), 0, 0, 3, WideStr.Make("Wei Lan"), 5,
                    WideStr.Make("Nine Lanterns"), 0, 0, 4, WideStr.Make("Quill"), 0, WideStr.Make("Nine Lanterns"), 0, 0));
        // The first value is 1, so the player may apply; the second is 0, so the player has not
        // applied yet.
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_NATION_OFFICIAL_MODULE,
            CSNationOfficialModuleMsg.CS_NATION_OFFICIAL_MODULE_lookup_self_apply_state, static _ =>
                Say(SC_NATION_OFFICIAL_MODULE_self_apply_state, 1, 0));
        // The state is sent without a request, so it comes last, when the role and all answers are
        // in place.
        Say(SC_NATION_OFFICIAL_MODULE_state_info, state);
        return role;
    }

    /// <summary>
    /// Puts the message id in front of the values, because the receiver picks the handler by it.
    /// </summary>
    private static void Say(SCNationOfficialMsg message, params object[] values) =>
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_NATION_OFFICIAL_MODULE, [message, .. values]);
}

public sealed class CampPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleNation.Enter();
        UIManager.CreatePanel<CampPanel>();
    }
}

/// <summary>The nation's window for a king, during the vote.</summary>
public sealed class KingStage : PanelStage
{
    protected override void Open()
    {
        SampleNation.Enter(5, ENationOfficialState.NATION_OFFICIAL_vote);
        UIManager.CreatePanel<CampPanel>();
    }
}

/// <summary>
/// Shows the king's window with the results for the activities.
/// </summary>
public sealed class CampActivitiesStage : PanelStage
{
    protected override void Open()
    {
        SampleNation.Enter(5);
        UIManager.CreatePanel<CampPanel>();
        // Officials passes the activity results to its listeners without storing them, so the
        // query has to wait until the window is loaded and can listen.
        FinishLoading();
        Officials.OnLogicQueryActivity();
    }
}

public sealed class CampChoosePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleNation.Enter();
        UIManager.CreatePanel<CampChoosePanel>();
    }
}

public sealed class CampAuthorityPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleNation.Enter(5);
        // The answer is stored in officialDic, so it can be requested before the window exists.
        Officials.OnLogicLookupOfficial();
        UIManager.CreatePanel<CampAuthorityPanel>();
    }
}

public sealed class CampAppointmentPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleNation.Enter(5);
        // Adds the answers of the ranking stage to those of the nation before the window is
        // created.
        Rankings.RankPanelStage.Answer();
        UIManager.CreatePanel<CampAppointmentPanel>(static window => window.Appoint(ENationOfficialType.NATION_OFFICIAL_ZhFSh));
    }
}

public sealed class CampSelectionPanelStage : PanelStage
{
    protected override void Open()
    {
        // The player holds no office here and sees the election as a voter.
        SampleNation.Enter(state: ENationOfficialState.NATION_OFFICIAL_vote);
        UIManager.CreatePanel<CampSelectionPanel>();
    }
}

/// <summary>The period in which candidates apply.</summary>
public sealed class StandForElectionStage : PanelStage
{
    protected override void Open()
    {
        SampleNation.Enter(state: ENationOfficialState.NATION_OFFICIAL_apply);
        UIManager.CreatePanel<CampSelectionPanel>();
    }
}

public sealed class OfficialSkillSelectPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleNation.Enter(5);
        // Passes the buildings directly, since OfficialSkillSelectPanel.Buildings is empty without
        // a battle. The first row has a value for each nation: nation 2 gets npc_guard and banner,
        // any other npc_captain and gate. The second row has single values, which apply to both.
        UIManager.CreatePanel<OfficialSkillSelectPanel>(static window => window.Show(
            [new() { ID = "1", NpcID = "npc_captain,npc_guard", SpriteName = "gate,banner" },
                new() { ID = "2", NpcID = "npc_guard", SpriteName = "banner" }]));
    }
}

public sealed class CampRewardPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleNation.Enter(5);
        UIManager.CreatePanel<CampRewardPanel>(static window => window.Show(new(CampGiftCategory.CAMP_GIFT_CATEGORY_GIVE, "", 0)));
    }
}

public sealed class CampGiftAcceptedStage : PanelStage
{
    protected override void Open()
    {
        SampleNation.Enter();
        UIManager.CreatePanel<CampRewardPanel>(
            static window => window.Show(new(CampGiftCategory.CAMP_GIFT_CATEGORY_ACCEPT, "Ivy Sorrel", 2)));
    }
}
