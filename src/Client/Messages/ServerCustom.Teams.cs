using Orrin.Client.Combat;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Team;
using Orrin.Client.MainView;
using Orrin.Client.Objects;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>Teams and their zones.</summary>
public static partial class ServerCustom
{
    private const int Leader = 1;

    /// <summary>Hunts for whom a bounty is set.</summary>
    private const int BountyTeam = 5;

    private static void on_team_scene(int id, ValueList args, object? context)
    {
        switch ((TeamWorkMsg)args.GetInt32(0))
        {
            case TeamWorkMsg.TEAM_ACTIVITY_IN or TeamWorkMsg.TEAM_ACTIVITY_INVITE_QUEST:
                if (FindTeamType(args.GetInt32(1)) is { } zone)
                    UIManager.CreatePanel<SystemHintPrompt>(true, TextManager.GetUIString(zone.Name));
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_SHOW_RESULT:
                Hide<DeadPromptPanel>();
                UIManager.CreatePanel<TeamZoneOverPanel>(true, args.Clone());
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_CHECK_TIME:
                UIManager.GetPanelScript<PlayerMainPanel>()?.CheckTeamZoneTime(args.GetInt32(1));
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_IS_READY:
                UIManager.GetPanelScript<ChallengReadyPanel>()?.RefreshReadyState(args.GetWideStr(1), args.GetInt32(2));
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_TEAM_DAMAGE:
                UIManager.GetPanelScript<PlayerMainPanel>()?.RefreshTeamDps(args, 1);
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_CUSTOM_READY:
                AskWhetherReady(isAsked: args.GetInt32(1) == 1, args.GetInt32(2));
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_SWEEP_SERVER:
                var result = (EmTeamSceneSweepResult)args.GetInt32(1);
                if (result == EmTeamSceneSweepResult.EM_TEAM_SCENE_SWEEP_SUCCEED)
                    ShowSweepAward(args);
                else
                    SystemText.ShowNoneSystemText(result.ToString(), isSystem: true);
                break;
            case TeamWorkMsg.TEAM_ACTIVITY_USE_TICKET_SERVER:
                SystemText.ShowNoneSystemText(((EmTeamSceneUseTicketResult)args.GetInt32(1)).ToString(), isSystem: true);
                break;
        }
    }

    private static void on_confirm_invite_team(int id, ValueList args, object? context)
    {
        switch ((TeamPanel.SubMessageId)args.GetInt32(0))
        {
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_REQUEST_RECOMMAND_LIST:
                UIManager.GetPanelScript<TeamInviteListPanel>()?.ShowRecommandList(ReadCandidates(args));
                break;
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_REQ_ADD_TEAM:
                UIManager.CreatePanel<TeamRequestPanel>(true, args.GetInt32(1), args.GetWideStr(2));
                break;
        }
    }

    private static void ShowTeamInfo(int id, ValueList args, object? context)
    {
        switch ((TeamPanel.SubMessageId)args.GetInt32(0))
        {
            case TeamPanel.SubMessageId.CreateTeam:
                ShowOwnTeam();
                SeekMembers(args.GetInt32(1));
                break;
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_INFO:
                UIManager.GetPanelScript<MyTeamPanel>()?.ShowTeamInfo(id, args, context);
                UIManager.GetPanelScript<GroupEscortPanel>()?.ShowTeamInfo(id, args, context);
                break;
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_GET_TEAM_LIST or TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_MATCH_TEAM_INFO:
                UIManager.GetPanelScript<TeamPanel>()?.ShowTeamInfo(id, args, context);
                break;
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_JOIN_TEAM_RESULT:
                ShowOwnTeam();
                Hide<ChatPanel>();
                break;
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_CONVENE:
                OfferToFollow();
                break;
            case TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_FULL:
                OfferToBegin(args.GetInt32(1));
                break;
        }
    }

    private static TplTeamType? FindTeamType(int id) =>
        TemplateManager.GetTemplateData<TeamTypeData>() is { } types && types.HasTemplate(id) ? types.GetTemplate(id) : null;

