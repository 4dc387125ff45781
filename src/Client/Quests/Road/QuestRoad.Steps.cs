using System.Numerics;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>The walks to what quests ask for, and what begins there.</summary>
public sealed partial class QuestRoad
{
    private const string HangUpKey = nameof(HangUpKey);
    private const string WaitAutoCollection = nameof(WaitAutoCollection);
    private const string Nobody = "N";
    private const float FightDelay = 0.5f;

    /// <summary>How near to a place is near enough, and how much earlier one stops before a person.</summary>
    private const float Near = 4;
    private const float Nearby = 5;
    private const float TalkNear = 6;
    private const float BeforePerson = 2.5f;

    /// <summary>A link that must have so many parts.</summary>
    private static bool Split(string url, int least, int most, Task quest, out string[] parts)
    {
        parts = url.Split(',');
        bool fits = url.Length > 0 && parts.Length >= least && parts.Length <= most;
        if (!fits)
            GiveUp($"the link \"{url}\" of quest {quest.ID} doesn't fit {quest.CriteriaType}");
        return fits;
    }

    /// <summary>Walks to a place of the table, also into another scene.</summary>
    private void Walk(string placeId, float distance, float offset, Action<QuestRoad>? there, bool canBeCarried = true)
    {
        if (TemplateManager.GetTemplateData<TargetPositionData>()?.Find(placeId) is { } place)
            Walk($"{(int)Expression.Express(place.SceneID)}", place.position, distance, offset, there, canBeCarried);
        else
            GiveUp($"there is no place {placeId}");
    }

    /// <param name="there">What it went for. The role has another road there when a door was on the way, so it is handed over.</param>
    private void Walk(string scene, Vector3 place, float distance, float offset, Action<QuestRoad>? there, bool canBeCarried = true) =>
        FindRoadTool.FindPath(scene, place, distance, there is null ? null : () =>
        {
            if (ObjectManager.mRole is { } role)
                there(role.Get<QuestRoad>());
        }, null, offset, canBeCarried && !_canCrossScene);

    /// <summary>Some quests are done among those who live in the same time of the story.</summary>
    private static void CheckNoticeServer(Task quest)
    {
        if (quest.Type == TaskType.Type.QUEST_TYPE_OFFER)
            QuestLog.TeamOfferSwitchGroup();
        else if (quest.GroupID != 0)
            QuestLog.OnLogicSwitchGroup(quest.ID);
    }

    /// <summary>As if the role had just come into the circle of the quest.</summary>
    private static void ActNearby(Task quest)
    {
        if (!QuestLog.CheckTaskHadDone(quest.ID, showTip: false) && CheckPosManager.GetCheckPos(quest.ID) is { } check)
            CheckPosManager.EnterNow(check);
    }

    private void OnToFindMonster(string url, Task quest)
    {
        if (quest.Type == TaskType.Type.QUEST_TYPE_RECOVER)
            GoRecovering();
        else if (Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], Near, 0, road => road.MeetMonsters(quest));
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

    private void MeetMonsters(Task quest)
    {
        if (quest.IntroduceNPCCG > 0 && Role.IntOf(ObjPropDefine.PropGroupID, -1) == -1)
        {
            SequenceControl.StarCG(CGMode.LocalCG, quest.IntroduceNPCCG);
            AfterCutscene(() =>
            {
                CheckNoticeServer(quest);
                FightSoon(quest.ID);
            });
            return;
        }
        CheckNoticeServer(quest);
        TimerManager.Destroy(HangUpKey);
        if (quest.Type != TaskType.Type.QUEST_TYPE_OFFER)
            FightSoon(quest.ID);
    }

    /// <summary>Fights until the quest has what it counts. In the night cities it fights on, since enemies are back at once.</summary>
    private static void FightSoon(int taskId) => TimerManager.AddDelayTimer(HangUpKey, FightDelay, _ =>
        HangUpManager.SetHangUp(GameSceneManager.bInNightCity() ? null : () => IsOver(taskId)));

    /// <summary>Some quests are gone when they are done, since nobody waits for them.</summary>
    private static bool IsOver(int taskId) => ObjectManager.mRole?.Get<QuestLog>().taskRecordData is not { } quests
        || !quests.HasKey(taskId) || quests.GetTaskById(taskId).taskStage != TaskStages.TASK_STAGE_ACTIVE;

