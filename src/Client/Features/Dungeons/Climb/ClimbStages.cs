/*
 * Opens the tower's windows for a sample role. SampleClimb.Enter has to run first, as it fills the
 * records and the battle power that the windows read. The two result stages share Show, which
 * builds a message by hand in the order in which PolishTowerOverPanel.ShowBaseInfo reads it.
 */
using Orrin.Client.Messages;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A role that has come to the sixth floor.</summary>
internal static class SampleClimb
{
    public static void Enter()
    {
        var role = SampleRole.Enter();
        role.mDataObject!.SetPropInt(ObjPropDefine.PropBattleAbility, 1400);
        // Gives floors 1 to 5 a record each, which leaves the sixth as the next to win.
        for (int floor = 1; floor <= 5; floor++)
            SampleServer.AddRow(DataViewRecordNameDefine.TowerRecord, floor, 1, 3, 0L, 0L, 1);
        SampleServer.AddRow(DataViewRecordNameDefine.TowerPassRecord, 5, 1);
        SampleServer.AddRow(DataViewRecordNameDefine.TowerPassRecord, 10, 0);
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_TOWER, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_SP_DATA, 2, 5, 7, 0, 10, 1, 0);
    }
}

public sealed class PolishTowerPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleClimb.Enter();
        UIManager.CreatePanel<PolishTowerPanel>();
    }
}

public sealed class TowerPassAwardPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleClimb.Enter();
        UIManager.CreatePanel<TowerPassAwardPanel>();
    }
}

public sealed class TowerSweepPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleClimb.Enter();
        // Only the message is sent; this stage creates no window itself.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_TOWER, S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_SWEEP_AWARD_EFFECT, 1, 5, 1.5f);
    }
}

public class PolishTowerOverPanelStage : PanelStage
{
    /// <summary>
    /// A won fight passes floor, time and first-victory flag as numbers and then the award; a lost
    /// one passes only the floor.
    /// </summary>
    protected static void Show(bool isWon, int[] numbers, string? award)
    {
        ValueList result = ValueList.Get();
        Array.ForEach(numbers, result.AddInt32);
        if (award != null)
            result.AddString(award);
        // Milliseconds until the role leaves, always the last value; the window shows them as 30
        // seconds.
        result.AddInt32(30_000);
        UIManager.CreatePanel<PolishTowerOverPanel>(window => window.ShowBaseInfo(new MessageValues(result), isWon));
    }

    protected override void Open()
    {
        SampleClimb.Enter();
        // Floor 5, won in 43 seconds, for the first time.
        Show(isWon: true, [5, 43_000, 1], "tower_5");
    }
}

public sealed class LostFloorStage : PolishTowerOverPanelStage
{
    protected override void Open()
    {
        SampleClimb.Enter();
        // The award is null and not an empty text, since an added text would stand where the
        // window reads the countdown.
        Show(isWon: false, [6], null);
    }
}
