using System.Numerics;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Guild;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Links;

namespace Orrin.Client.Features.Activities;

/// <summary>Leads the player to activities.</summary>
public sealed partial class DailyActivities
{
    private const int WindowType = 1;
    private const int WalkType = 2;
    private const int FixedHoursSubType = 2;
    private const int GuildQuestActivity = 16;
    private const int TeamBountyActivity = 9;
    private const string BountyTeamAim = "25";
    private const float ArrivalDistance = 2;
    private const float GuideArrivalDistance = 4;

    /// <summary>
    /// Activities with an action of their own. Other features also declare such targets, named "Activity" and the activity's number.
    /// </summary>
    public static readonly LinkTarget Mentoring = new("Activity15", static _ => FriendPanel.Show(FriendPanel.FriendPanelTab.apprentice));
    public static readonly LinkTarget Guild = new(
        $"Activity{GuildQuestActivity}", static _ => ObjectManager.mRole?.Get<GuildLife>().GoToTask());

    /// <summary>Leads the player to an activity, or shows why that isn't possible.</summary>
    public void OnClickActivity(Activity? activity)
    {
        if (activity == null)
        {
            UIManager.ShowUnopenedTip();
            return;
        }
        if (activity.SubType == FixedHoursSubType && !Role.Get<TimedActivities>().IsOn((ActivityKind)activity.ID))
        {
            SystemPrompt.ShowMsgBox("",
                UtilTools.FormatWith(TextManager.GetUIString("ActivityNotOpenTip"), TextManager.GetUIString(activity.OpenTime)));
            return;
        }

        UIManager.HidePanel<ActivityPanel>();
        if (LacksGuild(activity))
        {
            SystemText.ShowNoneSystemText(TextManager.GetUIString("Guild_OnlyMembers"), isSystem: true);
            OpenGuilds();
        }
        else if (LinkTarget.Find($"Activity{activity.ID}") is { } own)
            own.Lead(new("", activity.Param));
        else if (activity.type == WindowType)
            OpenWindow(Rest(activity.Param).Split(','));
        else if (activity.type == WalkType)
            GoTo(activity);
        else
            GiveUp($"activity {activity.ID} has no way: \"{activity.Param}\"");
    }

    /// <summary>Whether an activity requires a guild that the role doesn't have.</summary>
    public static bool LacksGuild(Activity? activity) => activity is { IsNeedOrg: 1 } && ObjectManager.mRole?.IsJionGuild() != true;

    /// <summary>Opens the list of guilds, if guilds are unlocked.</summary>
    public static void OpenGuilds()
    {
        if (ObjectManager.mRole?.Get<Functions>().CheckFuncActivity(FuncType.Guild, showTip: false) == true)
            UIManager.CreatePanel<GuildListPanel>();
        else
            SystemText.ShowNoneSystemText(TextManager.GetUIString("Guild_UnLockTips"), isSystem: true);
    }

    /// <summary>
    /// Follows the link of a goal of the first seven days: "1:window,tab" with -1 for no tab, "2:scene|x,y,z", or "3:activity".
    /// </summary>
    public void GoParam(string param)
    {
        UIManager.HidePanel<WelfarePanel>();
        string rest = Rest(param);
        switch (UtilTools.IntParse(param.Split(':')[0]))
        {
            case 1 when rest.Split(',') is { Length: 2 or 3 } window:
                OpenWindow(window);
                break;
            case 2:
                Walk(rest.Split(';')[0]);
                break;
            case 3:
                OnClickActivity(TemplateManager.GetTemplateData<ActivityData>()?.Find(UtilTools.IntParse(rest)));
                break;
        }
    }

    /// <summary>Walks to the nation's guide for an activity.</summary>
    /// <param name="action">Runs on arrival, for escorts only.</param>
    public void OnActivityPathFinding(TaskType.SubType actType, int nation, Action? action)
    {
        var guide = TemplateManager.GetTemplateData<ActivityFindPathData>()?.GetAll()
            .FirstOrDefault(row => row.ActivityType == (int)actType && row.Nation == nation);
        if (guide?.GuideNpcUrl.Split(',') is not [var scene, var x, var y, var z])
        {
            GiveUp($"ActivityFindPath hasn't {actType}");
            return;
        }

        Vector3 place = new(UtilTools.FloatParse(x), UtilTools.FloatParse(y), UtilTools.FloatParse(z));
        FindRoadTool.FindPath(scene, place, GuideArrivalDistance,
            actType == TaskType.SubType.CRITERIA_TYPE_ESCORT ? action : null, null, 0, bTransfer: true);
    }

    private static string Rest(string param) => param[(param.IndexOf(':') + 1)..];

    private static void GiveUp(string reason)
    {
        LogSystem.LogWarning(reason);
        UIManager.ShowUnopenedTip();
    }

    /// <summary>Walks to a place, and starts auto combat there.</summary>
    private static void Walk(string place)
    {
        if (place.Split('|') is [var scene, var position])
            Movement.Walks.Walk($"{(int)Expression.Express(scene)}", UtilTools.ParseVector3(position), fights: true, ArrivalDistance);
        else
            GiveUp($"\"{place}\" is no place");
    }

    /// <param name="window">The window's name, followed by its link parameters.</param>
    private void OpenWindow(string[] window)
    {
        if (window[0] == "TaskPanel")
            GoOnWithDaily();
        else
            Role.GoToEvent(null, window[0], "", string.Join(':', window[1..].TakeWhile(static tab => tab != "-1")));
    }

    /// <summary>Continues the running daily quest, or requests one.</summary>
    private void GoOnWithDaily()
    {
        var running = Role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_DAILY).FindLast(
            static quest => quest.isRuning);
        if (running.taskNo != 0)
            Role.Get<QuestRoad>().DoTask(running.taskNo, byServer: false);
        else
            QuestLog.OnLogicAcceptTask(TaskType.Type.QUEST_TYPE_DAILY);
    }

    /// <summary>If an activity has several places, there is one for each nation, in the order of their numbers.</summary>
    private void GoTo(Activity activity)
    {
        if (activity.ID == TeamBountyActivity && Role.teamID == 0)
        {
            Role.GoToEvent(null, "TeamPanel", "", BountyTeamAim);
            return;
        }

        string[] places = Rest(activity.Param).Split(';');
        Walk(places[Math.Clamp(Role.Nation - 1, 0, places.Length - 1)]);
    }
}
