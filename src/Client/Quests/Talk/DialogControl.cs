using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Combat;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests.Talk;

/// <summary>Begins talks. While one goes on, or the scene isn't there yet, another doesn't begin.</summary>
public class DialogControl : Component
{
    private const string NextStage = "DialogNextStage";
    private const double Leaving = 0.6;
    private const string Patience = "DialogPatience";
    private const double PatiencePeriod = 0.1;

    /// <summary>Whoever has gone farther has other plans.</summary>
    private const float Hearing = 6;

    private static bool IsTalking =>
        UIManager.GetPanelScript<TaskDialoguePanel>()?.IsShow() == true || UIManager.IsAwaited<TaskDialoguePanel>();

    /// <summary>The talk that a quest asks for. Its end is told to the server.</summary>
    /// <param name="npcId">With whom.</param>
    /// <param name="npcId2">Who stands beside, or "".</param>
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

    /// <summary>Presents the NPC of a quest in a short cutscene, and lets him speak after it.</summary>
    public static void PlayIntroduceCG(Task task)
    {
        if (SequenceControl.isTotlePlaying || TemplateManager.GetTemplateData<CGData>()?.Find(task.IntroduceNPCCG) == null)
            return;
        SequenceControl.StarCG(CGMode.LocalCG, task.IntroduceNPCCG);
        QuestRoad.AfterCutscene(() => StartTaskDialog(task, task.NpcList, "", needTween: true));
    }

    /// <summary>A talk after which something else happens.</summary>
    public static void StartCommonDialog(string talkId, string npcId, string sound, Action? onDialogOver, bool auto) =>
        Open(new() { talkId = talkId, npcId = npcId, sound = sound, callFunction = onDialogOver, b_Auto = auto });

    /// <param name="npcDialogPos">Where the camera stands, seen from the speaker.</param>
    public static void StartCommonDialog(string talkId, string npcId, Vector3 npcDialogPos, Vector3 npcDialogRot, Action? onDialogOver) =>
        Open(new() { talkId = talkId, npcId = npcId, npcDialogPos = npcDialogPos,
            npcDialogRot = npcDialogRot, callFunction = onDialogOver });

    /// <summary>The words with which somebody gives a quest or takes it back, and then the quest itself.</summary>
    public static void SpeakOfStage(Task task, TaskStages stage, string npcId)
    {
        if (UIManager.HasPanel<TaskStagePanel>())
        {
            // That of the quest before may just be leaving.
            TimerManager.AddDelayTimer(NextStage, Leaving, _ =>
            {
                if (!UIManager.HasPanel<TaskStagePanel>() && IsAt(task, stage))
                    SpeakOfStage(task, stage, npcId);
            });
            return;
        }
        if (!IsTalking && IsPutOff(() =>
        {
            if (IsAt(task, stage))
                SpeakOfStage(task, stage, npcId);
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

    /// <summary>Plays a talk, unless one goes on. The role stops for it.</summary>
    public static void Open(Dialogue talk)
    {
        if (SequenceControl.isTotlePlaying)
        {
            QuestRoad.AfterCutscene(() => Open(talk));
            return;
        }
        if (talk.talkId.Length == 0 || !GameSceneManager.mbSceneLoaded || IsTalking || IsPutOff(() => Open(talk)))
            return;
        ObjectManager.mRole?.BreakOff(Interruption.Talk);
        Dialogue.LastSpeaker = talk.npcId;
        UIManager.HidePanel<SkillBlackEffect>();
        UIManager.CreatePanel<TaskDialoguePanel>(window => window.Play(talk));
    }

    private static bool IsAt(Task task, TaskStages stage) =>
        ObjectManager.mRole?.Get<QuestLog>().taskRecordData.GetTaskById(task.ID).taskStage == stage;

    /// <summary>Who has opened a window on the way here looks at it in peace: people wait until he sees them again.</summary>
    private static bool IsPutOff(Action talk)
    {
        if (!UIManager.IsWorldCovered || ObjectManager.mRole is not { } role)
            return false;
        var place = role.Position;
        TimerManager.AddTimerRepeat(Patience, PatiencePeriod, _ =>
        {
            bool isHere = ObjectManager.mRole == role && !role.Dead && GameScene.FlatDistance(role.Position, place) < Hearing;
            if (isHere && UIManager.IsWorldCovered)
                return;
            TimerManager.Destroy(Patience);
            if (isHere)
                talk();
        });
        return true;
    }
}
