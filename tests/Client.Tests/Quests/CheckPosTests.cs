/*
 * Checks what happens when the role reaches a position, and how rows of the quest table change the
 * action button, the marks on NPCs and herbs, and the celebration at a quest's end. The
 * constructor loads the tables, marks a scene as loaded, enters a sample role, opens the main
 * panel and finally makes the role ready. Tests move the role with GoTo and change quests through
 * SampleServer or the role's own table. The scene's state is static, so Dispose resets it.
 */
using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Objects;

namespace Orrin.Client.Tests.Quests;

/// <summary>Positions that trigger something when the role comes there, and what shows the progress of quests.</summary>
public sealed class CheckPosTests : PanelFixture
{
    private const int GatherQuest = 203;

    private readonly CRoleObject _role;
    /// <summary>
    /// Read before the constructor's body sets another scene, so that Dispose can put the old one
    /// back.
    /// </summary>
    private readonly int _scene = GameSceneManager.sceneID;

    public CheckPosTests()
    {
        TemplateManager.Init(null);
        ResourceDefine.SetLanguage(ResourceDefine.LanguageType.LT_ChineseS);
        TaskManager.Init(null);
        FinishLoading();
        (GameSceneManager.mbSceneLoaded, GameSceneManager.sceneID) = (true, 11);
        _role = SampleRole.Enter();
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        // The panel's script exists after loading has finished, and the role must have entered
        // before the panel is told about it.
        UIManager.GetPanelScript<PlayerMainPanel>()!.OnRoleEnter();
        SetReady(true);
    }

    private static Vector3 Meadow => TemplateManager.GetTemplateData<TargetPositionData>()!.Find("place_meadow")!.position;

    private static bool OffersAction => NodeOf(nameof(PlayerMainPanel))!.FindBelow("UseItem")!.Active;

    public override void Dispose()
    {
        SampleRole.Leave();
        (GameSceneManager.mbSceneLoaded, GameSceneManager.sceneID) = (false, _scene);
        base.Dispose();
    }

    [Fact]
    public void CallsBackOnceOnEnteringAndOnceOnLeaving()
    {
        List<bool> calls = [];
        CheckPosManager.Add(new() { targetPos = Meadow, GuideId = "meadow", callFunction = check => calls.Add(check.isEnter) });
        // At 20 the role is outside. It enters at 4 and stays in at 3, leaves once somewhere among
        // 5, 6 and 30, and enters again at 2. That makes three calls: true, false, true.
        foreach (float distance in (float[])[20, 4, 3, 5, 6, 30, 2])
            GoTo(Meadow with { X = Meadow.X + distance });
        Assert.Equal([true, false, true], calls);

        // Nothing is checked while a scene loads, or before the role is ready.
        GameSceneManager.mbSceneLoaded = false;
        // The role last stood inside, so this move would count as leaving if positions were
        // checked now.
        GoTo(default);
        GameSceneManager.mbSceneLoaded = true;
        SetReady(false);
        GoTo(default);
        Assert.Equal(3, calls.Count);
    }

    [Fact]
    public void AQuestsActionIsOfferedAtItsPositionWhileActive()
    {
        GoTo(Meadow);
        Assert.False(OffersAction);
        // Column 1 of a row holds the quest's status and column 4 its stage. The row arrives while
        // the role already stands in the meadow, so the action must appear without another step.
        SampleServer.AddRow(DataViewRecordNameDefine.TaskRecordId, GatherQuest, 1, "0", "3", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", "");
        Wait(0.7);
        Assert.True(OffersAction);
        GoTo(default);
        Assert.False(OffersAction);
        GoTo(Meadow);
        Assert.True(OffersAction);
        ((LGameObject)_role.mDataObject!).GetTable(DataViewRecordNameDefine.TaskRecordId)!.Clear();
        // No time passes after the table is cleared: the loss of the quest itself withdraws the
        // action, not the next position check.
        Assert.False(OffersAction);
    }

    /// <summary>Even if the quest goes on in another scene: the letter's recipient is there.</summary>
    [Fact]
    public void NpcsLoseTheirQuestMarkOnceTheQuestIsAccepted()
    {
        const int Letter = 205, StageColumn = 4;
        SampleServer.AddRow(DataViewRecordNameDefine.TaskRecordId, Letter, 1, "0", "1", (int)TaskStages.TASK_STAGE_LOCK, 0, "", "");
        Assert.Equal(TaskStages.TASK_STAGE_LOCK, _role.Get<QuestLog>().npcsHeadState["npc_wei"]);
        ((LGameObject)_role.mDataObject!).GetTable(DataViewRecordNameDefine.TaskRecordId)!
            .SetInt(0, StageColumn, (int)TaskStages.TASK_STAGE_ACTIVE);
        // The NPC's entry has to be gone altogether, not just changed to another stage.
        Assert.DoesNotContain("npc_wei", _role.Get<QuestLog>().npcsHeadState.Keys);
    }

    [Fact]
    public void HerbsStayMarkedWhileAnotherQuestWantsThem()
    {
        const int Lesson = 1220022;
        foreach (int quest in (int[])[GatherQuest, Lesson])
            SampleServer.AddRow(DataViewRecordNameDefine.TaskRecordId, quest, 1, "0", "3", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", "");
        var table = ((LGameObject)_role.mDataObject!).GetTable(DataViewRecordNameDefine.TaskRecordId)!;
        // Row 0 is the gathering quest. It no longer needs herbs, but the lesson in row 1 wants
        // the same ones, so the herb stays listed, and just once.
        table.SetInt(0, 1, (int)QuestStatusTypes.QUEST_STATUS_CANSUBMIT);
        Assert.Equal(["herb_hearthleaf"], _role.Get<QuestLog>().collectItem);
        table.SetInt(1, 1, (int)QuestStatusTypes.QUEST_STATUS_CANSUBMIT);
        Assert.Empty(_role.Get<QuestLog>().collectItem);
    }

    /// <summary>This includes quests that the tracker doesn't list.</summary>
    [Theory]
    [InlineData(QuestStatusTypes.QUEST_STATUS_DOING, false)]
    [InlineData(QuestStatusTypes.QUEST_STATUS_CANSUBMIT, true)]
    public void AQuestThatEndsIsOnlyCelebratedIfItIsDone(QuestStatusTypes status, bool isCelebrated)
    {
        const int Bandits = 501;
        // The deleted row stands for the quest's end. What counts is the last status it had:
        // CANSUBMIT is celebrated, DOING is not.
        SampleServer.AddRow(
            DataViewRecordNameDefine.TaskRecordId, Bandits, (int)status, "0", "1", (int)TaskStages.TASK_STAGE_ACTIVE, 0, "", "");
        ((LGameObject)_role.mDataObject!).GetTable(DataViewRecordNameDefine.TaskRecordId)!.DeleteRow(0);
        // The effect is loaded before it appears below the panel, so looking for it earlier could
        // miss it.
        FinishLoading();
        string effect = "Prefabs/Effect/UI/EUI_Mission_Complete02(Clone)";
        Assert.Equal(isCelebrated, NodeOf(nameof(PlayerMainPanel))!.FindBelow(effect) != null);
    }

    /// <summary>
    /// Reflection sets the property even if its setter is not public.
    /// </summary>
    private void SetReady(bool isReady) => typeof(CRoleObject).GetProperty(nameof(CRoleObject.mRoleReady))!.SetValue(_role, isReady);

    private void GoTo(Vector3 position)
    {
        _role.mDestPos = position;
        // The position is checked from time to time and not on assignment, so the wait lets a
        // check see the new place.
        Wait(0.7);
    }
}
