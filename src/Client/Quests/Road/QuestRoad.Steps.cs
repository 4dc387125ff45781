using System.Numerics;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>Steps for which the role usually walks somewhere first.</summary>
public sealed partial class QuestRoad
{
    /// <summary><see cref="HangUpManager"/> ends the timer with this name, too.</summary>
    private const string CombatTimer = "HangUpKey";
    private const string NoNpc = "N";
    private const float FightDelaySeconds = 0.5f;

    /// <summary>The distances that count as arrived.</summary>
    private const float ArrivalDistance = 4, TransformDistance = 5, TalkDistance = 6;

    /// <summary>How far the role stops before an NPC, or before something to destroy.</summary>
    private const float StopBeforeNpc = 2.5f, StopBeforeObject = 5;

    /// <summary>Splits a link. If it hasn't the expected number of parts, the player is told that the quest can't go on.</summary>
    private static bool Split(string url, int minParts, int maxParts, Task quest, out string[] parts)
    {
        parts = url.Split(',');
        bool fits = url.Length > 0 && parts.Length >= minParts && parts.Length <= maxParts;
        if (!fits)
            GiveUp($"the link \"{url}\" of quest {quest.ID} doesn't fit {quest.CriteriaType}");
        return fits;
    }

    /// <summary>Walks to a position of the table, also into another scene.</summary>
    private void Walk(string positionId, float distance, float offset, Action<QuestRoad>? onArrival, bool canTransfer = true)
    {
        if (TemplateManager.GetTemplateData<TargetPositionData>()?.Find(positionId) is { } row)
            Walk($"{(int)Expression.Express(row.SceneID)}", row.position, distance, offset, onArrival, canTransfer);
        else
            GiveUp($"there is no position {positionId}");
    }

    /// <param name="onArrival">
    /// Called on arrival, with the <see cref="QuestRoad"/> that the role has then: a scene change on the way creates a new one.
    /// </param>
    private void Walk(string scene, Vector3 position, float distance, float offset, Action<QuestRoad>? onArrival,
        bool canTransfer = true) =>
        FindRoadTool.FindPath(scene, position, distance, onArrival is null ? null : () =>
        {
            if (ObjectManager.mRole is { } role)
                onArrival(role.Get<QuestRoad>());
        }, null, offset, canTransfer && !_walksAcrossScenes);

    /// <summary>Moves the role to the quest's phase of the story, if it has one. For a timed fight, starts the fight instead.</summary>
    private static void CheckNoticeServer(Task quest)
    {
        if (quest.Type == TaskType.Type.QUEST_TYPE_OFFER)
            QuestLog.TeamOfferSwitchGroup();
        else if (quest.GroupID != 0)
            QuestLog.OnLogicSwitchGroup(quest.ID);
    }

    /// <summary>Acts as if the role had just entered the quest's area.</summary>
    private static void TriggerArea(Task quest)
    {
        if (!QuestLog.CheckTaskHadDone(quest.ID, showTip: false) && CheckPosManager.GetCheckPos(quest.ID) is { } check)
            CheckPosManager.EnterNow(check);
    }

