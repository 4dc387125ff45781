/*
 * Lists the quests of one chapter and shows the details of the chosen one. ShowLevelInfo builds a
 * tab for each quest and invokes one of them, which runs ShowLevelDetail and so fills _chosen. The
 * enter button then requests that quest. NextLevel, one above the role's current level, decides
 * which quests are locked, which can be entered and which count as new for the awards.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Team.Offers;

/// <summary>The quests of a chapter with their enemies and awards. The player starts one here.</summary>
public sealed class IntimacyOfferLevelPanel : PanelLogic
{
    private const int MaxStars = 10;

    private IntimacyOfferTpl? _chosen;

    private static int NextLevel => (ObjectManager.mRole?.Get<IntimacyOffers>().IntimacyOfferLevel ?? 0) + 1;

    [OpenWith]
    public void ShowLevelInfo(int chapter)
    {
        List<IntimacyOfferTpl> levels =
            [.. (TemplateManager.GetTemplateData<IntimacyOfferData>()?.data ?? []).Where(row => row.Chapter == chapter)];
        // A chapter without quests leaves the window as it was. The code below needs at least one
        // row for levels[0] and ^1.
        if (levels.Count == 0)
            return;
        BindText("Title", TextManager.GetUIString(levels[0].Title));
        Node list = Need("Levels");
        foreach (Node old in list.Children)
            old.Destroy();
        List<Action> choices = BindTab(
            [.. levels.Select(level => new ToggleTab { m_TabBtn = AddLevel(list, level), m_ToggleAction = () => ShowLevelDetail(level) })]);
        int next = levels.FindIndex(static level => level.ID == NextLevel);
        // A chapter that doesn't contain the next quest opens on its last one. If NextLevel is 13
        // and the chapter holds 1 to 10, quest 10 is chosen.
        choices[next < 0 ? ^1 : next]();
    }

    protected override void OnInit()
    {
        BindButton("ClosedBtn", HideSelf);
        BindButton("EnterBtn", () =>
        {
            if (_chosen != null)
                IntimacyOffers.OnLogicIntimacyOfferRequest(_chosen.ID);
            HideSelf();
            UIManager.HidePanel<IntimacyOfferPanel>();
        });
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Awards"));

    private Button AddLevel(Node list, IntimacyOfferTpl level)
    {
        Node item = Need("LevelItem").Copy(list);
        item.Active = true;
        item.FindBelow("Desc")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(
            TextManager.GetUIString("IntimacyOfferLevelPanel_LevelId"), level.Level);
        item.FindBelow("Icon")!.GetComponent<UISprite>()!.spriteName = level.ID > NextLevel ? "lock" : level.Icon;
        item.FindBelow("CurHangup")!.Active = level.ID == ObjectManager.mRole?.Get<IntimacyOffers>().OffLineLevel;
        return item.GetComponent<Button>()!;
    }

    private void ShowLevelDetail(IntimacyOfferTpl level)
    {
        _chosen = level;
        BindText("MonsterDetailText", UtilTools.FormatWith(TextManager.GetUIString("IntimacyOfferLevelPanel_MonsterDetail"),
            level.MonsterLevel, level.RecommendPower));
        // With DiffStar 3, Star0 to Star2 are full and Star3 to Star9 are empty.
        for (int i = 0; i < MaxStars; i++)
            Need<UISprite>($"Star{i}").spriteName = i < level.DiffStar ? "star" : "star-empty";
        // The same limit as for the lock in AddLevel: a locked quest can be looked at but not
        // entered.
        Need("EnterBtn").Active = level.ID <= NextLevel;

        // Awards are given for a new quest and for the first quest of a day. Other quests give experience only.
        bool hasAward = level.ID >= NextLevel || ObjectManager.mRole?.Get<DailyActivities>().activityRecordData
            .GetValue((int)ActivityKind.DAILY_ACTIVITY_TYPE_TEAM_OFFER).times == 0;
        AwardCells.Show(Need("Awards"), AwardManager.ConvertToList($"Exp:{level.Experience},{(hasAward ? level.Award : "")}"));
    }
}
