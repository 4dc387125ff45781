using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.Team;
using Orrin.Client.Features.Team.Zones;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Tables.TaskType.SubType;

namespace Orrin.Client.Quests;

/// <summary>
/// Does the next step of a quest, whoever asks for it: the tracker, a person, a window or the server. What each kind of quest wants is in
/// the table below; the walks to it are in QuestRoad.Steps.cs.
/// </summary>
public sealed partial class QuestRoad : RoleFeature
{
    private const int StageSound = 139;
    private const int OfferActivity = 9;
    private const int FirstTeamSecret = 900;
    private const string EscortTimer = "WaitEscortDoTask";
    private const string NextTimer = "WaitMomentDoTask";

    /// <summary>What a quest has brought, such as a new level, is known so soon, and has been seen after so long.</summary>
    private const double NewsPeriod = 0.4;
    private const double LongestMoments = 12;

    /// <summary>So soon after the role, everybody else is there, too.</summary>
    private const double ArrivalPeriod = 2;

    private int[]? _scenesWithWindow;

    /// <summary>The present step is walked to, also into another scene; otherwise the player is carried there.</summary>
    private bool _canCrossScene;

    /// <summary>
    /// The quest to whose giver the role was led, and the one that was then taken: it is led on as soon as that has begun.
    /// </summary>
    private int _ledTo;
    private int _goesOnWith;

    private QuestLog Log => Role.Get<QuestLog>();

    public override void OnReady() => Log.taskRecordData.Changed.Add(this, news =>
    {
        if (news.Key != _goesOnWith || news.Mode == RecordMode.REMOVE || news.Item.taskStage != TaskStages.TASK_STAGE_ACTIVE)
            return;
        _goesOnWith = 0;

        // What the player has done before is done with the same news, and then it leads back.
        TimerManager.AddDelayTimer(NextTimer, 0, _ => DoTask(news.Key, byServer: false));
    });

    public override void OnLeave()
    {
        TimerManager.Destroy(EscortTimer);
        TimerManager.Destroy(NextTimer);
        TimerManager.Destroy(HangUpKey);
        TimerManager.Destroy(WaitAutoCollection);
    }

    /// <summary>Does the next step of a quest that the player has.</summary>
    /// <param name="byServer">Ways into other scenes are walked, and the player isn't carried.</param>
    public void DoTask(int taskId, bool byServer)
    {
        if (Find(taskId) is { } quest && Log.taskRecordData.HasKey(taskId) && Log.taskRecordData.GetTaskById(taskId) is var row)
            StartTask(TaskManager.LinkOf(quest, row.taskStage), taskId, row.taskStage,
                byServer && quest.Type != TaskType.Type.QUEST_TYPE_OFFER);
    }

    /// <summary>
    /// The next quest follows by itself: the player sees first what the last one has brought, and which chapter begins. Whatever he begins
    /// meanwhile goes first.
    /// </summary>
    internal void GoOnAfterMoments(int taskId) => GoOnOnce(
        () => UIManager.IsPlayerFighting
            || !(Moments.IsAwaited || Chapters.IsAwaited || Role.mDynamicUnit?.yMoveControl?.CheckQingGonging() == true),
        LongestMoments, () => DoTask(taskId, byServer: true));

    /// <summary>Waits for something, but no longer than so many seconds.</summary>
    private static void GoOnOnce(Func<bool> isTime, double longest, Action goOn)
    {
        double end = World.Current.Clock.RealTime + longest;
        TimerManager.AddTimerRepeat(NextTimer, NewsPeriod, _ =>
        {
            if (!isTime() && World.Current.Clock.RealTime < end)
                return;
            TimerManager.Destroy(NextTimer);
            goOn();
        });
    }

    /// <summary>Takes a quest. Who was led to its giver is led on.</summary>
    internal void Accept(int taskId)
    {
        _goesOnWith = _ledTo == taskId ? taskId : 0;
        QuestLog.OnLogicActiveTask(taskId);
    }

