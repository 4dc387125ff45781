/*
 * Shows a tip for an activity in the tracker and follows the count that ends it. The constructor
 * calls Begin, which picks a source by the tip's CountType and listens to it. New counts reach
 * Show, which rewrites the text and, at the limit, removes the entry and reports the activity as
 * complete. Friendship offers go to ShowLastOffer instead, which knows no limit.
 */
using Orrin.Client.Features;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Rivals;
using Orrin.Client.Features.Team.Offers;

namespace Orrin.Client.Quests;

/// <summary>A tip in the tracker for an activity. A tip that counts how often its activity was done disappears at the limit.</summary>
public sealed class ActivityTipEntry : FastTaskInfo
{
    /// <summary>
    /// Must differ from MainWeight, because the tracker recognises the main quest's entry by that
    /// weight alone.
    /// </summary>
    private const int Weight = 50;

    /// <summary>
    /// The numbers are matched against CountType in the tip data. The tracker also tests for 0 to
    /// find a tip about daily quests.
    /// </summary>
    private enum Counted
    {
        Quests = 0,
        Properties = 1,
        Escorts = 2,
        Arena = 3,
        Worship = 4,
        Donations = 5,
        Dungeons = 6,
        Offers = 7,
    }

    internal ActivityTipEntry(QuestTracker tracker, ActivityTip tip, Node node) : base(tracker, node)
    {
        Tip = tip;
        Find<Text>("TypeText").Content = TextManager.GetUIString(
            (Counted)tip.CountType is Counted.Escorts or Counted.Offers ? "QUEST_TYPE_RECOMMEND" : "QUEST_TYPE_OTHER");
        // Comes last because it reads Tip. It can finish the tip before the constructor returns,
        // so the tracker checks IsDone before it lists the entry.
        Begin();
    }

    public ActivityTip Tip { get; }

    internal bool IsDone { get; private set; }

    public override int GetWeight() => Weight;

    public override void OnClick() =>
        Role?.Get<DailyActivities>().OnClickActivity(TemplateManager.GetTemplateData<ActivityData>()?.Find(Tip.ActivityID));

    /// <summary>Shows a text about the friendship quests.</summary>
    internal void ShowIntimacyOfferTips(string text) => Write(text);

    /// <summary>Shows the tip's own text. It may contain the highest finished friendship quest, and the experience while offline.</summary>
    internal void ShowLastOffer()
    {
        if (Role?.Get<IntimacyOffers>() is { } offers)
            ShowIntimacyOfferTips(UtilTools.FormatWith(TextManager.GetUIString(Tip.TipString),
                offers.IntimacyOfferLastLevelStr, offers.IntimacyOfferExpRateStr));
    }

    private void Begin()
    {
        if (Role is not { } role)
            return;
        switch ((Counted)Tip.CountType)
        {
            case Counted.Quests:
                // Listens before it asks, so that the answer can't be missed.
                role.Get<QuestLog>().taskInfoCallBack.Add(this, OnQuests);
                QuestLog.OnLogicRequestDetialInfo((TaskType.Type)UtilTools.IntParse(Tip.Args));
                break;
            // Args names two role properties, separated by a comma. With any other number of parts
            // no case matches and nothing is counted.
            case Counted.Properties when Tip.Args.Split(',') is [var done, var total]:
                Follow(done, () => Show(role.IntOf(done, 0), role.IntOf(total, 0)));
                Follow(total, () => Show(role.IntOf(done, 0), role.IntOf(total, 0)));
                break;
            case Counted.Worship:
                Follow(ObjPropDefine.PropWorshipTimes,
                    () => Show(role.Get<DailyActivities>().mWorshipNum, GameConfigManager.GetIntVal("WorshipTimes")));
                break;
            case Counted.Donations:
                Follow("GuildDonateTimes", () => Show(role.IntOf("GuildDonateTimes", 0), 1));
                break;
            case Counted.Dungeons:
                role.Get<SecretScenes>().cloneSceneRecordData.Changed.Add(this, _ => CountDungeons());
                CountDungeons();
                break;
            case Counted.Escorts:
                role.Get<Escorts>().CountFor(this, Show);
                break;
            case Counted.Arena:
                role.Get<Arena>().WatchFightCount(this, Show);
                break;
            case Counted.Offers:
                role.Get<IntimacyOffers>().intimacyOfferOffLineRecordData.Changed.Add(this, _ => ShowLastOffer());
                ShowLastOffer();
                break;
        }

        void CountDungeons() =>
            Show(role.Get<SecretScenes>().cloneSceneRecordData.GetTotalCompleteTimes(), GameConfigManager.GetIntVal("CloneSceneTimes"));

        void Follow(string property, Action count)
        {
            // Counts once right away, so the text is there before the first change.
            role.Changes(property).Add(this, _ => count());
            count();
        }
    }

    private void OnQuests(QuestLog.QuestCount count)
    {
        // Answers for other quest types arrive here too, since quest entries and the tracker
        // request theirs through the same callback.
        if (count.Type == (TaskType.Type)UtilTools.IntParse(Tip.Args))
            Show(count.Done,
                count.Type == TaskType.Type.QUEST_TYPE_OFFER ? GameConfigManager.GetIntVal("TeamWantedRecommend") : count.Total);
    }

    private void Write(string text) => Find<Text>("MainText").Content = text.Replace("\\n", "\n");

    private void Show(int done, int total)
    {
        // The first of two Follow calls in Begin can already finish the tip; the second then gets
        // here after the node was destroyed.
        if (IsDone || HasEnded)
            return;
        Write(UtilTools.FormatWith(TextManager.GetString(Tip.TipString), done, total));
        // At 3 of 5 the tip stays; 5 of 5, or 0 of 0, finishes it.
        if (done < total)
            return;
        IsDone = true;
        Tracker.RemoveActivityTip(Tip);
        // During construction the tracker doesn't list the entry yet and can't end it, so the
        // entry destroys its own node.
        if (!HasEnded)
            OnDestory();
        Role?.Get<ActivityTips>().CompleteActivity(Tip);
    }
}
