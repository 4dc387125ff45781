/*
 * Connects the role to its guide records and reports guides under way to the server. Registration
 * and removal handle the same three handlers, for added, removed and cleared records, and must
 * stay in step. The battle guide listens to completed tasks instead, and only in its own scene.
 */
using System.Linq;
using Orrin.Client.Messages;
using Orrin.Client.Records;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;

namespace Orrin.Client.Role;

/// <summary>How the role follows its guides. There are none in instances.</summary>
public partial class CRoleObject
{
    private static bool HasGuides => GameSceneManager.GetSceneMode() != SceneMode.PlunderBattle && !GameSceneManager.IsSecretScene();

    private void RegistGuideEvents()
    {
        if (!HasGuides)
            return;
        guideRecordData.RegistCallback(OnGuideDataAdd);
        guideRecordData.RegistCallback(OnGuideDataRemove);
        guideRecordData.onGuideRecordDataClear.AppendCalls(OnGuideDataClear);
    }

    /// <summary>
    /// Doesn't ask HasGuides, because the scene may have changed since registration and the
    /// handlers would then stay attached.
    /// </summary>
    private void UnRegistGuideEvents()
    {
        guideRecordData.UnRegistCallback(OnGuideDataAdd);
        guideRecordData.UnRegistCallback(OnGuideDataRemove);
        guideRecordData.onGuideRecordDataClear.RemoveCalls(OnGuideDataClear);
    }

    /// <summary>Guides that were under way begin anew, but for those that may go on.</summary>
    private void CheckGuideStep()
    {
        if (TemplateManager.GetTemplateData<GuideData>() is not { } table)
            return;
        foreach (var row in guideRecordData.GetAllData().Values)
        {
            // Guide 7 at step 3 sends 2 and 7 if that step's DontReset is empty, otherwise 0 and
            // 7. Step 1, or a step without a row in the table, sends nothing.
            if (row.guideStep != 1 && table.GetAll().FirstOrDefault(step => step.GuideID == row.guideID && step.Step == row.guideStep) is { } step)
                GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUIDE, step.DontReset.Length == 0 ? 2 : 0, row.guideID);
        }
    }

    private void BattleGuideInit()
    {
        if (!GameSceneManager.bInBattleGuideScene())
            return;
        taskCompleteRecordData.RegistCallback(CheckGuideMark);
        // Checks once right away instead of waiting for a record to change; key 0 and the default
        // item name no real record.
        CheckGuideMark(RecordMode.ADD, 0, default);
    }

    private void OnGuideDataAdd(RecordMode mode, int itemKey, GuideRecordItem itemData) => Unbuilt.Here();

    private void OnGuideDataRemove(RecordMode mode, int itemKey, GuideRecordItem itemData) => Unbuilt.Here();

    private void OnGuideDataClear(params object?[] args) => Unbuilt.Here();

    private void CheckGuideMark(RecordMode mode, int itemKey, TaskCompleteRecordItem itemData) => Unbuilt.Here();
}