    private static void AskWhetherReady(bool isAsked, int seconds)
    {
        if (!isAsked)
        {
            SystemText.ShowNoneSystemText("TeamRefuseScene", isSystem: true);
            Hide<ChallengReadyPanel>();
        }
        else if (ObjectManager.mRole is { teamID: not 0 })
        {
            UIManager.CreatePanel<ChallengReadyPanel>(true, seconds);
        }
    }

    /// <summary>Items with their numbers, then single pieces of equipment with all that makes them special.</summary>
    private static void ShowSweepAward(ValueList args)
    {
        var items = new List<PackDataViewBaseItem>();
        int at = 2;
        for (int left = args.GetInt32(at++); left > 0; left--, at += 2)
            items.Add(new() { itemInfo = UtilsProp.GetItemInfo(args.GetString(at), 0), stackNumber = args.GetInt32(at + 1) });
        for (int left = args.GetInt32(at++); left > 0; left--, at += 5)
        {
            if (UtilsProp.GetItemInfo(args.GetString(at), 0) is not EquipItemInfo equipment)
                continue;
            equipment.iColorLevel = args.GetInt32(at + 1);
            equipment.AddPackageModify = args.GetString(at + 2);
            equipment.SpecialPackage = args.GetString(at + 3);
            equipment.StarLevel = args.GetInt32(at + 4);
            items.Add(new() { itemInfo = equipment });
        }
        UIManager.CreatePanel<TaskAwardPanel>(true, items, TaskAwardPanel.AwardType.TeamSecretSweep, true);
    }

    private static List<MemeberInfo> ReadCandidates(ValueList args)
    {
        var found = new List<MemeberInfo>();
        for (int left = args.GetInt32(1), at = 2; left > 0; left--, at += 6)
        {
            found.Add(new()
            {
                name = args.GetWideStr(at),
                level = args.GetInt32(at + 1),
                nation = args.GetInt32(at + 2),
                job = args.GetInt32(at + 3),
                sex = args.GetInt32(at + 4),
                power = args.GetInt32(at + 5),
            });
        }
        return found;
    }

    private static void ShowOwnTeam()
    {
        if (!UIManager.HasPanel<MyTeamPanel>())
            UIManager.CreatePanel<MyTeamPanel>();
    }

    /// <summary>Tells the chat for what the team looks for members.</summary>
    private static void SeekMembers(int teamType)
    {
        if (FindTeamType(teamType) is { } row)
            ChatModule.AddTeamChat(TextManager.GetString(row.Award, TextManager.GetUIString(row.Name), row.LimitLevel) + "{0}", ChatType.TeamInvite);
    }

    private static void OfferToFollow()
    {
        if (ObjectManager.mRole is not { } role || role.teamMemberRecordData.GetValue(role.Name) is not { teamDuty: not Leader }
            || GameSceneManager.sceneType != SceneType.Multiplayer)
            return;
        Ask("LeaderSummon", "LeaderSummonDes", () => UIManager.GetPanelScript<PlayerMainPanel>()?.SetFollowState(true));
    }

    private static void OfferToBegin(int teamType)
    {
        if (FindTeamType(teamType) is not { } row || ObjectManager.mRole is not { } role)
            return;
        if (row.IsTeamZone == 1)
            Ask("", "TeamZoneFullPeople", () => UIManager.CreatePanel<TeamSecretPanel>(true, teamType));
        else if (row.Type == BountyTeam && role.taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_OFFER).Count == 0)
            Ask("", "TeamZoneFullPeople", () => role.OnClickActivity(TemplateManager.GetTemplateData<ActivityData>()?.GetTemplate(row.ActivityID)));
    }

    private static void Ask(string title, string content, Action yes) => SystemPrompt.ShowMsgBox(
        title.Length == 0 ? "" : TextManager.GetUIString(title), TextManager.GetUIString(content), PromptType.Style.CANCEL_OK, funOk: _ => yes());
}
