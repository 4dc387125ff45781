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
/// Does the next step of a quest. <see cref="DoStep"/> chooses the action for the quest's goal. Most steps that begin with a walk are in
/// QuestRoad.Steps.cs.
/// </summary>
public sealed partial class QuestRoad : RoleFeature
{
    private const int HandInSound = 139;
    private const int IntimacyActivity = 9;
    private const string EscortTimer = "WaitEscortDoTask";
    private const string NextTimer = "WaitMomentDoTask";

    /// <summary>Quests for team zones have this number, or a higher one, in place of their scene's.</summary>
    private const int TeamZoneMark = 900;

    private const double CheckIntervalSeconds = 0.4;

    /// <summary>How long the next quest waits at most for milestones, such as a new level, to be shown.</summary>
    private const double MaxMomentSeconds = 12;

    /// <summary>How long it may take until all objects have appeared after the role's arrival.</summary>
    private const double SpawnSeconds = 2;

    private int[]? _scenesWithWindow;

    /// <summary>Whether the role always walks into other scenes. Otherwise it may be transferred.</summary>
    private bool _walksAcrossScenes;

    /// <summary>
    /// The quest whose NPC the role has walked to automatically, and the quest that the player then accepted there. The latter continues
    /// automatically as soon as it is active.
    /// </summary>
    private int _walkedToGiverOf;
    private int _continuesWith;

    private QuestLog Log => Role.Get<QuestLog>();

    public override void OnReady() => Log.taskRecordData.Changed.Add(this, news =>
    {
        if (news.Key != _continuesWith || news.Mode == RecordMode.REMOVE || news.Item.taskStage != TaskStages.TASK_STAGE_ACTIVE)
            return;
        _continuesWith = 0;

        // Waits for the rest of this update. It may say that the quest's goal is already reached, and then the role returns to the NPC.
        TimerManager.AddDelayTimer(NextTimer, 0, _ => DoTask(news.Key, byServer: false));
    });

    public override void OnLeave()
    {
        TimerManager.Destroy(EscortTimer);
        TimerManager.Destroy(NextTimer);
        TimerManager.Destroy(CombatTimer);
    }

    /// <summary>Does the next step of a quest that the player has.</summary>
    /// <param name="byServer">
    /// Whether the role always walks into other scenes instead of being transferred. Ignored for
    /// <see cref="TaskType.Type.QUEST_TYPE_OFFER"/>.
    /// </param>
    public void DoTask(int taskId, bool byServer)
    {
        if (Find(taskId) is { } quest && Log.taskRecordData.HasKey(taskId) && Log.taskRecordData.GetTaskById(taskId) is var row)
            StartTask(TaskManager.LinkOf(quest, row.taskStage), taskId, row.taskStage,
                byServer && quest.Type != TaskType.Type.QUEST_TYPE_OFFER);
    }

    /// <summary>
    /// Continues with the next quest, if possible after milestones and the card of a new chapter. If any quest is continued before, this is
    /// cancelled.
    /// </summary>
    internal void ContinueAfterMoments(int taskId) => RunWhen(
        () => UIManager.IsPlayerFighting
            || !(Moments.IsPending || Chapters.IsPending || Role.mDynamicUnit?.yMoveControl?.CheckQingGonging() == true),
        MaxMomentSeconds, () => DoTask(taskId, byServer: true));

    /// <summary>Runs an action as soon as a condition is true, at the latest after some seconds.</summary>
    private static void RunWhen(Func<bool> condition, double maxSeconds, Action action)
    {
        double end = World.Current.Clock.RealTime + maxSeconds;
        TimerManager.AddTimerRepeat(NextTimer, CheckIntervalSeconds, _ =>
        {
            if (!condition() && World.Current.Clock.RealTime < end)
                return;
            TimerManager.Destroy(NextTimer);
            action();
        });
    }

    /// <summary>Accepts a quest. If the role has walked to its giver automatically, the quest also continues automatically.</summary>
    internal void Accept(int taskId)
    {
        _continuesWith = _walkedToGiverOf == taskId ? taskId : 0;
        QuestLog.OnLogicActiveTask(taskId);
    }

    /// <summary>Resumes a quest.</summary>
    public void RevertTaskPathfind(int taskID) => DoTask(taskID, byServer: false);

