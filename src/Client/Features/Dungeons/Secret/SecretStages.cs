/*
 * Opens the dungeon windows one at a time with sample data, so that they can be shown without a
 * real server. A stage's Open first prepares the role and its dungeon rows through
 * SampleDungeons.Enter, then creates its window or sends a sample server message. DungeonStage
 * differs: it builds on the main window's stage and changes that window's mode. The dungeon
 * numbers that the stages use, such as 511 and 512, have to match rows that SampleDungeons adds.
 */
using Orrin.Client.MainView;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Client.Scene;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Dungeons;

/// <summary>A role to which some dungeons are open.</summary>
internal static class SampleDungeons
{
    /// <summary>
    /// Needs to run before a stage touches ObjectManager.mRole or a dungeon record, because the
    /// stages use both without a null check.
    /// </summary>
    public static void Enter()
    {
        var role = SampleRole.Enter();
        foreach (var (name, value) in ((string, int)[])[(ObjPropDefine.CloneCoin, 7), (ObjPropDefine.CloneCoinBuyTimes, 1)])
            role.mDataObject!.SetPropInt(name, value);
        SecretScenes.InitLocalSecretData();
        // The tuple leaves out the columns that are the same in these rows: (511, 3, 0, 2) is
        // added as 511, 1, 3, 0, 0, 2, 3, 0.
        foreach (var (id, stars, waits, left) in ((int, int, int, int)[])[(511, 3, 0, 2), (512, 3, 1, 3), (513, 1, 1, 3), (5213, 0, 0, 3),
            (5223, 0, 0, 2), (5233, 0, 0, 0), (5243, 0, 0, 1)])
            SampleServer.AddRow(DataViewRecordNameDefine.CloneSceneRecordID, id, 1, stars, waits, 0, left, 3, 0);
    }
}

public sealed class SecretCloneSelectPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleDungeons.Enter();
        UIManager.CreatePanel<SecretCloneSelectPanel>();
    }
}

public sealed class SecretCloneEnterPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleDungeons.Enter();
        ObjectManager.mRole!.Get<SecretScenes>().OpenSecretPanel(512);
    }
}

public sealed class SecretCloneFirstAwardPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleDungeons.Enter();
        // The same SecretScenes supplies both the dungeon's template and its record. 512 must
        // exist in both, since the nulls are suppressed and ShowAward gets the results as they
        // are.
        var scenes = ObjectManager.mRole!.Get<SecretScenes>();
        UIManager.CreatePanel<SecretCloneFirstAwardPanel>(
            window => window.ShowAward(scenes.GetDataBySceneID(512)!, scenes.cloneSceneRecordData.GetValue(512)!));
    }
}

public sealed class DailyZonePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleDungeons.Enter();
        UIManager.CreatePanel<DailyZonePanel>();
    }
}

/// <summary>A daily dungeon with its awards.</summary>
public sealed class DailyZoneDetailStage : PanelStage
{
    protected override void Open()
    {
        SampleDungeons.Enter();
        UIManager.CreatePanel<DailyZonePanel>(static window => window.ShowKind(SceneMode.AwardSecret));
    }
}

public sealed class CardsTipPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleDungeons.Enter();
        // FormatWith puts 300 into the first tip, while the second is shown as it stands.
        CardsTipPanel.ShowMsgBox(TextManager.GetUIString("SweepTipPanel_Title")!,
            UtilTools.FormatWith(TextManager.GetUIString("SweepTipPanel_Tip1"), 300), TextManager.GetUIString("SweepTipPanel_Tip2")!, null);
    }
}

public sealed class SecretSweepPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleDungeons.Enter();
        // The values stand in the order in which SecretSweepPanel.SetInfo reads them. The 6 counts
        // the values that follow, not the items: three pairs, which the panel merges into 6 of
        // Item2010001 and 2 of Item1010001.
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, SecretSecondMsg.SECRET_SCENE_SWEEP, 511, 1200L, 340L, 0, 0, 6,
            "Item2010001", 3, "Item1010001", 2, "Item2010001", 3);
    }
}

public sealed class SecretCountDownPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleDungeons.Enter();
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, SecretSecondMsg.SECRET_SCENE_COUNT_DOWN, 1, 10);
    }
}

/// <summary>A dungeon is won, with two stars.</summary>
public sealed class SecretCloneOverPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleDungeons.Enter();
        GameSceneManager.sceneID = 511;
        // The types matter as much as the order: 600L and 720L are stored as 64-bit numbers, the
        // plain literals as 32-bit ones.
        Show(1, 2, 0, 0, 0, 0, 0, 0, 600L, 720L, 0, "Item2010001|3&Item1010001|3");
    }

    /// <summary>
    /// Builds the list as a server message is laid out, with the sub-message first. A value that is
    /// neither int, long nor string fails at the cast, so an enum has to be cast to int by the
    /// caller.
    /// </summary>
    private static void Show(params object[] values)
    {
        ValueList result = ValueList.Get();
        result.AddInt32((int)SecretSecondMsg.SECRET_SCENE_SCORE_INFO);
        foreach (object value in values)
        {
            if (value is int number)
                result.AddInt32(number);
            else if (value is long amount)
                result.AddInt64(amount);
            else
                result.AddString((string)value);
        }
        UIManager.CreatePanel<SecretCloneOverPanel>(window => window.ShowResult(result));
    }
}

/// <summary>The main window in a daily dungeon with waves.</summary>
public sealed class DungeonStage : PlayerMainPanelStage
{
    protected override void Open()
    {
        base.Open();
        // Set before EnterMode, so that code which the mode runs already finds this scene. The
        // messages and the drop row come after it and meet a window that is in the daily mode.
        GameSceneManager.sceneID = 523;
        Panel.EnterMode(ObjectManager.mRole!, MainMode.DailyZone);
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, SecretSecondMsg.SECRET_SCENE_NPC_QUANTITY, 1, 185);
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, SecretSecondMsg.SECRET_SCENE_LIFE_STEP_TIMES, 2);
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, SecretSecondMsg.SECRET_SCENE_STEP_LIFE_TIME, 38_000);
        SampleServer.AddRow(DataViewRecordNameDefine.SecretDailyDropRecordData, "Item2010001", 8);
    }
}
