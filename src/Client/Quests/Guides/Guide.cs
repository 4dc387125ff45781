using System.Globalization;
using Orrin.Client.Messages;
using Orrin.Client.Quests.Guides;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests;

/// <summary>Leads the player through the guides that the server has begun, step by step. There are none in instances.</summary>
public sealed class Guide : RoleFeature
{
    public readonly GuideRecordData guideRecordData = new();

    /// <summary>What the player is being shown, by guide and step.</summary>
    private readonly Dictionary<string, GuideStepContainer> _doingGuides = [];

    /// <summary>What the client says of a guide.</summary>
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

    /// <summary>The role stands at the place to which a guide has sent it.</summary>
    public void OnPlaceReached(string guideId) => _doingGuides.GetValueOrDefault(guideId)?.OnStepOver();

    internal static void Send(GuideMsg message, int guide) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUIDE, message, guide);

    internal static GuideStep? Find(int guide, int number) =>
        TemplateManager.GetTemplateData<GuideData>()?.GetAll().FirstOrDefault(step => step.GuideID == guide && step.Step == number);

    /// <summary>Guides that were under way begin anew, but for those that may go on.</summary>
    private void CheckGuideStep()
    {
        foreach (var row in guideRecordData.GetAllData().Values.ToArray())
        {
            if (row.guideStep != 1 && Find(row.guideID, row.guideStep) is { } step)
                Send(step.DontReset.Length == 0 ? GuideMsg.GUIDE_RESET : GuideMsg.GUIDE_SUCCESS, row.guideID);
        }
    }

    /// <summary>A step is over once the server has gone on to the next one.</summary>
    private void OnGuideData(RecordNews<int, GuideRecordItem> news)
    {
        if (news.Mode != RecordMode.ADD)
            End(news.Key);
        if (news.Mode == RecordMode.REMOVE || (news.Mode == RecordMode.ADD && news.Item.guideStep != 1)
            || Find(news.Item.guideID, news.Item.guideStep) is not { } step)
            return;
        if (news.Mode == RecordMode.ADD && GameSceneManager.bInBattleGuideScene())
            foreach (var earlier in _doingGuides.Values)
                Send(GuideMsg.GUIDE_SUCCESS, earlier.GuideId);
        string key = BuildGuideKey(step.GuideID, step.Step);
        if (_doingGuides.TryAdd(key, GuideStepContainer.Of(step, Role)))
            _doingGuides[key].Start();
    }

    private void End(int guide)
    {
        foreach (var (key, runner) in _doingGuides.Where(known => known.Value.GuideId == guide).ToArray())
        {
            _doingGuides.Remove(key);
            runner.OnRemove();
        }
    }

    private void EndAll()
    {
        foreach (var runner in _doingGuides.Values)
            runner.OnRemove();
        _doingGuides.Clear();
    }
}
