/*
 * Shows one quest in the tracker and keeps its text and countdown current. The tracker hands
 * changed rows to OnRefresh, which rebuilds the text, plays an effect for a new description and
 * asks for a new sort when the finished state changes. Quest types with a daily count also request
 * that count, and OnCount brings it into the text through another refresh. The main quest's entry
 * borrows a node of the layout, so ending it only hides the node.
 */
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using static Orrin.Data.Tables.TaskType.Type;

namespace Orrin.Client.Quests;

/// <summary>The entry of a quest in the main window.</summary>
public sealed class QuestEntry : FastTaskInfo
{
    private const int UpdateSound = 116;

    /// <summary>The font size in the quests' texts, which are written for the quest window, and the font size in the tracker.</summary>
    private const string WindowSize = "<size=18>", ListSize = "<size=16>";

    private readonly bool _isOwn;
    private readonly Task _task;
    private readonly string _timer;
    private TaskRecordItem _row;
    private bool _isFinished;
    /// <summary>
    /// The description before its values are filled in, so progress from 1 to 2 of 5 isn't taken
    /// for a new text. Empty until the first refresh.
    /// </summary>
    private string _lastString = "";
    private string _count = "";

    /// <param name="isOwn">Whether the node is a copy that is destroyed with the entry.</param>
    internal QuestEntry(QuestTracker tracker, TaskRecordItem row, Node node, bool isOwn) : base(tracker, node)
    {
        (_isOwn, _task, _timer) = (isOwn, row.Template!, $"FastTaskInfo{row.taskNo}");
        node.Active = true;
        Find<Text>("TypeText").Content = TextManager.GetUIString(_task.Type.ToString());
        Find<Text>("CountDown").Node.Active = false;
        OnRefresh(row);
        if (!HasDayCount(_task))
            return;
        Role?.Get<QuestLog>().taskInfoCallBack.Add(this, OnCount);
        QuestLog.OnLogicRequestDetialInfo(_task.Type);
    }

    /// <summary>Also valid after the quest's row was removed.</summary>
    public override bool IsFinished => _isFinished;

    public override int GetWeight() =>
        _task.Type == QUEST_TYPE_MAIN
            ? MainWeight
            : TemplateManager.GetTemplateData<TaskSortWeightData>()?.Find((byte)_task.Type)?.Weight ?? 0;

    public override void OnClick() =>
        Role?.Get<QuestRoad>().StartTask(TaskManager.LinkOf(_task, _row.taskStage), _task.ID, _row.taskStage, crossPathFind: false);

    public override void OnRefresh(TaskRecordItem row)
    {
        bool wasFinished = _lastString.Length > 0 && IsFinished;
        (_row, _isFinished) = (row, row.isFinished);
        string text = TaskManager.Describe(_task, row.taskStage);
        // A click action or countdown set for an earlier step ends once the quest can be handed
        // in.
        if (row.taskStage is TaskStages.TASK_STAGE_SUBMIT or TaskStages.TASK_STAGE_FREE_SUBMIT)
            Revert();
        Find<Text>("MainText").Content = Fill(UtilTools.RemoveUrl(text)).Replace("\\n", "\n").Replace(WindowSize, ListSize);
        if (text != _lastString && _lastString.Length > 0)
            PlayUpdateEffect();
        _lastString = text;
        // In the constructor this can sort a list that doesn't hold the entry yet; the tracker
        // sorts again after adding it.
        if (IsFinished != wasFinished)
            Tracker.SortTaskList();
    }

    public override void AddCountDown(int seconds)
    {
        var countDown = Find<Text>("CountDown");
        countDown.Node.Active = true;
        TimerManager.AddTimerCount(_timer, seconds, (count, _) =>
        {
            // At 0 the last time shown stays, until Revert hides it.
            if (count > 0 && countDown != null)
                countDown.Content = UtilTools.TimeFormatWithoutHour(count);
        });
    }

    public override void Revert()
    {
        base.Revert();
        TimerManager.Destroy(_timer);
        Find<Text>("CountDown").Node.Active = false;
    }

    public override void OnDestory()
    {
        TimerManager.Destroy(_timer);
        if (_isOwn)
        {
            base.OnDestory();
            return;
        }
        End();
        Node.Active = false;
    }

    internal override void MoveTo(int index)
    {
        // The layout's own node for the main quest keeps its place.
        if (_isOwn)
            base.MoveTo(index);
    }

    /// <summary>Reads a progress value: "3", or the second number of "1,3".</summary>
    private static int Number(string progress) => UtilTools.IntParse(progress.Split(',')[^1]);

    /// <summary>Whether the quest's text can also show a count of the day's quests of this type.</summary>
    public static bool HasDayCount(Task quest) => quest.Type is QUEST_TYPE_DAILY or QUEST_TYPE_GUILD or QUEST_TYPE_OFFER or QUEST_TYPE_CAMP;

    private string Fill(string text)
    {
        object[] counts = [Number(_row.curProgress), Number(_row.totalProgress)];
        // The quests' texts depend on this order. The title is value 0. With a daily count, that
        // count is value 1 and the progress numbers are 2 and 3; without it they are 1 and 2.
        object[] values = HasDayCount(_task)
            ? [Title, _count, .. counts]
            : [Title, .. counts];
        try
        {
            return UtilTools.FormatWith(text, values);
        }
        catch (FormatException error)
        {
            LogSystem.LogError($"The text of quest {_task.ID} asks for more than there is: {error.Message}");
            return text;
        }
    }

    private string Title => $"<color=#E3C88F>{TaskManager.GetString(_task.Title)}</color>";

    private void OnCount(QuestLog.QuestCount count)
    {
        if (count.Type != _task.Type)
            return;
        // Offers are counted in rounds: with 7 done and rounds of 5, the text is "2/5", and with
        // 10 done it is "0/5". The minimum of 1 prevents a division by zero.
        int offers = Math.Max(1, GameConfigManager.GetIntVal("OfferTotle"));
        _count = count.Type == QUEST_TYPE_OFFER ? $"{count.Done % offers}/{offers}" : $"{count.Done}/{count.Total}";
        // Fills the new count into the text of the known row. An unchanged description plays no
        // effect.
        OnRefresh(_row);
    }

    /// <summary>Plays the effect for a new quest or a new step.</summary>
    internal void PlayUpdateEffect()
    {
        // A nonzero isShow turns the effect off.
        if (_task.isShow != 0 || GameSceneManager.bInBattleGuideScene())
            return;
        EffectControl.PlayUIEffect("EUI_Mission_Complete01", Node.FindChild("EffectNode")!);
        SoundControl.PlayUIAudio(UpdateSound);
    }
}
