using Orrin.Client.MainView;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Objects.Stages;

namespace Orrin.Client.Quests.Stages;

/// <summary>The main window in the first battle: two skills are unlocked, and the player learns to dodge.</summary>
public sealed class FirstBattleStage : PlayerMainPanelStage
{
    protected override void Open()
    {
        base.Open();
        foreach (int done in (int[])[309004, 309005])
            SampleServer.AddRow(DataViewRecordNameDefine.TaskRecordId, done, 1, "0", "1", 3, 0, "", "");
        var lesson = PlayerMainPanel.Get<TeachingBlock>()!;
        lesson.InitBattleGuide();
        lesson.ShowShanbiBtn();
    }
}

/// <summary>The main window while a demonstration of leaps waits for the player's next one.</summary>
public sealed class LeapLessonStage : PlayerMainPanelStage
{
    protected override void Open()
    {
        base.Open();
        PlayerMainPanel.Get<TeachingBlock>()!.ShowQGGuide(QinggongStage.Sprint);
    }
}