    private void OnToFindMonster(string url, Task quest)
    {
        if (quest.Type == TaskType.Type.QUEST_TYPE_RECOVER)
            GoRecovering();
        else if (Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], ArrivalDistance, 0, road => road.StartFight(quest));
    }

    private void GoRecovering()
    {
        if (Role.IsJionGuild())
        {
            UIManager.CreatePanel<NightCityTransformPanel>();
            return;
        }
        int scene = TemplateManager.GetTemplateData<SceneClientData>()?.GetSuitScene(Role.mLevel) ?? 0;
        if (TemplateManager.GetTemplateData<SceneClientData>()?.Find(scene) is { } city)
            Walk($"{scene}", city.bornPos, 2, 0, null);
    }

    private void StartFight(Task quest)
    {
        if (quest.IntroduceNPCCG > 0 && Role.IntOf(ObjPropDefine.PropGroupID, -1) == -1)
        {
            SequenceControl.StarCG(CGMode.LocalCG, quest.IntroduceNPCCG);
            AfterCutscene(() =>
            {
                CheckNoticeServer(quest);
                StartCombatSoon(quest.ID);
            });
            return;
        }
        CheckNoticeServer(quest);
        TimerManager.Destroy(CombatTimer);
        if (quest.Type != TaskType.Type.QUEST_TYPE_OFFER)
            StartCombatSoon(quest.ID);
    }

    /// <summary>
    /// Starts auto combat. Once the quest's goal is reached, it ends as soon as no enemy is near. In the night cities it goes on.
    /// </summary>
    private static void StartCombatSoon(int taskId) => TimerManager.AddDelayTimer(CombatTimer, FightDelaySeconds, _ =>
        HangUpManager.SetHangUp(GameSceneManager.bInNightCity() ? null : () => IsGoalReached(taskId)));

    /// <summary>Quests that needn't be handed in are removed when they are done.</summary>
    private static bool IsGoalReached(int taskId) => ObjectManager.mRole?.Get<QuestLog>().taskRecordData is not { } quests
        || !quests.HasKey(taskId) || quests.GetTaskById(taskId).taskStage != TaskStages.TASK_STAGE_ACTIVE;

    /// <summary>Calls back once when the current cutscenes are over, but not if the role leaves the scene.</summary>
    internal static void AfterCutscene(Action action)
    {
        SequenceControl.onCGCompleteCallbacks.AppendCalls(Once);

        void Once(params object?[] args)
        {
            SequenceControl.onCGCompleteCallbacks.RemoveCalls(Once);
            if (args is not [true])
                action();
        }
    }

    private void OnToFindMonster2(string url, Task quest)
    {
        if (Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], ArrivalDistance, 0, static _ => HangUpManager.SetHangUp());
    }

    private void OnTalkNotCreateNpc(string url, Task quest)
    {
        CheckNoticeServer(quest);
        if (Split(url, 1, 2, quest, out var parts))
            Walk(parts[0], ArrivalDistance, StopBeforeNpc, _ => DialogControl.Talk(quest, parts[0], parts.ElementAtOrDefault(1) ?? ""));
    }

    private void OnFindRoadTask(string url, Task quest)
    {
        if (Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], ArrivalDistance, parts[0].Contains("npc") ? 2 : 0, _ => CheckNoticeServer(quest));
    }

    private void OnGatherTask(string url, Task quest)
    {
        if (Split(url, 2, 2, quest, out var parts))
            Walk(parts[0], ArrivalDistance, 0, _ =>
            {
                StartAction(quest, automatically: quest.ClientAutoDo == 1);
                CheckNoticeServer(quest);
            });
    }

    private void OnEscortPathFinding(string url, Task quest)
    {
        CheckNoticeServer(quest);
        if (!Role.Get<Convoys>().Follow(fights: false) && Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], ArrivalDistance, 0, _ => CheckNoticeServer(quest), canTransfer: false);
    }

    private void OnConvoyPathFinding(string url, Task quest)
    {
        if (!Role.Get<Convoys>().Follow(fights: true) && Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], ArrivalDistance, 0, road =>
            {
                road.Role.Get<Convoys>().JoinAtStart();
                CheckNoticeServer(quest);
            });
    }

    private void OnAnswerTask(string url, Task quest)
    {
        if (Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], ArrivalDistance, parts[0].Contains("npc") ? StopBeforeNpc : 0, _ => QuestLog.OnLogicStartAnswer(quest.ID));
    }

    /// <summary>The id of the position for the quest's current step. The link has one for each step.</summary>
    private string? CurrentTarget(string url, Task quest) =>
        url.Length == 0 ? null
            : url.Split(',').ElementAtOrDefault(UtilTools.IntParse(Log.taskRecordData.GetTaskById(quest.ID).curProgress));

    private void OnStealInfo(string url, Task quest)
    {
        if (CurrentTarget(url, quest) is { } positionId)
            Walk(positionId, ArrivalDistance, StopBeforeNpc, _ => TriggerArea(quest));
    }

    private void OnDestoryTask(string url, Task quest)
    {
        if (Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], ArrivalDistance, StopBeforeObject, _ => TriggerArea(quest));
    }

    /// <summary>For quests that ask for another kind of quest: continues one that the player has, or lets the player choose one.</summary>
    private void ContinueOrBegin(TaskType.Type kind, Action begin)
    {
        if (Log.taskRecordData.GetTaskList(kind) is [var begun, ..])
            DoTask(begun.taskNo, byServer: false);
        else
            begin();
    }

    private void OnEscortTriger(string url, Task quest)
    {
        if (Role.linkNPC != null && CurrentTarget(url, quest) is { } positionId)
            Walk(positionId, ArrivalDistance, 0, _ => DialogControl.StartCommonDialog(
                quest.TalkID, positionId, quest.Sound, () => QuestLog.OnLogicTigerEscortEvent(quest.ID, positionId), auto: true),
                canTransfer: false);
    }

    private void OnDestoryRepairBuildingTask(string url, Task quest)
    {
        if (Split(url, 2, 2, quest, out var parts))
            Walk(parts[0], ArrivalDistance, 0, _ => StartAction(quest, automatically: true));
    }

    /// <summary>Shows the button for the quest's action, or starts the action.</summary>
    private static void StartAction(Task quest, bool automatically)
    {
        if (QuestLog.CheckTaskHadDone(quest.ID, showTip: false))
            return;
        TriggerArea(quest);
        if (automatically)
            PlayerMainPanel.Get<GatherBlock>()?.StartAutomatically(quest.ID);
    }

    /// <summary>Begins a quest or hands it in, mostly with an NPC to whom the role walks first.</summary>
    private void OnChangeTaskStage(string url, Task quest, TaskStages stage)
    {
        if (quest.Type == TaskType.Type.QUEST_TYPE_KIDNAP)
        {
            if (Role.Get<Hostages>().FindTaskTarget() is { } target)
                Walk($"{(int)Expression.Express(target.SceneID)}", target.Pos, TalkDistance, StopBeforeNpc,
                    _ => TaskStagePanel.Show(quest.ID, stage, target.NpcClientID));
            return;
        }
        bool needsNoNpc = stage == TaskStages.TASK_STAGE_LOCK && quest.ActiveTaskNpc == NoNpc;
        if (url.Length == 0 && needsNoNpc)
            QuestLog.OnLogicActiveTask(quest.ID);
        else if (Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], TalkDistance, StopBeforeNpc, road => road.TalkToNpc(quest, stage, parts[0], needsNoNpc));
    }

    private void TalkToNpc(Task quest, TaskStages stage, string npcId, bool needsNoNpc)
    {
        _walkedToGiverOf = quest.ID;
        if (needsNoNpc)
            QuestLog.OnLogicActiveTask(quest.ID);
        else
            DialogControl.StartStageDialog(quest, stage, npcId);
    }
}
