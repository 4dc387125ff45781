using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>Shows a card at the start of each chapter.</summary>
public sealed class Chapters : RoleFeature
{
    /// <summary>The request for the card. It is kept across scene changes, since the quest may be over by then.</summary>
    private static Interruptions.Request? s_request;
    private static double s_fadesAt;

    /// <summary>Whether a card is shown or still to come.</summary>
    internal static bool IsPending => s_request is { IsOver: false } || World.Current.Clock.RealTime < s_fadesAt;

    public override void OnReady()
    {
        var quests = Role.Get<QuestLog>().taskRecordData;
        quests.Changed.Add(this, news =>
        {
            if (news.Mode == RecordMode.ADD)
                AnnounceChapter(news.Item);
        });
        AnnounceChapter(quests.GetMainTask());
    }

    /// <summary>Announces the chapter that begins with this quest, unless the server has stored that it was shown.</summary>
    private void AnnounceChapter(TaskRecordItem row)
    {
        if (row.taskNo != 0 && row.Template is { Chapter: > 0, Type: TaskType.Type.QUEST_TYPE_MAIN } quest
            && quest.ID != Role.IntOf(ObjPropDefine.ChapterID, 0))
        {
            s_request?.End();
            s_request = Interruptions.Ask(Speech.Moment, () => Open(quest.Chapter, quest.ID));
        }
    }

    private static void Open(int chapter, int quest)
    {
        QuestLog.OnLogicChapterEnd(quest);
        s_fadesAt = World.Current.Clock.RealTime + ChapterOpenPanel.ReadSeconds;
        UIManager.CreatePanel<ChapterOpenPanel>(card => card.Show(chapter));
    }
}
