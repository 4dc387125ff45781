/*
 * Mirrors the role's guide records and, once the role is ready, tells the server how to treat
 * guides that are past their first step. OnEnter mirrors the records in every scene, but listens
 * for changes only where guides run. In the battle guide scene, OnReady also ties a check to the
 * completed quests.
 */
using Orrin.Client.Messages;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>How the role follows its guides. There are none in instances.</summary>
public sealed class Guide : RoleFeature
{
    public readonly GuideRecordData guideRecordData = new();

    private static bool HasGuides => GameSceneManager.GetSceneMode() != SceneMode.PlunderBattle && !GameSceneManager.IsSecretScene();

    public override void OnEnter()
    {
        Mirror(guideRecordData);
        if (!HasGuides)
            return;
        guideRecordData.Changed.Add(this, OnGuideDataAdd);
        guideRecordData.Changed.Add(this, OnGuideDataRemove);
        guideRecordData.onGuideRecordDataClear.Add(this, OnGuideDataClear);
    }

    public override void OnReady()
    {
        BattleGuideInit();
        CheckGuideStep();
    }

    /// <summary>The role stands at the place to which a guide has sent it.</summary>
    public void OnPlaceReached(string guideId) => Unbuilt.Here();

    /// <summary>Guides that were under way begin anew, but for those that may go on.</summary>
    private void CheckGuideStep()
    {
        if (TemplateManager.GetTemplateData<GuideData>() is not { } table)
            return;
        foreach (var row in guideRecordData.GetAllData().Values)
        {
            // A row at step 1 has nothing to restart and is skipped, as is one whose step isn't in
            // the table. For guide 7 at step 3, an empty DontReset sends 2 with 7, and any other
            // text sends 0 with 7.
            if (row.guideStep != 1 && table.GetAll().FirstOrDefault(step => step.GuideID == row.guideID && step.Step == row.guideStep) is { } step)
                GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUIDE, step.DontReset.Length == 0 ? 2 : 0, row.guideID);
        }
    }

    private void BattleGuideInit()
    {
        if (!GameSceneManager.bInBattleGuideScene())
            return;
        Role.Get<QuestLog>().taskCompleteRecordData.Changed.Add(this, CheckGuideMark);
        // Runs the check at once instead of waiting for the next completed quest; there is no
        // change to pass yet, hence the default.
        CheckGuideMark(default);
    }

    private void OnGuideDataAdd(RecordNews<int, GuideRecordItem> news) => Unbuilt.Here();

    private void OnGuideDataRemove(RecordNews<int, GuideRecordItem> news) => Unbuilt.Here();

    private void OnGuideDataClear(GuideRecordData guides) => Unbuilt.Here();

    private void CheckGuideMark(RecordNews<int, TaskCompleteRecordItem> news) => Unbuilt.Here();
}
