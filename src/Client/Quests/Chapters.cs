using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>Opens each chapter of the story with a card, before its first quest.</summary>
public sealed class Chapters : RoleFeature
{
    private Interruptions.Turn? _turn;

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

    public override void OnLeave() => _turn?.End();

    /// <summary>The server remembers the quest whose chapter the player has seen begin.</summary>
    private void Announce(TaskRecordItem row)
    {
        if (row.taskNo != 0 && row.Template is { Chapter: > 0, Type: TaskType.Type.QUEST_TYPE_MAIN } quest
            && quest.ID != Role.IntOf(ObjPropDefine.ChapterID, 0))
        {
            _turn?.End();
            _turn = Interruptions.Ask(Speech.Moment, () => Open(quest.Chapter, quest.ID));
        }
    }

    private static void Open(int chapter, int quest)
    {
        QuestLog.OnLogicChapterEnd(quest);
        UIManager.CreatePanel<ChapterOpenPanel>(card => card.Show(chapter));
    }
}
