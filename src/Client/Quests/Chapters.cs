using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>Opens each chapter of the story with a card, before its first quest.</summary>
public sealed class Chapters : RoleFeature
{
    private const string Timer = "WaitChapterOpen";
    private const double Period = 3;

    public override void OnReady()
    {
        var quests = Role.Get<QuestLog>().taskRecordData;
        quests.Changed.Add(this, news =>
        {
            if (news.Mode == RecordMode.ADD)
                Announce(news.Item);
        });
        Announce(quests.GetMainTask());
    }

    public override void OnLeave() => TimerManager.Destroy(Timer);

    /// <summary>The server remembers the quest whose chapter the player has seen begin.</summary>
    private void Announce(TaskRecordItem row)
    {
        if (row.taskNo != 0 && row.Template is { Chapter: > 0, Type: TaskType.Type.QUEST_TYPE_MAIN } quest && quest.ID != Role.IntOf(ObjPropDefine.ChapterID, 0))
            TimerManager.AddTimerRepeat(Timer, Period, _ => WaitChapterOpen(quest.Chapter, quest.ID));
    }

    /// <summary>The card comes when nothing else wants to be read, and never into a fight.</summary>
    private void WaitChapterOpen(int chapter, int quest)
    {
        if (!Role.IsRoleReady || UIManager.IsPlayerFighting || UIManager.IsWorldCovered)
            return;
        TimerManager.Destroy(Timer);
        QuestLog.OnLogicChapterEnd(quest);
        UIManager.CreatePanel<ChapterOpenPanel>(card => card.Show(chapter));
    }
}