    /// <summary>Takes a quest up again after something else.</summary>
    public void RevertTaskPathfind(int taskID) => DoTask(taskID, byServer: false);

    /// <summary>Goes on with the escort for which the role has just got on a cart.</summary>
    public void DoEscortTask()
    {
        if (Log.taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_ESCORT) is [var escort, ..])
            DoTask(escort.taskNo, byServer: false);
    }

    /// <param name="url">Where the step leads, see <see cref="TaskManager.LinkOf"/>.</param>
    /// <param name="crossPathFind">Ways into other scenes are walked, and the player isn't carried.</param>
    public void StartTask(string url, int taskId, TaskStages stage, bool crossPathFind)
    {
        _canCrossScene = crossPathFind;
        TimerManager.Destroy(NextTimer);
        TimerManager.Destroy(HangUpKey);
        HangUpManager.CloseHangup();
        if (Find(taskId) is not { } quest)
            return;
        if (stage is TaskStages.TASK_STAGE_LOCK or TaskStages.TASK_STAGE_SUBMIT)
        {
            OnChangeTaskStage(url, quest, stage);
        }
        else if (stage == TaskStages.TASK_STAGE_FREE_SUBMIT)
        {
            SoundControl.PlayUIAudio(StageSound);
            TaskStagePanel.Show(taskId, TaskStages.TASK_STAGE_SUBMIT);
        }
        else if (HasPartner(quest) && !TakesForm(quest))
        {
            DoStep(quest, url);
        }
    }

    /// <summary>The server hands in an escort by itself; only then comes the next one.</summary>
    internal void WaitForNextEscort(int taskId) => TimerManager.AddTimerRepeat(EscortTimer, 0, _ =>
    {
        if (Role.IntOf(ObjPropDefine.UnSubmitEscort, 0) == 0)
            return;
        TimerManager.Destroy(EscortTimer);
        DoTask(taskId, byServer: false);
    });

    private static Task? Find(int taskId)
    {
        var quest = TemplateManager.GetTemplateData<TaskData>()?.Find(taskId);
        if (quest == null)
            GiveUp($"quest {taskId} has no row");
        return quest;
    }

    /// <summary>The player hears that there is no way on, the log why.</summary>
    private static void GiveUp(string reason)
    {
        LogSystem.LogWarning($"A quest can't go on: {reason}");
        SystemText.ShowNoneSystemText(TextManager.GetUIString("Task_NoWayOn"), isSystem: true);
    }

    private void DoStep(Task quest, string url)
    {
        Action step = quest.CriteriaType switch
        {
            CRITERIA_TYPE_USE_ITEM => static () => { },
            CRITERIA_TYPE_KILL_NPC => () => OnToFindMonster(url, quest),
            CRITERIA_TYPE_TALK => () => OnTalkNotCreateNpc(url, quest),
            CRITERIA_TYPE_FIND_PATH or CRITERIA_TYPE_REVENGE_THROW_EGG or CRITERIA_TYPE_REVENGE_MERCY => () => OnFindRoadTask(url, quest),
            CRITERIA_TYPE_GATHER => () => OnGatherTask(url, quest),
            CRITERIA_TYPE_ENTRY_SCENE or CRITERIA_TYPE_SINGLE_CAMP_BATTLE => () => EnterScene(quest),
            CRITERIA_TYPE_PASS_SECRET or CRITERIA_TYPE_PASS_ANY_SECRET => () => OpenSecret(quest, url),
            CRITERIA_TYPE_ESCORT => () => OnEscortPathFinding(url, quest),
            CRITERIA_TYPE_CONVOY => () => OnConvoyPathFinding(url, quest),
            CRITERIA_TYPE_ANSWER => () => OnAnswerTask(url, quest),
            CRITERIA_TYPE_STEAL_INFO => () => OnStealInfo(url, quest),
            CRITERIA_TYPE_SELECT_CAMP => () => QuestLog.OnLogicSelectCamp(quest.ID),
            CRITERIA_TYPE_FRONTIER_SCORE => () => OnToFindMonster2(url, quest),
            CRITERIA_TYPE_DESTORY or CRITERIA_TYPE_RISE_FLAG => () => OnDestoryTask(url, quest),
            CRITERIA_TYPE_PLAY_CG => () => QuestLog.OnLogicRequestPlayCG(quest.ID),
            CRITERIA_TYPE_FINISH_ESCORT =>
                () => GoOnOrBegin(TaskType.Type.QUEST_TYPE_ESCORT, static () => UIManager.CreatePanel<EscortPanel>()),
            CRITERIA_TYPE_FINISH_SPY => () => GoOnOrBegin(TaskType.Type.QUEST_TYPE_SPY, () => OpenWindow(quest)),
            CRITERIA_TYPE_ESCORT_EVENT_TRIGER => () => OnEscortTriger(url, quest),
            CRITERIA_TYPE_DESTORY_REPAIR_BUILDING => () => OnDestoryRepairBuildingTask(url, quest),
            CRITERIA_TYPE_KIDNAP => () => Role.Get<Hostages>().OnKidnapTask(quest, isCarried: !_canCrossScene),
            CRITERIA_TYPE_KIDNAPPER => () => FindKidnapper(url, quest),
            CRITERIA_TYPE_INTIMACYOFFER =>
                () => Role.Get<DailyActivities>().OnClickActivity(TemplateManager.GetTemplateData<ActivityData>()?.Find(OfferActivity)),
            CRITERIA_TYPE_FOLLOW_MASTER or CRITERIA_TYPE_GUIDE_PUPIL => () => FriendPanel.Show(FriendPanel.FriendPanelTab.apprentice),
            _ => () => OpenWindow(quest),
        };
        step();
    }

    private void OpenWindow(Task quest)
    {
        string? window = quest.CriteriaType switch
        {
            CRITERIA_TYPE_LEVEL_UPGRADE => "ActivityPanel",
            CRITERIA_TYPE_ARENA_JOIN or CRITERIA_TYPE_ARENA_SUCCESS => "ArenaPanel",
            CRITERIA_TYPE_TOWER_SUCCESS or CRITERIA_TYPE_TOWER => "PolishTowerPanel",
            CRITERIA_TYPE_MOUNT => "MountPanel",
            CRITERIA_TYPE_EQUIP => "CharacterMainPanel",
            CRITERIA_TYPE_MERIDIAN => "SkillPanel",
            CRITERIA_TYPE_PARTNER or CRITERIA_TYPE_PARTNERAWAKE => "PartnerPanel",
            _ => null,
        };
        if (window != null)
            UIManager.CreatePanel(window);
        else if (TemplateManager.GetTemplateData<TaskLinkData>()?.Find((int)quest.CriteriaType) is { } link)
            Role.GotoLinkTarget(link.LinkID);
        else
            GiveUp($"nothing belongs to {quest.CriteriaType} of quest {quest.ID}");
    }

    /// <summary>Quests for two need the other one in the team.</summary>
    private bool HasPartner(Task quest)
    {
        if (quest.Type is not (TaskType.Type.QUEST_TYPE_PROBATION or TaskType.Type.QUEST_TYPE_MASTER))
            return true;
        string partner = Log.taskRecordData.GetTaskById(quest.ID).partnerName;
        bool isProbation = quest.Type == TaskType.Type.QUEST_TYPE_PROBATION;
        if (!isProbation && partner.Length == 0)
        {
            if (Role.TextOf(ObjPropDefine.PropMasterName) is { Length: > 0 } master)
                Invite(master, TextManager.GetUIString("TaskPanel_MASTER_NeedSynchronize")!);
            return false;
        }
        if (Role.Get<Teams>().teamMemberRecordData.QueryMemByName(partner) != null)
            return true;
        string kind = isProbation ? "PROBATION" : "MASTER";
        var bonds = Role.Get<Mentoring>().masterApprenticeReccord;
        if (bonds.IsApprentice(partner))
            Invite(partner, TextManager.GetString($"TaskPanel_{kind}_NeedApprenrice"));
        else if (bonds.IsMyMaster(partner))
            Invite(partner, TextManager.GetString($"TaskPanel_{kind}_NeedMaster"));
        return false;
    }

    private static void Invite(string name, string question) => SystemPrompt.ShowMsgBox(
        "", UtilTools.FormatWith(question, name), PromptType.Style.CANCEL_OK, _ => TeamPanel.InviteFriendCreateTeam(name));

    /// <summary>Some quests are done in another form, which the role takes at a place.</summary>
    private bool TakesForm(Task quest)
    {
        if (quest.TransformResource.Length == 0 || Role.mstrTaskResource.Length > 0)
            return false;
        string link = TaskManager.LinkToForm(quest);
        if (link.Length == 0 || link.Contains(','))
            return false;
        Walk(link, Nearby, 0, _ => PlayerMainPanel.Get<TransferBar>()?.ShowTransferSlider(
            () => QuestLog.OnLogicRequestTransform(quest.ID), PlayerMainPanel.TransformIconType.CHANGEMODEL, quest.CDTime));
        return true;
    }

    private void EnterScene(Task quest)
    {
        _scenesWithWindow ??= [.. GameConfigManager.GetStrVal("TaskEnterScenes").Split(',')
            .Select(static scene => UtilTools.IntParse(scene))];
        int target = (int)Expression.Express(quest.Scene);
        if (_scenesWithWindow.Contains(target))
            UIManager.CreatePanel<ActivityPushPanel>();
        else
            MessageHandler.Transfer(target, quest.ID);
    }

    /// <param name="hasWaited">Who has just come in sees nobody for a moment.</param>
    private void OpenSecret(Task quest, string url, bool hasWaited = false)
    {
        int zone = UtilTools.IntParse(url.Split(',')[0]);
        bool isThere = TemplateManager.GetTemplateData<SecretItemData>()?.Find(zone)?.SceneID == GameSceneManager.sceneID;
        if (isThere && FindChief() is { } chief)
            Walk($"{GameSceneManager.sceneID}", chief.Position, Near, 0, road => road.MeetMonsters(quest), canBeCarried: false);
        else if (isThere && !hasWaited)
            GoOnOnce(() => FindChief() is not null, ArrivalPeriod, () => OpenSecret(quest, url, hasWaited: true));
        else if (UtilTools.IntParse(quest.Scene) >= FirstTeamSecret)
            UIManager.CreatePanel<TeamSecretPanel>(window => window.ShowZone(TeamAims.GetTeamTypeByObjectId(zone)?.ID ?? 0));
        else
            Role.Get<SecretScenes>().OpenSecretPanel(zone);
    }

    /// <summary>The worst enemy who is left in the dungeon around the role.</summary>
    private CGameObject? FindChief() => ObjectManager.CanBeAttackObjects
        .Where(static one => one is CNpcObject && HangUpManager.Finding?.Exist(one) == true)
        .OrderByDescending(static one => CNpcObject.bCheckBoss(one) || CNpcObject.bCheckElite(one))
        .ThenBy(one => Vector3.Distance(one.Position, Role.Position)).FirstOrDefault();

    private void FindKidnapper(string url, Task quest)
    {
        if (Log.taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_KIDNAP) is not [var kidnap, ..])
            Role.Get<GuildLife>().GoToKidnapper();
        else if (kidnap.Template?.CriteriaType != CRITERIA_TYPE_KIDNAPPER)
            StartTask(url, kidnap.taskNo, kidnap.taskStage, crossPathFind: false);
        else
            GiveUp($"quest {quest.ID} leads to quest {kidnap.taskNo}, and that back");
    }
}