    /// <summary>Continues the escort quest.</summary>
    public void DoEscortTask()
    {
        if (Log.taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_ESCORT) is [var escort, ..])
            DoTask(escort.taskNo, byServer: false);
    }

    /// <param name="url">The link of the step, see <see cref="TaskManager.LinkOf"/>.</param>
    /// <param name="crossPathFind">Whether the role always walks into other scenes instead of being transferred.</param>
    public void StartTask(string url, int taskId, TaskStages stage, bool crossPathFind)
    {
        _walksAcrossScenes = crossPathFind;
        TimerManager.Destroy(NextTimer);
        TimerManager.Destroy(CombatTimer);
        HangUpManager.CloseHangup();
        if (Find(taskId) is not { } quest)
            return;
        if (stage is TaskStages.TASK_STAGE_LOCK or TaskStages.TASK_STAGE_SUBMIT)
        {
            OnChangeTaskStage(url, quest, stage);
        }
        else if (stage == TaskStages.TASK_STAGE_FREE_SUBMIT)
        {
            SoundControl.PlayUIAudio(HandInSound);
            TaskStagePanel.Show(taskId, TaskStages.TASK_STAGE_SUBMIT);
        }
        else if (HasPartner(quest) && !WalksToTransform(quest))
        {
            DoStep(quest, url);
        }
    }

    /// <summary>Continues an escort quest as soon as the cart has arrived and can be handed over.</summary>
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

    /// <summary>Tells the player that the quest can't go on, and logs the reason.</summary>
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
                () => ContinueOrBegin(TaskType.Type.QUEST_TYPE_ESCORT, static () => UIManager.CreatePanel<EscortPanel>()),
            CRITERIA_TYPE_FINISH_SPY => () => ContinueOrBegin(TaskType.Type.QUEST_TYPE_SPY, () => OpenWindow(quest)),
            CRITERIA_TYPE_ESCORT_EVENT_TRIGER => () => OnEscortTriger(url, quest),
            CRITERIA_TYPE_DESTORY_REPAIR_BUILDING => () => OnDestoryRepairBuildingTask(url, quest),
            CRITERIA_TYPE_KIDNAP => () => Role.Get<Hostages>().OnKidnapTask(quest, canTransfer: !_walksAcrossScenes),
            CRITERIA_TYPE_KIDNAPPER => () => FindKidnapper(url, quest),
            CRITERIA_TYPE_INTIMACYOFFER =>
                () => Role.Get<DailyActivities>().OnClickActivity(TemplateManager.GetTemplateData<ActivityData>()?.Find(IntimacyActivity)),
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

    /// <summary>False if the quest needs a master or apprentice who isn't in the team. May then offer to invite them.</summary>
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
        "", UtilTools.FormatWith(question, Text.Escape(name)), PromptType.Style.CANCEL_OK, _ => TeamPanel.InviteFriendCreateTeam(name));

    /// <summary>Walks to the place where the role transforms, if the quest needs that and it hasn't happened yet.</summary>
    private bool WalksToTransform(Task quest)
    {
        if (quest.TransformResource.Length == 0 || Role.mstrTaskResource.Length > 0)
            return false;
        string link = TaskManager.TransformLinkOf(quest);
        if (link.Length == 0 || link.Contains(','))
            return false;
        Walk(link, TransformDistance, 0, _ => PlayerMainPanel.Get<TransferBar>()?.ShowTransferSlider(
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

    /// <param name="hasWaited">Whether the other objects have had time to appear.</param>
    private void OpenSecret(Task quest, string url, bool hasWaited = false)
    {
        int zone = UtilTools.IntParse(url.Split(',')[0]);
        bool isThere = TemplateManager.GetTemplateData<SecretItemData>()?.Find(zone)?.SceneID == GameSceneManager.sceneID;
        if (isThere && FindNextEnemy() is { } enemy)
            Walk($"{GameSceneManager.sceneID}", enemy.Position, ArrivalDistance, 0, road => road.StartFight(quest), canTransfer: false);
        else if (isThere && !hasWaited)
            RunWhen(() => FindNextEnemy() is not null, SpawnSeconds, () => OpenSecret(quest, url, hasWaited: true));
        else if (UtilTools.IntParse(quest.Scene) >= TeamZoneMark)
            UIManager.CreatePanel<TeamSecretPanel>(window => window.ShowZone(TeamAims.GetTeamTypeByObjectId(zone)?.ID ?? 0));
        else
            Role.Get<SecretScenes>().OpenSecretPanel(zone);
    }

    /// <summary>The next enemy to fight in a dungeon: the nearest boss or elite or, without any, the nearest other one.</summary>
    private CGameObject? FindNextEnemy() => ObjectManager.CanBeAttackObjects
        .Where(static enemy => enemy is CNpcObject && HangUpManager.Finding?.Exist(enemy) == true)
        .OrderByDescending(static enemy => CNpcObject.bCheckBoss(enemy) || CNpcObject.bCheckElite(enemy))
        .ThenBy(enemy => Vector3.Distance(enemy.Position, Role.Position)).FirstOrDefault();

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
