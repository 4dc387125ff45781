/*
 * Opens the team windows with sample data, one stage for each window or outcome. Open first enters
 * a sample role, either directly or through SampleTeam.Enter, which also adds members and prepares
 * replies to three team requests. It then adds any further rows and creates the window, or starts
 * a message or ready check instead. That order matters, because the replies must be registered
 * before a window asks for them.
 */
using Orrin.Client.Features.Team.Offers;
using Orrin.Client.Features.Team.Zones;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>A sample team, and others that look for members.</summary>
internal static class SampleTeam
{
    /// <summary>
    /// Positions matter: Enter takes people from the front, and the team list picks them by index.
    /// The last name holds markup tags, so it shows whether a window escapes names.
    /// </summary>
    private static readonly (string Name, int Level, int Career, int Sex)[] s_people =
        [("Wei Lan", 46, 3, 2), ("Sera Wren", 18, 1, 2), ("Quill", 12, 2, 1), ("<b>Odo</b> Marsh", 15, 3, 1)];

    /// <summary>
    /// The count must be from 0 to 4, as a fifth member would index past the end of s_people.
    /// </summary>
    public static CRoleObject Enter(int members)
    {
        CRoleObject role = SampleRole.Enter();
        for (int i = 0; i < members; i++)
        {
            var (name, level, career, sex) = s_people[i];
            // The values must stay in the record's column order. The formula with the level is the
            // same as in Person: level 46 gives 1400 + 46 * 90 = 5540.
            SampleServer.AddRow(
                DataViewRecordNameDefine.TeamRecordName, name, name, level, 1, career, sex, 1400 + level * 90, 0L, i == 0 ? 1 : 0, "", 11,
                "", 900L, "Nine Lanterns", 1000L, 0, 0, 0,
                i == 2 ? 0 : 1, 0f, 0f, 0, 0);
        }

        // With no members the id isn't set here, because the features read any id other than 0 as
        // being in a team.
        if (members > 0)
            role.teamID = 7;
        // Type 1 has one normal run used and no extra ones, so GetTeamSecretTimes(1) gives 1, and
        // other types give 0.
        SampleServer.AddRow(DataViewRecordNameDefine.TeamSecretTime, 1, 1, 0);
        // Makes IsTeamSecretClear(501) true, while zones without a row count as not cleared.
        SampleServer.AddRow(DataViewRecordNameDefine.TeamSecretClearRecordName, 501, 1);
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_INFO, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM,
                TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_INFO, 1, 1, 11, 0, 6, 80));
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_MATCH_TEAM_INFO, static _ =>
            SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM, TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_MATCH_TEAM_INFO, 2, 5));
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_LIST, static asked =>
        {
            // The reply repeats the target that was asked for, so the listed teams fit whichever
            // target the window has chosen.
            int target = asked.Int();
            // Two teams follow the first 2, each as target, number of people, the people and three
            // more values. Whoever adds a team or a person must raise the matching count too.
            SampleServer.Send(
                CallbackDefine.SERVER_CUSTOMMSG_TEAM, [TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_LIST, 2, target, 2,
                    .. Person(1, 1), .. Person(2, 0), 5, 30, 0, target, 1, .. Person(3, 1), 1, 80, 1]);
        });
        return role;
    }

    /// <summary>
    /// Returns six values for the caller to spread into a message. Person(1, 1) gives Sera Wren,
    /// 18, 1, 2, 1 and 3020.
    /// </summary>
    public static object[] Person(int index, int duty)
    {
        var (name, level, career, sex) = s_people[index];
        return [WideStr.Make(name), level, career, sex, duty, 1400 + level * 90];
    }
}

public sealed class TeamPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleTeam.Enter(members: 0);
        UIManager.CreatePanel<TeamPanel>();
    }
}

public sealed class MyTeamPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleTeam.Enter(members: 3);
        UIManager.CreatePanel<MyTeamPanel>();
    }
}