    /// <summary>Runs once when the present cutscenes are over, and leaves what others wait for. Not if the role leaves the scene.</summary>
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
            Walk(parts[0], Near, 0, static _ => HangUpManager.SetHangUp());
    }

    private void OnTalkNotCreateNpc(string url, Task quest)
    {
        CheckNoticeServer(quest);
        if (Split(url, 1, 2, quest, out var parts))
            Walk(parts[0], Near, BeforePerson, _ => DialogControl.Talk(quest, parts[0], parts.ElementAtOrDefault(1) ?? ""));
    }

    private void OnFindRoadTask(string url, Task quest)
    {
        if (Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], Near, parts[0].Contains("npc") ? 2 : 0, _ => CheckNoticeServer(quest));
    }

    private void OnGatherTask(string url, Task quest)
    {
        if (Split(url, 2, 2, quest, out var parts))
            Walk(parts[0], Near, 0, _ =>
            {
                BeginDeed(quest, byItself: quest.ClientAutoDo == 1);
                CheckNoticeServer(quest);
            });
    }

    private void OnEscortPathFinding(string url, Task quest)
    {
        CheckNoticeServer(quest);
        if (!Role.Get<Convoys>().Follow(fights: false) && Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], Near, 0, _ => CheckNoticeServer(quest), canBeCarried: false);
    }

    private void OnConvoyPathFinding(string url, Task quest)
    {
        if (!Role.Get<Convoys>().Follow(fights: true) && Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], Near, 0, road =>
            {
                road.Role.Get<Convoys>().Await();
                CheckNoticeServer(quest);
            });
    }

    private void OnAnswerTask(string url, Task quest)
    {
        if (Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], Near, parts[0].Contains("npc") ? BeforePerson : 0, _ => QuestLog.OnLogicStartAnswer(quest.ID));
    }

    /// <summary>The link names a place for each step of the quest.</summary>
    private string? PresentPlace(string url, Task quest) =>
        url.Length == 0 ? null
            : url.Split(',').ElementAtOrDefault(UtilTools.IntParse(Log.taskRecordData.GetTaskById(quest.ID).curProgress));

    private void OnStealInfo(string url, Task quest)
    {
        if (PresentPlace(url, quest) is { } place)
            Walk(place, Near, BeforePerson, _ => ActNearby(quest));
    }

    private void OnDestoryTask(string url, Task quest)
    {
        if (Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], Near, Nearby, _ => ActNearby(quest));
    }

    /// <summary>Some quests want another one done: the player goes on with what he has, or chooses one.</summary>
    private void GoOnOrBegin(TaskType.Type kind, Action begin)
    {
        if (Log.taskRecordData.GetTaskList(kind) is [var begun, ..])
            DoTask(begun.taskNo, byServer: false);
        else
            begin();
    }

    private void OnEscortTriger(string url, Task quest)
    {
        if (Role.linkNPC != null && PresentPlace(url, quest) is { } place)
            Walk(place, Near, 0, _ => DialogControl.StartCommonDialog(
                quest.TalkID, place, quest.Sound, () => QuestLog.OnLogicTigerEscortEvent(quest.ID, place), auto: true),
                canBeCarried: false);
    }

    private void OnDestoryRepairBuildingTask(string url, Task quest)
    {
        if (Split(url, 2, 2, quest, out var parts))
            Walk(parts[0], Near, 0, _ => BeginDeed(quest, byItself: true));
    }

    /// <summary>Offers what the quest wants done here, or begins with it.</summary>
    private static void BeginDeed(Task quest, bool byItself)
    {
        if (QuestLog.CheckTaskHadDone(quest.ID, showTip: false))
            return;
        ActNearby(quest);
        if (byItself)
            PlayerMainPanel.Get<GatherBlock>()?.StartByItself(quest.ID);
    }

    /// <summary>Walks to the one who gives a quest, or takes it back.</summary>
    private void OnChangeTaskStage(string url, Task quest, TaskStages stage)
    {
        if (quest.Type == TaskType.Type.QUEST_TYPE_KIDNAP)
        {
            if (Role.Get<Hostages>().FindTaskTarget() is { } target)
                Walk($"{(int)Expression.Express(target.SceneID)}", target.Pos, TalkNear, BeforePerson,
                    _ => TaskStagePanel.Show(quest.ID, stage, target.NpcClientID));
            return;
        }
        bool isFree = stage == TaskStages.TASK_STAGE_LOCK && quest.ActiveTaskNpc == Nobody;
        if (url.Length == 0 && isFree)
            QuestLog.OnLogicActiveTask(quest.ID);
        else if (Split(url, 1, 1, quest, out var parts))
            Walk(parts[0], TalkNear, BeforePerson, road => road.MeetGiver(quest, stage, parts[0], isFree));
    }

    private void MeetGiver(Task quest, TaskStages stage, string npcId, bool isFree)
    {
        _ledTo = quest.ID;
        if (isFree)
            QuestLog.OnLogicActiveTask(quest.ID);
        else
            DialogControl.SpeakOfStage(quest, stage, npcId);
    }
}
