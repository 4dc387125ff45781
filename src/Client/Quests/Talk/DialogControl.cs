using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Combat;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests.Talk;

/// <summary>Starts dialogues.</summary>
public class DialogControl : Component
{
    private const string NextStageTimer = "DialogNextStage";
    private const double RetryDelaySeconds = 0.6;
    private const string WaitTimer = "DialogPatience";
    private const double CheckIntervalSeconds = 0.1;

    /// <summary>If the role moves further than this, a postponed dialogue is dropped.</summary>
    private const float MaxWaitDistance = 6;

    private static bool IsDialogOpen =>
        UIManager.GetPanelScript<TaskDialoguePanel>()?.IsShow() == true || UIManager.IsPending<TaskDialoguePanel>();

    /// <summary>Starts the dialogue of a quest.</summary>
    /// <param name="npcId">The speaker.</param>
    /// <param name="npcId2">A second NPC, or "".</param>
    public static void Talk(Task task, string npcId, string npcId2)
    {
        if (QuestLog.CheckTaskHadDone(task.ID, showTip: false))
            return;
        if (!DLCManager.CanRoleContinueGame())
            DLCManager.CheckAndUpdate();
        else if (task.IntroduceNPCCG > 0 && npcId2.Length == 0)
            PlayIntroduceCG(task);
        else
            StartTaskDialog(task, npcId, npcId2, needTween: true);
    }

    public static void StartTaskDialog(Task task, string npcId, string npcId2, bool needTween) => Open(new()
    {
        talkId = task.TalkID,
        callFunction = () => QuestLog.OnLogicTaskDialogEnd(task.ID, npcId),
        sound = task.Sound,
        b_TaskAuto = task.ClientAutoDo == 1,
        npcId = npcId,
        npcId2 = npcId2,
        needTween = needTween,
    });

    /// <summary>Introduces the NPC of a quest in a short cutscene, and then starts the dialogue.</summary>
    public static void PlayIntroduceCG(Task task)
    {
        if (SequenceControl.isTotlePlaying || TemplateManager.GetTemplateData<CGData>()?.Find(task.IntroduceNPCCG) == null)
            return;
        SequenceControl.StarCG(CGMode.LocalCG, task.IntroduceNPCCG);
        QuestRoad.AfterCutscene(() => StartTaskDialog(task, task.NpcList, "", needTween: true));
    }

    public static void StartCommonDialog(string talkId, string npcId, string sound, Action? onDialogOver, bool auto) =>
        Open(new() { talkId = talkId, npcId = npcId, sound = sound, callFunction = onDialogOver, b_Auto = auto });

    /// <param name="npcDialogPos">The position of the camera relative to the speaker.</param>
    public static void StartCommonDialog(string talkId, string npcId, Vector3 npcDialogPos, Vector3 npcDialogRot, Action? onDialogOver) =>
        Open(new() { talkId = talkId, npcId = npcId, npcDialogPos = npcDialogPos,
            npcDialogRot = npcDialogRot, callFunction = onDialogOver });

    /// <summary>Leads the player through accepting a quest or handing it in.</summary>
    public static void StartStageDialog(Task task, TaskStages stage, string npcId)
    {
        if (UIManager.HasPanel<TaskStagePanel>())
        {
            // The window of the previous quest may still be closing.
            TimerManager.AddDelayTimer(NextStageTimer, RetryDelaySeconds, _ =>
            {
                if (!UIManager.HasPanel<TaskStagePanel>() && IsAt(task, stage))
                    StartStageDialog(task, stage, npcId);
            });
            return;
        }
        if (!IsDialogOpen && TryPostpone(() =>
        {
            if (IsAt(task, stage))
                StartStageDialog(task, stage, npcId);
        }))
            return;
        string talk = stage == TaskStages.TASK_STAGE_LOCK ? task.ActiveTaskDialog : task.SubmitTaskDialog;
        if (talk.Length > 0)
            StartCommonDialog(talk, npcId, task.Sound, () => TaskStagePanel.Show(task.ID, stage, npcId), auto: false);
        else if (task.Type == TaskType.Type.QUEST_TYPE_CAMP_BATTLE && stage == TaskStages.TASK_STAGE_SUBMIT)
            QuestLog.OnLogicSubmitTask(task.ID);
        else
            TaskStagePanel.Show(task.ID, stage, npcId);
    }

    /// <summary>
    /// Plays a dialogue, and stops the role. It can be delayed, for example by a cutscene, or dropped, for example during another dialogue.
    /// </summary>
    public static void Open(Dialogue talk)
    {
        if (SequenceControl.isTotlePlaying)
        {
            QuestRoad.AfterCutscene(() => Open(talk));
            return;
        }
        if (talk.talkId.Length == 0 || !GameSceneManager.mbSceneLoaded || IsDialogOpen || TryPostpone(() => Open(talk)))
            return;
        ObjectManager.mRole?.StopActions(StopReason.Dialogue);
        Dialogue.LastSpeaker = talk.npcId;
        UIManager.HidePanel<SkillBlackEffect>();
        UIManager.CreatePanel<TaskDialoguePanel>(window => window.Play(talk));
    }

    private static bool IsAt(Task task, TaskStages stage) =>
        ObjectManager.mRole?.Get<QuestLog>().taskRecordData.GetTaskById(task.ID).taskStage == stage;

    /// <summary>Postpones a dialogue while something covers the world.</summary>
    private static bool TryPostpone(Action talk)
    {
        if (!UIManager.IsWorldCovered || ObjectManager.mRole is not { } role)
            return false;
        var position = role.Position;
        TimerManager.AddTimerRepeat(WaitTimer, CheckIntervalSeconds, _ =>
        {
            bool isNear = ObjectManager.mRole == role && !role.Dead && GameScene.FlatDistance(role.Position, position) < MaxWaitDistance;
            if (isNear && UIManager.IsWorldCovered)
                return;
            TimerManager.Destroy(WaitTimer);
            if (isNear)
                talk();
        });
        return true;
    }
}