public sealed class TeamPlansStage : PanelStage
{
    protected override void Open()
    {
        // The target editor is a child of the team window, so it can be filled only from the
        // callback that receives the created window.
        SampleTeam.Enter(members: 2);
        UIManager.CreatePanel<MyTeamPanel>(
            static window => window.Node.FindChild("TeamConditonPanel")!.GetComponent<TeamAimEditor>()!.Edit(new(11, true, 6, 60)));
    }
}

public sealed class TeamInviteListPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleTeam.Enter(members: 1);
        // The figures repeat those of s_people, so a change there belongs here too: 3020 is 1400 +
        // 18 * 90.
        SampleServer.AddRow(DataViewRecordNameDefine.NearbyRecommendRecordId, "Sera Wren", WideStr.Make("Sera Wren"),
            18, 1, 1, 2, 3020, WideStr.Make("Nine Lanterns"), 0);
        SampleServer.AddRow(DataViewRecordNameDefine.NearbyRecommendRecordId, "Quill", WideStr.Make("Quill"),
            12, 1, 2, 1, 2480, WideStr.Make(""), 0);
        UIManager.CreatePanel<TeamInviteListPanel>();
    }
}

public sealed class TeamNearByPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleTeam.Enter(members: 0);
        SampleServer.AddRow(DataViewRecordNameDefine.TeamNearByReacordName, "7", WideStr.Make("Sera Wren"), 18, 1, 1, 2, 3020, 11, 3);
        SampleServer.AddRow(DataViewRecordNameDefine.TeamNearByReacordName, "9", WideStr.Make("Quill"), 12, 1, 2, 1, 2480, 0, 1);
        UIManager.CreatePanel<TeamNearByPanel>();
    }
}

public sealed class TeamRequestPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleTeam.Enter(members: 1);
        // Asks the window directly. The check in Teams.ShowRequest would refuse this invitation,
        // because one member is enough to give the role a team id.
        UIManager.CreatePanel<TeamRequestPanel>(static window => window.Ask((int)TeamPanel.RequestType.InviteTeam, "Sera Wren"));
    }
}

public sealed class TeamSecretPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleTeam.Enter(members: 0);
        UIManager.CreatePanel<TeamSecretPanel>(static window => window.ShowZone(11));
    }
}

public sealed class ChallengReadyPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleTeam.Enter(members: 4);
        // Makes the same call as Teams does when the server announces a ready check, so the stage
        // creates no window itself.
        ObjectManager.mRole!.Get<TeamZones>().StartReadyCheck(11);
    }
}

public sealed class TeamZoneOverPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleTeam.Enter(members: 3);
        // Teams handles this message and opens the window. The end has the form that
        // Teams.ReadAwards reads: two items with a count of 5 each, then zero pieces of equipment.
        SampleServer.Send(
            CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_SHOW_RESULT, 1, 3, WideStr.Make("Wei Lan"), 6200L,
            WideStr.Make("Sera Wren"), 3100L, WideStr.Make("Quill"), 900L,
            2, "Item2010001", 5, "Item1010001", 5, 0);
    }
}

public sealed class LostZoneStage : PanelStage
{
    protected override void Open()
    {
        SampleTeam.Enter(members: 3);
        // Takes the same path as a result with awards, but the message ends after the 0, without
        // names or items.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_SHOW_RESULT, 0);
    }
}

public sealed class TeamSecretSelectPanelStage : PanelStage
{
    protected override void Open()
    {
        // This stage and those below need just a role, so they skip the team rows and replies.
        SampleRole.Enter();
        UIManager.CreatePanel<TeamSecretSelectPanel>();
    }
}

public sealed class IntimacyOfferPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<IntimacyOfferPanel>();
    }
}

public sealed class IntimacyOfferLevelPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<IntimacyOfferLevelPanel>(static window => window.ShowLevelInfo(1));
    }
}

public sealed class IntimacyOfferOffLinePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<IntimacyOfferOffLinePanel>();
    }
}

public sealed class TeamWantedResultPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<TeamWantedResultPanel>(
            static window => window.ShowSuccess(125, 300, Character.AwardManager.ConvertToList("Item1010001:3,Item2010001:2")));
    }
}
