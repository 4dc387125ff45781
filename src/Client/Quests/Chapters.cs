using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Quests;

/// <summary>Opens each chapter of the story with a card, before its first quest.</summary>
public sealed class Chapters : RoleFeature
{
    /// <summary>Waits behind doors, too: by then, its quest may be over.</summary>
    private static Interruptions.Turn? s_turn;
    private static double s_readUntil;

    /// <summary>A card is there to be read, or still to come.</summary>
    internal static bool IsAwaited => s_turn is { IsOver: false } || World.Current.Clock.RealTime < s_readUntil;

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

    /// <summary>The server remembers the quest whose chapter the player has seen begin.</summary>
    private void Announce(TaskRecordItem row)
    {
        if (row.taskNo != 0 && row.Template is { Chapter: > 0, Type: TaskType.Type.QUEST_TYPE_MAIN } quest
            && quest.ID != Role.IntOf(ObjPropDefine.ChapterID, 0))
        {
            s_turn?.End();
            s_turn = Interruptions.Ask(Speech.Moment, () => Open(quest.Chapter, quest.ID));
        }
    }

    private static void Open(int chapter, int quest)
    {
        QuestLog.OnLogicChapterEnd(quest);
        s_readUntil = World.Current.Clock.RealTime + ChapterOpenPanel.UntilFading;
        UIManager.CreatePanel<ChapterOpenPanel>(card => card.Show(chapter));
    }
}
