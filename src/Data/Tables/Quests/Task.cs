namespace Orrin.Data.Tables;

/// <summary>A quest (task) that roles are given.</summary>
public class Task : ITemplate<int>
{
    /// <summary>The <see cref="PreQuestList"/> of quests that need no other quest first. It always counts as done.</summary>
    public const int NoPreviousTask = 1;

    public int ID { get; set; }
    public int AutoSubmit { get; set; }

    /// <summary>The NPC who gives it. A main quest with "N" starts by itself.</summary>
    public string ActiveTaskNpc { get; set; } = "";

    /// <summary>The NPC to whom it is handed in.</summary>
    public string SubmitTaskNpc { get; set; } = "";
    [KeyOf(typeof(DialogueData))] public string ActiveTaskDialog { get; set; } = "";

    /// <summary>
    /// Further texts of the quest, listed here so that missing ones are found: <see cref="SimpleDesc"/> with "_1" for the offer and "_3"
    /// for handing it in, and <see cref="Desc"/> with "_3" for the thanks.
    /// </summary>
    [RunTime, KeyOf(typeof(TaskStringData))] public string StageDescs { get; set; } = "";

    /// <summary>The NPCs of the quest, listed here so that missing positions are found.</summary>
    [RunTime, KeyOf(typeof(TargetPositionData))] public string Givers { get; set; } = "";
    public string Position { get; set; } = "";
    [KeyOf(typeof(DialogueData))] public string SubmitTaskDialog { get; set; } = "";
    [KeyOf(typeof(TaskStringData))] public string Title { get; set; } = "";
    public TaskType.Type Type { get; set; }

    /// <summary>What completes it.</summary>
    public TaskType.SubType CriteriaType { get; set; }
    [KeyOf(typeof(AwardData))] public string AwardID { get; set; } = "";
    public int Count { get; set; }
    [KeyOf(typeof(TaskStringData))] public string Desc { get; set; } = "";

    /// <summary>What the list says while the player does it.</summary>
    [KeyOf(typeof(TaskStringData))] public string SimpleDesc { get; set; } = "";
    [KeyOf(typeof(DialogueData))] public string TalkID { get; set; } = "";

    /// <summary>The ids of what is gathered or collected, between commas; or one id, of the object to use or the dungeon to beat.</summary>
    public string QuestItem { get; set; } = "";

    /// <summary>The first of them.</summary>
    [Derived] public string taskItem { get; set; } = "";

    /// <summary>The cutscene that belongs to it.</summary>
    [KeyOf(typeof(CGData))] public int CG { get; set; }

    /// <summary>0 highlights its entry in the quest list when it changes.</summary>
    public int isShow { get; set; }

    /// <summary>What the role transforms into for the quest.</summary>
    public string TransformResource { get; set; } = "";

    /// <summary>The seconds that gathering or turning into something takes.</summary>
    public float CDTime { get; set; }
    public int Switch { get; set; }
    public int Chapter { get; set; }

    /// <summary>The cutscene that introduces the NPC.</summary>
    [KeyOf(typeof(CGData))] public int IntroduceNPCCG { get; set; }
    public int TaskStar { get; set; }

    /// <summary>The scene's id, or a formula for it. Quests for team zones have 900 in its place.</summary>
    public string Scene { get; set; } = "";

    /// <summary>The role level from which the tracker lists a guide or guild quest.</summary>
    public int ShowLevel { get; set; }

    /// <summary>The icon of the button that gathers.</summary>
    public string CollectImage { get; set; } = "";

    /// <summary>The minimum role level for a spying quest. The maximum is <see cref="MaxLevel"/>.</summary>
    public int AcceptLevel { get; set; }
    public int MaxLevel { get; set; }
    public int AutoFindPath { get; set; }
    public int IsAuto { get; set; }

    /// <summary>A further effect on the screen when it is done.</summary>
    [KeyOf(typeof(EffectsData))] public string ExtraCompleteUIEff { get; set; } = "";
    public string NpcList { get; set; } = "";

    /// <summary>A dialogue that appears as a tip when the quest begins, after <see cref="DelayTaskTip"/> seconds.</summary>
    [KeyOf(typeof(DialogueData))] public string TaskTip { get; set; } = "";
    public float DelayTaskTip { get; set; }

    /// <summary>The demonstration of leaps that the player sees: its id without the career at the end.</summary>
    public string ShowQG { get; set; } = "";

    /// <summary>1 lets <see cref="TalkID"/> go on, and gathering begin, by themselves.</summary>
    public int ClientAutoDo { get; set; }

    /// <summary>The phase of the story to which the quest moves the role; 0 for none.</summary>
    public int GroupID { get; set; }

    /// <summary>The quest that must be done before; 1 for none.</summary>
    public int PreQuestList { get; set; }
    public bool AutoTip { get; set; }
    public string Sound { get; set; } = "";

    public int GetKey() => ID;

    /// <summary>Whether the player meets the quest's conditions.</summary>
    /// <param name="hasDone">Whether the player has finished a quest.</param>
    /// <param name="canTakeGuildQuest">Whether the player has no guild quest now, and can still get one today.</param>
    public bool IsOpen(Func<int, bool> hasDone, Func<bool> canTakeGuildQuest) =>
        (PreQuestList == NoPreviousTask || hasDone(PreQuestList)) && (Type != TaskType.Type.QUEST_TYPE_GUILD || canTakeGuildQuest());

    public void Init()
    {
        taskItem = QuestItem.Split(',')[0];
        bool isOffered = Type == TaskType.Type.QUEST_TYPE_MAIN && ActiveTaskNpc != "N";
        Givers = ActiveTaskNpc == "N" ? SubmitTaskNpc : $"{ActiveTaskNpc},{SubmitTaskNpc}";
        StageDescs = (isOffered ? $"{SimpleDesc}_1," : "") + (SubmitTaskNpc.Length > 0 ? $"{SimpleDesc}_3,{Desc}_3" : "");
    }
}

[Asset("Task")]
public class TaskData : TemplateDict<int, Task>
{
    public Task? GetTpl(int id) => Find(id);
}
