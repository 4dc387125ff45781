using System.Globalization;
using Orrin.Client.Messages;
using Orrin.Client.Quests.Guides;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>Runs the guides that the server has started, step by step. There are none in dungeons and plunder battles.</summary>
public sealed class Guide : RoleFeature
{
    public readonly GuideRecordData guideRecordData = new();

    /// <summary>The running steps, by guide and number.</summary>
    private readonly Dictionary<string, GuideStepContainer> _runningSteps = [];

    /// <summary>Messages to the server about a guide.</summary>
    public enum GuideMsg
    {
        GUIDE_SUCCESS = 0,
        GUIDE_NEXT = 1,
        GUIDE_RESET = 2,
    }

    private static bool HasGuides => GameSceneManager.GetSceneMode() != SceneMode.PlunderBattle && !GameSceneManager.IsSecretScene();

    public override void OnEnter()
    {
        Mirror(guideRecordData);
        if (!HasGuides)
            return;
        guideRecordData.Changed.Add(this, OnGuideData);
        guideRecordData.onGuideRecordDataClear.Add(this, _ => EndAll());
    }

    public override void OnReady() => CheckGuideStep();

    public override void OnLeave() => EndAll();

    public static string BuildGuideKey(int guide, int step) => string.Create(CultureInfo.InvariantCulture, $"{guide}_{step}");

    /// <summary>Called when the role has reached the position to which a guide has sent it.</summary>
    public void OnPositionReached(string key) => _runningSteps.GetValueOrDefault(key)?.OnStepOver();

    internal static void Send(GuideMsg message, int guide) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUIDE, message, guide);

    internal static GuideStep? Find(int guide, int number) =>
        TemplateManager.GetTemplateData<GuideData>()?.GetAll().FirstOrDefault(step => step.GuideID == guide && step.Step == number);

    /// <summary>Restarts guides that have passed their first step. Those whose current step must not be reset count as done.</summary>
    private void CheckGuideStep()
    {
        foreach (var row in guideRecordData.GetAllData().Values.ToArray())
        {
            if (row.guideStep != 1 && Find(row.guideID, row.guideStep) is { } step)
                Send(step.DontReset.Length == 0 ? GuideMsg.GUIDE_RESET : GuideMsg.GUIDE_SUCCESS, row.guideID);
        }
    }

    /// <summary>A step ends when the server has set the next one.</summary>
    private void OnGuideData(RecordChange<int, GuideRecordItem> news)
    {
        if (news.Mode != RecordMode.ADD)
            End(news.Key);
        if (news.Mode == RecordMode.REMOVE || (news.Mode == RecordMode.ADD && news.Item.guideStep != 1)
            || Find(news.Item.guideID, news.Item.guideStep) is not { } step)
            return;
        if (news.Mode == RecordMode.ADD && GameSceneManager.bInBattleGuideScene())
            foreach (var earlier in _runningSteps.Values)
                Send(GuideMsg.GUIDE_SUCCESS, earlier.GuideId);
        string key = BuildGuideKey(step.GuideID, step.Step);
        if (_runningSteps.TryAdd(key, GuideStepContainer.Of(step, Role)))
            _runningSteps[key].Start();
    }

    private void End(int guide)
    {
        foreach (var (key, step) in _runningSteps.Where(known => known.Value.GuideId == guide).ToArray())
        {
            _runningSteps.Remove(key);
            step.OnRemove();
        }
    }

    private void EndAll()
    {
        foreach (var step in _runningSteps.Values)
            step.OnRemove();
        _runningSteps.Clear();
    }
}
