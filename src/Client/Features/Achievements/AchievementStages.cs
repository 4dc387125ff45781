/*
 * Fills a sample role and the server's records, then opens the achievement window on one of its
 * tabs. The base stage does the whole setup in Open and reads the virtual Tab only for the final
 * Show, so the two derived stages differ just in the tab they return. Sample data for any of the
 * pages belongs in that shared Open, before the window is shown.
 */
using Orrin.Client.Features.Money;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Achievements;

public class AchievementPanelStage : PanelStage
{
    protected virtual AchievementPanel.AchieveTotalTab Tab => AchievementPanel.AchieveTotalTab.AchieveTab;

    protected override void Open()
    {
        var role = SampleRole.Enter();
        SampleServer.Set(role, ObjPropDefine.AchievementDstValue, 140);
        SampleServer.Set(role, ObjPropDefine.AchievementDstTotal, 750);
        SampleServer.Set(role, ObjPropDefine.PropPeerageLevel, 5);
        SampleServer.Set(role, ObjPropDefine.PropDailyWageID, 5);
        SampleServer.Set(role, ObjPropDefine.PropCurTitle, 2);
        SampleServer.Set(role, ObjPropDefine.PropHighestBattleAbility, 4200);
        SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, "Merit",
            (int)MoneyRecordData.CapitalType.CAPITAL_PUBLIC_OFFICE, 180L);
        foreach (var (id, done, state, time) in (ReadOnlySpan<(int, int, int, int)>)[(1, 5, 2, 100), (2, 15, 1, 200),
            (3, 22, 0, 210), (8, 10, 1, 150), (9, 64, 0, 220)])
            SampleServer.AddRow(DataViewRecordNameDefine.AchievementRecordName, id, done, state, time);
        // The last number is read as redPointNum. Kinds 1, 2, 11 and 21 have 1 there, and one such
        // row is enough for the achievements dot.
        foreach (var (id, done, all, waiting) in (ReadOnlySpan<(int, int, int, int)>)[(1, 2, 7, 1), (2, 1, 6, 1), (3, 0, 6, 0),
            (4, 0, 6, 0), (5, 0, 6, 0), (6, 0, 6, 0), (11, 2, 4, 1), (21, 1, 3, 1)])
            SampleServer.AddRow(DataViewRecordNameDefine.AchievementTypeRecordName, id, done, all, waiting);
        // Title 2 has 0 as its third value, so it shows no countdown. Title 11 is new and ends at
        // now + 50,000.
        long now = UtilTools.tick;
        SampleServer.AddRow(DataViewRecordNameDefine.TitleRecordName, 2, 0, 0L, now - 900);
        SampleServer.AddRow(DataViewRecordNameDefine.TitleRecordName, 11, 1, now + 50_000, now - 300);
        AchievementPanel.Show(Tab);
    }
}

public sealed class TitlesStage : AchievementPanelStage
{
    protected override AchievementPanel.AchieveTotalTab Tab => AchievementPanel.AchieveTotalTab.TitleTab;
}

public sealed class PeerageStage : AchievementPanelStage
{
    protected override AchievementPanel.AchieveTotalTab Tab => AchievementPanel.AchieveTotalTab.PeerageTab;
}
